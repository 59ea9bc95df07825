#include "battle/combat/triggers/StateTriggers.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/room/ports/LocalClient.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/RoomCommandImplementerManager.h"
#include "battle/stage/Types.h"
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/MonsterConditions.h"
#include "battle/stage/conditions/RadiusConditions.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "core/MessengerEvents.h"
#include "core/TimeInfoManager.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/stage/StageArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class StageLoading : public Stages, public testing::WithParamInterface<bool> {};

class EndlessEntrance final : public EntranceCamera {
 public:
  static void Describe(engine::TypeBuilder<EndlessEntrance>& type) {
    type.Name("Test.EndlessEntrance").Base<EntranceCamera>();
  }
  int32_t Play(const std::string&, std::function<void()>) override { return ++shown; }
  void End(int32_t entrance) override { ended = entrance; }
  void EndAll() override { ended = shown; }
  int32_t shown = 0;
  int32_t ended = 0;
};

}  // namespace

// Each client's pool has another past.
TEST_F(Stages, ALifeHasItsOwnChoicesOfEffects) {
  StatusEffectDataManager::InitStagerandomEffect(Table("{{name = 'Fire', level = 1}}"));
  Open();
  engine::ObjectPool& pool = engine::ObjectPool::Create("Players");
  engine::SceneObject& original = MakeFighter<Player>("Ann").GetSceneObject();
  for (int32_t life = 0; life < 2; ++life) {
    Player& player = *pool.Spawn(&original)->GetComponent<Player>();
    player.playerData.playerID = 7;
    room->AddCharacter(player);
    int32_t taken = 0;
    const engine::Json values = engine::Json::Object({{"name", "Fire"}, {"level", 1}});
    for (int32_t i = 0; i < 60; ++i) taken += StageRandomEffectLogic::Start({"7,0,0,"}, values, 7) ? 1 : 0;
    EXPECT_EQ(taken, 50) << life;
    pool.Despawn(player.GetSceneObject());
  }
  StatusEffectDataManager::Clear();
}

TEST_F(Stages, APointAsksAgainAsItsRuleSays) {
  using R = RoomCommandHandler::RepeatMode;
  using C = RoomCommandHandler::CooldownMode;
  const struct {
    R repeat;
    C cooldown;
    size_t requests;  // within five seconds, each answered at once with nothing to do
  } cases[] = {{R::NoRepeat, C::CooldownOnStart, 1},
               {R::RepeatOnFinish, C::CooldownOnStart, 100},
               {R::RepeatOnCooldown, C::CooldownOnStart, 5},
               {R::RepeatOnCooldown, C::CooldownOnFinish, 5},
               {R::RepeatOnFinishAndCooldown, C::CooldownOnFinish, 5}};
  int32_t number = 0;
  for (const auto& test : cases) {
    auto& point = AddPlace<RoomCommandHandler>("Point" + std::to_string(number++), V(0, 0, 0));
    point.repeatMode = test.repeat;
    point.cooldownMode = test.cooldown;
    point.repeatCooldownTime = F(1);
    point.Reactivate();
  }
  Open();
  std::vector<size_t> counts(std::size(cases));
  for (int32_t tick = 0; tick < 100; ++tick) {
    for (const std::string& handler : std::exchange(requests, {})) {
      ++counts[static_cast<size_t>(handler.back() - '0')];
      Answer(handler, "commandType = 2, repeatable = 1");
    }
    Tick();
  }
  for (size_t i = 0; i < std::size(cases); ++i) EXPECT_NEAR(counts[i], cases[i].requests, 1) << i;
}

TEST_F(Stages, NodesLeadToEachOther) {
  auto& first = AddPlace<RoomEnableObjectBehavior>("First", V(0, 0, 0));
  auto& near = first.GetSceneObject().AddComponent<RbcRadius>();
  near.activeRadius = 2;
  first.activeDelay = F(0.5);
  engine::SceneObject& door = world.CreateBlank("Door", &stage->GetTransform());
  door.SetActive(false);
  first.objects = {&door};
  auto& last = AddPlace<RoomFinishBehavoir>("Last", V(0, 0, 0));
  first.actionsOnActivated = {{RoomBehavior::Action::Type::Activate, {&last}}};
  Player& ann = AddPlayer("Ann", V(9, 0, 0), 1);
  Open();
  int32_t ends = 0;
  const core::Callback<> end = [&] { ++ends; };
  core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, end);
  Tick(20);
  EXPECT_FALSE(first.IsActivated());
  ann.transform3D()->position(V(1, 0, 0));
  Tick(9);
  EXPECT_FALSE(door.IsActiveSelf());
  EXPECT_EQ(ends, 0);
  Tick(2);
  EXPECT_TRUE(door.IsActiveSelf());
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(last.IsRunning());
  core::Messenger::RemoveListener(MessengerEvents::ON_STAGE_COMPLETE, end);
}

// "All" means all friends or opponents of one person, not those of everybody.
TEST_F(Stages, WithoutAnEndTimesOfAStageHoldForEver) {
  auto& node = AddPlace<RbcStageTime>("Node", V(0, 0, 0));
  auto& event = AddPlace<StageTimeConditon>("Event", V(0, 0, 0));
  auto& state = AddPlace<StageTimeTrigger>("State", V(0, 0, 0));
  auto& machine = AddPlace<AIBehaviors>("Machine", V(0, 0, 0));
  std::vector<BaseCondition::Use> uses;
  Open();
  for (const int32_t end : {0, 70}) {
    node.minTimeInclusive = event.minTimeInclusive = state.minTimeInclusive = F(60);
    node.maxTimeExclusive = event.maxTimeExclusive = state.maxTimeExclusive = F(end);
    for (const int32_t seconds : {0, 59, 60, 69, 70, 900}) {
      room->status.stageTime = F(seconds);
      const bool holds = seconds >= 60 && (end == 0 || seconds < end);
      EXPECT_EQ(node.Evaluate(), holds) << seconds << " " << end;
      EXPECT_EQ(event.HandleEvaluate(uses), holds) << seconds << " " << end;
      EXPECT_EQ(state.Evaluate(machine), holds) << seconds << " " << end;
    }
  }
}

