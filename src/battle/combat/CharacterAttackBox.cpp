/*
 * Turns collider contacts into hits on opponents. The trigger handler passes a contact through a
 * chain of filters and queues a hit at most once per collider ID while the box is open. Setup must
 * come first, because it stores the window's settings and the controller that the other steps
 * read; OnRelese clears the settings, so a null `attackInfo_` marks a closed box. Resolving a hit
 * or calling the controller can close the box midway, which is why the same null checks recur
 * between calls.
 */
#include "battle/combat/CharacterAttackBox.h"

#include "battle/combat/Damage.h"
#include "battle/data/AttackInfo.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/MainCamera.h"
#include "collision/VTPhysicsManager.h"
#include "core/Directions.h"
#include "core/MathHelper.h"
#include "engine/As.h"

namespace battle {

void CharacterAttackBox::Describe(engine::TypeBuilder<CharacterAttackBox>& type) {
  type.Base<Component>().Base<AttackBoxOwner>();
}

void CharacterAttackBox::OnCreated() {
  colliderProxy_ = GetComponent<VTColliderProxy>();
}

// Without an owner there is no answer at all; an owner without a current state still yields its
// name, with the state fields empty.
std::optional<CharacterAttackBox::State> CharacterAttackBox::GetOwnerState() const {
  const FightableCharacter* const owner = attackController_ ? attackController_->owner() : nullptr;
  if (!owner) return std::nullopt;
  const std::string& ownerName = owner->GetSceneObject().GetName();
  const BaseState* const state = owner->GetCurrentState();
  if (!state) return State{ownerName, {}, {}};
  return State{ownerName, std::string(state->GetType().GetName()), state->name};
}

// ---- Open and close

void CharacterAttackBox::Setup(CharacterAttackController& controller, AttackInfo& info) {
  attackInfo_ = &info;
  attackController_ = &controller;
  // Boxes are pooled, so IDs left from an earlier window would make this one ignore those
  // colliders.
  collidedObjectIDs_.clear();
  attackRequests_.clear();
  if (colliderProxy_ && collision::VTPhysicsManager::instance) {
    collision::VTPhysicsManager::instance->AddCollider(*colliderProxy_);
    colliderProxy_->OnTriggerEvent.Add({this, &CharacterAttackBox::FuncOnTriggerEvent});
  }
  // Only angles strictly between 0 and 180 degrees limit the hit. With 60 the cosine is 0.5, so
  // defenders up to 60 degrees to either side of forward pass, a cone of 120 degrees in all. Other
  // values store 1, which IsInLimitAngle reads as no limit.
  const bool hasCone = info.limitAngle > LFloat::zero && info.limitAngle < LFloat(180);
  cosLimitAngle_ = hasCone ? Lockstep::Math::MathHelper::CosDegree(info.limitAngle) : LFloat::one;
  const auto* const player = engine::As<Player>(controller.owner());
  // A player run by AI does not shake the camera unless it is the one for which isSelf holds;
  // owners that are not players may shake it.
  shakable_ = !player || !player->aiEnabled() || player->isSelf();
  canPauseFrame_ = player && player->isSelf();
  // Asks the controller's own object, not the owner, so a projectile launched by a player does not
  // count as melee.
  isMeleeWeapon_ = controller.GetComponent<Player>() != nullptr;
  if (shakable_ && canPauseFrame_ && info.cameraShake == CameraShakeMode::ShakeOnStart &&
      MainCamera::current) {
    MainCamera::current->Shake(info.cameraShakeIntensity);
  }
  if (info.placeOnGround) PlaceOnGround();
}

// Moves only the rendered box, not its collider.
void CharacterAttackBox::PlaceOnGround() {
  const auto* const pose = GetComponent<VTTransform>();
  if (!pose || !collision::VTPhysicsManager::instance) return;
  const LVector3 at = pose->position();
  LVector3 ground;
  // The ray starts at height 10 and points down, so ground above that height is not found. On a
  // miss the box keeps its place; on a hit it is drawn 0.1 above the ground.
  if (collision::VTPhysicsManager::instance->Raycast({at.x, LFloat(10), at.z}, LVector3::down, ground,
                                                     LFloat(100), GameLayer::ID::Ground())) {
    GetTransform().SetPosition({at.x.ToFloat(), ground.y.ToFloat() + 0.1f, at.z.ToFloat()});
  }
}

void CharacterAttackBox::DoUpdate(LFloat) {
  if (attackRequests_.empty()) return;
  // Remove the hit first: resolving it may close the box, and OnRelese would then resolve it once more.
  const AttackRequest request = attackRequests_.front();
  attackRequests_.erase(attackRequests_.begin());
  DoAttack(request);
}

void CharacterAttackBox::OnRelese() {
  // Runs while `attackInfo_` is still set, since DoAttack drops hits without it. The queue is
  // emptied before the loop, so hits that change it cannot disturb the iteration; whatever they
  // add is discarded below.
  for (const AttackRequest& request : std::exchange(attackRequests_, {})) DoAttack(request);
  attackRequests_.clear();
  collidedObjectIDs_.clear();
  attackInfo_ = nullptr;
  if (!colliderProxy_) return;
  if (collision::VTPhysicsManager::instance)
    collision::VTPhysicsManager::instance->RemoveCollider(*colliderProxy_);
  colliderProxy_->OnTriggerEvent.Remove({this, &CharacterAttackBox::FuncOnTriggerEvent});
}

// ---- Contacts

bool CharacterAttackBox::AttackRequest::IsValid() const {
  // Checked when a contact is queued. DoAttack later repeats only the tests for missing objects,
  // so a status gained in between does not cancel the hit.
  return attacker && defender && controller &&
         !defender->ContainsStatus(CharacterStatusMask::IgnoreAttackDetection) &&
         FactionManager::IsAgainstFaction(*attacker, *defender);
}

void CharacterAttackBox::FuncOnTriggerEvent(VTColliderProxy& other, ECollisionEvent type) {
  if (!attackController_ || !attackInfo_) return;
  FightableCharacter* const owner = attackController_->owner();
  auto* const character = other.GetComponent<FightableCharacter>();
  if (character && character == owner) return;
  if (!attackController_->AcceptsContact(other, type, character)) return;
  // Walls and other boxes pass `IsForAnother`, or shots would fly through them.
  const bool isForAnother = IsForAnother(character);
  if (character && isForAnother) return;
  attackController_->OnAttackBoxTriggered(*this, other);
  // A trigger window only notifies both fighters and never queues a hit. The owner's callback may
  // close the box, so the settings are tested again before the character is told.
  if (attackInfo_ && attackInfo_->isTrigger && !isForAnother) {
    if (owner) owner->OnAttackBoxTriggered(*attackInfo_);
    if (character && attackInfo_) character->OnAttackBoxTriggered(*attackInfo_);
  }
  // Comes before the test for a character, so the controller also hears of walls and other boxes.
  if (!attackController_ || !attackInfo_ || !attackController_->OnContact(*this, other, type)) return;
  if (!character || !attackInfo_ || attackInfo_->isTrigger) return;
  if (!other.VTTransform() || !IsInLimitAngle(*other.VTTransform())) return;
  if (std::ranges::find(collidedObjectIDs_, other.ID()) != collidedObjectIDs_.end()) return;
  const AttackRequest request{owner, character, attackController_};
  if (!request.IsValid()) return;
  // Recorded only after every filter has passed, so a defender rejected for its angle or status
  // can still be hit by a later contact event.
  collidedObjectIDs_.push_back(other.ID());
  attackRequests_.push_back(request);
}

// Whether `attackLockedOpponentOnce` keeps the hit for another target than `character`, which may be null.
bool CharacterAttackBox::IsForAnother(const FightableCharacter* character) const {
  // With a locked opponent, everything else is "for another", including a null character. With
  // none locked, the first character queued takes the hit, and from then on the list of IDs is no
  // longer empty.
  if (!attackInfo_->attackLockedOpponentOnce) return false;
  const FightableCharacter* const owner = attackController_->owner();
  const FightableCharacter* const locked = owner ? FactionManager::GetLockedOpponent(*owner) : nullptr;
  return (locked && locked != character) || !collidedObjectIDs_.empty();
}

bool CharacterAttackBox::IsInLimitAngle(const VTTransform& defender) const {
  const auto* const pose = colliderProxy_ ? colliderProxy_->VTTransform() : nullptr;
  if (cosLimitAngle_ >= LFloat::one || !pose) return true;
  // The cone's tip is the offset in the box's local space, and height is ignored. A larger angle
  // has a smaller cosine, hence `>=`; a defender exactly at the tip has no direction and passes.
  LVector3 way = defender.position() - pose->TransformPoint(attackInfo_->limitAngleOffset);
  way.y = LFloat::zero;
  return way == LVector3::zero || LVector3::Dot(pose->forward(), way.normalized()) >= cosLimitAngle_;
}

// ---- Hits

void CharacterAttackBox::DoAttack(const AttackRequest& request) {
  AttackInfo* const info = attackInfo_;
  // Time may pass between contact and hit, so the fighters can be gone or the defender already
  // dead from an earlier hit.
  if (!info || !request.attacker || !request.defender || !request.controller || request.defender->isDead)
    return;
  auto* const damage = engine::As<Damage>(request.defender->damageCom());
  if (!damage) return;
  // Set before the hit, so that code run by it can already read the victim and the attack's state.
  request.attacker->injuredCharacter = request.defender;
  request.attacker->attackState = request.controller->GetCurrentCharacterStateName();
  // Read `info` before the hit, which may close this window and open the next one.
  const bool pauses = canPauseFrame_ && info->pauseFrame;
  const int32_t frames = info->pauseFramesOnAttack;
  std::optional<DamageResult> result;
  if (!damage->OnAttacked(MakeHit(request), result)) return;
  // The hit may have removed either fighter, so each is tested again before use.
  if (request.defender) Shake(result, *request.defender);
  if (!pauses) return;
  if (request.attacker) request.attacker->PuaseFrame(frames);
  if (request.defender) request.defender->PuaseFrame(frames);
}

// Expects an open window, and that nobody of `request` is gone.
Hit CharacterAttackBox::MakeHit(const AttackRequest& request) const {
  using Mode = AttackInfo::FlinchDirMode;
  const auto* const pose = colliderProxy_ ? colliderProxy_->VTTransform() : nullptr;
  const Mode mode = pose ? attackInfo_->flinchDirMode : Mode::AttackerAsCenter;
  // The centre decides which way the defender flinches. With the attacker at x = 0, the defender
  // at 1 and the box at 2, the attacker as centre gives +1, away from the attacker, while the box
  // as centre gives -1, towards it. Without a pose the attacker is the centre.
  const LVector3 center =
      mode == Mode::AttackBoxAsCenter ? pose->position() : request.attacker->transform3D()->position();
  const LVector3 way = mode == Mode::SameDirAsAttackBox
                           ? pose->forward()
                           : request.defender->transform3D()->position() - center;
  return {*attackInfo_, *request.attacker, *request.controller, CommonExtern::ClearYAndNormalize(way),
          center};
}

void CharacterAttackBox::Shake(const std::optional<DamageResult>& result,
                               const FightableCharacter& defender) const {
  if (!shakable_ || !attackInfo_ || !MainCamera::current) return;
  const auto* const player = engine::As<Player>(&defender);
  const CameraShakeMode mode = attackInfo_->cameraShake;
  // ShakeOnSuccess needs no result, while the other two modes do. ShakeOnStart is absent because
  // Setup handles it. If the hit closed the box, its settings are gone and nothing shakes.
  const bool shakes =
      mode == CameraShakeMode::ShakeOnSuccess ||
      (mode == CameraShakeMode::ShakeOnHitSelf && result && result->hited && player && player->isSelf()) ||
      (mode == CameraShakeMode::ShakeOnHitBlock && result && result->hitBlock);
  if (shakes) MainCamera::current->Shake(attackInfo_->cameraShakeIntensity);
}

}  // namespace battle
