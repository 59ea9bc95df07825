// Status effects that the sample lacks.
#pragma once

#include "battle/effects/StatusEffects.h"

namespace digest {

class MoreEffects {
 public:
  MoreEffects() {
    using battle::StatusEffects;
    static_cast<StatusEffects*>(battle::EffectTemplates::current)
        ->commonEffectPrefabs.emplace_back(&templates_);
  }
  // Lasts so many seconds and has one logic, which is returned.
  template <class Logic>
  Logic& Add(const char* name, int32_t seconds) {
    auto& logic = templates_.AddComponent<Logic>();
    auto& effect = templates_.AddComponent<battle::StatusEffectEx>();
    effect.name = name;
    effect.duration = battle::LFloat(seconds);
    effect.subLogics = {&logic};
    manager_.statusEffects.emplace_back(&effect);
    return logic;
  }

 private:
  engine::SceneObject& templates_ = engine::Service<engine::World>().CreateBlank("MoreEffects");
  battle::StatusEffectManager& manager_ = templates_.AddComponent<battle::StatusEffectManager>();
};

}  // namespace digest
