/*
 * Draws a mirror image into a texture with a disabled camera of its own. `OnWillRender` picks the
 * camera to imitate, lets `SetUp` create whatever is still missing, mirrors that camera's view at
 * the object's plane and hands the picture to the material. `OnDisabled` takes camera and texture
 * down, and the next draw builds them again.
 */
#include "view/reflections/PlanarReflection.h"

#include <algorithm>

#include "engine/World.h"
#include "view/camera/GameMainCamera.h"
#include "view/reflections/Mirror.h"

namespace battle {
namespace {

constexpr int32_t kPictureSize = 1024;

}  // namespace

// Called before a camera draws the mirror. The mirror reflects the main camera's view, once per frame. While
// the main camera is off, it reflects the view of the camera that is drawing.
void PlanarReflection::OnWillRender(engine::Camera& drawing) {
  const auto frame = static_cast<int64_t>(engine::Service<engine::World>().GetTime().frame);
  const engine::Camera* main = GameMainCamera::Instance->camera();
  if (main && !main->IsActiveAndEnabled()) main = nullptr;
  if (!engine::Graphics::current || (main && frame_ == frame)) return;
  const engine::Camera& like = main ? *main : drawing;
  SetUp(like);
  if (!reflectionMaterial_) return;
  engine::Camera& camera = *reflectionCamera_;
  // The right-hand matrix acts first: points are mirrored in the world and then moved into camera
  // space.
  camera.SetWorldToCamera(like.GetWorldToCamera() *
                          ReflectAt(GetTransform().GetUp(), GetTransform().GetPosition()));
  camera.SetProjection(like.GetProjection());
  camera.settings.targetTexture = &**reflectionRT_;
  // If the draw is refused, `frame_` stays as it was, so a later camera in this frame tries again.
  if (!RenderMirrored(camera, GetComponent<engine::Renderer>())) return;
  ShowReflection(*reflectionMaterial_, &**reflectionRT_);
  frame_ = frame;
}

void PlanarReflection::SetUp(const engine::Camera& like) {
  if (!reflectionCamera_) {
    engine::SceneObject& object =
        engine::Service<engine::World>().CreateObject("RefCam_" + GetSceneObject().GetName());
    reflectionCamera_ = &object.AddComponent<engine::Camera>();
    reflectionCamera_->SetEnabled(false);  // only `OnWillRender` draws with it
    reflectionCamera_->CopyFrom(like);
    reflectionCamera_->settings.rect = {0, 0, 1, 1};
  }
  if (!reflectionRT_) {
    // Clamping prevents a division by zero and a side of 0: 4 gives 256 pixels, 0 gives 1024 and
    // 5000 gives 1.
    const int32_t side = kPictureSize / std::clamp(downSampling, 1, kPictureSize);
    reflectionRT_.emplace(*engine::Graphics::current, engine::Graphics::TargetFormat{side, side, 24});
  }
  const auto* const surface = GetComponent<engine::Renderer>();
  if (!reflectionMaterial_ && surface) reflectionMaterial_ = surface->GetSharedMaterial();
}

void PlanarReflection::OnDisabled() {
  // The material must let go of the picture before `reflectionRT_` releases it.
  if (reflectionMaterial_) ShowReflection(*reflectionMaterial_, nullptr);
  if (reflectionCamera_) engine::Service<engine::World>().DestroyNow(reflectionCamera_->GetSceneObject());
  reflectionRT_.reset();
  frame_ = -1;
}

}  // namespace battle
