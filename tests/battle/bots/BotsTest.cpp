/*
 * Plays computer-controlled players in a room arena and checks how they choose states, targets and
 * attacks. The fixture loads a path mesh and small skill and food tables, and builds bots from a
 * player, a skill cache, idle states and a `RobotAI`. Tests add further states, join them by
 * triggers, open the room, enter a state and tick. Triggers find food, weapons or opponents and
 * store them with the bot, the states they lead to act on these, and claims on pickups have to be
 * released when a bot gives up, changes its mind or loses its brain.
 */
#include "battle/bots/AIStates.h"
#include "battle/bots/RobotAIUtils.h"
#include "battle/bots/RobotStates.h"
#include "battle/bots/RobotTriggers.h"
#include "battle/bots/Types.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Scroll.h"
#include "battle/pickups/DropWeapon.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "engine/ObjectPool.h"
#include "engine/base/Files.h"
#include "engine/scene/SceneTypes.h"
#include "navigation/NavMeshManager.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class Bots : public RoomArena {
 protected:
  // The tables hold lengths and times in ten-thousandths: attack 1 reaches 2 units and skill 2
  // reaches 5. Food 1 can be picked up from 0.001 units only, so that a bot beside it doesn't get
  // it. Food 2 is a rune with a radius of 2 units and a time of 9 seconds.
  Bots() {
    RegisterBotTypes();
    engine::RegisterSceneTypes();
    navigation::NavMeshManager::DoInit(engine::ReadFile("sample/navigation/MeadowPaths.txt"));
    // The fighters added below are of factions 1 and 2, so a placer limited to faction 9 is for
    // none of them, and they keep the positions given to them.
    AddPlace<RoomPlayerPlacer>("Elsewhere", V(0, 0, 0)).limitedFaction = 9;
    SkillDataManager::InitBasicData(
        Table("{{skillID = 1, stateName = 'Punch'}, {skillID = 2, stateName = 'Kick'}}"));
    SkillDataManager::InitInitiativeData(
        Table("{{skillID = 1, level = 1, attackDistance = 20000}, {skillID = 2, level = 1, attackDistance = "
              "50000}}"));
    FoodDataManager::InitFoodDataMap(
        Table("{{foodID = 1, foodType = 1, foodPickRadius = 10},"
              " {foodID = 2, foodType = 4, foodPickRadius = 20000, runeCDTime = 90000}}"));
  }
  // The tables and the mesh are static and would otherwise be carried over into the next test.
  ~Bots() override {
    ClearItemTables();
    navigation::NavMeshManager::DoInit("{}");
  }

  // Makes a player that the AI plays. Attack 1 and skill 2 go into its skill cache, which leads to
  // the states "Punch" and "Kick" by the tables above; tests that attack have to add these states
  // themselves. The AI is switched on last, when the idle states and the brain exist.
  Player& AddBot(const std::string& name, const LVector3& position, int32_t faction) {
    Player& bot = AddPlayer<VTMoveAgentAI>(name, position, faction);
    bot.playerData.aiEnabled = bot.playerData.isRobot = true;
    SkillDataManager::InitPlayerSkillCache(bot.playerID(),
                                           Table("{skillIDs = {{skillID = 2, level = 1}}, attackIDs = "
                                                 "{{skillID = 1, level = 1, isAttack = true}}}"));
    for (const char* const state : {"Idle", "RobotIdle", "RobotBorn", "RobotIdleA", "Walk"}) {
      AddState<ArenaIdle>(bot, state, 20, "Loop");
    }
    bot.GetSceneObject().AddComponent<RobotAI>().InitRobotSkillData();
    bot.EnableAI(true);
    return bot;
  }
  // The cast is unchecked, so this is for players that have a `RobotAI`, such as those from
  // `AddBot`.
  static RobotAI& BrainOf(const Player& bot) { return *static_cast<RobotAI*>(bot.robotAI()); }

  DropWeapon& PlaceWeapon(const LVector3& position, int32_t networkID) {
    DropWeapon& weapon = PlacePickup<DropWeapon>("Weapon", position);
    // The first number is the weapon's ID, which a test has to define in the weapon table, and the
    // second tells the dropped objects apart.
    weapon.Init(nullptr, {1, networkID});
    return weapon;
  }
  // On the state that the bot is in, from its next entry on.
  template <class Trigger>
  Trigger& AddTrigger(Player& bot, const std::string& state, const std::string& next) {
    // `state` has to exist already, since its lookup is dereferenced. The trigger goes to the end
    // of that state's list, so the order of the calls in a test is the order of the triggers.
    auto& trigger = bot.GetSceneObject().AddComponent<Trigger>();
    trigger.transitionState = bot.GetStateByName(next);
    bot.GetStateByName(state)->triggers.emplace_back(&trigger);
    return trigger;
  }
};

}  // namespace

