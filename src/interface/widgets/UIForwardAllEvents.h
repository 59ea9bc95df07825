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
  // Also cancels the press: a hidden object doesn't learn that the finger was lifted.
  void OnDisabled() override;
  // If a finger presses this object, sends the target the release, as of a cancelled touch. Call it before
  // `target` is cleared.
  void CancelPress();

 private:
  template <class... A>
  void Forward(std::string_view event, const A&... arguments);
  void ForwardPress(bool pressed);
  std::vector<std::string_view> underway_;
  std::optional<int32_t> finger_;  // id of the pointer that presses this object
};

}  // namespace interface
