// The loot of this device's player: its tables, and the requests for it that go out through the scripts.
#pragma once

#include "battle/data/TableRow.h"
#include "engine/SceneObject.h"
#include "engine/base/Delegate.h"

namespace battle {

struct RewardData {
  static void Describe(engine::TypeBuilder<RewardData>& type);
  int32_t rewardID = 0;
  std::string prefab;
  int32_t itemID = 0;  // what it grants
  int32_t guid = 0;
  void From(const TableRow& row);
};

struct TreasureBoxData {
  static void Describe(engine::TypeBuilder<TreasureBoxData>& type);
  int32_t treasureBoxID = 0;
  int32_t keyItemID = 0;  // opens it; 0 for none
  std::string prefab;
  void From(const TableRow& row);
};

class RewardManager {
 public:
  static constexpr int32_t DEFAULT_REPLOAD_REWARD_COUNT = 8;
  static void Describe(engine::TypeBuilder<RewardManager>& type);

  // The scripts set these.
  static inline engine::Delegate<void(int32_t rewardID, int32_t guid)> LuaRequestPickingReward;
  static inline engine::Delegate<void(int32_t key, int32_t potID)> LuaRequestPotReward;
  static inline engine::Delegate<void(int32_t key, int32_t treasureBoxID, int32_t guid)>
      LuaRequestTreasureBoxReward;

  static void InitRewardItemData(const engine::ScriptTable& lt);
  static void InitTreasureBoxData(const engine::ScriptTable& lt);
  static const RewardData* GetRewardData(int32_t rewardID);
  static const TreasureBoxData* GetTreasureBoxData(int32_t treasureBoxID);
  // Or it needs none.
  static bool HasKeyForTreasureBox(int32_t treasureBoxID);

  // Once for each object.
  static void RequestPotReward(const engine::SceneObject& pot, int32_t potID);
  static void RequestTreasureBoxReward(const engine::SceneObject& box, int32_t treasureBoxID, int32_t guid);
  static void Forget(const engine::SceneObject& asked);
  static void PickReward(const RewardData& reward);
  // Copies of every template into the pool of the current room.
  static void PreloadRewardPrefabs();

  // Forgets the tables, as when the scripts begin anew.
  static void Clear();
};

}  // namespace battle
