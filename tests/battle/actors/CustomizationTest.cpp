#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/Types.h"
#include "battle/actors/WeaponManager.h"
#include "battle/combat/states/HitBaseState.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/PlayerTriggers.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/LocalControls.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {
namespace {

using testing::ElementsAre;

// The attack button and the button that changes the weapon.
struct Buttons final : LocalControls {
  Buttons() { current = this; }
  ~Buttons() override { current = nullptr; }
  void Lock(bool) override {}
  void Stop() override {}
  void OnSelfPlayerInitialize(Player&, bool) override {}
  void OnSelfPlayerCastSkill(int32_t) override {}
  void ShowStorageTip() override {}
  void AllowStorageRotate() override {}
  void AmmoShark() override {}
  void OnChangeWeapon() override { showsMount = false; }
  void OnClearWeapon() override {}
  void BuyMount() override { showsMount = true; }
  void CallMount() override { showsMount = false; }
  void SetChangeWeaponEnable(bool enabled) override { canChange = enabled; }
  bool showsMount = false;
  bool canChange = false;
};

class CustomizationTest : public Arena {
 protected:
  CustomizationTest() {
    VTPackSystem::RegisterTypes();
    engine::RegisterSceneTypes();
    RegisterActorTypes();
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
    WeaponDataManager::InitWeaponDataMap(Table(
        "{{weaponID = 1, prefab = 'Sword', aiName = 'SwordAI'}, {weaponID = 2, prefab = 'Bow', aiName = "
        "'BowAI'}, {weaponID = 3, prefab = 'Lost'}}"));
    WeaponDataManager::InitWeaponAmmoDataMap(Table("{{weaponID = 1, ammo = 5}, {weaponID = 2, ammo = 9}}"));
    for (const char* const name : {"Sword", "Bow"}) {
      Keep(name, &world.CreateBlank(name).AddComponent<Weapon>().GetSceneObject());
      Keep(std::string(name) + "AI", MakeAI(name));
    }
    Player& original = MakeFighter<Player>("Hero");
    engine::SceneObject& object = original.GetSceneObject();
    AddState<ArenaIdle>(original, "Idle", 20, "Loop");
    AddState<ArenaIdle>(original, "Dead", 20, "Loop");
    object.GetComponent<AIBehaviors>()->statesGameObject = &object;
    object.AddComponent<engine::Animator>();
    auto& animation = object.AddComponent<engine::LayeredAnimation>();
    animation.m_Layers.resize(1);
    animation.m_PlayAutomatically = false;
    object.AddComponent<AIBehaviorManager>();
    object.AddComponent<CharacterCustomization>();
    hero = &object;
    pool = &engine::ObjectPool::Create(PoolKey::CREATURE);
    Spawn();
  }
  ~CustomizationTest() override {
    PlayerResourceCache::ClearAll();
    ClearItemTables();
  }

  bool IsInBattleRoom() const override { return inBattle; }
  void ChangeWeapon(int32_t playerID) override { WeaponManager::ChangeWeapon(playerID); }

  // Known from a player who wore it before.
  void Keep(const std::string& name, engine::SceneObject* original) {
    CustomizationData data;
    data.head.resName = name;
    data.head.prefab = original;
    PlayerResourceCache::RegisterCache(--lastOwner, data);
  }
  engine::SceneObject* MakeAI(const std::string& weapon) {
    engine::SceneObject& object = world.CreateBlank(weapon + "AI");
    auto& animation = object.AddComponent<AIAnimationState>();
    animation.name = "Loop";
    animation.length = LFloat::one;
    auto& state = object.AddComponent<ArenaIdle>();
    state.name = weapon + "Idle";
    state.animationStates = {&animation};
    auto& machine = object.AddComponent<AIBehaviors>();
    machine.statesGameObject = &object;
    machine.initialState = &state;
    return &object;
  }
  void Spawn(bool ticks = true) {
    player = pool->Spawn(hero.Get())->GetComponent<Player>();
    player->playerData.playerID = 7;
    player->playerData.maxHP = 100;
    player->curHP(100);
    model = player->GetComponent<CharacterCustomization>();
    fighters = {player};
    players = {player};
    player->InitController();
    if (ticks) Tick();
  }
  std::vector<std::string> States() const {
    std::vector<std::string> names;
    for (const auto& state : player->fsm()->states) names.push_back(state->name);
    return names;
  }
  void MakeScrolls() {
    ScrollDataManager::InitScrollDataMap(
        Table("{{scrollID = 4, prefab = 'Scroll', aiName = 'ScrollAI'},"
              " {scrollID = 5, prefab = 'Scroll', aiName = 'ScrollAI'}}"));
    Keep("Scroll", &world.CreateBlank("Scroll").AddComponent<Scroll>().GetSceneObject());
    Keep("ScrollAI", MakeAI("Scroll"));
  }
  // What shows of all that it holds.
  std::string Shown() const {
    std::string shown;
    const auto add = [&](const engine::Ref<engine::SceneObject>& part) {
      if (part && part->IsActiveSelf()) shown += part->GetName().substr(0, part->GetName().find('(')) + " ";
    };
    add(model->data.scroll.main);
    for (const WeaponInfo& info : model->data.weapons) add(info.main);
    return shown;
  }
  int32_t Held(int32_t slot) const {
    const Weapon* const weapon = model->GetWeapon(slot);
    return weapon ? weapon->weaponID : 0;
  }