TEST_F(Bots, NeverRestInAnOrdinaryIdleState) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Open();
  // Only the plain "Idle" is replaced. "RobotIdleA" and "Walk" have to pass unchanged, so it isn't
  // enough to send each state to "RobotIdle".
  const std::pair<const char*, const char*> entered[] = {
      {"Idle", "RobotIdle"}, {"RobotIdle", "RobotIdle"}, {"RobotIdleA", "RobotIdleA"}, {"Walk", "Walk"}};
  for (const auto& [asked, got] : entered) {
    Enter(bot, asked);
    EXPECT_EQ(StateOf(bot), got);
  }
  // Who is locked stands still, and goes on by itself.
  bot.LockCharacter(true);
  Enter(bot, "Walk");
  EXPECT_EQ(StateOf(bot), "Idle");
  // Unlocking leads on at once, without a tick and without anybody entering a state.
  bot.LockCharacter(false);
  EXPECT_EQ(StateOf(bot), "RobotIdle");
  // A bot on a mount keeps its riding states.
  bot.IsCarried(true);
  Enter(bot, "Idle");
  EXPECT_EQ(StateOf(bot), "Idle");
  bot.IsCarried(false);
  // So do monsters that are players, but not a person's player.
  bot.playerData.isRobot = false;
  bot.playerData.isMonster = true;
  Enter(bot, "Idle");
  EXPECT_EQ(StateOf(bot), "RobotIdle");
  bot.playerData.isMonster = false;
  Enter(bot, "Idle");
  EXPECT_EQ(StateOf(bot), "RobotIdle") << "scripts may leave out isRobot";
  bot.playerData.aiEnabled = false;
  Enter(bot, "Idle");
  EXPECT_EQ(StateOf(bot), "Idle");

  bot.playerData.aiEnabled = bot.playerData.isRobot = true;
  // With its brain cleared the bot has nothing left to decide for it, so "Idle" is no longer
  // exchanged, although the flags still call it a robot.
  BrainOf(bot).Clear();
  Enter(bot, "Idle");
  EXPECT_EQ(StateOf(bot), "Idle");
}

TEST_F(Bots, GoOnWhenAStunOutlastsALock) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Open();
  bot.LockCharacter(true);
  Enter(bot, "Walk");
  // Lets every state lead to "Stunned" only, so the change to "RobotIdle" on unlocking is refused.
  // It has to be tried again in later ticks, and succeeds in the first one after the rules are
  // gone.
  bot.fsm()->transitionRules = {{{"*"}, {"Stunned"}}};
  bot.LockCharacter(false);
  Tick();
  EXPECT_EQ(StateOf(bot), "Idle");
  bot.fsm()->transitionRules.clear();
  Tick();
  EXPECT_EQ(StateOf(bot), "RobotIdle");
}

TEST_F(Bots, WithoutTheirTemplateSaySoOnce) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  // Takes the state from the machine, so that each attempt to go on after the lock fails. The
  // attempts are repeated tick after tick, but the message naming the state may appear just once
  // in ten ticks.
  std::erase(bot.fsm()->states, bot.GetStateByName("RobotIdle"));
  Open();
  bot.LockCharacter(true);
  Enter(bot, "Walk");
  engine::LogCapture log;
  bot.LockCharacter(false);
  Tick(10);
  const auto lines = log.Lines();
  EXPECT_EQ(std::ranges::count_if(
                lines, [](const auto& line) { return line.text.find("[RobotIdle]") != std::string::npos; }),
            1);
}

TEST_F(Bots, LeaveADeadPlayerDead) {
  Player& ann = AddBot("Ann", V(0, 0, 0), 1);
  // Makes this a person's player for whom the AI steps in for a while.
  ann.playerData.aiEnabled = ann.playerData.isRobot = false;
  AddState<DeadStateEx>(ann, "Dead", 20);
  Open();
  ann.EnableAI(true);
  ann.Kill(false);
  // Switching the AI off normally has a state to return to, but it must not lift a player who died
  // meanwhile out of "Dead".
  ann.EnableAI(false);
  EXPECT_EQ(StateOf(ann), "Dead");
}

TEST_F(Bots, LoadTheirBehaviour) {
  VTPackSystem::BattleBundles bundles(world);
  // The template refers to itself by "." as the holder of its states and contributes "RobotBorn".
  // The player made below has only "Idle", so reaching "RobotBorn" proves that the template was
  // loaded and its states were added.
  bundles.Add(
      VTPackSystem::ResourceType::RobotAI, "RobotAI",
      R"({"name": "RobotAI", "components": [{"type": "AIBehaviors", "fields": {"statesGameObject": "."}},
          {"type": "Test.ArenaIdle", "fields": {"name": "RobotBorn"}}]})");

  Player& original = MakeFighter<Player, VTMoveAgentAI>("Bot");
  engine::SceneObject& object = original.GetSceneObject();
  object.AddComponent<engine::LayeredAnimation>();
  object.AddComponent<AIBehaviorManager>();
  AddState<ArenaIdle>(original, "Idle", 20, "Loop");
  object.GetComponent<AIBehaviors>()->statesGameObject = &object;
  engine::ObjectPool& pool = engine::ObjectPool::Create("Bots");
  // The tested bot is spawned from the pool with the first one as its template, so that it can be
  // despawned again.
  Player& bot = *pool.Spawn(&object)->GetComponent<Player>();
  bot.Initialize(Table("{playerID = 9, aiEnabled = true, isRobot = true}"), {});
  bot.StartRobotAI();
  EXPECT_EQ(StateOf(bot), "RobotBorn");
  pool.Despawn(bot.GetSceneObject());
  // A start that comes after the despawn must not enter any state.
  bot.StartRobotAI();
  EXPECT_EQ(StateOf(bot), "");
}

