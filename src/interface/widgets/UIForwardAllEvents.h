// Repeats every interface event of its object on another one. What it does when it is shown or hidden, the
// other's components do too, as far as they describe OnEnabled and OnDisabled.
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

  void OnEnabled() override;
  void OnDisabled() override { Forward("OnDisabled"); }

 private:
  template <class... A>
  void Forward(std::string_view event, const A&... arguments);
  std::vector<std::string_view> underway_;
};

}  // namespace interface
