// Darkens the screen for a moment, by a dark object directly in front of the camera.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class CameraShade final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraShade>& type);

  float targetValue = 1;  // opacity when the screen is darkest
  // Seconds.
  float fadeInTime = 0.1f;
  float fadeOutTime = 0.1f;

  // Darkens the screen for `duration` seconds. Does nothing if it is still dark from an earlier call.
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
  std::unique_ptr<engine::Material> mat_;  // copied material of the object that darkens the screen
};

}  // namespace battle
