// A battle for measuring frames: forty characters on a meadow, with sunlight and a page of the interface.
#pragma once

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Light.h"
#include "tests/engine/draw/Shapes.h"

namespace engine::draw {

inline constexpr int32_t kCharacters = 40;
inline constexpr int32_t kBodyBones = 32;
inline constexpr int32_t kWidgets = 600;

// A character's body: a column of 32 rings, each moved by its bone. It has about a thousand triangles, like
// characters on phones.
inline MeshData MakeBody() {
  constexpr uint32_t kRings = 32, kAround = 16;
  MeshData body;
  body.triangles.resize(1);
  for (uint32_t ring = 0; ring < kRings; ++ring) {
    for (uint32_t i = 0; i < kAround; ++i) {
      const float angle = static_cast<float>(i) / kAround * 2 * std::numbers::pi_v<float>;
      const Vector3 out{std::cos(angle), 0, std::sin(angle)};
      // Runs from 0 to 31/32, so the top ring lies at 1.8 * 31/32, about 1.74, and not at 1.8.
      const float height = static_cast<float>(ring) / kRings;
      body.vertices.push_back(out * (0.3f + 0.1f * std::sin(height * 12)) + Vector3{0, height * 1.8f, 0});
      body.normals.push_back(out);
      body.uv.push_back({static_cast<float>(i) / kAround, height});
      // With as many rings as bones, ring 5 gets bone 5. The formula still spreads the rings over
      // the bones if one of the counts changes.
      const auto bone = static_cast<uint16_t>(ring * kBodyBones / kRings);
      // Each vertex follows its own bone and the next one by half. In the last ring the limit
      // makes both entries bone 31, so the weights still add up to 1.
      body.influences.push_back(
          {{bone, static_cast<uint16_t>(std::min(bone + 1, kBodyBones - 1)), 0, 0}, {0.5f, 0.5f, 0, 0}});
      // The lowest ring has none below it to join. The other 31 rings add 16 quads of two
      // triangles each, 992 in all.
      if (ring == 0) continue;
      // `next` wraps from 15 to 0, which closes the column.
      const uint32_t next = (i + 1) % kAround, low = (ring - 1) * kAround, high = ring * kAround;
      body.triangles[0].insert(body.triangles[0].end(),
                               {low + i, high + i, high + next, low + i, high + next, low + next});
    }
  }
  // Each bind pose undoes the height of its bone: bone 8 stands at 1.8 * 8/32 = 0.45, so its pose
  // moves down by 0.45. The tilt that AddCharacter gives the bones isn't included, so the body
  // bends.
  for (int32_t i = 0; i < kBodyBones; ++i)
    body.bindPoses.push_back(
        Matrix::Pose({0, -1.8f * static_cast<float>(i) / kBodyBones, 0}, {}, Vector3::One()));
  return body;
}

// Builds the bones as a chain in which each is the child of the one before, so the tilts of one
// degree add up along the body. The bones must be added in the order that the influences and bind
// poses of MakeBody count them.
inline void AddCharacter(World& world, Mesh& mesh, Material& material, Vector3 position) {
  SceneObject& object = world.CreateObject("Character");
  object.GetTransform().SetPosition(position);
  auto& skin = object.AddComponent<SkinnedMeshRenderer>();
  skin.sharedMesh = &mesh;
  skin.localBounds = mesh.bounds;
  Transform* above = &object.GetTransform();
  for (int32_t i = 0; i < kBodyBones; ++i) {
    Transform& bone = world.CreateObject("Bone", above).GetTransform();
    // The first bone sits at the character's origin, and each later one a ring's height above its
    // parent.
    bone.SetLocalPosition({0, i == 0 ? 0 : 1.8f / kBodyBones, 0});
    bone.SetLocalEulerAngles({0, 0, 1});
    skin.bones.push_back(&bone);
    above = &bone;
  }
  skin.SetMaterial(&material);
}

// Lays out the widgets in 30 columns and 20 rows. Widget 599 is in column 29 and row 19, so its
// corner lies at x = 560, y = 306.
inline void AddPage(QuadBatch& batch) {
  for (int32_t i = 0; i < kWidgets; ++i) {
    const float x = static_cast<float>(i % 30) * 40 - 600, y = static_cast<float>(i / 30) * 34 - 340;
    const uint32_t color = QuadBatch::Pack({1, 0.8f, 0.5f, 0.7f});
    for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}})
      batch.corners.push_back({{x + corner.x * 24, y + corner.y * 18, 0}, corner, color});
  }
}

