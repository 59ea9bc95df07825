#include "battle/actors/BaseEffects.h"

namespace battle {

void BaseEffects::Play(std::span<const BaseFXConfig* const> configs, engine::SceneObject& owner,
                       engine::SceneObject* shadow) {
  instances_ = std::make_shared<Instances>();
  isHidden_ = false;
  if (!EffectPlayer::current) return;
  for (const BaseFXConfig* const config : configs) {
    if (!config) continue;
    BaseFX fx;
    fx.stateFXName = config->fxName;
    fx.bindType = config->bindType;
    fx.bindBoneName = config->bone;
    const bool onShadow = shadow && config->grounded && config->bone.empty();
    EffectPlayer::current->Play(fx, onShadow ? *shadow : owner,
                                [wanted = std::weak_ptr(instances_)](const PlayedFX& played) {
                                  if (const auto instances = wanted.lock()) {
                                    instances->push_back(played);
                                  } else if (EffectPlayer::current) {
                                    EffectPlayer::current->Stop(played);
                                  }
                                });
  }
}

void BaseEffects::Enable(bool enabled) {
  isHidden_ = !enabled;
  if (!instances_) return;
  for (const PlayedFX& played : Instances(*instances_)) {
    if (EffectPlayer::current && EffectPlayer::current->IsPlaying(played))
      played.instance->SetActive(enabled);
  }
}

bool BaseEffects::IsHiding(const engine::SceneObject& effect) const {
  return isHidden_ && instances_ && std::ranges::any_of(*instances_, [&](const PlayedFX& played) {
           return played.instance == &effect && EffectPlayer::current &&
                  EffectPlayer::current->IsPlaying(played);
         });
}

}  // namespace battle
