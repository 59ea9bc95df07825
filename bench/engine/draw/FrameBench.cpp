// The time for drawing a frame with this machine's OpenGL. On most test machines that is a software
// renderer.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "bench/engine/draw/BattleScene.h"

namespace engine::draw {
namespace {

// A thousand opaque boxes with forty different materials.
void Many(benchmark::State& state) {
  constexpr int32_t kAcross = 40, kDeep = 25;
  BattleScene scene;
  const auto box = MakeObject<Mesh>();
  box->SetData(MakeBox({0.5f, 0.5f, 0.5f}));
  std::vector<std::unique_ptr<Material>> materials;
  for (int32_t i = 0; i < 40; ++i) {
    materials.push_back(scene.ground->Copy());
    materials.back()->SetColor("_Color", {static_cast<float>(i) / 40, 1, 1, 1});
  }
  for (int32_t i = 0; i < kAcross * kDeep; ++i) {
    auto& renderer = scene.world.CreateObject("Box").AddComponent<MeshRenderer>();
    const int32_t row = i / kAcross;
    renderer.GetTransform().SetPosition(
        {static_cast<float>(i % kAcross - kAcross / 2) * (0.3f + static_cast<float>(row) * 0.03f), 0.3f,
         static_cast<float>(row)});
    renderer.sharedMesh = box.get();
    renderer.SetMaterial(materials[static_cast<size_t>(i * 7 % 40)].get());
  }
  scene.Frame();
  for (auto _ : state) {
    scene.Frame();
    glFinish();
  }
}
BENCHMARK(Many)->Name("Frame/Many")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace engine::draw
