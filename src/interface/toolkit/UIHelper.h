// Copies controls, and shows which control has the focus.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

struct UIHelper {
  static void Describe(engine::TypeBuilder<UIHelper>& type);
  static engine::Transform& Clone(const engine::Transform& src);
  // Shows the control's child "Active" (or "Focus") if `focused` is true, and its child "Deactive" if not.
  static void SetFocus(const engine::Transform* ctrl, bool focused);
};

}  // namespace interface
