// Stage nodes and scene events that follow the waves of command points, begin again, or activate each other.
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/MonsterConditions.h"
#include "battle/stage/conditions/RadiusConditions.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "engine/scene/animation/CutscenePlayer.h"
#include "tests/battle/stage/StageArena.h"

namespace battle {
namespace {

// Tests read their result from `acted`, which the script slot below fills as nodes act. Tests with
// several cases take it with std::exchange, so a case begins with an empty record.
class Waves : public Boars {
 protected:
  Waves() {
    engine::Registry::Add<engine::CutscenePlayer>();
    // The slot is static and keeps `this`, so it has to be set again for a new fixture before its
    // nodes act.
    script_slots::LuaFunctionHelper::OpenTaskAimUI = [this](std::string name, float) { acted += name; };
  }
  // A node that appends its name to `acted` each time it acts, and then ends.
  RoomShowTaskAimBehavoir& AddNode(const std::string& name, int32_t maxExecutionTimes) {
    auto& node = AddPlace<RoomShowTaskAimBehavoir>(name, V(0, 0, 0));
    // The slot receives locID as its name argument; this is how the node's letter gets into
    // `acted`.
    node.locID = name;
    node.maxExecutionTimes = maxExecutionTimes;
    return node;
  }
  // Skips empty references and the dead, so a wave may be passed in which some have died already.
  static void KillAll(const RefList<FightableCharacter>& boars) {
    for (const auto& boar : boars) {
      if (boar && !boar->isDead) Kill(*boar);
    }
  }
  // Answers the point's request without a wave. Conditions that wait for the point then count it
  // as over, though nobody died there.
  void BringNobody(const std::string& point) { Answer(point, "commandType = 0"); }
  std::string acted;
};

// Three nodes watch one boss point, one node for each case. They write the same letter, so the
// loop keeps just the node of the current case active.
TEST_F(Waves, ThePhaseOfABossBeginsEvenIfOneBlowKillsHim) {
  const struct {
    const char* name;
    bool isWounded;    // before his death
    bool asksForMore;  // the node has another condition, which holds only later
    const char* acted;
  } cases[] = {{"one blow", false, false, "P"}, {"wounded", true, false, "PP"}, {"later", false, true, "P"}};
  auto& boss = AddPoint("Boss");
  std::vector<RoomShowTaskAimBehavoir*> nodes;
  for (const auto& test : cases) {
    auto& node = AddNode("P", 99);
    auto& phase = node.GetSceneObject().AddComponent<RbcMonsterHP>();
    // The condition follows a spawner and not one character, so the same node can be used with
    // whatever wave comes there.
    phase.spawnerHandler = &boss;
    phase.hpLessThan = 1;
    node.conditionCheckType = RoomBehavior::ConditionCheckType::All;
    // With All, both conditions have to hold, but here they come true at different times: the
    // death first and the boss value three ticks later. The node must still act, and just once.
    node.checkOnce = test.asksForMore;
    if (test.asksForMore) node.GetSceneObject().AddComponent<RbcBossValue>().bossValue = 5;
    nodes.push_back(&node);
  }
  Open();
  for (size_t i = 0; i < std::size(cases); ++i) {
    for (size_t other = 0; other < nodes.size(); ++other)
      nodes[other]->GetSceneObject().SetActive(other == i);
    const RefList<FightableCharacter> boars = SpawnTwo("Boss");
    Tick(3);
    // Unhurt boars don't satisfy the condition, so an early "P" would show up here and not be
    // mistaken for the one that the death brings.
    EXPECT_EQ(acted, "") << cases[i].name;
    if (cases[i].isWounded) {
      // A loss of one point is enough to get below the limit. Wound and death together then give
      // "PP", while a single deadly blow gives one "P".
      for (const auto& boar : boars) boar->ChangeHP(-1, nullptr, ChangeStatus::None);
      Tick(2);
    }
    KillAll(boars);
    Tick(3);
    if (cases[i].asksForMore) room->SetTotalBossValue(5);
    Tick(3);
    EXPECT_EQ(std::exchange(acted, ""), cases[i].acted) << cases[i].name;
    // Ends the dead state of this wave before the next case spawns at the same point.
    for (const auto& boar : boars) boar->OnDeadStateEnd();
  }
}

// Two kinds of condition get the same list and must agree. An entry of the list is used up by one
// wave of its own point, so a second wave at Left doesn't stand in for Right, while {left, left}
// needs two waves at Left.
TEST_F(Waves, EachListedPlaceIsAwaitedOnce) {
  RoomCommandHandler *const left = &AddPoint("Left"), *const right = &AddPoint("Right");
  AddPlayer("Ann", V(0, 0, 0), 1);
  auto& deaths = AddPlace<RbcMonsterDeath>("Deaths", V(0, 0, 0));
  auto& near = AddPlace<RbcRadiusCount>("Near", V(0, 0, 0));
  deaths.checkMode = RbcMonsterDeath::CheckMode::AllDead;
  near.compareType = CompareType::GreaterOrEqual;
  Open();
  Tick();
  using Points = std::vector<engine::Ref<RoomCommandHandler>>;
  const struct {
    const char* name;
    Points listed;
    std::vector<const char*> waves;
    bool isOver;
  } cases[] = {{"no place", {}, {}, true},
               {"one of two places", {left, right}, {"Left"}, false},
               {"two waves of one place", {left, right}, {"Left", "Left"}, false},
               {"two places", {left, right}, {"Left", "Right"}, true},
               {"a place where nobody comes", {left, right}, {"Left", ""}, true},
               {"one wave of a place that is listed twice", {left, left}, {"Left"}, false},
               {"both waves of a place that is listed twice", {left, left}, {"Left", "Left"}, true}};
  for (const auto& test : cases) {
    // Both conditions serve all the cases in turn. The new list is set first, and Clear then drops
    // what was noted under the old one.
    deaths.handlers = near.handlers = test.listed;
    // Waves before the last run don't count.
    deaths.Clear();
    near.Clear();
    for (const std::string point : test.waves) {
      // `continue` skips the tick as well, so the conditions have to know of the missing wave as
      // soon as the answer is in.
      if (point.empty()) {
        BringNobody("Right");
        continue;
      }
      const RefList<FightableCharacter> boars = SpawnTwo(point);
      // The wave that has just come is alive, so AllDead can't hold yet, whichever point of the
      // list it came to.
      EXPECT_FALSE(deaths.Evaluate()) << test.name;
      KillAll(boars);
      Tick();
    }
    EXPECT_EQ(deaths.Evaluate(), test.isOver) << test.name;
    EXPECT_EQ(near.Evaluate(), test.isOver) << test.name;
  }
}

TEST_F(Waves, MonstersOfAPlaceThatIsListedTwiceCountOnce) {
  RoomCommandHandler& point = AddPoint("Point");
  auto& number = AddPlace<RbcMonsterCount>("Number", V(0, 0, 0));
  // Two boars stand at the point. Counting them once for each entry would give 4 instead of the 2
  // asked for.
  number.handlers = {&point, &point};
  number.monsterCount = 2;
  Open();
  Tick();
  SpawnTwo("Point");
  EXPECT_TRUE(number.Evaluate());
}

// Stages switch on some of their parts in the middle of the match.
TEST_F(Waves, WhatAppearsLateKnowsTheMonstersThatAreThere) {
  // The three points will have different pasts when the late object appears: a wave that was
  // killed, an answer without monsters, and a wave that still lives.
  engine::SceneObject *const over = &AddPoint("Over").GetSceneObject(),
                             *const nobody = &AddPoint("Nobody").GetSceneObject(),
                             *const living = &AddPoint("Living").GetSceneObject();
  auto& all = AddPlace<MonsterAllDeadCondition>("Late", V(0, 0, 0));
  engine::SceneObject& late = all.GetSceneObject();
  auto& kill = late.AddComponent<KillMonsterAction>();
  auto& node = late.AddComponent<RbcMonsterDeath>();
  all.monsterSpawners = kill.monsterSpawners = {over, nobody, living};
  node.checkMode = RbcMonsterDeath::CheckMode::AllDead;
  // This condition lists the handlers themselves and not their scene objects, so it gets the same
  // three points through their components.
  for (const auto& object : all.monsterSpawners)
    node.handlers.emplace_back(object->GetComponent<RoomCommandHandler>());
  // Switched off before the room opens, so that its parts can't hear of the waves as they come and
  // go.
  late.SetActive(false);
  Open();
  Tick();
  KillAll(SpawnTwo("Over"));
  BringNobody("Nobody");
  Tick();
  const RefList<FightableCharacter> boars = SpawnTwo("Living");
  // From here the parts must work out the past from the state of the room. The living wave alone
  // should hold them back.
  late.SetActive(true);
  std::vector<BaseCondition::Use> uses;
  EXPECT_FALSE(all.HandleEvaluate(uses) || node.Evaluate());
  // The action was inactive when its targets spawned and must find them all the same. Their death
  // then completes both conditions.
  kill.Execute();
  EXPECT_TRUE(boars.back()->isDead);
  Tick();
  EXPECT_TRUE(all.HandleEvaluate(uses) && node.Evaluate());
}

TEST_F(Waves, ANodeWaitsWhileItIsDisabled) {
  auto& node = AddNode("N", 3);
  // Left at its defaults, this condition holds at once: the node has acted by the time Open
  // returns.
  node.GetSceneObject().AddComponent<RbcBossValue>();
  node.executionCooldown = F(0.1);
  Open();
  // Round one starts from "N", which nine ticks of being disabled don't change; one tick after the
  // node is back it is "NN". Round two goes from "NN" to "NNN" in the same way, which uses up the
  // three executions.
  for (const char* const expected : {"N", "NN"}) {
    EXPECT_EQ(acted, expected);
    node.GetSceneObject().SetActive(false);
    Tick(9);
    EXPECT_EQ(acted, expected);
    node.GetSceneObject().SetActive(true);
    Tick();
  }
  EXPECT_EQ(acted, "NNN");
}

// The room hides the object of a cutscene until it plays. A node there may be the one that starts it.
TEST_F(Waves, ANodeBesideACutsceneDoesNotWaitForIt) {
  auto& node = AddNode("N", 1);
  node.GetSceneObject().AddComponent<RbcBossValue>();
  node.GetSceneObject().AddComponent<engine::CutscenePlayer>();
  Open();
  // The node is inactive and has acted even so. That is the exception to the test above, where a
  // node that is switched off waits.
  EXPECT_FALSE(node.IsActiveAndEnabled());
  EXPECT_EQ(acted, "N");
}

TEST_F(Waves, NodesInARingKeepActivatingEachOther) {
  const struct {
    const char* name;
    double cooldown;
    bool isTakenBack;  // another node deactivates the first one after each round
    // Three executions of each node make "ABABAB". With a cooldown, B's activation reaches A too
    // early and the ring stops after "AB".
    const char* acted;
  } cases[] = {{"ring", 0, false, "ABABAB"}, {"cooldown", 0.2, false, "AB"}, {"taken back", 0, true, "AB"}};
  using Type = RoomBehavior::Action::Type;
  std::vector<RoomBehavior*> first;
  for (const auto& test : cases) {
    auto& a = AddNode("A", 3);
    auto& b = AddNode("B", 3);
    a.executionCooldown = F(test.cooldown);
    a.actionsOnFinished = {{Type::Activate, {&b}}};
    b.actionsOnFinished = {{Type::Activate, {&a}}};
    // Comes after the Activate in the list, so the deactivation has the last word and A doesn't
    // act again.
    if (test.isTakenBack) b.actionsOnFinished.push_back({Type::Deactivate, {&a}});
    first.push_back(&a);
  }
  Open();
  for (size_t i = 0; i < std::size(cases); ++i) {
    // Nodes without conditions wait for this call. The other pairs must stay idle, or their
    // letters would mix into this case.
    first[i]->SetActivated(true);
    Tick(20);
    EXPECT_EQ(std::exchange(acted, ""), cases[i].acted) << cases[i].name;
  }
}

TEST_F(Waves, AGuardWhoDiesByTheFirstBlowWasAttacked) {
  auto& alarm = AddPlace<RbcMonsterBattleState>("Alarm", V(0, 0, 0));
  alarm.handlers = {&AddPoint("Guards")};
  alarm.listenMode = RbcMonsterBattleState::ListenMode::ListenAttacked;
  Open();
  Tick();
  const RefList<FightableCharacter> guards = SpawnTwo("Guards");
  Kill(*guards[0]);
  EXPECT_FALSE(alarm.Evaluate());
  // The notice of the attack comes after the guard is dead. The kill alone didn't raise the alarm,
  // and a dead guard's notice must still do so.
  guards[0]->onAttacked({});
  EXPECT_TRUE(alarm.Evaluate());
}

TEST_F(Waves, APointThatIsStartedAgainBringsOneWave) {
  // Indexed by the loop's bool: false picks "Stopped" and true picks "Again".
  RoomCommandHandler* const points[] = {&AddPoint("Stopped"), &AddPoint("Again")};
  Open();
  for (const bool isStartedAgain : {false, true}) {
    RoomCommandHandler& point = *points[isStartedAgain];
    point.Stop();
    if (isStartedAgain) {
      point.Reactivate();
      // Called by hand, so that the second request goes out before the requests are counted.
      point.OnFixedUpdate();
    }
    const size_t before = room->GetFightableCharacters().size();
    const auto asked = std::ranges::count(requests, point.handlerID);
    EXPECT_EQ(asked, isStartedAgain ? 2 : 1);
    // Answers each request that was sent. "Stopped" still gets the wave it had asked for, while
    // "Again" is offered two waves of two boars and must take just one, so both cases add 2.
    for (auto i = asked; i > 0; --i) SpawnTwo(point.handlerID);
    EXPECT_EQ(room->GetFightableCharacters().size(), before + 2) << point.handlerID;
    EXPECT_EQ(point.isFinished(), !isStartedAgain);
  }
}

TEST_F(Waves, ANodeEndsWhenScriptsTakeItsRobotAway) {
  auto& node = AddPlace<RoomRobotBehavior>("Robot", V(0, 0, 0));
  // Stands in for the script: it makes a player, puts him in the room and hands his object to the
  // node through the callback.
  script_slots::LuaFunctionHelper::CreateLocalRobot =
      [this](int32_t, const engine::Delegate<void(engine::SceneObject*)>& created) {
        Player& robot = AddPlayer("Robot", V(0, 0, 0), 1);
        room->AddCharacter(robot);
        created(&robot.GetSceneObject());
      };
  Open();
  node.SetActivated(true);
  Tick(2);
  EXPECT_TRUE(node.IsRunning());
  room->RemoveCharacter(*players.front());
  Tick();
  EXPECT_FALSE(node.IsRunning());
  // The robot's object still exists, so the node ended because he left the room, not because his
  // reference became empty.
  EXPECT_TRUE(players.front());
}

}  // namespace
}  // namespace battle
