// The time that visual effects need in a frame, without drawing them.
#include <benchmark/benchmark.h>

#include "battle/data/GameLayer.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"
#include "view/Types.h"
#include "view/effects/FXManager.h"

namespace battle {
namespace {

// A scene with an effect that has two parts and lasts until it is stopped.
class Effects {
 public:
  Effects() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    engine::ObjectPool::Create(PoolKey::FX);
    original_ = &world.CreateBlank("Spark");
    part_ = &world.CreateBlank("Part");
    auto& sequencer = original_->AddComponent<EffectSequencer>();
    sequencer.noneParticleEffects.resize(2);
    for (auto& part : sequencer.noneParticleEffects) {
      part.gameObject = part_;
      part.lifeTime = 1;
      part.loop = true;
    }
    FXManager::Load = [](const std::string&, FXManager::LoadCallback loaded) { loaded(original_); };
    fx.stateFXName = "Spark";
    fx.bindRotation = true;
  }
  ~Effects() {
    FXManager::Load = &FXManager::LoadResource;
    FXManager::Instance.Release();
  }
  PlayedFX Play(engine::SceneObject& owner) const {
    PlayedFX played;
    FXManager::Instance->Play(fx, owner, [&](const PlayedFX& made) { played = made; });
    return played;
  }

  engine::World world;
  BaseFX fx;

 private:
  static inline engine::SceneObject* original_ = nullptr;
  engine::SceneObject* part_;
};

// Updates 200 effects that follow a moving object.
void Follow(benchmark::State& state) {
  Effects effects;
  engine::SceneObject& owner = effects.world.CreateObject("Owner");
  for (int32_t i = 0; i < 200; ++i) effects.Play(owner);
  for (auto _ : state) {
    owner.GetTransform().Translate({0.01f, 0, 0});
    FXManager::Instance->UpdateEffects();
  }
}
BENCHMARK(Follow)->Name("Effects/Follow200")->Unit(benchmark::kMicrosecond);

// Starts an effect from the pool and stops it again, while 50 others play.
void PlayAndStop(benchmark::State& state) {
  Effects effects;
  engine::SceneObject& owner = effects.world.CreateObject("Owner");
  for (int32_t i = 0; i < 50; ++i) effects.Play(owner);
  int32_t played = 0;
  for (auto _ : state) {
    FXManager::Instance->Stop(effects.Play(owner));
    if (++played % 100 == 0) effects.world.Frame(0);  // frees ended effects
  }
}
BENCHMARK(PlayAndStop)->Name("Effects/PlayAndStop")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
