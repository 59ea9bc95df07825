/*
 * Carries out what the tutorial's scripts ask for. `ShowMask` opens the mask, points a finger and
 * arms an event; the last two leave undo functions in `onMaskClosed_`, which `CloseMask` runs.
 * `FollowTargets` compares the visibility of each finger's target with the state seen before, so
 * that fingers come and go with their targets. State watches and effects take their numbers from
 * one counter, `lastSerial_`, and callbacks use these numbers to find their own entry or to learn
 * that it is gone.
 */
#include "interface/tutorial/UITutorial.h"

#include "battle/room/Room.h"
#include "core/DispatcherEx.h"
#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "engine/As.h"
#include "engine/LifeRef.h"
#include "engine/base/Log.h"
#include "engine/base/Split.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/layout/Table.h"
#include "interface/followers/Follower.h"

namespace interface {

using engine::Log;
using engine::SceneObject;
using engine::Transform;
using engine::ui::ScrollView;
using engine::ui::Widget;
using Condition = TutorialEventTrigger::Condition;

namespace {

void ShowFinger(SceneObject& finger, Transform& at) {
  finger.SetActive(true);
  UIUtils::ReplayTween(finger);
  auto& follower = finger.GetOrAddComponent<Follower>();
  follower.disableWithTarget = false;  // `FollowTargets` hides the finger, and shows it again
  follower.ResetTarget(&at);
}

void TellTutorial(const std::string& eventID) {
  core::Messenger::Broadcast(MessengerEvents::TUTORIAL_EVENT, eventID);
}

void LayOutParent(const SceneObject& object) {
  if (const Transform* const parent = object.GetTransform().GetParent())
    UIUtils::Reposition(parent->GetSceneObject(), {}, true);
}

// Position of an item in its list, and the number of the list's columns; 0 columns stand for a single row.
struct ItemPlace {
  int32_t index = 0;
  int32_t count = 0;
  int32_t columns = 0;
};
// A `Table` supplies its own list of children. Under another parent the active children, in their
// order, count as one row, so `columns` stays 0. Without a parent `count` is 0, which
// `GetDragAmount` treats like a list of one item.
ItemPlace FindPlace(const Transform& item) {
  ItemPlace place;
  const Transform* const parent = item.GetParent();
  if (!parent) return place;
  std::vector<Transform*> all;
  if (const auto* const table = parent->GetComponent<engine::ui::Table>()) {
    place.columns = table->columns;
    all = table->GetChildList();
  } else {
    std::ranges::copy_if(parent->GetChildren(), std::back_inserter(all),
                         [](auto* child) { return child->GetSceneObject().IsActiveSelf(); });
  }
  place.count = static_cast<int32_t>(all.size());
  const auto found = std::ranges::find(all, &item);
  // An inactive item is missing from the copied children and is then treated as the first one.
  place.index = found == all.end() ? 0 : static_cast<int32_t>(found - all.begin());
  return place;
}

// Turns a place into fractions from 0 to 1. In one column of 5 items, index 1 gives {0, 0.25}; the
// same item in a single row gives {0.25, 0}.
engine::Vector2 GetDragAmount(const ItemPlace& place) {
  // With fewer than two items `last` would be 0 or less, and it serves as a divisor below.
  if (place.count < 2) return {};
  const auto part = [](int32_t at, int32_t last) {
    return static_cast<float>(at) / static_cast<float>(last);
  };
  const int32_t columns = place.columns, last = place.count - 1;
  // Handle both one-line layouts first. What remains has at least 2 columns, so `columns - 1` can
  // be a divisor.
  if (columns == 1) return {0, part(place.index, last)};
  if (columns < 1) return {part(place.index, last), 0};
  const int32_t lastRow = (last + columns - 1) / columns;
  return {part(place.index % columns, columns - 1), part(place.index / columns, lastRow)};
}

}  // namespace

void UITutorial::Describe(engine::TypeBuilder<UITutorial>& type) {
  using Self = UITutorial;
  type.Base<Component>().Fields<&Self::fxDepth>().Properties<&Self::fxDepth>();
  type.Methods<&Self::Reset, &Self::AddEvent, &Self::RemoveEvent, &Self::ListenCharacterStateEventOnce>();
  // This function does nothing: no character has armour that can break.
  type.Method("ListenCharacterArmorBrokenOnce", [](Self&, std::string, std::string) {});
  type.Methods<&Self::EnableUI, &Self::DisableUI, &Self::FocusItemOfScrollView, &Self::SetScrollViewDrag,
               &Self::PlayUIFX, &Self::StopUIFX, &Self::ShowMask, &Self::CloseMask>();
  type.Method("FindUIObject",
              [](Self&, std::string root, std::string path, bool ignoreInactive, bool logErrorOnMiss) {
                return UIUtils::FindUIObject(root, path, ignoreInactive, logErrorOnMiss);
              });
}

void UITutorial::OnCreated() {
  fxPlane_ = Plane::Through({0, 0, fxDepth}, {0, 0, -1});
  // Without "Frame", or without a mask in it, the component still runs, but `ShowMask` does
  // nothing.
  tutoRoot_ = GetTransform().Find("Frame");
  if (tutoRoot_) mask_ = tutoRoot_->GetSceneObject().GetComponentInChildren<TutorialMask>(true);
  if (mask_) mask_->Setup();
  Reset();
}

// `EndWatch` takes the entry out of the map, so the loop comes to an end, and characters that
// outlive this component keep no handler of it. Effects still loading are stopped by their own
// callbacks, which find `self` empty.
void UITutorial::OnDestroyed() {
  while (!watches_.empty()) EndWatch(watches_.begin()->first);
  for (const auto& [key, running] : fxMap_) UIUtils::StopUIFX(running.played);
}

void UITutorial::Reset() {
  // Forget the fingers too: otherwise `FollowTargets` could show one again when its target
  // reappears.
  pointings_.clear();
  if (!tutoRoot_) return;
  for (Transform* const child : tutoRoot_->GetChildren()) child->GetSceneObject().SetActive(false);
}

// ---- Events

void UITutorial::AddEvent(const std::string& root, const std::string& pos, const std::string& condition,
                          const std::string& eventID) {
  // The flags are `ignoreInactive` and `logErrorOnMiss`: hidden objects are accepted, and the
  // lookup itself reports a miss, so a plain return is enough.
  SceneObject* const object = UIUtils::FindUIObject(root, pos, false, true);
  if (!object) return;
  // Parse before adding the component, so that an invalid name, which throws, leaves the object as
  // it was.
  const Condition when = TutorialEventTrigger::ParseCondition(condition);
  object->GetOrAddComponent<TutorialEventTrigger>().AddTrigger(when, eventID);
}

void UITutorial::RemoveEvent(const std::string& root, const std::string& pos, const std::string& condition) {
  const SceneObject* const object = UIUtils::FindUIObject(root, pos, false, true);
  if (!object) return;
  const Condition when = TutorialEventTrigger::ParseCondition(condition);
  if (auto* const trigger = object->GetComponent<TutorialEventTrigger>()) trigger->RemoveTrigger(when);
}

// Keeps a handler on the character until a wanted state is entered or this component is destroyed.
// The names are compared whole: "A;B" matches the states "A" and "B", but not "AB".
void UITutorial::ListenCharacterStateEventOnce(const std::string& characterName,
                                               const std::string& stateNames,
                                               const std::string& tutoEventID) {
  // A missing room and a character that is not fightable both give null here and end in the same
  // error.
  auto* const character = engine::As<battle::FightableCharacter>(
      battle::Room::current ? battle::Room::current->GetCharacter(characterName) : nullptr);
  if (!character) return Log::Error("Cannot find fightable character : {0}", characterName);
  const int64_t serial = ++lastSerial_;
  // `EndWatch` comes last in this handler, as it drops the handler that is running. The queued
  // function has its own copy of `id` and does not depend on the watch.
  const auto entered = [this, serial, meant = engine::LifeRef(character),
                        states = engine::Split(stateNames, ';'), id = tutoEventID](const std::string& state) {
    if (!meant) return EndWatch(serial);
    if (std::ranges::find(states, state) == states.end()) return;
    // Send the message after the battle's tick: it runs scripts, which must not run inside a tick.
    core::DispatcherEx::RunOnMainThread([self = engine::Ref(this), id] {
      // The component may be destroyed before the queued function runs.
      if (self) TellTutorial(id);
    });
    EndWatch(serial);
  };
  // Store the watch before subscribing: `EndWatch` finds it by its number and needs the same
  // delegate to unsubscribe.
  watches_[serial] = {character, {this, entered}};
  character->OnCurrentStateChangedEvent.Add(watches_[serial].handler);
}

// Takes the entry out before unsubscribing, so a second call with the same number does nothing.
void UITutorial::EndWatch(int64_t serial) {
  const auto watch = watches_.extract(serial);
  if (watch && watch.mapped().character)
    watch.mapped().character->OnCurrentStateChangedEvent.Remove(watch.mapped().handler);
}

// ---- Widgets

void UITutorial::EnableUI(const std::string& pathRoot, const std::string& path, const std::string& posRoot,
                          const std::string& pos, bool reposition, bool disableWithPos) {
  SceneObject* const object = UIUtils::FindUIObject(pathRoot, path, false, true);
  if (!object) return;
  object->SetActive(true);
  UIUtils::ReplayTween(*object);
  // This lookup ignores inactive objects, unlike the one above, so the object can be tied only to
  // a `pos` that is active now. With an empty `pos`, a follower from an earlier call is left as it
  // is.
  if (const SceneObject* const at = pos.empty() ? nullptr : UIUtils::FindUIObject(posRoot, pos, true, true)) {
    auto& follower = object->GetOrAddComponent<Follower>();
    follower.disableWithTarget = disableWithPos;
    follower.ResetTarget(&at->GetTransform());
  }
  // The parent is laid out only if `Reposition` returns false for the object itself.
  if (reposition && !UIUtils::Reposition(*object, {}, true)) LayOutParent(*object);
}

void UITutorial::DisableUI(const std::string& root, const std::string& path, bool reposition) {
  SceneObject* const object = UIUtils::FindUIObject(root, path, false, true);
  if (!object) return;
  object->SetActive(false);
  if (reposition) LayOutParent(*object);
}

// Measures the place among the children of the item's direct parent. `path` must therefore name
// the list's item itself, not a button inside it, whose siblings would be counted instead.
void UITutorial::FocusItemOfScrollView(const std::string& root, const std::string& path) {
  const SceneObject* const item = UIUtils::FindUIObject(root, path, false, true);
  auto* const view = item ? item->GetComponentInParent<ScrollView>(true) : nullptr;
  if (!view) return;
  const engine::Vector2 amount = GetDragAmount(FindPlace(item->GetTransform()));
  view->SetDragAmount(amount.x, amount.y, false);
}

void UITutorial::SetScrollViewDrag(const std::string& root, const std::string& path, float dragX,
                                   float dragY) {
  // `path` must name the object that holds the `ScrollView`; its parents are not searched.
  const SceneObject* const object = UIUtils::FindUIObject(root, path, false, true);
  auto* const view = object ? object->GetComponent<ScrollView>() : nullptr;
  if (view) view->SetDragAmount(dragX, dragY, false);
}

// ---- Effects

void UITutorial::PlayUIFX(const std::string& fxName, const std::string& pos) {
  if (fxName.empty() || pos.empty()) return;
  StopUIFX(fxName, pos);
  const FXKey key(fxName, pos);
  const int64_t serial = ++lastSerial_;
  // Record the number before asking for the effect, so that the callback finds it however early it
  // comes. If request 7 is replaced by request 8 while loading, the callback of 7 sees 8 and stops
  // its own effect.
  fxMap_[key].serial = serial;
  UIUtils::PlayUIFX(
      fxName, fxPlane_, pos, false, [self = engine::Ref(this), key, serial](const battle::PlayedFX& played) {
        // Check `contains` first, as `[]` would create an entry for an effect that has been
        // stopped.
        const bool isWanted = self && self->fxMap_.contains(key) && self->fxMap_[key].serial == serial;
        if (!isWanted) return UIUtils::StopUIFX(played);
        self->fxMap_[key].played = played;
      });
}

// Also cancels an effect that is still loading: its entry is gone, so the callback in `PlayUIFX`
// stops it on arrival.
void UITutorial::StopUIFX(const std::string& fxName, const std::string& pos) {
  if (const auto running = fxMap_.extract(FXKey(fxName, pos))) UIUtils::StopUIFX(running.mapped().played);
}

// ---- The mask

void UITutorial::ShowMask(Transform* target, Transform* maskTarget, const std::string& finger,
                          const std::string& eventCondition, const std::string& eventID,
                          const std::string& maskEventID, bool disableWithTarget, bool pause,
                          bool fullScreenClick, bool pointMaskTarget, int32_t mt, Transform* tipTarget) {
  if (!target || !mask_) return;
  // Parse the condition before opening the mask. An invalid name throws, and nothing would close the mask.
  const Condition when = eventID.empty() ? Condition() : TutorialEventTrigger::ParseCondition(eventCondition);
  // A target without a widget gets no mask, yet its finger and its event are still set up below.
  if (auto* const widget = target->GetComponent<Widget>()) {
    mask_->Open(widget, maskTarget ? maskTarget->GetComponent<Widget>() : nullptr,
                {tipTarget, maskEventID, disableWithTarget, pause, fullScreenClick,
                 static_cast<TutorialMask::MaskType>(mt)});
  } else {
    Log::Error("Cannot find UIWidget from {0} when show tutorial mask.", target->GetSceneObject().GetName());
  }
  // The finger may point at `maskTarget`, but the event is awaited on `target` in either case.
  if (!finger.empty()) PointAt(finger, pointMaskTarget && maskTarget ? *maskTarget : *target);
  if (!eventID.empty()) Arm(target->GetSceneObject(), when, eventID);
}

void UITutorial::PointAt(const std::string& finger, Transform& at) {
  const Transform* const found = tutoRoot_ ? tutoRoot_->Find(finger) : nullptr;
  if (!found) return;
  SceneObject& object = found->GetSceneObject();
  // A new `Pointing` starts with `isShown` false, so the finger must be hidden to match.
  // `FollowTargets` acts on changes alone and would leave it visible for a hidden target.
  object.SetActive(false);
  // A finger has one target at a time: with two entries, each could switch it against the other.
  std::erase_if(pointings_, [&](const Pointing& one) { return one.finger == &object; });
  pointings_.push_back({&object, &at});
  FollowTargets();
  onMaskClosed_.push_back([shown = engine::Ref(&object)] {
    if (shown) shown->SetActive(false);
  });
}

void UITutorial::FollowTargets() {
  for (Pointing& one : pointings_) {
    // A destroyed target counts as unseen, which hides its finger.
    const bool isSeen = one.target && one.target->GetSceneObject().IsActiveInHierarchy();
    // Store the new state and go on only if it differs from the old one. Otherwise the finger's
    // tween would restart in every frame.
    if (std::exchange(one.isShown, isSeen) == isSeen || !one.finger) continue;
    isSeen ? ShowFinger(*one.finger, *one.target) : one.finger->SetActive(false);
  }
}

void UITutorial::Arm(SceneObject& target, Condition condition, const std::string& eventID) {
  auto& trigger = target.GetOrAddComponent<TutorialEventTrigger>();
  trigger.AddTrigger(condition, eventID);
  // Refer to the trigger weakly, as the target may be destroyed before the mask closes.
  onMaskClosed_.push_back([armed = engine::Ref(&trigger), condition] {
    if (armed) armed->RemoveTrigger(condition);
  });
}

void UITutorial::CloseMask() {
  if (mask_) mask_->Close();
  // Drop the pointings as well as hiding the fingers, so that no later frame brings one back.
  pointings_.clear();
  // Empty the list before running it: functions added meanwhile wait for the next closing, and
  // none runs twice.
  for (const auto& undo : std::exchange(onMaskClosed_, {})) undo();
}

}  // namespace interface
