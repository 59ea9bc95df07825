// Parts of a stage that have the same names as others, are switched off, or appear late.
#include "battle/actors/loaders/SceneLoaders.h"
#include "battle/data/DialogueManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/stage/CreatureCardSpawner.h"
#include "battle/stage/Types.h"
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "battle/stage/props/Props.h"
#include "battle/stage/shop/WeaponStore.h"
#include "core/MessengerEvents.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class Clockwork final : public StageMachine {
 public:
  static void Describe(engine::TypeBuilder<Clockwork>& type) { type.Name("Clockwork").Base<StageMachine>(); }
  void OnFixedUpdate() override { ++steps; }
  int32_t steps = 0;
};

class StageParts : public RoomArena {
 protected:
  StageParts() {
    RegisterStageTypes();
    engine::AddTypes<Clockwork, StatusEffectEx>();
  }
  ~StageParts() override { script_slots::LuaFunctionHelper::Clear(); }
  std::vector<engine::Component*> CapturePoints() const {
    std::vector<BattleObjectRef> found;
    room->GetObjects(BattleList::CaptureCenter, found);
    std::vector<engine::Component*> points;
    for (const BattleObjectRef& one : found) points.push_back(one.component.Get());
    return points;
  }
  engine::SceneObject& AddHidden(const char* name) {
    engine::SceneObject& object = world.CreateBlank(name, &stage->GetTransform());
    object.SetActive(false);
    return object;
  }
  static void MakeWall(engine::SceneObject& object, float x) {
    object.SetLayer(GameLayer::ID::Wall());
    object.GetTransform().SetPosition({x, 0, 0});
    object.AddComponent<VTTransform>();
    auto& shape = object.AddComponent<VTColliderProxy>();
    shape.allColliderInfos = {Lockstep::Collision::BoxInfo(V(1, 4, 4))};
    shape.IsStatic(true);
  }
  // Whether a wall stands on that side, -1 or 1.
  static bool IsBlocked(int32_t side) {
    return collision::VTPhysicsManager::New().Raycast(V(0, 0, 0), V(side, 0, 0), F(9), GameLayer::ID::Wall());
  }
};

// A stage with a copy that isn't played. The parameter says whether the copy comes first in the scene.
class CopiedStages : public StageParts, public testing::WithParamInterface<bool> {
 protected:
  void AddTwin() {
    engine::Transform& configurations = *stage->GetTransform().GetParent();
    engine::SceneObject& twin = engine::CopyTree(*stage);
    twin.SetName("Twin");
    if (GetParam()) stage->GetTransform().SetParent(nullptr);
    twin.GetTransform().SetParent(&configurations);
    stage->GetTransform().SetParent(&configurations);
  }
};
INSTANTIATE_TEST_SUITE_P(Orders, CopiedStages, testing::Bool());

}  // namespace

TEST_P(CopiedStages, KeepOutOfEachOthersMatches) {
  stage->AddComponent<WeaponStoreNPCManager>();
  auto& store = AddPlace<WeaponStoreNPC>("Store", V(0, 0, 0));
  store.weaponStorePostionID = 7;
  auto& grass = AddPlace<CloakGrass>("Reed", V(3, 0, 0));
  auto& hill = AddPlace<CaptureCenter>("Hill", V(0, 0, 0));
  hill.GetSceneObject().AddComponent<CaptureManager>();
  // A node and its platform may have the same name, too.
  auto& node = AddPlace<RoomTransferBehaviour>("Ferry", V(0, 0, 0));
  engine::SceneObject& ferry = world.CreateBlank("Ferry", &node.GetTransform());
  ferry.AddComponent<TransferPlatform>();
  ferry.GetTransform().SetPosition({20, 0, 0});
  AddTwin();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  EXPECT_EQ(WeaponStoreNPCManager::GetWeaponStoreNPC(7), &store);
  EXPECT_THAT(CapturePoints(), ElementsAre(&hill));
  EXPECT_EQ(CaptureManager::capture.Get(), &hill);
  EXPECT_EQ(room->GetGrassTarget("Reed"), &grass.GetTransform());
  EXPECT_EQ(room->FindSceneObject("Store"), &store.GetSceneObject());
  node.SetActivated(true);
  EXPECT_EQ(At(ann).x, F(20));
  EXPECT_FALSE(room->IsLockingCharactersAI());
}

