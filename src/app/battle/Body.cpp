/*
 * Moves a body through three states, Stand, Walk and Stagger, which share its `direction_`. Input,
 * the wander timer and collisions write the direction; the states' `Reason` methods read it to
 * choose the next state, and their `Action` methods call `Walk` to move along it.
 */
#include "app/battle/Body.h"

#include "core/FixedPointFields.h"
#include "core/TimeInfoManager.h"
#include "core/UtilExRandom.h"
#include "math/LMath.h"

namespace app {

using battle::AIBehaviors;
using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::VTColliderProxy;
using Lockstep::Collision::ECollisionEvent;

namespace {

Body& BodyOf(AIBehaviors& fsm) {
  return *fsm.GetComponent<Body>();
}

// Whether the machine stays in its state.
bool StayUnless(bool leaves, AIBehaviors& fsm, std::string_view next) {
  // The switch happens before the result is returned, so a false result means that the next state
  // is already chosen.
  if (leaves) fsm.ChangeActiveStateByName(next, nullptr);
  return !leaves;
}

}  // namespace

void Body::Describe(engine::TypeBuilder<Body>& type) {
  type.Name("Sample.Body").Base<NetObject>();
  type.Method("GetCurrentStateName", &Body::GetCurrentStateName);
  type.Field("playerID", &Body::playerID).Field("speed", &Body::speed).Field("arena", &Body::arena);
}

void Body::OnCreated() {
  NetObject::OnCreated();
  // Without a machine the body doesn't listen for contacts either.
  if (!fsm()) return;
  // The machine has the object's own states, and begins with the first.
  for (battle::BaseState* state : GetSceneObject().GetComponents<battle::BaseState>())
    fsm()->states.emplace_back(state);
  // The order of the state components decides where the machine starts, and this must be set
  // before it is activated.
  if (!fsm()->states.empty()) fsm()->initialState = fsm()->states[0];
  fsm()->SetActive(true);
  if (auto* collider = GetComponent<VTColliderProxy>()) Listen(collider->OnTriggerEvent, &Body::OnContact);
}

void Body::OnStarted() {
  // `playerID` is read only here, so it must be set before the start; a steered body gets no
  // timer.
  if (playerID == 0) core::TimeInfoManager::StartLTimer(15000, {this, &Body::Wander});
}

void Body::Wander() {
  // Two statements fix the order of the draws. As arguments of one call, C++ would leave it open,
  // and clients could get x and z swapped.
  const LFloat x = UtilEx::RandomRange(LFloat::negOne, LFloat::one);
  const LFloat z = UtilEx::RandomRange(LFloat::negOne, LFloat::one);
  direction_ = LVector3(x, LFloat::zero, z).normalized();
}

void Body::ApplyInput(const battle::LockstepInput& input) {
  if (input.key != BattleKeyType::Move && input.key != BattleKeyType::ChangeDir) return;
  direction_ = input.state == BattleKeyState::KeyUp ? LVector3::zero : input.dir;
}

void Body::Walk(LFloat pace) {
  LVector3 place = transform3D()->position() + direction_ * (speed * pace * battle::kTick);
  // Each axis is clamped alone, so a body slides along an edge: at x = 12 it can still move in z.
  place.x = Lockstep::Math::LMath::Clamp(place.x, -arena, arena);
  place.z = Lockstep::Math::LMath::Clamp(place.z, -arena, arena);
  transform3D()->position(place);
}

void Body::OnContact(VTColliderProxy& other, ECollisionEvent type) {
  auto* body = other.GetComponent<Body>();
  if (type != ECollisionEvent::Enter || !body) return;
  energy_ -= UtilEx::RandomRange(0, 5);
  // Points away from the other body: at x = 3 against x = 2, with the rest equal, the direction is
  // (1, 0, 0).
  Turn((transform3D()->position() - body->transform3D()->position()).normalized());
  ChangeStateByName("Stagger");
}

void Body::DumpBuffer(std::string& text) {
  NetObject::DumpBuffer(text);
  text += engine::Format("energy:{0} ", energy_);
}

void StandState::Describe(engine::TypeBuilder<StandState>& type) {
  type.Name("Sample.StandState").Base<BaseState>();
}
bool StandState::Reason(AIBehaviors& fsm) {
  return StayUnless(BodyOf(fsm).WantsToMove(), fsm, "Walk");
}

void WalkState::Describe(engine::TypeBuilder<WalkState>& type) {
  type.Name("Sample.WalkState").Base<BaseState>();
}
bool WalkState::Reason(AIBehaviors& fsm) {
  return StayUnless(!BodyOf(fsm).WantsToMove(), fsm, "Stand");
}
void WalkState::Action(AIBehaviors& fsm) {
  BodyOf(fsm).Walk(LFloat::one);
}

void StaggerState::Describe(engine::TypeBuilder<StaggerState>& type) {
  type.Name("Sample.StaggerState").Base<BaseState>().Field("duration", &StaggerState::duration);
}
bool StaggerState::Reason(AIBehaviors& fsm) {
  // The direction outlasts the stagger, so the body walks on the same way. If input has cleared it
  // meanwhile, `WalkState::Reason` leads on to Stand.
  return StayUnless(end_.IsReached(), fsm, "Walk");
}
void StaggerState::Action(AIBehaviors& fsm) {
  BodyOf(fsm).Walk(LFloat::half);
}

}  // namespace app
