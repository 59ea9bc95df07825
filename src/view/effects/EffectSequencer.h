// Extends a particle effect by further parts, each with a delay and a lifetime. Also ends the whole effect
// after a time and places it on the ground.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class EffectSequencer final : public engine::Component {
 public:
  static constexpr float DEFAULT_EXTRA_LIFETIME = 0.2f;

  struct ExplosionPart {
    static void Describe(engine::TypeBuilder<ExplosionPart>& type);
    engine::Ref<engine::SceneObject> gameObject;  // the part is a copy of this template
    // Seconds until the part appears, and for which it stays. A part with a lifetime of 0 is never shown.
    float delay = 0;
    float lifeTime = 0;
    bool loop = false;  // the part stays until the effect is stopped
    engine::Vector3 offset;
    engine::Vector3 rotation;

    float time = 0;
    bool init = false;  // whether the part has appeared since the effect was started
    // Copy of `gameObject`; null until the part appears for the first time.
    engine::Ref<engine::SceneObject> effect;
  };

  static void Describe(engine::TypeBuilder<EffectSequencer>& type);

  std::vector<ExplosionPart> noneParticleEffects;
  bool keepScaleOnCreate = true;
  bool placeOnGround = false;
  bool cloaking = true;  // the effect hides with its fighter

  void Init();
  // Advances the effect by `delta` seconds. Returns false when it has ended.
  bool DoUpdate(float delta);
  // Whether the effect stays until it is stopped.
  bool Loops() const { return loop_; }
  // Ends the effect and hides all its parts.
  void DestroyReal();
  // Creates the parts in advance, before the effect is played for the first time.
  void PreloadFXs();
  // Creates and destroys one copy of the effect with all its parts. This loads what they need before the
  // effect is played.
  static void Preload(const engine::SceneObject& original);

  void OnDestroyed() override { inited_ = false; }

 private:
  void Step(ExplosionPart& part, float delta);
  engine::SceneObject* CreateEffect(const ExplosionPart& part, bool preload);
  // Puts a part in its place. Needed each time it appears, as it may have moved.
  void Place(const ExplosionPart& part) const;
  void DropToGround(engine::Transform& effect) const;

  bool inited_ = false;
  bool loop_ = false;
  float time_ = 0;
  float lifeTime_ = DEFAULT_EXTRA_LIFETIME;
};

}  // namespace battle
