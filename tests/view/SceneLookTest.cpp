// The look of a scene: its colours, sky and fog, and objects that hide the player from the camera.
#include "engine/scene/SceneTypes.h"
#include "engine/scene/physics/Physics.h"
#include "tests/battle/Arena.h"
#include "view/Types.h"
#include "view/camera/CameraShade.h"
#include "view/camera/GameMainCamera.h"
#include "view/looks/CameraOcclusionHandler.h"
#include "view/looks/MaterialSwitcher.h"
#include "view/scene/ShaderController.h"
#include "view/scene/SkyBoxSetting.h"

namespace battle {
namespace {

using engine::Color;
using engine::Material;
using engine::MeshRenderer;
using engine::RenderSettings;

// Physics in which every ray hits the colliders in `all`.
class Obstacles final : public engine::PhysicsWorld {
 public:
  // Makes itself the current physics for as long as it lives, so a test only has to declare one.
  // The destructor leaves no physics at all rather than an earlier one.
  Obstacles() { current = this; }
  ~Obstacles() override { current = nullptr; }
  std::vector<engine::RaycastHit> Cast(const engine::Ray&, float, engine::LayerMask) override {
    std::vector<engine::RaycastHit> hits;
    // Ray, length and mask are ignored. Tests put something in the way, or take it out, by editing
    // `all` between frames.
    for (const auto& collider : all) hits.push_back({collider, {}, {}, 1});
    return hits;
  }
  int32_t Move(engine::CharacterController&, engine::Vector3) override { return 0; }
  std::vector<engine::Ref<engine::EngineCollider>> all;
};

class SceneLookTest : public Arena {
 protected:
  SceneLookTest() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    // Makes the listed shader names known, each with a _Color property, before a test creates the
    // looks that ask for them.
    engine::ShaderTable shaders;
    for (const char* name :
         {"Custom/QJ/MoblieDiffuseScene", "GlowTool/RenderType", "Custom/Character/CharacterGearX",
          "GlowShader/CharacterGearX", "Custom/Character/CharacterFace", "GlowShader/WeaponWithFlow",
          "Custom/Character/WeaponWithFlow", "Custom/OcclusionTransparent"}) {
      shaders.shaders.push_back({name, 2000, {"_Color"}});
    }
    shaders.Apply();
  }
  // The instance is static and would carry its camera, and a lambda that refers to a test's local
  // variable, into the next test.
  ~SceneLookTest() override { GameMainCamera::Instance.Release(); }

  template <class T>
  T& Add(const std::string& name) {
    return world.CreateObject(name).AddComponent<T>();
  }
  // Gives -1 for a value that nobody has set, which keeps it apart from a real 0.
  float Global(const char* name) const {
    const auto* const value = look.globals.Find<float>(name);
    return value ? *value : -1;
  }
  // Rounds up to whole frames of a tenth of a second: Wait(0.75f) runs eight of them.
  void Wait(float seconds) {
    for (float passed = 0; passed < seconds; passed += 0.1f) world.Frame(0.1);
  }

