/*
 * Decides whether stage conditions about monsters hold: how many live or have died, how wounded
 * they are, whether they have arrived, or what they have just done. Most follow a list of command
 * handlers: spawners that exist at creation and those that come later both go through
 * `OnAllSpawned`, where the condition takes up their monsters. Events between evaluations change
 * counters or flags, which `Evaluate` reads and `Clear` resets for the node's next run. The HP
 * condition instead reads the latest wave of a single handler each time.
 */
#include "battle/stage/conditions/MonsterConditions.h"

#include "collision/SimulatedPose.h"
#include "core/MessengerEvents.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;

// ---- Following the spawners

// Calls `visit` once for each spawner that still exists, even if its place is listed twice in `handlers`.
template <class Visit>
void MonsterCondition::ForEachSpawner(Visit visit) const {
  for (auto handler = handlers.begin(); handler != handlers.end(); ++handler) {
    // Looks for the same handler earlier in the list. For A, B, A the third entry is found at the
    // first place and skipped, so its monsters aren't counted twice. Unset entries are skipped,
    // too.
    if (!*handler || std::find(handlers.begin(), handler, *handler) != handler) continue;
    for (const auto& wave : (*handler)->GetWaves()) {
      if (wave) visit(*wave);
    }
  }
}

void MonsterCondition::OnCreated() {
  // Take up the waves that are there already, since the event below tells only of later ones.
  ForEachSpawner([this](MonsterSpawner& spawner) { OnAllSpawned(spawner); });
  for (const auto& handler : handlers) {
    if (handler) Listen(handler->onImplementerCreated, &MonsterCondition::OnImplementerCreated);
  }
}

// The spawner has already placed its monsters: its `Execute` runs before `onImplementerCreated` is sent.
void MonsterCondition::OnImplementerCreated(const RoomCommandHandler::Implementer& implementer) {
  // A handler may create implementers that spawn no monsters; the cast leaves them out.
  if (auto* const spawner = dynamic_cast<MonsterSpawner*>(implementer.Get())) OnAllSpawned(*spawner);
}

// Asks the spawners afresh at each call, so spawners that are gone add nothing and no count has to
// be kept in step.
int32_t MonsterCondition::CountAlive() const {
  int32_t count = 0;
  ForEachSpawner([&](const MonsterSpawner& spawner) {
    count += static_cast<int32_t>(spawner.GetAliveMonsters().size());
  });
  return count;
}

void MonsterCondition::Describe(engine::TypeBuilder<MonsterCondition>& type) {
  type.Base<RoomBehaviorCondition>().Fields<&MonsterCondition::handlers>();
}

void RbcMonsterCount::Describe(engine::TypeBuilder<RbcMonsterCount>& type) {
  type.Base<MonsterCondition>().Fields<&RbcMonsterCount::compareType, &RbcMonsterCount::monsterCount>();
}

// ---- Deaths

void RbcMonsterDeath::OnAllSpawned(MonsterSpawner& spawner) {
  // Monsters that could not be placed are dead already.
  deathCount_ += spawner.GetDeathCount();
  // Deaths up to now came in through `GetDeathCount`, later ones come through this event, so each
  // is counted once.
  Listen(spawner.onMonsterDead, &RbcMonsterDeath::OnDeath);
}

// In `DeathCount` mode, deaths from all handlers add up, and a `deathCount` of 0 holds at once. In
// `AllDead` mode, each listed point must also have been answered. Any other mode never holds.
bool RbcMonsterDeath::Evaluate() {
  if (checkMode == CheckMode::DeathCount) return deathCount_ >= deathCount;
  return checkMode == CheckMode::AllDead &&
         waves_.AllOf(handlers, [](const MonsterSpawner& spawner) { return spawner.IsAllDead(); });
}

// Keeps listening: monsters that still live count for the node's next run.
void RbcMonsterDeath::Clear() {
  // Marks the present answers as used. If a point has 2 waves now, `AllDead` needs a third before
  // it can hold again.
  waves_.Clear(handlers);
  deathCount_ = 0;
}

void RbcMonsterDeath::Describe(engine::TypeBuilder<RbcMonsterDeath>& type) {
  type.Base<MonsterCondition>().Fields<&RbcMonsterDeath::checkMode, &RbcMonsterDeath::deathCount>();
}

// ---- HP

