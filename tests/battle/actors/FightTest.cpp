// Fights between characters that are loaded from files, and have weapons and data tables like those of real
// content.
#include <random>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/Monster.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/Puppet.h"
#include "battle/actors/Types.h"
#include "battle/actors/WeaponManager.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/Types.h"
#include "digest/SampleContent.h"
#include "engine/As.h"
#include "engine/ObjectFile.h"
#include "engine/base/Scoped.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/AnimationClip.h"
#include "lockstep/states/LegacyAnimationCallback.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Holds the world, tables and pools that both kinds of run share. Fight plays a whole battle with
// seeded random input and returns a dump of it to compare, while Attacks plays 80 ticks of
// scripted keys and returns the names of the attack states entered. Both spawn from the pools that
// the constructor creates and set `players` anew, so runs can follow each other in one test.
class FightTest : public Arena {
 protected:
  FightTest() {
    VTPackSystem::RegisterTypes();
    engine::RegisterSceneTypes();
    RegisterEffectTypes();
    RegisterActorTypes();
    engine::AddTypes<LegacyAnimationCallback>();
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
    digest::LoadSampleTables();
    // Run dereferences the current Lua state, so this can only come once one exists. The key 1 is
    // the playerID that the tests' player scripts use.
    SkillDataManager::InitPlayerSkillCache(
        1, Run("return {attackIDs = {{skillID = 101, level = 1, isAttack = 1}}, skillIDs = {{skillID = 201, "
               "level = 1}}}")
               .As<engine::ScriptTable>());
    hero = &content.Template("Hero");
    wolf = &content.Template("Wolf");
    shadow = &content.Template("Shadow");
    CustomizationData kept;
    kept.head = {"", "BowStates", &content.Template("BowStates"), nullptr};
    kept.body = {"", "SwordStates", &content.Template("SwordStates"), nullptr};
    // Slot 0 gets the sword and every later slot the bow, and each prefab is looked up by the name
    // just chosen.
    for (size_t i = 0; i < kept.weapons.size(); ++i) {
      kept.weapons[i].resName = i == 0 ? "Sword" : "Bow";
      kept.weapons[i].prefab = &content.Template(kept.weapons[i].resName);
    }
    PlayerResourceCache::RegisterCache(99, kept);
    // Spawn uses the result of Find without a check, so each pool must exist before the first
    // fighter is spawned.
    for (const char* const key : {PoolKey::CREATURE, PoolKey::MONSTER, PoolKey::PUPPET}) {
      engine::ObjectPool::Create(key);
    }
  }
  // These tables and caches are static and would outlive the fixture, so each test empties them
  // for the next one.
  ~FightTest() override {
    PlayerResourceCache::ClearAll();
    MonsterDataManager::Clear();
    StatusEffectDataManager::Clear();
    ClearItemTables();
  }

  // Takes the first result of the chunk, so the chunk has to return something.
  static engine::Value Run(const std::string& chunk) {
    return engine::LuaState::current->DoString(chunk, "test").at(0);
  }
  // Removing first keeps a character that is added twice in the list once; otherwise Fight would
  // dump it twice per tick. The cast is unchecked, so only a FightableCharacter may come here.
  void AddCharacter(Character& character) override {
    RemoveCharacter(character);
    fighters.emplace_back(static_cast<FightableCharacter*>(&character));
  }
  void RemoveCharacter(Character& character) override {
    std::erase(fighters, static_cast<FightableCharacter*>(&character));
  }
  template <class T>
  static T& Spawn(const char* pool, const engine::Ref<engine::SceneObject>& original, const LVector3& at) {
    // The pool may hand out an object that an earlier fight used, so position and rotation are set
    // each time instead of being taken as they are.
    T& fighter = *engine::ObjectPool::Find(pool)->Spawn(original.Get())->template GetComponent<T>();
    fighter.transform3D()->position(at);
    fighter.transform3D()->rotation(Lockstep::Math::LQuaternion::identity);
    return fighter;
  }

