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

  // Without one the character stands where it is put.
  SCharacterController* controller() const { return controller_.Get(); }

  // From the character: once its parts are there, and once it stands in a battle.
  void DoAwake();
  void DoInit();
  virtual void DoUpdate(LFloat deltaTime);

  // Now, with collisions; then `Directly`, without.
  void Move(const LVector3& displacement);
  void MoveDirectly(const LVector3& displacement);
  // Spread over `time` seconds.
  void Move(const LVector3& displacement, LFloat time, bool penetrateWall);
  // In the character's own space.
  void MoveRelatively(const LVector3& displacement);
  // Along a path, for agents that know one. The callback comes once.
  virtual void MoveTo(const LVector3& target, LFloat moveSpeed, LFloat rotationSpeed,
                      MoveToCompletedCallback callback);
  virtual void ResetMoveSpeed(LFloat /*speed*/) {}
  virtual void UpdateByGravity() {}
  virtual void Stop();

  // About the vertical; a direction without a horizontal part changes nothing.
  void LookTo(LVector3 direction);
  void LookAt(const LVector3& target);
  void RotateTowards(LVector3 direction, LFloat rotationSpeed);
  void Rotate(const LVector3& axis, LFloat rotationSpeed);

  // False, and no move, without valid ground below the target.
  bool Teleport(const LVector3& target);
  void TeleportAnyway(const LVector3& target);
  void TeleportSimple(const LVector3& target);
  // Back onto ground near where it fell out of the world.
  bool TeleportSafe();
  static bool CalcValidPosition(const LVector3& position, LVector3& validPosition);
  static bool CalcValidPosition(const LVector3& position, LFloat rayLength, LVector3& validPosition);
  // On a ring about the centre, beginning in a direction.
  static bool CalcValidPosition(const LVector3& center, LFloat radius, const LVector3& baseDir,
                                int32_t attemptCount, LVector3& validPosition);
  static bool CalcValidPosition(const LVector3& center, LFloat radius, const LVector3& baseDir,
                                int32_t attemptCount, LFloat rayLength, LVector3& validPosition,
                                const std::function<bool(const LVector3&)>& extraCheck);

  // Somebody else switches the body from here on, so that a push through walls doesn't give it back.
  void ForgetBody() { hasLeftBody_ = false; }
  // Makes the body `scale` times as large as it was designed.
  void OverrideCollider(LFloat scale);

  virtual void DumpBuffer(std::string& text);
  virtual void Dump(engine::JsonObject& /*json*/) {}

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;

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
  // Through walls, and found by nobody, while the body is off.
  void LeaveBody();
  void ReturnToBody();
  void Place(const LVector3& position);

  engine::Ref<SCharacterController> controller_;
  std::vector<Mover> movers_;
  bool hasLeftBody_ = false;
};

}  // namespace battle
