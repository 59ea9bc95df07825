// Holds and plays the visual effect that a piece of equipment shows on its wearer.
#pragma once

#include "lockstep/states/Effects.h"

namespace battle {

class EquipmentFXLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EquipmentFXLoader>& type) {
    type.Base<Component>().Fields<&EquipmentFXLoader::baseFX>();
  }

  BaseFX baseFX;

  void Load(engine::SceneObject& owner, EffectPlayer::ReadyCallback ready) const {
    if (EffectPlayer::current && baseFX.IsValid()) {
      EffectPlayer::current->Play(baseFX, owner, std::move(ready));
    }
  }
};

}  // namespace battle
