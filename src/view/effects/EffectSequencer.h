// Extends a particle effect: parts with a delay and a lifetime, a total duration, placement on the ground,
// and hiding with a cloaked owner.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class EffectSequencer final : public engine::Component {
 public:
  static constexpr float DEFAULT_EXTRA_LIFETIME = 0.2f;

  struct ExplosionPart {
    static void Describe(engine::TypeBuilder<ExplosionPart>& type);
    engine::Ref<engine::SceneObject> gameObject;  // template of the part
    // Seconds. A part with a lifetime of 0 is never shown.
    float delay = 0;
    float lifeTime = 0;
    bool loop = false;  // shown until the effect is stopped
    engine::Vector3 offset;
    engine::Vector3 rotation;

    float time = 0;
    bool init = false;                        // the part has appeared since the effect began
    engine::Ref<engine::SceneObject> effect;  // the part's copy of `gameObject`, reused by the next play
  };

  static void Describe(engine::TypeBuilder<EffectSequencer>& type);

  std::vector<ExplosionPart> noneParticleEffects;
  bool keepScaleOnCreate = true;
  bool placeOnGround = false;
  bool cloaking = true;  // hides the effect while its owner is cloaked

  void Init();
  // Advances one frame; false when the effect has ended. `root` is the object that the effect follows, or
  // null.
  bool DoUpdate(const engine::Transform* root, float delta);
  // Ends the effect and hides all its parts.
  void DestroyReal();
  // Creates the parts before the effect is played for the first time.
  void PreloadFXs();
  // Creates the effect once with all parts, so that a later play has nothing to load.
  static void Preload(const engine::SceneObject& original);

  void OnDestroyed() override { inited_ = false; }

 private:
  void Step(ExplosionPart& part, float delta);
  engine::SceneObject* CreateEffect(const ExplosionPart& part, bool preload);
  // Runs each time the part appears, as its object is reused.
  void Place(const ExplosionPart& part) const;
  void DropToGround(engine::Transform& effect) const;
  void Cloak(const engine::Transform& root);

  bool inited_ = false;
  bool loop_ = false;
  float time_ = 0;
  float lifeTime_ = DEFAULT_EXTRA_LIFETIME;
};

}  // namespace battle