  bool inBattle = true;
  int32_t lastOwner = 0;
  engine::AnimationClip clip;
  engine::Ref<engine::SceneObject> hero;
  engine::Ref<engine::ObjectPool> pool;
  engine::Ref<Player> player;
  engine::Ref<CharacterCustomization> model;
};

}  // namespace

TEST_F(CustomizationTest, ItIsWholeWithinTheCall) {
  int completed = 0;
  player->SetupComstomization({"", "", "", {1, 2}, 0}, [&] { ++completed; });
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(player->isBuilding());
  EXPECT_EQ(player->weapon, model->GetWeapon(0));
  EXPECT_EQ(Held(0), 1);
  EXPECT_EQ(Held(1), 2);
  EXPECT_EQ(StateOf(*player), "SwordIdle");
  EXPECT_THAT(States(), ElementsAre("Idle", "Dead", "SwordIdle", "BowIdle"));
  EXPECT_TRUE(model->data.weapons[0].main->IsActiveSelf());
  EXPECT_FALSE(model->data.weapons[1].main->IsActiveSelf());
}

// In the lobby only the first weapon shows.
TEST_F(CustomizationTest, OutsideBattlesItCallsBackToo) {
  inBattle = false;
  int completed = 0;
  player->SetupComstomization({"", "", "", {1, 2}, 0}, [&] { ++completed; });
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Held(0), 1);
  EXPECT_EQ(Held(1), 0);
}

// What no client has loaded comes within the call too, or each would have the states in another tick.
TEST_F(CustomizationTest, InARunningBattleNobodyWaitsForTheDisk) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(ResourceType::Equipment, "Axe", R"({"name": "Axe", "components": [{"type": "Weapon"}]})");
  bundles.Add(ResourceType::WeaponAI, "AxeAI", R"({"name": "AxeAI", "components": [
    {"type": "AIBehaviors", "fields": {"statesGameObject": "."}}, {"type": "LayeredAnimation"},
    {"type": "Test.ArenaIdle", "fields": {"name": "AxeIdle"}},
    {"type": "PlayerAnimationLoader", "fields": {"animationInfos": [{"careerID": 0, "animPrefab": "Moves"}]}}]})");
  bundles.Add(ResourceType::Animation, "Moves", R"({"name": "Moves"})");
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 4, prefab = 'Axe', aiName = 'AxeAI'}}"));
  int completed = 0;
  player->SetupComstomization({"", "", "", {4, 0}, 0}, [&] { ++completed; });
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(Held(0), 4);
  EXPECT_THAT(States(), testing::Contains("AxeIdle"));
}

// Each client has loaded something else before, and kept what its own player wore.
TEST_F(CustomizationTest, ABattleBeginsAlikeWhateverWasLoaded) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  bundles.game.battleRuns = false;
  bundles.Add(ResourceType::Animation, "Moves", R"({"name": "Moves"})");
  std::string weapons;
  const std::vector<int32_t> seconds = {0, 0, 2};
  for (size_t i = 0; i < seconds.size(); ++i) {
    const std::string name = "Axe" + std::to_string(i);
    bundles.Add(ResourceType::Equipment, name,
                R"({"name": ")" + name + R"(", "components": [{"type": "Weapon"}]})");
    bundles.Add(ResourceType::WeaponAI, name + "AI", R"({"name": ")" + name + R"(AI", "components": [
      {"type": "AIBehaviors", "fields": {"statesGameObject": ".", "initialState": {"object": ".", "component": 2}}},
      {"type": "Test.ArenaIdle", "fields": {"name": "AxeIdle"}},
      {"type": "PlayerAnimationLoader",
       "fields": {"animationInfos": [{"careerID": 0, "animPrefab": "Moves"}]}}]})");
    weapons += engine::Format("{{weaponID = {0}, prefab = '{1}', aiName = '{1}AI'}},", 10 + i, name);
  }
  WeaponDataManager::InitWeaponDataMap(Table("{" + weapons + "}"));
  for (size_t i = 0; i < seconds.size(); ++i) {
    for (const bool isLoaded : {false, true}) {
      SCOPED_TRACE(engine::Format("{0} {1}", i, isLoaded));
      world.DestroyNow(player->GetSceneObject());
      Spawn(false);
      player->playerData.aiEnabled = i == 1;
      const int32_t weapon = 10 + static_cast<int32_t>(i);
      std::vector<int32_t> held;
      player->SetupComstomization({"", "", "", {weapon, seconds[i]}, 0}, [&] { held = {Held(0), Held(1)}; });
      VTPackSystem::ResourceManager::Instance->CompleteForBattle();
      EXPECT_EQ(StateOf(*player), "AxeIdle");
      if (seconds[i] != 0) {
        EXPECT_THAT(held, ElementsAre(weapon, seconds[i]));
      }
      EXPECT_FALSE(player->isBuilding());
      Tick();
      EXPECT_EQ(StateOf(*player), "AxeIdle");
    }
  }
}

// Scripts may fail on one client alone.
TEST_F(CustomizationTest, AFailingScriptLeavesTheNewWeaponWhole) {
  int32_t got = 0;
  player->onGetWeapon.Add([&] { ++got; });
  const engine::LogCapture log;
  player->SetupComstomization({"", "", "", {1, 2}, 0}, [] { throw std::runtime_error("no hero"); });
  EXPECT_EQ(StateOf(*player), "SwordIdle");
  EXPECT_FALSE(player->isBuilding());
  EXPECT_TRUE(log.Contains("no hero"));
  script_slots::LuaFunctionHelper::GetWeaponStarLevel =
      [](int32_t, const engine::ScriptTable&) -> engine::Value { throw std::runtime_error("no star"); };
  WeaponManager::GetWeapon(7, 2, -1, [] { throw std::runtime_error("no shop"); });
  script_slots::LuaFunctionHelper::Clear();
  EXPECT_EQ(got, 1);
  EXPECT_EQ(StateOf(*player), "BowIdle");
  EXPECT_TRUE(log.Contains("no shop"));
}

