#include "battle/actors/BaseEffects.h"

namespace battle {

void BaseEffects::Play(std::span<const BaseFXConfig* const> configs, engine::SceneObject& owner,
                       engine::SceneObject* shadow) {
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
                                    if (effects->isHidden) played.instance->SetActive(false);
                                  } else if (EffectPlayer::current) {
                                    EffectPlayer::current->Stop(played);
                                  }
                                });
  }
}

void BaseEffects::Enable(bool enabled) {
  if (!effects_) return;
  effects_->isHidden = !enabled;
  for (const PlayedFX& played : std::vector(effects_->loaded)) {
    if (EffectPlayer::current && EffectPlayer::current->IsPlaying(played))
      played.instance->SetActive(enabled);
  }
}

bool BaseEffects::IsHiding(const engine::SceneObject& effect) const {
  return effects_ && effects_->isHidden && std::ranges::any_of(effects_->loaded, [&](const PlayedFX& played) {
           return played.instance == &effect && EffectPlayer::current &&
                  EffectPlayer::current->IsPlaying(played);
         });
}

}  // namespace battle
