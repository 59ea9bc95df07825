// What a frame costs on the machine's own OpenGL, which on most test machines is a software renderer.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/rendering/Light.h"
#include "engine/stage/rendering/RenderHooks.h"
#include "tests/engine/draw/Shapes.h"

namespace engine::draw {
namespace {

constexpr int32_t kCharacters = 40;
constexpr int32_t kBones = 32;
constexpr int32_t kWidgets = 600;

// A column of rings, each on its bone: a thousand triangles, as phones have them.
MeshData MakeBody() {
  constexpr uint32_t kRings = 32, kAround = 16;
  MeshData body;
  body.triangles.resize(1);
  for (uint32_t ring = 0; ring < kRings; ++ring) {
    for (uint32_t i = 0; i < kAround; ++i) {
      const float angle = static_cast<float>(i) / kAround * 2 * std::numbers::pi_v<float>;
      const Vector3 out{std::cos(angle), 0, std::sin(angle)};
      const float height = static_cast<float>(ring) / kRings;
      body.vertices.push_back(out * (0.3f + 0.1f * std::sin(height * 12)) + Vector3{0, height * 1.8f, 0});
      body.normals.push_back(out);
      body.uv.push_back({static_cast<float>(i) / kAround, height});
      const auto bone = static_cast<uint16_t>(ring * kBones / kRings);
      body.influences.push_back(
          {{bone, static_cast<uint16_t>(std::min(bone + 1, kBones - 1)), 0, 0}, {0.5f, 0.5f, 0, 0}});
      if (ring == 0) continue;
      const uint32_t next = (i + 1) % kAround, low = (ring - 1) * kAround, high = ring * kAround;
      body.triangles[0].insert(body.triangles[0].end(),
                               {low + i, high + i, high + next, low + i, high + next, low + next});
    }
  }
  for (int32_t i = 0; i < kBones; ++i)
    body.bindPoses.push_back(
        Matrix::Pose({0, -1.8f * static_cast<float>(i) / kBones, 0}, {}, Vector3::One()));
  return body;
}

void AddCharacter(World& world, Mesh& mesh, Material& material, Vector3 position) {
  SceneObject& object = world.CreateObject("Character");
  object.GetTransform().SetPosition(position);
  auto& skin = object.AddComponent<SkinnedMeshRenderer>();
  skin.sharedMesh = &mesh;
  skin.localBounds = mesh.bounds;
  Transform* above = &object.GetTransform();
  for (int32_t i = 0; i < kBones; ++i) {
    Transform& bone = world.CreateObject("Bone", above).GetTransform();
    bone.SetLocalPosition({0, i == 0 ? 0 : 1.8f / kBones, 0});
    bone.SetLocalEulerAngles({0, 0, 1});
    skin.bones.push_back(&bone);
    above = &bone;
  }
  skin.SetMaterial(&material);
}

void AddPage(QuadBatch& batch) {
  for (int32_t i = 0; i < kWidgets; ++i) {
    const float x = static_cast<float>(i % 30) * 40 - 600, y = static_cast<float>(i / 30) * 34 - 340;
    const uint32_t color = QuadBatch::Pack({1, 0.8f, 0.5f, 0.7f});
    for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}})
      batch.corners.push_back({{x + corner.x * 24, y + corner.y * 18, 0}, corner, color});
  }
}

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
  RegisterStageTypes();
  Registry::Add<PostEffect>();
  SurfacelessContext context({1280, 720});
  RenderSettings settings;
  const Replace<RenderSettings> replace(settings);
  World world;
  UseSampleShaders();
  const auto make = [](const char* shader) { return Material::Make(Shader::Find(shader)); };
  const auto skin = make("Custom/Character/CharacterGearX"), ground = make("Scene/Ground"),
             sky = make("Scene/Sky");
  const auto widget = make("Unlit/Transparent Colored"), post = make("Custom/QJ/Camera/NewBloom");
  settings.skybox = sky.get();
  settings.fog = true;

  const auto body = MakeObject<Mesh>(), floor = MakeObject<Mesh>();
  body->SetData(MakeBody());
  floor->SetData(MakeBox({60, 1, 60}));
  const auto texture = PixelTexture::Make(256, 256, PixelTexture::Format::Rgba);
  std::ranges::fill(texture->ChangePixels(), 200);
  for (Material* const material : {skin.get(), ground.get(), widget.get()})
    material->SetTexture("_MainTex", texture.get());
  SceneObject& meadow = world.CreateObject("Meadow");
  meadow.GetTransform().SetPosition({0, -0.5f, 0});
  auto& renderer = meadow.AddComponent<MeshRenderer>();
  renderer.sharedMesh = floor.get();
  renderer.SetMaterial(ground.get());
  for (int32_t i = 0; i < kCharacters; ++i)
    AddCharacter(world, *body, *skin,
                 {static_cast<float>(i % 8) * 1.5f - 5, 0, static_cast<float>(i / 8) * 2});
  Light& sun = world.CreateObject("Sun").AddComponent<Light>();
  sun.type = Light::Kind::Directional;
  sun.GetTransform().SetEulerAngles({50, 30, 0});

  Camera& camera = world.CreateObject("Main").AddComponent<Camera>();
  camera.settings.cullingMask = {LayerMask::Bit(0)};
  camera.GetTransform().SetPosition({0, 7, -9});
  camera.GetTransform().LookAt({0, 0.5f, 2});
  camera.GetSceneObject().AddComponent<PostEffect>().material = post.get();
  post->SetFloat("_Contrast", 1.1f);
  post->SetFloat("_Saturation", 1.1f);
  Camera& interface = world.CreateObject("Interface").AddComponent<Camera>();
  interface.settings.orthographic = true;
  interface.settings.orthographicSize = 360;
  interface.settings.clearFlags = Camera::ClearFlags::Depth;
  interface.settings.cullingMask = {LayerMask::Bit(5)};
  interface.settings.depth = 1;
  interface.GetTransform().SetPosition({0, 0, -10});
  SceneObject& page = world.CreateObject("Page");
  page.SetLayer(5);
  QuadBatch batch(page.GetTransform());
  batch.material = widget.get();
  batch.clips.push_back({Matrix(), {}, {620, 350}, {0, 20}});
  AddPage(batch);

  Painter painter(context);
  painter.DrawFrame();  // compiles the shaders
  for (auto _ : state) {
    world.Frame(0.016);
    painter.DrawFrame();
    glFinish();
  }
}
BENCHMARK(Battle)->Name("Frame/Battle")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace engine::draw
