// The camera that follows this device's player. It is only told things; nothing simulated reads it.
#pragma once

#include "battle/data/CameraTypes.h"
#include "engine/SceneObject.h"

namespace battle {

class Player;

class MainCamera {
 public:
  // Null where nobody watches.
  static inline MainCamera* current = nullptr;

  virtual ~MainCamera() = default;
  // The room's camera and what it looks at first; either may be none. With none it belongs to no room.
  virtual void SetGameMainCamera(engine::SceneObject* room, engine::SceneObject* camera,
                                 engine::Transform* target) = 0;
  virtual void SetFollowTarget(Player& player) = 0;
  // Null while it has none.
  virtual engine::Transform* GetCamera() const { return nullptr; }
  virtual void ResetToInitPosition() = 0;
  // Away to a target and back, in so many seconds.
  virtual void StartFreeMove(const engine::Transform& target, float moveToTime, bool keepOffset) = 0;
  virtual void StopFreeMove(float moveBackTime) = 0;
  // Until it is stopped, whatever state the fight puts the rig into.
  virtual void StartCustomState(const CameraStateData& /*state*/) {}
  virtual void StopCustomState() {}
  virtual void Shake(CameraShakeIntensity intensity) = 0;
  // Helps the view after a running player, or towards its opponent; the latter tells whether it did.
  virtual void DoRunRot(float delta) = 0;
  virtual bool DoRunRotOppo(const engine::Transform& self, const engine::Transform& lookTarget,
                            bool isDodging) = 0;
};

}  // namespace battle
