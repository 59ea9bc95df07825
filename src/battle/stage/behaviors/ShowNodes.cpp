/*
 * Starts tips, dialogues and camera moves when a stage node is activated, and takes them down when
 * it finishes. The displays that last receive an end callback, made at activation and passed
 * along, through a waiting routine if there is a delay; calling it ends the node. A finish can
 * therefore come while a display is still pending or open, so the finish handlers stop the routine
 * first and then close or move back what has been started. Script slots and the main camera may be
 * missing and are tested before use.
 */
#include "battle/stage/behaviors/ShowNodes.h"

#include "battle/data/DialogueManager.h"
#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/Room.h"
#include "battle/stage/MatchTime.h"
#include "core/MessengerEvents.h"
#include "engine/Guard.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/loop/StepGuard.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

// Routines run on while the node's object is inactive, as the stage waits for their end.
static constexpr auto kLife = engine::RoutineLife::WhileItExists;

// ---- Delay

void DelayedShow::OnActivatedInternal() {
  // A delay of zero or less shows at once, inside the activation, so `Show` may run before this
  // method returns. Overrides that prepare state must do it before they call this one.
  if (delay > 0) {
    StartRoutine(ShowLater(MakeEndCallback()), kRoutine, kLife);
  } else {
    Show(MakeEndCallback());
  }
}

// Takes `ended` by value, as the routine outlives the call that starts it: a reference would
// dangle after the first wait.
engine::Routine DelayedShow::ShowLater(std::function<void()> ended) {
  co_await engine::Seconds(delay);
  Show(std::move(ended));
}

void DelayedShow::Describe(engine::TypeBuilder<DelayedShow>& type) {
  type.Base<RoomBehaviorRepeatable>().Fields<&DelayedShow::delay>();
}

// ---- Tips

void RoomShowTipBehavoir::Show(std::function<void()> ended) {
  DialogueManager::ShowTip(tipID, false, std::move(ended));
}

void RoomShowTipBehavoir::OnFinishedInternal() {
  // In normal play this returns before the base class can stop the routine. With a delay of 3 and
  // a node that ends after 1 second, the tip still opens at 3 seconds.
  if (!LockstepManager::IsCatchingUp()) return;
  // Stop the waiting routine before closing, or it could open the tip again afterwards.
  DelayedShow::OnFinishedInternal();
  if (HasActed()) DialogueManager::CloseTip(tipID);
}

void RoomShowTipBehavoir::Describe(engine::TypeBuilder<RoomShowTipBehavoir>& type) {
  type.Base<DelayedShow>().Fields<&RoomShowTipBehavoir::tipID>();
}

void RoomShowGameTipBehavoir::Show(std::function<void()> ended) {
  using script_slots::LuaFunctionHelper;
  if (!LuaFunctionHelper::OpenGameTipUI) return;
  // `ended` is passed on without a move, because the next line still needs it if the call fails.
  // Otherwise the scripts call it when the tip is over.
  const auto open = [&] { LuaFunctionHelper::OpenGameTipUI(locID, duration, ended); };
  if (!engine::Guard("A tip", open)) ended();
}

void RoomShowGameTipBehavoir::OnFinishedInternal() {
  // The base class cancels a tip that is still waiting for its delay. Only then is an open one
  // closed, and only if this node has acted, so that a node that showed nothing closes nothing.
  DelayedShow::OnFinishedInternal();
  if (HasActed() && script_slots::LuaFunctionHelper::CloseGameTipUI)
    script_slots::LuaFunctionHelper::CloseGameTipUI();
}

void RoomShowGameTipBehavoir::Describe(engine::TypeBuilder<RoomShowGameTipBehavoir>& type) {
  type.Base<DelayedShow>().Fields<&RoomShowGameTipBehavoir::locID, &RoomShowGameTipBehavoir::duration>();
}

void RoomShowMonsterTipBehavior::Show(std::function<void()> ended) {
  using script_slots::LuaFunctionHelper;
  if (!LuaFunctionHelper::OpenMonsterTipUI) return;
  const auto open = [&] { LuaFunctionHelper::OpenMonsterTipUI(monsterID, duration, ended); };
  // If the scripts fail, no one else would call `ended`, so call it here and let the stage go on.
  if (!engine::Guard("A monster's tip", open)) ended();
}

void RoomShowMonsterTipBehavior::OnFinishedInternal() {
  DelayedShow::OnFinishedInternal();
  if (HasActed() && script_slots::LuaFunctionHelper::CloseMonsterTipUI)
    script_slots::LuaFunctionHelper::CloseMonsterTipUI();
}

