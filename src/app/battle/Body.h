// A simple simulated body: players steer some of them, the others wander. Bodies that meet stagger back and
// the one with the worse luck loses energy.
#pragma once

#include "lockstep/loop/Tick.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/states/Expiry.h"

namespace app {

using battle::LFloat;
using battle::LVector3;

class Body final : public battle::NetObject {
 public:
  static void Describe(engine::TypeBuilder<Body>& type);

  int32_t playerID = 0;  // 0 wanders by itself
  LFloat speed = LFloat(4);
  LFloat arena = LFloat(12);  // half the edge of the square that it stays in

  void ApplyInput(const battle::LockstepInput& input);
  bool WantsToMove() const { return direction_ != LVector3::zero; }
  // One step along the wished direction, or back from a collision.
  void Walk(LFloat pace);
  void Turn(const LVector3& direction) { direction_ = direction; }

  void DumpBuffer(std::string& text) override;
  void OnCreated() override;
  void OnStarted() override;

 private:
  void OnContact(battle::VTColliderProxy& other, Lockstep::Collision::ECollisionEvent type);
  void Wander();

  LVector3 direction_;
  int32_t energy_ = 100;
};

// Its three states.
class StandState final : public battle::BaseState {
 public:
  static void Describe(engine::TypeBuilder<StandState>& type);
  void Init(battle::AIBehaviors&, const InitParam*) override {}
  bool Reason(battle::AIBehaviors& fsm) override;
  void Action(battle::AIBehaviors&) override {}
  void StateEnded(battle::AIBehaviors&) override {}
};

class WalkState final : public battle::BaseState {
 public:
  static void Describe(engine::TypeBuilder<WalkState>& type);
  void Init(battle::AIBehaviors&, const InitParam*) override {}
  bool Reason(battle::AIBehaviors& fsm) override;
  void Action(battle::AIBehaviors& fsm) override;
  void StateEnded(battle::AIBehaviors&) override {}
};

class StaggerState final : public battle::BaseState {
 public:
  static void Describe(engine::TypeBuilder<StaggerState>& type);
  LFloat duration = LFloat::half;
  void Init(battle::AIBehaviors&, const InitParam*) override { end_ = battle::Expiry(duration); }
  bool Reason(battle::AIBehaviors& fsm) override;
  void Action(battle::AIBehaviors& fsm) override;
  void StateEnded(battle::AIBehaviors&) override {}

 private:
  battle::Expiry end_;
};

}  // namespace app