  // How a fight goes, tick by tick. The player does something else in each.
  std::vector<std::string> Fight(uint32_t number) {
    // The player's whims depend on `number` alone, and the clock and the game's own random seed
    // are reset with them. Without all three, a second fight with the same number could take
    // another course.
    std::mt19937 whim(number);
    BattleTime::Restart();
    UtilEx::ResetSeed();
    Player& player = Spawn<Player>(PoolKey::CREATURE, hero, V(0, 0, 0));
    players = {&player};
    player.Initialize(Run("return {playerID = 1, faction = 1, maxHP = 1500, attack = 90, moveSpeed = 40000}")
                          .As<engine::ScriptTable>(),
                      {});
    player.SetupComstomization({"", "", "", {1, 0}, 0}, {});
    Puppet& puppet = Spawn<Puppet>(PoolKey::PUPPET, shadow, V(1, 0, 0.5));
    puppet.networkID(3);
    puppet.Setup(PuppetDataManager::GetPuppetData(1), &player, true, "Attack1");
    puppet.InitController();
    Monster& monster = Spawn<Monster>(PoolKey::MONSTER, wolf, V(0, 0, 1.3));
    monster.InitLocally(*MonsterDataManager::GetMonsterData(2, 1), 1, 0, 2);
    monster.InitController();
    std::vector<std::string> course;
    // The limit ends a fight that nobody wins. The expectation after the loop then fails, as
    // neither side is dead.
    for (int tick = 0; tick < 2000 && !monster.isDead && !player.isDead; ++tick) {
      // A new whim is drawn in ticks 0, 8, 16 and so on, with the direction taken from where both
      // stand at that moment. Between them the input is left as it was set.
      if (tick % 8 == 0) Press(player, At(monster) - At(player), whim());
      Tick();
      // Adds one string per listed fighter and tick, so a difference in the number or order of
      // fighters shows up as well as one in their state.
      for (const auto& fighter : fighters) fighter->DumpBuffer(course.emplace_back());
    }
    EXPECT_TRUE(monster.isDead || player.isDead);
    // Whoever won, both sides are brought down here so that the objects leave their pools before
    // the next fight. The puppet is not killed itself: it has to go within 60 ticks of its owner's
    // death.
    monster.Kill(false);
    Tick(60);
    EXPECT_FALSE(engine::ObjectPool::Find(PoolKey::MONSTER)->IsSpawned(&monster.GetSceneObject()));
    player.Kill(false);
    Tick(60);
    EXPECT_FALSE(engine::ObjectPool::Find(PoolKey::PUPPET)->IsSpawned(&puppet.GetSceneObject()));
    engine::ObjectPool::Find(PoolKey::CREATURE)->Despawn(player.GetSceneObject());
    return course;
  }

  // It runs to its enemy, or about it.
  static void Press(Player& player, const LVector3& way, uint_fast32_t whim) {
    InputManager& input = player.GetInputManager();
    const bool attacks = whim % 3 == 0;
    input.SetBattleKey(BattleKeyType::Attack, attacks ? BattleKeyState::KeyDown : BattleKeyState::KeyNone);
    input.SetBattleKey(BattleKeyType::Move, InputManager::GetBattleKeyState(whim % 5 != 0));
    // This is `way` turned by a right angle on the ground. For a way of (0, 0, 1) it is (1, 0, 0),
    // and two parts of it give (2, 0, 1) before normalizing.
    const LVector3 aside(way.z, LFloat::zero, -way.x);
    input.SetRawMoveDir((way + aside * LFloat(static_cast<int32_t>(whim / 16 % 3))).normalized());
  }

