/*
 * Runs the events of a scene. In each update the manager lets its handlers evaluate their
 * conditions, and a condition that holds leads to `Fire`. Without simulated actions, or after the
 * match, `Fire` calls `Apply` directly; otherwise it reports the firing to the room, and
 * `OnChange` applies it on each client whose `CanFire` agrees. `Apply` uses up the occasions,
 * counts the firing and starts the actions, at once or after `actionDelay`. `waiting_` stops
 * evaluation while a report is under way, and `firingCount_` makes sure that one firing reported
 * by several devices is applied once.
 */
#include "battle/stage/events/SceneEvents.h"

#include <algorithm>

#include "battle/room/Room.h"
#include "battle/stage/MatchTime.h"
#include "core/MessengerEvents.h"
#include "core/TimeInfoManager.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

// ---- Conditions and actions

void BaseCondition::HandleInit() {
  Init();
  for (const auto& condition : subConditions) {
    if (condition) condition->HandleInit();
  }
}

bool BaseCondition::HandleEvaluate(std::vector<Use>& uses) {
  if (!IsEnabled() || !Evaluate()) return false;
  if (HasSubCondition(uses)) return true;
  // The condition held but no sub-condition did, so the occasion is lost: entering a trigger too
  // early doesn't fire the event when a sub-condition becomes true later.
  Take(CountOccasions());
  return false;
}

// Sub-conditions are alternatives: the first that holds ends the search. It enters `uses` after
// those that held beneath it.
bool BaseCondition::HasSubCondition(std::vector<Use>& uses) {
  return subConditions.empty() || std::ranges::any_of(subConditions, [&](const auto& condition) {
           if (!condition || !condition->HandleEvaluate(uses)) return false;
           uses.push_back({condition, condition->CountOccasions()});
           return true;
         });
}

// Reaches the whole tree, including sub-conditions that did not hold, so what `OnFired` resets is
// reset there too.
void BaseCondition::HandleFired() {
  OnFired();
  for (const auto& condition : subConditions) {
    if (condition) condition->HandleFired();
  }
}

// Once true, this stays true. A report arrives after the moment it describes, and a time range
// that has ended in between must still count.
bool BaseCondition::CanHaveHeld() {
  canHaveHeld_ = canHaveHeld_ || CanHold();
  return canHaveHeld_;
}

bool BaseCondition::CanHold() {
  // A condition that isn't simulated gets the benefit of the doubt, since the other clients can't
  // verify it.
  return (!IsSimulated() || Evaluate()) &&
         (subConditions.empty() || std::ranges::any_of(subConditions, [](const auto& condition) {
            return condition && condition->CanHold();
          }));
}

void BaseCondition::Describe(engine::TypeBuilder<BaseCondition>& type) {
  type.Base<Component>().Fields<&BaseCondition::group, &BaseCondition::subConditions>();
}

void BaseAction::Describe(engine::TypeBuilder<BaseAction>& type) {
  type.Base<Component>().Fields<&BaseAction::group>();
}

// ---- Handlers

void EventHandlerHandler::InitEventHandler() {
  for (const auto& condition : condtions) {
    if (condition) condition->HandleInit();
  }
}

void EventHandlerHandler::Describe(engine::TypeBuilder<EventHandlerHandler>& type) {
  using Self = EventHandlerHandler;
  type.Base<Component>().Fields<&Self::isEnabled, &Self::name, &Self::condtions, &Self::actions>();
  type.Properties<&Self::name>();
}

void EventHandlerHandlerEx::OnCreated() {
  Listen(LockstepManager::onTick, &EventHandlerHandlerEx::OnTick);
}

// Frames can't do this: each client draws them after other ticks.
void EventHandlerHandlerEx::OnTick(int32_t) {
  if (isFinished_ || !IsSimulated()) return;
  GuardStep(*this, [&] {
    for (const auto& condition : condtions) {
      // The result is ignored; the call is made for the memory that `CanFire` consults later.
      if (condition) condition->CanHaveHeld();
    }
  });
}

bool EventHandlerHandlerEx::HandleUpdate() {
  // Comes before the test of `isEnabled`, so a handler disabled in the meantime still finishes
  // what it has begun.
  if ((waiting_ || !delayed_.empty()) && !NeedsTick()) GoOnWithoutTicks();
  if (!isEnabled) return false;
  bool fired = false;
  for (size_t i = 0; i < condtions.size() && !isFinished_ && !waiting_; ++i) {
    // `Apply` reads this list later. It survives until then because the loop doesn't run while
    // `waiting_` is set.
    uses_.clear();
    if (!condtions[i] || !condtions[i]->HandleEvaluate(uses_)) continue;
    Fire(i);
    fired = true;
  }
  return fired;
}

