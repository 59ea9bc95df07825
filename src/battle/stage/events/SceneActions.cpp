#include "battle/stage/events/SceneActions.h"

#include "battle/data/DialogueManager.h"
#include "battle/room/Room.h"
#include "battle/stage/Gate.h"
#include "battle/stage/MonsterSpawner.h"
#include "core/Messenger.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/stage/rendering/RenderSettings.h"
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace battle {

namespace {

void EnableAll(const Objects& objects, bool enabled) {
  for (const auto& object : objects) {
    if (object) object->SetActive(enabled);
  }
}

}  // namespace

// ---- In the simulation

void ClosePortalBlockAction::Execute() {
  EnableAll(portalBlocks, false);
}

void ClosePortalBlockAction::Describe(engine::TypeBuilder<ClosePortalBlockAction>& type) {
  type.Name("ClosePortalBlockAction").Base<SimulatedAction>();
  type.Field("portalBlocks", &ClosePortalBlockAction::portalBlocks);
}

void EnableObjectAction::Execute() {
  EnableAll(objects, mode == Mode::Enable);
}

void DescribeType(engine::TypeBuilder<EnableObjectAction::Mode>& type) {
  using M = EnableObjectAction::Mode;
  type.Name("EnableObjectAction.Mode").Enumerator("Enable", M::Enable).Enumerator("Disable", M::Disable);
}

void EnableObjectAction::Describe(engine::TypeBuilder<EnableObjectAction>& type) {
  type.Name("EnableObjectAction").Base<SimulatedAction>().Field("mode", &EnableObjectAction::mode);
  type.Field("objects", &EnableObjectAction::objects);
}

void GateAction::Execute() {
  for (const auto& object : gates) {
    Gate* const gate = object ? object->GetComponentInChildren<Gate>() : nullptr;
    if (!gate) continue;
    if (mode == Mode::Open) {
      gate->Open();
    } else {
      gate->Close();
    }
  }
}

void DescribeType(engine::TypeBuilder<GateAction::Mode>& type) {
  type.Name("GateAction.Mode").Enumerator("Open", GateAction::Mode::Open);
  type.Enumerator("Close", GateAction::Mode::Close);
}

void GateAction::Describe(engine::TypeBuilder<GateAction>& type) {
  type.Name("GateAction").Base<SimulatedAction>().Field("gates", &GateAction::gates);
  type.Field("mode", &GateAction::mode);
}

void KillMonsterAction::Execute() {
  for (const auto& object : monsterSpawners) {
    if (auto* const spawner = object ? object->GetComponent<MonsterSpawner>() : nullptr) spawner->Stop();
  }
}

void KillMonsterAction::Describe(engine::TypeBuilder<KillMonsterAction>& type) {
  type.Name("KillMonsterAction").Base<SimulatedAction>();
  type.Field("monsterSpawners", &KillMonsterAction::monsterSpawners);
}

void LockCharactersAction::Execute() {
  if (locked) {
    World::Get().LockAllCharactersAI();
  } else {
    World::Get().UnlockAllCharactersAI();
  }
}

void LockCharactersAction::Describe(engine::TypeBuilder<LockCharactersAction>& type) {
  type.Name("LockCharactersAction").Base<SimulatedAction>().Field("locked", &LockCharactersAction::locked);
}

void StageCompleteAction::Execute() {
  if (Room::current) Room::current->Finish();
}

// ---- Sound and light

engine::Routine PlayAudioAction::Play() {
  if (delay > 0) co_await engine::Seconds(delay);
  if (RoomHooks::PlayMusic) RoomHooks::PlayMusic(clip, audioVolume);
}

void PlayAudioAction::Describe(engine::TypeBuilder<PlayAudioAction>& type) {
  type.Name("PlayAudioAction").Base<BaseAction>().Field("audioVolume", &PlayAudioAction::audioVolume);
  type.Field("delay", &PlayAudioAction::delay).Field("clip", &PlayAudioAction::clip);
}

void FadeOutAudioAction::Execute() {
  if (RoomHooks::FadeOutMusic) RoomHooks::FadeOutMusic();
}

void RenderSettingsAction::Execute() {
  auto& scene = engine::Service<engine::RenderSettings>();
  scene.fog = fog;
  scene.fogColor = fogColor;
  scene.fogMode = static_cast<engine::RenderSettings::FogMode>(fogMode);
  scene.fogDensity = fogDensity;
  scene.fogStartDistance = fogStartDistance;
  scene.fogEndDistance = fogEndDistance;
  scene.ambientLight = ambientLight;
  scene.skybox = skybox;
}

void RenderSettingsAction::Describe(engine::TypeBuilder<RenderSettingsAction>& type) {
  using Self = RenderSettingsAction;
  type.Name("RenderSettingsAction").Base<BaseAction>().Field("fog", &Self::fog);
  type.Field("fogColor", &Self::fogColor).Field("fogMode", &Self::fogMode);
  type.Field("fogDensity", &Self::fogDensity).Field("fogStartDistance", &Self::fogStartDistance);
  type.Field("fogEndDistance", &Self::fogEndDistance).Field("ambientLight", &Self::ambientLight);
  type.Field("skybox", &Self::skybox);
}

// ---- Dialogues and tips

bool ShowDialogueActionBase::CheckCondition() const {
  switch (openCondition) {
    case CoditionType::None:
      return true;
    case CoditionType::StageNotCompleted:
      return !Room::current || !Room::current->status.isCompleted;
    case CoditionType::NeverTriggered:
      return !IsTriggered();
  }
  return false;
}

engine::Routine ShowDialogueActionBase::Show() {
  if (delay > 0) co_await engine::Seconds(delay);
  if (mode == Mode::Close) {
    OnClose();
  } else if (CheckCondition()) {
    OnOpen();
  }
}

void DescribeType(engine::TypeBuilder<ShowDialogueActionBase::Mode>& type) {
  using M = ShowDialogueActionBase::Mode;
  type.Name("ShowDialogueActionBase.Mode").Enumerator("Open", M::Open).Enumerator("Close", M::Close);
}

void DescribeType(engine::TypeBuilder<ShowDialogueActionBase::CoditionType>& type) {
  using C = ShowDialogueActionBase::CoditionType;
  type.Name("ShowDialogueActionBase.CoditionType").Enumerator("None", C::None);
  type.Enumerator("StageNotCompleted", C::StageNotCompleted).Enumerator("NeverTriggered", C::NeverTriggered);
}

void ShowDialogueActionBase::Describe(engine::TypeBuilder<ShowDialogueActionBase>& type) {
  using Self = ShowDialogueActionBase;
  type.Name("ShowDialogueActionBase").Base<BaseAction>().Field("mode", &Self::mode);
  type.Field("openCondition", &Self::openCondition).Field("delay", &Self::delay);
}

void ShowDialogueAction::OnOpen() {
  DialogueManager::ShowDialogue(dialogueID, IsRecorded(), {});
}
void ShowDialogueAction::OnClose() {
  DialogueManager::CloseDialogue(dialogueID);
}
bool ShowDialogueAction::IsTriggered() const {
  return DialogueManager::IsDialogueTriggered(dialogueID);
}

void ShowDialogueAction::Describe(engine::TypeBuilder<ShowDialogueAction>& type) {
  type.Name("ShowDialogueAction").Base<ShowDialogueActionBase>();
  type.Field("dialogueID", &ShowDialogueAction::dialogueID);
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
  type.Name("ShowTipAction").Base<ShowDialogueActionBase>().Field("tipID", &ShowTipAction::tipID);
}

engine::Routine ShowGameTipAction::Show() {
  if (delay > 0) co_await engine::Seconds(delay);
  if (LuaFunctionHelper::OpenGameTipUI) LuaFunctionHelper::OpenGameTipUI(locID, duration, {});
}

void ShowGameTipAction::Describe(engine::TypeBuilder<ShowGameTipAction>& type) {
  type.Name("ShowGameTipAction").Base<BaseAction>().Field("locID", &ShowGameTipAction::locID);
  type.Field("duration", &ShowGameTipAction::duration).Field("delay", &ShowGameTipAction::delay);
}

void ShowTaskAimAction::Execute() {
  if (LuaFunctionHelper::OpenTaskAimUI) LuaFunctionHelper::OpenTaskAimUI(locID, duration);
}

void ShowTaskAimAction::Describe(engine::TypeBuilder<ShowTaskAimAction>& type) {
  type.Name("ShowTaskAimAction").Base<BaseAction>().Field("locID", &ShowTaskAimAction::locID);
  type.Field("duration", &ShowTaskAimAction::duration);
}

void TutorialEventAction::Execute() {
  core::Messenger::Broadcast("TutorialEvent", eventID);
}

void TutorialEventAction::Describe(engine::TypeBuilder<TutorialEventAction>& type) {
  type.Name("TutorialEventAction").Base<BaseAction>().Field("eventID", &TutorialEventAction::eventID);
}

void TestAction::Execute() {
  engine::Log::Info("-----------TestAction Execute");
}

void TestAction::Describe(engine::TypeBuilder<TestAction>& type) {
  type.Name("TestAction").Base<BaseAction>().Field("test", &TestAction::test);
}

}  // namespace battle
