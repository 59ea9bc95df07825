/*
 * Creates a pivot below the object found by path and hands it to the base class as the target. If
 * the pivot is lost, the search is repeated in each late frame.
 */
#include "interface/followers/UIFollowTargetEx.h"

#include "core/SceneOperations.h"
#include "engine/base/Log.h"

namespace interface {

void UIFollowTargetEx::Describe(engine::TypeBuilder<UIFollowTargetEx>& type) {
  using Self = UIFollowTargetEx;
  type.Base<UIFollowTarget>();
  type.Fields<&Self::targetPath, &Self::offset>();
}

bool UIFollowTargetEx::BindTarget() {
  engine::World& world = engine::Service<engine::World>();
  engine::SceneObject* const found = world.Find(targetPath);
  if (!found) return false;
  // Binding again must not leave the former pivot in the scene.
  if (pivot) world.Destroy(*pivot);
  pivot = &world.CreateObject("UIPivot", &found->GetTransform());
  // The base class finds the game camera by the layer of its target.
  pivot->SetLayer(found->GetLayer());
  target = &pivot->GetTransform();
  target->SetLocalPosition(offset);
  return true;
}

void UIFollowTargetEx::OnStarted() {
  // If the target doesn't exist yet, `OnLateFrame` looks for it again.
  if (BindTarget()) UIFollowTarget::OnStarted();
}

void UIFollowTargetEx::OnLateFrame() {
  if (!target && !BindTarget()) return engine::Log::Error("Target path invalid:{0}", targetPath);
  UIFollowTarget::OnLateFrame();
}

void UIFollowTargetEx::OnDestroyed() {
  // The pivot hangs below a foreign object, so it wouldn't disappear together with the widget.
  if (pivot) engine::Service<engine::World>().Destroy(*pivot);
}

}  // namespace interface
