// Moves what is no part of the simulation, such as rewards on their way to the player: the engine's colliders
// and floats in place of the battle's own.
#pragma once

#include <functional>

#include "engine/stage/physics/Physics.h"

namespace battle {

class CharacterMoveAgent : public engine::Component {
 public:
  using MoveToCompletedCallback = std::function<void(bool reached)>;
  using Vector3 = engine::Vector3;

  static void Describe(engine::TypeBuilder<CharacterMoveAgent>& type);

  Vector3 gravity{0, -9.82f, 0};
  bool gravityEnabled = true;
  engine::LayerMask groundMask = engine::LayerMask::All();

  // May be none, or disabled: then nothing stops the object.
  engine::CharacterController* controller() const { return controller_.Get(); }

  // Each tells where the move was stopped, as the controller does.
  int32_t Move(Vector3 displacement);
  int32_t MoveRelatively(Vector3 displacement);
  void MoveDirectly(Vector3 displacement);
  // Spread over `time` seconds of fixed steps, for which somebody has to call OnFixedUpdate.
  void Move(Vector3 displacement, float time);
  // Along the ground at that speed; true when it stands on it.
  bool SimpleMove(Vector3 velocity);
  void OnFixedUpdate();
  void UpdateByGravity();

  virtual void MoveTo(Vector3 target, float moveSpeed, float rotationSpeed, MoveToCompletedCallback callback);
  virtual void Stop() { movers_.clear(); }

  // About the vertical, as for the simulated agent; speeds are degrees a second of fixed steps.
  void LookTo(Vector3 direction);
  void LookAt(Vector3 target);
  void RotateTowards(Vector3 direction, float rotationSpeed);
  void Rotate(Vector3 axis, float rotationSpeed);

  // Onto the ground below the target; false, and no move, without any.
  bool Teleport(Vector3 target);
  void TeleportAnyway(Vector3 target);
  void TeleportSimple(Vector3 target);
  bool TeleportSafe();
  bool CalcValidPosition(Vector3 position, float rayLength, Vector3& validPosition) const;
  // On a ring about the centre, beginning in a direction.
  bool CalcValidPosition(Vector3 center, float radius, Vector3 baseDir, int32_t attemptCount, float rayLength,
                         Vector3& validPosition, const std::function<bool(Vector3)>& extraCheck = {}) const;

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool&) override { movers_.clear(); }

 private:
  struct Mover {
    Vector3 velocity;
    float time;
    float movingTime;
  };
  bool IsControlled() const { return controller_ && controller_->IsEnabled(); }

  engine::Ref<engine::CharacterController> controller_;
  std::vector<Mover> movers_;
};

}  // namespace battle