TEST_F(Bots, TellGrassesOfOneNameApart) {
  auto& near = AddPlace<CloakGrass>("Reed", V(1, 0, 0));
  auto& far = AddPlace<CloakGrass>("Reed", V(9, 0, 0));
  auto& nearest = AddPlace<CloakGrass>("Fern", V(0, 0, 0));
  Player& ann = AddBot("Ann", V(0, 0, 0), 1);
  Open();
  // The closest grass is switched off and has to be passed over.
  nearest.GetSceneObject().SetActive(false);
  EXPECT_EQ(RobotAIUtils::FindGrass(&ann), near.GetComponent<VTTransform>());
  // Hiding in one "Reed" must rule out that one alone. If occupied grass were noted by name, the
  // farther "Reed" would be lost as well.
  near.AddPlayerToGrass(ann);
  EXPECT_EQ(RobotAIUtils::FindGrass(&ann), far.GetComponent<VTTransform>());
}

TEST_F(Bots, ShareOutTheFood) {
  Player& ann = AddBot("Ann", V(0, 0, 0), 1);
  Player& bob = AddBot("Bob", V(0, 0, 0), 1);
  Open();
  const auto find = [](const Player& bot, std::optional<LFloat> radius = {}) {
    return RobotAIUtils::FindFood(&bot, EFoodType::None, radius, CharacterFindMode::Closest);
  };
  EXPECT_EQ(find(ann), nullptr);
  Food& near = PlaceFood(V(3, 0, 0), 11);
  Food& asNear = PlaceFood(V(-3, 0, 0), 12);
  Food& far = PlaceFood(V(0, 0, 8), 13);
  // Both lie 3 units away, and a tie goes to the one placed last. The radius includes its limit: 3
  // still finds the food and 2.9999 doesn't.
  EXPECT_EQ(find(ann), &asNear) << "the later one of two";
  EXPECT_EQ(find(ann, F(3)), &asNear);
  EXPECT_EQ(find(ann, F(2.9999)), nullptr);
  // A claim hides food from the search of everybody, its owner included: Bob gets the other near
  // one, and Ann is then offered the far one.
  BrainOf(ann).CurFoodTarget(&asNear);
  EXPECT_EQ(find(bob), &near);
  BrainOf(bob).CurFoodTarget(&near);
  EXPECT_EQ(find(ann), &far);
  // A bot holds one claim at a time, so taking a new target frees the old one.
  BrainOf(ann).CurFoodTarget(&far);
  EXPECT_FALSE(asNear.isAITarget);
  // A brain that goes away has to free its food, or nobody else would look for it any more.
  BrainOf(bob).OnBrainDespawned();
  EXPECT_FALSE(near.isAITarget);
}

TEST_F(Bots, GiveUpFoodThatTheyDontGet) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<RobotFollowState>(bot, "GetFood", 20, "Loop", F(4)).rotationSpeed = F(1);
  AddTrigger<RobotFindFoodTrigger>(bot, "RobotIdle", "GetFood").compareMode =
      DistanceToTargetTrigger::CompareMode::GreaterThanOrEqual;
  AddTrigger<StateEndTrigger>(bot, "GetFood", "RobotIdle");
  Open();
  Food& food = PlaceFood(V(3, 0, 0), 11);
  Enter(bot, "RobotIdle");
  Tick(2);
  EXPECT_EQ(StateOf(bot), "GetFood");
  EXPECT_EQ(BrainOf(bot).CurFoodTarget(), &food);
  // The way of 3 units takes about 15 ticks. The food stays where it is because of its tiny
  // radius, so the bot has to give up by itself and release its claim.
  Tick(60);
  EXPECT_EQ(StateOf(bot), "RobotIdle");
  EXPECT_FALSE(food.isAITarget);
  // Who is turned from its way comes back to it.
  Food& other = PlaceFood(V(-9, 0, 0), 12);
  const std::pair<const char*, std::function<void()>> turns[] = {
      {"hit", [&] { Enter(bot, "Idle"); }},
      {"lock", [&] { bot.LockCharacterAI(true); }},
      {"teleport", [&] { bot.moveAgent()->Teleport(V(0, 0, 0)); }}};
  // The three rounds last 27 ticks, in which the bot covers 5.4 units at most. It can't reach the
  // food at 9 before the last check, so a lost target would be due to the turn alone.
  for (const auto& [what, turn] : turns) {
    Tick(3);
    EXPECT_EQ(StateOf(bot), "GetFood") << what;
    turn();
    Tick(3);
    bot.LockCharacterAI(false);
    Tick(3);
    EXPECT_EQ(BrainOf(bot).CurFoodTarget(), &other) << what;
  }
}

