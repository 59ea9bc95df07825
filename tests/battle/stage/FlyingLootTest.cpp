/*
 * Checks loot that moves to a player by itself: a reward, which then asks the server side for what
 * it stands for, and a drop item, which first has to find somebody who may have it. MakeItem
 * builds either kind with three states in a row, where the end of one leads to the next. Rewards
 * come from a pool and are run by frames, drop items are placed in the world and run by ticks.
 */
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/stage/Types.h"
#include "battle/stage/loot/DropItemStates.h"
#include "battle/stage/loot/RewardStates.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class FlyingLoot : public RoomArena {
 protected:
  FlyingLoot() { RegisterStageTypes(); }
  // The callback is static and captures a local list of the test, so it must not outlive the test.
  ~FlyingLoot() override { RewardManager::LuaRequestPickingReward = {}; }

  // Born, picking, gone: each leads to the next.
  template <class Item, class Born, class Picking, class Gone>
  Item& MakeItem() {
    // The object is left blank: the caller either uses it as the original for a pool or places it
    // in the world. The item itself is added last, when its machine and states are there.
    engine::SceneObject& object = world.CreateBlank("Item");
    object.AddComponent<VTTransform>();
    auto& machine = object.AddComponent<AIBehaviors>();
    auto& born = object.AddComponent<Born>();
    auto& picking = object.AddComponent<Picking>();
    auto& gone = object.AddComponent<Gone>();
    Lead(born, picking);
    Lead(picking, gone);
    machine.states = {&born, &picking, &gone};
    machine.initialState = &born;
    return object.AddComponent<Item>();
  }
  // Makes the end of one state the only way out of it, since the list of triggers is replaced and
  // not extended.
  static void Lead(BaseState& from, BaseState& to) {
    auto& over = from.GetSceneObject().AddComponent<StateEndTrigger>();
    over.transitionState = &to;
    from.triggers = {&over};
  }
  void Frames(int32_t count) {
    for (; count > 0; --count) world.Frame(0.02);
  }
};

// The parameter says whether the reward has a `CharacterMoveAgent`, which moves it by the engine's physics.
class FlyingRewards : public FlyingLoot, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(Agents, FlyingRewards, testing::Bool());

TEST_P(FlyingRewards, AskForWhatTheyStandForOnceTheyAreThere) {
  Player& ann = AddPlayer("Ann", V(4, 0, 0), 1);
  battleValues.selfPlayerID = ann.playerID();
  std::vector<std::pair<int32_t, int32_t>> asked;
  RewardManager::LuaRequestPickingReward = [&](int32_t id, int32_t guid) { asked.emplace_back(id, guid); };
  Open();
  auto& original = MakeItem<Reward, RewardBornState, RewardPickingState, RewardDisappearState>();
  if (GetParam()) original.GetSceneObject().AddComponent<CharacterMoveAgent>();
  // Taken before Spawn. If a new object used up a global id, devices with fuller pools would count
  // differently and their ids would drift apart.
  const int32_t nextID = battleValues.globalObjID;
  engine::ObjectPool& pool = *engine::ObjectPool::Find(PoolKey::REWARD);
  const engine::Ref<engine::SceneObject> object = pool.Spawn(&original.GetSceneObject());
  // Other devices may have had one left in their pools.
  EXPECT_EQ(battleValues.globalObjID, nextID);
  object->GetComponent<Reward>()->Setup({7, "Coin", 70, 0}, 99, Reward::Birth::Pick());
  EXPECT_TRUE(asked.empty());
  // 200 frames of 0.02 s are 4 s, enough for birth, flight and disappearance. There must be
  // exactly one request in that time, with the id 7 and the guid 99 from Setup, and the object
  // must be back in its pool.
  Frames(200);
  EXPECT_THAT(asked, ElementsAre(std::pair(7, 99)));
  EXPECT_FALSE(pool.IsSpawned(object.Get()));
}

TEST_F(FlyingLoot, ADropItemFliesToTheNearestWhoMayHaveIt) {
  // The nearest of all, but dead, so she must be passed over in both halves of the test.
  AddPlayer("Ann", V(0.5, 0, 0), 1).isDead = true;
  Player& ben = AddPlayer("Ben", V(6, 0, 0), 1);
  AddPlayer("Cid", V(-8, 0, 0), 1);
  // Cursed to reach nothing.
  AddPlayer("Dan", V(0, 0, 6.5), 1).enhancement.foodAutoPickRadiusEnh = F(-9);
  Open();
  auto& item = MakeItem<DropItem, DropItemBornState, DropItemPickingState, DropItemDisappearState>();
  // Ben is 6 away, Dan 6.5 and Cid 8, so nobody alive is within 2. Dan's -9 would turn the radius
  // into -7: compared by squares, 49 would exceed his 42.25 and he would wrongly get the item.
  item.pickingRadius = F(2);
  world.Place(item.GetSceneObject());
  Tick(60);
  EXPECT_FALSE(item.isPicked());
  // Free picking lifts the limit of distance, and one tick is enough to choose Ben, the nearest of
  // the living.
  room->status.SetFreePicking(true);
  Tick();
  EXPECT_EQ(item.GetPickingTarget(), &ben);
  Tick(60);
  EXPECT_TRUE(item.isPicked());
  EXPECT_FALSE(item.IsVisible());
}

}  // namespace
}  // namespace battle
