/*
 * Follows monsters and puppets through their lives: taken from a pool, given values from tables,
 * hurt, killed and returned. The fixture fills the static data managers, prepares a template and a
 * shared spawn description, and overrides the Arena's hooks to record fighters and drops. A test
 * adjusts that description, calls Spawn and acts on the monster, then compares the records, which
 * keep repeats and so reveal an event that happens twice. Effect players and views enrol
 * themselves as the current one for as long as they live, so they must be created before the
 * monster that uses them.
 */
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/actors/Monster.h"
#include "battle/actors/MonsterPlayer.h"
#include "battle/actors/Puppet.h"
#include "battle/actors/Types.h"
#include "battle/data/AttackInfo.h"
#include "battle/data/LandedHit.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/PuppetData.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/FactionManager.h"
#include "core/MessengerEvents.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the network ID of each monster reported lost, in order and with repeats, so a second
// report of the same loss shows as a second entry.
class ArenaSource final : public MonsterSource {
 public:
  static void Describe(engine::TypeBuilder<ArenaSource>& type) {
    type.Name("Test.ArenaSource").Base<MonsterSource>();
  }
  void OnMonsterDead(IMonster& monster) override { lost.push_back(monster.GetNetworkID()); }
  std::vector<int32_t> lost;
};

// Visual effects that finish loading only when the test calls their callbacks.
class SlowEffects final : public EffectPlayer {
 public:
  // Becomes the current effect player on construction and gives up the place on destruction, so it
  // has to stand before the first spawn of a test.
  SlowEffects() { current = this; }
  ~SlowEffects() override { current = nullptr; }
  // Nothing is shown yet; the callback is kept and never removed, which lets a test call the same
  // one several times, even after its monster has gone.
  void Play(const BaseFX&, engine::SceneObject&, ReadyCallback ready) override {
    waiting.push_back(std::move(ready));
  }
  void Stop(const PlayedFX& played) override { stopped.push_back(played.instance->GetName()); }
  // Returns no handle, so nothing here makes the object visible again later.
  std::shared_ptr<void> Hide(const PlayedFX& played) override {
    played.instance->SetActive(false);
    return nullptr;
  }
  std::vector<ReadyCallback> waiting;
  std::vector<std::string> stopped;
};

// A health bar that records the last health it was given.
class ArenaBar final : public HeadInfo {
 public:
  static void Describe(engine::TypeBuilder<ArenaBar>& type) { type.Name("Test.ArenaBar").Base<HeadInfo>(); }
  void Load() override {}
  void SetName(const std::string&) override {}
  void SetTitleName(const std::string&) override {}
  void SetHeadIcon(const std::string&) override {}
  void SetLevel(int32_t) override {}
  void SetHP(double current, double, FightableCharacter&) override { health = current; }
  void SetTP(double, double) override {}
  void SetResilience(double, double) override {}
  // The opening animation comes down to activating the object, which is what the tests read to
  // tell whether the bar is shown.
  void StartOpenAnimation(float, std::string_view) override { GetSceneObject().SetActive(true); }
  double health = 0;
};

// A view that only finds health bars; its other methods do nothing or return null. It is the
// current view while it exists, so the tests of bars hold one until their end.
class ArenaView final : public CharacterView {
 public:
  ArenaView() { current = this; }
  ~ArenaView() override { current = nullptr; }
  void OnDamaged(FightableCharacter&) override {}
  HeadEffects* GetHeadEffects(FightableCharacter&, bool) override { return nullptr; }
  HeadInfo* GetLoadedHeadInfo(engine::SceneObject& object) override {
    return object.GetComponent<HeadInfo>();
  }
  std::shared_ptr<void> Cloak(engine::SceneObject&, int32_t, const std::string&, float) override {
    return nullptr;
  }
  void CastShadows(engine::SceneObject&, bool) override {}
  void AddMiniMapMark(FightableCharacter&) override {}
  void ListenClick(engine::SceneObject&, std::function<void()>) override {}
};