bool RbcMonsterHP::Evaluate() {
  // The test for an empty list must come first, as `back` may not be called on one.
  if (!spawnerHandler || spawnerHandler->GetWaves().empty()) return false;
  const auto& waves = spawnerHandler->GetWaves();
  // The spawner is destroyed soon after the last monster's death, so a boss killed by one blow is never seen
  // wounded. Without `actedFor_`, a repeated node would go on after the boss's death.
  if (!waves.back()) return waves.back().WasSet() && waves.size() != actedFor_;
  // While the wave is still spawning, the monsters present say nothing about those to come, so
  // their HP doesn't count yet.
  return waves.back()->IsSpawnCompleted() && waves.back()->AreAllBelow(hpLessThan);
}

void RbcMonsterHP::OnActed() {
  // Remembers how many waves there were when the node acted. After acting on wave 1, its destroyed
  // spawner no longer satisfies the condition, as 1 equals 1; when the spawner of wave 2 is gone,
  // 2 differs from 1 and it holds again.
  if (spawnerHandler) actedFor_ = spawnerHandler->GetWaves().size();
}

void RbcMonsterHP::Describe(engine::TypeBuilder<RbcMonsterHP>& type) {
  type.Base<RoomBehaviorCondition>().Fields<&RbcMonsterHP::spawnerHandler, &RbcMonsterHP::hpLessThan>();
}

// ---- Arrival

void RbcMonsterReach::OnAllSpawned(MonsterSpawner& spawner) {
  // Only living monsters are taken, so one that could not be placed doesn't raise the total that
  // has to arrive.
  for (const auto& monster : spawner.GetAliveMonsters()) {
    if (!monster) continue;
    monsters_.emplace_back(monster.Get()->GetCharacter());
    ++totalMonstersCount_;
  }
}

bool RbcMonsterReach::Evaluate() {
  // With no one left to wait for, the answer is false, whatever the counts say. The last arrival
  // is therefore reported by the evaluation that sees it, not by later ones.
  if (monsters_.empty()) return false;
  const engine::Vector3 goal = SimulatedPose(GetTransform()).GetFloatPosition();
  // Monsters that have arrived leave the list and join the count, so each counts once even if it
  // walks away again. Dead or destroyed ones stay in the list uncounted.
  totalReachedCount_ += static_cast<int32_t>(std::erase_if(monsters_, [&](const auto& monster) {
    // A dead body may be thrown there, but doesn't arrive.
    if (!monster || monster->isDead) return false;
    // Compares squares to spare the root. With a radius of 3, an offset of (2, 0, 2) gives 8,
    // which is within 9. The edge itself counts as reached.
    return (monster->SimulatedPosition() - goal).SquaredLength() <= activeRadius * activeRadius;
  }));
  switch (checkType) {
    case CheckType::AllSpawned:
      // A monster killed on the way can't arrive: of 3 spawned, 2 arrivals and 1 death leave 2
      // against 3, and the condition stays false.
      return totalMonstersCount_ > 0 && totalReachedCount_ >= totalMonstersCount_;
    case CheckType::AllAlive:
      // The same 2 arrivals and 1 death pass here: the spawners still have 2 alive, and no living
      // monster is left in the list. The first test keeps it false when all have died.
      return CountAlive() > 0 &&
             std::ranges::none_of(monsters_, [](const auto& monster) { return monster && !monster->isDead; });
    case CheckType::Any:
      return totalReachedCount_ > 0;
  }
  return false;
}

void RbcMonsterReach::Clear() {
  // Monsters that still live are forgotten, so the next run considers only those spawned after
  // this.
  monsters_.clear();
  totalMonstersCount_ = totalReachedCount_ = 0;
}

void RbcMonsterReach::Describe(engine::TypeBuilder<RbcMonsterReach>& type) {
  type.Base<MonsterCondition>().Fields<&RbcMonsterReach::checkType, &RbcMonsterReach::activeRadius>();
}

// ---- Events

void MonsterEventCondition::OnCreated() {
  MonsterCondition::OnCreated();
  Listen(MessengerEvents::ON_REMOVE_CHARACTER, &MonsterEventCondition::OnRemoveCharacter);
}

