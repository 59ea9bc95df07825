// A scripted camera that a state shows instead of the main camera. Meanwhile the interface is hidden and the
// AI of all characters is locked.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

// Controls main camera and interface; implemented by the view.
class CameraStage {
 public:
  // Null without a view.
  static inline CameraStage* current = nullptr;

  virtual ~CameraStage() = default;
  // Each is off as long as anybody keeps what this returns.
  virtual std::shared_ptr<void> HoldMainCamera() = 0;
  virtual std::shared_ptr<void> HoldGUI() = 0;
  // Puts the main camera at the pose and lets it glide back.
  virtual void RecoverFrom(engine::Vector3 position, engine::Quaternion rotation,
                           std::function<void()> completed) = 0;
};

class CustomizedCamera {
 public:
  // Once until it ends. The AI goes on too when `owner` is destroyed. Nothing happens in a battle that is
  // over, where no tick would end it.
  void Play(const engine::SceneObject& camera, engine::Component& owner);
  // Ends the camera. The AI is unlocked when the main camera has glided back.
  void Stop();
  // Ends the camera without gliding; for a destroyed owner.
  void Abort();
  // The battle is over, and the states stay as they are: main camera and interface come back at once.
  static void HideAll();

 private:
  // The lock on the AI. A simulation timer holds it, so that all clients unlock in the same tick.
  struct Lock;
  std::shared_ptr<Lock> lock_;
  static inline std::vector<std::weak_ptr<Lock>> locks_;
};

}  // namespace battle