// Owns the tables, the pool, the source and the template that the tests share. The info member is
// read at each Spawn, so a change to it affects later monsters only.
class MonsterTest : public Arena {
 protected:
  MonsterTest() {
    VTPackSystem::RegisterTypes();
    RegisterActorTypes();
    engine::AddTypes<ArenaSource, ArenaBar>();
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
    using M = MonsterDataManager;
    M::InitMonsterBaseFXConfigs(Table("{{configID = 'aura', fxName = 'Aura'}}"));
    // The rows are joined by their keys: the tag 'A' leads to the health and attack rows below,
    // 'aura' to the effect above, and 401 to a skill that one test defines itself.
    M::InitMonsterData(
        Table("{{monsterID = 7, tag = 'A', name = 'Boar', baseFXConfigs = 'aura', skillIDs = '401', fxScale "
              "= '2'}}"));
    // Only level 1 has a value, so a monster of another level can't be set up.
    M::InitMonsterDataHP(Table("{{tag = 'A', level1 = 1000}}"));
    M::InitMonsterDataAttack(Table("{{tag = 'A', level1 = 101}}"));
    M::InitMonsterSkillData(
        Table("{{monsterID = 7, stateName = 'Bite', statusEffects = '5~1~Slow;5~0~Stun'}}"));
    pool = &engine::ObjectPool::Create(PoolKey::MONSTER);
    source = &world.CreateObject("Source").AddComponent<ArenaSource>();
    Monster& original = MakeFighter<Monster>("Boar");
    // Set on the template before any spawn, so the copies carry it.
    original.furyInfo.attackFactor = 1.5f;
    AddState<ArenaIdle>(original, "Idle", 20, "Loop");
    boar = &original.GetSceneObject();
    info.monsterID = 7;
    info.networkID = 31;
    info.level = 1;
    info.faction = 5;
    info.foodSpawnInfos = {{1, 2}};
  }
  // The tables are static and would otherwise still be there for the next test.
  ~MonsterTest() override { MonsterDataManager::Clear(); }

  // Takes a copy from the pool and sets it up from the current info. The result of Init is
  // dropped, so a test that expects a failure has to take these steps itself.
  Monster& Spawn(const MonsterBonusInfo& bonus = {}) {
    auto& monster = *pool->Spawn(boar.Get())->GetComponent<Monster>();
    monster.Init(*source, info, bonus);
    return monster;
  }

  // The cast is unchecked, so whatever is passed here must be a FightableCharacter.
  void AddCharacter(Character& character) override {
    fighters.emplace_back(static_cast<FightableCharacter*>(&character));
  }
  void RemoveCharacter(Character& character) override {
    std::erase(fighters, static_cast<FightableCharacter*>(&character));
  }
  // Records the first food only and needs at least one, since front() is undefined on an empty
  // span.
  void MonsterDropFood(FightableCharacter&, std::span<const FoodSpawnInfo> foods, const LVector3&) override {
    drops.push_back(foods.front().foodID);
  }
  // Noted as -1, to tell room rewards apart from food IDs in the same list.
  void DropRoomRewards(const RoomRewardData&, engine::Vector3) override { drops.push_back(-1); }

  engine::Ref<engine::ObjectPool> pool;
  engine::Ref<ArenaSource> source;
  engine::Ref<engine::SceneObject> boar;
  MonsterSpawnInfo info;
  std::vector<int32_t> drops;
};

}  // namespace

// The bonus counts in ten-thousandths of the table's health and fractions are cut off: 2500 gives
// 1000 + 250 = 1250, and -3333 gives 666.7, so 666. At -10000 nothing would be left, but a monster
// keeps at least 1.
TEST_F(MonsterTest, TheTablesAndTheRoomsDifficultyMakeItsValues) {
  const struct {
    int32_t raw;
    int32_t maxHP;
  } cases[] = {{0, 1000}, {2500, 1250}, {-3333, 666}, {-10000, 1}};
  for (const auto& c : cases) {
    Monster& monster = Spawn({LFloat::FromRaw(c.raw), {}, {}, {}});
    EXPECT_EQ(monster.maxHP(), c.maxHP) << c.raw;
    EXPECT_EQ(monster.curHP(), c.maxHP) << c.raw;
    EXPECT_EQ(monster.faction(), 5);
    // Returned before the next case, so the pool can hand out the same object again and values
    // left from one case would show in the next.
    pool->Despawn(monster.GetSceneObject());
  }
  Monster& monster = Spawn();
  EXPECT_EQ(monster.attack(), 101);
  monster.EnableFuryMode(true);
  // 101 * 1.5 = 151.5, cut down to 151; the odd attack value makes the rounding visible.
  EXPECT_EQ(monster.attack(), 151);
}