bool EventHandlerHandlerEx::IsSimulated() const {
  return Room::current &&
         std::ranges::any_of(actions, [](const auto& action) { return action && action->IsSimulated(); });
}

// False after the match, which has no more ticks.
bool EventHandlerHandlerEx::NeedsTick() const {
  return IsSimulated() && !Room::current->IsOver();
}

void EventHandlerHandlerEx::Fire(size_t condition) {
  // The chance is drawn once, by the reporting device, and sent along, so all clients get the same
  // outcome. A `probability` of 0 or less always passes; with 0.25, draws below 0.25 do.
  const Firing firing{
      condition, condtions[condition]->CountOccasions(),
      probability <= 0 || engine::Service<engine::Random>().Between(0.0f, 1.0f) < probability};
  if (!NeedsTick()) return Apply(firing);
  const int32_t number = Room::current->NumberOf(*this);
  // The room doesn't know this handler, so peers could not find it by number; the firing stays on
  // this device.
  if (number < 0) return Apply(firing);
  waiting_ = firing;
  // Handler 4 after two firings sends the key "4,3,". Devices that report the same firing thus use
  // the same key.
  Room::current->SendStageChange(kChange, engine::Format("{0},{1},", number, firingCount_ + 1),
                                 engine::Json::Object({{"condition", static_cast<int32_t>(condition)},
                                                       {"occasions", firing.occasions},
                                                       {"passes", firing.passes}}));
}

// Returns the handler for which `Room::NumberOf` gives `number`. Searches the room only once a tick, as peers
// may send any amount of changes.
EventHandlerHandlerEx* EventHandlerHandlerEx::GetNumber(int32_t number) {
  static struct {
    engine::Ref<Room> room;
    int32_t frame = -1;
    RefList<EventHandlerHandlerEx> handlers;
  } found;
  const int32_t frame = LockstepManager::Instance ? LockstepManager::Instance->frameID : -1;
  // A frame of -1 means that there is no simulation to tell ticks apart, so the search is repeated
  // at each call.
  if (frame < 0 || frame != found.frame || found.room != Room::current) {
    found = {Room::current, frame, Collect<EventHandlerHandlerEx>(Room::current->GetSceneObject())};
  }
  // A negative number becomes a huge index here, so the one comparison below rejects it as well.
  const auto index = static_cast<size_t>(number);
  return index < found.handlers.size() ? found.handlers[index].Get() : nullptr;
}

bool EventHandlerHandlerEx::OnChange(ChangeID id, const engine::Json& values, int32_t sender) {
  const auto [place, number] = id.ReadNumbers<2>();
  EventHandlerHandlerEx* const handler = Room::current ? GetNumber(place) : nullptr;
  if (!handler) return false;
  const Firing reported{static_cast<size_t>(values["condition"].ToInt32()), values["occasions"].ToInt32(),
                        values["passes"].ToBool()};
  // Only the next firing is accepted. After two firings the first report numbered 3 is applied and
  // raises the count to 3; a second one numbered 3 then fails, as 4 is expected.
  if (number != handler->firingCount_ + 1 || !handler->CanFire(reported)) {
    // Lets this device report again.
    if (sender == battleValues.selfPlayerID) handler->waiting_.reset();
    return false;
  }
  handler->Apply(reported);
  return true;
}

// Peers may report anything, so all clients check what they know.
bool EventHandlerHandlerEx::CanFire(const Firing& firing) const {
  if (!isEnabled || isFinished_ || !IsSimulated() || firing.condition >= condtions.size()) return false;
  const auto& condition = condtions[firing.condition];
  // A failed draw is believable only if `probability` is above 0, because `Fire` always passes
  // otherwise.
  return condition && condition->CanHaveHeld() && (firing.passes || probability > 0);
}

// Called when the match has ended: runs the actions that were still waiting for a tick. Doesn't evaluate
// their conditions again, as some hold only once.
void EventHandlerHandlerEx::GoOnWithoutTicks() {
  // Emptying the list first makes the timers that still run find nothing in `ExecuteDelayed`, so
  // no action runs twice.
  for (const size_t condition : std::exchange(delayed_, {})) ExecuteLater(condition);
  // Works on a copy, as `Apply` resets `waiting_` while it still reads the firing it was given.
  if (const auto firing = waiting_) Apply(*firing);
}

