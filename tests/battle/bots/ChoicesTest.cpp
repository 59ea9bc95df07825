// How bots and monsters choose their next action.
#include "battle/bots/MonsterActionTrigger.h"
#include "battle/bots/SkillTriggerAI.h"
#include "battle/bots/Types.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

// Each trigger is hung on a state by name, then the fighter is put into that state and ticked. The
// state in which it ends up tells what it has chosen.
class Choices : public RoomArena {
 protected:
  Choices() {
    RegisterBotTypes();
    // The fighters of both tests belong to factions 1 and 2, so this place is limited to a faction
    // that nobody here has.
    AddPlace<RoomPlayerPlacer>("Elsewhere", V(0, 0, 0)).limitedFaction = 9;
  }
  // The state must have been added before, as the result of the lookup by name is dereferenced.
  template <class Trigger>
  static Trigger& AddTrigger(FightableCharacter& fighter, const std::string& state) {
    auto& trigger = fighter.GetSceneObject().AddComponent<Trigger>();
    fighter.GetSceneObject().GetComponent<AIBehaviors>()->GetStateByName(state)->triggers.emplace_back(
        &trigger);
    return trigger;
  }
};

}  // namespace

TEST_F(Choices, SkillsAndAttacksByStrategyAndDistance) {
  SkillDataManager::InitBasicData(
      Table("{{skillID = 1, stateName = 'Punch'}, {skillID = 2, stateName = 'Kick'}}"));
  SkillDataManager::InitInitiativeData(Table("{{skillID = 1, level = 1}, {skillID = 2, level = 1}}"));
  SkillDataManager::InitAIData(
      Table("{{skillID = 1, distanceByStrategyLevels = '2'},"
            " {skillID = 2, distanceByStrategyLevels = '9~9;3~8', hpLessThan = '0.5'}}"));
  Player& bot = AddPlayer("Bot", V(0, 0, 0), 1);
  bot.playerData.aiEnabled = bot.playerData.isRobot = true;
  bot.playerData.luaData = Table("{}");
  SkillDataManager::InitPlayerSkillCache(bot.playerID(),
                                         Table("{skillIDs = {{skillID = 2, level = 1}}, attackIDs = "
                                               "{{skillID = 1, level = 1, isAttack = true}}}"));
  for (const char* const state : {"Look", "Punch", "Kick"}) AddState<ArenaIdle>(bot, state, 40, "Loop");
  using Mask = SkillTrigger::TransitionMask;
  AddTrigger<SkillTrigger>(bot, "Look").transitionMask = Mask::Attack | Mask::Skill;
  auto& choice = AddTrigger<SkillTriggerAI>(bot, "Look");
  choice.strategies.resize(2);
  // A probability of 1.1 lies above any draw between 0 and 1, which takes chance out of the cases
  // below.
  choice.strategies[0].args.attackProbability = 1.1f;
  // Level 3 has no strategy of its own in the cases and gets this one, while level 1 still gets
  // the first.
  choice.strategies[1].strategyLevel = 2;
  choice.strategies[1].args.attackProbability = 0;
  choice.strategies[1].args.skillProbability = 1.1f;
  Player& enemy = AddPlayer("Enemy", V(0, 0, 0), 2);
  // The mate stands 6 away, within the kick's 3 to 8 and beyond the punch's 2. If the locked
  // friend were measured instead of the enemy, the level 2 cases at 1.5 and 8.5 would end in a
  // kick.
  Player& mate = AddPlayer("Mate", V(0, 0, -6), 1);
  Open();
  bot.EnableAI(true);
  // At level 3 and distance 5 the wounded bot kicks. At level 2 and 1.5 it falls back on the
  // punch, although that strategy has an attack probability of 0. At 8.5 both are out of range and
  // it stays in Look.
  const struct {
    int32_t strategyLevel;
    double distance;
    int32_t health;
    const char* expected;
  } cases[] = {
      {0, 1.5, 50, "Punch"}, {1, 5, 50, "Look"},
      {3, 5, 50, "Kick"},    {2, 1.5, 50, "Punch"},  // too near to kick
      {2, 5, 100, "Look"},                           // only once hurt
      {2, 8.5, 50, "Look"},
  };
  for (const auto& one : cases) {
    bot.strategyLevel = one.strategyLevel;
    bot.curHP(one.health);
    enemy.transform3D()->position(V(0, 0, one.distance));
    bot.lockedOpponent(&mate);  // a friend changes nothing
    Enter(bot, "Look");
    Tick();
    EXPECT_EQ(StateOf(bot), one.expected) << one.strategyLevel << ", " << one.distance;
  }

  // A bot's attack turns to an opponent; a person's keeps to the locked friend.
  AutoLockInfo anywhere{LFloat(180), LFloat(20), LockingPreference::Distance};
  PreAttackContext attack;
  attack.firstLock = &anywhere;
  // The lock is put back on the mate in each round, because the first one moves it to the enemy.
  for (const bool isBot : {true, false}) {
    bot.EnableAI(isBot);
    bot.lockedOpponent(&mate);
    EXPECT_TRUE(bot.TryLockTarget(attack));
    EXPECT_EQ(bot.lockedOpponent(), isBot ? &enemy : &mate);
  }
}