TEST_F(CustomizationTest, WeaponsComeGoAndChange) {
  int calls = 0;
  const auto count = [&] { ++calls; };
  WeaponManager::GetWeapon(7, 1, -1, count);
  EXPECT_EQ(player->weaponCount, 1);
  {
    engine::LogCapture log;
    WeaponManager::ChangeWeapon(7);
    EXPECT_TRUE(log.Contains("has no other weapon"));
    EXPECT_EQ(Held(0), 1);
  }
  WeaponManager::PickWeapon(7, 2, 55, count);
  EXPECT_EQ(player->weaponCount, 2);
  WeaponManager::ChangeWeapon(7);
  EXPECT_EQ(player->weapon->weaponID, 2);
  EXPECT_EQ(player->weapon->slot, 0);
  EXPECT_EQ(StateOf(*player), "BowIdle");
  WeaponManager::ChangeWeapon(7);
  EXPECT_EQ(player->weapon->weaponID, 1);

  // What can't be had changes nothing.
  engine::LogCapture log;
  WeaponManager::EquipWeaponInSlot(7, 99, 0, count);
  WeaponManager::EquipWeaponInSlot(7, 3, 0, count);
  EXPECT_EQ(Held(0), 1);
  EXPECT_EQ(calls, 4);

  // A third takes the place of the first.
  player->weapon->ammo = 1;
  WeaponManager::PickWeapon(7, 2, 56, count);
  EXPECT_EQ(Held(0), 2);
  EXPECT_EQ(player->weaponCount, 2);

  WeaponManager::ClearPlayerWeapons(7);
  EXPECT_FALSE(player->weapon);
  EXPECT_FALSE(player->equipObj);
  EXPECT_EQ(Held(0) + Held(1), 0);
  Tick(3);
}

TEST_F(CustomizationTest, APickupGoesIntoTheEmptySlot) {
  for (const bool changes : {false, true}) {
    player->SetupComstomization({"", "", "", {0, 1}, 0}, {});
    player->weaponCount = 2;
    if (changes) WeaponManager::ChangeWeapon(7);
    WeaponManager::PickWeapon(7, 2, 55, {});
    EXPECT_EQ(Held(0) + Held(1), 3) << changes;
    EXPECT_EQ(player->weaponCount, 2) << changes;
    WeaponManager::ClearPlayerWeapons(7);
  }
}

TEST_F(CustomizationTest, APickupLeavesAWeaponThatScriptsPutIntoASlot) {
  for (const int32_t slot : {0, 1}) {
    WeaponManager::ClearPlayerWeapons(7);
    WeaponManager::EquipWeaponInSlot(7, 1, slot, {});
    WeaponManager::PickWeapon(7, 2, 55, {});
    EXPECT_EQ(Held(0) + Held(1), 3) << slot;
  }
}

TEST_F(CustomizationTest, WeaponsOfOneModelAreStillTwo) {
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 4, prefab = 'Sword', aiName = 'SwordAI'}}"));
  for (const int32_t weapon : {1, 4}) {
    WeaponManager::EquipWeaponInSlot(7, weapon, 0, {});
    EXPECT_EQ(Held(0), weapon);
    EXPECT_EQ(player->weapon->weaponData, WeaponDataManager::GetWeaponData(weapon));
  }
}

TEST_F(CustomizationTest, TheLastWishCountsNotTheLastToArrive) {
  VTPackSystem::BattleBundles bundles(world);
  bundles.game.battleRuns = false;  // none runs yet, so loads take their time
  bundles.Add(VTPackSystem::ResourceType::Equipment, "Lost",
              R"({"name": "Lost", "components": [{"type": "Weapon"}]})");
  for (const int32_t weapon : {1, 3, 1}) WeaponManager::EquipWeaponInSlot(7, weapon, 0, {});
  for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);
  EXPECT_EQ(Held(0), 1);
  WeaponManager::EquipWeaponInSlot(7, 3, 0, {});
  EXPECT_EQ(Held(0), 3);
}

// The bar that shows a refill goes as soon as there are shots again, whoever brought them.
TEST_F(CustomizationTest, ARefillEndsWithShotsThatComeAnotherWay) {
  WeaponDataManager::InitWeaponAmmoDataMap(
      Table("{{weaponID = 2, ammo = 9, recoverAmmoType = 3, recoverWaitTime = 30000,"
            " ammoRecoverInterval = 90000}}"));
  battleValues.selfPlayerID = 7;
  WeaponManager::EquipWeaponInSlot(7, 2, 0, {});
  float part = 0;
  core::Messenger::AddListener(
      MessengerEvents::ON_Player_Ammo_Recover,
      core::Callback<FightableCharacter*, float, float>(
          [&](FightableCharacter*, float value, float full) { part = value / full; }));
  for (const bool isOneShot : {true, false}) {
    player->weapon->AddAmmo(-9);
    for (int32_t i = 0; i < 10; ++i) player->weapon->DoUpdate();
    EXPECT_GT(part, 0);
    EXPECT_LT(part, 1);
    if (isOneShot) {
      player->weapon->RecoverInState(1);
    } else {
      WeaponManager::FillPlayerWeaponAmmo(7);
    }
    EXPECT_EQ(part, 1);
  }
}

