/*
 * Spawns a character's followers from the monster pool on staggered timers and returns those that
 * remain when the character's object is despawned. `Begin` runs from the pool's spawn callback or
 * else from the start, and sets one timer for each entry. Each timer leads to `SpawnOne`, which
 * ties the follower to its superior and the battlefield and notes it in `trList_` for
 * `OnDespawned`.
 */
#include "battle/actors/loaders/SubordinateLoader.h"

#include "battle/data/GameLayer.h"
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/TimeInfoManager.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Math::LMathExtension;
using Lockstep::Math::LQuaternion;

void SubordinateLoader::SubordinateContext::Describe(engine::TypeBuilder<SubordinateContext>& type) {
  using Self = SubordinateContext;
  type.Fields<&Self::prefab, &Self::bornOffset, &Self::bornRotation>();
}

void SubordinateLoader::Describe(engine::TypeBuilder<SubordinateLoader>& type) {
  engine::Registry::Add<SubordinateContext>();
  type.Base<Component>();
  type.Fields<&SubordinateLoader::subordiantes, &SubordinateLoader::spawnInterval>();
}

void SubordinateLoader::OnSpawned(engine::ObjectPool&) {
  if (IsEnabled()) Begin();
}

void SubordinateLoader::OnStarted() {
  // `Begin` sets `superior_`, so a character that already began in `OnSpawned` doesn't start a
  // second series of timers.
  if (!superior_) Begin();
}

void SubordinateLoader::Begin() {
  superior_ = GetComponent<Character>();
  LFloat due;
  for (size_t i = 0; i < subordiantes.size(); ++i) {
    // The delays add up: with an interval of 1, three followers are due after 1, 2 and 3 seconds.
    // An interval of 0 gives a raw value of 0, which is raised to 1 below.
    due += LFloat(spawnInterval);
    // Never at once: the superior is placed only after its spawn.
    core::TimeInfoManager::StartLTimer(std::max<int64_t>(due.RawValue(), 1), 0,
                                       [self = engine::LifeRef<SubordinateLoader>(this), i] {
                                         // The loader may be gone when the timer fires. The entry
                                         // is looked up by its index only now, so the list must
                                         // not have shrunk since `Begin`.
                                         if (self) self->SpawnOne(self->subordiantes[i]);
                                       });
  }
}

void SubordinateLoader::SpawnOne(const SubordinateContext& sub) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::MONSTER);
  // Checking the template for a `Character` here is what allows the copy's component to be
  // dereferenced below without a test.
  if (!superior_ || !pool || !sub.prefab || !sub.prefab->GetComponent<Character>()) return;
  engine::SceneObject* const object = pool->Spawn(sub.prefab.Get());
  if (!object) return;
  trList_.emplace_back(object);
  object->GetTransform().SetParent(GetTransform().GetParent());
  Character& follower = *object->GetComponent<Character>();
  const VTTransform& at = *superior_->transform3D();
  // Only a follower with a move agent is moved to its offset. The rotation below is applied to all
  // of them.
  if (follower.moveAgent()) {
    follower.moveAgent()->TeleportAnyway(
        at.TransformPoint(LMathExtension::ToLVector3(sub.bornOffset) * at.scale()));
  }
  // The angles are added axis by axis: a superior at 90 degrees around y and a `bornRotation` of
  // 45 give 135.
  follower.transform3D()->rotation(
      LQuaternion::Euler(at.eulerAngles() + LMathExtension::ToLVector3(sub.bornRotation)));
  superior_->AddSubordinate(&follower);
  Battlefield::current->NameSpawned(*object);
  Battlefield::current->AddCharacter(follower);
  if (auto* const fighter = engine::As<FightableCharacter>(&follower)) fighter->InitController();
}

void SubordinateLoader::OnDespawned(engine::ObjectPool&) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::MONSTER);
  // Followers that have died and returned already read as null.
  for (const auto& object : std::exchange(trList_, {})) {
    if (!object || !pool) continue;
    // The follower must leave the battlefield before the pool takes its object back, as the pool
    // may hand that object out again.
    Battlefield::current->RemoveCharacter(*object->GetComponent<Character>());
    pool->Despawn(*object);
  }
}

}  // namespace battle