TEST_F(Stages, ARadiusIsTestedForEachPersonAlone) {
  auto& radius = AddPlace<RbcRadius>("Gate", V(0, 0, 0));
  radius.activeRadius = 3;
  radius.triggerMode = RbcRadius::TriggerMode::All;
  AddPlayer("Ann", V(1, 0, 0), 1);
  AddPlayer("Bob", V(9, 0, 0), 2);
  AddFighter("Wolf", V(2, 0, 0), 1);
  AddFighter("Bear", V(9, 0, 1), 2);
  Open();
  using Type = RbcRadius::TriggerType;
  for (const auto& [type, expected] : {std::pair(Type::RealPlayers, false), std::pair(Type::Self, true),
                                       std::pair(Type::Friends, true), std::pair(Type::SelfAndFriends, true),
                                       std::pair(Type::Opponents, true), std::pair(Type::Any, false)}) {
    radius.triggerType = type;
    EXPECT_EQ(radius.Evaluate(), expected) << static_cast<int32_t>(type);
  }
}

TEST_F(Stages, ARadiusCountsTheFightersOfEachPersonAlone) {
  auto& count = AddPlace<RbcRadiusCount>("Gate", V(0, 0, 0));
  count.activeRadius = 3;
  count.compareType = CompareType::GreaterOrEqual;
  AddPlayer("Ann", V(1, 0, 0), 1);
  AddPlayer("Bob", V(2, 0, 0), 2);
  AddFighter("Wolf", V(1, 0, 1), 1);
  AddFighter("Bear", V(2, 0, 1), 2);
  Open();
  using Type = RbcRadiusCount::TriggerType;
  const std::pair<Type, int32_t> most[] = {
      {Type::Opponents, 2}, {Type::RealPlayers, 2}, {Type::Friends, 1}, {Type::Any, 4}};
  for (const auto calculate :
       {RbcRadiusCount::CalculateType::RealTime, RbcRadiusCount::CalculateType::AccumulativeTotal}) {
    count.calculateType = calculate;
    for (const auto& [type, number] : most) {
      count.triggerType = type;
      for (const int32_t more : {1, 0}) {
        count.triggerCount = number + more;
        EXPECT_EQ(count.Evaluate(), more == 0) << static_cast<int32_t>(type);
      }
    }
  }
}

TEST_F(Stages, WhatFollowsFromANodeHappensWhateverBecomesOfItsShow) {
  auto& next = AddPlace<RoomGateBehavoir>("Next", V(0, 0, 0));
  auto& first = AddPlace<RoomTutorialEventBehavior>("First", V(0, 0, 0));
  first.GetSceneObject().AddComponent<RbcBossValue>();
  first.actionsOnActivated = {{RoomBehavior::Action::Type::Activate, {&next}}};
  auto& aim = AddPlace<RoomShowTaskAimBehavoir>("Aim", V(0, 0, 0));
  const core::Callback<std::string> failing = [](std::string) { throw std::runtime_error("script"); };
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, failing);
  engine::LogCapture log;
  Open();
  EXPECT_TRUE(next.IsActivated());
  EXPECT_TRUE(log.Contains("script"));
  script_slots::LuaFunctionHelper::OpenTaskAimUI = [](std::string, float) {
    throw std::runtime_error("script");
  };
  aim.SetActivated(true);
  EXPECT_FALSE(aim.IsActivated());
  core::Messenger::RemoveListener(MessengerEvents::TUTORIAL_EVENT, failing);
}

// Even one whose object is hidden meanwhile.
TEST_F(Stages, AGlanceAsideEndsAndFreesEverybody) {
  auto& glance = AddPlace<RoomMoveCameraBehavior>("Glance", V(0, 0, 0));
  glance.GetSceneObject().AddComponent<RbcBossValue>();
  glance.target = &stage->GetTransform();
  glance.keepTime = glance.moveBackTime = 0.03f;
  Open();
  EXPECT_TRUE(room->IsLockingCharactersAI());
  glance.GetSceneObject().SetActive(false);
  for (int i = 0; i < 6; ++i) world.Frame(0.02);
  EXPECT_FALSE(glance.IsRunning());
  EXPECT_FALSE(room->IsLockingCharactersAI());
}

TEST_F(Stages, ACommandNodeEndsWithItsPoint) {
  auto& node = AddPlace<RoomCommandBehavoir>("Command", V(0, 0, 0));
  node.GetSceneObject().AddComponent<RbcBossValue>();
  node.maxExecutionTimes = 2;
  node.GetSceneObject().AddComponent<RoomCommandHandler>();
  Open();
  for (int32_t time = 0; time < 2; ++time) {
    Tick(2);
    EXPECT_TRUE(node.IsActivated());
    EXPECT_THAT(std::exchange(requests, {}), ElementsAre("Command"));
    Answer("Command", "commandType = 0");
    Tick(1);
    EXPECT_FALSE(node.IsActivated());
  }
  Tick(5);
  EXPECT_TRUE(requests.empty());
}

