// Actions that run when an event of the scene fires, such as opening a gate or showing a dialogue.
#pragma once

#include "battle/stage/events/PlacedSpawners.h"
#include "battle/stage/events/SceneEvents.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "lockstep/states/Effects.h"

namespace battle {

using Objects = std::vector<engine::Ref<engine::SceneObject>>;

// ---- In the simulation

class SimulatedAction : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<SimulatedAction>& type) { type.Base<BaseAction>(); }
  bool IsSimulated() const override { return true; }

 protected:
  SimulatedAction() = default;
};

// Disables the objects that block portals.
class ClosePortalBlockAction final : public SimulatedAction {
 public:
  static void Describe(engine::TypeBuilder<ClosePortalBlockAction>& type);
  Objects portalBlocks;
  void Execute() override;
};

// Switches objects on or off.
class EnableObjectAction final : public SimulatedAction {
 public:
  enum class Mode : int32_t { Enable, Disable };
  static void Describe(engine::TypeBuilder<EnableObjectAction>& type);
  Mode mode = Mode::Enable;
  Objects objects;
  void Execute() override;
};

// Opens or closes gates.
class GateAction final : public SimulatedAction {
 public:
  enum class Mode : int32_t { Open, Close };
  static void Describe(engine::TypeBuilder<GateAction>& type);
  Objects gates;
  Mode mode = Mode::Open;
  void Execute() override;
};

// Kills all living monsters of the given places: objects with a spawner or a RoomCommandHandler.
class KillMonsterAction final : public SimulatedAction {
 public:
  static void Describe(engine::TypeBuilder<KillMonsterAction>& type);
  Objects monsterSpawners;
  void OnCreated() override;
  void Execute() override;

 private:
  PlacedSpawners spawners_;
};

// Locks or unlocks the AI of all characters.
class LockCharactersAction final : public SimulatedAction {
 public:
  static void Describe(engine::TypeBuilder<LockCharactersAction>& type);
  bool locked = true;
  void Execute() override;
};

// Finishes the match.
class StageCompleteAction final : public SimulatedAction {
 public:
  static void Describe(engine::TypeBuilder<StageCompleteAction>& type) { type.Base<SimulatedAction>(); }
  void Execute() override;
};

// ---- Display and sound on this device

// Plays a piece of music.
class PlayAudioAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<PlayAudioAction>& type);
  float audioVolume = 1;
  float delay = 0;  // seconds
  AudioEventClip clip;
  void Execute() override;
};

// Fades the music out.
class FadeOutAudioAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<FadeOutAudioAction>& type) { type.Base<BaseAction>(); }
  void Execute() override;
};

// Changes fog, ambient light and sky until the end of its scene.
class RenderSettingsAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<RenderSettingsAction>& type);
  bool fog = false;
  engine::Color fogColor;
  engine::RenderSettings::FogMode fogMode = engine::RenderSettings::FogMode::Linear;
  float fogDensity = 0;
  float fogStartDistance = 0;
  float fogEndDistance = 0;
  engine::Color ambientLight;
  engine::Ref<engine::Material> skybox;
  void Execute() override;
  void OnDestroyed() override;

 private:
  static inline engine::Ref<RenderSettingsAction> current_;  // the action executed last
  static inline engine::RenderSettings original_;            // the settings before the first action
};

class ShowDialogueActionBase : public BaseAction {
 public:
  enum class Mode : int32_t { Open, Close };
  enum class CoditionType : int32_t { None, StageNotCompleted, NeverTriggered };
  static void Describe(engine::TypeBuilder<ShowDialogueActionBase>& type);
  Mode mode = Mode::Open;
  CoditionType openCondition = CoditionType::None;
  float delay = 0;  // seconds
  void Execute() override;

 protected:
  ShowDialogueActionBase() = default;
  virtual void OnOpen() = 0;
  virtual void OnClose() = 0;
  virtual bool IsTriggered() const = 0;
  bool IsRecorded() const { return openCondition == CoditionType::NeverTriggered; }

 private:
  bool CheckCondition() const;
  void Show();
};

// Opens or closes a dialogue.
class ShowDialogueAction final : public ShowDialogueActionBase {
 public:
  static void Describe(engine::TypeBuilder<ShowDialogueAction>& type);
  std::string dialogueID;

 protected:
  void OnOpen() override;
  void OnClose() override;
  bool IsTriggered() const override;
};

// Opens or closes a tip.
class ShowTipAction final : public ShowDialogueActionBase {
 public:
  static void Describe(engine::TypeBuilder<ShowTipAction>& type);
  std::string tipID;

 protected:
  void OnOpen() override;
  void OnClose() override;
  bool IsTriggered() const override;
};

// Shows the tip text `locID` for `duration` seconds.
class ShowGameTipAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<ShowGameTipAction>& type);
  std::string locID;
  float duration = 1;
  float delay = 0;
  void Execute() override;

 private:
  void Show();
};

// Shows what the player has to do.
class ShowTaskAimAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<ShowTaskAimAction>& type);
  std::string locID;
  float duration = 0;
  void Execute() override;
};

// Sends an event to the tutorial.
class TutorialEventAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<TutorialEventAction>& type);
  std::string eventID;
  void Execute() override;
};

// Logs that an event has reached its actions.
class TestAction final : public BaseAction {
 public:
  static void Describe(engine::TypeBuilder<TestAction>& type);
  int32_t test = 0;
  void Execute() override;
};

}  // namespace battle