void RoomShowMonsterTipBehavior::Describe(engine::TypeBuilder<RoomShowMonsterTipBehavior>& type) {
  using Self = RoomShowMonsterTipBehavior;
  type.Base<DelayedShow>().Fields<&Self::monsterID, &Self::duration>();
}

void RoomCloseGameTipBehavoir::OnActivatedInternal() {
  // Set the flag before the base call: without a delay that call runs `Show` at once, which clears
  // it. Set afterwards, it would stay true and `OnShown` would close a tip a second time.
  isOpen_ = true;
  DelayedShow::OnActivatedInternal();
}

void RoomCloseGameTipBehavoir::Show(std::function<void()> ended) {
  if (!script_slots::LuaFunctionHelper::CloseGameTipUI) return;
  // Cleared before the call, so that `OnShown` doesn't close again for the same activation, even
  // if the scripts fail.
  isOpen_ = false;
  // The guard keeps a failing script from skipping `ended` below.
  GuardStep(*this, [] { script_slots::LuaFunctionHelper::CloseGameTipUI(); });
  ended();
}

bool RoomCloseGameTipBehavoir::OnShown(int32_t run) {
  if (!DelayedShow::OnShown(run)) return false;
  // The exchange lets only one of `Show` and `OnShown` close the tip. With a delay of 2, if
  // `OnShown` comes after 1 second, the flag is still true and the tip is closed here, ahead of
  // the routine.
  if (std::exchange(isOpen_, false) && script_slots::LuaFunctionHelper::CloseGameTipUI) {
    GuardStep(*this, [] { script_slots::LuaFunctionHelper::CloseGameTipUI(); });
  }
  return true;
}

void RoomShowTaskAimBehavoir::OnActivatedInternal() {
  if (script_slots::LuaFunctionHelper::OpenTaskAimUI && delay > 0) {
    // The delayed display is independent of the node's end: with a delay of 2, `End` below runs
    // now and the task appears 2 seconds of match time later.
    AfterMatchTime(*this, delay, [this] { ShowLater(); });
  } else if (script_slots::LuaFunctionHelper::OpenTaskAimUI) {
    // End the node on all devices, even if showing fails on this one.
    GuardStep(*this, [this] { script_slots::LuaFunctionHelper::OpenTaskAimUI(locID, duration); });
  }
  End();
}

void RoomShowTaskAimBehavoir::ShowLater() {
  // The slot is tested again, as time has passed since the activation tested it.
  if (script_slots::LuaFunctionHelper::OpenTaskAimUI)
    script_slots::LuaFunctionHelper::OpenTaskAimUI(locID, duration);
}

void RoomShowTaskAimBehavoir::Describe(engine::TypeBuilder<RoomShowTaskAimBehavoir>& type) {
  using Self = RoomShowTaskAimBehavoir;
  type.Base<RoomBehaviorRepeatable>().Fields<&Self::locID, &Self::duration, &Self::delay>();
}

// ---- Dialogues and events

void RoomDialogueBehavior::OnActivatedInternal() {
  DialogueManager::ShowDialogue(dialogueID, false, MakeEndCallback());
}

// Other players may read on after the first one has closed the dialogue, but this player has missed it.
void RoomDialogueBehavior::OnFinishedInternal() {
  if (HasActed() && LockstepManager::IsCatchingUp()) DialogueManager::CloseDialogue(dialogueID);
}

void RoomDialogueBehavior::Describe(engine::TypeBuilder<RoomDialogueBehavior>& type) {
  type.Base<RoomBehavior>().Fields<&RoomDialogueBehavior::dialogueID>();
}

void RoomTutorialEventBehavior::OnActivatedInternal() {
  core::Messenger::Broadcast(MessengerEvents::TUTORIAL_EVENT, eventID);
}

void RoomTutorialEventBehavior::Describe(engine::TypeBuilder<RoomTutorialEventBehavior>& type) {
  type.Base<RoomBehavior>();
  type.Fields<&RoomTutorialEventBehavior::eventID>();
}

// ---- Cameras

void RoomMoveCameraBehavior::OnTriggeredInternal() {
  // The pause lasts as long as `pause_` holds the handle. It is taken at the trigger and not in
  // `MoveCamera`, so it begins even if there turns out to be no target; the finish then releases
  // it.
  if (pauseGameOnRunning && Room::current) pause_ = Room::current->HoldPlay();
}

void RoomMoveCameraBehavior::OnActivatedInternal() {
  if (target) {
    StartRoutine(MoveCamera(), kRoutine, kLife);
  } else {
    End();
  }
}