TEST_F(CustomizationTest, AWeaponWithoutAnIntervalGetsNoSingleShots) {
  // By the way of refilling: the ammunition ten seconds after the last shot.
  const std::pair<int32_t, int32_t> cases[] = {{0, 0}, {1, 0}, {3, 9}};
  for (const auto& [way, ammo] : cases) {
    WeaponDataManager::InitWeaponAmmoDataMap(Table(engine::Format(
        "{{{{weaponID = 2, ammo = 9, recoverAmmoType = {0}, recoverWaitTime = 30000}}}}", way)));
    WeaponManager::ClearPlayerWeapons(7);
    WeaponManager::GetWeapon(7, 2, -1, {});
    player->weapon->AddAmmo(-4);
    Tick(200);
    EXPECT_EQ(player->weapon->ammo, 5) << way;
    player->weapon->AddAmmo(-5);
    Tick(200);
    EXPECT_EQ(player->weapon->ammo, ammo) << way;
  }
}

TEST_F(CustomizationTest, AWeaponGetsShotsWhileItsPlayerIsThrownButNotDuringOtherHits) {
  WeaponDataManager::InitWeaponAmmoDataMap(
      Table("{{weaponID = 2, ammo = 9, recoverAmmoType = 1, ammoRecoverInterval = 10000}}"));
  WeaponManager::GetWeapon(7, 2, -1, {});
  AddState<HitBaseState>(*player, "Thrown", 90);
  AddState<GotHitStateEx>(*player, "Hit", 90);
  for (const auto& [state, ammo] : {std::pair("Thrown", 2), {"Hit", 1}}) {
    Enter(*player, state);
    player->weapon->ammo = 1;
    for (int32_t i = 0; i < 30; ++i) player->weapon->DoUpdate();
    EXPECT_EQ(player->weapon->ammo, ammo) << state;
  }
}

// Skills interrupt the effect that doubles shots. It must go on although no refill tells when.
TEST_F(CustomizationTest, ShotsAreDoubledAgainAfterASkillAlsoWithoutARefill) {
  WeaponManager::GetWeapon(7, 2, -1, {});
  const WeaponDoubleAttack twin;
  player->weaponDoubleAttackData = &twin;
  for (const int32_t ammo : {1, 2}) {
    player->weapon->ammo = ammo;
    Tick();
    EXPECT_EQ(player->doubleAttack, ammo == 2);
  }
}

// Asked to change, a player without another weapon goes on with the refill.
TEST_F(CustomizationTest, TheBarOfARefillGoesWithItsWeaponOnly) {
  WeaponDataManager::InitWeaponAmmoDataMap(
      Table("{{weaponID = 2, ammo = 9, recoverAmmoType = 3, recoverWaitTime = 30000, ammoRecoverInterval = "
            "90000}}"));
  battleValues.selfPlayerID = 7;
  float part = 0;
  core::Messenger::AddListener(
      MessengerEvents::ON_Player_Ammo_Recover,
      core::Callback<FightableCharacter*, float, float>(
          [&](FightableCharacter*, float value, float full) { part = value / full; }));
  const std::tuple<const char*, bool, std::function<void()>> cases[] = {
      {"changed in vain", false, [] { WeaponManager::ChangeWeapon(7); }},
      {"cleared", true, [] { WeaponManager::ClearPlayerWeapons(7); }},
      {"replaced", true, [] { WeaponManager::GetWeapon(7, 1, -1, {}); }}};
  for (const auto& [name, isLost, act] : cases) {
    WeaponManager::GetWeapon(7, 2, -1, {});
    player->weapon->AddAmmo(-9);
    for (int32_t i = 0; i < 10; ++i) player->weapon->DoUpdate();
    ASSERT_TRUE(part > 0 && part < 1) << name;
    act();
    EXPECT_EQ(part == 1, isLost) << name;
  }
}

TEST_F(CustomizationTest, TheDeadStayInTheirState) {
  Enter(*player, "Dead");
  player->isDead = true;
  WeaponManager::GetWeapon(7, 1, -1, {});
  EXPECT_EQ(Held(0), 1);
  EXPECT_EQ(StateOf(*player), "Dead");
}

// The body of a dead player is inactive.
TEST_F(CustomizationTest, AWeaponForTheDeadHasWholeStates) {
  struct Made final : engine::Component {
    static void Describe(engine::TypeBuilder<Made>& type) { type.Name("Test.Made").Base<Component>(); }
    void OnCreated() override { isMade = true; }
    bool isMade = false;
  };
  engine::AddTypes<Made>();
  PlayerResourceCache::GetResourcePrefab("SwordAI")->AddComponent<Made>();
  player->isDead = true;
  player->GetSceneObject().SetActive(false);
  WeaponManager::GetWeapon(7, 1, -1, {});
  EXPECT_TRUE(player->GetSceneObject().GetComponentInChildren<Made>(true)->isMade);
}

