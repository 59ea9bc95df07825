// The effects and sounds of a hit, for each kind of hit.
#pragma once

#include <set>

#include "lockstep/states/Effects.h"

namespace battle {

struct HitOnData {
  std::vector<BaseFX> FXs;
  std::optional<BaseAudioInfo> audio;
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

// The visual effects of a hit. Sits on a provider, a scene object to which attacks and weapons refer, perhaps
// beside a HitOnAudio.
class HitOnFX final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HitOnFX>& type);
  std::vector<BaseFX> FXs;
  std::vector<BaseFX> critFXs;
  std::vector<BaseFX> blockFXs;
  std::vector<BaseFX> breakAttackFXs;
  std::vector<BaseFX> backAttackFxs;
};

// The sounds of a hit. Sits on a provider, a scene object to which attacks and weapons refer.
class HitOnAudio final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HitOnAudio>& type);
  BaseAudioInfo audioClip;
  BaseAudioInfo critAudioClip;
  BaseAudioInfo blockAudioClip;
  BaseAudioInfo breakAttackAudioClip;
  BaseAudioInfo backAttackAudioClip;
};

struct CharacterUtils {
  // Copies the hit effects and sounds of `provider`, which has HitOnFX or HitOnAudio or is null.
  static void SetupHitOnInfo(HitOnInfo& info, const engine::SceneObject* provider);
  // Adds the names of all visual effects in the HitOnFX of `provider`, for preloading.
  static void PreloadHitOnFXs(std::set<std::string>& names, const engine::SceneObject* provider);
};

}  // namespace battle