TEST_F(Bots, ClaimOnlyWhatTheyGoFor) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<RobotFollowState>(bot, "GetFood", 20, "Loop", F(4));
  AddTrigger<RobotFindFoodTrigger>(bot, "RobotIdle", "GetFood").compareMode =
      DistanceToTargetTrigger::CompareMode::GreaterThanOrEqual;
  Open();
  const Food& food = PlaceFood(V(9, 0, 0), 11);
  Enter(bot, "RobotIdle");
  // The trigger finds the food, but the state it leads to can't be entered. The claim may
  // therefore not be made by the search, only along with the state; otherwise a bot that stays put
  // would keep the food from others.
  bot.fsm()->transitionRules = {{{"*"}, {"Stunned"}}};
  Tick(2);
  EXPECT_FALSE(food.isAITarget);
  bot.fsm()->transitionRules.clear();
  Tick(2);
  EXPECT_TRUE(food.isAITarget);
}

TEST_F(Bots, LeaveTheirFoodToOthersWhenTheirStageNodeEnds) {
  engine::Registry::Add<RoomRobotBehavior>();
  auto& node = AddPlace<RoomRobotBehavior>("Node", V(0, 0, 0));
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<RobotFollowState>(bot, "GetFood", 20, "Loop", F(4));
  // Hands the node the bot that exists already instead of creating one. The function captures
  // locals by reference, so it is cleared again before the test ends.
  script_slots::LuaFunctionHelper::CreateLocalRobot =
      [&](int32_t, const engine::Delegate<void(engine::SceneObject*)>& made) { made(&bot.GetSceneObject()); };
  Open();
  node.SetActivated(true);
  Food& food = PlaceFood(V(9, 0, 0), 11);
  BrainOf(bot).CurFoodTarget(&food);
  Enter(bot, "GetFood");
  Tick();
  EXPECT_TRUE(food.isAITarget);
  // The bot is still on its way when its node ends, so the claim has to be released here and not
  // by an arrival.
  node.End();
  script_slots::LuaFunctionHelper::Clear();
  EXPECT_FALSE(food.isAITarget);
}

// Beyond the mesh: it comes as near as it can, once to each.
TEST_F(Bots, GiveUpWeaponsOutOfReach) {
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 1, pickRadius = 10000}}"));
  Player& bot = AddBot("Bot", V(27, 0, 0), 1);
  AddState<RobotFollowState>(bot, "GetWeapon", 20, "Loop", F(4)).targetType =
      RobotFollowState::TargetType::Weapon;
  AddTrigger<RobotFindWeaponTrigger>(bot, "RobotIdle", "GetWeapon").compareMode =
      DistanceToTargetTrigger::CompareMode::GreaterThanOrEqual;
  AddTrigger<StateEndTrigger>(bot, "GetWeapon", "RobotIdle");
  Open();
  const DropWeapon* const weapons[] = {&PlaceWeapon(V(36, 0, 3), 11), &PlaceWeapon(V(36, 0, -3), 12)};
  Enter(bot, "RobotIdle");
  // The weapons can't be sought at first. After 100 ticks the bot still rests, and within the next
  // 20 it sets out.
  Tick(100);
  EXPECT_EQ(StateOf(bot), "RobotIdle") << "the weapons are still reserved for their buyer";
  Tick(20);
  EXPECT_EQ(StateOf(bot), "GetWeapon");
  Tick(100);
  EXPECT_EQ(StateOf(bot), "RobotIdle");
  for (const DropWeapon* const weapon : weapons) {
    // Giving up is remembered by each bot for itself, while the claim on the weapon is shared and
    // has to be freed. That is why the search below finds nothing for this bot although both
    // weapons are unclaimed.
    EXPECT_TRUE(BrainOf(bot).HasGivenUp(*weapon));
    EXPECT_FALSE(weapon->isAITarget) << "somebody else may try";
  }
  EXPECT_EQ(RobotAIUtils::FindWeapon(&bot, EWeaponType::None, {}, CharacterFindMode::Closest), nullptr);
}

TEST_F(Bots, GoOnWhenTheyAreSwitchedOnAgain) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Open();
  Enter(bot, "RobotIdle");
  bot.EnableAI(false);
  // With the AI off "Idle" is left as it is. Switching it on again has to move the bot on at once,
  // as nobody enters a state afterwards.
  Enter(bot, "Idle");
  ASSERT_EQ(StateOf(bot), "Idle");
  bot.EnableAI(true);
  EXPECT_EQ(StateOf(bot), "RobotIdle");
}

// Its window ends with the clip.
TEST_F(Bots, LeapInEachPassOfTheirAnimation) {
  Player& frog = AddBot("Frog", V(-20, 0, 0), 1);
  auto& leap = AddState<RobotFrogFollowState>(frog, "Leap", 20, "Loop", F(4));
  // The clip has 20 frames, the window covers the second half, and each step of the loop below
  // spans half a pass. A leap makes about 2 units in ten ticks, so the limit of 1 separates it
  // from rest. Since the end of the window is also the end of the clip, the following pass has to
  // open it anew.
  leap.durationMove = true;
  leap.moveStartFrame = 10;
  leap.moveEndFrame = 20;
  Open();
  // Lies 40 units away. Three leaps make about 6, so the bot can't arrive during the test.
  PlaceFood(V(20, 0, 0), 11);
  Enter(frog, "Leap");
  std::string course;  // of half passes
  for (int32_t i = 0; i < 6; ++i) {
    const LVector3 before = At(frog);
    Tick(10);
    course += (At(frog) - before).magnitude() > F(1) ? "leap " : "rest ";
  }
  EXPECT_EQ(course, "rest leap rest leap rest leap ");
}

