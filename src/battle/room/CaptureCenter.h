// The capture point of a stage: it tells which side's players stand in its circle whenever that changes. The
// scripts count the capture and have its effects shown.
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
  // In each tick: nobody holds a point that was hidden.
  static void FreeHidden();

  void StopOtherFxs();
  void PlayCapturingFX(int32_t faction);
  void PlayCapturedFX(int32_t faction);
  void PlayFinshCaptureFX();
  void PlayFinshCaptureAudio();

  void OnCreated() override;
  void OnEnabled() override;
  // Scripts reach only one that is there.
  void OnDisabled() override { StopOtherFxs(); }

 private:
  bool GetInTriggerPlayer();
  void ResultFaction();
  void Show(const BaseFX& fx);

  // Of several points, the one that was last told to be held; null for none.
  static inline engine::Ref<CaptureCenter> held_;

  engine::Ref<VTTransform> transform3D_;
  struct Occupant {
    int32_t playerID;
    int32_t faction;  // when the player came in
  };
  std::vector<Occupant> enterPlayers_;  // in the order of entering
  BaseFX shown_;
};

// The same for scripts.
class CaptureManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CaptureManager>& type);
  static inline engine::Ref<CaptureCenter> capture;

  void OnEnabled() override { capture = GetComponent<CaptureCenter>(); }
  // Another one may still be there.
  void OnDisabled() override;
};

}  // namespace battle
