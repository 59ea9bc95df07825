// Darkens the screen for a moment with an object drawn directly in front of the camera.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class CameraShade final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraShade>& type);

  float targetValue = 1;  // highest opacity
  // Seconds.
  float fadeInTime = 0.1f;
  float fadeOutTime = 0.1f;

  // Does nothing while a shade is running.
  void Begin(float duration);
  void End();

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  void SetAlpha(float alpha);

  bool isRunning_ = false;
  float time_ = 0;
  float duration_ = 0;
  std::unique_ptr<engine::Material> mat_;  // a copy for this overlay
};

}  // namespace battle