TEST_F(StageParts, WhatIsSwitchedOffTakesNoPart) {
  stage->AddComponent<WeaponStoreNPCManager>();
  std::vector<engine::Component*> stores, hills;
  for (const char* const name : {"First", "Second"}) {
    auto& store = AddPlace<WeaponStoreNPC>(name, V(0, 0, 0));
    auto& hill = store.GetSceneObject().AddComponent<CaptureCenter>();
    store.GetSceneObject().AddComponent<CaptureManager>();
    store.GetSceneObject().AddComponent<CloakGrass>();
    stores.push_back(&store);
    hills.push_back(&hill);
  }
  Open();
  stores[0]->GetSceneObject().SetActive(false);
  for (const size_t shown : {1u, 0u}) {
    EXPECT_EQ(WeaponStoreNPCManager::GetWeaponStoreNPC(0), stores[shown]);
    EXPECT_THAT(CapturePoints(), ElementsAre(hills[shown]));
    EXPECT_EQ(CaptureManager::capture.Get(), hills[shown]);
    EXPECT_EQ(room->GetGrassTarget("First") != nullptr, shown == 0);
    stores[0]->GetSceneObject().SetActive(true);
    stores[1]->GetSceneObject().SetActive(false);
  }
}

TEST_F(StageParts, EachOfTwoOffersCountsOnce) {
  std::string rows;
  for (int32_t level = 1; level <= 6; ++level)
    rows += "{name = 'Fire', level = " + std::to_string(level) + "},";
  StatusEffectDataManager::Init(Table("{" + rows + "}"));
  StatusEffectDataManager::InitStagerandomEffect(Table("{" + rows + "}"));
  auto& fire = world.CreateBlank("Effect").AddComponent<StatusEffectEx>();
  fire.name = "Fire";
  std::vector<engine::Ref<engine::SceneObject>> offers;
  const auto place = [&] {
    for (int32_t i = 0; i < 2; ++i) {
      offers.emplace_back(&AddPlace<StageRandomEffectObject>("Offer", V(0, 0, 0)).GetSceneObject());
    }
  };
  place();
  engine::Ref<Player> ann = &AddPlayer("Ann", V(0, 0, 0), 1);
  battleValues.selfPlayerID = ann->playerID();
  LockstepManager* loop = &AddLoop();
  Open();
  const auto choose = [&] {
    for (const auto& object : offers) {
      auto& offer = *object->GetComponent<StageRandomEffectObject>();
      offer.Init(nullptr, RandomEventType::Effect, {&fire});
      EXPECT_THAT(offer.randomEffects, ElementsAre(&fire));
      offer.triggedCha = ann.Get();
      StageRandomEventObject::currentObj = &offer;
      StageRandomEventObject::OnTrigged({});
    }
    return loop->changes.TakeDue(1);
  };
  std::vector<engine::Json> frames;
  for (const size_t taken : {2u, 4u}) {
    frames.push_back(choose());
    ASSERT_FALSE(frames.back().IsNull());
    loop->changes.Apply(frames.back().Members(), battleValues.selfPlayerID);
    EXPECT_EQ(ann->GetSceneObject().GetComponents<StageRandomEffectLogic>().size(), taken);
    // Scripts may clear away what was used, and offer more.
    for (const auto& object : std::exchange(offers, {})) world.DestroyNow(*object);
    place();
  }
  // A client that was started anew offers them again.
  world.DestroyNow(*root);
  BuildStage();
  offers.clear();
  place();
  fighters.clear();
  players.clear();
  ann = &AddPlayer("Ann", V(0, 0, 0), 1);
  loop = &AddLoop();
  Open();
  for (engine::Json& frame : frames) loop->changes.Apply(frame.Members(), ann->playerID());
  EXPECT_EQ(ann->GetSceneObject().GetComponents<StageRandomEffectLogic>().size(), 4u);
  EXPECT_TRUE(choose().IsNull());
  StatusEffectDataManager::Clear();
}

