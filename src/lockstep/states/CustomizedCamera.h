// A scripted camera that a state shows instead of the main camera. Meanwhile the interface is hidden and the
// AI of all characters is locked.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

// Controls main camera and interface; implemented by the view.
class CameraStage {
 public:
  // Null in programs that don't render battles.
  static inline CameraStage* current = nullptr;

  virtual ~CameraStage() = default;
  // Switch the main camera or the interface off until the result is released.
  virtual std::shared_ptr<void> HoldMainCamera() = 0;
  virtual std::shared_ptr<void> HoldGUI() = 0;
  // Moves the main camera to the pose, from where it glides back; then calls `completed`.
  virtual void RecoverFrom(engine::Vector3 position, engine::Quaternion rotation,
                           std::function<void()> completed) = 0;
};

class CustomizedCamera {
 public:
  // Does nothing while the camera plays, or after the match, when no tick could end it. The AI is also
  // unlocked when `owner` is destroyed.
  void Play(const engine::SceneObject& camera, engine::Component& owner);
  // Ends the camera. The AI is unlocked when the main camera has glided back.
  void Stop();
  // Ends the camera without gliding; for a destroyed owner.
  void Abort();
  // Removes all scripted cameras from the screen, but doesn't unlock the characters' AI, which they locked.
  static void HideAll();

 private:
  // The lock on the AI. A simulation timer holds it, so that all clients unlock in the same tick.
  struct Lock;
  std::shared_ptr<Lock> lock_;
  static inline std::vector<std::weak_ptr<Lock>> locks_;
};

}  // namespace battle