TEST_F(Bots, StayWithARuneUntilItIsTheirs) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<RobotFollowRuneState>(bot, "Capture", 20, "Loop", F(4)).rotationSpeed = F(1);
  Open();
  // Held by a `Ref` because the rune may be gone at the end, which the checks below have to notice
  // without touching it.
  const engine::Ref<Food> rune = &PlaceFood(V(3, 0, 0), 11, 2);
  Enter(bot, "Capture");
  const auto follows = [&] { return !static_cast<GameObjectBaseState*>(bot.GetCurrentState())->isFinished; };
  // The rune takes 9 seconds, or 180 ticks. After 150 the bot must still be with it, even though
  // it arrived long ago; after 250 the rune is taken and the state is over.
  Tick(150);
  EXPECT_TRUE(rune && follows());
  Tick(100);
  EXPECT_FALSE(rune && rune->IsValid());
  EXPECT_FALSE(follows());
}

TEST_F(Bots, SeeWhomTheyCanHit) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Player& enemy = AddPlayer("Enemy", V(0, 0, 2.5), 2);
  Player& comrade = AddPlayer("Comrade", V(0, 0, 1), 1);
  auto& hand = AddTrigger<RobotAttackDistanceTrigger>(bot, "RobotIdle", "Walk");
  auto& skill = AddTrigger<RobotAttackDistanceTrigger>(bot, "RobotIdle", "Walk");
  skill.checkAttackType = RobotAttackDistanceTrigger::CheckAttackType::Skill;
  Open();
  Enter(bot, "RobotIdle");
  // Asks the trigger directly instead of ticking, so the bot stays in its state and several
  // triggers can be compared in the same position.
  const auto passes = [&](BaseTrigger& trigger) { return trigger.CheckEvaluate(*bot.fsm()); };
  EXPECT_FALSE(passes(hand)) << "nobody is locked";
  bot.lockedOpponent(&enemy);
  // Reach 2 passes at a distance of 2.5 and fails at 2.6, while the skill's reach of 5 still
  // covers the latter.
  EXPECT_TRUE(passes(hand)) << "the reach begins at its body";
  enemy.transform3D()->position(V(0, 0, 2.6));
  EXPECT_FALSE(passes(hand));
  EXPECT_TRUE(passes(skill));
  bot.lockedOpponent(&comrade);
  EXPECT_FALSE(passes(skill));
  EXPECT_FALSE(bot.OnFreeMove(F(1), true)) << "attacks don't move it to a comrade";
  bot.lockedOpponent(&enemy);
  // Puts a wall across the line of sight at the given depth. It counts only between the two: at
  // 3.5 it is behind the enemy at 2.6, at 1.5 it is in front of it.
  const auto build = [](double z) {
    VTColliderProxy& wall = Lockstep::Collision::MakeCollider(
        "Wall", V(0, 0, z), Lockstep::Collision::BoxInfo(V(2, 4, 0.2)), true);
    wall.GetSceneObject().SetLayer(14);
    collision::VTPhysicsManager::instance->AddCollider(wall);
  };
  build(3.5);
  EXPECT_TRUE(passes(skill)) << "the wall stands behind the enemy";
  bot.OnFreeMove(F(1), true);
  EXPECT_EQ(At(bot).x, F(0)) << "nor does it walk around that";
  build(1.5);
  EXPECT_FALSE(passes(skill));
  skill.checkWall = false;
  EXPECT_TRUE(passes(skill));
  enemy.isDead = true;
  EXPECT_FALSE(passes(skill));
}

TEST_F(Bots, PerceiveTheOppositeToo) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  // There is no opponent and no weapon, so all four conditions fail to begin with. Each trigger
  // must apply `invertResult` on such early failures too, not just at the end of a complete check.
  const std::vector<BaseTrigger*> triggers = {
      &AddTrigger<RobotAttackDistanceTrigger>(bot, "RobotIdle", "Walk"),
      &AddTrigger<RobotCharacterSkillTrigger>(bot, "RobotIdle", "Walk"),
      &AddTrigger<RobotSecretSkillTrigger>(bot, "RobotIdle", "Walk"),
      &AddTrigger<RobotHasWeaponTrigger>(bot, "RobotIdle", "Walk")};
  Open();
  Enter(bot, "RobotIdle");
  for (BaseTrigger* const trigger : triggers) {
    EXPECT_FALSE(trigger->CheckEvaluate(*bot.fsm())) << trigger->GetType().GetName();
    trigger->invertResult = true;
    EXPECT_TRUE(trigger->CheckEvaluate(*bot.fsm())) << trigger->GetType().GetName();
  }
}

