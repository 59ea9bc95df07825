// Actions that are still running when their target returns to its pool.
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/combat/states/AttackStateAI.h"
#include "engine/ObjectPool.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Here the pooled victim is gone for a while and not replaced at once, so running actions face an
// object that still exists but is out of play.
class ReturnedTarget : public Arena {
 protected:
  ReturnedTarget() {
    pool = &engine::ObjectPool::Create("Fighters");
    ArenaFighter& made = MakeFighter<ArenaFighter>("Victim");
    AddState<ArenaIdle>(made, "Idle", 20, "Loop");
    original = &made.GetSceneObject();
    Spawn(V(0, 0, 1.5));
  }
  // Points `victim` at whatever object the pool hands out, so tests must go through `victim` and
  // not keep a reference from an earlier spawn.
  void Spawn(const LVector3& position) {
    victim = pool->Spawn(original.Get())->GetComponent<ArenaFighter>();
    fighters.emplace_back(victim);
    victim->transform3D()->position(position);
    victim->faction(2);
    victim->InitController();
  }
  // `victim` still refers to the object afterwards, and the tests go on reading and even moving
  // it.
  void Return() { pool->Despawn(victim->GetSceneObject()); }
  void AddProjectileObject(GameplayObject& projectile) override { flying = &projectile; }
  void DestoryProjectileReal(engine::SceneObject& projectile) override { world.Destroy(projectile); }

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

TEST_F(ReturnedTarget, TakesNoQueuedHits) {
  ArenaFighter& attacker = AddFighter("Attacker", V(0, 0, 0), 1);
  AddState<ArenaIdle>(attacker, "Idle", 20, "Loop");
  auto& attack = AddState<AttackStateEx>(attacker, "Attack01", 40);
  AttackInfo& window = attack.attackInfos.emplace_back();
  window.startFrame = 2;
  window.endFrame = 9;
  window.boxSize = V(2, 2, 2);
  window.attackLockedOpponentOnce = false;
  Tick();
  // The round without a return shows that the hit would land; only then does full health in the
  // other round mean anything.
  for (const bool returns : {false, true}) {
    Enter(attacker, "Attack01");
    for (int i = 0; i < 9 && !attack.attackInfos.front().executing; ++i) Tick();
    ASSERT_EQ(victim->curHP(), victim->maxHP()) << "touched, but not yet hit";
    // Between the touch and the damage, while the hit is still waiting.
    if (returns) Return();
    Tick(3);
    EXPECT_EQ(victim->curHP() == victim->maxHP(), returns);
    Tick(20);
    // Both rounds must end with the victim in the pool, so that the next spawn starts with full
    // health.
    if (!returns) Return();
    Spawn(V(0, 0, 1.5));
  }
}

TEST_F(ReturnedTarget, KeepsItsEffectsWhenTheAttackEnds) {
  ArenaFighter& attacker = AddFighter("Attacker", V(0, 0, 0), 1);
  AddState<ArenaIdle>(attacker, "Idle", 20, "Loop");
  auto& attack = AddState<AttackStateAI>(attacker, "Attack01", 40);
  AttackBuffInfo& given = attack.attackBuffInfos.emplace_back();
  given.targetType = AttackBuffInfo::Target::AIAttackTarget;
  given.startFrame = 2;
  Tick();
  Enter(attacker, "Attack01");
  Tick(9);
  // Makes sure that the attack had chosen the victim at all. Otherwise the empty target below
  // would prove nothing.
  ASSERT_EQ(given.target, victim.Get());
  Return();
  EXPECT_FALSE(given.target);
}

TEST_F(ReturnedTarget, IsNotFollowedByHomingShots) {
  ArenaFighter& owner = AddFighter("Owner", V(0, 0, 0), 1);
  engine::SceneObject& arrow = world.CreateBlank("Arrow");
  arrow.AddComponent<VTTransform>();
  arrow.AddComponent<ProjectileController>();
  auto& machine = arrow.AddComponent<AIBehaviors>();
  auto& flight = arrow.AddComponent<ProjectileState>();
  machine.states = {&flight};
  machine.initialState = &flight;
  arrow.AddComponent<Projectile>();
  // 180 ticks, so the shot is still in flight after the 20 used here.
  flight.duration = LFloat(9);
  flight.moveMode = ProjectileState::MoveMode::FollowTarget;
  flight.speed = LFloat(5);
  // Far ahead, so that the shot can't arrive during the test.
  victim->transform3D()->position(V(0, 0, 50));
  ProjectileLauncher::Generate(&arrow, *owner.transform3D(), {&owner, victim, At(*victim), "Attack01", 0});
  Fly(10);
  EXPECT_GT(flying->transform3D()->position().z, F(2));
  Return();
  // Moves the returned object behind the shot. A shot that still read its position would turn
  // round and be near 0 after ten more ticks, while one that has let go flies on from 2.5 to about
  // 5.
  victim->transform3D()->position(V(0, 0, -50));
  Fly(10);
  EXPECT_GT(flying->transform3D()->position().z, F(4));
}

}  // namespace battle
