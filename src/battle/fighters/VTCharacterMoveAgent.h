// Moves and turns a simulated character: single steps that collide, displacements spread over time, and
// teleports onto valid ground. Agents that follow a path derive from it.
#pragma once

#include <functional>

#include "battle/fighters/SCharacterController.h"
#include "engine/Component.h"
#include "engine/JsonValue.h"

namespace battle {

class VTCharacterMoveAgent : public engine::Component {
 public:
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;
  using MoveToCompletedCallback = std::function<void(bool reached)>;

  static void Describe(engine::TypeBuilder<VTCharacterMoveAgent>& type);

  // Without a controller the character can't move.
  SCharacterController* controller() const { return controller_.Get(); }

  // Called by the character: DoAwake when its components exist, DoInit when it enters a battle.
  void DoAwake();
  void DoInit();
  virtual void DoUpdate(LFloat deltaTime);

  // Move at once: `Move` with collisions, `MoveDirectly` without.
  void Move(const LVector3& displacement);
  void MoveDirectly(const LVector3& displacement);
  // Spreads the move over `time` seconds, through walls with `penetrateWall`.
  void Move(const LVector3& displacement, LFloat time, bool penetrateWall);
  // `displacement` is in the character's local space.
  void MoveRelatively(const LVector3& displacement);
  // Walks along a path, for agents that can find one. The callback runs once.
  virtual void MoveTo(const LVector3& target, LFloat moveSpeed, LFloat rotationSpeed,
                      MoveToCompletedCallback callback);
  virtual void ResetMoveSpeed(LFloat /*speed*/) {}
  virtual void UpdateByGravity() {}
  virtual void Stop();

  // LookTo, LookAt and RotateTowards turn about the vertical axis only. Speeds are degrees per second.
  void LookTo(LVector3 direction);
  void LookAt(const LVector3& target);
  void RotateTowards(LVector3 direction, LFloat rotationSpeed);
  void Rotate(const LVector3& axis, LFloat rotationSpeed);

  // False, without moving, if there is no valid ground below the target.
  bool Teleport(const LVector3& target);
  void TeleportAnyway(const LVector3& target);
  void TeleportSimple(const LVector3& target);
  // Returns a character that fell out of the world to ground nearby; false if there is none.
  bool TeleportSafe();
  static bool CalcValidPosition(const LVector3& position, LVector3& validPosition);
  // Tries `attemptCount` places on a circle around `center`, the first one in the direction `baseDir`. False
  // if none is valid.
  static bool CalcValidPosition(const LVector3& center, LFloat radius, const LVector3& baseDir,
                                int32_t attemptCount, LVector3& validPosition);

  // Call before enabling or disabling the body directly: a running move through walls then no longer enables
  // it at its end.
  void ForgetBody() { hasLeftBody_ = false; }
  // Makes the body `scale` times as large as it was designed.
  void OverrideCollider(LFloat scale);

  virtual void DumpBuffer(std::string& text);
  virtual void Dump(engine::JsonObject& /*json*/) {}

  void OnCreated() override;

 protected:
  VTTransform& Pose() const;

 private:
  // A displacement that is spread over some time.
  struct Mover {
    LVector3 velocity;
    LFloat time;
    LFloat movingTime;
    bool isMoving = false;
    bool penetrateWall = false;
  };
  void UpdateMovers(LFloat deltaTime);
  // Disables the body: the character passes through walls, and attacks and areas don't find it.
  void LeaveBody();
  void ReturnToBody();
  void Place(const LVector3& position);

  engine::Ref<SCharacterController> controller_;
  std::vector<Mover> movers_;
  bool hasLeftBody_ = false;
};

}  // namespace battle