  RenderSettings look;
  // Puts `look` in the place of the render settings. It refers to `look`, so it must be declared
  // after it and is destroyed before it.
  engine::ServiceStandIn<RenderSettings> replace{look};
};

TEST_F(SceneLookTest, ASceneTurnsToDuskAndBack) {
  auto& fog = Add<FogSetting>("Fog");
  fog.fog.color = {0, 0, 1, 1};
  engine::SceneObject& object = Add<ShaderController>("Look").GetSceneObject();
  Wait(0.2f);
  ShaderController::SetColor(ShaderController::ColorMode::Water);
  ShaderController::SetSkyBox(ShaderController::SkyBoxMode::Dusky);
  ShaderController::SetFog(ShaderController::FgMode::Dusky);
  // In the middle of the change the sky must be partly turned, not switched in one step. One
  // second later it has arrived at exactly 1.
  Wait(0.75f);
  EXPECT_GT(Global("_SkyBoxRate"), 0.3f);
  EXPECT_LT(Global("_SkyBoxRate"), 0.7f);
  Wait(1);
  const GameGlobalSettings::ShaderControllerOptions options;
  EXPECT_EQ(Global("_SkyBoxRate"), 1);
  EXPECT_EQ(look.fogColor, options.FogColor);
  EXPECT_EQ(*look.globals.Find<engine::Vector4>("_WaterColor"),
            (engine::Vector4{options.waterColor.r, options.waterColor.g, options.waterColor.b, 1}));
  // Only the water mode was chosen, so the ground must keep plain white.
  EXPECT_EQ(*look.globals.Find<engine::Vector4>("_GroundColor"), (engine::Vector4{1, 1, 1, 1}));

  ShaderController::SetFog(ShaderController::FgMode::Normal);
  ShaderController::SetLowerBright(true);
  Wait(1.7f);
  // Normal fog is the colour of the scene's own FogSetting, the blue set above, not a fixed
  // default.
  EXPECT_EQ(look.fogColor, (Color{0, 0, 1, 1}));
  EXPECT_EQ(Global("_BrightForColorMask"), 0.6f);

  // The next scene begins in daylight.
  ShaderController::SetFog(ShaderController::FgMode::Dusky);
  Wait(1);
  // Destroying the controller puts the look back at once, without another frame: the scene's fog,
  // the day sky and full brightness.
  world.DestroyNow(object);
  EXPECT_EQ(look.fogColor, (Color{0, 0, 1, 1}));
  EXPECT_EQ(Global("_SkyBoxRate"), 0);
  EXPECT_EQ(Global("_BrightForColorMask"), 1);
  Add<ShaderController>("Next");
  // The dusky sky was requested through a static function and never taken back. Two seconds would
  // be enough for it to show again if the request outlived its controller.
  Wait(2);
  EXPECT_EQ(Global("_SkyBoxRate"), 0);
}

TEST_F(SceneLookTest, ResettingTheFogRestoresAllThatWasStored) {
  look.fogColor = {1, 0, 0, 1};
  look.fogMode = RenderSettings::FogMode::Exponential;
  ShaderController::FogStoreSetting();
  // Both values are changed after storing, so that a reset which forgets one of them is noticed.
  look.fogColor = {};
  look.fogMode = RenderSettings::FogMode::Linear;
  ShaderController::FogResetSetting();
  EXPECT_EQ(look.fogColor, (Color{1, 0, 0, 1}));
  EXPECT_EQ(look.fogMode, RenderSettings::FogMode::Exponential);
}

TEST_F(SceneLookTest, ACameraGetsTheSkyOfItsSceneWhateverScriptsListenTo) {
  const auto sky = Material::Make(nullptr);
  engine::SceneObject& scene = world.CreateBlank("Sky");
  scene.AddComponent<SkyBoxSetting>().material = sky.get();
  world.Place(scene);
  int32_t heard = 0;
  // This slot holds a single function, and assigning it replaces whatever was there. The sky must
  // therefore reach the camera some other way, while the script is still told exactly once.
  GameMainCamera::Instance->onCameraChangedForScripts = [&](engine::Camera*) { ++heard; };
  auto& camera = Add<engine::Camera>("Camera");
  auto& own = camera.GetSceneObject().AddComponent<engine::Skybox>();
  GameMainCamera::Instance->SetGameMainCamera(&camera, nullptr);
  EXPECT_EQ(own.material.Get(), sky.get());
  EXPECT_EQ(heard, 1);
  engine::SceneObject& other = world.CreateObject("Portrait");
  auto& asked = other.AddComponent<engine::Skybox>();
  // An object that is not the main camera asks for the scene's sky with this component and has it
  // after a frame.
  other.AddComponent<SkyBoxSettingApply>();
  world.Frame(0.1);
  EXPECT_EQ(asked.material.Get(), sky.get());
}

TEST_F(SceneLookTest, AWallFadesWhileItIsInTheWayAndNeverLonger) {
  Obstacles obstacles;
  engine::SceneObject& wall = world.CreateObject("Wall");
  auto& renderer = wall.AddComponent<MeshRenderer>();
  const auto brick = Material::Make(nullptr);  // nobody set its colour
  renderer.SetMaterial(brick.get());
  obstacles.all = {&wall.AddComponent<engine::BoxCollider>()};
  engine::SceneObject& hero = world.CreateObject("Hero");
  hero.GetTransform().SetPosition({0, 0, 9});
  auto& handler = Add<CameraOcclusionHandler>("Camera");
  handler.SetTarget(&hero.GetTransform());

  // Reads through the renderer each time, because the handler exchanges the material and a kept
  // pointer could belong to the old one.
  const auto alpha = [&] { return renderer.GetSharedMaterial()->GetColor("_Color").a; };
  // A view that begins has no fades.
  world.Frame(0.02);
  // One frame of 0.02 seconds is far too short for a fade, so the wall must have been set to half
  // transparent directly.
  EXPECT_EQ(alpha(), 0.5f);
  // Takes the wall out of the way and keeps the list for later. Afterwards the renderer must have
  // the very same material back, not a copy that looks like it.
  const auto walls = std::exchange(obstacles.all, {});
  Wait(3);
  EXPECT_EQ(renderer.GetSharedMaterial(), brick.get());
  obstacles.all = walls;
  // This time the view is already running, so the wall fades gradually: still above 0.5 after one
  // second, and at 0.5 after three.
  Wait(1);
  EXPECT_GT(alpha(), 0.5f);
  Wait(2);
  EXPECT_EQ(alpha(), 0.5f);

  // A camera that is switched off, or follows nobody, sees through nothing.
  handler.SetEnabled(false);
  // Checked without a frame in between: switching the handler off gives the material back
  // immediately.
  EXPECT_EQ(renderer.GetSharedMaterial(), brick.get());
  handler.SetEnabled(true);
  auto& camera = handler.GetSceneObject().AddComponent<engine::Camera>();
  // The second round shows that the handler resumes after its camera was off. One second is enough
  // for 0.5 here, although a fade takes longer, because the view begins anew.
  for (int32_t i = 0; i < 2; ++i) {
    Wait(1);
    EXPECT_EQ(alpha(), 0.5f);
    camera.SetEnabled(false);
    Wait(0.1f);
    EXPECT_EQ(renderer.GetSharedMaterial(), brick.get()) << "an entrance has a camera of its own";
    camera.SetEnabled(true);
  }
  Wait(1);
  EXPECT_NE(renderer.GetSharedMaterial(), brick.get());
  // The target is destroyed without the handler being told. It has to notice this by itself and
  // release the wall.
  world.DestroyNow(hero);
  Wait(0.1f);
  EXPECT_EQ(renderer.GetSharedMaterial(), brick.get());
}

TEST_F(SceneLookTest, ACrateInAFadedWallStaysFadedWhenOnlyTheCrateIsInTheWay) {
  Obstacles obstacles;
  engine::SceneObject& wall = world.CreateObject("Wall");
  wall.AddComponent<MeshRenderer>();
  engine::SceneObject& crate = world.CreateObject("Crate", &wall.GetTransform());
  auto& renderer = crate.AddComponent<MeshRenderer>();
  const auto wood = Material::Make(nullptr);
  renderer.SetMaterial(wood.get());
  // The crate is a child of the wall and also has a collider of its own, so there are two reasons
  // for it to be faded.
  obstacles.all = {&wall.AddComponent<engine::BoxCollider>(), &crate.AddComponent<engine::BoxCollider>()};
  engine::SceneObject& hero = world.CreateObject("Hero");
  hero.GetTransform().SetPosition({0, 0, 9});
  Add<CameraOcclusionHandler>("Camera").SetTarget(&hero.GetTransform());

  const auto alpha = [&] { return renderer.GetSharedMaterial()->GetColor("_Color").a; };
  Wait(1);
  EXPECT_EQ(alpha(), 0.5f);
  // Removes the wall, which comes first in the list, and leaves the crate. Six seconds are more
  // than the wall needs to recover, and its recovery must not take the crate along.
  obstacles.all.erase(obstacles.all.begin());
  Wait(6);
  EXPECT_EQ(alpha(), 0.5f);
}

TEST_F(SceneLookTest, SwitchedMaterialsComeBackToHiddenMeshesToo) {
  engine::SceneObject& statue = world.CreateObject("Statue");
  std::vector<std::unique_ptr<Material>> own;
  std::vector<MeshRenderer*> parts;
  // With equal names, a switcher that remembered materials by name would mix up the two parts.
  for (int32_t i = 0; i < 2; ++i) {  // of one name
    parts.push_back(&world.CreateObject("Part", &statue.GetTransform()).AddComponent<MeshRenderer>());
    parts.back()->SetMaterial(own.emplace_back(Material::Make(nullptr)).get());
  }
  parts[1]->GetSceneObject().SetActive(false);
  const auto gold = Material::Make(nullptr);
  auto& switcher = statue.AddComponent<MaterialSwitcher>();
  switcher.materials = {gold.get()};
  switcher.Toggle(true);
  // The second call must not store gold as the material to go back to, or the originals would be
  // lost.
  switcher.Toggle(true);
  // This part is inactive, so a search for active renderers alone would miss it.
  EXPECT_EQ(parts[1]->GetSharedMaterial(), gold.get());
  switcher.Toggle(false);
  for (size_t i = 0; i < 2; ++i) EXPECT_EQ(parts[i]->GetSharedMaterial(), own[i].get());
}

TEST_F(SceneLookTest, AShadeDarkensAndClears) {
  engine::SceneObject& overlay = world.CreateObject("Shade");
  const auto black = Material::Make(nullptr);
  auto& renderer = overlay.AddComponent<MeshRenderer>();
  renderer.SetMaterial(black.get());
  auto& shade = overlay.AddComponent<CameraShade>();
  // Begin has to work on a component that has not had a frame yet, and its request must not be
  // overwritten when the first frame comes.
  shade.Begin(1);  // before its first frame
  const auto alpha = [&] { return renderer.GetSharedMaterial()->GetFloat("_Alpha"); };
  Wait(0.4f);
  EXPECT_EQ(alpha(), 1);
  shade.Begin(9);
  Wait(0.8f);
  EXPECT_EQ(alpha(), 0);
  // Once clear, the overlay switches itself off. An inactive object gets no frames, so the next
  // Begin has to switch it on again by itself.
  EXPECT_FALSE(overlay.IsActiveSelf());
  shade.Begin(1);
  EXPECT_TRUE(overlay.IsActiveSelf());
}

}  // namespace
}  // namespace battle
