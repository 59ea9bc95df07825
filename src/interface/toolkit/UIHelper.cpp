/*
 * Copies a control under the same parent as its source, and switches a control's focus markers.
 */
#include "interface/toolkit/UIHelper.h"

#include "core/SceneOperations.h"
#include "engine/Instantiate.h"

namespace interface {

void UIHelper::Describe(engine::TypeBuilder<UIHelper>& type) {
  type.StaticMethods<&SetFocus>();
  // Clone takes a reference, so this wrapper handles null from scripts and returns null for it.
  type.StaticMethod("Clone", [](const engine::Transform* src) { return src ? &Clone(*src) : nullptr; });
}

engine::Transform& UIHelper::Clone(const engine::Transform& src) {
  engine::Transform& copy = engine::Instantiate(src.GetSceneObject(), src.GetParent()).GetTransform();
  CommonExtern::CopyFrom(copy, src);
  return copy;
}

void UIHelper::SetFocus(const engine::Transform* ctrl, bool focused) {
  if (!ctrl) return;
  const engine::Transform* marker = ctrl->Find("Active");
  // "Focus" counts only without an "Active" child. A missing marker is skipped.
  if (!marker) marker = ctrl->Find("Focus");
  if (marker) marker->GetSceneObject().SetActive(focused);
  if (marker = ctrl->Find("Deactive"); marker) marker->GetSceneObject().SetActive(!focused);
}

}  // namespace interface