// `keepTime` counts from the start of the move and so includes the way there. With the defaults,
// the camera travels for 1 second, is called back at 2 seconds, and the node ends at 3 seconds,
// after `moveBackTime`.
engine::Routine RoomMoveCameraBehavior::MoveCamera() {
  const auto ended = MakeEndCallback();
  if (MainCamera::current) MainCamera::current->StartFreeMove(*target, moveToTime, keepOffset);
  // Set even without a camera, since `MoveBack` tests for one itself.
  isAway_ = true;
  co_await engine::Seconds(keepTime);
  MoveBack();
  co_await engine::Seconds(moveBackTime);
  ended();
}

void RoomMoveCameraBehavior::MoveBack() {
  // Both the routine and the finish call this. The exchange makes the second call do nothing, so a
  // return under way isn't started again.
  if (std::exchange(isAway_, false) && MainCamera::current) MainCamera::current->StopFreeMove(moveBackTime);
}

void RoomMoveCameraBehavior::OnFinishedInternal() {
  // Stop the routine first, so that it can't resume after the finish has moved the camera back.
  StopRoutine(kRoutine);
  // Another client may have ended the node before this client has moved its camera back.
  MoveBack();
  pause_.reset();
}

// Release the pause here, in the same tick on all clients. The destructor would do it only at the end of the
// frame.
void RoomMoveCameraBehavior::OnDestroyed() {
  if (Room::current) pause_.reset();
}

void RoomMoveCameraBehavior::Describe(engine::TypeBuilder<RoomMoveCameraBehavior>& type) {
  using Self = RoomMoveCameraBehavior;
  type.Base<RoomBehaviorRepeatable>()
      .Fields<&Self::target, &Self::moveToTime, &Self::moveBackTime, &Self::keepTime,
              &Self::pauseGameOnRunning>()
      .InertFields<&Self::keepOffset>();
}

void RoomCameraStateBehavoir::OnActivatedInternal() {
  if (MainCamera::current) MainCamera::current->StartCustomState(cameraState);
}

void RoomCameraStateBehavoir::OnFinishedInternal() {
  // Without `HasActed`, a node that never set its state would stop one that something else has
  // set.
  if (restoreOnEnd && HasActed() && MainCamera::current) MainCamera::current->StopCustomState();
}

void RoomCameraStateBehavoir::Describe(engine::TypeBuilder<RoomCameraStateBehavoir>& type) {
  using Self = RoomCameraStateBehavoir;
  type.Base<RoomBehaviorRepeatable>();
  type.Fields<&Self::restoreOnEnd>().InertFields<&Self::cameraState>();
}

void RoomPlayMonsterEnterCameraBehavoir::OnActivatedInternal() {
  camera_ = roomCamera ? roomCamera.Get() : GetSceneObject().GetComponentInChildren<EntranceCamera>(true);
  // Leave before the AI is locked, so that this early end has nothing to undo.
  if (!camera_ || cameraAnimName.empty()) {
    End();
    return;
  }
  // Remember the room along with the lock: `Unlock` compares it with the current room and does
  // nothing if it is unset.
  lockedRoom_ = Room::current.Get();
  Battlefield::current->LockAllCharactersAI();
  entrance_ = camera_->Play(cameraAnimName, MakeEndCallback());
}

void RoomPlayMonsterEnterCameraBehavoir::OnFinishedInternal() {
  Unlock();
  // `entrance_` tells the camera which entrance to end: the one that this node started.
  if (camera_) camera_->End(entrance_);
}

// A node destroyed in the middle of the entrance must still give the characters their AI back.
void RoomPlayMonsterEnterCameraBehavoir::OnDestroyed() {
  Unlock();
}

void RoomPlayMonsterEnterCameraBehavoir::Unlock() {
  // Emptying `lockedRoom_` first means that one lock is undone at most once, though a finish may
  // be followed by the destruction.
  const engine::Ref<Room> room = std::exchange(lockedRoom_, {});
  // The next match may have begun already.
  if (room && room == Room::current) Battlefield::current->UnlockAllCharactersAI();
}

void RoomPlayMonsterEnterCameraBehavoir::Describe(
    engine::TypeBuilder<RoomPlayMonsterEnterCameraBehavoir>& type) {
  using Self = RoomPlayMonsterEnterCameraBehavoir;
  type.Base<RoomBehavior>();
  type.Fields<&Self::cameraAnimName, &Self::roomCamera>();
}

}  // namespace battle
