// What effects cost the frame, without their drawing.
#include <benchmark/benchmark.h>

#include "battle/data/GameLayer.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"
#include "view/Types.h"
#include "view/effects/FXManager.h"

namespace battle {
namespace {

// An effect of two parts that shines until it is stopped.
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

// 200 that follow somebody who moves.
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

// One from the pool and back, among 50 others.
void PlayAndStop(benchmark::State& state) {
  Effects effects;
  engine::SceneObject& owner = effects.world.CreateObject("Owner");
  for (int32_t i = 0; i < 50; ++i) effects.Play(owner);
  for (auto _ : state) FXManager::Instance->Stop(effects.Play(owner));
}
BENCHMARK(PlayAndStop)->Name("Effects/PlayAndStop")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace battle
