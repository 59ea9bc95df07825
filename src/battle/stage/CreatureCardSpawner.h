// Shows creatures that the player owns, at the positions of this object's children. Scripts pass the player's
// cards; a spawner shows the cards whose `treeID` equals its own.
#pragma once

#include <map>

#include "engine/SceneObject.h"

namespace battle {

class CreatureCardSpawner final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CreatureCardSpawner>& type);
  // Runs all spawners of the scene. Calls `done` once, when the last creature is there.
  static void LoadCreatureCards(const engine::ScriptTable& cards, const engine::Delegate<void()>& done);

  int32_t treeID = 1;
  float defaultSpawnHeightOffset = 0.1f;

  // Starts loading the creatures. If an earlier call is still loading, cancels it and calls its `completed`
  // first.
  void Execute(const engine::ScriptTable& cards, std::function<void()> completed);

 private:
  struct Card;
  void Show(int32_t creatureID, const engine::SceneObject& original);
  void OnLoaded(int32_t run);

  std::function<void()> onAllSpawned_;
  std::map<int32_t, engine::Ref<engine::SceneObject>> spawnedCreatures_;
  size_t nextPoint_ = 0;
  int32_t pendingLoads_ = 0;  // number of creatures that are still loading
  int32_t generation_ = 0;
};

}  // namespace battle