  using Inputs = std::multimap<int, BattleKeyState>;
  using Event = void (*)(Player& player);
  static void ChangeWeapon(Player& player) { player.GetComponent<CharacterCustomization>()->ChangeWeapon(); }
  // The attacks that a player with these weapons begins by inputs in numbered ticks. `event` happens in tick
  // `eventTick`.
  std::vector<std::string> Attacks(const std::vector<int32_t>& weapons, const Inputs& attackKey,
                                   const Inputs& skillKey = {}, Event event = {}, bool charges = false) {
    Player& player = Spawn<Player>(PoolKey::CREATURE, hero, V(0, 0, 0));
    players = {&player};
    player.Initialize(Run("return {playerID = 1, faction = 1, maxHP = 1500}").As<engine::ScriptTable>(), {});
    player.SetupComstomization({"", "", "", weapons, 0}, {});
    // Only positive ids count as weapons, so {1, 2} gives 2 and an empty list gives 0.
    player.weaponCount =
        static_cast<int32_t>(std::ranges::count_if(weapons, [](int32_t id) { return id > 0; }));
    // Has to follow the customization, because it sets up the weapons that the player holds by
    // then.
    InitSkills(player);
    std::vector<std::string> attacks;
    player.onNewState.Add([&](const std::string& name, WeaponType, StateFlag flag, const std::string&) {
      if (flag == StateFlag::AttackState) attacks.push_back(name);
    });
    Tick(2);
    // Tick 0 comes after the two settling ticks above. Inputs numbered 80 or higher would not be
    // applied.
    for (int tick = 0; tick < 80; ++tick) {
      const auto apply = [&](const Inputs& inputs, BattleKeyType key) {
        // A multimap keeps equal keys in the order of insertion, so a press and a release in the
        // same tick arrive in that order, each as an input of its own.
        const auto [first, last] = inputs.equal_range(tick);
        for (auto input = first; input != last; ++input) {
          const LockstepInput pressed{key, input->second, {}, {}, 0, {}};
          player.GetInputManager().ApplyInputs({&pressed, 1}, 1);
        }
      };
      apply(attackKey, BattleKeyType::Attack);
      apply(skillKey, BattleKeyType::Skill);
      // The charge starts in the tick of the first attack input, after that input is applied.
      // `attackKey` must not be empty when `charges` is set.
      if (charges && tick == attackKey.begin()->first) player.ChangeStateByName("StoragePre");
      // The event comes after the inputs of its tick and before the world moves on, so a key
      // released in tick 10 is already up when an event of tick 10 happens.
      if (tick == eventTick && event) event(player);
      Tick();
      // Overwritten after each tick of the attack, so what remains is the last frame seen before
      // the state was left.
      if (const auto* const attack = engine::As<AttackStateEx>(player.GetCurrentState()))
        lastFrames[attack->name] = attack->curAnimFrame;
    }
    engine::ObjectPool::Find(PoolKey::CREATURE)->Despawn(player.GetSceneObject());
    return attacks;
  }
  // Makes the first or last skill of each held weapon its attack and gives it the current
  // `ammoCost`. A weapon must have at least one skill, as the index is not checked; with exactly
  // one, both choices are the same.
  static void InitSkills(const Player& player) {
    std::vector<Weapon*> held;
    player.GetComponent<CharacterCustomization>()->GetAllWeapon(held);
    for (Weapon* const weapon : held) {
      weapon->InitSkills();
      weapon->attackSkillData = weapon->weaponSkills[beginsWithLast ? weapon->weaponSkills.size() - 1 : 0];
      weapon->attackSkillData->ammoCost = ammoCost;
    }
  }
  // An Event is a plain function pointer and cannot capture, so the weapon's id is a template
  // argument. The callback repeats InitSkills because a weapon that arrives now missed the call in
  // Attacks.
  template <int32_t kWeapon>
  static void Pick(Player& player) {
    WeaponManager::GetWeapon(1, kWeapon, 5000, [&] { InitSkills(player); });
  }
  static constexpr int kChange = 10;
  // Attacks reads these three when it runs, so a test changes them before the call.
  static inline int eventTick = kChange;
  static inline int32_t ammoCost = 1;         // of an attack
  static inline bool beginsWithLast = false;  // whether the last skill of a weapon is its attack

  std::map<std::string, int32_t> lastFrames;  // of each attack's animation
  // Declared before the references to its templates, so it is destroyed after them.
  digest::SampleContent content;
  engine::Ref<engine::SceneObject> hero, wolf, shadow;
};

}  // namespace

// The pools of earlier fights make no difference.
TEST_F(FightTest, EveryFightGoesTheSameWayAgain) {
  engine::LogCapture log;
  constexpr uint32_t kFights = 30;
  std::vector<std::vector<std::string>> courses;
  for (uint32_t i = 0; i < kFights; ++i) courses.push_back(Fight(i));
  // If the number made no difference, the comparison below would prove little.
  EXPECT_NE(courses[0], courses[1]);
  // Going backwards gives the fights other predecessors than before: fight 0 began with fresh
  // pools and now comes last. The body sees 29 down to 0, as the test is made before the
  // decrement.
  for (uint32_t i = kFights; i-- > 0;) {
    const auto again = Fight(i);
    // The sizes must match first, since the loop indexes both courses by the same line.
    ASSERT_EQ(again.size(), courses[i].size()) << i;
    for (size_t line = 0; line < again.size(); ++line) ASSERT_EQ(again[line], courses[i][line]) << i;
  }
  for (const auto& line : log.Lines()) ASSERT_NE(line.level, engine::LogLevel::Error) << line.text;
}