// One who catches up, or has no script to ask yet, asks later; late answers don't count again.
TEST_F(Stages, AnAnswerCountsForTheRequestThatItBelongsTo) {
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  point.repeatMode = RoomCommandHandler::RepeatMode::RepeatOnFinish;
  point.Reactivate();
  const auto slot = std::exchange(script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest, {});
  engine::LogCapture log;
  Open();
  Tick(3);
  EXPECT_TRUE(log.Contains("StrictlyMonitorNetRequest is not set"));
  EXPECT_EQ(point.GetRequestCount(), 1);
  script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest = slot;
  Tick(3);
  EXPECT_THAT(std::exchange(requests, {}), ElementsAre("Point"));
  Answer("Point", "commandType = 2, repeatable = 1");
  Tick(3);
  EXPECT_EQ(point.GetRequestCount(), 2);
  EXPECT_THAT(requests, ElementsAre("Point"));
}

// Servers mend texts that aren't UTF-8, which must not make two names the same.
TEST_F(Stages, APointIsAnsweredWhateverItsNameIsWrittenIn) {
  const char* const names[] = {"Gr\xfcn", "Gr\xe4n", "Gr\xc3\xbcn"};
  for (const char* const name : names) AddPlace<RoomCommandHandler>(name, V(0, 0, 0)).Reactivate();
  Open();
  EXPECT_THAT(requests, ElementsAre("Gr\xef\xbf\xbdn 252", "Gr\xef\xbf\xbdn 228", names[2]));
}

// Both act in their first step, while the room loads.
TEST_F(Stages, ANodeStartsALaterOneWhileTheRoomLoads) {
  auto& first = AddPlace<RoomGateBehavoir>("First", V(0, 0, 0));
  first.GetSceneObject().AddComponent<RbcBossValue>();
  auto& later = AddPlace<RoomGateBehavoir>("Later", V(0, 0, 0));
  first.actionsOnActivated = {{RoomBehavior::Action::Type::Activate, {&later}}};
  Open();
  EXPECT_TRUE(later.IsActivated());
}

TEST_F(Stages, AMatchBeginsAlthoughScriptsFailWhileTheRoomLoads) {
  script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest = [](std::string, std::string, int32_t) {
    throw std::runtime_error("broken");
  };
  AddPlace<RoomCommandHandler>("Point", V(0, 0, 0)).Reactivate();
  const engine::LogCapture log;
  Open();
  EXPECT_TRUE(log.Contains("broken"));
}

// Each device loads in its own time, so online nothing of that decides, and nowhere before the match begins.
TEST_P(StageLoading, NodesWaitForTheMatchToAskWhetherItHasLoaded) {
  std::vector<RoomGateBehavoir*> nodes;
  const auto add = [&](RoomBehaviorCondition& condition) {
    nodes.push_back(condition.GetSceneObject().GetComponent<RoomGateBehavoir>());
    nodes.back()->checkOnce = true;
  };
  add(AddPlace<RoomGateBehavoir>("Entered", V(0, 0, 0))
          .GetSceneObject()
          .AddComponent<RbcEnterSceneCondition>());
  add(AddPlace<RoomGateBehavoir>("Loaded", V(0, 0, 0)).GetSceneObject().AddComponent<RbcLoadingCompleted>());
  AddLoop(GetParam());
  struct Loading final : LocalClient {
    bool IsEnteredScene() const override { return answer; }
    bool IsLoadingCompleted() const override { return answer; }
    bool answer = GetParam();
  } client;
  LocalClient::current = &client;
  Open();
  for (const auto* const node : nodes) EXPECT_FALSE(node->IsActivated());
  client.answer = !client.answer;
  Tick();
  for (const auto* const node : nodes) EXPECT_TRUE(node->IsActivated());
  LocalClient::current = nullptr;
}
INSTANTIATE_TEST_SUITE_P(Online, StageLoading, testing::Bool());

// Peers may make up ends and answers.
TEST_F(Stages, OnlyWhatIsAwaitedCounts) {
  auto& gate = AddPlace<RoomGateBehavoir>("Gate", V(0, 0, 0));
  gate.GetSceneObject().AddComponent<RbcBossValue>();
  auto& dialogue = AddPlace<RoomDialogueBehavior>("Dialogue", V(0, 0, 0));
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  point.Reactivate();
  point.repeatMode = RoomCommandHandler::RepeatMode::RepeatOnFinish;
  LockstepManager& loop = AddLoop();
  Open();
  Tick();
  const auto hear = [&](const std::string& key, const std::string& values = "{}") {
    loop.changes.Apply(engine::Json::Object({{key, values}}).Members(), 2);
  };
  ASSERT_TRUE(gate.IsActivated());
  hear("node:0,1,");
  EXPECT_TRUE(gate.IsActivated());
  ASSERT_FALSE(dialogue.IsActivated());
  hear("node:1,1,");
  EXPECT_TRUE(dialogue.IsRunning());
  dialogue.SetActivated(true);
  hear("node:1,1,");
  EXPECT_FALSE(dialogue.IsRunning());

  const std::string answer = R"({"answer":"{handlerID = 'Point', commandType = 2, repeatable = 1}"})";
  ASSERT_EQ(point.GetRequestCount(), 1);
  hear("command:2,Point", answer);
  hear("command:1,Point", R"({"answer":"nil"})");
  for (int32_t request = 1; request < 4; ++request) {
    EXPECT_EQ(point.GetRequestCount(), request);
    hear("command:" + std::to_string(request) + ",Point", answer);
    Tick();
  }
}

TEST_F(Stages, NoAnswerFillsTheArena) {
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  point.Reactivate();
  Open();
  Tick();
  engine::LogCapture log;
  std::string infos;
  for (int32_t i = 0; i < 1000; ++i) infos += "{monsterID = 1, level = 1},";
  Answer("Point", "commandType = 1, monsterData = {monsterInfos = {" + infos + "}}");
  EXPECT_TRUE(log.Contains("brings too much"));
  Tick();
  EXPECT_TRUE(point.isFinished());
}