TEST_F(Bots, ChooseOpponentsByWhatTheyAreWorth) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Player& weak = AddPlayer("Weak", V(0, 0, 3), 2);
  Player& strong = AddPlayer("Strong", V(0, 0, 6), 2);
  bot.curHP(50);
  weak.curHP(20);
  strong.curHP(90);
  auto& trigger = AddTrigger<RobotFindOppoTrigger>(bot, "RobotIdle", "Walk");
  // Both enemies are well within 100, so the distance doesn't decide and the comparisons below do.
  trigger.compareMode = DistanceToTargetTrigger::CompareMode::LessThan;
  trigger.distance = F(100);
  Open();
  using Oppo = RobotFindOppoTrigger;
  const auto finds = [&] {
    Enter(bot, "RobotIdle");
    return trigger.CheckEvaluate(*bot.fsm());
  };
  // Asks whether the bot has more health than the opponent by over 30 percent of the maximum. With
  // 50 against 20 the lead is exactly 30 of 100, which isn't greater; against 19 it is 31 and
  // passes.
  Oppo::CompareValueInfo stronger;
  stronger.compareValueType = Oppo::CompareValueType::Hp;
  stronger.valueCompareType = Oppo::ValueCompareType::GreaterThan;
  stronger.compareValue = F(0.3);
  stronger.valueAsPercentage = true;
  trigger.compareValueInfos = {stronger};
  EXPECT_FALSE(finds()) << "by 30 of 100 only";
  EXPECT_EQ(bot.lockedOpponent(), &weak) << "it is locked all the same";
  weak.curHP(19);
  EXPECT_TRUE(finds());
  // The same question twice must give the same answer, so the percentage may not be written back
  // into `compareValue`.
  EXPECT_TRUE(finds()) << "a part of the whole, not of the last value";
  // Only the last comparison counts.
  trigger.compareValueInfos.emplace_back().valueCompareType = Oppo::ValueCompareType::Equals;
  // The first comparison now fails, as 50 isn't above 100, and yet the trigger passes by the
  // second one.
  weak.curHP(100);
  EXPECT_TRUE(finds());
  // Whom its friends fight.
  Player& comrade = AddPlayer("Comrade", V(0, 0, -20), 1);
  // The room is open already, so a newcomer has to be added by hand before its opponent can be
  // found through it.
  room->AddCharacter(comrade);
  comrade.lockedOpponent(&strong);
  trigger.compareValueInfos.clear();
  trigger.oppoType = Oppo::OppoType::FriendAttackingTarget;
  EXPECT_TRUE(finds());
  // The friend's opponent is taken although "Weak" stands closer to the bot.
  EXPECT_EQ(bot.lockedOpponent(), &strong);
  trigger.oppoType = Oppo::OppoType::Devils;
  EXPECT_FALSE(finds());
  weak.playerData.isDevils = true;
  EXPECT_TRUE(finds());
}

TEST_F(Bots, MayAttackAtOnceButNotAgain) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  const auto& attack = AddState<RobotAttackState>(bot, "AttackAI", 20, "Loop");
  Open();
  EXPECT_TRUE(attack.Available());
  // The waiting time counts from the last attack. A bot that hasn't attacked yet may do so at
  // once; after one entry the 5 seconds apply, even when it has left the state.
  BrainOf(bot).normalAttackData.cdTime = F(5);
  Enter(bot, "AttackAI");
  Enter(bot, "Walk");
  EXPECT_FALSE(attack.Available());
}

TEST_F(Bots, LookAtTheirOpponentWhileTheyStepBackToAttack) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  Player& enemy = AddPlayer("Enemy", V(0, 0, 1.2), 2);
  AddState<RobotAttackState>(bot, "AttackAI", 20, "Loop");
  AddState<AttackStateEx>(bot, "Punch", 20);
  Open();
  ASSERT_EQ(bot.GetBuffLevelByStateName("Punch"), 1) << "this also makes `skillData` that of the attack";
  bot.lockedOpponent(&enemy);
  Enter(bot, "AttackAI");
  Tick();
  EXPECT_EQ(StateOf(bot), "Punch");
  // At 1.2 units the enemy is closer than the bot wants, so it moves away along negative z. Its
  // forward direction must still point to the enemy and not along its movement.
  EXPECT_LT(At(bot).z, F(0));
  EXPECT_GT(bot.transform3D()->forward().z, F(0.9));
}

// Only this device's player calls a mount. The AI may play in that player's place.
TEST_F(Bots, CallAMountWithAttacksAlone) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  auto& decision = AddState<RobotAttackState>(bot, "AttackAI", 20, "Loop");
  for (const char* const name : {"Punch", "Kick"}) AddState<AttackStateEx>(bot, name, 5);
  Open();
  // Makes the bot count as this device's own player, the one for whom a call is announced.
  battleValues.selfPlayerID = bot.playerID();
  auto& scroll = world.CreateObject("Scroll").AddComponent<Scroll>();
  bot.scroll = &scroll;
  scroll.player = &bot;
  bot.equipObj = &scroll;
  int32_t calls = 0;
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CALLMOUNT,
                               core::Callback<int32_t>([&](int32_t) { ++calls; }));
  using Type = RobotAttackState::DoAttackType;
  // The skill leads to "Kick" and must not call the mount; the normal attack leads to "Punch" and
  // calls it exactly once.
  for (const auto& [type, state, called] : {std::tuple(Type::Skill, "Kick", 0), {Type::Normal, "Punch", 1}}) {
    decision.doAttackType = type;
    calls = 0;
    Enter(bot, "AttackAI");
    Tick();
    EXPECT_EQ(StateOf(bot), state);
    EXPECT_EQ(calls, called) << state;
  }
}

