// The effects that a monster always shows. They may arrive late, even after the monster has gone.
#pragma once

#include "battle/data/BaseFXConfig.h"
#include "engine/SceneObject.h"

namespace battle {

class BaseEffects {
 public:
  // `shadow` carries those that lie on the ground; without one the owner does.
  void Play(std::span<const BaseFXConfig* const> configs, engine::SceneObject& owner,
            engine::SceneObject* shadow = nullptr);
  void Enable(bool enabled);
  void Clear() { instances_.reset(); }

 private:
  using Instances = std::vector<PlayedFX>;
  // Shared with effects under way, which end when nobody has it any more.
  std::shared_ptr<Instances> instances_;
};

}  // namespace battle