TEST_F(MonsterTest, ItShowsItsFuryWhileItHasTheStatus) {
  engine::AddTypes<engine::SkinnedMeshRenderer>();
  const auto skin = engine::Material::Make(nullptr);
  const auto fury = engine::Material::Make(nullptr);
  fury->name = "Fury";
  settings->monsterOptions.monsterFuryMaterial = fury.get();
  // The renderer goes onto the template before Spawn, so the monster is created with it.
  boar->AddComponent<engine::SkinnedMeshRenderer>().SetMaterial(skin.get());
  Monster& monster = Spawn();
  const auto looksFurious = [&] { return monster.bodyMesh->GetSharedMaterials().front() == fury.get(); };
  monster.AddStatus(CharacterStatusMask::Furious);
  EXPECT_TRUE(looksFurious());
  // Another status stays on while the fury ends, so the look must follow its own flag and not
  // whether any status is left.
  monster.AddStatus(CharacterStatusMask::Confusing);
  monster.RemoveStatus(CharacterStatusMask::Furious);
  EXPECT_FALSE(looksFurious());
  monster.AddStatus(CharacterStatusMask::Furious);
  pool->Despawn(monster.GetSceneObject());
  // Despawned while still furious: without a reset, the object's next life would begin in the fury
  // material.
  EXPECT_FALSE(looksFurious());
}

TEST_F(MonsterTest, ItDiesOnceAndGoesBackToItsPool) {
  Monster& monster = Spawn();
  Player& player = AddPlayer("Player", V(1, 0, 0), 1);
  // Whoever hears of a loss may add another.
  struct Finisher : engine::Component {
    static void Describe(engine::TypeBuilder<Finisher>& type) {
      type.Name("Test.Finisher").Base<Component>();
    }
    // Stores the monster and subscribes to its event in one expression; OnLoss relies on the
    // stored reference.
    void Follow(Monster& m) { Listen((monster = &m)->onHPChanged, &Finisher::OnLoss); }
    void OnLoss(ChangeStatus, int32_t) {
      if (!monster->isDead) monster->Kill(true);
    }
    engine::Ref<Monster> monster;
  };
  engine::AddTypes<Finisher>();
  world.CreateObject("Finisher").AddComponent<Finisher>().Follow(monster);
  // Takes exactly the full health, so the blow is deadly by itself, besides the listener's Kill.
  monster.ChangeHP(-1000, &player, ChangeStatus::None, {}, true);
  EXPECT_TRUE(monster.isDead);
  // The room reward comes first and then the food, each once in spite of the two ways to die.
  EXPECT_THAT(drops, ElementsAre(-1, 1));
  EXPECT_THAT(source->lost, ElementsAre(31));
  // Ends the death state by hand. This returns the object to its pool, and the source must not
  // hear of the loss a second time.
  monster.OnDeadStateEnd();
  EXPECT_FALSE(pool->IsSpawned(&monster.GetSceneObject()));
  EXPECT_THAT(source->lost, ElementsAre(31));
  EXPECT_THAT(fighters, ElementsAre(engine::Ref<FightableCharacter>(&player)));
}

// The source is told even though nothing killed the monster, so a count of the living kept from
// these reports stays right.
TEST_F(MonsterTest, AReturnedMonsterCountsAsDead) {
  pool->Despawn(Spawn().GetSceneObject());
  EXPECT_THAT(source->lost, ElementsAre(31));
}

TEST_F(MonsterTest, OneBarServesBossAfterBoss) {
  const ArenaView view;
  auto& bar = world.CreateObject("Bar").AddComponent<ArenaBar>();
  Monster& first = Spawn();
  first.SetHeadInfo(&bar.GetTransform(), false);
  first.Kill(false);
  info.networkID = 32;
  Monster& second = Spawn();
  second.SetHeadInfo(&bar.GetTransform(), false);
  second.ShowHeadInfo(true);
  // The first boss goes back to the pool after the second has taken the bar; its leaving must not
  // hide what now belongs to another.
  pool->Despawn(first.GetSceneObject());
  EXPECT_TRUE(bar.GetSceneObject().IsActiveSelf());

  info.networkID = 33;
  // This monster was given no bar. If it is the first boss's object again and still held the old
  // link, the bar would show 999.
  Spawn().ChangeHP(-1, nullptr, ChangeStatus::None);
  EXPECT_EQ(bar.health, 1000);
  pool->Despawn(second.GetSceneObject());
  // The bar closes when the boss that holds it leaves.
  EXPECT_FALSE(bar.GetSceneObject().IsActiveSelf());
}

