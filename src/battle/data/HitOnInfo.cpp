/*
 * Carries the effects and sounds set up on a provider object into the HitOnInfo of an attack, and
 * gathers effect names for preloading. Both paths read the same HitOnFX component, and each
 * accepts a null provider or one without the component.
 */
#include "battle/data/HitOnInfo.h"

#include "engine/SceneObject.h"

namespace battle {

void HitOnFX::Describe(engine::TypeBuilder<HitOnFX>& type) {
  using Self = HitOnFX;
  type.Base<engine::Component>();
  type.Fields<&Self::FXs>()
      .InertFields<&Self::critFXs, &Self::blockFXs, &Self::breakAttackFXs, &Self::backAttackFxs>();
}

void HitOnAudio::Describe(engine::TypeBuilder<HitOnAudio>& type) {
  using Self = HitOnAudio;
  type.Base<engine::Component>();
  type.Fields<&Self::audioClip>()
      .InertFields<&Self::critAudioClip, &Self::blockAudioClip, &Self::breakAttackAudioClip,
                   &Self::backAttackAudioClip>();
}

// Effects and sounds are handled independently: a missing component leaves its half of `info` as
// it was. The component's block entries go into `parry`; `block` is not written.
void CharacterUtils::SetupHitOnInfo(HitOnInfo& info, const engine::SceneObject* provider) {
  if (!provider) return;
  if (const auto* effects = provider->GetComponent<HitOnFX>()) {
    info.normal.FXs = effects->FXs;
    info.crit.FXs = effects->critFXs;
    info.parry.FXs = effects->blockFXs;
    info.breakAttack.FXs = effects->breakAttackFXs;
    info.backAttack.FXs = effects->backAttackFxs;
  }
  if (const auto* sounds = provider->GetComponent<HitOnAudio>()) {
    // Assigning a clip makes the optional hold a value, so isValid() is then true even if
    // `normal.FXs` is empty.
    info.normal.audio = sounds->audioClip;
    info.crit.audio = sounds->critAudioClip;
    info.parry.audio = sounds->blockAudioClip;
    info.breakAttack.audio = sounds->breakAttackAudioClip;
    info.backAttack.audio = sounds->backAttackAudioClip;
  }
}

void CharacterUtils::PreloadHitOnFXs(std::set<std::string>& names, const engine::SceneObject* provider) {
  const auto* const hits = provider ? provider->GetComponent<HitOnFX>() : nullptr;
  if (!hits) return;
  // The list holds pointers, which avoids copying the five vectors.
  for (const auto* const fxs :
       {&hits->FXs, &hits->critFXs, &hits->blockFXs, &hits->breakAttackFXs, &hits->backAttackFxs}) {
    for (const BaseFX& fx : *fxs) {
      // The set drops names that several kinds of hit share.
      if (fx.IsValid()) names.insert(fx.stateFXName);
    }
  }
}

}  // namespace battle
