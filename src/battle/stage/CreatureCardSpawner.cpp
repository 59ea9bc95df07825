/*
 * Places the creatures that script rows describe at the spawners of the loaded scenes, then
 * rebuilds the collision world once. `LoadCreatureCards` hands the same rows to each spawner.
 * `Execute` picks the rows of its own tree and starts their loads, `Show` places each creature
 * that arrives, and `OnLoaded` counts down to the callback. Each `Execute` raises `generation_`,
 * by which loads of earlier runs are recognized and ignored.
 */
#include "battle/stage/CreatureCardSpawner.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/TableRow.h"
#include "battle/fighters/Character.h"
#include "battle/room/Room.h"
#include "collision/DesignedPose.h"
#include "collision/SimulatedPose.h"
#include "collision/VTPhysicsManager.h"
#include "core/UtilExTools.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "math/LMathExtension.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;
using Lockstep::Math::LMathExtension;

struct CreatureCardSpawner::Card {
  int32_t treeID = 0;
  int32_t creatureID = 0;
  std::string prefabName;
  void From(const TableRow& row) {
    using Self = Card;
    row.Read<&Self::treeID, &Self::creatureID, &Self::prefabName>(*this);
  }
};

void CreatureCardSpawner::Describe(engine::TypeBuilder<CreatureCardSpawner>& type) {
  using Self = CreatureCardSpawner;
  type.Base<Component>().Fields<&Self::treeID, &Self::defaultSpawnHeightOffset>();
}

void CreatureCardSpawner::LoadCreatureCards(const engine::ScriptTable& cards,
                                            const engine::Delegate<void()>& done) {
  std::vector<engine::Ref<CreatureCardSpawner>> spawners;
  for (auto* const spawner : engine::Service<engine::World>().FindComponents<CreatureCardSpawner>()) {
    spawners.emplace_back(spawner);
  }
  if (spawners.empty()) {
    if (done) done();
    return;
  }
  // Shared, as spawners may report after this function has returned. With 3 spawners, the first
  // two reports leave 2 and 1, and the third goes on to the rebuild.
  const auto left = std::make_shared<size_t>(spawners.size());
  const auto completed = [left, done] {
    if (--*left > 0) return;
    // Rebuild the collision world, so that it contains the new creatures.
    collision::VTPhysicsManager::New().Clear();
    if (Room::current) {
      Room::current->InitColliders();
    } else {
      collision::VTPhysicsManager::New().Init();
    }
    if (done) done();
  };
  for (const auto& spawner : spawners) {
    if (spawner) {
      spawner->Execute(cards, completed);
    } else {
      // A spawner that is gone must still be counted, or `done` would never run.
      completed();
    }
  }
}

void CreatureCardSpawner::Execute(const engine::ScriptTable& cards, std::function<void()> completed) {
  // A new run replaces one that is still loading. The old callback runs now, so that its caller's
  // count still reaches 0, and late loads of the old run then do nothing.
  const auto before = std::exchange(onAllSpawned_, std::move(completed));
  const int32_t run = ++generation_;
  if (before) before();
  std::vector<Card> all;
  // `cards` is an array of rows.
  for (int64_t i = 1; cards && i <= cards->Length(); ++i) {
    const engine::ScriptTable row = script_slots::LuaFunctionHelper::TableOf(cards->Get(i));
    if (!row) continue;
    Card card;
    card.From(TableRow(row));
    if (card.treeID == treeID && card.creatureID != 0 && !card.prefabName.empty()) all.push_back(card);
  }
  // Plus one, so that `OnLoaded` can't finish before all loads have started.
  pendingLoads_ = static_cast<int32_t>(all.size()) + 1;
  for (const Card& card : all) {
    const auto loaded = [self = engine::Ref<CreatureCardSpawner>(this), run,
                         id = card.creatureID](engine::SceneObject* original) {
      if (!self || self->generation_ != run) return;
      // A failed load shows nothing but still counts, so that the run can end.
      if (original) self->Show(id, *original);
      self->OnLoaded(run);
    };
    using VTPackSystem::ResourceManager;
    if (ResourceManager::isValid()) {
      // `InThisRoom` drops creatures that finish loading after this battle: `completed` would then rebuild
      // the collision world of the next one.
      ResourceManager::Instance->LoadCharacter(card.prefabName, ResourceManager::InThisRoom(loaded));
    } else {
      loaded(nullptr);
    }
  }
  // Takes off the extra one. With 2 cards the count starts at 3, and the last of the two loads and
  // this call ends the run. Without cards it goes from 1 to 0 here.
  OnLoaded(run);
}

void CreatureCardSpawner::OnLoaded(int32_t run) {
  // Compares the run first, so that a late call can't lower the count of the current run.
  if (run != generation_ || --pendingLoads_ > 0) return;
  // Emptied before the call, so that the callback runs once and may itself start a new run.
  if (const auto completed = std::exchange(onAllSpawned_, {})) completed();
}

void CreatureCardSpawner::Show(int32_t creatureID, const engine::SceneObject& original) {
  const engine::Ref<engine::SceneObject> old = std::exchange(spawnedCreatures_[creatureID], {});
  engine::SceneObject& creature = engine::Instantiate(original);
  engine::Transform& place = creature.GetTransform();
  if (old) {
    // A creature shown again under the same ID takes over the place where the old one stands now,
    // not a spawn point.
    const SimulatedPose left(old->GetTransform());
    place.SetPosition(left.GetFloatPosition());
    place.SetRotation(left.GetFloatRotation());
    engine::Service<engine::World>().Destroy(*old);
  } else {
    const auto points = Lockstep::Collision::DesignedPose::GetPlaces(GetTransform());
    // Takes the points in turn: with 3 points, counter values 2, 3 and 4 give points 2, 0 and 1.
    // Without points, the spawner's own place serves and the counter stays.
    const SimulatedPose point(points.empty() ? GetTransform() : *points[nextPoint_++ % points.size()]);
    place.SetPosition(point.GetFloatPosition() + engine::Vector3::Up() * defaultSpawnHeightOffset);
    place.SetRotation(point.GetFloatRotation());
  }
  creature.SetName(UtilEx::RemoveClonePostfix(creature.GetName()) + engine::Format("(treeID:{0})", treeID));
  Battlefield::current->AttachToScene(creature);
  if (auto* const character = creature.GetComponent<Character>()) {
    // Sets the character's own simulated pose, too. `initialPosition` is read after that, so that
    // it holds the new place.
    character->transform3D()->position(LMathExtension::ToLVector3(place.GetPosition()));
    character->transform3D()->rotation(LMathExtension::ToLQuaternion(place.GetRotation()));
    character->initialPosition = character->transform3D()->position();
  }
  if (auto* const agent = creature.GetComponent<VTCharacterMoveAgent>()) agent->DoInit();
  spawnedCreatures_[creatureID] = &creature;
}

}  // namespace battle