void MonsterEventCondition::OnAllSpawned(MonsterSpawner& spawner) {
  for (const auto& monster : spawner.GetAliveMonsters()) {
    FightableCharacter* const character = monster ? monster.Get()->GetCharacter() : nullptr;
    if (!character) continue;
    Follow(*character);
    // The character is kept twice: `life` shows when the monster has gone, while `object` may
    // still be there to stop listening to.
    followed_.push_back({character, character});
  }
}

// Stops listening to monsters that are gone. Their death would be too early: the last blow counts, and so do
// the states that a monster enters after it.
void MonsterEventCondition::OnRemoveCharacter(int32_t) {
  // The event's number isn't used: each removal checks the whole list and drops the entries whose
  // monster is gone. Living monsters keep their listeners.
  std::erase_if(followed_, [this](const Followed& followed) {
    if (followed.life) return false;
    if (followed.object) Unfollow(*followed.object);
    return true;
  });
}

void MonsterEventCondition::Count() {
  // An event during the cooldown is dropped, not saved for later. Several events before the next
  // evaluation count as one, since `triggered_` is already set.
  if (triggered_ || passedTime < GetCooldown()) return;
  // A `maxTriggerTimes` of 0 means no limit.
  if (maxTriggerTimes != 0 && triggeredTimes_ > maxTriggerTimes) return;
  triggered_ = true;
  ++triggeredTimes_;
  passedTime = 0;
}

bool MonsterEventCondition::Evaluate() {
  // Time passes here, one tick for each evaluation, so the cooldown stands still while the
  // condition isn't evaluated.
  passedTime += kTick.ToFloat();
  // Reading the flag clears it, so an event makes a single evaluation true.
  return std::exchange(triggered_, false);
}

void MonsterEventCondition::Clear() {
  triggered_ = false;
  triggeredTimes_ = 0;
  passedTime = 0;
}

void MonsterEventCondition::Describe(engine::TypeBuilder<MonsterEventCondition>& type) {
  type.Base<MonsterCondition>();
  type.Fields<&MonsterEventCondition::maxTriggerTimes>();
}

void RbcMonsterStateChange::OnCreated() {
  MonsterEventCondition::OnCreated();
  // Unset handlers are only reported; the base class has skipped them and follows the others.
  if (std::ranges::any_of(handlers, [](const auto& handler) { return !handler; })) {
    engine::Log::Error("[Command] null handler of RbcMonsterStateChange: {0}", GetSceneObject().GetName());
  }
  // Starts with the whole cooldown already passed, so that the first matching state counts without
  // a wait.
  if (!startWithCooldown) passedTime = cooldown;
}

void RbcMonsterStateChange::Follow(FightableCharacter& monster) {
  Listen(monster.onNewState, &RbcMonsterStateChange::OnNewState);
}

void RbcMonsterStateChange::Unfollow(FightableCharacter& monster) {
  StopListening(monster.onNewState, &RbcMonsterStateChange::OnNewState);
}

void RbcMonsterStateChange::OnNewState(const std::string& state, WeaponType, StateFlag, const std::string&) {
  // The name must match exactly; the event's other values play no part.
  if (state == stateName) Count();
}

void RbcMonsterStateChange::Describe(engine::TypeBuilder<RbcMonsterStateChange>& type) {
  using Self = RbcMonsterStateChange;
  type.Base<MonsterEventCondition>().Fields<&Self::stateName, &Self::cooldown, &Self::startWithCooldown>();
}

void RbcMonsterBattleState::OnCreated() {
  MonsterEventCondition::OnCreated();
  if (startWithCooldown) passedTime = coolTime;
}

void RbcMonsterBattleState::Follow(FightableCharacter& monster) {
  Listen(listenMode == ListenMode::ListenAttacking ? monster.onAttacking : monster.onAttacked,
         &RbcMonsterBattleState::OnFight);
}

void RbcMonsterBattleState::Unfollow(FightableCharacter& monster) {
  // Must choose the same event as `Follow`. If `listenMode` changed in between, the listener on
  // the other event would remain.
  StopListening(listenMode == ListenMode::ListenAttacking ? monster.onAttacking : monster.onAttacked,
                &RbcMonsterBattleState::OnFight);
}

void RbcMonsterBattleState::Describe(engine::TypeBuilder<RbcMonsterBattleState>& type) {
  using Self = RbcMonsterBattleState;
  type.Base<MonsterEventCondition>().Fields<&Self::listenMode, &Self::coolTime, &Self::startWithCooldown>();
}

}  // namespace battle