TEST_F(FightTest, ADeadPlayerWhoGetsNewDataWaitsForHisRevival) {
  // The faction is what differs between the calls, so it shows that new data was taken even though
  // the player stays dead.
  const auto data = [](int32_t faction) {
    return Run("return {playerID = 1, maxHP = 1500, faction = " + std::to_string(faction) + "}")
        .As<engine::ScriptTable>();
  };
  Player& player = Spawn<Player>(PoolKey::CREATURE, hero, V(0, 0, 0));
  players = {&player};
  player.Initialize(data(1), {});
  Tick(2);
  player.Kill(false);
  // New data comes once right after the death, at 1 tick, and once long after it, at 61 ticks.
  for (const int32_t ticks : {1, 60}) {
    Tick(ticks);
    player.Initialize(data(2), {});
    EXPECT_TRUE(player.isDead);
    EXPECT_EQ(player.curHP(), 0);
    EXPECT_EQ(player.faction(), 2);
  }
  player.RelivePlayer(false);
  Tick(60);
  EXPECT_EQ(player.curHP(), 1500);
  EXPECT_EQ(StateOf(player), "Idle");

  player.Kill(false);
  // Out of the arena's list, the same Initialize call has to bring a dead player to life, where
  // above it left him dead.
  RemoveCharacter(player);
  player.Initialize(data(1), {});
  Tick(60);
  EXPECT_FALSE(player.isDead) << "who joins a match begins alive";
  EXPECT_EQ(player.curHP(), 1500);
  EXPECT_EQ(StateOf(player), "Idle");
}

TEST_F(FightTest, ATapIsOneAttackWhateverHappensBesideIt) {
  auto& scroll = world.CreateBlank("BoarScroll").AddComponent<Scroll>();
  CustomizationData kept;
  kept.head = {"", "BoarScroll", &scroll.GetSceneObject(), nullptr};
  kept.body = {"", "BoarStates", &content.Template("BoarStates"), nullptr};
  PlayerResourceCache::RegisterCache(98, kept);
  // Each case pairs the weapons at the start with something that happens in tick 10. The name only
  // serves the failure message.
  const struct {
    const char* name;
    std::vector<int32_t> weapons;
    Event event;
  } cases[] = {{"a change to the bow", {1, 2}, ChangeWeapon},
               {"a change to the sword", {2, 1}, ChangeWeapon},
               {"a blow on a swordsman", {1}, [](Player& player) { player.ChangeStateByName("Injury"); }},
               {"a blow on an archer", {2}, [](Player& player) { player.ChangeStateByName("Injury"); }},
               {"a blow on a boxer", {}, [](Player& player) { player.ChangeStateByName("Injury"); }},
               {"the first weapon", {}, Pick<1>},
               {"the first weapon, a bow", {}, Pick<2>},
               {"a second weapon", {1}, Pick<2>},
               {"a bow for the sword", {1, 1}, Pick<2>},
               {"a sword for the bow", {2, 2}, Pick<1>},
               {"a scroll",
                {1},
                [](Player&) { ScrollManager::BuyMount(1, 1, [] { ScrollManager::InitScrollSkills(1); }); }},
               {"new data", {1}, [](Player& player) {
                  player.Initialize(
                      Run("return {playerID = 1, faction = 2, maxHP = 1500}").As<engine::ScriptTable>(), {});
                }}};
  // Attacks passes the cost on through InitSkills. The last value is 1, so the static is left as
  // it began.
  for (const int32_t cost : {0, 1}) {
    ammoCost = cost;
    for (const auto& one : cases) {
      // A fighter without a weapon whirls.
      SkillDataManager::ResetPlayerSkillCache(
          1, Run(one.weapons.empty() ? "return {attackIDs = {{skillID = 201, level = 1, isAttack = 1}}}"
                                     : "return {attackIDs = {{skillID = 101, level = 1, isAttack = 1}}}")
                 .As<engine::ScriptTable>());
      // Presses run from tick 4 to 12 and releases up to 6 ticks later, which makes 63 taps per
      // case and cost. Some end before the event in tick 10, some span it and some begin after it.
      for (int press = kChange - 6; press <= kChange + 2; ++press) {
        for (int release = press; release <= press + 6; ++release) {
          // For a press and release in tick 7 the KeyDown comes first in the map, so erasing the
          // first entry leaves {7, KeyUp} alone.
          Inputs tap = {{press, BattleKeyState::KeyDown}, {release, BattleKeyState::KeyUp}};
          // Of two states that leave in the same frame only the newer one is sent.
          if (press == release) tap.erase(tap.begin());
          EXPECT_THAT(Attacks(one.weapons, tap, {}, one.event), testing::SizeIs(1))
              << one.name << " with cost " << cost << ", pressed in " << press << ", released in " << release;
        }
      }
    }
  }
}

