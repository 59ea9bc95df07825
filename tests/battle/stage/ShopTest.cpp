/*
 * Checks how weapon stands price and renew their offers, and how stands, stores and weapon boxes
 * tell the player of this device what is within reach. Slot rows and weapons come from script
 * tables in static managers, which the fixture fills and its destructor empties, so no test sees
 * the rows of another. The tests about reach give the shop a trigger area, move players by
 * TeleportSimple and compare the messages heard after some ticks.
 */
#include "battle/data/ItemDataManagers.h"
#include "battle/pickups/DropWeapon.h"
#include "battle/stage/Types.h"
#include "battle/stage/shop/WeaponStore.h"
#include "core/MessengerEvents.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class Shops : public RoomArena {
 protected:
  Shops() {
    RegisterStageTypes();
    WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 1, name = 'Sword'}}"));
    WeaponStoreSlotManager::InitWeaponStoreSlotData(
        Table("{{weaponStoreSlotID = 1, weaponBuyCoin = 100, buyUpRatio = 0.5, coolTime = 1},"
              "{weaponStoreSlotID = 2, weaponBuyCoin = 10, buyUpRatio = 0.25},"
              "{weaponStoreSlotID = 3, weaponBuyCoin = 2000000000, buyUpRatio = 1}}"));
  }
  ~Shops() override {
    WeaponStoreSlotManager::Clear();
    ClearItemTables();
  }
};

TEST_F(Shops, PricesRiseWithEachPurchase) {
  // Each price grows from the rounded one before it, and halves go to the even number: 100, 150,
  // 225, then 337.5 becomes 338; 10 * 1.25 = 12.5 becomes 12, and 12 * 1.25 = 15. Doubling
  // 2000000000 would leave the range of int32_t, so the price stops at its maximum and stays
  // there.
  const struct {
    int32_t slot;
    std::vector<int32_t> prices;
  } cases[] = {{1, {150, 225, 338}}, {2, {12, 15}}, {3, {2147483647, 2147483647}}};
  for (const auto& test : cases) {
    auto& slot = world.CreateObject("Slot").AddComponent<BuySelfWeapon>();
    slot.weaponStoreSlotID = test.slot;
    slot.InitStoreSlotData();
    for (const int32_t price : test.prices) {
      // The flag marks a purchase, which is what raises the price.
      slot.RefreshWeapon(1, true);
      EXPECT_EQ(slot.curCoinNum, price) << test.slot;
    }
  }
}

TEST_F(Shops, ANewOfferClearsTheWholeStand) {
  auto& slot = world.CreateObject("Slot").AddComponent<BuySelfWeapon>();
  slot.createWeaponRoot = &world.CreateObject("Stand").GetTransform();
  // Several models, because removing children while counting upwards would skip some of them.
  for (int i = 0; i < 3; ++i) world.CreateObject("Model", slot.createWeaponRoot.Get());
  slot.RefreshWeapon(1, false);
  EXPECT_EQ(slot.createWeaponRoot->GetChildCount(), 0u);
}

TEST_F(Shops, AStandAsksForAnotherWeaponAsOftenAsItsRowSays) {
  WeaponStoreSlotManager::InitWeaponStoreSlotData(
      Table("{{weaponStoreSlotID = 4, refreshTime = 1}, {weaponStoreSlotID = 5, refreshTime = -1},"
            "{weaponStoreSlotID = 6}}"));
  int32_t asked = 0;
  core::Messenger::AddListener(MessengerEvents::ON_SELF_SHOW_BUY_WEAPON,
                               core::Callback<int32_t>([&](int32_t) { ++asked; }));
  // The 40 frames make about 4 seconds. A refresh time of 1 asks once at first and then again as
  // the seconds pass, 4 times in all; -1 or a missing value leaves it at the first request.
  for (const auto& [slot, times] : {std::pair(4, 4), {5, 1}, {6, 1}}) {
    auto& stand = world.CreateObject("Slot").AddComponent<BuySelfWeapon>();
    stand.weaponStoreSlotID = slot;
    asked = 0;
    stand.InitStoreSlotData();
    for (int32_t i = 0; i < 40; ++i) world.Frame(0.1f);
    EXPECT_EQ(asked, times) << slot;
    // Otherwise this stand would go on asking while the next one is counted.
    world.DestroyNow(stand.GetSceneObject());
  }
}

