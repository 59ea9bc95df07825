#include "battle/combat/CharacterAttackBox.h"

#include "battle/combat/Damage.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/MainCamera.h"
#include "collision/VTPhysicsManager.h"
#include "core/JsonAccess.h"
#include "core/MathHelper.h"
#include "engine/As.h"

namespace battle {

void CharacterAttackBox::Describe(engine::TypeBuilder<CharacterAttackBox>& type) {
  type.Name("CharacterAttackBox").Base<Component>().Base<AttackBoxOwner>();
}

void CharacterAttackBox::OnCreated() {
  colliderProxy = GetComponent<VTColliderProxy>();
}

std::optional<CharacterAttackBox::State> CharacterAttackBox::GetOwnerState() const {
  if (!attackController) return std::nullopt;
  const engine::SceneObject& object = attackController->GetSceneObject();
  const auto* const machine = object.GetComponent<AIBehaviors>();
  const BaseState* const state = machine ? machine->GetCurrentState() : nullptr;
  if (!state) return State{object.GetName(), {}, {}};
  return State{object.GetName(), std::string(state->GetType().GetName()), state->name};
}

// ---- Open and close

void CharacterAttackBox::Setup(CharacterAttackController& controller, AttackInfo& info) {
  attackInfo = &info;
  attackController = &controller;
  collidedObjectIDs.clear();
  attackRequests.clear();
  if (colliderProxy && VTPhysicsManager::instance) {
    VTPhysicsManager::instance->AddCollider(*colliderProxy);
    colliderProxy->OnTriggerEvent.Add({this, &CharacterAttackBox::FuncOnTriggerEvent});
  }
  const bool hasCone = info.limitAngle > LFloat::zero && info.limitAngle < LFloat(180);
  cosLimitAngle = hasCone ? Lockstep::Math::MathHelper::CosDegree(info.limitAngle) : LFloat::one;
  const auto* const player = engine::As<Player>(controller.owner());
  shakable = !player || !player->aiEnabled() || player->isSelf();
  canPauseFrame = player && player->isSelf();
  isMeleeWeapon_ = controller.GetComponent<Player>() != nullptr;
  if (shakable && canPauseFrame && info.cameraShake == CameraShakeMode::ShakeOnStart && MainCamera::current) {
    MainCamera::current->Shake(info.cameraShakeIntensity);
  }
  if (info.placeOnGround) PlaceOnGround();
}

// The rendered box only.
void CharacterAttackBox::PlaceOnGround() {
  const auto* const pose = GetComponent<VTTransform>();
  if (!pose || !VTPhysicsManager::instance) return;
  const LVector3 at = pose->position();
  LVector3 ground;
  if (VTPhysicsManager::instance->Raycast({at.x, LFloat(10), at.z}, LVector3::down, ground, LFloat(100),
                                          GameLayer::ID::Ground())) {
    GetTransform().SetPosition({at.x.ToFloat(), ground.y.ToFloat() + 0.1f, at.z.ToFloat()});
  }
}

void CharacterAttackBox::DoUpdate(LFloat) {
  if (attackRequests.empty()) return;
  // Off the queue first: afterwards the box may serve another window.
  const AttackRequest request = attackRequests.front();
  attackRequests.erase(attackRequests.begin());
  DoAttack(request);
}

void CharacterAttackBox::OnRelese() {
  for (const AttackRequest& request : std::exchange(attackRequests, {})) DoAttack(request);
  attackRequests.clear();
  collidedObjectIDs.clear();
  attackInfo = nullptr;
  if (!colliderProxy) return;
  if (VTPhysicsManager::instance) VTPhysicsManager::instance->RemoveCollider(*colliderProxy);
  colliderProxy->OnTriggerEvent.Remove({this, &CharacterAttackBox::FuncOnTriggerEvent});
}

// ---- Contacts

bool CharacterAttackBox::AttackRequest::IsValid() const {
  return attacker && defender && controller &&
         !defender->ContainsStatus(CharacterStatusMask::IgnoreAttackDetection) &&
         FactionManager::IsAgainstFaction(*attacker, *defender);
}

void CharacterAttackBox::FuncOnTriggerEvent(VTColliderProxy& other, ECollisionEvent type) {
  if (!attackController || !attackInfo) return;
  FightableCharacter* const owner = attackController->owner();
  auto* const character = other.GetComponent<FightableCharacter>();
  if (character && character == owner) return;
  if (!attackController->AcceptsContact(*this, character)) return;
  if (attackInfo->attackLockedOpponentOnce) {
    const FightableCharacter* const locked = owner ? owner->lockedOpponent() : nullptr;
    if ((locked && locked != character) || !collidedObjectIDs.empty()) return;
  }
  attackController->OnAttackBoxTriggered(*this, other);
  if (attackInfo && attackInfo->isTrigger) {
    if (owner) owner->OnAttackBoxTriggered(*attackInfo);
    if (character && attackInfo) character->OnAttackBoxTriggered(*attackInfo);
  }
  if (!attackController || !attackInfo || !attackController->OnContact(*this, other, type)) return;
  if (!character || !attackInfo || attackInfo->isTrigger) return;
  if (!other.VTTransform() || !IsInLimitAngle(*other.VTTransform())) return;
  if (std::ranges::find(collidedObjectIDs, other.ID()) != collidedObjectIDs.end()) return;
  const AttackRequest request{owner, character, attackController};
  if (!request.IsValid()) return;
  collidedObjectIDs.push_back(other.ID());
  attackRequests.push_back(request);
}

bool CharacterAttackBox::IsInLimitAngle(const VTTransform& defender) const {
  const auto* const pose = colliderProxy ? colliderProxy->VTTransform() : nullptr;
  if (cosLimitAngle >= LFloat::one || !pose) return true;
  LVector3 way = defender.position() - pose->TransformPoint(attackInfo->limitAngleOffset);
  way.y = LFloat::zero;
  return way == LVector3::zero || LVector3::Dot(pose->forward(), way.normalized()) >= cosLimitAngle;
}

// ---- Hits

void CharacterAttackBox::DoAttack(const AttackRequest& request) {
  AttackInfo* const info = attackInfo;
  if (!info || !request.attacker || !request.defender || !request.controller || request.defender->isDead)
    return;
  auto* const damage = engine::As<Damage>(request.defender->damageCom());
  if (!damage) return;
  info->attacker = request.attacker;
  info->controller = request.controller;
  request.attacker->injuredCharacter = request.defender;
  request.attacker->attackState = request.controller->GetCurrentCharacterStateName();
  SetFlinch(*request.attacker, *request.defender);
  // The hit may close this window and open the next one.
  const bool pauses = canPauseFrame && info->pauseFrame;
  const int32_t frames = info->pauseFramesOnAttack;
  std::optional<DamageResult> result;
  if (!damage->OnAttacked(*info, result)) return;
  if (request.defender) Shake(result, *request.defender);
  if (!pauses) return;
  if (request.attacker) request.attacker->PuaseFrame(frames);
  if (request.defender) request.defender->PuaseFrame(frames);
}

void CharacterAttackBox::SetFlinch(FightableCharacter& attacker, FightableCharacter& defender) {
  const auto* const pose = colliderProxy ? colliderProxy->VTTransform() : nullptr;
  const LVector3 target = defender.transform3D()->position();
  if (pose) attackInfo->attackBoxCenterPos = pose->position();
  attackInfo->flinchCenter = attacker.transform3D()->position();
  if (attackInfo->flinchDirMode == AttackInfo::FlinchDirMode::SameDirAsAttackBox && pose) {
    attackInfo->flinchDirection = CommonExtern::ClearYAndNormalize(pose->forward());
    return;
  }
  if (attackInfo->flinchDirMode == AttackInfo::FlinchDirMode::AttackBoxAsCenter && pose) {
    attackInfo->flinchCenter = pose->position();
  }
  attackInfo->flinchDirection = CommonExtern::ClearYAndNormalize(target - attackInfo->flinchCenter);
}

void CharacterAttackBox::Shake(const std::optional<DamageResult>& result,
                               const FightableCharacter& defender) const {
  if (!shakable || !attackInfo || !MainCamera::current) return;
  const auto* const player = engine::As<Player>(&defender);
  const CameraShakeMode mode = attackInfo->cameraShake;
  const bool shakes =
      mode == CameraShakeMode::ShakeOnSuccess ||
      (mode == CameraShakeMode::ShakeOnHitSelf && result && result->hited && player && player->isSelf()) ||
      (mode == CameraShakeMode::ShakeOnHitBlock && result && result->hitBlock);
  if (shakes) MainCamera::current->Shake(attackInfo->cameraShakeIntensity);
}

}  // namespace battle
