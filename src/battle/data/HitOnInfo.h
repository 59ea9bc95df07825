// What is seen and heard when a hit lands, for each kind of hit.
#pragma once

#include "lockstep/Effects.h"

namespace battle {

struct HitOnData {
  std::vector<lockstep::BaseFX> FXs;
  std::optional<lockstep::BaseAudioInfo> audio;
};

struct HitOnInfo {
  HitOnData normal;
  HitOnData crit;
  HitOnData block;
  HitOnData parry;
  HitOnData breakAttack;
  HitOnData backAttack;

  bool isValid() const { return !normal.FXs.empty() || normal.audio; }
};

// Designers keep the feedback on provider objects, which carry one or both of these.
class HitOnFX final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HitOnFX>& type);
  std::vector<lockstep::BaseFX> FXs;
  std::vector<lockstep::BaseFX> critFXs;
  std::vector<lockstep::BaseFX> blockFXs;
  std::vector<lockstep::BaseFX> breakAttackFXs;
  std::vector<lockstep::BaseFX> backAttackFxs;
};

class HitOnAudio final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HitOnAudio>& type);
  lockstep::BaseAudioInfo audioClip;
  lockstep::BaseAudioInfo critAudioClip;
  lockstep::BaseAudioInfo blockAudioClip;
  lockstep::BaseAudioInfo breakAttackAudioClip;
  lockstep::BaseAudioInfo backAttackAudioClip;
};

struct CharacterUtils {
  // Takes over what the provider carries; without one, nothing changes.
  static void SetupHitOnInfo(HitOnInfo& info, const engine::SceneObject* provider);
};

}  // namespace battle
