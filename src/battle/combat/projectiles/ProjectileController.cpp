/*
 * Ties a launched projectile to its owner and decides what its contacts do. `Setup` must run
 * before the projectile's states start, since they read the launch data and the owner from here.
 * `AcceptsContact` filters repeated touches of a fighter, and `OnContact` handles blocking by
 * melee weapons and starts bounces. The current state takes part through `ProjectileContacts`;
 * `bounces_` keeps one entry for each collider so that a single contact doesn't turn the flight
 * twice.
 */
#include "battle/combat/projectiles/ProjectileController.h"

#include "battle/combat/CharacterAttackBox.h"
#include "battle/data/AttackInfo.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void ProjectileController::Describe(engine::TypeBuilder<ProjectileController>& type) {
  type.Base<CollisionAttackController>();
}

// ---- A flight

void ProjectileController::Setup(const Launch& by, const engine::SceneObject* original) {
  launch = by;
  // Comes first, because the lines below ask `owner()` and not the launch data.
  SetOwner(by.owner.Get());
  projectile = GetComponent<Projectile>();
  if (!projectile) {
    engine::Log::Error("{0} projectile need Projectile Component", GetSceneObject().GetName());
    // Without the component, the projectile is entered neither in the battlefield nor in its
    // owner's list.
    return;
  }
  Battlefield::current->AddProjectileObject(*projectile);
  const auto* const player = engine::As<Player>(owner());
  // Kept as a number, so ammunition given back later goes to the weapon held at launch even if the
  // player has since changed weapons.
  if (player && player->weapon) weaponID = player->weapon->weaponID;
  initObject = const_cast<engine::SceneObject*>(original);
  attackingEnhancement.Reset(owner() ? &owner()->attackingEnhancement : nullptr);
  if (owner()) owner()->AddProjectile(GetSceneObject());
}

void ProjectileController::LeaveOwner() {
  if (owner()) owner()->RemoveProjectile(GetSceneObject());
}

void ProjectileController::OnDespawned(engine::ObjectPool& pool) {
  // Done before the base method, as leaving needs `owner()` to be still set.
  LeaveOwner();
  CollisionAttackController::OnDespawned(pool);
}

void ProjectileController::OnDestroyed() {
  LeaveOwner();
  CollisionAttackController::OnDestroyed();
}

void ProjectileController::AddHistoryTarget(FightableCharacter* other) {
  if (other && std::ranges::find(historyTargets, other) == historyTargets.end())
    historyTargets.push_back(other);
}

void ProjectileController::AddOnceHistoryTarget(FightableCharacter* other) {
  if (!other || std::ranges::find(historyTargets, other) != historyTargets.end()) return;
  if (historyTargets.empty()) {
    historyTargets.push_back(other);
  } else {
    // Only the first entry is replaced, so a list filled by this method alone never holds more
    // than one fighter.
    historyTargets.front() = other;
  }
}

// ---- Its hits

HitOnInfo& ProjectileController::GetHitOnInfo() {
  HitOnInfo& own = OwnHitOnInfo();
  // The projectile's own hit data wins if it is valid; otherwise the base class supplies it.
  // Parried hits follow the same rule.
  return own.isValid() ? own : CollisionAttackController::GetHitOnInfo();
}

HitOnInfo& ProjectileController::GetHitOnInfoOnParried() {
  HitOnInfo& own = OwnHitOnInfoOnParried();
  return own.isValid() ? own : CollisionAttackController::GetHitOnInfoOnParried();
}

BaseState* ProjectileController::GetCurrentState() const {
  const auto* const machine = GetComponent<AIBehaviors>();
  return machine ? machine->GetCurrentState() : nullptr;
}

ProjectileController::Bounce* ProjectileController::FindBounce(const VTColliderProxy& other) {
  const auto found = std::ranges::find(bounces_, other.ID(), &Bounce::colliderID);
  return found == bounces_.end() ? nullptr : &*found;
}

bool ProjectileController::AcceptsContact(const VTColliderProxy& other, ECollisionEvent type,
                                          FightableCharacter* character) {
  Bounce* const bounce = type == ECollisionEvent::Stay ? FindBounce(other) : nullptr;
  // Renewed before any refusal below, so a lasting touch keeps its bounce entry alive even when
  // the contact itself is rejected.
  if (bounce) bounce->touched = Expiry(kTick);
  const ProjectileContacts* const flight =
      character ? engine::As<ProjectileContacts>(GetCurrentState()) : nullptr;
  if (!flight) return true;
  const bool repeat = lastCharacter == character;
  lastCharacter = character;
  // Only an unbroken series of touches is refused. If the state excludes history targets, touches
  // of A, A, B, A give accepted, refused, accepted, accepted. Contacts without a fighter, or in a
  // state that isn't `ProjectileContacts`, have already been accepted above.
  return !repeat || !flight->ExcludesHistoryTargets();
}

bool ProjectileController::OnContact(CharacterAttackBox& box, VTColliderProxy& other, ECollisionEvent type) {
  const auto* const otherBox = other.GetComponent<CharacterAttackBox>();
  // Applies only if this projectile's box can be blocked and the melee box belongs to an opponent.
  if (otherBox && otherBox->isMeleeWeapon() && box.info()->isBlock && IsOpponents(*otherBox)) {
    // The room removes the projectile only after its step. Close its boxes, so that it hits nobody until
    // then.
    if (projectile) projectile->IsDestroy = true;
    ClearAttackBoxList();
    return false;
  }
  // `Stay` must not turn the projectile; it only prolongs the entry in `AcceptsContact`.
  if (type == ECollisionEvent::Enter) Rebound(other);
  return true;
}

void ProjectileController::Rebound(const VTColliderProxy& other) {
  Bounce* const last = FindBounce(other);
  // If both colliders move, both report the contact, but the projectile must turn only once.
  const bool isSameContact = last && !last->touched.IsPassed();
  if (!isSameContact) {
    ProjectileContacts* const flight = engine::As<ProjectileContacts>(GetCurrentState());
    const CollisionMask layer = FromLayer(other.Layer());
    // A refused bounce returns before anything is recorded, so the next `Enter` with this collider
    // asks the state again.
    if (!flight || layer == CollisionMask::None || !other.VTTransform() ||
        !flight->Rebound(layer, *other.VTTransform())) {
      return;
    }
  }
  if (last) {
    // An entry is reused after it has expired, so `bounces_` doesn't grow when the projectile hits
    // the same wall repeatedly.
    last->touched = Expiry(kTick);
  } else {
    bounces_.push_back({other.ID(), Expiry(kTick)});
  }
}

}  // namespace battle
