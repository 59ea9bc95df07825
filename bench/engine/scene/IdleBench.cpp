#include <benchmark/benchmark.h>

#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/rendering/Renderer.h"

namespace engine {
namespace {

// Measures one frame of a full scene that isn't drawn: 2,000 renderers and 200 characters. Each character
// plays one clip on each of its three layers, and every tenth one fades to another clip.
void Idle(benchmark::State& state) {
  World world;
  RegisterSceneTypes();
  std::vector<std::unique_ptr<AnimationClip>> clips;
  for (int i = 0; i < 10; ++i) {
    clips.push_back(std::make_unique<AnimationClip>());
    clips.back()->length = 1;
    clips.back()->isLooping = true;
    clips.back()->events = {{"OnFootstep", "", 0.5f}};
  }
  SceneObject& character = world.CreateBlank("Character");
  auto& layers = character.AddComponent<LayeredAnimation>().m_Layers;
  layers.resize(3);
  for (auto& layer : layers) {
    for (int i = 0; i < 10; ++i)
      layer.states.push_back(
          {clips[static_cast<size_t>(i)].get(), i ? "clip" + std::to_string(i) : "Default", !i});
  }
  std::vector<LayeredAnimation*> playing;
  for (int i = 0; i < 200; ++i) playing.push_back(Instantiate(character).GetComponent<LayeredAnimation>());
  for (int i = 0; i < 2000; ++i) world.CreateObject("Thing").AddComponent<MeshRenderer>();
  world.Frame(0.016);
  int64_t frame = 0;
  for (auto _ : state) {
    if (++frame % 30 == 0) {
      state.PauseTiming();
      for (size_t i = 0; i < playing.size(); i += 10)
        playing[i]->CrossFade("clip" + std::to_string(1 + frame / 30 % 9), 0.5f, 0);
      state.ResumeTiming();
    }
    world.Frame(0.016);
  }
}
BENCHMARK(Idle)->Name("Stage/Idle")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
