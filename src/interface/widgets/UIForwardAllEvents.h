// Repeats every interface event of its object on another one. When it is shown or hidden, the other's
// components run their OnEnabled or OnDisabled, as far as they describe them.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIForwardAllEvents final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIForwardAllEvents>& type);
  engine::Ref<engine::SceneObject> target;
  // Where it is, when it isn't set: the interface's root and the path below.
  std::string targetRoot;
  std::string targetName;
  bool tellsOfItself = true;  // forwards being shown and hidden

  void OnEnabled() override;
  // Also releases a target that is still pressed: no finger would.
  void OnDisabled() override;

 private:
  template <class... A>
  void Forward(std::string_view event, const A&... arguments);
  void ForwardPress(bool pressed);
  std::vector<std::string_view> underway_;
  bool isPressed_ = false;
};

}  // namespace interface
