/*
 * Maps conditions such as a click or the object's removal to event ids and broadcasts the id when
 * its condition occurs. The designers' list is copied into `events_` once, by whichever of
 * `OnCreated`, `AddTrigger` and `RemoveTrigger` runs first; `TriggerIf` looks only there and sends
 * nothing for a condition without an id. A press is remembered in `press_` until its click, so
 * that an object destroyed in between can still send the click before the removal.
 */
#include "interface/tutorial/TutorialEventTrigger.h"

#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "engine/Service.h"
#include "engine/ui/input/Pointers.h"

namespace interface {

using engine::Service;
using engine::ui::Pointer;
using engine::ui::Pointers;
using Condition = TutorialEventTrigger::Condition;

void TutorialEventTrigger::TriggerInfo::Describe(engine::TypeBuilder<TriggerInfo>& type) {
  type.Fields<&TriggerInfo::eventID, &TriggerInfo::condition>();
}

void TutorialEventTrigger::Describe(engine::TypeBuilder<TutorialEventTrigger>& type) {
  using Self = TutorialEventTrigger;
  engine::Registry::Add<Condition>();
  type.Base<Component>().Fields<&Self::triggers>();
  const auto tell = [&]<Condition condition>(const char* event) {
    type.Method(event, [](Self& self) { self.TriggerIf(condition); });
  };
  type.Methods<&Self::OnClick, &Self::OnPress>();
  tell.operator()<Condition::OnDragStart>("OnDragStart");
  tell.operator()<Condition::OnDragEnd>("OnDragEnd");
}

Condition TutorialEventTrigger::ParseCondition(const std::string& name) {
  // Names are tried first, then numbers, so "OnClick" and "5" give the same condition.
  const auto known = engine::TypeOf<Condition>().GetEnumNames();
  const auto found = std::ranges::find(known, name, &engine::EnumName::name);
  if (found != known.end()) return static_cast<Condition>(found->value);
  return static_cast<Condition>(engine::ParseInt32(name));
}

void TutorialEventTrigger::Setup() {
  // The flag is set before the loop because `AddTrigger` calls `Setup` again, which would
  // otherwise recurse without end. If entries share a condition, the last id that isn't empty
  // wins.
  if (std::exchange(isReady_, true)) return;
  for (const TriggerInfo& trigger : triggers) AddTrigger(trigger.condition, trigger.eventID);
}

void TutorialEventTrigger::OnCreated() {
  Setup();
  TriggerIf(Condition::OnCreated);
}

void TutorialEventTrigger::OnPress(bool pressed) {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  press_ = pointer && !pointer->cancelled ? pointer->press : 0;
  TriggerIf(pressed ? Condition::OnPress : Condition::OnRelease);
}

void TutorialEventTrigger::OnClick() {
  // With the press cleared, `OnDestroyed` doesn't send the same click a second time.
  press_ = 0;
  TriggerIf(Condition::OnClick);
}

void TutorialEventTrigger::OnDestroyed() {
  // A button that closes its own page is destroyed before this component hears the click.
  if (press_ != 0 && Service<Pointers>().HasClicked(press_)) OnClick();
  TriggerIf(Condition::OnRemoved);
}

void TutorialEventTrigger::AddTrigger(Condition condition, const std::string& eventID) {
  Setup();
  if (!eventID.empty()) events_[condition] = eventID;
}

void TutorialEventTrigger::RemoveTrigger(Condition condition) {
  // Copy the list first: a later `Setup` would bring the removed trigger back.
  Setup();
  events_.erase(condition);
}

void TutorialEventTrigger::TriggerIf(Condition condition) {
  const auto found = events_.find(condition);
  // Send a copy of the id: listeners may change `events_`.
  if (found != events_.end())
    core::Messenger::Broadcast(MessengerEvents::TUTORIAL_EVENT, std::string(found->second));
}

}  // namespace interface