TEST_F(StageParts, LeavingAnyOfferEndsTheChoice) {
  auto& near = AddPlace<StageRandomEffectObject>("Near", V(0, 0, 0));
  auto& far = AddPlace<StageRandomEffectObject>("Far", V(4, 0, 0));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  battleValues.selfPlayerID = ann.playerID();
  Open();
  for (auto* const offer : {&near, &far}) offer->Init(nullptr, RandomEventType::Effect, {});
  // Places go on offering after an error in the script that shows the choice.
  script_slots::LuaFunctionHelper::OpenStageRandomEffectSelect = [](const std::string&) {
    throw std::runtime_error("broken");
  };
  const engine::LogCapture log;
  const std::pair<int32_t, StageRandomEventObject*> way[] = {{0, &near}, {2, &far}, {5, nullptr}};
  for (const auto& [x, offer] : way) {
    ann.moveAgent()->TeleportSimple(V(x, 0, 0));
    world.Frame(0.11);
    world.Frame(0.11);
    EXPECT_EQ(StageRandomEventObject::currentObj.Get(), offer) << x;
  }
}

TEST_F(StageParts, ASpawnedNPCPlaysItsInitialState) {
  engine::SceneObject& original = world.CreateBlank("Keeper");
  original.AddComponent<VTTransform>();
  original.AddComponent<ArenaClips>();
  auto& animation = original.AddComponent<AIAnimationState>();
  animation.name = "Loop";
  auto& idle = original.AddComponent<ArenaIdle>();
  idle.name = "Idle";
  idle.animationStates = {&animation};
  auto& machine = original.AddComponent<AIBehaviors>();
  machine.animationCallbackComponent = &original.AddComponent<ArenaReceiver>();
  machine.states = {&idle};
  machine.initialState = &idle;
  original.AddComponent<NPC>();
  engine::SceneObject& keeper = *engine::ObjectPool::Create("Keepers").Spawn(&original);
  EXPECT_EQ(keeper.GetComponent<NPC>()->GetCurrentStateName(), "Idle");
  EXPECT_EQ(keeper.GetComponent<ArenaReceiver>()->shown, "Loop");
}

// ---- Parts that appear late

TEST_F(StageParts, MachinesStepHoweverLateTheyAppear) {
  engine::SceneObject& original = world.CreateBlank("Bell");
  original.AddComponent<Clockwork>();
  engine::SceneObject& tower = AddHidden("Tower");
  auto& loader = tower.AddComponent<GameObjectDynamicLoader>();
  loader.prefab = &original;
  AddHidden("Hidden").AddComponent<Clockwork>();
  Open();
  Tick();
  for (const char* const name : {"Tower", "Hidden"}) room->FindSceneObject(name)->SetActive(true);
  engine::Instantiate(original, &stage->GetTransform());
  Tick(3);
  std::vector<int32_t> steps;
  for (const auto* const machine : stage->GetComponentsInChildren<Clockwork>())
    steps.push_back(machine->steps);
  EXPECT_THAT(steps, ElementsAre(2, 3, 3));
}

