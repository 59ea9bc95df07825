// A scripted camera that a state shows in place of the main one. Meanwhile the interface is hidden and every
// character's AI stands still.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

// What is shown; the presentation implements it.
class CameraStage {
 public:
  // Null where nobody watches.
  static inline CameraStage* current = nullptr;

  virtual ~CameraStage() = default;
  virtual void EnableMainCamera(bool enabled) = 0;
  virtual void EnableGUI(bool enabled) = 0;
  // Puts the main camera at the pose and lets it glide back.
  virtual void RecoverFrom(engine::Vector3 position, engine::Quaternion rotation,
                           std::function<void()> completed) = 0;
};

class CustomizedCamera {
 public:
  // Once until it ends. The AI goes on too when `owner` is destroyed.
  void Play(const engine::SceneObject& camera, engine::Component& owner);
  // The AI goes on when the main camera is back.
  void Stop();
  // At once.
  void Abort();

 private:
  // Lives in the simulation's timers, so that it ends in the same tick everywhere.
  struct Lock;
  std::shared_ptr<Lock> lock_;
  engine::Ref<engine::SceneObject> instance_;
};

}  // namespace battle