TEST_F(Choices, MonstersDrawTheirNextActionByWeight) {
  Monster& wolf = MakeFighter<Monster>("Wolf");
  for (const char* const state : {"Look", "Bite", "Howl"}) AddState<ArenaIdle>(wolf, state, 40, "Loop");
  auto& trigger = AddTrigger<MonsterActionTrigger>(wolf, "Look");
  using Filter = MonsterActionTrigger::TargetFilter;
  trigger.strategies.resize(2);
  // Weights of 1 and 3 give Bite a quarter of the draws, as long as an opponent is within 5.
  trigger.strategies[1] = {
      0.5f,
      0.5f,
      {{1, "Bite", {Filter::TargetType::Opponent, 0, 5}}, {3, "Howl", {Filter::TargetType::Superior, 0, 1}}}};
  world.Place(wolf.GetSceneObject());
  wolf.networkID(7);
  wolf.faction(2);
  wolf.strategyLevel = 9;  // beyond the last
  fighters.emplace_back(&wolf);
  wolf.InitController();
  Player& enemy = AddPlayer("Enemy", V(0, 0, 3), 1);
  Player& mate = AddPlayer("Mate", V(0, 0, 9), 2);
  Open();
  const auto next = [&] {
    Enter(wolf, "Look");
    wolf.lockedOpponent(&mate);
    // The counter shows that waiting draws no random number, not even one that is thrown away.
    const int32_t draws = UtilEx::rndCalls;
    Tick(10);
    EXPECT_EQ(StateOf(wolf), "Look");
    EXPECT_EQ(UtilEx::rndCalls, draws) << "it waits half a second";
    // The loop is bounded so that a wolf that chooses nothing fails the checks instead of hanging
    // the test.
    for (int32_t i = 0; i < 50 && StateOf(wolf) == "Look"; ++i) Tick();
    // An attack aims at the locked fighter.
    if (StateOf(wolf) == "Bite") {
      EXPECT_EQ(wolf.lockedOpponent(), nullptr);
    }
    return StateOf(wolf);
  };
  int32_t bites = 0;
  for (int32_t i = 0; i < 400; ++i) bites += next() == "Bite";
  // 400 draws at one in four give 100 on average with a standard deviation of about 8.7, so the
  // tolerance of 30 spans more than three deviations.
  EXPECT_NEAR(bites, 100, 30);
  enemy.transform3D()->position(V(0, 0, 6));
  // At 6 the enemy is beyond Bite's 5, which leaves Howl alone. Were Bite still in the draw,
  // twenty howls in a row would come about once in 300 tries.
  for (int32_t i = 0; i < 20; ++i) EXPECT_EQ(next(), "Howl");

  // A choice that was refused is forgotten.
  enemy.transform3D()->position(V(0, 0, 3));
  trigger.strategies[1].actions.resize(1);
  Enter(wolf, "Look");
  // From any state this permits Look alone, so the Bite that is due after half a second is
  // refused. When the rules are lifted the enemy is at 9, out of reach, and a remembered Bite
  // would show in the last five ticks.
  wolf.fsm()->transitionRules = {{{"*"}, {"Look"}}};
  Tick(15);
  enemy.transform3D()->position(V(0, 0, 9));
  wolf.fsm()->transitionRules.clear();
  Tick(5);
  EXPECT_EQ(StateOf(wolf), "Look");
}

}  // namespace battle