TEST_F(Stages, ManyWavesMayBeMoreThanOneAnswerMayBring) {
  for (const char* const name : {"First", "Boss"}) {
    AddPlace<RoomCommandHandler>(name, V(0, 0, 0)).Reactivate();
  }
  Open();
  Tick();
  std::string infos;
  for (int32_t i = 0; i < 150; ++i) infos += "{monsterID = 1, level = 1},";
  const engine::LogCapture log;
  for (const char* const name : {"First", "Boss"}) {
    Answer(name, "commandType = 1, monsterData = {monsterInfos = {" + infos + "}}");
  }
  EXPECT_FALSE(log.Contains("brings too much"));
  EXPECT_FALSE(log.Contains("too full"));
}

// Peers can send any number of them.
TEST_F(Stages, AnswersWithoutARequestShareOneLimit) {
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(VTPackSystem::ResourceType::Character, "Boar", R"({"name": "Boar", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
    {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"}, {"type": "AIBehaviors"},
    {"type": "Monster"}]})");
  bundles.Add(VTPackSystem::ResourceType::Reward, "Apple",
              R"({"name": "Apple", "components": [{"type": "Lockstep.Collision.VTTransform"}]})");
  MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
  MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100}}"));
  FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, prefab = 'Apple'}}"));
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  auto& boss = AddPlace<RoomCommandHandler>("Boss", V(0, 0, 0));
  Open();
  const auto boars = [](int32_t count, int32_t apples) {
    std::string foods, infos;
    for (int32_t i = 0; i < apples; ++i) foods += "{foodID = 1, networkID = 1},";
    for (int32_t i = 0; i < count; ++i) infos += "{monsterID = 7, level = 1, foodInfos = {" + foods + "}},";
    return "commandType = 1, monsterData = {monsterInfos = {" + infos + "}}";
  };
  const auto count = [&] { return room->GetFightableCharacters().size(); };
  const engine::LogCapture log;
  Answer("Point", boars(66, 10));
  EXPECT_EQ(count(), 66u);
  Answer("Point", boars(3, 0));
  EXPECT_EQ(count(), 66u);
  EXPECT_TRUE(log.Contains("too full"));
  // A refused answer must not count as a beaten wave.
  Tick();
  EXPECT_FALSE(point.isFinished());
  // A request is answered all the same.
  boss.Reactivate();
  Tick();
  Answer("Boss", boars(1, 0));
  EXPECT_EQ(count(), 67u);

  // The dead leave room, but what they drop takes some of it.
  for (const auto& boar : RefList<FightableCharacter>(room->GetFightableCharacters())) {
    boar->Kill(true);
    boar->OnDeadStateEnd();
  }
  Tick();
  ASSERT_EQ(count(), 0u);
  Answer("Point", boars(70, 0));
  EXPECT_EQ(count(), 0u);
  Tick();
  Answer("Point", boars(30, 0));
  EXPECT_EQ(count(), 30u);

  // Monsters that can't be placed take time, too.
  Tick();
  const auto before = log.Lines().size();
  for (int32_t i = 0; i < 10; ++i) {
    std::string unknown;
    for (int32_t monster = 0; monster < 38; ++monster) unknown += "{monsterID = 99, level = 1},";
    Answer("Point", "commandType = 1, monsterData = {monsterInfos = {" + unknown + "}}");
  }
  EXPECT_LT(log.Lines().size(), before + 400);
  MonsterDataManager::Clear();
}

// A peer could otherwise keep the server's own waves away.
TEST_F(Stages, RefusedAnswersWithoutARequestDontStopThoseOfOthers) {
  AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  auto& wave = AddPlace<RoomCommandHandler>("Wave", V(0, 0, 0));
  LockstepManager& loop = AddLoop();
  Open();
  const auto hear = [&](const std::string& key, int32_t monsters, int32_t sender) {
    std::string infos;
    for (int32_t i = 0; i < monsters; ++i) infos += "{monsterID = 99, level = 1},";
    const std::string answer = "{commandType = 1, monsterData = {monsterInfos = {" + infos + "}}}";
    const engine::Json values = engine::Json::Object({{"answer", answer}});
    loop.changes.Apply(engine::Json::Object({{key, values.Write()}}).Members(), sender);
  };
  const engine::LogCapture quiet;
  hear("command:-1,Point", 190, 2);  // takes all that a peer may send in a tick
  hear("command:-2,Point", 190, 2);
  EXPECT_FALSE(wave.isActivated());
  hear("command:-1,Wave", 20, 1);
  EXPECT_TRUE(wave.isActivated());
}

// They stay on the player, and peers can send any number of answers.
TEST_F(Stages, APlayerGetsTheStagesRandomEffectsOnce) {
  struct Templates final : EffectTemplates {
    std::shared_ptr<CharacterEffects> BuildRepository(engine::SceneObject&, int32_t) override {
      ++built;
      return nullptr;
    }
    int32_t built = 0;
  } templates;
  AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  const Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  EffectTemplates::current = &templates;
  for (int32_t i = 0; i < 3; ++i) {
    Answer("Point",
           "commandType = 4, randomEffectData = {playerID = " + std::to_string(ann.playerID()) + "}");
    Tick();
  }
  EffectTemplates::current = nullptr;
  EXPECT_EQ(templates.built, 1);
}

