// Hits to which status effects or the stage react: the attacker or the target is hurt, killed, stunned,
// made to attack, or returned to its pool. This may happen while a fighter changes its state.
#include <random>

#include "battle/combat/AttackStateEx.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "engine/As.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Four pooled fighters of two factions brawl at random, and after each tick their states, sizes
// and attack boxes are compared with what their current state allows. The hits answer each other
// through Answer, which may change either fighter in the middle of a hit or of a change of state.
class AnsweredHits : public Arena {
 protected:
  static constexpr int kFighters = 4;

  // The remainder is taken directly because the standard distributions may differ between
  // libraries, while this generator does not. The count must be above zero. Adding, removing or
  // reordering a draw changes everything that follows it.
  int Draw(int count) { return static_cast<int>(whim() % static_cast<unsigned>(count)); }
  bool IsThere(const FightableCharacter& fighter) { return pool->IsSpawned(&fighter.GetSceneObject()); }

  void MakeOriginal(int number) {
    auto& fighter = MakeFighter<ArenaFighter>("Fighter" + std::to_string(number));
    // Idle has to exist before the attacks, whose end triggers look it up by name.
    AddState<IdleStateEx>(fighter, "Idle", 20, "Loop");
    AddState<GotHitStateEx>(fighter, "Stun", 30, "Loop");
    AddState<DeadStateEx>(fighter, "Dead", 10);
    world.CreateBlank(DeadStateEx::kRootBone, &fighter.GetTransform());
    for (const char* const name : {"Attack01", "Attack02"}) {
      auto& attack = AddState<AttackStateEx>(fighter, name, 12 + Draw(10));
      auto& end = fighter.GetSceneObject().AddComponent<StateEndTrigger>();
      end.transitionState = fighter.GetStateByName("Idle");
      attack.triggers = {&end};
      attack.allowLoop = Draw(2) == 0;
      attack.loopChangeState = Draw(2) == 0;
      attack.loopEndFrame = Draw(15);
      attack.collisionSize = true;
      attack.overrideScale = LFloat::two;
      for (int i = 0; i < 2; ++i) {
        AttackInfo& window = attack.attackInfos.emplace_back();
        window.startFrame = Draw(10);
        // A window may have no length, or may end after its animation: 9 + 7 = 16 lies behind an
        // attack of 12 frames.
        window.endFrame = window.startFrame + Draw(8);
        window.boxSize = V(3, 2, 3);
        window.attackLockedOpponentOnce = false;
      }
    }
    originals.push_back(&fighter.GetSceneObject());
  }
  void Spawn(int number) {
    auto& fighter = *pool->Spawn(originals[static_cast<size_t>(number)].Get())->GetComponent<ArenaFighter>();
    // The four stand within a few steps of each other, with neighbours in different factions, so
    // that the boxes of 3 by 2 by 3 find somebody.
    fighter.transform3D()->position(V(number * 0.8, 0, number % 2 * 0.8));
    fighter.networkID(number + 1);
    fighter.faction(1 + number % 2);
    fighter.InitController();
    fighter.maxHP(60);
    fighter.curHP(60);
    const engine::Ref<FightableCharacter> self(&fighter);
    // A fighter that comes back from the pool is already listed and still has its hook. Adding the
    // hook again would make it answer each hit twice. The test also relies on the place in the
    // list being the fighter's number, so the first spawns must run in order.
    if (std::ranges::find(fighters, self) != fighters.end()) return;
    fighters.push_back(self);
    fighter.onAttacked.Add([this, self](const FightContext& hit) {
      if (hit.character) Answer(*self, *hit.character);
    });
  }
  void Answer(FightableCharacter& self, FightableCharacter& attacker) {
    // Draws 5 to 7 leave the hit unanswered. Despawning needs a second draw, which makes it one
    // hit in 32.
    const int answer = Draw(8);
    if (answer == 0) attacker.ChangeHP(-40, &self, ChangeStatus::None);
    if (answer == 1) Enter(self, "Attack01");
    if (answer == 2 && !attacker.isDead) Enter(attacker, "Attack01");
    if (answer == 3 && !attacker.isDead) {
      Enter(attacker, "Stun");
      // Entering may be refused or may lead elsewhere, so the rule is set only once the stun
      // holds. In another state it would pin the attacker there.
      if (StateOf(attacker) == "Stun") attacker.fsm()->transitionRules = {{{"*"}, {"Stun", "Dead"}}};
    }
    if (answer == 4 && Draw(4) == 0) pool->Despawn(attacker.GetSceneObject());
  }
  void Act(FightableCharacter& fighter) {
    // This comes before the check for death and is what lifts a stun, after some 40 ticks on
    // average.
    if (Draw(40) == 0) fighter.fsm()->transitionRules.clear();
    if (fighter.isDead) return;
    // Idle and the two attacks get a third each.
    if (Draw(6) == 0) Enter(fighter, Draw(3) == 0 ? "Idle" : Draw(2) == 0 ? "Attack01" : "Attack02");
    auto* const attack = engine::As<AttackStateEx>(fighter.GetCurrentState());
    if (!attack || Draw(4) != 0) return;
    attack->loopState = true;
    attack->DoLoop(*fighter.fsm());
  }

