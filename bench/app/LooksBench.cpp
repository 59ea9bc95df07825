// How much time each visual effect of a battle adds to a frame, at the highest quality.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "battle/data/DataTypes.h"
#include "battle/data/GameGlobalSettings.h"
#include "bench/engine/draw/BattleScene.h"
#include "view/Types.h"
#include "view/camera/GameMainCamera.h"
#include "view/reflections/PlaneReflection.h"

namespace {

using battle::NewBloom;
using engine::draw::BattleScene;

// Each effect is one bit, so a benchmark's argument can combine them: 63 = 1 + 2 + 4 + 8 + 16 + 32
// turns on all of them. The vignette is measured only as part of that sum.
enum Look : int64_t {
  kBloom = 1,
  kGlow = 2,
  kDistortion = 4,
  kMotionBlur = 8,
  kVignette = 16,
  kReflection = 32
};

// Pond and shining boxes are in the scene for every argument, so the difference from the run with
// argument 0 is the cost of the chosen effects alone.
void Looks(benchmark::State& state) {
  battle::RegisterDataTypes();
  BattleScene scene;
  battle::RegisterViewTypes();
  const int64_t looks = state.range(0);
  const auto noise = engine::PixelTexture::Make(64, 64, engine::PixelTexture::Format::Rgba);
  auto& settings = scene.world.CreateObject("Settings").AddComponent<battle::GameGlobalSettings>();
  settings.postEffectOptions.distortionNoiseTex = noise.get();

  // True if any bit other than the reflection is set. With 0 or 32 the camera gets no `NewBloom`
  // at all, so those runs don't pay for its copies of the picture.
  if (looks & ~kReflection) {
    auto& effect = scene.camera.GetSceneObject().AddComponent<NewBloom>();
    effect.enableBloom = looks & kBloom;
    effect.enableGlow = looks & kGlow;
    effect.enableEffectDistortion = looks & kDistortion;
    effect.enableMotionBlur = looks & kMotionBlur;
    effect.enableVignette = looks & kVignette;
    effect.vignetteTex = noise.get();
    effect.vignetteAlpha = 0.5f;
    // The blur gets a very long time before it starts, so that it doesn't end while frames are
    // being measured.
    effect.motionBlurArgsStrong.time = 1e6f;
    effect.StartMotionBlur({}, battle::MotionBlurIntensity::Strong);
  }
  const auto water = engine::Material::Make(engine::Shader::Find("Scene/Water"));
  const auto surface = engine::draw::MakeObject<engine::Mesh>();
  surface->SetData(engine::draw::MakeBox({8, 0.02f, 5}));
  engine::SceneObject& pond = scene.world.CreateObject("Pond");
  pond.GetTransform().SetPosition({0, 0.05f, -2});
  auto& renderer = pond.AddComponent<engine::MeshRenderer>();
  renderer.sharedMesh = surface.get();
  renderer.SetMaterial(water.get());
  const auto glowing = engine::Material::Make(engine::Shader::Find("GlowShader/CharacterGearX"));
  const auto hot = engine::Material::Make(engine::Shader::Find("Particles/Distortion"));
  const auto box = engine::draw::MakeObject<engine::Mesh>();
  box->SetData(engine::draw::MakeBox({1, 2, 1}));
  float side = -2;
  for (engine::Material* const material : {glowing.get(), hot.get()}) {
    engine::SceneObject& object = scene.world.CreateObject("Shining");
    // `side` changes its sign in each round, which puts the first box at x = 2 and the second at x
    // = -2.
    object.GetTransform().SetPosition({side = -side, 1, -1});
    auto& shining = object.AddComponent<engine::MeshRenderer>();
    shining.sharedMesh = box.get();
    shining.SetMaterial(material);
  }
  if (looks & kReflection) pond.AddComponent<battle::PlaneReflection>();

  for (int32_t i = 0; i < 3; ++i) scene.Frame();  // the first frames compile the shaders
  for (auto _ : state) {
    scene.Frame();
    // Waits until the frame is really drawn. Otherwise the round would measure little more than
    // handing over the commands.
    glFinish();
  }
  // `Instance` is static and would otherwise carry over from this scene to the run with the next
  // argument.
  battle::GameMainCamera::Instance.Release();
}
BENCHMARK(Looks)
    ->Name("Frame/Looks")
    ->ArgName("looks")
    ->Arg(0)
    ->Arg(kBloom)
    ->Arg(kGlow)
    ->Arg(kDistortion)
    ->Arg(kMotionBlur)
    ->Arg(kReflection)
    ->Arg(63)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}  // namespace
