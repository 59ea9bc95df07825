/*
 * Holds the two loot tables that scripts fill and passes requests for loot back to functions that
 * scripts set. Pot and treasure box requests both go through Ask, which records the asking object
 * in a shared set and refuses a second request until Forget removes it. Picking a reward takes a
 * direct path without this record. PreloadRewardPrefabs reads the reward table, so the table has
 * to be filled first.
 */
#include "battle/stage/loot/RewardManager.h"

#include <set>

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/DataTable.h"
#include "battle/data/GameLayer.h"
#include "battle/stage/loot/Pot.h"
#include "battle/stage/loot/TreasureBox.h"
#include "engine/ObjectPool.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

namespace {

using engine::Log;

DataTable<int32_t, RewardData> rewardDataMap(
    "reward", [](const RewardData& row) { return row.rewardID; }, "Duplicated data for reward [{0}]");
DataTable<int32_t, TreasureBoxData> treasureBoxDataMap(
    "treasure box", [](const TreasureBoxData& row) { return row.treasureBoxID; },
    "Duplicated data for treasure box [{0}]");
// The key is the scene object's instance id, not its loot id, so two pots with the same potID can
// each ask once.
std::set<int32_t> asked;  // ids of objects whose reward was already requested

template <class Request, class... A>
void Ask(const engine::SceneObject& object, const char* kind, const char* slot, const Request& request,
         A... arguments) {
  const int32_t key = object.GetInstanceID();
  if (asked.contains(key)) {
    return Log::Error("Duplicated reward request for {0} [{1}] - id [{2}]", kind, object.GetName(), key);
  }
  // Don't record the object: it may ask again once scripts have set the request function.
  if (!request) return Log::Error("{0} is not set yet.", slot);
  // Recorded before the call, so a script that asks again for the same object from inside the
  // request is refused.
  asked.insert(key);
  request(key, arguments...);
}

}  // namespace

void RewardData::Describe(engine::TypeBuilder<RewardData>& type) {
  using Self = RewardData;
  type.Constructor<>().Properties<&Self::rewardID, &Self::prefab, &Self::itemID, &Self::guid>();
}

void TreasureBoxData::Describe(engine::TypeBuilder<TreasureBoxData>& type) {
  using Self = TreasureBoxData;
  type.Properties<&Self::treasureBoxID, &Self::keyItemID, &Self::prefab>();
}

void RewardManager::Describe(engine::TypeBuilder<RewardManager>& type) {
  type.StaticMethods<&InitRewardItemData, &InitTreasureBoxData, &GetRewardData, &GetTreasureBoxData,
                     &HasKeyForTreasureBox>();
  // Scripts may pass null here, which is ignored. The request shares its record with the one that
  // Pot sends on breaking, so whichever comes second is refused.
  type.StaticMethod("RequestPotReward", [](const Pot* pot) {
    if (pot) RequestPotReward(pot->GetSceneObject(), pot->potID);
  });
  type.StaticMethod("RequestTreasureBoxReward", [](const TreasureBox* box) {
    if (!box) return;
    // Both ids come from the box itself, so a script only has to pass the component.
    const TreasureBoxInfo& info = box->treBoxInfo;
    RequestTreasureBoxReward(box->GetSceneObject(), info.treasureBoxID, info.treasureBoxGuid);
  });
  type.StaticMethod("PickReward", [](const RewardData* reward) {
    if (reward) PickReward(*reward);
  });
  type.StaticMethods<&PreloadRewardPrefabs>();
  type.StaticProperties<&LuaRequestPickingReward, &LuaRequestPotReward, &LuaRequestTreasureBoxReward>();
}

void RewardData::From(const TableRow& row) {
  using Self = RewardData;
  // The guid read here belongs to the table row; Reward::Setup puts the guid of the actual drop
  // into its own copy.
  row.Read<&Self::rewardID, &Self::prefab, &Self::itemID, &Self::guid>(*this);
}

void TreasureBoxData::From(const TableRow& row) {
  using Self = TreasureBoxData;
  row.Read<&Self::treasureBoxID, &Self::keyItemID, &Self::prefab>(*this);
}

// ---- Tables

void RewardManager::InitRewardItemData(const engine::ScriptTable& lt) {
  rewardDataMap.Fill(lt);
}
void RewardManager::InitTreasureBoxData(const engine::ScriptTable& lt) {
  treasureBoxDataMap.Fill(lt);
}
// Leaves the record of requests alone, so objects that have already asked stay refused after the
// tables are cleared.
void RewardManager::Clear() {
  rewardDataMap.Clear();
  treasureBoxDataMap.Clear();
}

const RewardData* RewardManager::GetRewardData(int32_t rewardID) {
  return rewardDataMap.Find(rewardID);
}
const TreasureBoxData* RewardManager::GetTreasureBoxData(int32_t treasureBoxID) {
  return treasureBoxDataMap.Find(treasureBoxID);
}

bool RewardManager::HasKeyForTreasureBox(int32_t treasureBoxID) {
  const TreasureBoxData* const data = GetTreasureBoxData(treasureBoxID);
  // An unknown box gives false because data is null; a known box with keyItemID 0 gives true.
  if (!data || data->keyItemID == 0) return data;
  const auto& contains = script_slots::LuaFunctionHelper::ContainInventoryItem;
  // Until scripts set the inventory function, a box that needs a key counts as locked.
  return contains && contains(data->keyItemID).ToBool();
}

// ---- Requests

void RewardManager::RequestPotReward(const engine::SceneObject& pot, int32_t potID) {
  // The strings only serve the error messages; the script gets the instance id and potID.
  Ask(pot, "pot", "LuaRequestPotReward", LuaRequestPotReward, potID);
}

void RewardManager::RequestTreasureBoxReward(const engine::SceneObject& box, int32_t treasureBoxID,
                                             int32_t guid) {
  Ask(box, "treasureBox", "LuaRequestTreasureBoxReward", LuaRequestTreasureBoxReward, treasureBoxID, guid);
}

void RewardManager::Forget(const engine::SceneObject& object) {
  asked.erase(object.GetInstanceID());
}

void RewardManager::PickReward(const RewardData& reward) {
  // Does nothing while scripts have set no function. The guid tells apart two drops with the same
  // rewardID.
  if (LuaRequestPickingReward) LuaRequestPickingReward(reward.rewardID, reward.guid);
}

void RewardManager::PreloadRewardPrefabs() {
  // Both are needed: the manager loads the templates and the pool takes the copies.
  if (!engine::ObjectPool::Find(PoolKey::REWARD) || !VTPackSystem::ResourceManager::isValid()) return;
  std::vector<std::string> names;
  for (const RewardData& reward : rewardDataMap.Rows()) {
    // Several rewards can share a prefab, which is to be loaded once. Three rows with two
    // different prefabs lead to two loads and, at 8 copies each, 16 copies.
    if (std::ranges::find(names, reward.prefab) == names.end()) names.push_back(reward.prefab);
  }
  for (const std::string& name : names) {
    VTPackSystem::ResourceManager::Instance->LoadReward(
        name, [pool = engine::Ref(engine::ObjectPool::Find(PoolKey::REWARD))](engine::SceneObject* original) {
          // Runs when the load reports back, so both the template and the pool are checked at that
          // point.
          if (original && pool) pool->Preload(original, DEFAULT_REPLOAD_REWARD_COUNT);
        });
  }
}

}  // namespace battle
