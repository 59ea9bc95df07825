/*
 * Runs the visible life of a reward in three states that share the Reward component and a timer in
 * their base. The born state moves it along its arc, the picking state waits for the player and
 * then flies to him, and the disappear state hides it, plays the final effects and releases the
 * object. In each state, PreAction returns false when there is nothing left to do. States that
 * switch off gravity or the collider for their own movement switch them on again in StateEnded.
 */
#include "battle/stage/loot/RewardStates.h"

#include "battle/data/GameLayer.h"
#include "engine/ObjectPool.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/states/StateComponent.h"
#include "math/LMathExtension.h"

namespace battle {

using engine::Vector3;
using Lockstep::Math::LMathExtension;

namespace {

float FixedStep() {
  return engine::Service<engine::World>().GetTime().fixedDelta;
}

}  // namespace

void RewardBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  LootState::Init(fsm, param);
  reward = fsm.GetComponent<Reward>();
  currentTime = 0;
  if (!reward) engine::Log::Error("{0} is needed for {1}", "Reward", GetType().GetName());
}

bool RewardBaseState::PreAction(AIBehaviors& fsm) {
  if (!LootState::PreAction(fsm) || !reward) return false;
  // Time is added before the test. With steps of 0.25 and a duration of 1, four calls return true
  // and the fifth, at 1.25, returns false.
  currentTime += FixedStep();
  return currentTime <= duration;
}

void RewardBaseState::Describe(engine::TypeBuilder<RewardBaseState>& type) {
  type.Base<LootState>().Fields<&RewardBaseState::duration>();
}

// ---- Falling out

void RewardBornState::Init(AIBehaviors& fsm, const InitParam* param) {
  RewardBaseState::Init(fsm, param);
  if (!reward) return;
  engine::Transform& place = reward->GetTransform();
  // Read before the lift below, or the reward would come to rest at bornHeight above the ground.
  ground_ = place.GetPosition().y;
  place.SetRotation(engine::Quaternion::LookRotation(LMathExtension::ToVector3(reward->birth.forward)));
  place.SetPosition(place.GetPosition() +
                    Vector3::Up() * LootArc::GetOptions().dropArgs.bornHeight.ToFloat());
  arc_ = reward->birth.arc;
  // The arc already contains the fall, and the agent's gravity would add to it. StateEnded turns
  // it on again.
  if (reward->moveAgent()) reward->moveAgent()->gravityEnabled = false;
}

bool RewardBornState::PreAction(AIBehaviors& fsm) {
  // Calls LootState directly and so skips the timer of RewardBaseState: the arc alone decides how
  // long the fall lasts.
  return LootState::PreAction(fsm) && reward && !arc_.IsOver();
}

void RewardBornState::DoAction(AIBehaviors&) {
  // Relies on PreAction, which returns false when there is no reward.
  CharacterMoveAgent* const agent = reward->moveAgent();
  const Vector3 way = LMathExtension::ToVector3(arc_.Step());
  // Stays 0 without an agent, so the height test below is then the only one that finds the ground.
  int32_t touches = 0;
  if (agent) {
    touches = agent->MoveRelatively(way);
  } else {
    reward->GetTransform().Translate(way);
  }
  // Without ground in engine physics, the reward lands at the height where the monster stood.
  Vector3 place = reward->GetTransform().GetPosition();
  // Only a downward step can land. With the ground at 2, a fall to 1.9 is set back to 2 and
  // bounces, while a rising step that starts from 2 isn't taken for another landing.
  const bool isDown = way.y < 0 && place.y <= ground_;
  if (isDown) {
    place.y = ground_;
    reward->GetTransform().SetPosition(place);
  }
  if (isDown || (touches & engine::CharacterController::kBelow)) arc_.Bounce();
}

void RewardBornState::StateEnded(AIBehaviors& fsm) {
  if (reward && reward->moveAgent()) reward->moveAgent()->gravityEnabled = true;
  RewardBaseState::StateEnded(fsm);
}

// ---- Flight to the player

