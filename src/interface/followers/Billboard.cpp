/*
 * Rotates objects towards a camera at two different moments. `Billboard` does it in the render
 * callback, so the result can differ for each camera that draws the object. `BillboardUI` does it
 * once per frame and keeps the camera's transform until that reference becomes null.
 */
#include "interface/followers/Billboard.h"

#include "interface/toolkit/UIUtils.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using engine::Vector3;

void Billboard::Describe(engine::TypeBuilder<Billboard>& type) {
  type.Base<Component>().Base<engine::RenderWatcher>();
}

void Billboard::OnWillRender(engine::Camera& drawing) {
  const engine::Camera* const main = battle::GameMainCamera::Instance->camera();
  const engine::Camera& seenBy = main && main->GetSceneObject().IsActiveInHierarchy() ? *main : drawing;
  Vector3 towards = seenBy.GetTransform().GetPosition() - GetTransform().GetPosition();
  towards.y = 0;
  towards = towards.Normalized();
  // A camera straight above or below leaves no horizontal direction to look in, so the old
  // rotation stays.
  if (towards == Vector3() || GetTransform().GetForward() == towards) return;
  GetTransform().SetRotation(engine::Quaternion::LookRotation(towards));
}

void BillboardUI::Describe(engine::TypeBuilder<BillboardUI>& type) {
  type.Base<Component>();
}

void BillboardUI::OnFrame() {
  if (!camTr_) {
    const engine::Camera* const camera = UIUtils::GetCamera(GetSceneObject());
    if (!camera) return;
    camTr_ = &camera->GetTransform();
  }
  // Points from the camera to the object, so the object's forward axis looks away from the viewer.
  const Vector3 away = (GetTransform().GetPosition() - camTr_->GetPosition()).Normalized();
  GetTransform().SetLocalRotation(engine::Quaternion::LookRotation(away, away.Cross(Vector3::Right())));
}

}  // namespace interface