TEST_F(Bots, CastTheirSkillAtFullRageAlone) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<ArenaIdle>(bot, "Skill01", 20, "Loop");
  Player& enemy = AddPlayer("Enemy", V(0, 0, 3), 2);
  auto& skill = AddTrigger<RobotCharacterSkillTrigger>(bot, "Walk", "RobotIdle");
  // Passes as soon as the bot has a weapon, so it competes with the skill trigger in the same
  // tick. When nothing can be cast, this second trigger decides and leads to "RobotIdle".
  AddTrigger<RobotHasWeaponTrigger>(bot, "Walk", "RobotIdle");
  bot.weaponCount = 1;
  bot.atkDis = 4;
  Open();
  bot.lockedOpponent(&enemy);
  Enter(bot, "Walk");
  Tick();
  EXPECT_EQ(StateOf(bot), "RobotIdle") << "without a rage bar there is nothing to cast";
  // Both values at 10 make a full bar. Casting enters "Skill01" from within the trigger's check
  // and empties the bar, and the remaining triggers of "Walk" must not change the state after
  // that.
  bot.rageValue = bot.finalValue = 10;
  Enter(bot, "Walk");
  Tick();
  EXPECT_EQ(StateOf(bot), "Skill01") << "nor does the next trigger take it back";
  EXPECT_EQ(bot.finalValue, 0);
  // Inverted, the trigger would ask for its own transition just when it has cast. The state
  // entered by the cast has to win here as well.
  skill.invertResult = true;
  bot.finalValue = 10;
  Enter(bot, "Walk");
  Tick();
  EXPECT_EQ(StateOf(bot), "Skill01") << "nor does the trigger itself";
}

TEST_F(Bots, AttackOrRunByOneDraw) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  for (const char* const state : {"AttackAI", "RunAway"}) AddState<ArenaIdle>(bot, state, 20, "Loop");
  auto& decision = bot.GetSceneObject().AddComponent<RobotActionAIState>();
  decision.name = "Decide";
  // Added by hand, since the component isn't made by `AddState`. `Enter` finds it by the name set
  // above.
  bot.fsm()->states.emplace_back(&decision);
  Player& enemy = AddPlayer("Enemy", V(0, 0, 3), 2);
  Open();
  bot.lockedOpponent(&enemy);
  for (uint64_t seed = 1; seed < 20; ++seed) {
    UtilEx::intSeed = seed;
    // Looks at the next random value without using it up, so the test knows the outcome in
    // advance: above one half the bot runs, otherwise it attacks.
    const bool runs = UtilEx::PeekRandomValue() > LFloat::half;
    const int32_t draws = UtilEx::rndCalls;
    Enter(bot, "Decide");
    Tick();
    EXPECT_EQ(StateOf(bot), runs ? "RunAway" : "AttackAI");
    // Exactly one draw for a decision. Another one would shift all later values of the sequence.
    EXPECT_EQ(UtilEx::rndCalls, draws + 1);
  }
  // The attack now requires 30, which the bot can't pay. Nothing is left to choose, so it runs
  // without drawing a number.
  BrainOf(bot).normalAttackData.spRequirement = 30;
  const int32_t draws = UtilEx::rndCalls;
  Enter(bot, "Decide");
  Tick();
  EXPECT_EQ(StateOf(bot), "RunAway");
  EXPECT_EQ(UtilEx::rndCalls, draws);
}

TEST_F(Bots, WalkToTheirSpecialPointEachTime) {
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  auto& walk = AddState<RobotFollowState>(bot, "Go", 20, "Loop", F(4));
  walk.targetType = RobotFollowState::TargetType::SpecialPoint;
  walk.specialPoint = V(0, 0, 12);
  walk.randomRadius = F(1);
  Open();
  for (int32_t entry = 0; entry < 20; ++entry) {
    Enter(bot, "Go");
    // The first way is 12 units, or 60 ticks at 0.2 each, and gets 80. Later entries begin close
    // to the point and must neither fail there nor lead the bot away; the limit of 2.3 leaves room
    // for the random radius of 1.
    Tick(entry == 0 ? 80 : 20);
    EXPECT_LT((At(bot) - walk.specialPoint).magnitude(), F(2.3)) << "at entry " << entry;
  }
}