// Else the stage would wait for their death for ever.
TEST_F(Stages, MonstersThatCannotBePlacedCountAsDead) {
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  auto& deaths = AddPlace<RbcMonsterDeath>("Deaths", V(0, 0, 0));
  deaths.handlers = {&point};
  deaths.deathCount = 2;
  auto& spawner = AddPlace<MonsterSpawner>("Spawner", V(0, 0, 0));
  auto& dead = AddPlace<MonsterDeadCondition>("Dead", V(0, 0, 0));
  dead.monsterSpawner = &spawner.GetSceneObject();
  Open();
  const engine::LogCapture log;
  const std::string unknown = "{monsterID = 99, level = 1}";
  Answer("Point", "commandType = 1, monsterData = {monsterInfos = {" + unknown + ", " + unknown + "}}");
  EXPECT_TRUE(deaths.Evaluate());

  RoomCommandData wave;
  wave.commandType = RoomCommandType::SpawnMonster;
  wave.monsterInfos.resize(2);
  std::vector<BaseCondition::Use> uses;
  const auto isMet = [&] { return dead.HandleEvaluate(uses); };
  EXPECT_FALSE(isMet());
  for (int32_t run = 0; run < 2; ++run) {
    spawner.Execute(wave, point);
    EXPECT_TRUE(isMet());
    dead.HandleFired();
    EXPECT_FALSE(isMet()) << "once for each wave";
  }
  spawner.Execute(wave, point);
  dead.HandleFired();
  EXPECT_FALSE(isMet()) << "fired by another device first";
}

// The answer went with the connection; it may come all the same.
TEST_F(Stages, AnAnswerThatWasLostIsAskedForAgain) {
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  point.Reactivate();
  point.repeatMode = RoomCommandHandler::RepeatMode::RepeatOnFinish;
  LockstepManager& loop = AddLoop();
  Open();
  Tick(3);
  EXPECT_THAT(std::exchange(requests, {}), ElementsAre("Point"));
  loop.SetReplicator(nullptr);
  Tick(3);
  EXPECT_THAT(std::exchange(requests, {}), ElementsAre("Point"));
  const auto answer = [&] {
    Answer("Point", "commandType = 2, repeatable = 1");
    engine::Json changes = loop.changes.TakeDue(1);
    loop.changes.SendAgain();
    if (changes.IsObject()) loop.changes.Apply(changes.Members(), 1);
    Tick();
    return point.GetRequestCount();
  };
  EXPECT_EQ(answer(), 2);
  EXPECT_EQ(answer(), 3);
}

// The scripts begin the room again after an outage, also while others are still joining.
TEST_F(Stages, AnAnswerThatWasLostBeforeTheFirstTickIsAskedForAgainAtOnce) {
  AddPlace<RoomCommandHandler>("Point", V(0, 0, 0)).Reactivate();
  LockstepManager& loop = AddLoop();
  Open();
  ASSERT_THAT(std::exchange(requests, {}), ElementsAre("Point"));
  loop.SetReplicator(nullptr);
  room->Begin();
  EXPECT_THAT(requests, ElementsAre("Point"));
  Tick(3);
  EXPECT_THAT(requests, ElementsAre("Point"));
}

// A hit takes it to its dead state once everybody knows of the death.
TEST_F(Boars, WhatAMonsterEntersCountsUntilItIsGone) {
  auto& change = AddPlace<RbcMonsterStateChange>("Change", V(0, 0, 0));
  change.handlers = {&AddPoint("First")};
  AddPoint("Second");
  change.stateName = "Dead";
  Open();
  Tick();
  const RefList<FightableCharacter> boars = SpawnTwo("First");
  ASSERT_EQ(boars.size(), 2u);
  EXPECT_FALSE(change.Evaluate());
  for (const auto& one : boars) Kill(*one);
  // One may be gone while the other still falls.
  boars[1]->OnDeadStateEnd();
  Enter(*boars[0], "Dead");
  EXPECT_TRUE(change.Evaluate());
  boars[0]->OnDeadStateEnd();
  Tick();
  // The other point's monsters don't count.
  for (const auto& one : SpawnTwo("Second")) Enter(*one, "Dead");
  EXPECT_FALSE(change.Evaluate());
}

TEST_F(Boars, AllAliveHaveArrivedOnlyIfSomebodyLivesAndNobodyWalks) {
  auto& goal = AddPlace<RbcMonsterReach>("Goal", V(20, 0, 0));
  goal.handlers = {&AddPoint("Point")};
  goal.activeRadius = 2;
  goal.checkType = RbcMonsterReach::CheckType::AllAlive;
  Open();
  const struct {
    const char* name;
    std::vector<size_t> arriving, dying;
    bool holds;
  } cases[] = {{"both walk", {}, {}, false},
               {"both died on their way", {}, {0, 1}, false},
               {"one arrived, one walks", {0}, {}, false},
               {"one arrived and died, one walks", {0}, {0}, false},
               {"one arrived, one died on its way", {0}, {1}, true},
               {"both arrived", {0, 1}, {}, true}};
  for (const auto& test : cases) {
    const RefList<FightableCharacter> boars = SpawnTwo("Point");
    ASSERT_EQ(boars.size(), 2u);
    for (const size_t i : test.arriving) boars[i]->transform3D()->position(V(20, 0, 0));
    const bool held = goal.Evaluate();
    for (const size_t i : test.dying) Kill(*boars[i]);
    EXPECT_EQ(held || goal.Evaluate(), test.holds) << test.name;
    goal.Clear();
    for (const auto& boar : boars) {
      if (!boar->isDead) Kill(*boar);
      boar->OnDeadStateEnd();
    }
    Tick();
  }
}