TEST_F(CustomizationTest, WhatATemplateLeavesIsTakenUpByTheNext) {
  auto& manager = *player->GetComponent<AIBehaviorManager>();
  std::vector<engine::SceneObject*> templates;
  for (const char* const name : {"One", "Two"}) {
    engine::SceneObject& object = *templates.emplace_back(MakeAI(name));
    auto& shared = object.AddComponent<ArenaIdle>();
    shared.name = "Shared";
    auto& trigger = object.AddComponent<StateEndTrigger>();
    trigger.transitionState = &shared;
    object.GetComponent<BaseState>()->triggers = {&trigger};
    auto& animation = object.AddComponent<engine::LayeredAnimation>();
    animation.m_Layers.resize(1);
    animation.m_Layers[0].states.push_back({&clip, name, false});
    manager.AddCooperatedAi(&object, false, 0, {});
  }
  manager.GoRefresh();
  manager.RemoveCooperatedAi(templates[0], {});
  player->fsm()->ChangeActiveStateByName("Idle", nullptr);
  Tick();
  EXPECT_TRUE(player->fsm()->GetStateByName("OneIdle"));  // until the next merge
  manager.GoRefresh();
  Tick();
  EXPECT_THAT(States(), ElementsAre("Idle", "Dead", "TwoIdle", "Shared"));
  const BaseState* const two = player->fsm()->GetStateByName("TwoIdle");
  EXPECT_EQ(two->triggers[0]->transitionState, player->fsm()->GetStateByName("Shared"));
  EXPECT_TRUE(player->GetComponent<engine::LayeredAnimation>()->FindClip("Two", 0));
}

TEST_F(CustomizationTest, AFailingCallbackLeavesTheOthersTheEndOfTheMerge) {
  auto& manager = *player->GetComponent<AIBehaviorManager>();
  bool isTold = false;
  manager.SetDirty([] { throw std::runtime_error("broken"); });
  manager.SetDirty([&] { isTold = true; });
  manager.GoRefresh();
  EXPECT_TRUE(isTold);
}

TEST_F(CustomizationTest, TriggersLeadToTheOwnStateOrWhereTheTemplateSays) {
  auto& manager = *player->GetComponent<AIBehaviorManager>();
  engine::SceneObject& object = *MakeAI("Odd");
  for (const char* const name : {"Idle", "Dead"}) {
    auto& state = object.AddComponent<ArenaIdle>();
    state.name = name;
    object.AddComponent<StateEndTrigger>().transitionState = &state;
  }
  const AIDetail& detail = *manager.AddCooperatedAi(&object, true, 0, {});
  const std::vector<engine::Ref<BaseState>> given = detail.states;
  for (const size_t drawn : {1u, 2u, 0u}) {
    manager.GetCooperatedAi("OddAI")->pickedState = drawn;
    manager.SetDirty({});
    manager.GoRefresh();
    for (const size_t i : {1u, 2u}) {
      const BaseState* const own = player->fsm()->GetStateByName(given[i]->name);
      EXPECT_EQ(detail.triggers[i - 1]->transitionState, i == drawn ? own : given[i].Get()) << drawn << i;
    }
  }
}

TEST_F(CustomizationTest, TriggersLeadToTheVariantThatWasDrawn) {
  auto& manager = *player->GetComponent<AIBehaviorManager>();
  engine::SceneObject& object = *MakeAI("Odd");
  for (int32_t i = 0; i < 2; ++i) object.AddComponent<ArenaIdle>().name = "Wave";
  object.AddComponent<StateEndTrigger>().transitionState = object.GetComponents<ArenaIdle>()[1];
  const AIDetail& detail = *manager.AddCooperatedAi(&object, true, 0, {});
  for (const size_t drawn : {1u, 2u, 1u}) {
    manager.GetCooperatedAi("OddAI")->pickedState = drawn;
    manager.SetDirty({});
    manager.GoRefresh();
    EXPECT_EQ(detail.triggers[0]->transitionState, detail.states[drawn]) << drawn;
  }
}

// The weapon arrives while the deed is under way.
TEST_F(CustomizationTest, AnAwaitedDeedBeginsAgainWithANewWeapon) {
  AddState<ArenaIdle>(*player, "Show", 20, "Loop");
  int32_t ends = 0;
  player->orders.Give({.state = "Show", .done = [&] { ++ends; }});
  WeaponManager::GetWeapon(7, 1, -1, {});
  EXPECT_EQ(StateOf(*player), "SwordIdle");
  Tick(2);
  EXPECT_EQ(StateOf(*player), "Show");
  static_cast<GameObjectBaseState*>(player->GetCurrentState())->onStateFinished();
  EXPECT_EQ(ends, 1);
}

TEST_F(CustomizationTest, AFighterWithARandomFirstStateObeys) {
  Spawn(false);
  engine::SceneObject& object = *MakeAI("Odd");
  for (const char* const name : {"Sit", "Stand"}) object.AddComponent<ArenaIdle>().name = name;
  player->GetComponent<AIBehaviorManager>()->AddCooperatedAi(&object, true, 0, {});
  player->orders.Give({.state = "Dead"});
  Tick(2);
  EXPECT_EQ(StateOf(*player), "Dead");
}

// Otherwise the weapons would change in each tick while another condition doesn't hold.
TEST_F(CustomizationTest, ATriggerOnAmmunitionChangesWeaponsOnlyIfAllItsConditionsHold) {
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  player->weapon->attackSkillData = std::make_shared<SkillInitiativeData>();
  player->weapon->attackSkillData->ammoCost = 1;
  auto& trigger = player->GetSceneObject().AddComponent<AmmoCountTrigger>();
  auto& condition = player->GetSceneObject().AddComponent<BattleKeyStateTrigger>();
  trigger.subTriggers.emplace_back(&condition);
  trigger.checkMode = AmmoCountTrigger::CheckMode::CheckSecondaryWeapon;
  trigger.compareMode = AmmoCountTrigger::CompareMode::GreaterThan;
  trigger.switchWeaponProbability = LFloat::one;
  trigger.transitionState = player->GetStateByName("Idle");
  player->fsm()->triggers = {&trigger};
  Enter(*player, "SwordIdle");
  Tick(3);
  EXPECT_EQ(Held(0), 1);
  player->GetInputManager().SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
  Tick();
  EXPECT_EQ(Held(0), 2);
  EXPECT_EQ(StateOf(*player), "Idle") << "the trigger's state follows the new weapon's one";
}

