#include "battle/effects/ControlLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Fighters that can have the status effect "Freeze". After it they enter the state "Thawed".
class Lives : public Arena {
 protected:
  Lives() {
    RegisterEffectTypes();
    engine::SceneObject& templates = world.CreateBlank("Templates");
    auto& freeze = templates.AddComponent<StatusEffectEx>();
    freeze.name = "Freeze";
    freeze.duration = LFloat(9);
    auto& logic = templates.AddComponent<FreezeLogic>();
    logic.nextState = "Thawed";
    freeze.subLogics = {&logic};
    templates.AddComponent<StatusEffectManager>().statusEffects = {&freeze};
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {&templates};
  }
};

}  // namespace

// Clients use different pooled objects again, so all must be like new ones.
TEST_F(Lives, AnotherLifeBeginsLikeTheFirst) {
  ArenaFighter& original = AddFighter("Original", V(0, 0, 0), 1);
  original.GetSceneObject().AddComponent<StatusController>();  // for its copies
  AddState<ArenaIdle>(original, "Idle", 20, "Loop");
  AddState<ArenaIdle>(original, "Thawed", 20, "Loop");
  engine::ObjectPool& pool = engine::ObjectPool::Create("Fighters");
  engine::SceneObject* const object = pool.Spawn(&original.GetSceneObject());
  ArenaFighter& fighter = *object->GetComponent<ArenaFighter>();
  fighters.emplace_back(&fighter);
  fighter.transform3D()->position(V(3, 0, 3));
  Tick();
  EXPECT_EQ(fighter.InitialPosition(), V(3, 0, 3));
  fighter.resilience = 7;
  fighter.maxHP(40);
  ASSERT_TRUE(fighter.AddStatusEffect("Freeze", nullptr));
  ASSERT_TRUE(fighter.locked);

  ASSERT_TRUE(pool.Despawn(*object));
  // Whoever walks the list of this tick still finds it there.
  fighter.OnFixedUpdate();
  EXPECT_EQ(fighter.GetCurrentState(), nullptr);
  EXPECT_EQ(fighter.revertResilienceTime, 0);

  ASSERT_EQ(pool.Spawn(&original.GetSceneObject()), object);
  EXPECT_FALSE(fighter.locked);
  EXPECT_EQ(fighter.maxHP(), 100);
  EXPECT_EQ(fighter.resilience, original.resilience);
  fighter.transform3D()->position(V(6, 0, 0));
  Tick();
  EXPECT_EQ(StateOf(fighter), "Idle");
  EXPECT_EQ(fighter.InitialPosition(), V(6, 0, 0));
}

// The room holds fighters too, as in dialogues, and nobody ends the hold of another.
TEST_F(Lives, WhoIsHeldByTwoIsLockedUntilBothLetGo) {
  ArenaFighter& fighter = AddFighter("Fighter", V(0, 0, 0), 1);
  const auto room = [&](bool holds) { fighter.LockCharacterAI(holds); };
  const auto frost = [&](bool holds) { fighter.LockCharacter(holds); };
  using Holder = std::function<void(bool)>;
  const std::pair<Holder, Holder> cases[] = {{room, frost}, {frost, room}, {frost, frost}};
  for (const auto& [first, second] : cases) {
    first(true);
    second(true);
    first(false);
    EXPECT_TRUE(fighter.locked);
    second(false);
    EXPECT_FALSE(fighter.locked);
  }
}

TEST_F(Lives, APlayersObjectForgetsWhoItWas) {
  Player& original = AddPlayer("Original", V(0, 0, 0), 1);
  original.GetSceneObject().AddComponent<StatusController>();  // for its copies
  AddState<ArenaIdle>(original, "Idle", 20, "Loop");
  engine::ObjectPool& pool = engine::ObjectPool::Create("Players");
  engine::SceneObject* const object = pool.Spawn(&original.GetSceneObject());
  Player& player = *object->GetComponent<Player>();
  const auto describe = [&] {
    const InputManager& input = player.GetInputManager();
    std::string text = engine::Format("{0} {1} {2} {3} {4} ", player.faction(), player.characterTeam(),
                                      player.finalValue, player.curShield(), player.weaponCount);
    text += engine::Format("{0} {1} {2} {3} ", input.MoveDir().x, input.StorageValue(),
                           input.IsBattleKeyDown(BattleKeyType::Attack), player.isInTutorial);
    text += engine::Format("{0} {1} {2} ", player.playerData.ammoRecoverySpeedBonus, player.rageValue,
                           player.injuredCharacter == nullptr);
    text += engine::Format("{0} {1} {2} ", player.enhancement.attackEnh, player.isSPLocked, player.movable);
    text += engine::Layers::GetName(object->GetLayer());
    return text;
  };
  const std::string first = describe();

  player.Initialize({}, {});
  ASSERT_EQ(object->GetLayer(), GameLayer::ID::SelfPlayer());
  const LockstepInput inputs[] = {
      {BattleKeyType::ChangeDir, BattleKeyState::KeyNone, LVector3::right, {}, 0, {}},
      {BattleKeyType::Attack, BattleKeyState::KeyUp, {}, LFloat::half, 0, {}},
      {BattleKeyType::Attack, BattleKeyState::KeyDown, {}, {}, 0, {}}};
  player.GetInputManager().ApplyInputs(inputs, 1);
  player.faction(5);
  player.characterTeam(5);
  player.ChangeRageValue(5);
  player.ChangeShield(5);
  player.weaponCount = player.rageValue = 2;
  player.isInTutorial = player.isSPLocked = player.movable = true;
  player.playerData.ammoRecoverySpeedBonus = LFloat::half;
  player.injuredCharacter = &original;
  CharacterEnhancement fromScripts;
  fromScripts.attackEnh = LFloat::half;
  player.RegisterEnhancement("scripts", fromScripts);
  ASSERT_NE(describe(), first);

  pool.Despawn(*object);
  ASSERT_EQ(pool.Spawn(&original.GetSceneObject()), object);
  EXPECT_EQ(describe(), first);
}

}  // namespace battle