// The order of the members matters, since they are made from top to bottom and destroyed in
// reverse. The types are registered before the world exists, and the context is there before the
// shaders and materials. `camera` needs `world`, and `painter` needs the context. That is why
// public and private parts alternate.
class BattleScene {
 public:
  BattleScene() {
    for (Material* const material : {skin.get(), ground.get(), widget.get()})
      material->SetTexture("_MainTex", texture_.get());
    settings.skybox = sky_.get();
    settings.fog = true;
    std::ranges::fill(texture_->ChangePixels(), 200);
    // The body gets its data before AddMeadow, because AddCharacter reads the bounds of the mesh.
    body_->SetData(MakeBody());
    floor_->SetData(MakeBox({60, 1, 60}));
    AddMeadow();
    AddInterface();
  }

  // Updates and draws the scene, as the client does in each frame.
  void Frame() {
    world.Frame(0.016);
    painter.DrawFrame();
  }

 private:
  // A member of this type runs the registration at its place among the other members, which the
  // constructor's body would do too late.
  struct Types {
    Types() { RegisterSceneTypes(); }
  };
  struct Shaders {
    Shaders() { UseSampleShaders(); }
  };
  static std::unique_ptr<Material> MakeLook(const char* shader) {
    return Material::Make(Shader::Find(shader));
  }
  void AddMeadow() {
    SceneObject& meadow = world.CreateObject("Meadow");
    meadow.GetTransform().SetPosition({0, -0.5f, 0});
    auto& renderer = meadow.AddComponent<MeshRenderer>();
    renderer.sharedMesh = floor_.get();
    renderer.SetMaterial(ground.get());
    // Five rows of eight: the last character, 39, stands at x = 7 * 1.5 - 5 = 5.5 and z = 8.
    for (int32_t i = 0; i < kCharacters; ++i)
      AddCharacter(world, *body_, *skin,
                   {static_cast<float>(i % 8) * 1.5f - 5, 0, static_cast<float>(i / 8) * 2});
    Light& sun = world.CreateObject("Sun").AddComponent<Light>();
    sun.type = Light::Kind::Directional;
    sun.GetTransform().SetEulerAngles({50, 30, 0});
    camera.settings.cullingMask = {LayerMask::Bit(0)};
    camera.GetSceneObject().SetTag("MainCamera");
    camera.GetTransform().SetPosition({0, 7, -9});
    camera.GetTransform().LookAt({0, 0.5f, 2});
  }
  void AddInterface() {
    Camera& interface = world.CreateObject("Interface").AddComponent<Camera>();
    interface.settings.orthographic = true;
    interface.settings.orthographicSize = 360;
    interface.settings.clearFlags = Camera::ClearFlags::Depth;
    // The page is on layer 5 and the main camera's mask has only layer 0, so each camera draws its
    // own part.
    interface.settings.cullingMask = {LayerMask::Bit(5)};
    interface.settings.depth = 1;
    interface.GetTransform().SetPosition({0, 0, -10});
    SceneObject& page = world.CreateObject("Page");
    page.SetLayer(5);
    // The batch needs the transform of an object in the world, so it is made here and not with the
    // other members.
    page_.emplace(page.GetTransform());
    page_->material = widget.get();
    page_->clips.push_back({Matrix(), {}, {620, 350}, {0, 20}});
    AddPage(*page_);
  }

  Types types_;
  SurfacelessContext context_{{1280, 720}};

 public:
  RenderSettings settings;

 private:
  // Refers to `settings`, so it must come after it.
  ServiceStandIn<RenderSettings> replace_{settings};

 public:
  World world;

 private:
  Shaders shaders_;

 public:
  std::unique_ptr<Material> skin = MakeLook("Custom/Character/CharacterGearX");
  std::unique_ptr<Material> ground = MakeLook("Scene/Ground");
  std::unique_ptr<Material> widget = MakeLook("Unlit/Transparent Colored");

 private:
  std::unique_ptr<Material> sky_ = MakeLook("Scene/Sky");
  std::unique_ptr<Mesh> body_ = MakeObject<Mesh>();
  std::unique_ptr<Mesh> floor_ = MakeObject<Mesh>();
  std::unique_ptr<PixelTexture> texture_ = PixelTexture::Make(256, 256, PixelTexture::Format::Rgba);
  std::optional<QuadBatch> page_;

 public:
  Camera& camera = world.CreateObject("Main").AddComponent<Camera>();
  Painter painter{context_};
};

}  // namespace engine::draw
