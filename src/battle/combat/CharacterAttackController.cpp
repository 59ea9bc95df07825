/*
 * Keeps the list of open attack boxes of one object and carries each from pool to pool.
 * BeginAttack takes a box, places it and lists it; ending a window, despawning and destruction all
 * go through ReleaseAttackBox, which lets the box resolve its queued hits before it is returned.
 * Those hits can close further boxes, so an entry leaves the list before its box is released. The
 * getters at the end supply hit effects and enhancements, with fallbacks for a missing owner.
 */
#include "battle/combat/CharacterAttackController.h"

#include "battle/combat/AttackBoxPool.h"
#include "battle/combat/CharacterAttackBox.h"
#include "battle/data/AttackInfo.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/FightableCharacter.h"
#include "core/SceneOperations.h"
#include "engine/Layers.h"
#include "engine/base/Log.h"

namespace battle {

void CharacterAttackController::Describe(engine::TypeBuilder<CharacterAttackController>& type) {
  using Self = CharacterAttackController;
  type.Base<AttackController>();
  type.Fields<&Self::hitOnEffectProvider>().InertFields<&Self::hitOnEffectOnParriedProvider>();
}

// ---- Creation and owner

void CharacterAttackController::OnCreated() {
  owner_ = GetComponent<FightableCharacter>();
  transform3D_ = GetComponent<VTTransform>();
  CharacterUtils::SetupHitOnInfo(hitOnInfo_, hitOnEffectProvider.Get());
  // Without a provider of its own, a parried hit uses the effects of a normal one.
  CharacterUtils::SetupHitOnInfo(hitOnInfoOnParried_, hitOnEffectOnParriedProvider
                                                          ? hitOnEffectOnParriedProvider.Get()
                                                          : hitOnEffectProvider.Get());
}

void CharacterAttackController::OnDespawned(engine::ObjectPool&) {
  // Unlike OnDestroyed, this still resolves the queued hits.
  ClearAttackBoxList();
}

void CharacterAttackController::OnDestroyed() {
  // Drop the queued hits: the attacker is gone and, when the battle ends, so are the targets.
  for (const auto& box : attackBoxCom_) {
    if (box) box->DropHits();
  }
  ClearAttackBoxList();
}

FightableCharacter* CharacterAttackController::owner() const {
  return owner_.Get();
}

void CharacterAttackController::SetOwner(FightableCharacter* fighter) {
  owner_ = fighter;
}

// ---- Boxes

void CharacterAttackController::BeginAttack(AttackInfo& info) {
  engine::SceneObject* const box = SetupAttackBox(info);
  auto* const component = box ? box->GetComponent<CharacterAttackBox>() : nullptr;
  if (!component) return;
  // Must follow SetupAttackBox, so that the collider joins the physics world already placed and
  // sized.
  component->Setup(*this, info);
  attackBoxCom_.push_back(component);
}

// The box begins at `boxOffset` and extends up and forward from there.
engine::SceneObject* CharacterAttackController::SetupAttackBox(AttackInfo& info) {
  const bool isSphere = info.attackBoxType == AttackBoxType::Sphere;
  engine::SceneObject* const box =
      isSphere ? AttackBoxPool::SpawnAttackBoxSphere() : AttackBoxPool::SpawnAttackBoxCube();
  if (!box) return nullptr;
  // EndAttack finds the box through this reference.
  info.attackBox = box;
  box->SetLayer(engine::Layers::Find(info.attackBoxLayer == AttackBoxLayer::AttackBoxGPE ? "AttackBoxGPE"
                                                                                         : "AttackBox"));
  box->SetActive(true);
  auto* const pose = box->GetComponent<VTTransform>();
  // Clears the pose left from the box's previous use, as the steps below only add an offset and a
  // rotation.
  if (pose) pose->Identity();
  engine::Transform& parent = info.targetToAttach ? *info.targetToAttach : GetTransform();
  CommonExtern::AttachToParent(box->GetTransform(), parent, core::AttachScaleMode::KeepSelfSize);
  if (info.targetToAttach && pose) engine::Log::Error("in fixpoint, do not attach target");
  // The rendered transform and the fixed-point pose are parented separately, and both must follow
  // the object.
  if (!info.targetToAttach && pose) pose->VTParent(transform3D());

  LVector3 offset = info.boxOffset;
  auto* const proxy = box->GetComponent<VTColliderProxy>();
  if (!proxy) {
    engine::Log::Error(
        isSphere ? "Cannot find sphere collider in [{0}]" : "Cannot find box collider in [{0}]",
        box->GetName());
  } else if (isSphere) {
    proxy->radius(info.sphereRadius);
    // Moves the centre so that the sphere starts at the offset: with radius 2 and offset (0, 0, 1)
    // the centre is (0, 2, 3), and the sphere spans 0 to 4 in height and 1 to 5 forward.
    offset.y += info.sphereRadius;
    offset.z += info.sphereRadius;
  } else {
    proxy->size(info.boxSize);
    // Half the size does the same for a cube; x is left alone, so the box stays centred sideways.
    offset.y += info.boxSize.y * LFloat::half;
    offset.z += info.boxSize.z * LFloat::half;
  }
  if (!pose) return box;
  if (!info.targetToAttach) pose->Translate(offset);
  pose->Rotate(info.boxRotation);
  return box;
}

void CharacterAttackController::EndAttack(AttackInfo& info) {
  // Cleared before the release, so a hit that ends this same window again finds no box and does
  // nothing.
  const auto box = std::exchange(info.attackBox, {});
  if (box) ReleaseAttackBox(*box);
}

void CharacterAttackController::ReleaseAttackBox(engine::SceneObject& box) {
  const auto found = std::ranges::find_if(
      attackBoxCom_, [&](const auto& open) { return open && &open->GetSceneObject() == &box; });
  if (found == attackBoxCom_.end()) return;
  const auto component = *found;
  // Erased before OnRelese, whose hits may change the list and would invalidate `found`. A nested
  // call for this box then finds nothing and returns.
  attackBoxCom_.erase(found);
  component->OnRelese();
  // The hits may have destroyed the box, and then there is nothing to give back to the pool.
  if (component) AttackBoxPool::UnspawnAttackBox(box);
}

void CharacterAttackController::ClearAttackBoxList() {
  // Reads the list afresh in each pass, because releasing one box may close others. Boxes go
  // newest first, and entries whose box is gone are just removed.
  while (!attackBoxCom_.empty()) {
    if (attackBoxCom_.back()) {
      ReleaseAttackBox(attackBoxCom_.back()->GetSceneObject());
    } else {
      attackBoxCom_.pop_back();
    }
  }
}

// Iterates over a copy of the list: a hit may end the attack's state, which closes other boxes.
void CharacterAttackController::DoUpdate(LFloat deltaTime) {
  if (attackBoxCom_.empty()) return;
  stepped_.assign(attackBoxCom_.rbegin(), attackBoxCom_.rend());
  for (const auto& box : stepped_) {
    // Skips boxes that an earlier hit in this loop closed or destroyed. A box opened during the
    // loop is not in the copy and waits for the next tick.
    if (box && std::ranges::find(attackBoxCom_, box) != attackBoxCom_.end()) box->DoUpdate(deltaTime);
  }
}

// ---- Effects and enhancements of its hits

HitOnInfo& CharacterAttackController::GetHitOnInfo() {
  GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  // Settings for the owner's main weapon win over the object's own effects, which serve when there
  // is no owner, no settings object or no entry for the weapon.
  HitOnInfo* const byWeapon =
      owner() && settings ? settings->GetHitOnInfo(owner()->mainWeaponType()) : nullptr;
  return byWeapon ? *byWeapon : hitOnInfo_;
}

HitOnInfo& CharacterAttackController::GetHitOnInfoOnParried() {
  GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  HitOnInfo* const byWeapon =
      owner() && settings ? settings->GetHitOnInfoOnParried(owner()->mainWeaponType()) : nullptr;
  return byWeapon ? *byWeapon : hitOnInfoOnParried_;
}

std::string CharacterAttackController::GetCurrentCharacterStateName() const {
  return owner() ? owner()->GetCurrentStateName() : std::string();
}

const CharacterEnhancement& CharacterAttackController::GetAttackingEnhancement() const {
  // Static because the function returns a reference, which must stay valid after the call when
  // there is no owner.
  static const CharacterEnhancement none;
  return owner() ? owner()->attackingEnhancement : none;
}

}  // namespace battle
