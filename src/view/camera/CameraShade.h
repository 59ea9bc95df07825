// Darkens the picture for a moment by something drawn right before the camera.
#pragma once

#include "engine/stage/rendering/Renderer.h"

namespace battle {

class CameraShade final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraShade>& type);

  float targetValue = 1;  // the opacity it reaches
  // Seconds.
  float fadeInTime = 0.1f;
  float fadeOutTime = 0.1f;

  // Nothing while one runs.
  void Begin(float duration);
  void End();
  bool IsRunning() const { return isRunning_; }

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  void SetAlpha(float alpha);

  bool isRunning_ = false;
  float time_ = 0;
  float duration_ = 0;
  std::unique_ptr<engine::Material> mat_;  // the overlay's own
};

}  // namespace battle