void RewardPickingState::Init(AIBehaviors& fsm, const InitParam* param) {
  RewardBaseState::Init(fsm, param);
  auto& random = engine::Service<engine::Random>();
  heightOffset_ = Vector3::Up() * random.Between(0.8f, 1.2f);
  // Drawn anew on each entry. The square lies between 0.64 and 1.44 and is compared with a squared
  // distance in Fly.
  const float threshold = random.Between(0.8f, 1.2f);
  sqrPickingThreshold_ = threshold * threshold;
  pickingTarget_ = nullptr;
  moveTime_ = 0;
}

bool RewardPickingState::PreAction(AIBehaviors& fsm) {
  if (!reward) return false;
  // Happens once, when the target is found: gravity and collider go off for the flight, until
  // StateEnded.
  if (!pickingTarget_ && reward->GetPickingTarget()) {
    pickingTarget_ = reward->GetPickingTarget();
    if (reward->moveAgent()) reward->moveAgent()->gravityEnabled = false;
    reward->EnableCollider(false);
  }
  // The duration limits only the wait. If it runs out, the state ends without OnPicked and nothing
  // is granted; once the flight has begun, only arrival ends it.
  if (!pickingTarget_) return RewardBaseState::PreAction(fsm);
  if (!Fly(*pickingTarget_)) return true;
  reward->OnPicked();
  return false;
}

bool RewardPickingState::Fly(const Player& target) {
  const auto& options = LootArc::GetOptions();
  moveTime_ += FixedStep();
  const Vector3 aim = target.GetTransform().GetPosition();
  // Aims anew in each tick, so the reward follows a moving player.
  const Vector3 direction = (aim + heightOffset_ - reward->GetTransform().GetPosition()).Normalized();
  // Speed grows with flight time. With a base of 5 and an acceleration of 10, it is 10 after half
  // a second, which moves the reward 0.2 in a step of 0.02.
  const float speed = options.flySpeed.ToFloat() + options.flyAceleration.ToFloat() * moveTime_;
  const Vector3 step = direction * speed * FixedStep();
  if (reward->moveAgent()) {
    reward->moveAgent()->Move(step);
  } else {
    reward->GetTransform().SetPosition(reward->GetTransform().GetPosition() + step);
  }
  Vector3 left = aim - reward->GetTransform().GetPosition();
  // Height doesn't count for arrival. With a threshold of 0.9, offsets of 0.5 and 0.7 give 0.74,
  // which is below 0.81, so the reward has arrived.
  left.y = 0;
  return left.SquaredLength() < sqrPickingThreshold_;
}

void RewardPickingState::StateEnded(AIBehaviors& fsm) {
  if (reward) {
    reward->EnableCollider(true);
    if (reward->moveAgent()) reward->moveAgent()->gravityEnabled = true;
  }
  RewardBaseState::StateEnded(fsm);
}

// ---- End

void RewardDisappearState::Init(AIBehaviors& fsm, const InitParam* param) {
  RewardBaseState::Init(fsm, param);
  if (!reward) return;
  // Only hidden for now: the object must last until the state finishes. Reward::OnSpawned turns
  // these parts on again when the pool reuses it.
  reward->EnableRender(false);
  reward->EnableCollider(false);
  reward->DisableUIInfo();
  if (reward->moveAgent()) reward->moveAgent()->SetEnabled(false);
  const Player* const target = reward->GetPickingTarget();
  // Without a target, the effects play on the reward's own object.
  StateComponent::PlayFX(target ? target->GetSceneObject() : fsm.GetSceneObject(), stateFXsOnTarget);
}

void RewardDisappearState::StateEnded(AIBehaviors& fsm) {
  StateComponent::StopFX(stateFXsOnTarget);
  RewardBaseState::StateEnded(fsm);
}

void RewardDisappearState::OnStateFinished(AIBehaviors& fsm) {
  RewardBaseState::OnStateFinished(fsm);
  // Cleared before the release, so the object takes no effects into its next use.
  if (reward) reward->ClearFXs();
  engine::ObjectPool::Release(PoolKey::REWARD, fsm.GetSceneObject());
}

void RewardDisappearState::Describe(engine::TypeBuilder<RewardDisappearState>& type) {
  type.Base<RewardBaseState>();
  type.Fields<&RewardDisappearState::stateFXsOnTarget>();
}

bool IsRewardPickedTrigger::Evaluate(AIBehaviors& fsm) {
  const auto* const reward = fsm.GetComponent<Reward>();
  return reward && reward->isPicked();
}

}  // namespace battle