// The point creates its spawners during the match, and they go with their last monster.
TEST_F(Boars, SceneEventsFindTheMonstersOfACommandPoint) {
  engine::SceneObject& point = AddPoint("Point").GetSceneObject();
  auto& one = AddPlace<MonsterDeadCondition>("One", V(0, 0, 0));
  auto& all = AddPlace<MonsterAllDeadCondition>("All", V(0, 0, 0));
  auto& hurt = AddPlace<MonsterHPCondition>("Hurt", V(0, 0, 0));
  auto& kill = AddPlace<KillMonsterAction>("Kill", V(0, 0, 0));
  one.monsterSpawner = hurt.monsterSpawner = &point;
  all.monsterSpawners = kill.monsterSpawners = {&point};
  hurt.hpLessThan = 1;
  Open();
  std::vector<BaseCondition::Use> uses;
  const auto held = [&] {
    return std::array{one.HandleEvaluate(uses), all.HandleEvaluate(uses), hurt.HandleEvaluate(uses)};
  };
  EXPECT_THAT(held(), ElementsAre(false, false, false));
  const RefList<FightableCharacter> boars = SpawnTwo("Point");
  ASSERT_EQ(boars.size(), 2u);
  EXPECT_THAT(held(), ElementsAre(false, false, false));
  for (const auto& boar : boars) boar->ChangeHP(-1, nullptr, ChangeStatus::None);
  EXPECT_THAT(held(), ElementsAre(false, false, true));
  Kill(*boars[0]);
  EXPECT_THAT(held(), ElementsAre(true, false, true));
  one.HandleFired();
  kill.Execute();
  EXPECT_TRUE(boars[1]->isDead);
  for (const auto& boar : boars) boar->OnDeadStateEnd();
  Tick(2);
  EXPECT_THAT(held(), ElementsAre(false, true, true));
}

TEST_F(Stages, AGuildQuestCountsAlthoughItsPlayerComesLate) {
  auto& quest = AddPlace<GuildQuestCondition>("Quest", V(0, 0, 0));
  quest.guildQuestID = 3;
  Open();
  std::vector<BaseCondition::Use> uses;
  EXPECT_FALSE(quest.HandleEvaluate(uses));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.playerData.luaData = Table("{guildQuests = {{questID = 3, questState = 1}}}");
  battleValues.selfPlayerID = ann.playerID();
  room->AddCharacter(ann);
  EXPECT_TRUE(quest.HandleEvaluate(uses));
}

// Else each client's copy of the answer would bring the others once more.
TEST_F(Stages, AMonsterWhoseScriptsFailStopsNobodyElse) {
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(VTPackSystem::ResourceType::Character, "Knight", R"({"name": "Knight", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
    {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"}, {"type": "AIBehaviors"},
    {"type": "Player"}]})");
  MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Knight'}}"));
  MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100}}"));
  int32_t asked = 0;
  MonsterDataManager::setupMonsterPlayer = [&](engine::SceneObject* object, const engine::ScriptTable& data) {
    if (++asked == 1) throw std::runtime_error("script");
    object->GetComponent<Player>()->Initialize(data, {});
  };
  auto& point = AddPlace<RoomCommandHandler>("Point", V(0, 0, 0));
  point.Reactivate();
  Open();
  Tick();
  const std::string knight = "{monsterID = 7, level = 1},";
  Answer("Point", "commandType = 1, monsterData = {monsterInfos = {" + knight + knight + "}}");
  Tick();
  EXPECT_EQ(room->GetFightableCharacters().size(), 1u);
  EXPECT_FALSE(point.isFinished());
  room->GetFightableCharacters().front()->Kill(true);
  Tick(2);
  EXPECT_TRUE(point.isFinished());
  MonsterDataManager::Clear();
}

TEST_F(Stages, AGateOpensFromTheFirstTickOn) {
  auto& node = AddPlace<RoomGateBehavoir>("Gate", V(0, 0, 0));
  engine::SceneObject& object = node.GetSceneObject();
  object.AddComponent<RbcBossValue>();
  node.revertOnFinish = true;
  auto& machine = object.AddComponent<AIBehaviors>();
  object.AddComponent<ArenaClips>();
  machine.animationCallbackComponent = &object.AddComponent<ArenaReceiver>();
  for (const char* const name : {"Closed", "Opening", "Opened", "Closing"}) {
    auto& state = object.AddComponent<ArenaIdle>();
    state.name = name;
    machine.states.emplace_back(&state);
  }
  machine.initialState = machine.states.front();
  auto& gate = object.AddComponent<Gate>();
  Open();
  EXPECT_TRUE(gate.IsInOpenStates());
  node.SetActivated(false);
  EXPECT_TRUE(gate.IsInCloseStates());
  // Scripts may ask for it too, but not for anything else.
  AddPlayer("Ann", V(0, 0, 0), 1);
  room->AddCharacter(*players.front());
  room->OnReceiveCustomRoomMessage(Table("{sender = 1, type = 'GateCommand', message = 'Gate|Opened'}"));
  EXPECT_EQ(machine.GetCurrentState()->name, "Opened");
  room->OnReceiveCustomRoomMessage(Table("{sender = 5, type = 'GateCommand', message = 'Gate|Closed'}"));
  EXPECT_EQ(machine.GetCurrentState()->name, "Opened");
}

TEST_F(Stages, OnlyTheOwnPlayerCountsForTheEffectOfPushingAGate) {
  struct Effects final : EffectPlayer {
    Effects() { current = this; }
    ~Effects() override { current = nullptr; }
    void Play(const BaseFX&, engine::SceneObject& owner, ReadyCallback ready) override {
      pushers.push_back(owner.GetName());
      ready({});
    }
    void Stop(const PlayedFX&) override {}
    std::vector<std::string> pushers;
  } effects;
  engine::RegisterSceneTypes();
  auto& gate = AddPlace<Gate>("Gate", V(0, 0, 0));
  std::vector<engine::EngineCollider*> colliders;
  for (const char* const name : {"Ann", "Ben"})
    colliders.push_back(&AddPlayer(name, V(1, 0, 0), 1).GetSceneObject().AddComponent<engine::BoxCollider>());
  battleValues.selfPlayerID = players.front()->playerID();
  settings->playerOptions.hitGateEffectPlayInterval = 3.5f * world.GetTime().fixedDelta;
  for (engine::EngineCollider* const collider : colliders) gate.OnTriggerEnter(*collider);
  for (int32_t i = 0; i < 4; ++i) {
    players.front()->GetTransform().Translate({1, 0, 0});
    for (engine::EngineCollider* const collider : colliders) gate.OnTriggerStay(*collider);
    EXPECT_EQ(effects.pushers.size(), i < 3 ? 1u : 2u);
  }
  EXPECT_THAT(effects.pushers, testing::Each("Ann"));
}

