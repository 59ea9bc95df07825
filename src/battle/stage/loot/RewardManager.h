// Tables of the loot for this device's player, and the requests for it that scripts send.
#pragma once

#include "battle/data/TableRow.h"
#include "engine/SceneObject.h"
#include "engine/base/Delegate.h"

namespace battle {

struct RewardData {
  static void Describe(engine::TypeBuilder<RewardData>& type);
  int32_t rewardID = 0;
  std::string prefab;
  int32_t itemID = 0;  // the granted item
  int32_t guid = 0;
  void From(const TableRow& row);
};

struct TreasureBoxData {
  static void Describe(engine::TypeBuilder<TreasureBoxData>& type);
  int32_t treasureBoxID = 0;
  int32_t keyItemID = 0;  // item that opens the box; 0 for none
  std::string prefab;
  void From(const TableRow& row);
};

class RewardManager {
 public:
  static constexpr int32_t DEFAULT_REPLOAD_REWARD_COUNT = 8;
  static void Describe(engine::TypeBuilder<RewardManager>& type);

  // Set by scripts.
  static inline engine::Delegate<void(int32_t rewardID, int32_t guid)> LuaRequestPickingReward;
  static inline engine::Delegate<void(int32_t key, int32_t potID)> LuaRequestPotReward;
  static inline engine::Delegate<void(int32_t key, int32_t treasureBoxID, int32_t guid)>
      LuaRequestTreasureBoxReward;

  static void InitRewardItemData(const engine::ScriptTable& lt);
  static void InitTreasureBoxData(const engine::ScriptTable& lt);
  static const RewardData* GetRewardData(int32_t rewardID);
  static const TreasureBoxData* GetTreasureBoxData(int32_t treasureBoxID);
  // True also for a box that needs no key.
  static bool HasKeyForTreasureBox(int32_t treasureBoxID);

  // Requests are sent once for each object.
  static void RequestPotReward(const engine::SceneObject& pot, int32_t potID);
  static void RequestTreasureBoxReward(const engine::SceneObject& box, int32_t treasureBoxID, int32_t guid);
  static void Forget(const engine::SceneObject& asked);
  static void PickReward(const RewardData& reward);
  // Fills the current room's pool with copies of every reward template.
  static void PreloadRewardPrefabs();

  // Clears the tables when the scripts restart.
  static void Clear();
};

}  // namespace battle
