/*
 * Carries out what scene events trigger. The simulated actions change the match itself (objects,
 * gates, monsters, AI, its end), and one of them among a handler's actions is enough to route the
 * handler's firings through the room while the match runs. The others affect music, lighting,
 * dialogues and tips on this device or send a message. Actions with a `delay` hand a callback to
 * `AfterMatchTime`, so they read their fields and check their conditions when the delay is over,
 * not when `Execute` is called. `Describe` lists just a class's own fields and leaves the
 * inherited ones to its base.
 */
#include "battle/stage/events/SceneActions.h"

#include "battle/data/DialogueManager.h"
#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "battle/stage/Gate.h"
#include "battle/stage/MatchTime.h"
#include "core/MessengerEvents.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

// ---- In the simulation

void ClosePortalBlockAction::Execute() {
  Room::EnableObjects(portalBlocks, false);
}

void ClosePortalBlockAction::Describe(engine::TypeBuilder<ClosePortalBlockAction>& type) {
  type.Base<SimulatedAction>();
  type.Fields<&ClosePortalBlockAction::portalBlocks>();
}

void EnableObjectAction::Execute() {
  Room::EnableObjects(objects, mode == Mode::Enable);
}

void EnableObjectAction::Describe(engine::TypeBuilder<EnableObjectAction>& type) {
  type.Base<SimulatedAction>().Fields<&EnableObjectAction::mode, &EnableObjectAction::objects>();
}

void GateAction::Execute() {
  for (const auto& object : gates) {
    // An entry without a matching gate gives null and is skipped, so the gates after it still
    // move.
    Gate* const gate = object ? FindInMatch<Gate>(*object, &TakesPart) : nullptr;
    if (!gate) continue;
    if (mode == Mode::Open) {
      gate->Open();
    } else {
      gate->Close();
    }
  }
}

void GateAction::Describe(engine::TypeBuilder<GateAction>& type) {
  type.Base<SimulatedAction>().Fields<&GateAction::gates, &GateAction::mode>();
}

void KillMonsterAction::OnCreated() {
  // Looks up the components once. Waves that a handler creates later are still reached, because
  // `ForEach` reads its list of waves anew at each call.
  spawners_.Follow(monsterSpawners);
}

void KillMonsterAction::Execute() {
  // Collected first: a death may start the next wave.
  std::vector<engine::Ref<MonsterSpawner>> spawners;
  spawners_.ForEach([&](MonsterSpawner& spawner, size_t) { spawners.emplace_back(&spawner); });
  for (const auto& spawner : spawners) {
    // Tested again right before use, as `Stop` has run on the earlier spawners since the
    // references were collected.
    if (spawner) spawner->Stop();
  }
}

void KillMonsterAction::Describe(engine::TypeBuilder<KillMonsterAction>& type) {
  type.Base<SimulatedAction>();
  type.Fields<&KillMonsterAction::monsterSpawners>();
}

void LockCharactersAction::Execute() {
  if (locked) {
    Battlefield::current->LockAllCharactersAI();
  } else {
    Battlefield::current->UnlockAllCharactersAI();
  }
}

void LockCharactersAction::Describe(engine::TypeBuilder<LockCharactersAction>& type) {
  type.Base<SimulatedAction>().Fields<&LockCharactersAction::locked>();
}

void StageCompleteAction::Execute() {
  if (Room::current) Room::current->Finish();
}

// ---- Sound and light

void PlayAudioAction::Execute() {
  // The callback captures `this`, so a `clip` or `audioVolume` changed during the delay takes
  // effect.
  AfterMatchTime(*this, delay, [this] { LocalClient::current->PlayMusic(clip, audioVolume); });
}

void PlayAudioAction::Describe(engine::TypeBuilder<PlayAudioAction>& type) {
  using Self = PlayAudioAction;
  type.Base<BaseAction>().Fields<&Self::audioVolume, &Self::delay, &Self::clip>();
}

void FadeOutAudioAction::Execute() {
  LocalClient::current->FadeOutMusic();
}

namespace {

// The fog of an action or of the render settings, as references.
auto FogOf(auto& look) {
  // Assigning one such tuple to another copies the six values through the references, and `==`
  // compares all six. Both types must therefore have members with these names.
  return std::tie(look.fog, look.fogColor, look.fogMode, look.fogDensity, look.fogStartDistance,
                  look.fogEndDistance);
}

}  // namespace

void RenderSettingsAction::Execute() {
  auto& scene = engine::Service<engine::RenderSettings>();
  // Saved only if no action is current. Otherwise the scene already shows an action's look, and
  // saving that would lose the settings to return to: if A and then B execute, `original_` still
  // holds what was there before A.
  if (!current_) original_ = scene;
  current_ = this;
  FogOf(scene) = FogOf(*this);
  scene.ambientLight = ambientLight;
  scene.skybox = skybox;
}

// Restores only what nobody has changed since: the fog component of this scene may have ended before, and the
// next scene may have set its own look.
void RenderSettingsAction::OnDestroyed() {
  // An action that a later one has replaced restores nothing, or it would wipe out the look of the
  // current one.
  if (current_ != this) return;
  current_ = nullptr;
  auto& scene = engine::Service<engine::RenderSettings>();
  // The fog counts as a unit: if somebody has changed one of its six values, all six stay as they
  // are. Ambient light and sky are decided separately.
  if (FogOf(scene) == FogOf(*this)) FogOf(scene) = FogOf(original_);
  if (scene.ambientLight == ambientLight) scene.ambientLight = original_.ambientLight;
  if (scene.skybox == skybox) scene.skybox = original_.skybox;
}