TEST_F(StageParts, WallsAndPointsCountOnceTheyAreSwitchedOn) {
  std::vector<std::string> asked;
  script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest = [&](std::string, std::string point, int32_t) {
    asked.push_back(point);
  };
  engine::SceneObject& wall = AddHidden("Wall");
  MakeWall(wall, 5);
  engine::SceneObject& original = engine::CopyTree(wall);
  original.SetActive(true);
  engine::SceneObject& quarry = AddHidden("Quarry");
  quarry.GetTransform().SetPosition({0, 0, 5});
  quarry.AddComponent<GameObjectDynamicLoader>().prefab = &original;
  engine::SceneObject& wolves = AddHidden("Wolves");
  wolves.AddComponent<RbcBossValue>();
  wolves.AddComponent<RoomCommandBehavoir>();
  wolves.AddComponent<RoomCommandHandler>();
  auto& node = AddPlace<RoomEnableObjectBehavior>("Switch", V(0, 0, 0));
  node.objects = {&wall, &wolves, &quarry};
  node.resetOnEnd = true;
  Open();
  const auto blocks = [] {
    const auto& physics = collision::VTPhysicsManager::New();
    return std::pair(physics.Raycast(V(0, 0, 0), V(1, 0, 0), F(9), GameLayer::ID::Wall()),
                     physics.Raycast(V(0, 0, 0), V(0, 0, 1), F(9), GameLayer::ID::Wall()));
  };
  Tick();
  EXPECT_EQ(blocks(), std::pair(false, false));
  node.SetActivated(true);
  world.Settle();
  Tick(3);
  EXPECT_EQ(blocks(), std::pair(true, true));
  EXPECT_THAT(asked, ElementsAre("Wolves"));
  node.SetActivated(false);
  EXPECT_EQ(blocks(), std::pair(false, false));
}

TEST_F(StageParts, WallsOfAGroupBlockOnlyWhileItIsSwitchedOn) {
  engine::SceneObject& group = world.CreateBlank("Group", &stage->GetTransform());
  MakeWall(world.CreateBlank("Wall", &group.GetTransform()), 5);
  auto& node = AddPlace<RoomEnableObjectBehavior>("Switch", V(0, 0, 0));
  node.mode = RoomEnableObjectBehavior::Mode::Disable;
  node.resetOnEnd = true;
  node.maxExecutionTimes = 2;
  node.objects = {&group};
  Open();
  for (int32_t run = 0; run < 2; ++run) {
    EXPECT_TRUE(IsBlocked(1)) << run;
    node.SetActivated(true);
    EXPECT_FALSE(IsBlocked(1)) << run;
    node.SetActivated(false);
    Tick(2);
  }
}

// A lobby page that is still open shows its avatar on one device alone.
TEST_F(StageParts, AvatarsOfTheInterfaceStopNobody) {
  AddPlace<CreatureCardSpawner>("Cards", V(0, 0, 0));
  MakeWall(world.CreateBlank("Wall", &stage->GetTransform()), 5);
  engine::SceneObject& avatar = world.CreateBlank("Avatar");
  MakeWall(avatar, -5);
  world.Place(std::vector{&avatar.GetTransform()}, world.CreateScene("Pages"));
  Open();
  for (const bool afterCards : {false, true}) {
    if (afterCards) CreatureCardSpawner::LoadCreatureCards(Table("{}"), {});
    EXPECT_TRUE(IsBlocked(1)) << afterCards;
    EXPECT_FALSE(IsBlocked(-1)) << afterCards;
  }
}

// Whoever stands in an area hears when it is switched off, alone or with others.
TEST_F(StageParts, AreasLetGoOfWhomTheyHold) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.GetSceneObject().SetLayer(GameLayer::ID::Player());
  auto& node = AddPlace<RoomEnableObjectBehavior>("Switch", V(0, 0, 0));
  node.resetOnEnd = true;
  node.maxExecutionTimes = 2;
  int32_t grasses = 0;
  for (const bool isLate : {true, false}) {
    for (const bool isInGroup : {true, false}) {
      engine::SceneObject& meadow = world.CreateBlank("Meadow", &stage->GetTransform());
      auto& reed = AddPlace<CloakGrass>("Reed", V(0, 0, 0));
      reed.GetTransform().SetParent(&meadow.GetTransform());
      auto& area = reed.GetSceneObject().AddComponent<VTColliderProxy>();
      area.allColliderInfos = {Lockstep::Collision::SphereInfo(LFloat::two)};
      area.IsTrigger = true;
      node.objects.emplace_back(isInGroup ? &meadow : &reed.GetSceneObject());
      if (isLate) node.objects.back()->SetActive(false);
      ++grasses;
    }
  }
  Open();
  Tick(2);
  EXPECT_EQ(ann.GetInGrassCount(), grasses / 2);
  for (int32_t i = 0; i < 2; ++i) {
    node.SetActivated(true);
    Tick(2);
    EXPECT_EQ(ann.GetInGrassCount(), grasses) << i;
    node.SetActivated(false);
    Tick(2);
    EXPECT_EQ(ann.GetInGrassCount(), 0) << i;
  }
}