TEST_F(MonsterTest, OneBarShowsOnlyTheLatestOfTwoLivingBosses) {
  const ArenaView view;
  auto& bar = world.CreateObject("Bar").AddComponent<ArenaBar>();
  Monster& first = Spawn();
  first.SetHeadInfo(&bar.GetTransform(), false);
  info.networkID = 32;
  Monster& second = Spawn();
  second.SetHeadInfo(&bar.GetTransform(), false);
  second.ShowHeadInfo(true);
  // The first boss drops to 700, but the second holds the bar, which must go on showing 1000.
  first.ChangeHP(-300, nullptr, ChangeStatus::None);
  EXPECT_EQ(bar.health, 1000);
  second.Kill(false);
  EXPECT_FALSE(bar.GetSceneObject().IsActiveSelf());
  // Showing the first boss again gives it back the bar with its present health, including the loss
  // that was not displayed.
  first.ShowHeadInfo(true);
  EXPECT_EQ(bar.health, 700);
}

TEST_F(MonsterTest, OneWithoutATableLeavesAgain) {
  engine::LogCapture log;
  // The health and attack tables stop at level 1, so Init finds no values.
  info.level = 9;
  auto& monster = *pool->Spawn(boar.Get())->GetComponent<Monster>();
  EXPECT_FALSE(monster.Init(*source, info, {}));
  EXPECT_TRUE(log.Contains("Cannot find config for monster [7] - level [9]"));
  // A failed Init returns the monster by itself and leaves no entry among the fighters; the caller
  // has nothing to undo.
  EXPECT_FALSE(pool->IsSpawned(&monster.GetSceneObject()));
  EXPECT_THAT(fighters, IsEmpty());
}

TEST_F(MonsterTest, ItsSkillsGiveTheirEffectsAtTheirFrame) {
  Monster& monster = Spawn();
  // The two numbers are the frames before and after a step. Bite's effects are set at frame 5, so
  // the step from 4 to 5 gives them and the step from 5 to 6 doesn't give them again.
  EXPECT_TRUE(monster.GenerateStatusEffectByStateName("Bite", 0, 4, 5, monster));
  EXPECT_FALSE(monster.GenerateStatusEffectByStateName("Bite", 0, 5, 6, monster));
  EXPECT_FALSE(monster.GenerateStatusEffectByStateName("Kick", 0, 4, 5, monster));
}

// A plain hit does 101 attack - 1 defence = 100. The skill's efficiency of 20000 doubles that to
// 200 and sends the victim into Injury. The skill is found by its ID or, when the ID is 0, by the
// name of the attacker's state; Kick with ID 0 finds none.
TEST_F(MonsterTest, ItsSkillsHurtPushAndChangeWhomTheyHit) {
  SkillDataManager::InitBasicData(Table("{{skillID = 401, stateName = 'Bite'}}"));
  SkillDataManager::InitInitiativeData(
      Table("{{skillID = 401, level = 1, effectIDs = '4', efficiencies = {20000}}}"));
  SkillDataManager::InitAttackEffectItems(Table("{{effectID = 4, nextStateName = 'Injury'}}"));
  Monster& monster = Spawn();
  Player& victim = AddPlayer("Victim", V(0, 0, 1), 1);
  AddState<ArenaIdle>(victim, "Idle", 20, "Loop");
  AddState<ArenaIdle>(victim, "Injury", 20, "Loop");
  victim.playerData.maxHP = 1000;
  victim.playerData.defence = 1;
  // Keeps parrying out of the sums; OnCreated is called after the value has changed.
  victim.GetComponent<Damage>()->parry.parryAngle = LFloat::zero;
  victim.GetComponent<Damage>()->OnCreated();
  const struct {
    int32_t skillID;
    const char* state;
    int32_t damage;
    const char* after;
  } cases[] = {{0, "Kick", 100, "Idle"}, {0, "Bite", 200, "Injury"}, {401, "Kick", 200, "Injury"}};
  for (const auto& c : cases) {
    // Each case starts again from Idle and full health, as an Injury left from the case before
    // would pass for a new one.
    Enter(victim, "Idle");
    victim.curHP(1000);
    AttackInfo hit;
    hit.skillID = c.skillID;
    hit.stateName = c.state;
    std::optional<DamageResult> result;
    // The result is dereferenced next, so the test has to stop if the hit was refused.
    ASSERT_TRUE(victim.GetComponent<Damage>()->OnAttacked(
        {hit, monster, *monster.GetComponent<CharacterAttackController>(), {}, {}}, result));
    EXPECT_EQ(result->damage, c.damage) << c.state;
    EXPECT_EQ(StateOf(victim), c.after) << c.state;
  }
}