TEST_F(Shops, AStoreServesItsOwnSide) {
  world.CreateObject("Stores").AddComponent<WeaponStoreNPCManager>();
  auto& store = AddPlace<WeaponStoreNPC>("Store", V(0, 0, 0));
  // The store reaches 2 around itself, so both players start outside at 9.
  store.GetSceneObject().AddComponent<VTColliderProxy>().allColliderInfos = {
      Lockstep::Collision::SphereInfo(F(2))};
  store.GetSceneObject().GetComponent<VTColliderProxy>()->IsTrigger = true;
  store.factionID = 1;
  store.weaponStorePostionID = 7;
  Player& ann = AddPlayer("Ann", V(9, 0, 0), 1);
  Player& ben = AddPlayer("Ben", V(9, 0, 5), 2);
  ann.GetSceneObject().SetLayer(GameLayer::ID::SelfPlayer());
  ben.GetSceneObject().SetLayer(GameLayer::ID::Player());
  battleValues.selfPlayerID = ann.playerID();
  // Holds the number of the place for each arrival and 0 for each departure.
  std::vector<int32_t> entered;
  const core::Callback<int32_t, int32_t, int32_t, int32_t> enter = [&](int32_t place, int32_t, int32_t,
                                                                       int32_t) { entered.push_back(place); };
  const core::Callback<> leave = [&] { entered.push_back(0); };
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CAN_WEAPONBOX_STORE, enter);
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CANNOT_WEAPONBOX_STORE, leave);
  Open();
  Tick();
  // Ben is on the other side and not the player of this device, so his visit must stay silent.
  ben.moveAgent()->TeleportSimple(V(0, 0, 0));
  Tick(2);
  EXPECT_TRUE(entered.empty());
  ann.moveAgent()->TeleportSimple(V(0.5, 0, 0));
  Tick(3);
  EXPECT_THAT(entered, ElementsAre(7));
  // In an attack that gives her another layer.
  ann.OverrideLayer(GameLayer::ID::Default());
  ann.moveAgent()->TeleportSimple(V(9, 0, 0));
  Tick(2);
  EXPECT_THAT(entered, ElementsAre(7, 0));
  EXPECT_EQ(WeaponStoreNPCManager::GetWeaponStoreNPC(7), &store);
  world.DestroyNow(store.GetSceneObject());
  // The manager must not hand out a store that has been destroyed.
  EXPECT_EQ(WeaponStoreNPCManager::GetWeaponStoreNPC(7), nullptr);
}

// Ann stands still beside a box that somebody else opens, and at a stand that is hidden.
TEST_F(Shops, AnOfferThatEndsIsTakenBackFromThePlayerNearIt) {
  auto& stand = AddPlace<BuySelfWeapon>("Stand", V(0, 0, 0));
  auto& area = stand.GetSceneObject().AddComponent<VTColliderProxy>();
  area.allColliderInfos = {Lockstep::Collision::SphereInfo(F(2))};
  area.IsTrigger = true;
  stand.coliderTransform3D = stand.GetComponent<VTTransform>();
  Player& ann = AddPlayer("Ann", V(9, 0, 0), 1);
  ann.GetSceneObject().SetLayer(GameLayer::ID::SelfPlayer());
  battleValues.selfPlayerID = ann.playerID();
  // Collects all four messages in one string, so that an unexpected one spoils the comparison as
  // well.
  std::string told;
  const core::Callback<int32_t, int32_t, int32_t> canOpen = [&](int32_t, int32_t, int32_t) {
    told += "box ";
  };
  const core::Callback<int32_t, int32_t, int32_t> cannotOpen = [&](int32_t player, int32_t, int32_t box) {
    told += engine::Format("no box {0} for {1} ", box, player);
  };
  const core::Callback<int32_t, int32_t, int32_t> canBuy = [&](int32_t, int32_t, int32_t) {
    told += "stand ";
  };
  const core::Callback<> cannotBuy = [&] { told += "no stand "; };
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CAN_PICK_WEAPONBOX, canOpen);
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CANNOT_PICK_WEAPONBOX, cannotOpen);
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CAN_BUY_WEAPON, canBuy);
  core::Messenger::AddListener(MessengerEvents::ON_SELF_CANNOT_BUY_WEAPON, cannotBuy);
  Open();
  Tick();
  ann.moveAgent()->TeleportSimple(V(0.5, 0, 0));
  Tick(3);
  EXPECT_EQ(std::exchange(told, {}), "stand ");
  // Ann doesn't move: hiding the stand alone must withdraw the offer, and showing it must bring
  // the offer back without a new arrival.
  for (const bool isHidden : {true, false}) {
    stand.isHidden = isHidden;
    Tick(3);
    EXPECT_EQ(std::exchange(told, {}), isHidden ? "no stand " : "stand ");
  }
  WeaponSpawnInfo info;
  info.weaponID = 1;
  info.networkID = 5;
  PlacePickup<DropWeaponBox>("Box", V(0, 0, 0)).Init(nullptr, info);
  Tick(3);
  EXPECT_EQ(std::exchange(told, {}), "box ");
  room->OpenWeaponBox(1, 5);
  // Compared without another tick, so the offer has to be withdrawn during the opening itself. The
  // message names box 5 and Ann, not the one who opened it.
  EXPECT_EQ(told, engine::Format("no box 5 for {0} ", ann.playerID()));
}

}  // namespace
}  // namespace battle
