/*
 * Fades the opacity of an overlay's material in, holds it and fades it out, driven by the time
 * since `Begin`. The object is active only while this runs, and `End` may stop it early.
 */
#include "view/camera/CameraShade.h"

#include "engine/World.h"

namespace battle {

void CameraShade::Describe(engine::TypeBuilder<CameraShade>& type) {
  using Self = CameraShade;
  type.Base<Component>().Fields<&Self::targetValue, &Self::fadeInTime, &Self::fadeOutTime>();
}

void CameraShade::OnCreated() {
  auto* const overlay = GetComponent<engine::Renderer>();
  if (!overlay || !overlay->GetSharedMaterial()) return;
  // Changing the shared material would also change other objects that use it.
  mat_ = overlay->GetSharedMaterial()->Copy();
  mat_->name = overlay->GetSharedMaterial()->name + "(Clone)";
  overlay->SetMaterial(mat_.get());
  SetAlpha(0);
}

// Hides the object, unless `Begin` was called before the first frame.
void CameraShade::OnStarted() {
  if (!isRunning_) GetSceneObject().SetActive(false);
}

void CameraShade::SetAlpha(float alpha) {
  if (mat_) mat_->SetFloat("_Alpha", alpha);
}

void CameraShade::Begin(float duration) {
  // Set before the object is activated, since `OnStarted` hides an object that isn't running.
  if (std::exchange(isRunning_, true)) return;
  duration_ = duration;
  time_ = 0;
  GetSceneObject().SetActive(true);
}

void CameraShade::OnFrame() {
  if (!isRunning_) return;
  time_ += engine::Service<engine::World>().GetTime().delta;
  if (time_ >= duration_) return End();
  const float rest = duration_ - time_;
  // With a duration of 1 and fades of 0.1, opacity is half of `targetValue` at 0.05 and 0.95
  // seconds.
  SetAlpha(targetValue * (time_ < fadeInTime   ? time_ / fadeInTime
                          : rest < fadeOutTime ? rest / fadeOutTime
                                               : 1));
}

void CameraShade::End() {
  if (!std::exchange(isRunning_, false)) return;
  SetAlpha(0);
  GetSceneObject().SetActive(false);
}

}  // namespace battle
