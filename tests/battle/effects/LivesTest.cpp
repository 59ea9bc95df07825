#include "battle/effects/ControlLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

class ArenaWalk final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<ArenaWalk>& type) { type.Base<CharacterBaseState>(); }
  bool HasGoal() const override { return true; }
};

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

TEST_F(Lives, AReturnedFighterDoesNothing) {
  ArenaFighter& original = AddFighter("Original", V(0, 0, 0), 1);
  original.GetSceneObject().AddComponent<StatusController>();  // for its copies
  AddState<ArenaIdle>(original, "Idle", 20, "Loop");
  AddState<ArenaIdle>(original, "Thawed", 20, "Loop");
  engine::Registry::Add<ArenaWalk>();
  AddState<ArenaWalk>(original, "Walk", 20, "Loop");
  engine::ObjectPool& pool = engine::ObjectPool::Create("Fighters");
  engine::SceneObject* const object = pool.Spawn(&original.GetSceneObject());
  ArenaFighter& fighter = *object->GetComponent<ArenaFighter>();
  fighters.emplace_back(&fighter);
  fighter.transform3D()->position(V(3, 0, 3));
  Tick();
  EXPECT_EQ(fighter.InitialPosition(), V(3, 0, 3));
  ASSERT_TRUE(fighter.AddStatusEffect("Freeze", nullptr));
  ASSERT_TRUE(fighter.locked);

  // A script that hears of the thaw sends the fighter somewhere.
  fighter.fsm()->onStateChanged.Add([&](BaseState* state, BaseState*) {
    if (state->name == "Thawed") fighter.orders.Give({.state = "Walk", .done = [] {}});
  });
  ASSERT_TRUE(pool.Despawn(*object));
  EXPECT_FALSE(fighter.orders.GetWalk().done) << "the object's next life would begin with this walk";
  // The list of this tick still contains the fighter.
  fighter.OnFixedUpdate();
  EXPECT_EQ(fighter.GetCurrentState(), nullptr);
  // A timer of a script may still know the fighter.
  fighter.orders.Give({.state = "Walk", .done = [] {}});
  EXPECT_FALSE(fighter.orders.GetWalk().done);
  EXPECT_EQ(fighter.GetCurrentState(), nullptr);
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

}  // namespace battle
