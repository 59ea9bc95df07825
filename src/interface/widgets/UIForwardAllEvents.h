// Forwards all interface events of its object, such as clicks and drags, to `target`. When its own object is
// shown or hidden, it calls `OnEnabled` or `OnDisabled` of `target`'s components, if these methods are
// registered.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIForwardAllEvents final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIForwardAllEvents>& type);
  engine::Ref<engine::SceneObject> target;
  // If `target` isn't set, it is found by the name of its interface and its path there.
  std::string targetRoot;
  std::string targetName;
  bool tellsOfItself = true;  // also tells the target when this object is shown or hidden

  void OnEnabled() override;
  // Also sends the target the release of a press that isn't over: a hidden object doesn't learn that the
  // finger was lifted.
  void OnDisabled() override;

 private:
  template <class... A>
  void Forward(std::string_view event, const A&... arguments);
  void ForwardPress(bool pressed);
  std::vector<std::string_view> underway_;
  bool isPressed_ = false;
};

}  // namespace interface
