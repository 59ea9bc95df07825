// Loot of a defeated monster that this device's player alone sees and gets. It falls out, flies to the player
// and asks the scripts to grant what it stands for. Engine physics moves it; the simulation doesn't know it.
#pragma once

#include "battle/data/SpawnInfo.h"
#include "battle/fighters/CharacterMoveAgent.h"
#include "battle/fighters/Player.h"
#include "battle/pickups/LootArc.h"
#include "battle/stage/loot/RewardManager.h"
#include "engine/LifeRef.h"

namespace battle {

class Reward final : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<Reward>& type);
  // Called in the tick in which the monster dies.
  static void Drop(const RoomRewardData& rewards, engine::Vector3 position);

  float pickingRadius = 10;    // distance at which the reward flies to the player
  bool uiInfoEnabled = false;  // shows a label above the reward
  float uiInfoHeight = 0;

  // The random direction and arc in which a reward falls out. Every client takes these random numbers from
  // the simulation, even a client that can't show the reward.
  struct Birth {
    LVector3 forward;
    LootArc arc;
    static Birth Pick();
  };
  Birth birth;
  void Setup(const RewardData& data, int32_t guid, const Birth& drawn);
  int32_t itemID() const { return rewardData_.itemID; }
  bool isPicked() const { return isPicked_; }
  CharacterMoveAgent* moveAgent() const { return moveAgent_.Get(); }

  // Null until the player comes near.
  Player* GetPickingTarget();
  void OnPicked();
  void DisableUIInfo();

  void OnCreated() override;
  void OnFixedStep() override;
  void OnDestroyed() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

 private:
  // Null if the reward can't be shown.
  static Reward* Spawn(const std::string& prefab, engine::Vector3 position);

  engine::Ref<CharacterMoveAgent> moveAgent_;
  engine::LifeRef<Player> pickingTarget_;
  RewardData rewardData_;
  bool isPicked_ = false;
};

}  // namespace battle
