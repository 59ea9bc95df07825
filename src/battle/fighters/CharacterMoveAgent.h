// Moves objects that aren't simulated, such as rewards on their way to the player. Uses the engine's
// colliders and floating-point numbers.
#pragma once

#include <functional>

#include "engine/scene/physics/Physics.h"

namespace battle {

class CharacterMoveAgent : public engine::Component {
 public:
  using MoveToCompletedCallback = std::function<void(bool reached)>;
  using Vector3 = engine::Vector3;

  static void Describe(engine::TypeBuilder<CharacterMoveAgent>& type);

  Vector3 gravity{0, -9.82f, 0};
  bool gravityEnabled = true;
  engine::LayerMask groundMask = engine::LayerMask::All();

  // Return the sides on which the move was stopped, as CharacterController::Move does.
  int32_t Move(Vector3 displacement);
  int32_t MoveRelatively(Vector3 displacement);
  void MoveDirectly(Vector3 displacement);

  virtual void MoveTo(Vector3 target, float moveSpeed, float rotationSpeed, MoveToCompletedCallback callback);
  virtual void Stop() { movers_.clear(); }

  // Moves onto the ground below the target; false, without moving, if there is none.
  bool Teleport(Vector3 target);
  void TeleportAnyway(Vector3 target);
  void TeleportSimple(Vector3 target);
  bool CalcValidPosition(Vector3 position, float rayLength, Vector3& validPosition) const;

  void OnCreated() override;

  // ---- Nothing in the program calls these.
  // Stops the object at obstacles. While the controller is null or disabled, the object passes through
  // everything.
  engine::CharacterController* controller() const { return controller_.Get(); }
  // Spreads the move over `time` seconds. The owner must call OnFixedUpdate in each fixed step.
  void Move(Vector3 displacement, float time);
  // Moves along the ground for one fixed step. Returns whether the object stands on the ground.
  bool SimpleMove(Vector3 velocity);
  void OnFixedUpdate();
  void UpdateByGravity();
  // LookTo, LookAt and RotateTowards turn about the vertical axis only. Speeds are degrees per second.
  void LookTo(Vector3 direction);
  void LookAt(Vector3 target);
  void RotateTowards(Vector3 direction, float rotationSpeed);
  void Rotate(Vector3 axis, float rotationSpeed);
  bool TeleportSafe();
  // Tries `attemptCount` places on a circle around `center`, the first one in the direction `baseDir`. False
  // if none has ground below it and passes `extraCheck`.
  bool CalcValidPosition(Vector3 center, float radius, Vector3 baseDir, int32_t attemptCount, float rayLength,
                         Vector3& validPosition, const std::function<bool(Vector3)>& extraCheck = {}) const;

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
