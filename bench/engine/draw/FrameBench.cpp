// What a frame costs on the machine's own OpenGL, which on most test machines is a software renderer.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "bench/engine/draw/BattleScene.h"
#include "engine/stage/rendering/RenderHooks.h"

namespace engine::draw {
namespace {

// Two full-screen copies.
class PostEffect final : public Component, public CameraFilter {
 public:
  static void Describe(TypeBuilder<PostEffect>& type) {
    type.Name("Bench.PostEffect").Base<Component>().Base<CameraFilter>();
  }
  void OnRenderImage(RenderTexture& source, RenderTexture* target) override {
    Graphics& graphics = *Graphics::current;
    RenderTexture& graded = graphics.TakeTemporary({source.width, source.height});
    graphics.Copy(&source, &graded, material.Get(), 4);
    graphics.Copy(&graded, target);
    graphics.ReleaseTemporary(graded);
  }
  Ref<Material> material;
};

void Battle(benchmark::State& state) {
  Registry::Add<PostEffect>();
  BattleScene scene;
  const auto post = Material::Make(Shader::Find("Custom/QJ/Camera/NewBloom"));
  post->SetFloat("_Contrast", 1.1f);
  post->SetFloat("_Saturation", 1.1f);
  scene.camera.GetSceneObject().AddComponent<PostEffect>().material = post.get();
  scene.Frame();  // compiles the shaders
  for (auto _ : state) {
    scene.Frame();
    glFinish();
  }
}
BENCHMARK(Battle)->Name("Frame/Battle")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace engine::draw