TEST_F(Bots, DoNotFleeWhileLocked) {
  ArenaFighter& rabbit = AddFighter<VTMoveAgentAI>("Rabbit", V(0, 0, 0), 1);
  AddState<ArenaIdle>(rabbit, "Idle", 20, "Loop");
  auto& flight = AddState<FleeStateEx>(rabbit, "Flee", 20, "Loop", F(4));
  AddFighter("Wolf", V(0, 0, -3), 2);
  Open();
  Tick();
  Enter(rabbit, "Flee");
  Tick(2);
  const LVector3 place = At(rabbit);
  EXPECT_GT(place.z, F(0.3));
  // Locking would normally stop the rabbit by sending it to "Idle". As the rules refuse that, it
  // remains in "Flee", which has to heed the lock itself: no further step, and the state finishes.
  rabbit.fsm()->transitionRules = {{{"*"}, {"Flee"}}};  // it can't enter "Idle"
  rabbit.LockCharacter(true);
  Tick(5);
  EXPECT_EQ(At(rabbit), place);
  EXPECT_TRUE(flight.isFinished);
}

TEST_F(Bots, DoAfterALockWhatTheyWereToldMeanwhile) {
  Player& ann = AddBot("Ann", V(0, 0, 0), 1);
  AddState<GotHitStateEx>(ann, "Show", 20);
  Open();
  Enter(ann, "RobotIdle");
  Tick();
  room->LockAllCharactersAI();
  // The order comes during the lock. It must be kept, neither carried out at once nor dropped, and
  // is followed in the first tick after unlocking.
  ann.orders.Give({.state = "Show"});
  Tick();
  EXPECT_EQ(StateOf(ann), "RobotIdle");
  room->UnlockAllCharactersAI();
  Tick();
  EXPECT_EQ(StateOf(ann), "Show");
}

TEST_F(Bots, EnterAllowedStatesDuringALock) {
  // Set before the bot is made and the room is opened, so that both see it from the start.
  settings->characterOptions.allowedStatesOnLock = {"Idle", "Show"};
  Player& ann = AddBot("Ann", V(0, 0, 0), 1);
  AddState<GotHitStateEx>(ann, "Show", 20);
  Open();
  Tick();
  room->LockAllCharactersAI();
  // The rows build on each other, since nothing resets the bot between them. A refused "Walk"
  // leaves it in the allowed state it is in, first "Idle" and then "Show". "RobotIdle" isn't
  // allowed either, but ends in "Idle", also from "Show".
  for (const auto& [wanted, entered] : {std::pair("Idle", "Idle"),
                                        {"Walk", "Idle"},
                                        {"Show", "Show"},
                                        {"Walk", "Show"},
                                        {"RobotIdle", "Idle"}}) {
    Enter(ann, wanted);
    EXPECT_EQ(StateOf(ann), entered);
  }
}

TEST_F(Bots, WalkOnAfterTheyWereRootedWhenTheirWalkBegan) {
  AddPlace<AIMoveTarget>("There", V(0, 0, 8));
  ArenaFighter& guard = AddFighter<VTMoveAgentAI>("Guard", V(0, 0, 0), 1);
  AddState<ArenaIdle>(guard, "Idle", 20, "Loop");
  AddState<PatrolPointStateEx>(guard, "Go", 20, "Loop", F(4)).targetName = "There";
  Open();
  Tick();
  // Takes away the whole speed before the walk begins, so the state starts with a speed of zero.
  // Once it is given back, 20 ticks are good for 4 units, of which 3 are asked for.
  guard.enhancement.moveSpeedEnh = -LFloat::one;
  Enter(guard, "Go");
  Tick(5);
  EXPECT_LT(At(guard).z, F(0.1));
  guard.enhancement.moveSpeedEnh = LFloat::zero;
  Tick(20);
  EXPECT_GT(At(guard).z, F(3));
}

TEST_F(Bots, GoWhereTheStageWantsThem) {
  AddPlace<AIMoveTarget>("First", V(4, 0, 0));
  AddPlace<AIMoveTarget>("Second", V(0, 0, 12));
  Player& bot = AddBot("Bot", V(0, 0, 0), 1);
  AddState<FindAIMoveTargetState>(bot, "Go", 20, "Loop", F(4)).rotationSpeed = F(1);
  AddTrigger<StateEndTrigger>(bot, "Go", "RobotIdle");
  // "RobotIdle" loops and doesn't finish, so the inverted trigger passes and sends the bot back to
  // "Go" for its next target.
  AddTrigger<StateEndTrigger>(bot, "RobotIdle", "Go").invertResult = true;
  Player& body = AddPlayer("Body", V(4, 0, 0), 1);
  // Lies right on the first target. Only a living character may use that up, so it has to be still
  // available after a tick.
  body.isDead = true;
  Open();
  Enter(bot, "Go");
  Tick();
  EXPECT_TRUE(room->aiMoveTargets[0]->IsAvaiable()) << "a dead body doesn't arrive";
  body.transform3D()->position(V(50, 0, 0));
  // After 40 ticks in all: 20 for the 4 units to the first target and 20 more for about 4 of the
  // 12.65 units to the second. The bot is then clearly past z = 1 without having arrived.
  Tick(39);
  EXPECT_GT(At(bot).z, F(1)) << "on its way from the first to the second";
  Tick(80);
  EXPECT_GT(At(bot).z, F(11));
  // Each target is used up by the arrival, which is what makes the bot go on to the second instead
  // of returning to the first.
  EXPECT_FALSE(room->aiMoveTargets[0]->IsAvaiable());
  EXPECT_FALSE(room->aiMoveTargets[1]->IsAvaiable());
}

}  // namespace battle
