// Actions that are still running when a fighter returns to its pool must not affect the next fighter that
// reuses the object.
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/projectiles/ProjectileStatusEffectState.h"
#include "battle/combat/states/AttackStateAI.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Counts the status effects that its projectiles cause.
class Giver final : public FightableCharacter {
 public:
  static void Describe(engine::TypeBuilder<Giver>& type) {
    type.Name("Test.Giver").Base<FightableCharacter>();
  }
  bool GenerateStatusEffectByStateName(const std::string&, int32_t, int32_t, int32_t,
                                       FightableCharacter&) override {
    ++given;
    return true;
  }
  int given = 0;
};

// Keeps one pooled fighter as the victim. `LiveAnew` ends its life and starts the next in the same
// object, so a raw pointer held by a running action would still look right. Only the life it
// belongs to has changed.
class NextLife : public Arena {
 protected:
  NextLife() {
    engine::Registry::Add<Giver>();
    pool = &engine::ObjectPool::Create("Fighters");
    ArenaFighter& made = MakeFighter<ArenaFighter>("Victim");
    AddState<ArenaIdle>(made, "Idle", 20, "Loop");
    original = &made.GetSceneObject();
    victim = &Spawn(V(0, 0, 1.5));
  }
  // A reused object is already listed in `fighters` and must not be listed twice. Faction and
  // controller are set up again for each life.
  ArenaFighter& Spawn(const LVector3& position) {
    auto& fighter = *pool->Spawn(original.Get())->GetComponent<ArenaFighter>();
    if (std::ranges::find(fighters, &fighter) == fighters.end()) fighters.emplace_back(&fighter);
    fighter.transform3D()->position(position);
    fighter.faction(2);
    fighter.InitController();
    return fighter;
  }
  void LiveAnew(const LVector3& position) {
    pool->Despawn(victim->GetSceneObject());
    // The tests rest on the pool handing out the very object it has just taken back. With a
    // different object they would pass without proving anything.
    ASSERT_EQ(&Spawn(position), victim.Get());
  }
  void AddProjectileObject(GameplayObject& projectile) override { flying = &projectile; }
  void DestoryProjectileReal(engine::SceneObject& projectile) override { world.Destroy(projectile); }

  // Towards the victim.
  template <class State>
  State& MakeFlight(engine::SceneObject& arrow) {
    arrow.AddComponent<VTTransform>();
    arrow.AddComponent<ProjectileController>();
    auto& machine = arrow.AddComponent<AIBehaviors>();
    auto& state = arrow.AddComponent<State>();
    // Nine seconds are 180 ticks, far longer than any flight here, so no shot ends by its own age.
    state.duration = LFloat(9);
    machine.states = {&state};
    machine.initialState = &state;
    arrow.AddComponent<Projectile>();
    return state;
  }
  // The projectile moves before the rest of the arena. Something must have been launched first, as
  // `flying` is empty until then.
  void Fly(int32_t ticks) {
    for (; ticks > 0; --ticks) {
      flying->OnFixedUpdate();
      Tick();
    }
  }

  engine::Ref<engine::ObjectPool> pool;
  engine::Ref<engine::SceneObject> original;
  engine::Ref<ArenaFighter> victim;
  engine::Ref<GameplayObject> flying;
};

}  // namespace

// The attack is stopped at the moment when its window has opened but the damage is still to come.
// The first round leaves the victim alone and shows that the hit does land; the second swaps its
// life in between.
TEST_F(NextLife, AQueuedHitIsNotForIt) {
  ArenaFighter& attacker = AddFighter("Attacker", V(0, 0, 0), 1);
  AddState<ArenaIdle>(attacker, "Idle", 20, "Loop");
  auto& attack = AddState<AttackStateEx>(attacker, "Attack01", 40);
  AttackInfo& window = attack.attackInfos.emplace_back();
  window.startFrame = 2;
  window.endFrame = 9;
  window.boxSize = V(2, 2, 2);
  window.attackLockedOpponentOnce = false;
  Tick();
  for (const bool livesAnew : {false, true}) {
    Enter(attacker, "Attack01");
    for (int i = 0; i < 9 && !attack.attackInfos.front().executing; ++i) Tick();
    ASSERT_EQ(victim->curHP(), victim->maxHP()) << "touched, but not yet hit";
    // The new life begins 50 units away, beyond the reach of the box, so only the queued hit could
    // still hurt it.
    if (livesAnew) LiveAnew(V(50, 0, 0));
    Tick(3);
    // One check serves both rounds: health is full exactly if the victim has begun a new life.
    EXPECT_EQ(victim->curHP() == victim->maxHP(), livesAnew);
    Tick(20);
    // The next round needs a victim with full health in front of the attacker.
    LiveAnew(V(0, 0, 1.5));
  }
}

TEST_F(NextLife, AnAttacksEndTakesNoEffectFromIt) {
  ArenaFighter& attacker = AddFighter("Attacker", V(0, 0, 0), 1);
  AddState<ArenaIdle>(attacker, "Idle", 20, "Loop");
  auto& attack = AddState<AttackStateAI>(attacker, "Attack01", 40);
  AttackBuffInfo& given = attack.attackBuffInfos.emplace_back();
  given.targetType = AttackBuffInfo::Target::AIAttackTarget;
  given.startFrame = 2;
  Tick();
  Enter(attacker, "Attack01");
  Tick(9);
  ASSERT_EQ(given.target, victim.Get());
  // The new life starts at the same place, so neither distance nor position can be what clears the
  // target.
  LiveAnew(V(0, 0, 1.5));
  EXPECT_FALSE(given.target);
}

TEST_F(NextLife, AHomingShotDoesNotTurnToIt) {
  ArenaFighter& owner = AddFighter("Owner", V(0, 0, 0), 1);
  engine::SceneObject& arrow = world.CreateBlank("Arrow");
  auto& flight = MakeFlight<ProjectileState>(arrow);
  flight.moveMode = ProjectileState::MoveMode::FollowTarget;
  flight.speed = LFloat(5);
  LiveAnew(V(0, 0, 50));
  ProjectileLauncher::Generate(&arrow, *owner.transform3D(), {&owner, victim, At(*victim), "Attack01", 0});
  Fly(10);
  EXPECT_GT(flying->transform3D()->position().z, F(2));
  LiveAnew(V(0, 0, -50));
  Fly(10);
  EXPECT_GT(flying->transform3D()->position().z, F(4));
}

// Here the new life must count as a newcomer. Three ticks within the radius of 9 give one effect,
// not three; after the change of life the same object gets a second one.
TEST_F(NextLife, AnAuraAffectsItToo) {
  // `Giver` is built without `AddFighter`, so its place in the world, its faction and its entry in
  // `fighters` are set by hand.
  auto& owner = MakeFighter<Giver>("Giver");
  world.Place(owner.GetSceneObject());
  owner.faction(1);
  fighters.emplace_back(&owner);
  engine::SceneObject& aura = world.CreateBlank("Aura");
  auto& flight = MakeFlight<ProjectileStatusEffectState>(aura);
  flight.targetType = ProjectileStatusEffectState::TargetType::OwnerOpponent;
  flight.detectionRadius = 9;
  flight.getEffectFromOwner = true;
  ProjectileLauncher::Generate(&aura, *owner.transform3D(), {&owner, victim, At(*victim), "Attack01", 0});
  Fly(3);
  EXPECT_EQ(owner.given, 1);
  LiveAnew(V(1, 0, 0));
  Fly(3);
  EXPECT_EQ(owner.given, 2);
}

}  // namespace battle
