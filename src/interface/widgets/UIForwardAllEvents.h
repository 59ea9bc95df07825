// Forwards every interface event of its object to `target`. When it is shown or hidden, the target's
// components run their `OnEnabled` or `OnDisabled`, if they describe these as methods.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIForwardAllEvents final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIForwardAllEvents>& type);
  engine::Ref<engine::SceneObject> target;
  // Interface and path of the target, used if `target` isn't set.
  std::string targetRoot;
  std::string targetName;
  bool tellsOfItself = true;  // forwards being shown and hidden, too

  void OnEnabled() override;
  // Also releases the target if it is pressed, as a hidden object gets no release.
  void OnDisabled() override;

 private:
  template <class... A>
  void Forward(std::string_view event, const A&... arguments);
  void ForwardPress(bool pressed);
  std::vector<std::string_view> underway_;
  bool isPressed_ = false;
};

}  // namespace interface