TEST_F(MonsterTest, EffectsThatComeTooLateEnd) {
  SlowEffects effects;
  Monster& monster = Spawn();
  ASSERT_EQ(effects.waiting.size(), 1u);
  engine::SceneObject& early = world.CreateObject("Early");
  effects.waiting[0]({&early, 1});
  // An effect that is already playing is hidden at once, while one that arrives later must be
  // hidden on arrival.
  monster.EnableBaseFXs(false);
  EXPECT_FALSE(early.IsActiveSelf());
  // Loaded only while the monster's effects are hidden.
  engine::SceneObject& hidden = world.CreateObject("Hidden");
  effects.waiting[0]({&hidden, 1});
  EXPECT_FALSE(hidden.IsActiveSelf());
  pool->Despawn(monster.GetSceneObject());
  Spawn();
  // This callback belongs to the first life. Though a new monster is out by now, perhaps in the
  // same object, the effect must be stopped and not handed to it.
  effects.waiting[0]({&world.CreateObject("Late"), 2});
  EXPECT_THAT(effects.stopped, ElementsAre("Late"));
}

// Neither nearness nor being the own player decides. Dead is closest at 1 but is passed over, and
// Self stands at 2 and is the own player, yet Living at 9 is locked.
TEST_F(MonsterTest, AllLockTheSamePlayer) {
  Monster& monster = Spawn();
  AddPlayer("Dead", V(1, 0, 0), 1).isDead = true;
  Player& living = AddPlayer("Living", V(9, 0, 0), 1);
  Player& self = AddPlayer("Self", V(2, 0, 0), 1);
  battleValues.selfPlayerID = self.playerID();
  core::Messenger::Broadcast(MessengerEvents::LOCK_PLAYER_AS_OPPONENT);
  EXPECT_EQ(monster.lockedOpponent(), &living);
}

TEST_F(MonsterTest, APlayerActsAsAMonster) {
  Player& player = AddPlayer("Hero", V(0, 0, 0), 1);
  auto& monster = player.GetSceneObject().AddComponent<MonsterPlayer>();
  engine::ScriptTable args;
  MonsterDataManager::setupMonsterPlayer = [&](engine::SceneObject*, engine::ScriptTable given) {
    // Keeps the table for the checks below and fills the player's data from it in the same step.
    player.playerData.From(args = given);
  };
  ASSERT_TRUE(monster.Init(*source, info, {}));
  // Shows that Init called the hook; the later checks read from this table.
  ASSERT_TRUE(args);
  // The single '2' in the monster's row applies to all three axes.
  EXPECT_EQ(player.fxScale(), engine::Vector3(2, 2, 2));
  EXPECT_EQ(CommonExtern::GetInt(args, "maxHP"), 1000);
  EXPECT_EQ(CommonExtern::GetString(args, "name"), "Boar");
  EXPECT_TRUE(CommonExtern::GetBoolean(args, "isMonster"));
  player.curHP(10);
  player.Kill(true);
  // Only the room reward falls. The spawn description lists food too, which a Monster drops but a
  // player acting as one doesn't.
  EXPECT_THAT(drops, ElementsAre(-1));
  EXPECT_THAT(source->lost, ElementsAre(31));
}

// ---- Puppets