void RenderSettingsAction::Describe(engine::TypeBuilder<RenderSettingsAction>& type) {
  using Self = RenderSettingsAction;
  type.Base<BaseAction>()
      .Fields<&Self::fog, &Self::fogColor, &Self::fogMode, &Self::fogDensity, &Self::fogStartDistance,
              &Self::fogEndDistance, &Self::ambientLight, &Self::skybox>();
}

// ---- Dialogues and tips

bool ShowDialogueActionBase::CheckCondition() const {
  switch (openCondition) {
    case CoditionType::None:
      return true;
    case CoditionType::StageNotCompleted:
      // Without a room no stage can be completed, so the condition holds.
      return !Room::current || !Room::current->status.isCompleted;
    case CoditionType::NeverTriggered:
      return !IsTriggered();
  }
  // Reached only if `openCondition` is a number outside the enum; nothing opens then.
  return false;
}

void ShowDialogueActionBase::Execute() {
  // `Show` makes its checks after the delay. With `StageNotCompleted` and a delay of 3, a stage
  // completed in second 2 keeps the dialogue from opening.
  AfterMatchTime(*this, delay, [this] { Show(); });
}

// Opens nothing while missed frames run: the player would have to close all that was shown meanwhile.
void ShowDialogueActionBase::Show() {
  // Closing skips both checks below, so it also works while missed frames run.
  if (mode == Mode::Close) {
    OnClose();
  } else if (!LockstepManager::IsCatchingUp() && CheckCondition()) {
    OnOpen();
  }
}

void ShowDialogueActionBase::Describe(engine::TypeBuilder<ShowDialogueActionBase>& type) {
  using Self = ShowDialogueActionBase;
  type.Base<BaseAction>().Fields<&Self::mode, &Self::openCondition, &Self::delay>();
}

void ShowDialogueAction::OnOpen() {
  // `IsRecorded` is true only for `NeverTriggered`, the one condition that later asks
  // `IsTriggered`.
  DialogueManager::ShowDialogue(dialogueID, IsRecorded(), {});
}
void ShowDialogueAction::OnClose() {
  DialogueManager::CloseDialogue(dialogueID);
}
bool ShowDialogueAction::IsTriggered() const {
  return DialogueManager::IsDialogueTriggered(dialogueID);
}

void ShowDialogueAction::Describe(engine::TypeBuilder<ShowDialogueAction>& type) {
  type.Base<ShowDialogueActionBase>();
  type.Fields<&ShowDialogueAction::dialogueID>();
}

void ShowTipAction::OnOpen() {
  DialogueManager::ShowTip(tipID, IsRecorded(), {});
}
void ShowTipAction::OnClose() {
  DialogueManager::CloseTip(tipID);
}
bool ShowTipAction::IsTriggered() const {
  return DialogueManager::IsTipTriggered(tipID);
}

void ShowTipAction::Describe(engine::TypeBuilder<ShowTipAction>& type) {
  type.Base<ShowDialogueActionBase>().Fields<&ShowTipAction::tipID>();
}

void ShowGameTipAction::Execute() {
  AfterMatchTime(*this, delay, [this] { Show(); });
}

void ShowGameTipAction::Show() {
  // While the slot is empty, nothing is shown. Catching up is checked when the delay is over, so a
  // tip that was due during missed frames is dropped, not postponed.
  if (script_slots::LuaFunctionHelper::OpenGameTipUI && !LockstepManager::IsCatchingUp())
    script_slots::LuaFunctionHelper::OpenGameTipUI(locID, duration, {});
}

void ShowGameTipAction::Describe(engine::TypeBuilder<ShowGameTipAction>& type) {
  using Self = ShowGameTipAction;
  type.Base<BaseAction>().Fields<&Self::locID, &Self::duration, &Self::delay>();
}

void ShowTaskAimAction::Execute() {
  // Unlike a game tip, this opens at once and also while missed frames run.
  if (script_slots::LuaFunctionHelper::OpenTaskAimUI)
    script_slots::LuaFunctionHelper::OpenTaskAimUI(locID, duration);
}

void ShowTaskAimAction::Describe(engine::TypeBuilder<ShowTaskAimAction>& type) {
  type.Base<BaseAction>().Fields<&ShowTaskAimAction::locID, &ShowTaskAimAction::duration>();
}

void TutorialEventAction::Execute() {
  core::Messenger::Broadcast(MessengerEvents::TUTORIAL_EVENT, eventID);
}

void TutorialEventAction::Describe(engine::TypeBuilder<TutorialEventAction>& type) {
  type.Base<BaseAction>().Fields<&TutorialEventAction::eventID>();
}

void TestAction::Execute() {
  engine::Log::Info("-----------TestAction Execute");
}

void TestAction::Describe(engine::TypeBuilder<TestAction>& type) {
  type.Base<BaseAction>().Fields<&TestAction::test>();
}

}  // namespace battle
