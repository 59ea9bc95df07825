// Treatment of players by the stage when they are dead, revived, or no longer in the match.
#include "battle/data/ItemDataManagers.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/stage/conditions/MonsterConditions.h"
#include "battle/stage/events/EventTrigger.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "battle/stage/loot/TreasureBox.h"
#include "core/MessengerEvents.h"
#include "tests/battle/stage/StageArena.h"

namespace battle {
namespace {

// Goal and plate share one spot with a radius of 2. Bodies moved there while dead must neither
// fulfil the goal nor press the plate; once alive on the same spot, they do both.
TEST_F(Boars, ABodyThatIsThrownSomewhereDoesNotArrive) {
  engine::Registry::Add<engine::SphereCollider>();
  auto& goal = AddPlace<RbcMonsterReach>("Goal", V(20, 0, 0));
  goal.handlers = {&AddPoint("Point")};
  goal.activeRadius = 2;
  goal.checkType = RbcMonsterReach::CheckType::Any;
  auto& plate = AddPlace<engine::SphereCollider>("Plate", V(20, 0, 0));
  plate.radius = 2;
  plate.GetSceneObject().AddComponent<EventTrigger>().triggerID = 3;
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  int32_t onPlate = 0;
  // Entering adds one and leaving takes one away, so the count is 1 while the plate is pressed and
  // a repeated enter would show as 2.
  const core::Callback<int32_t> enter = [&](int32_t) { ++onPlate; };
  const core::Callback<int32_t> leave = [&](int32_t) { --onPlate; };
  core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_ENTER, enter);
  core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_EXIT, leave);
  const RefList<FightableCharacter> fighters = SpawnTwo("Point");
  for (const auto& fighter : fighters) {
    fighter->isDead = true;
    fighter->transform3D()->position(V(20, 0, 0));
  }
  Tick();
  EXPECT_FALSE(goal.Evaluate());
  EXPECT_EQ(onPlate, 0);
  // Nobody moves here. Being alive again is the only change, so it alone makes the difference in
  // the checks below.
  for (const auto& fighter : fighters) fighter->isDead = false;
  Tick();
  EXPECT_TRUE(goal.Evaluate());
  EXPECT_EQ(onPlate, 1);
  // A player who dies on the plate still lies on it.
  ann.isDead = true;
  Tick();
  EXPECT_EQ(onPlate, 1);
  // Only Ann leaves, the boars stay where they are. The count still falls to 0, so it is her
  // presence that held the plate down.
  room->RemoveCharacter(ann);
  Tick();
  EXPECT_EQ(onPlate, 0);
}

TEST_F(Stages, NothingIsOfferedToTheDead) {
  AddPlace<TreasureBox>("Box", V(0, 0, 0)).activeRadius = 2;
  Player& ann = AddPlayer("Ann", V(0, 0, 1), 1);
  Open();
  // Ann stands 1 away from a box that reaches 2. The third round shows that the offer comes back
  // with her life and isn't lost for good.
  for (const bool isDead : {false, true, false}) {
    ann.isDead = isDead;
    Tick();
    EXPECT_EQ(static_cast<bool>(ann.GetCurrentInteractiveObject()), !isDead);
  }
}

TEST_F(Stages, FoodLeavesAPlayerWhoDiesForAnother) {
  FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, foodPickRadius = 50000}}"));
  // Ann is 3 away from the food and Ben 4, so she is chosen first though both can be reached. Her
  // death must release the food that is already on its way to her.
  Player& ann = AddPlayer("Ann", V(3, 0, 0), 1);
  Player& ben = AddPlayer("Ben", V(-4, 0, 0), 2);
  Open();
  const engine::Ref<Food> food = &PlaceFood(V(0, 0, 0), 11);
  Tick(2);
  ASSERT_EQ(food->pickingTarget, &ann);
  ann.isDead = true;
  Tick(2);
  EXPECT_EQ(food->pickingTarget, &ben);
  // The food table is static and would otherwise remain for later tests.
  ClearItemTables();
}

TEST_F(Stages, AnEffectThatAPlayerChoseBeforeDyingWaitsForTheRevival) {
  StatusEffectDataManager::InitStagerandomEffect(Table("{{name = 'Fire', level = 1}}"));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  const engine::Json chosen = engine::Json::Object({{"name", "Fire"}, {"level", 1}});
  ASSERT_TRUE(StageRandomEffectLogic::Start({"1,0,0,"}, chosen, ann.playerID()));
  // The effect itself is in no table here, which is logged when the player should get it.
  const engine::LogCapture log;
  // She dies after the choice is accepted but before a tick could hand out the effect. Three ticks
  // must pass without an attempt, and the first one after her revival must make it.
  ann.isDead = true;
  Tick(3);
  EXPECT_FALSE(log.Contains("Fire"));
  ann.isDead = false;
  Tick();
  EXPECT_TRUE(log.Contains("Fire"));
  StatusEffectDataManager::Clear();
}

TEST_F(Stages, RevivedPlayersAppearOnTheirOwnSide) {
  for (const int32_t side : {1, 2}) {
    // Each side gets one placer with a single place, so the random choice has one candidate and
    // the result is certain: x = 10 for side 1, x = 20 for side 2. The players start at 0, so a
    // revival on the spot would be noticed.
    auto& placer = AddPlace<RoomPlayerPlacer>("Side" + std::to_string(side), V(0, 0, 0));
    placer.limitedFaction = side;
    placer.randomBornPoint = true;
    engine::SceneObject& place = world.CreateBlank("Place", &placer.GetTransform());
    place.GetTransform().SetPosition({10.0f * static_cast<float>(side), 0, 0});
    place.AddComponent<VTTransform>();
  }
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& ben = AddPlayer("Ben", V(0, 0, 0), 2);
  Open();
  for (Player* const player : {&ann, &ben}) {
    player->isDead = true;
    room->RelivePlayer(player->playerID());
    EXPECT_EQ(At(*player).x, F(10 * player->faction()));
  }
}

}  // namespace
}  // namespace battle