TEST_F(Stages, APlatformTakesEverybodyToAPlaceOfHisOwn) {
  auto& node = AddPlace<RoomTransferBehaviour>("Platform", V(0, 0, 0));
  node.GetSceneObject().AddComponent<TransferPlatform>();
  node.maxExecutionTimes = 2;
  auto& start = node.GetSceneObject().AddComponent<RbcRadius>();
  start.activeRadius = 1;
  for (const float x : {20.0f, 30.0f}) {
    engine::SceneObject& place = world.CreateBlank("Place", &node.GetTransform());
    place.GetTransform().SetPosition({x, 0, 0});
  }
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& ben = AddPlayer("Ben", V(5, 0, 0), 1);
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  Open();
  Tick();
  EXPECT_TRUE(room->IsLockingCharactersAI());
  EXPECT_EQ(At(ann).x, F(0));
  // It ends before the screen is dark; nobody may stay locked.
  node.SetActivated(false);
  dark();
  EXPECT_EQ(At(ann).x, F(20));
  EXPECT_EQ(At(ben).x, F(30));
  EXPECT_FALSE(room->IsLockingCharactersAI());
}

// Slower devices have not shown yet that the place was moved.
TEST_F(Stages, PlayersArriveWhereTheSimulationHasThePlace) {
  auto& platform = AddPlace<TransferPlatform>("Platform", V(20, 0, 0));
  world.CreateBlank("Place", &platform.GetTransform()).GetTransform().SetLocalPosition({0, 0, 2});
  auto& node = AddPlace<RoomRobotBehavior>("Node", V(30, 0, 0));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& robot = AddPlayer("Robot", V(0, 0, 0), 1);
  script_slots::LuaFunctionHelper::CreateLocalRobot =
      [&](int32_t, const engine::Delegate<void(engine::SceneObject*)>& made) {
        made(&robot.GetSceneObject());
      };
  Open();
  for (engine::Component* const place :
       {static_cast<engine::Component*>(&platform), static_cast<engine::Component*>(&node)})
    place->GetTransform().SetPosition({5, 0, 0});
  platform.OnActive(true, {});
  EXPECT_EQ(At(ann), V(20, 0, 2));
  node.SetActivated(true);
  EXPECT_EQ(At(robot), V(30, 0, 0));
}

TEST_F(Stages, ARobotStaysWhenAnEarlierOneOfItsNodeDiesAgain) {
  auto& node = AddPlace<RoomRobotBehavior>("Node", V(0, 0, 0));
  Player& first = AddPlayer("First", V(0, 0, 0), 1);
  const engine::Ref<Player> second = &AddPlayer("Second", V(0, 0, 0), 1);
  Player* next = &first;
  script_slots::LuaFunctionHelper::CreateLocalRobot =
      [&](int32_t, const engine::Delegate<void(engine::SceneObject*)>& made) {
        made(&next->GetSceneObject());
      };
  const auto die = [](Player& robot) {
    robot.isDead = true;
    robot.onDeadStateEnd();
    robot.isDead = false;
  };
  Open();
  node.SetActivated(true);
  die(first);
  EXPECT_FALSE(node.IsRunning());
  next = second.Get();
  node.Begin();
  node.SetActivated(true);
  die(first);
  EXPECT_TRUE(node.IsRunning());
  EXPECT_TRUE(second);
  die(*second);
  EXPECT_FALSE(node.IsRunning());
}

// Scripts may never say that a screen is dark which others make bright again.
TEST_F(Stages, APlatformLetsEachScreenDarkenFirst) {
  auto& platform = AddPlace<TransferPlatform>("Platform", V(20, 0, 0));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& ben = AddPlayer("Ben", V(5, 0, 0), 1);
  battleValues.selfPlayerID = ann.playerID();
  LockstepManager& loop = AddLoop();
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  script_slots::LuaFunctionHelper::FadeOutBlackScreen = [&](engine::Delegate<void()>) { dark = nullptr; };
  Open();
  platform.OnActive(false, {});
  loop.changes.Apply(engine::Json::Object({{std::string("transfer:1,2,"), "{}"}}).Members(), ben.playerID());
  EXPECT_EQ(At(ben).x, F(20));
  ASSERT_TRUE(dark);
  const auto isDark = dark;
  isDark();
  EXPECT_TRUE(dark);
  loop.changes.Apply(loop.changes.TakeDue(1).Members(), ann.playerID());
  EXPECT_EQ(At(ann).x, F(20));
  EXPECT_FALSE(dark);
}

// Peers could otherwise hold everybody at the platform.
TEST_F(Stages, ATransferOfAllPlayersHappensOnce) {
  auto& platform = AddPlace<TransferPlatform>("Platform", V(20, 0, 0));
  const Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  AddLoop();
  Open();
  platform.OnActive(true, {});
  const auto ends = [] { return TransferPlatform::OnChange(ChangeID("1,0,"), {}, 2); };
  EXPECT_TRUE(ends());
  EXPECT_EQ(At(ann).x, F(20));
  EXPECT_FALSE(ends());
  platform.OnActive(true, {});
  EXPECT_FALSE(ends());
}

