// What particles can't do for an effect: parts that appear after a while and for a while, an end of its own,
// a place on the ground, and going unseen with a cloaked owner.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class EffectSequencer final : public engine::Component {
 public:
  static constexpr float DEFAULT_EXTRA_LIFETIME = 0.2f;

  struct ExplosionPart {
    static void Describe(engine::TypeBuilder<ExplosionPart>& type);
    engine::Ref<engine::SceneObject> gameObject;  // the template
    // Seconds. Without a life it never shows.
    float delay = 0;
    float lifeTime = 0;
    bool loop = false;  // stays until the effect is stopped
    engine::Vector3 offset;
    engine::Vector3 rotation;

    float time = 0;
    bool init = false;                        // has appeared in this run
    engine::Ref<engine::SceneObject> effect;  // kept for the next run
  };

  static void Describe(engine::TypeBuilder<EffectSequencer>& type);

  std::vector<ExplosionPart> noneParticleEffects;
  bool keepScaleOnCreate = true;
  bool placeOnGround = false;
  bool cloaking = true;  // unseen while its owner is

  void Init();
  // One frame; false when the run is over. `root` is what the effect hangs on, if anything.
  bool DoUpdate(const engine::Transform* root, float delta);
  // Ends the run and hides all parts.
  void DestroyReal();
  // Makes the parts ahead of the first run.
  void PreloadFXs();
  // Makes the effect once with all its parts, so that nothing of it is new later.
  static void Preload(const engine::SceneObject& original);

  void OnDestroyed() override { inited_ = false; }

 private:
  void Step(ExplosionPart& part, float delta);
  engine::SceneObject* CreateEffect(const ExplosionPart& part, bool preload);
  // Its object is used again elsewhere, so it is placed each time that it appears.
  void Place(const ExplosionPart& part) const;
  void DropToGround(engine::Transform& effect) const;
  void Cloak(const engine::Transform& root);

  bool inited_ = false;
  bool loop_ = false;
  float time_ = 0;
  float lifeTime_ = DEFAULT_EXTRA_LIFETIME;
};

}  // namespace battle