  // What is wrong with the fighter, if anything.
  std::string Examine(const FightableCharacter& fighter, size_t& open) {
    // A state other than the current one that is still initialized was entered but not left. Open
    // windows are added up for resting fighters too, since a window must not stay open in the
    // pool.
    const BaseState* const now = fighter.GetCurrentState();
    for (const auto& state : fighter.fsm()->states) {
      if (state->isInitialized() && state != now) return "was never out of " + state->name;
      const auto* const attack = engine::As<AttackStateEx>(state.Get());
      if (attack)
        open += static_cast<size_t>(std::ranges::count(attack->attackInfos, true, &AttackInfo::executing));
    }
    if (!IsThere(fighter)) return now ? "rests in " + now->name : "";
    if (fighter.isDead && now->name != "Dead") return "is dead in " + now->name;
    // The rules of a stun also permit Dead, so the dead may still carry them.
    if (!fighter.fsm()->transitionRules.empty() && now->name != "Stun" && !fighter.isDead)
      return "is stunned in " + now->name;
    // An attack may change the size and sets the attacking flag, so these two are checked in other
    // states only.
    if (KindOf(now) == StateKind::Attack) return "";
    if (fighter.isAttacking) return "still attacks in " + now->name;
    return fighter.GetComponent<VTColliderProxy>()->radius() == LFloat::half ? "" : "has another size";
  }

  // The fixed seed makes a failure repeatable. It is not renewed between rounds, so each round
  // plays differently.
  std::mt19937 whim{1};
  engine::ObjectPool* pool = &engine::ObjectPool::Create(PoolKey::MONSTER);
  std::vector<engine::Ref<engine::SceneObject>> originals;
};

}  // namespace

TEST_F(AnsweredHits, LeaveNobodyBetweenTwoStates) {
  for (int round = 0; round < 500; ++round) {
    originals.clear();
    for (int i = 0; i < kFighters; ++i) MakeOriginal(i);
    for (int i = 0; i < kFighters; ++i) Spawn(i);
    for (int tick = 0; tick < 100; ++tick) {
      for (int i = 0; i < kFighters; ++i) {
        FightableCharacter& fighter = *fighters[static_cast<size_t>(i)];
        // A fighter may leave for the pool during its own turn, hence the second look. It may then
        // return within the same tick.
        if (IsThere(fighter)) Act(fighter);
        if (!IsThere(fighter) && Draw(5) == 0) Spawn(i);
      }
      Tick();
      size_t open = 0;
      for (const auto& fighter : fighters) ASSERT_EQ(Examine(*fighter, open), "") << round << " " << tick;
      // Each open window owns one spawned box. More boxes than windows were left behind, and fewer
      // were lost too early.
      ASSERT_EQ(engine::ObjectPool::Find(PoolKey::AttackBox)->GetSpawned().size(), open)
          << round << " " << tick;
    }
    // The list is emptied before anybody is destroyed, so the next round starts its numbering at 0
    // and adds its hooks anew.
    for (const auto& fighter : std::exchange(fighters, {})) world.Destroy(fighter->GetSceneObject());
    world.Settle();
  }
}

}  // namespace battle