TEST_F(StageParts, ADelayedTipIsShownAfterItsNodeHasEnded) {
  std::vector<std::string> shown;
  DialogueManager::showTipAction = [&](std::string id, DialogueManager::Action) {
    shown.push_back(id);
    return true;
  };
  auto& node = AddPlace<RoomShowTipBehavoir>("Tip", V(0, 0, 0));
  node.tipID = "apples";
  node.delay = 0.1f;
  Open();
  node.SetActivated(true);
  node.SetActivated(false);
  EXPECT_FALSE(node.IsRunning());
  for (int32_t i = 0; i < 10; ++i) world.Frame(0.02);
  EXPECT_THAT(shown, testing::ElementsAre("apples"));
}

// A client that comes back runs minutes of ticks within a few frames.
TEST_F(StageParts, DialoguesAndTipsThatAPlayerHasMissedAreClosed) {
  std::vector<std::string> open;
  const auto show = [&](std::string id, DialogueManager::Action) {
    open.push_back(id);
    return true;
  };
  const auto close = [&](std::string id) { return std::erase(open, id) > 0; };
  DialogueManager::showDialogueAction = DialogueManager::showTipAction = show;
  DialogueManager::closeDialogueAction = DialogueManager::closeTipAction = close;
  auto& dialogue = AddPlace<RoomDialogueBehavior>("Dialogue", V(0, 0, 0));
  dialogue.dialogueID = "wolves";
  auto& tip = AddPlace<RoomShowTipBehavoir>("Tip", V(0, 0, 0));
  tip.tipID = "apples";
  auto& action = AddPlace<ShowDialogueAction>("Action", V(0, 0, 0));
  action.dialogueID = "gate";
  AddLoop();
  Open();
  action.Execute();
  EXPECT_THAT(std::exchange(open, {}), ElementsAre("gate"));
  battleValues.reConnectRoom = true;
  core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  ASSERT_TRUE(LockstepManager::IsCatchingUp());
  for (RoomBehavior* const node : {static_cast<RoomBehavior*>(&dialogue), static_cast<RoomBehavior*>(&tip)}) {
    node->SetActivated(true);
    EXPECT_EQ(open.size(), 1u);
    node->SetActivated(false);
    EXPECT_TRUE(open.empty());
  }
  action.Execute();
  EXPECT_TRUE(open.empty());
  DialogueManager::Clear();
}

// A slower device, or one that comes back, hears of the end before its own delay is over.
TEST_F(StageParts, ATipClosesEverywhere) {
  int32_t closed = 0;
  script_slots::LuaFunctionHelper::CloseGameTipUI = [&] { ++closed; };
  auto& node = AddPlace<RoomCloseGameTipBehavoir>("Close", V(0, 0, 0));
  node.delay = 0.1f;
  node.maxExecutionTimes = 3;
  Open();
  const auto run = [&](const std::function<void()>& end) {
    node.SetActivated(true);
    end();
    for (int32_t i = 0; i < 10; ++i) world.Frame(0.02);
    EXPECT_FALSE(node.IsActivated());
    Tick();
    return std::exchange(closed, 0);
  };
  EXPECT_EQ(run([] {}), 1);
  EXPECT_EQ(run([&] { EXPECT_TRUE(node.OnShown(2)); }), 1);
  // Taken back in time.
  EXPECT_EQ(run([&] { node.SetActivated(false); }), 0);
}

TEST_F(StageParts, ANodeThatClosesATipEndsAlthoughTheScriptFails) {
  script_slots::LuaFunctionHelper::CloseGameTipUI = [] { throw std::runtime_error("broken"); };
  auto& node = AddPlace<RoomCloseGameTipBehavoir>("Close", V(0, 0, 0));
  Open();
  const engine::LogCapture log;
  node.SetActivated(true);
  EXPECT_FALSE(node.IsRunning());
}

}  // namespace battle
