// Plays the visual effects that a monster always shows. An effect that finishes loading only after the
// monster is gone is stopped at once.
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
  void Clear() { effects_.reset(); }

 private:
  struct Effects {
    std::vector<PlayedFX> loaded;
    bool isHidden = false;
    std::vector<std::shared_ptr<void>> holds;  // hide the effects in `loaded`
  };
  // Loading effects hold only a weak pointer to `effects_`. If it has expired when an effect has loaded, the
  // effect is stopped.
  std::shared_ptr<Effects> effects_;
};

}  // namespace battle