void EventHandlerHandlerEx::Apply(const Firing& firing) {
  const size_t condition = firing.condition;
  // Cleared whichever device's report this is: if another one came first, the own report has the
  // same number and will be turned down.
  const auto own = std::exchange(waiting_, std::nullopt);
  ++firingCount_;
  // A `repeatTimes` of 2 ends the handler with the second firing; 0 or less means no limit.
  if (repeatTimes > 0 && --repeatTimes == 0) isFinished_ = true;
  if (condition >= condtions.size() || !condtions[condition]) return;
  condtions[condition]->Take(firing.occasions);
  // `uses_` tells which occasions, such as entries into a trigger, the sub-conditions must mark as used. It
  // is valid only if this device has reported the same condition; otherwise evaluate the sub-conditions here.
  if (!own || own->condition != condition) {
    uses_.clear();
    condtions[condition]->HasSubCondition(uses_);
  }
  for (const BaseCondition::Use& use : std::exchange(uses_, {})) {
    if (use.condition) use.condition->Take(use.occasions);
  }
  // A failed draw ends here, after the occasions and one repetition have been used up.
  if (!firing.passes) return;
  if (actionDelay <= 0) return ExecuteActions(condition);
  if (!NeedsTick()) return ExecuteLater(condition);
  // Each entry is paired with one timer. The timer doesn't know its condition and takes the front
  // entry when it is due.
  delayed_.push_back(condition);
  core::TimeInfoManager::StartLTimer(Lockstep::Math::LFloat(actionDelay).RawValue(), 0,
                                     [self = engine::Ref<EventHandlerHandlerEx>(this)] {
                                       if (self) self->ExecuteDelayed();
                                     });
}

// All delays are equal, so the first entry is due first.
void EventHandlerHandlerEx::ExecuteDelayed() {
  if (delayed_.empty()) return;
  const size_t condition = delayed_.front();
  delayed_.erase(delayed_.begin());
  ExecuteActions(condition);
}

void EventHandlerHandlerEx::ExecuteLater(size_t condition) {
  AfterMatchTime(*this, actionDelay, [this, condition] { ExecuteActions(condition); });
}

void EventHandlerHandlerEx::ExecuteActions(size_t condition) {
  const engine::Ref<BaseCondition> fired = condtions[condition];
  if (!fired) return;
  // Iterates over a copy, so an action may change the handler's list.
  for (const auto& action : std::vector(actions)) {
    // One handler can serve several conditions: an action of group 2 runs only for conditions of
    // group 2.
    if (!action || action->group != fired->group) continue;
    // An action that fails on this device alone must not stop the simulated ones after it.
    GuardStep(*action, [&] { action->Execute(); });
  }
  // Follows the actions, so that `OnFired` also takes in what they have changed, such as the
  // deaths of monsters.
  if (fired) fired->HandleFired();
  if (Room::current) core::Messenger::Broadcast(MessengerEvents::ON_EVENT_EXECUTE, name);
}

void EventHandlerHandlerEx::Describe(engine::TypeBuilder<EventHandlerHandlerEx>& type) {
  using Self = EventHandlerHandlerEx;
  type.Base<EventHandlerHandler>().Fields<&Self::repeatTimes, &Self::probability, &Self::actionDelay>();
}

// ---- Manager

void EventHandlerManager::OnCreated() {
  for (size_t i = eventHandlers.size(); i-- > 0;) {
    if (eventHandlers[i]) eventHandlers[i]->InitEventHandler();
  }
  // `OnFrame` wouldn't be called while a camera above is hidden.
  CallRepeatedly([this] { Update(); }, 0, 0);
}

void EventHandlerManager::Update() {
  // Stops only the evaluation on this device; firings reported by peers still arrive through
  // `OnChange`.
  if (!IsEnabledInMatch(*this)) return;
  for (size_t i = eventHandlers.size(); i-- > 0;) {
    // The index is tested again because the actions of an earlier handler may have shortened the
    // list.
    if (i < eventHandlers.size() && eventHandlers[i]) eventHandlers[i]->HandleUpdate();
  }
}

void EventHandlerManager::Describe(engine::TypeBuilder<EventHandlerManager>& type) {
  type.Base<Component>();
  type.Fields<&EventHandlerManager::eventHandlers>();
}

}  // namespace battle