TEST_F(Stages, ATransferThatBeginsWithTheEndOfAnotherPausesTheMatchToo) {
  auto& platform = AddPlace<TransferPlatform>("Platform", V(20, 0, 0));
  AddPlayer("Ann", V(0, 0, 0), 1);
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  Open();
  platform.OnActive(true, [&] { platform.OnActive(true, {}); });
  for (const bool goesOn : {true, false}) {
    const auto isDark = dark;
    isDark();
    EXPECT_EQ(room->IsLockingCharactersAI(), goesOn);
    EXPECT_EQ(room->status.freePicking, goesOn);
  }
}

// Scripts may clear platforms away at any moment.
TEST_F(Stages, ATransferOutlivesOtherPlatformsAndEndsWithItsOwn) {
  auto& other = AddPlace<TransferPlatform>("Other", V(0, 0, 0));
  auto& node = AddPlace<RoomTransferBehaviour>("Node", V(0, 0, 0));
  node.maxExecutionTimes = 2;
  engine::SceneObject& platform = world.CreateBlank("Platform", &node.GetTransform());
  platform.GetTransform().SetPosition({20, 0, 0});
  platform.AddComponent<TransferPlatform>();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  Open();
  node.SetActivated(true);
  world.DestroyNow(other.GetSceneObject());
  dark();
  EXPECT_EQ(At(ann).x, F(20));
  EXPECT_FALSE(node.IsActivated());
  Tick();
  node.SetActivated(true);
  EXPECT_TRUE(room->IsLockingCharactersAI());
  world.Destroy(platform);
  Tick();
  EXPECT_FALSE(room->IsLockingCharactersAI());
  EXPECT_FALSE(node.IsActivated());
}

// At the end of the frame, each device would be in another tick.
TEST_F(Stages, CameraNodesThatAreClearedAwayFreeEverybodyAtOnce) {
  engine::Registry::Add<EndlessEntrance>();
  auto& glance = AddPlace<RoomMoveCameraBehavior>("Glance", V(0, 0, 0));
  glance.target = &glance.GetTransform();
  auto& entrance = AddPlace<RoomPlayMonsterEnterCameraBehavoir>("Entrance", V(0, 0, 0));
  entrance.cameraAnimName = "Boss";
  entrance.GetSceneObject().AddComponent<EndlessEntrance>();
  AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  for (RoomBehavior* const node :
       {static_cast<RoomBehavior*>(&glance), static_cast<RoomBehavior*>(&entrance)}) {
    node->SetActivated(true);
    EXPECT_TRUE(room->IsLockingCharactersAI());
    world.DestroyNow(node->GetSceneObject());
    EXPECT_FALSE(room->IsLockingCharactersAI());
  }
}

// Also on a client that is still showing it.
TEST_F(Stages, AnEntranceEndsWithItsNode) {
  engine::Registry::Add<EndlessEntrance>();
  auto& node = AddPlace<RoomPlayMonsterEnterCameraBehavoir>("Entrance", V(0, 0, 0));
  node.cameraAnimName = "Boss";
  auto& camera = node.GetSceneObject().AddComponent<EndlessEntrance>();
  Open();
  node.SetActivated(true);
  node.SetActivated(false);
  EXPECT_EQ(camera.shown, 1);
  EXPECT_EQ(camera.ended, 1);
}

// However it ends meanwhile, nobody may be left in the dark.
TEST_F(Stages, AMatchThatEndsDuringATransferLeavesNoDarkScreen) {
  AddLoop(false);
  engine::Delegate<void()> dark;
  bool isDark = false;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  script_slots::LuaFunctionHelper::FadeOutBlackScreen = [&](engine::Delegate<void()>) { isDark = false; };
  for (const bool isLeft : {true, false}) {
    AddPlayer("Ann", V(0, 0, 0), 1);
    auto& platform = AddPlace<TransferPlatform>("Platform", V(0, 0, 0));
    Open();
    platform.OnActive(true, {});
    isDark = true;
    if (isLeft) {
      world.DestroyNow(*root);
      EXPECT_FALSE(isDark);
      fighters.clear();
      BuildStage();
      continue;
    }
    room->Finish();
    isDark = true;
    dark();
    EXPECT_FALSE(isDark);
    // Nor does one that begins after the last tick.
    dark = nullptr;
    platform.OnActive(true, {});
    EXPECT_FALSE(dark);
  }
}

TEST_F(Stages, ARoomLeavesNothingBehind) {
  const auto countAll = [&] { return world.FindComponents<engine::Transform>(true).size(); };
  const size_t before = countAll();
  for (int32_t round = 0; round < 5; ++round) {
    engine::SceneObject& next = world.CreateBlank("Room");
    world.CreateBlank("Stage", &world.CreateBlank("BattleConfigs", &next.GetTransform()).GetTransform());
    next.AddComponent<Room>();
    // Of its own, as the room takes all that stands in it.
    engine::Scene& scene = world.CreateScene("Arena");
    world.Place(std::vector{&next.GetTransform()}, scene);
    ASSERT_TRUE(Room::current);
    Room::current->InitRoom(Table("{battleConfig = 'Stage'}"));
    Room::current->FirstLoadBegin({});
    Room::current->Begin();
    Room::current->OnFixedUpdate();
    EXPECT_GT(countAll(), before);
    world.UnloadScene(scene);
    EXPECT_EQ(countAll(), before) << round;
    EXPECT_FALSE(Room::current);
    EXPECT_FALSE(engine::ObjectPool::Find(PoolKey::MONSTER));
    EXPECT_FALSE(RoomCommandImplementerManager::Instance);
  }
}

}  // namespace battle
