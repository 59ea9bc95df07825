/*
 * Starts effects that may load later, and keeps those that have loaded in a shared record, so that
 * Enable can hide and show them together.
 */
#include "battle/actors/BaseEffects.h"

namespace battle {

void BaseEffects::Play(std::span<const BaseFXConfig* const> configs, engine::SceneObject& owner,
                       engine::SceneObject* shadow) {
  // Replacing the record also makes effects still loading from an earlier call stop when they
  // arrive.
  effects_ = std::make_shared<Effects>();
  if (!EffectPlayer::current) return;
  for (const BaseFXConfig* const config : configs) {
    if (!config) continue;
    BaseFX fx;
    fx.stateFXName = config->fxName;
    fx.bindType = config->bindType;
    fx.bindBoneName = config->bone;
    const bool onShadow = shadow && config->grounded && config->bone.empty();
    EffectPlayer::current->Play(fx, onShadow ? *shadow : owner,
                                [wanted = std::weak_ptr(effects_)](const PlayedFX& played) {
                                  if (const auto effects = wanted.lock()) {
                                    effects->loaded.push_back(played);
                                    // Enable(false) could only hide what had loaded by then, so a
                                    // late effect is hidden here.
                                    if (effects->isHidden)
                                      effects->holds.push_back(EffectPlayer::current->Hide(played));
                                  } else if (EffectPlayer::current) {
                                    EffectPlayer::current->Stop(played);
                                  }
                                });
  }
}

void BaseEffects::Enable(bool enabled) {
  // The flags are opposites, so if they differ, the effects are already in the wanted state.
  if (!effects_ || effects_->isHidden != enabled) return;
  effects_->isHidden = !enabled;
  effects_->holds.clear();
  if (enabled || !EffectPlayer::current) return;
  for (const PlayedFX& played : effects_->loaded)
    effects_->holds.push_back(EffectPlayer::current->Hide(played));
}

}  // namespace battle