TEST_F(CustomizationTest, AScrollIsHeldInPlaceOfAWeapon) {
  MakeScrolls();
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  int calls = 0;
  ScrollManager::BuyMount(7, 4, [&] { ++calls; });
  EXPECT_EQ(calls, 1);
  // Another mount's may look alike.
  ScrollManager::BuyMount(7, 5, {});
  EXPECT_EQ(player->scroll->scrollID, 5);
  const auto look = [&] { return StateOf(*player) + " " + Shown(); };
  EXPECT_EQ(look(), "ScrollIdle Scroll ");
  WeaponManager::ChangeWeapon(7);
  EXPECT_EQ(look(), "SwordIdle Sword ");
  WeaponManager::ChangeWeapon(7);
  EXPECT_EQ(look(), "ScrollIdle Scroll ");

  ScrollManager::CallMount(7);
  Tick();
  EXPECT_FALSE(player->scroll || player->equipObj || model->GetScroll());
  model->MountDead();
  EXPECT_EQ(look(), "SwordIdle Sword ");
}

// Without it the bought mount could not be called.
TEST_F(CustomizationTest, WhoseWeaponsAreTakenAwayHoldsTheScroll) {
  MakeScrolls();
  Buttons buttons;
  battleValues.selfPlayerID = 7;
  for (const bool holdsWeapon : {false, true}) {
    player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
    ScrollManager::BuyMount(7, 4 + holdsWeapon, {});
    if (holdsWeapon) WeaponManager::ChangeWeapon(7);
    LockstepInput press;
    press.state = BattleKeyState::KeyDown;
    InputManager& input = player->GetInputManager();
    input.ApplyInputs({&press, 1}, 7);
    input.GetAttackPress().OnAttack();
    WeaponManager::ClearPlayerWeapons(7);
    EXPECT_EQ(input.IsBattleKeyDown(BattleKeyType::Attack), !holdsWeapon)
        << "a blow of the weapon doesn't go on as a call of the mount";
    EXPECT_EQ(player->equipObj.Get(), player->scroll.Get()) << holdsWeapon;
    EXPECT_EQ(StateOf(*player) + " " + Shown(), "ScrollIdle Scroll ") << holdsWeapon;
    EXPECT_TRUE(buttons.showsMount) << holdsWeapon;
    EXPECT_FALSE(buttons.canChange) << holdsWeapon;
  }
}

// The triggers of the weapon's states would go on with its attacks.
TEST_F(CustomizationTest, TheStatesOfWeaponsEndWithThem) {
  for (const bool strikes : {false, true}) {
    WeaponManager::GetWeapon(7, 1, -1, {});
    ASSERT_EQ(StateOf(*player), "SwordIdle");
    if (!strikes) Enter(*player, "Idle");
    InputManager& input = player->GetInputManager();
    input.SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
    if (strikes) input.GetAttackPress().OnAttack();
    WeaponManager::ClearPlayerWeapons(7);
    EXPECT_EQ(StateOf(*player), "Idle");
    EXPECT_EQ(input.IsBattleKeyDown(BattleKeyType::Attack), !strikes)
        << "a touch that has begun a strike begins no other one";
  }
}

// An empty weapon replaces the state "Idle" by its own idle state.
TEST_F(CustomizationTest, TheIdleStateOfAnEmptyWeaponIsForThoseWhoHoldIt) {
  MakeScrolls();
  player->Initialize(Table("{playerID = 7, maxHP = 100}"), {});
  player->weaponCount = 1;
  player->SetupComstomization({"", "", "", {1, 0}, 0}, {});
  player->weapon->ammo = 0;
  Enter(*player, "Idle");
  EXPECT_EQ(StateOf(*player), "SwordIdle");
  ScrollManager::BuyMount(7, 4, {});
  Enter(*player, "Idle");
  EXPECT_EQ(StateOf(*player), "Idle");
}

// A change of weapons may arrive after the loss of the weapons.
TEST_F(CustomizationTest, AScrollStaysInHandWhileThereIsNoWeapon) {
  MakeScrolls();
  ScrollManager::BuyMount(7, 4, {});
  for (int32_t i = 0; i < 2; ++i) {
    WeaponManager::ChangeWeapon(7);
    EXPECT_EQ(player->equipObj.Get(), player->scroll.Get());
    EXPECT_EQ(StateOf(*player) + " " + Shown(), "ScrollIdle Scroll ");
  }
  WeaponManager::EquipWeaponInSlot(7, 1, 1, {});
  WeaponManager::ChangeWeapon(7);
  EXPECT_EQ(StateOf(*player) + " " + Shown(), "SwordIdle Sword ") << "the only weapon was in the second slot";
}