TEST_F(FightTest, AHeldStickAttacksOnWithAWeaponThatArrives) {
  const Inputs held = {{0, BattleKeyState::KeyDown}, {60, BattleKeyState::KeyUp}};
  // The measure for the runs below: the same hold with nothing happening beside it.
  const size_t strikes = Attacks({1}, held).size();
  EXPECT_GT(strikes, 2u);
  // Moves the event from tick 10 to 25, still well inside the hold from 0 to 60.
  const engine::Scoped late(eventTick, 25);
  EXPECT_GE(Attacks({1}, held, {}, Pick<2>).size(), strikes) << "a second weapon";
  EXPECT_GE(Attacks({2, 2}, held, {}, Pick<1>).size(), 2u) << "a sword for the bow";
  // The only press was in tick 0, before the change, so the new weapon must not strike on from it
  // and the count falls short of the undisturbed one.
  EXPECT_LT(Attacks({1, 1}, held, {}, ChangeWeapon).size(), strikes) << "a change needs another press";
}

TEST_F(FightTest, AChargeThatIsHeldBreaksOffWhenTheWeaponChanges) {
  const auto down = BattleKeyState::KeyDown, up = BattleKeyState::KeyUp;
  // A finger that aims sends its press again.
  Inputs keys = {{5, down}, {kChange + 1, down}, {kChange + 3, up}};
  // The charge starts in tick 5 and the change comes in tick 10. Neither the repeated press in 11
  // nor the release in 13 may begin an attack.
  EXPECT_THAT(Attacks({2, 1}, keys, {}, ChangeWeapon, true), testing::IsEmpty());
  // A fresh tap in ticks 15 and 16, after the old touch has ended, must work again and strikes
  // once with the sword.
  keys.insert({{kChange + 5, down}, {kChange + 6, up}});
  EXPECT_THAT(Attacks({2, 1}, keys, {}, ChangeWeapon, true), testing::ElementsAre("Attack1"));
}

TEST_F(FightTest, AChargeThatBeginsAfterAStrikeOfTheSameTouchEndsWithItsShot) {
  const auto charge = [](Player& player) { player.ChangeStateByName("StoragePre"); };
  // With its last skill as its attack, the bow opens with Attack1 instead of the BowShot that it
  // begins with otherwise.
  const engine::Scoped strikesFirst(beginsWithLast, true);
  // One touch lasts from tick 5 to 18, and the charge begins within it in tick 10. The release
  // must fire that charge once and add no further strike.
  EXPECT_THAT(Attacks({2, 1}, {{kChange - 5, BattleKeyState::KeyDown}, {kChange + 8, BattleKeyState::KeyUp}},
                      {}, charge),
              testing::ElementsAre("Attack1", "BowShot"));
}

TEST_F(FightTest, ASkillReleasedDuringAnAttackFollowsItsLastBlow) {
  const auto down = BattleKeyState::KeyDown, up = BattleKeyState::KeyUp;
  // `lastBlow` is the least animation frame that the attack must reach before the skill takes
  // over. The order of names alone would also pass if the skill cut the attack short.
  const auto test = [&](int32_t weapon, const std::string& attack, int32_t lastBlow) {
    // The skill key goes down in tick 4, when the attack key is released, and up in tick 6, while
    // the attack is still meant to be running.
    EXPECT_THAT(Attacks({weapon}, {{3, down}, {4, up}}, {{4, down}, {6, up}}),
                testing::ElementsAre(attack, "Whirlwind"));
    EXPECT_GE(lastFrames[attack], lastBlow);
  };
  test(1, "Attack1", 10);
  test(2, "BowShot", 5);
}

}  // namespace battle