TEST_F(MonsterTest, APuppetHasAPartOfItsOwnersStrengthAndStaysOnItsSide) {
  Player& owner = AddPlayer("Owner", V(0, 0, 0), 3);
  owner.playerData.maxHP = 1000;
  PuppetData data;
  data.puppetID = 4;
  data.hpOfOwner = 0.333f;
  data.attackOfOwner = 0.55f;
  // Makes, places and sets up a new puppet. The flag says whether it dies with its owner, and the
  // last argument is the state that summoned it.
  const auto summon = [&](FightableCharacter& by, bool dies) {
    Puppet& puppet = MakeFighter<Puppet>("Puppet");
    world.Place(puppet.GetSceneObject());
    puppet.Setup(&data, &by, dies, "Summon");
    return engine::Ref<Puppet>(&puppet);
  };
  const auto puppet = summon(owner, false);
  // 1000 * 0.333 = 333; the side is taken from the owner as well.
  EXPECT_EQ(puppet->maxHP(), 333);
  EXPECT_EQ(puppet->attack(), 5);
  EXPECT_EQ(puppet->faction(), 3);
  // Those of a puppet belong to its owner.
  const auto follower = summon(*puppet, true);
  // Ownership doesn't form a chain: a follower summoned by a puppet is counted under the player,
  // who now has two.
  EXPECT_EQ(follower->GetOwner(), &owner);
  EXPECT_EQ(owner.GetSubordinateCount(), 2);

  struct Ear : engine::Component {
    static void Describe(engine::TypeBuilder<Ear>& type) { type.Name("Test.Ear").Base<Component>(); }
    void Follow(Player& player) { Listen(player.onAttacking, &Ear::OnHit); }
    void OnHit(const FightContext& context) { states.push_back(context.selfState); }
    std::vector<std::string> states;
  };
  engine::AddTypes<Ear>();
  Ear& ear = world.CreateObject("Ear").AddComponent<Ear>();
  ear.Follow(owner);
  // The puppet's hit is announced through its owner's event, under the state that summoned the
  // puppet, not under the puppet's own Bite.
  puppet->OnAttacking({.attacker = *puppet, .defender = owner, .attackStateName = "Bite"});
  EXPECT_THAT(ear.states, ElementsAre("Summon"));

  owner.curHP(10);
  owner.Kill(true);
  // Only the follower was set up to die with its owner, so the other puppet lives on.
  EXPECT_FALSE(puppet->isDead);
  EXPECT_TRUE(follower->isDead);
  // The server's answer may come after the death.
  EXPECT_FALSE(summon(owner, false)->isDead);
  // Setting up such a puppet for an owner who is already dead kills it at once, as it can't hear
  // of a death that has passed.
  EXPECT_TRUE(summon(owner, true)->isDead);

  // The owner's object becomes somebody else.
  engine::ObjectPool& creatures = engine::ObjectPool::Create(PoolKey::CREATURE);
  owner.OnDespawned(creatures);
  owner.faction(8);
  // Once its owner is despawned, the puppet is its own owner and keeps side 3, whatever side the
  // old owner's object takes next.
  EXPECT_EQ(puppet->faction(), 3);
  EXPECT_EQ(puppet->GetOwner(), puppet.Get());
}

TEST_F(MonsterTest, APuppetSeesIntoGrassWhatItsOwnerSees) {
  Player& owner = AddPlayer("Owner", V(0, 0, 0), 3);
  Player& enemy = AddPlayer("Enemy", V(5, 0, 0), 4);
  Puppet& puppet = MakeFighter<Puppet>("Puppet");
  world.Place(puppet.GetSceneObject());
  const PuppetData data;
  puppet.Setup(&data, &owner, false, "");
  // Added by hand so that the puppet is among the fighters; it is on the owner's side and doesn't
  // raise the count.
  fighters.emplace_back(&puppet);
  CloakGrass& grass = world.CreateObject("Grass").AddComponent<CloakGrass>();
  const auto finds = [&] { return FactionManager::Instance->GetOpponentCount(&owner); };
  EXPECT_EQ(finds(), 1);
  // Alone in the grass the enemy is no longer found; it is found again when the owner enters the
  // same grass.
  grass.AddPlayerToGrass(enemy);
  EXPECT_EQ(finds(), 0);
  grass.AddPlayerToGrass(owner);
  EXPECT_EQ(finds(), 1);
}

}  // namespace battle