TEST_F(CustomizationTest, APlayerWithScrollAndWeaponCanChangeBetweenThem) {
  MakeScrolls();
  Buttons buttons;
  battleValues.selfPlayerID = 7;
  for (const bool isScrollFirst : {false, true}) {
    WeaponManager::ClearPlayerWeapons(7);
    ASSERT_FALSE(buttons.canChange);
    if (isScrollFirst) ScrollManager::BuyMount(7, 4, {});
    WeaponManager::PickWeapon(7, 1, 55, {});
    if (!isScrollFirst) ScrollManager::BuyMount(7, 5, {});
    EXPECT_TRUE(buttons.canChange) << isScrollFirst;
  }
}

TEST_F(CustomizationTest, NoWeaponShowsBesideAScroll) {
  MakeScrolls();
  WeaponManager::GetWeapon(7, 1, -1, {});
  ScrollManager::BuyMount(7, 4, {});
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"an attack ends", [&] { model->SetWeaponAvtice(true); }},
      {"the weapon has rounds again", [&] { player->weapon->Show(true); }},
      {"a second weapon comes", [&] { WeaponManager::PickWeapon(7, 2, 55, {}); }}};
  for (const auto& [name, happen] : cases) {
    happen();
    EXPECT_EQ(Shown(), "Scroll ") << name;
  }
}

TEST_F(CustomizationTest, BothPiecesOfAWeaponShowAndHideTogether) {
  Weapon& claws = world.CreateBlank("Claws").AddComponent<Weapon>();
  claws.secondaryPrefab = &world.CreateBlank("LeftClaw");
  Keep("Claws", &claws.GetSceneObject());
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 4, prefab = 'Claws'}}"));
  WeaponManager::GetWeapon(7, 4, -1, {});
  const WeaponInfo& info = model->data.weapons[0];
  ASSERT_TRUE(info.main && info.secondary);
  const std::pair<const char*, std::function<void(bool)>> switches[] = {
      {"an attack", [&](bool shown) { model->SetWeaponAvtice(shown); }},
      {"its rounds", [&](bool shown) { player->weapon->Show(shown); }}};
  for (const auto& [name, show] : switches) {
    for (const bool shown : {false, true}) {
      show(shown);
      EXPECT_EQ(info.main->IsActiveSelf(), shown) << name;
      EXPECT_EQ(info.secondary->IsActiveSelf(), shown) << name;
    }
  }
}

TEST_F(CustomizationTest, AWeaponReceivedDuringARideBringsItsStatesAfterwards) {
  MakeScrolls();
  WeaponManager::GetWeapon(7, 1, -1, {});
  ScrollManager::BuyMount(7, 4, {});
  ScrollManager::CallMount(7);
  Tick();
  WeaponManager::GetWeapon(7, 2, -1, {});
  model->MountDead();
  EXPECT_EQ(StateOf(*player), "BowIdle");
  EXPECT_EQ(Shown(), "Bow ");
}

TEST_F(CustomizationTest, PartsShowAndHideWithTheirPlayer) {
  hero->AddComponent<engine::MeshRenderer>();
  for (const char* const name : {"Axe", "Beard"}) {
    engine::SceneObject& part = world.CreateBlank(name);
    part.AddComponent<Weapon>();
    part.AddComponent<engine::MeshRenderer>();
    Keep(name, &part);
  }
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 4, prefab = 'Axe'}}"));
  const auto addWeapon = [&] { WeaponManager::GetWeapon(7, 4, -1, {}); };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a weapon while hidden",
       [&] {
         player->EnableRender(false);
         addWeapon();
       }},
      {"a weapon while dead",
       [&] {
         player->GetSceneObject().SetActive(false);
         addWeapon();
         player->GetSceneObject().SetActive(true);
       }},
      {"a face while hidden",
       [&] {
         player->EnableRender(false);
         model->ChangeFace("Beard", {});
       }},
  };
  for (const auto& [name, take] : cases) {
    Spawn();
    model->mainWeaponRoot = model->faceRoot = &player->GetTransform();
    take();
    const auto parts = player->GetSceneObject().GetComponentsInChildren<engine::MeshRenderer>(true);
    EXPECT_EQ(parts.size(), 2u) << name;
    const auto areShown = [&](bool shown) {
      return std::ranges::all_of(parts, [&](const auto* part) { return part->IsEnabled() == shown; });
    };
    EXPECT_TRUE(areShown(player->IsVisible())) << name;
    for (const bool shown : {false, true}) {
      player->EnableRender(shown);
      EXPECT_TRUE(areShown(shown)) << name;
    }
  }

  // A mount that gets a weapon has no hold of its rider's looks.
  auto& rider = world.CreateObject("Rider", &player->GetTransform()).AddComponent<engine::MeshRenderer>();
  addWeapon();
  player->EnableRender(false);
  EXPECT_TRUE(rider.IsEnabled());
}

// Scripts may put the rider's own object back into the room.
TEST_F(CustomizationTest, ARiderIsWholeAgainOnceItsMountIsDead) {
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  const engine::Ref<Player> rider = player;
  const engine::Ref<CharacterCustomization> own = model;
  Spawn();
  player->isMount = true;
  model->playerOfMountRoot = &world.CreateObject("Saddle", &player->GetTransform()).GetTransform();
  model->SetPlayerPosInMount(rider->GetSceneObject());
  for (const int32_t slot : {1, 0}) {
    own->ChangeWeapon(slot == 0 ? 2 : 1, slot, {});
    EXPECT_FALSE(rider->equipObj) << "a weapon that arrives stays out of a seated rider's hands: " << slot;
  }
  own->MountDead();
  EXPECT_EQ(rider->equipObj, rider->weapon);
  EXPECT_TRUE(rider->transform3D()->canSetPostion);
  EXPECT_TRUE(rider->GetComponent<VTColliderProxy>()->CanTouch());
}

