// The camera that follows this device's player. Nothing simulated reads it.
#pragma once

#include "battle/data/CameraTypes.h"
#include "engine/SceneObject.h"

namespace battle {

class Player;

class MainCamera {
 public:
  // Null in programs that display nothing.
  static inline MainCamera* current = nullptr;

  virtual ~MainCamera() = default;
  // Sets the room's camera and its first target; either may be null. All three are null when the room ends.
  virtual void SetGameMainCamera(engine::SceneObject* room, engine::SceneObject* camera,
                                 engine::Transform* target) = 0;
  virtual void SetFollowTarget(Player& player) = 0;
  // Null before the room's camera is set.
  virtual engine::Transform* GetCamera() const { return nullptr; }
  virtual void ResetToInitPosition() = 0;
  // Move the camera to a target and back, in so many seconds.
  virtual void StartFreeMove(const engine::Transform& target, float moveToTime, bool keepOffset) = 0;
  virtual void StopFreeMove(float moveBackTime) = 0;
  // Stores camera values until StopCustomState. The camera moves without them.
  virtual void StartCustomState(const CameraStateData& /*state*/) {}
  virtual void StopCustomState() {}
  virtual void Shake(CameraShakeIntensity intensity) = 0;
  // Turn the view with a running player, or towards its opponent; DoRunRotOppo returns whether it did.
  virtual void DoRunRot(float delta) = 0;
  virtual bool DoRunRotOppo(const engine::Transform& self, const engine::Transform& lookTarget,
                            bool isDodging) = 0;
};

}  // namespace battle
