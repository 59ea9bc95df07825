// The capture point of a stage. Broadcasts which faction's players stand in its circle whenever that changes;
// scripts count the capture and start the effects.
#pragma once

#include "battle/fighters/Player.h"

namespace battle {

class CaptureCenter final : public engine::Component, public BattleObject {
 public:
  static void Describe(engine::TypeBuilder<CaptureCenter>& type);

  BaseFX selfCapturingFX;
  BaseFX selfCapturedFX;
  BaseFX otherCapturingFX;
  BaseFX otherCapturedFX;
  BaseFX finshCapturedFX;
  BaseAudioInfo finshCapturedAudio;
  LFloat detectionRadius = LFloat::one;

  void OnFixedUpdate() override;
  // Called in each tick. If the point that last had players inside was hidden, broadcasts that nobody is
  // inside.
  static void FreeHidden();

  void StopOtherFxs();
  void PlayCapturingFX(int32_t faction);
  void PlayCapturedFX(int32_t faction);
  void PlayFinshCaptureFX();
  void PlayFinshCaptureAudio();

  void OnCreated() override;
  void OnEnabled() override;
  // Stops the visual effects, as scripts can't reach a disabled capture point.
  void OnDisabled() override { StopOtherFxs(); }

 private:
  bool GetInTriggerPlayer();
  void ResultFaction();
  void Show(const BaseFX& fx);

  // the capture point that made the last broadcast; null if that reported no players in the circle
  static inline engine::Ref<CaptureCenter> held_;

  engine::Ref<VTTransform> transform3D_;
  struct Occupant {
    int32_t playerID;
    int32_t faction;  // the player's faction on entering
  };
  std::vector<Occupant> enterPlayers_;  // players inside, in the order of entering
  BaseFX shown_;
};

// The script interface of the enabled capture point.
class CaptureManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CaptureManager>& type);
  static inline engine::Ref<CaptureCenter> capture;

  void OnEnabled() override;
  // Makes another enabled capture point the current one, if there is one.
  void OnDisabled() override;
};

}  // namespace battle