TEST_F(CustomizationTest, ASeatedRiderCannotBeTouched) {
  using Lockstep::Collision::SphereInfo;
  engine::SceneObject& cape = world.CreateBlank("Cape", &hero->GetTransform());
  cape.AddComponent<VTTransform>();
  cape.AddComponent<VTColliderProxy>().allColliderInfos = {SphereInfo(LFloat::one)};
  Spawn();
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  const engine::Ref<Player> rider = player;
  rider->weapon->ammo = 3;
  ScrollManager::CallMount(7);
  Spawn();
  ASSERT_NE(player, rider);
  player->isMount = true;
  player->lastWeaponInfos = rider->lastWeaponInfos;
  model->playerOfMountRoot = &world.CreateObject("Saddle", &player->GetTransform()).GetTransform();
  const VTColliderProxy& sword =
      Lockstep::Collision::MakeCollider("Blow", At(*rider), SphereInfo(LFloat::one));
  const auto countHits = [&] {
    return std::ranges::count_if(rider->GetSceneObject().GetComponentsInChildren<VTColliderProxy>(),
                                 [&](auto* part) {
                                   part->DoInit();
                                   return VTColliderProxy::TestColliderProxy(sword, *part);
                                 });
  };
  EXPECT_EQ(countHits(), 2);
  EXPECT_EQ(model->SetPlayerPosInMount(rider->GetSceneObject()), &rider->GetSceneObject());
  EXPECT_EQ(countHits(), 0);
  rider->EnableCollider(true);
  EXPECT_EQ(countHits(), 0);
  // The mount has no weapons to save.
  model->MountDead();
  ASSERT_EQ(player->lastWeaponInfos.size(), 2u);
  EXPECT_EQ(player->lastWeaponInfos[0].ammo, 3);
}

TEST_F(CustomizationTest, AWeaponReceivedByAMountLeavesTheRidersOtherOneAsItWas) {
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  model->GetWeapon(1)->ammo = 4;
  ScrollManager::CallMount(7);
  const std::vector<SaveWeapon> saved = player->lastWeaponInfos;
  Spawn();
  player->isMount = true;
  player->lastWeaponInfos = saved;
  WeaponManager::GetWeapon(7, 1, -1, {});
  player->weapon->ammo = 2;
  model->MountDead();
  ASSERT_EQ(player->lastWeaponInfos.size(), 2u);
  EXPECT_EQ(player->lastWeaponInfos[0].ammo, 2);
  EXPECT_EQ(player->lastWeaponInfos[1].ammo, 4);
}

TEST_F(CustomizationTest, AmmunitionSurvivesARide) {
  player->SetupComstomization({"", "", "", {1, 2}, 0}, {});
  player->weapon->ammo = 3;
  ScrollManager::CallMount(7);
  EXPECT_TRUE(player->isMount);
  player->weapon->ammo = 0;
  player->lastWeaponInfos[1].weaponID = 8;
  battleValues.selfPlayerID = 7;
  int32_t shown = 0;
  core::Messenger::AddListener(
      MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO,
      core::Callback<FightableCharacter*>([&](FightableCharacter*) { shown = player->weapon->ammo; }));
  engine::LogCapture log;
  ScrollManager::RefreshWeaponData(7);
  EXPECT_EQ(shown, 3);
  EXPECT_EQ(model->GetWeapon(0)->ammo, 3);
  EXPECT_EQ(model->GetWeapon(1)->ammo, 9);
  EXPECT_TRUE(log.Contains("PlayerID:7,WeaponID:2"));
}

TEST_F(CustomizationTest, APlayersWeaponTemplatesAreKeptWhenThePoolTakesHimBack) {
  player->playerData.resourceCacheable = true;
  player->SetupComstomization({"", "", "", {1}, 0}, {});
  pool->Despawn(player->GetSceneObject());
  for (int32_t owner = lastOwner; owner < 0; ++owner) PlayerResourceCache::UnregisterCache(owner);
  PlayerResourceCache::ClearInvalidCaches();
  EXPECT_TRUE(PlayerResourceCache::GetResourcePrefab("Sword"));
  EXPECT_FALSE(PlayerResourceCache::GetResourcePrefab("Bow"));
}

TEST_F(CustomizationTest, TemplatesAreKeptWhileSomebodyMayNeedThem) {
  CustomizationData data;
  data.head = {"", "Crown", &world.CreateBlank("Crown"), nullptr};
  PlayerResourceCache::RegisterCache(1, data);
  PlayerResourceCache::RegisterCache(1, data);
  PlayerResourceCache::RegisterCache(2, data);
  PlayerResourceCache::UnregisterCache(1);
  PlayerResourceCache::ClearInvalidCaches();
  EXPECT_TRUE(PlayerResourceCache::GetResourcePrefab("Crown"));
  // One that is gone makes place for the next.
  world.Destroy(*data.head.prefab);
  EXPECT_FALSE(PlayerResourceCache::GetResourcePrefab("Crown"));
  data.head.prefab = &world.CreateBlank("Crown");
  PlayerResourceCache::RegisterCache(3, data);
  EXPECT_TRUE(PlayerResourceCache::GetResourcePrefab("Crown"));
  world.Frame(301);
  PlayerResourceCache::ClearInvalidCaches();
  EXPECT_FALSE(PlayerResourceCache::GetResourcePrefab("Crown"));
}

}  // namespace battle
