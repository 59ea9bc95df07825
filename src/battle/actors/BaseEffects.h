// Plays the visual effects that a monster always shows. Effects that load after the monster's end are
// stopped.
#pragma once

#include "battle/data/BaseFXConfig.h"
#include "engine/SceneObject.h"

namespace battle {

class BaseEffects {
 public:
  // Effects on the ground are attached to `shadow`, or to `owner` if it is null.
  void Play(std::span<const BaseFXConfig* const> configs, engine::SceneObject& owner,
            engine::SceneObject* shadow = nullptr);
  void Enable(bool enabled);
  void Clear() { instances_.reset(); }

 private:
  using Instances = std::vector<PlayedFX>;
  // Effects that are still loading hold `instances_` weakly: they are stopped on arrival if it is gone.
  std::shared_ptr<Instances> instances_;
};

}  // namespace battle
