/*
 * Checks materials, meshes, cameras, particles and colliders on small scenes built in code or read
 * from JSON held in memory. The fixture is itself the content source: a test fills files, and
 * content asks Read for an asset when a lookup or a reference needs it. Shaders come from a
 * ShaderTable, whose Apply has to run before anything looks them up by name. The camera and
 * renderer queries are static, so their results depend on which objects are active in the test's
 * world at that moment.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/Instantiate.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/physics/Physics.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/ParticleSystem.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Content gets the fixture as its source through *this, so the test's own map stands in for asset
// files.
class RenderingTest : public testing::Test, public ContentSource {
 protected:
  RenderingTest() { RegisterSceneTypes(); }
  // The kind is ignored, so names must be unique across kinds. An unknown name yields nullopt and
  // no exception.
  std::optional<std::string> Read(std::string_view name, ContentKind) override {
    const auto file = files.find(std::string(name));
    return file == files.end() ? std::nullopt : std::optional(file->second);
  }
  World world;
  std::map<std::string, std::string> files;
  Content content{*this};
};

TEST_F(RenderingTest, MaterialsAreSharedUntilARendererWantsItsOwn) {
  ShaderTable shaders;
  shaders.shaders = {{"Test/Skin", 2450, {"_Color", "_Power"}}};
  shaders.Apply();
  // The assets form a chain: "Hero" refers to "Skin" and "Skin" to "Face". Finding the template is
  // enough to load all three.
  files = {{"Skin", R"({"type": "Engine.Material", "fields": {"name": "Skin", "shader": "Test/Skin",
      "properties": {"_Power": 2, "_Color": [1, 0, 0, 0.5], "_Widths": {"floats": [1, 2, 3]},
                     "_MainTex": {"texture": {"asset": "Face"}, "scale": [0.25, 0.5]}}}})"},
           {"Face", R"({"type": "Engine.Texture", "fields": {"width": 64, "height": 32}})"},
           {"Hero", R"({"name": "Hero", "components": [{"type": "Engine.MeshRenderer", "fields":
      {"materials": [{"asset": "Skin"}], "castShadows": false}}]})"}};
  const SceneObject& hero = *content.FindTemplate("Hero");
  auto& a = *Instantiate(hero).GetComponent<Renderer>();
  auto& b = *Instantiate(hero).GetComponent<Renderer>();
  Material* const shared = a.GetSharedMaterial();
  EXPECT_EQ(shared, b.GetSharedMaterial());
  EXPECT_FALSE(a.castShadows);
  EXPECT_EQ(shared->GetTexture("_MainTex")->width, 64);
  EXPECT_EQ(shared->GetTextureScale("_MainTex"), (Vector2{0.25f, 0.5f}));
  EXPECT_EQ(shared->GetRenderQueue(), 2450);

  // The first call makes the copy and later calls return it. Reading with GetSharedMaterial makes
  // none, which is why both heroes still had the same pointer above.
  Material* const own = a.GetMaterial();
  EXPECT_NE(own, shared);
  EXPECT_EQ(own->name, "Skin (Instance)");
  EXPECT_EQ(a.GetMaterial(), own) << "one copy is enough";
  own->SetFloat("_Power", 5);
  EXPECT_EQ(b.GetSharedMaterial()->GetFloat("_Power"), 2);
  EXPECT_EQ(own->GetColor("_Color"), (Color{1, 0, 0, 0.5f}));
  EXPECT_TRUE(own->HasProperty("_Power"));
  // HasProperty asks the shader's list, not the material's values: the texture is there, but
  // "Test/Skin" declares only _Color and _Power.
  EXPECT_FALSE(own->HasProperty("_MainTex")) << "the shader doesn't declare it";

  // From here on the copy changes hands: a goes back to the shared material, b takes the copy
  // over, and a's object is destroyed. The copy must outlive the renderer that made it.
  const Ref<Material> kept(own);
  a.SetMaterial(shared);
  SceneObject& copy = Instantiate(a.GetSceneObject());
  b.SetMaterial(kept.Get());
  world.DestroyNow(a.GetSceneObject());
  // Going back to the shared material and asking for an own one again makes a new copy each round.
  // So many of them give any clearing of unused materials the chance to take the held one by
  // mistake.
  for (int i = 0; i < 200; ++i) {
    copy.GetComponent<Renderer>()->SetMaterial(shared);
    copy.GetComponent<Renderer>()->GetMaterial();
  }
  EXPECT_TRUE(kept) << "as long as anybody holds it";
  EXPECT_EQ(Shader::Find("Test/Nothing"), nullptr);
}

TEST_F(RenderingTest, ValuesThatAMaterialLeavesOutAreItsShadersDefaults) {
  ShaderTable shaders;
  // The defaults stand in the shader's source, in the lines "color _GlowColor" and "float _Power".
  // The second shader has a source that can't be read as one, and its values fall back to 0.
  shaders.shaders = {{"Test/Glow", 2000, {"_GlowColor", "_Power"}, R"(shader Test/Glow
color _GlowColor 0.5 0.25 0 1
float _Power 3
pass
fragment
vec4 Fragment() { return _GlowColor * _Power; }
)"},
                     {"Test/Broken", 2000, {"_Power"}, "no shader"}};
  shaders.Apply();
  const auto glow = Material::Make(Shader::Find("Test/Glow"));
  EXPECT_EQ(glow->GetColor("_GlowColor"), (Color{0.5f, 0.25f, 0, 1}));
  EXPECT_EQ(glow->GetFloat("_Power"), 3);
  // A 0 that was set is a value of its own and must not be taken for a missing one, which would
  // bring back the 3.
  glow->SetFloat("_Power", 0);
  EXPECT_EQ(glow->GetFloat("_Power"), 0);
  EXPECT_EQ(Material::Make(Shader::Find("Test/Broken"))->GetFloat("_Power"), 0);
}

TEST_F(RenderingTest, TexturesAreUnloadedWithTheLastRendererThatShowsThem) {
  files = {{"Skin", R"({"type": "Engine.Material", "fields": {"properties": {"_MainTex":
      {"texture": {"asset": "Face"}}}}})"},
           {"Face", R"({"type": "Engine.Texture"})"}};
  auto& renderer = world.CreateObject("Hero").AddComponent<MeshRenderer>();
  renderer.SetMaterial(content.Find<Material>("Skin"));
  // Gives the renderer its own copy, which refers to "Face" directly. After that nothing needs
  // "Skin", and only the texture survives the unloading.
  renderer.GetMaterial();
  content.UnloadUnused();
  EXPECT_EQ(content.Size(), 1u) << "its own material needs the texture, nobody the shared one";
  EXPECT_TRUE(renderer.GetMaterial()->GetTexture("_MainTex"));
  world.DestroyNow(renderer.GetSceneObject());
  world.Frame(0);
  content.UnloadUnused();
  EXPECT_EQ(content.Size(), 0u);
}

TEST_F(RenderingTest, RenderersKnowTheirBox) {
  Mesh mesh;
  // The box in the mesh's own space has centre (1, 2, 0) and size (2, 4, 0). Doubling x makes that
  // (2, 2, 0) and (4, 4, 0), the quarter turn about y moves x to -z, giving (0, 2, -2) and (0, 4,
  // 4), and the position adds 10 to x.
  mesh.SetData({.vertices = {{0, 0, 0}, {2, 0, 0}, {0, 4, 0}}, .triangles = {{0, 1, 2}}});
  auto& renderer = world.CreateObject("Box").AddComponent<MeshRenderer>();
  renderer.sharedMesh = &mesh;
  renderer.GetTransform().SetPosition({10, 0, 0});
  renderer.GetTransform().SetEulerAngles({0, 90, 0});
  renderer.GetTransform().SetLocalScale({2, 1, 1});
  EXPECT_EQ(renderer.GetBounds().center, (Vector3{10, 2, -2}));
  EXPECT_EQ(renderer.GetBounds().size, (Vector3{0, 4, 4}));
  // One vertex, but the triangle names 0, 1 and 2: indices outside the vertices are refused.
  EXPECT_THROW(mesh.SetData({.vertices = {{}}, .triangles = {{0, 1, 2}}}), std::invalid_argument);

  const size_t before = Renderer::Get().size();
  renderer.GetSceneObject().SetActive(false);
  EXPECT_EQ(Renderer::Get().size(), before - 1) << "a painter sees only what is active";
}

TEST_F(RenderingTest, MeshesSurvivePackingAndDamageIsAnError) {
  const MeshData data{.vertices = {{0, 0, 0}, {2, 0, 0}, {0, 4, 0}},
                      .uv = {{0, 0}, {1, 0}, {0, 1}},
                      .influences = {{{0, 1}, {0.5f, 0.5f}}, {}, {}},
                      .triangles = {{0, 1, 2}, {}},
                      .bindPoses = {Matrix(), Matrix()}};
  const std::string bytes = WriteMesh(data);
  const MeshData read = ReadMesh(bytes);
  EXPECT_EQ(read.vertices[2].y, 4);
  EXPECT_EQ(read.influences[0].bones[1], 1);
  // Packing the result again and comparing bytes covers the fields that aren't checked one by one.
  EXPECT_EQ(WriteMesh(read), bytes);
  // Every shorter prefix, the empty one included, has to throw; none may pass as a smaller mesh.
  for (size_t size = 0; size < bytes.size(); ++size) EXPECT_ANY_THROW(ReadMesh(bytes.substr(0, size)));
  // Declared before the mesh that points at it, so it is destroyed after it. Through a Mesh the
  // damage is logged and gives empty data, while ReadMesh itself throws.
  const TextAsset broken("broken", bytes.substr(0, 50));
  Mesh mesh;
  mesh.data = const_cast<TextAsset*>(&broken);
  const LogCapture log;
  EXPECT_TRUE(mesh.GetData().vertices.empty());
  EXPECT_TRUE(log.Contains("cannot be used"));
}

TEST_F(RenderingTest, CamerasTurnPixelsIntoPlacesAndBack) {
  Screen screen;
  screen.width = 1600;
  screen.height = 800;
  // Puts this screen in place of the service for the length of the test, so the pixel numbers
  // don't depend on a real window.
  const ServiceStandIn<Screen> replace(screen);
  auto& camera = world.CreateObject("Camera").AddComponent<Camera>();
  camera.GetSceneObject().SetTag("MainCamera");
  camera.GetTransform().SetPosition({1, 2, 3});
  camera.GetTransform().SetEulerAngles({10, 70, 0});
  EXPECT_EQ(Camera::GetMain(), &camera);
  for (const bool orthographic : {false, true}) {
    camera.settings.orthographic = orthographic;
    // The second rectangle covers half the width and half the height, so its middle is at x = 1600
    // * 0.75 = 1200 and y = 800 * 0.25 = 200. z is the distance along the view, here 7.
    for (const Rect rect : {Rect{0, 0, 1, 1}, Rect{0.5f, 0, 0.5f, 0.5f}}) {
      camera.settings.rect = rect;
      const Vector3 ahead = camera.GetTransform().GetPosition() + camera.GetTransform().GetForward() * 7.0f;
      const Vector3 middle = camera.WorldToScreenPoint(ahead);
      EXPECT_NEAR(middle.x, 1600 * (rect.x + rect.width / 2), 0.01);
      EXPECT_NEAR(middle.y, 800 * (rect.y + rect.height / 2), 0.01);
      EXPECT_NEAR(middle.z, 7, 1e-4);
      // Off the middle and at another depth, so that mistakes in scale or sign can't cancel out as
      // they would at the centre.
      const Vector3 pixel{middle.x + 100, middle.y - 50, 20};
      const Vector3 place = camera.ScreenToWorldPoint(pixel);
      EXPECT_LT(Distance(camera.WorldToScreenPoint(place), pixel), 0.05f);
      const Ray ray = camera.ScreenPointToRay({pixel.x, pixel.y});
      // Measured from the ray's own origin, since an orthographic camera's rays are parallel and
      // don't all start at its position.
      const Vector3 way = place - ray.origin;
      EXPECT_LT(Distance(way.Normalized(), ray.direction), 1e-4f);
    }
  }
  camera.settings.orthographic = false;
  EXPECT_LT(
      camera.WorldToScreenPoint(camera.GetTransform().GetPosition() - camera.GetTransform().GetForward()).z,
      0)
      << "behind";
}

TEST_F(RenderingTest, AnObliqueNearPlaneCutsWhatLiesBeforeIt) {
  auto& camera = world.CreateObject("Camera").AddComponent<Camera>();
  // Visible is what lies above the floor one unit below the camera.
  const Matrix4 cut = camera.CalculateObliqueMatrix({0, 1, 0, 1});
  const auto depth = [&](Vector3 p) {
    const Vector4 clip = cut * Vector4{p.x, p.y, p.z, 1};
    return clip.z / clip.w;
  };
  EXPECT_NEAR(depth({0, -1, 5}), -1, 1e-4);
  EXPECT_LT(depth({0, -1.1f, 5}), -1);
  EXPECT_GT(depth({0, -0.9f, 5}), -1);
}

TEST_F(RenderingTest, ADestroyedCameraIsNotTheMainOne) {
  const auto make = [&](float depth) {
    SceneObject& object = world.CreateObject("camera");
    object.SetTag("MainCamera");
    auto& camera = object.AddComponent<Camera>();
    camera.settings.depth = depth;
    return &camera;
  };
  Camera* const old = make(0);
  Camera* const next = make(1);
  EXPECT_EQ(Camera::GetMain(), old);
  // No frame runs before the next query, so a camera that is only marked for destruction must
  // already be passed over.
  world.Destroy(old->GetSceneObject());
  EXPECT_EQ(Camera::GetMain(), next);
}

TEST_F(RenderingTest, CamerasDrawByDepthAndShowTheirLayers) {
  auto& top = world.CreateObject("Top").AddComponent<Camera>();
  auto& bottom = world.CreateObject("Bottom").AddComponent<Camera>();
  top.settings.depth = 2;
  // Shows layer 5 and nothing else, which leaves layer 0 to the camera below. For layer 5 both
  // would do, and the one drawn last wins.
  top.settings.cullingMask = {LayerMask::Bit(5)};
  EXPECT_THAT(Camera::GetActive(), ElementsAre(&bottom, &top));
  EXPECT_EQ(Camera::FindForLayer(5), &top);
  EXPECT_EQ(Camera::FindForLayer(0), &bottom);
  RenderTexture portrait;
  top.settings.targetTexture = &portrait;
  EXPECT_EQ(Camera::FindForLayer(5), &bottom) << "draws on the screen";
  // With no screen camera left for the layer, one that draws into a texture is still better than
  // none.
  bottom.SetEnabled(false);
  EXPECT_EQ(Camera::FindForLayer(5), &top);
}

TEST_F(RenderingTest, ParticlesPlayByTheClockAlone) {
  SceneObject& object = world.CreateObject("Fire");
  auto& fire = object.AddComponent<ParticleSystem>();
  auto& smoke = world.CreateObject("Smoke", &object.GetTransform()).AddComponent<ParticleSystem>();
  fire.looping = smoke.looping = false;
  fire.duration = 1;
  world.Frame(0.5);
  EXPECT_TRUE(fire.IsPlaying());
  // Pausing and playing reach the child system too: smoke is never told directly, yet it pauses
  // here and plays again later.
  fire.Pause();
  EXPECT_TRUE(smoke.IsPaused());
  // These 5 s must not count. Fire resumes at 0.5 s, and the next 0.75 s take it past its duration
  // of 1 s.
  world.Frame(5);
  fire.Play();
  EXPECT_FLOAT_EQ(fire.GetTime(), 0.5f);
  world.Frame(0.75);
  EXPECT_FALSE(fire.IsPlaying());
  world.Frame(1);
  EXPECT_TRUE(smoke.IsPlaying());
  fire.Play();
  EXPECT_EQ(fire.GetTime(), 0) << "begins anew";
}

TEST_F(RenderingTest, FindsTheFirstColliderThatIsSwitchedOn) {
  SceneObject& object = world.CreateBlank("Template");
  EXPECT_EQ(FindCollider(object), nullptr);
  SceneObject& shield = world.CreateBlank("Shield", &object.GetTransform());
  shield.AddComponent<SphereCollider>();
  // Comes before the body among the children but is switched off, so the search has to step over
  // it.
  shield.SetActive(false);
  const auto& body = world.CreateBlank("Body", &object.GetTransform()).AddComponent<SphereCollider>();
  // The object searched from may itself be inactive, as its own switch doesn't hide what lies
  // below it.
  object.SetActive(false);
  EXPECT_EQ(FindCollider(object), &body);
  // Added last and still found first: the object's own collider goes before those of its children.
  const auto& own = object.AddComponent<BoxCollider>();
  EXPECT_EQ(FindCollider(object), &own);
}

}  // namespace
}  // namespace engine
