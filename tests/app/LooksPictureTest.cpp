// Draws the visual effects of a battle with the sample's shaders, and checks the picture.
#include <set>

#include "battle/data/DataTypes.h"
#include "battle/stage/props/Wave.h"
#include "core/MessengerEvents.h"
#include "engine/base/Scoped.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Root.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/hud/sprites/UIParticle.h"
#include "interface/materials/UISpecialEffect.h"
#include "interface/widgets/TextureBlur.h"
#include "launcher/identity/GameSettings.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "tests/engine/draw/Studio.h"
#include "view/Types.h"
#include "view/aim/DrawMeshManager.h"
#include "view/camera/CameraShade.h"
#include "view/camera/GameMainCamera.h"
#include "view/looks/BattleLooks.h"
#include "view/looks/FaceController.h"
#include "view/looks/RendererHolder.h"
#include "view/reflections/PlanarReflection.h"
#include "view/reflections/PlaneReflection.h"
#include "view/scene/DissolveDelay.h"
#include "view/scene/Grass.h"
#include "view/screen/CameraBlur.h"
#include "view/screen/ClayShader.h"
#include "view/screen/HdrGlowFilter.h"
#include "view/screen/NewBloom.h"

namespace engine {
namespace {

using battle::NewBloom;
using draw::MakeObject;

constexpr Color kWhite{1, 1, 1, 1};
constexpr Color kSkyBlue{0.5f, 0.75f, 0.95f, 1};

// Gives each test a small screen, soft ambient light and one sun, with helpers that fill the
// world. Tests build their scene, run frames and then compare the whole picture or read single
// points of it.
class LooksPictureTest : public draw::Studio {
 protected:
  LooksPictureTest() {
    ui::RegisterTypes();
    battle::RegisterDataTypes();
    battle::RegisterViewTypes();
    interface::RegisterTypes();
    draw::UseSampleShaders();
    Context().Resize({320, 180});
    screen_.width = 320;
    screen_.height = 180;
    settings_.ambientLight = {0.45f, 0.45f, 0.5f, 1};
    Light& sun = world.CreateObject("Sun").AddComponent<Light>();
    sun.type = Light::Kind::Directional;
    sun.intensity = 0.7f;
    sun.GetTransform().SetEulerAngles({50, 30, 0});
  }
  // The quality and the two instances are static and outlive the test, so they are put back here;
  // otherwise the next test would start with the last quality and with shapes from a world that is
  // gone. This body runs before the base class lets go of the world.
  ~LooksPictureTest() override {
    launcher::GameSettings::quality = core::GameQuality::High;
    battle::DrawMeshManager::Instance.Release();
    battle::GameMainCamera::Instance.Release();
  }

  // The position is set before LookAt, since the direction is taken from where the camera stands.
  // Tests may call this more than once and then have several cameras with the same tag.
  Camera& AddMainCamera(Vector3 place, Vector3 target) {
    Camera& camera = AddCamera(kSkyBlue);
    camera.GetSceneObject().SetTag("MainCamera");
    camera.GetTransform().SetPosition(place);
    camera.GetTransform().LookAt(target);
    return camera;
  }
  void AddGround() {
    // One unit thick with its centre at -0.5, so the ground's surface is at height 0.
    AddBox({0, -0.5f, 0}, {30, 1, 30}, &MakeMaterial("Scene/Ground", {0.5f, 0.7f, 0.4f, 1}));
  }

  // Places count from the top left.
  template <class F>
  Texture& MakeTexture(int32_t size, F&& pixel) {
    // textures_ owns the texture. The vector may move its pointers as it grows, but not the
    // textures they point to, so the returned reference holds until the test ends.
    auto& made = *textures_.emplace_back(PixelTexture::Make(size, size, PixelTexture::Format::Rgba));
    const auto pixels = made.ChangePixels();
    for (int32_t i = 0; i < size * size; ++i) {
      // The function is asked about pixel centres. With size 16, i = 17 is column 1 of row 1, and
      // both places are 1.5 / 16, or about 0.094.
      const Color color = pixel((static_cast<float>(i % size) + 0.5f) / static_cast<float>(size),
                                (static_cast<float>(i / size) + 0.5f) / static_cast<float>(size));
      // Values outside 0 to 1 are cut off before they become bytes: 1.2 gives 255, and 0.5 gives
      // 127.5, rounded to 128.
      const float parts[] = {color.r, color.g, color.b, color.a};
      for (size_t k = 0; k < 4; ++k)
        pixels[static_cast<size_t>(i) * 4 + k] = static_cast<uint8_t>(std::lround(Clamp01(parts[k]) * 255));
    }
    return made;
  }

  // A page of the interface, measured in pixels.
  ui::Panel& AddPage(Color background) {
    Camera& camera = AddCamera(background);
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 1;
    auto& root = world.CreateObject("GUI").AddComponent<ui::Root>();
    root.manualHeight = 180;
    root.UpdateScale();
    return world.CreateObject("Page", &root.GetTransform()).AddComponent<ui::Panel>();
  }

  // A frame of the game.
  void Frame() {
    world.Frame(0.05);
    painter.DrawFrame();
  }

  std::vector<std::unique_ptr<PixelTexture>> textures_;
};

TEST_F(LooksPictureTest, AimShapesLieOnTheGround) {
  AddMainCamera({0, 11, -9}, {0, 0, 1});
  AddGround();
  auto& shapes = *battle::DrawMeshManager::Instance;
  SceneObject& hero = world.CreateObject("Hero");
  hero.GetTransform().SetPosition({-5, 0, 0});
  battle::SectorInfo sector;
  sector.angle = 80;
  sector.radius = 4;
  shapes.DrawSectorSolid({{0, 0, 1}, {-5, 0, 0}, &hero.GetTransform()}, sector);
  battle::LineInfo line;
  line.width = 1.5f;
  line.distance = 5;
  SceneObject& archer = world.CreateObject("Archer");
  shapes.DrawRectangleSolid2D({Vector3{0.3f, 0, 1}.Normalized(), {}, &archer.GetTransform()}, line);
  battle::ParabolaInfo flight;
  flight.moveRange = battle::LFloat(5);
  flight.totalMoveTime = battle::LFloat(1);
  flight.skillCircle = battle::LFloat(2);
  SceneObject& thrower = world.CreateObject("Thrower");
  thrower.GetTransform().SetPosition({5, 0, -2});
  shapes.DrawParabola({{0, 0, 1}, {5, 0, -2}, &thrower.GetTransform()}, flight, battle::LFloat(1));
  Frame();
  ExpectPicture("AimShapes");
}

// The sector opens upwards from the middle of the box, half of its angle to each side. The point
// to the right lies 90 degrees from its axis: 40 reaches only 20 degrees to a side and misses it,
// 200 reaches 100 and covers it. The point below lies 180 degrees away and stays empty for both.
TEST_F(LooksPictureTest, AWeaponsReachIsAsWideAsItsAngle) {
  AddMainCamera({0, 0, -5}, {});
  Material& reach = MakeMaterial("Scene/Aim", kWhite);
  AddBox({}, {4, 4, 0}, &reach);
  const auto isShown = [&](float x, float y) { return !draw::IsNear(At(x, y), kSkyBlue); };
  for (const float angle : {40.0f, 200.0f}) {
    reach.SetFloat("_Angle", angle);
    Frame();
    EXPECT_TRUE(isShown(0.5f, 0.75f));
    EXPECT_EQ(isShown(0.6f, 0.5f), angle > 180);
    EXPECT_FALSE(isShown(0.5f, 0.3f));
  }
}

TEST_F(LooksPictureTest, APondAndAMirrorReflect) {
  AddMainCamera({0, 3, -9}, {0, 0.8f, 2});
  AddGround();
  AddBox({-2.5f, 1.5f, 5}, {1.5f, 3, 1.5f},
         &MakeMaterial("Custom/QJ/MoblieDiffuseScene", {0.9f, 0.3f, 0.2f, 1}));
  AddBox({1, 0.8f, 4}, {1.2f, 1.6f, 1.2f},
         &MakeMaterial("Custom/QJ/MoblieDiffuseScene", {0.9f, 0.8f, 0.2f, 1}));
  Material& water = MakeMaterial("Scene/Water", {0.3f, 0.5f, 0.6f, 1});
  water.SetFloat("_Reflection", 0.7f);
  MeshRenderer& pond = AddBox({-1, 0.03f, 0}, {7, 0.02f, 5}, &water);
  pond.GetSceneObject().AddComponent<battle::PlaneReflection>();
  // Stands upright and looks at the pond.
  MeshRenderer& glass = AddBox({5, 1.8f, 4}, {4, 0.05f, 3}, &MakeMaterial("Scene/Mirror"));
  glass.GetTransform().SetEulerAngles({-90, -25, 0});
  for (const float side : {-2.1f, 2.1f}) {
    Transform& post =
        AddBox({}, {0.2f, 0.1f, 3.2f}, &MakeMaterial("Scene/Ground", {0.4f, 0.25f, 0.15f, 1})).GetTransform();
    post.SetParent(&glass.GetTransform());
    post.SetLocalPosition({side, 0, 0});
    post.SetLocalEulerAngles({});
  }
  glass.GetSceneObject().AddComponent<battle::PlanarReflection>().downSampling = 4;
  for (int32_t i = 0; i < 3; ++i) Frame();
  ExpectPicture("Reflections");
  // A mirrored view turns the winding of triangles round, so it is drawn with culling inverted. If
  // the flag stayed set, ordinary cameras would draw the inside of things afterwards.
  EXPECT_FALSE(settings_.invertCulling);

  // Whoever is switched off shows nobody's picture.
  pond.GetSceneObject().GetComponent<battle::PlaneReflection>()->SetEnabled(false);
  EXPECT_FALSE(water.GetTexture("_ReflectionTex"));
  EXPECT_EQ(water.GetFloat("_OpenRef"), 0);
}

// Two cameras share place and view but not background, so the colour of the pond tells whose
// reflection it shows. After a change of camera or of view, the very first frame must have the
// right one.
TEST_F(LooksPictureTest, APondInViewShowsNoOldReflection) {
  const Vector3 place{0, 3, -9}, pondward{0, 0.8f, 2}, away{0, 3, -20};
  Camera& main = AddMainCamera(place, pondward);
  Camera& scripted = AddMainCamera(place, pondward);
  scripted.settings.backgroundColor = {};
  Material& water = MakeMaterial("Scene/Water", {0.3f, 0.5f, 0.6f, 1});
  water.SetFloat("_Reflection", 0.7f);
  // Without waves the same view gives the same colour each time, which makes single points
  // comparable.
  water.SetFloat("_Waves", 0);
  AddBox({0, 0, 0}, {7, 0.02f, 5}, &water).GetSceneObject().AddComponent<battle::PlaneReflection>();
  // Leaves one camera on, turns it, draws one frame and reads a point just below the middle, where
  // the pond lies.
  const auto show = [&](const Camera& shown, Vector3 target) {
    for (Camera* const camera : {&main, &scripted}) camera->SetEnabled(camera == &shown);
    shown.GetTransform().LookAt(target);
    Frame();
    return At(0.5f, 0.4f);
  };
  show(main, pondward);
  // Each colour comes from a second frame in the same view; the comma drops the result of the
  // frame before it. Equal colours would make the later checks meaningless, hence the ASSERT that
  // follows.
  const Color sky = show(main, pondward), dark = (show(scripted, pondward), show(scripted, pondward));
  ASSERT_FALSE(draw::IsNear(sky, dark));
  show(scripted, away);
  EXPECT_THAT(show(main, pondward), draw::Shows(sky)) << "after another camera";

  // The wall appears behind the pond while the camera looks away. Back in view, the first frame
  // must already mirror it, and the second must change nothing.
  show(main, away);
  AddBox({0, 5, 20}, {60, 30, 1}, &MakeMaterial("Unlit/Color", {1, 0, 0, 1}));
  const Color first = show(main, pondward);
  EXPECT_FALSE(draw::IsNear(first, sky));
  EXPECT_THAT(show(main, pondward), draw::Shows(first)) << "after looking away";
}

TEST_F(LooksPictureTest, RipplesRunOverWater) {
  Registry::Add<battle::Wave>();
  AddMainCamera({0, 0, -5}, {});
  Material& water = MakeMaterial("Scene/Water", {0.3f, 0.5f, 0.6f, 1});
  water.SetFloat("_Waves", 0);
  auto& ripples = AddBox({}, {4, 4, 1}, &water).GetSceneObject().AddComponent<battle::Wave>();
  ripples.waveWidth = 0.05f;
  // Counts the different green values in the middle row between columns 100 and 219. A flat
  // surface gives one, ripples give more.
  const auto countShades = [&] {
    Frame();
    const auto picture = painter.ReadScreen();
    std::set<uint8_t> shades;
    for (int32_t x = 100; x < 220; ++x) shades.insert(picture.At(x, 90)[1]);
    return shades.size();
  };
  EXPECT_GT(countShades(), 5u);
  ripples.SetEnabled(false);
  EXPECT_EQ(countShades(), 1u);
}

TEST_F(LooksPictureTest, EachQualityHasItsPostEffects) {
  Camera& camera = AddMainCamera({0, 4, -9}, {0, 1, 0});
  AddGround();
  AddBox({-3, 1, 1}, {1.5f, 2, 1.5f},
         &MakeMaterial("Custom/Character/CharacterGearX", {0.4f, 0.5f, 0.9f, 1}));
  Material& shining = MakeMaterial("GlowShader/CharacterGearX", {0.9f, 0.6f, 0.3f, 1});
  shining.SetColor("_GlowColor", {1, 0.6f, 0.1f, 1});
  AddBox({0, 1, 1}, {1.2f, 2, 1.2f}, &shining);
  Material& blade = MakeMaterial("GlowShader/WeaponWithFlow", {0.8f, 0.8f, 0.9f, 1});
  blade.SetColor("_GlowColor", {0.2f, 0.5f, 1, 1});
  AddBox({1.6f, 1, 0}, {0.2f, 2, 0.2f}, &blade);
  Material& heat = MakeMaterial("Particles/Distortion");
  AddBox({4, 1.2f, 0}, {2, 2.4f, 0.1f}, &heat);
  for (int32_t i = 0; i < 4; ++i)
    AddBox({3.2f + 0.5f * static_cast<float>(i), 1, 2}, {0.2f, 2, 0.2f},
           &MakeMaterial("Scene/Ground", kWhite));

  auto& effect = camera.GetSceneObject().AddComponent<NewBloom>();
  effect.enableVignette = effect.enableMotionBlur = effect.enableEffectDistortion = true;
  // Bright in the middle and darker outwards: the centre's 1.2 is cut to 1, and the corner pixels,
  // at 1/32 from each edge, get about 0.5.
  effect.vignetteTex = &MakeTexture(16, [](float x, float y) {
    const float light = 1.2f - 1.6f * ((x - 0.5f) * (x - 0.5f) + (y - 0.5f) * (y - 0.5f));
    return Color{light, light, light, 1};
  });
  effect.vignetteAlpha = 0.8f;
  battle::GameGlobalSettings& global =
      world.CreateObject("Settings").AddComponent<battle::GameGlobalSettings>();
  global.postEffectOptions.distortionForce = 0.05f;
  // Red varies across and green downwards, two full periods each. Half plus half a wave keeps the
  // values within 0 to 1.
  global.postEffectOptions.distortionNoiseTex = &MakeTexture(16, [](float x, float y) {
    return Color{0.5f + 0.5f * std::sin(x * 12.566f), 0.5f + 0.5f * std::cos(y * 12.566f), 0, 1};
  });
  const std::pair<int32_t, const char*> pictures[] = {{core::GameQuality::Low, "PostEffectsLow"},
                                                      {core::GameQuality::Med, "PostEffectsMedium"},
                                                      {core::GameQuality::High, "PostEffectsHigh"}};
  // The same effect and scene go through the three qualities in turn. The quality is set before
  // the broadcast, so whoever answers it finds the new value, and the motion blur is started again
  // for each picture.
  for (const auto& [quality, name] : pictures) {
    launcher::GameSettings::quality = quality;
    core::Messenger::Broadcast(MessengerEvents::ON_APPLY_QUALITY);
    effect.StartMotionBlur({0, 1, 0}, battle::MotionBlurIntensity::Strong);
    for (int32_t i = 0; i < 3; ++i) Frame();
    ExpectPicture(name);
  }
}

TEST_F(LooksPictureTest, CamerasHaveFilters) {
  AddGround();
  for (int32_t i = 0; i < 6; ++i)
    AddBox({static_cast<float>(i) * 1.2f - 3, 0.9f, static_cast<float>(i % 2) * 2}, {0.9f, 1.8f, 0.9f},
           &MakeMaterial("Unlit/Color",
                         {1, 0.95f - 0.15f * static_cast<float>(i), 0.3f * static_cast<float>(i % 3), 1}));
  // Three cameras with the same view share the screen in strips of 0.33 of its width, starting at
  // 0, 0.335 and 0.67, so their rectangles don't overlap and each filter shows in its own strip.
  const auto add = [&](float left) -> SceneObject& {
    Camera& camera = AddMainCamera({0, 3, -8}, {0, 0.8f, 0});
    camera.settings.rect = {left, 0, 0.33f, 1};
    return camera.GetSceneObject();
  };
  add(0).AddComponent<battle::CameraBlur>().blurPower = 2;
  add(0.335f).AddComponent<battle::HdrGlowFilter>();
  auto& clay = add(0.67f).AddComponent<battle::ClayShader>();
  clay.DotSize = 0.5f;
  clay.Threshold = 0.35f;
  Frame();
  clay.Texture2 = &MakeTexture(16, [](float x, float y) { return Color{x, 0.4f, y, 1}; });
  Frame();
  ExpectPicture("CameraFilters");
}

TEST_F(LooksPictureTest, WidgetsHaveFilters) {
  SceneObject& page = AddPage({0.15f, 0.2f, 0.3f, 1}).GetSceneObject();
  Texture& picture = MakeTexture(32, [](float x, float y) {
    const bool dark = (static_cast<int32_t>(x * 4) + static_cast<int32_t>(y * 4)) % 2 == 0;
    return dark ? Color{0.9f, 0.3f, 0.2f, 1} : Color{x, y, 0.6f, 1};
  });
  Texture& disc = MakeTexture(32, [](float x, float y) {
    return Color{1, 1, 1, std::hypot(x - 0.5f, y - 0.5f) < 0.4f ? 1.0f : 0.0f};
  });
  int32_t count = 0;
  const auto add = [&](Material* material) -> ui::Picture& {
    SceneObject& object = world.CreateObject("Widget", &page.GetTransform());
    // Fills two rows of four from the left. A count of 0 gives (-111, 42) and 5 gives (-37, -42);
    // steps of 74 leave 8 between widgets 66 wide. The call of SetDepth then raises count for the
    // next one.
    object.GetTransform().SetLocalPosition(
        {static_cast<float>(count % 4) * 74 - 111, count < 4 ? 42.0f : -42.0f, 0});
    auto& widget = object.AddComponent<ui::Picture>();
    widget.SetSize(66, 66);
    widget.SetDepth(count++);
    widget.SetMainTexture(&picture);
    if (material) widget.SetMaterial(material);
    return widget;
  };
  // The three masking materials get the same values; besides the shader, they differ in the one
  // float, named by mode, that is set to 1.
  const auto window = [&](const char* shader, const char* mode) -> Material& {
    Material& material = MakeMaterial(shader);
    for (const char* const middle : {"_UVPosX", "_UVPosY"}) material.SetFloat(middle, 0.5f);
    material.SetFloat("_Radius", 0.4f);
    material.SetFloat("_RectX", 0.4f);
    material.SetFloat("_RectY", 0.2f);
    material.SetFloat(mode, 1);
    material.SetTexture("_Mask", &disc);
    material.SetColor("_MaskColor", {0, 0, 0, 0.4f});
    return material;
  };
  add(nullptr);
  add(&MakeMaterial("Unlit/Transparent Colored Gray"));
  add(&window("Custom/QJ/ColorMask", "_RectMode"));
  add(&window("Hidden/Unlit/Transparent Masked 1", "_ImageMode"));
  add(&window("Hidden/Unlit/Transparent Colored Gray 1", "_CircleMode"));
  Material& portrait = MakeMaterial("Custom/QJ/CharactorImageMask");
  portrait.SetTexture("_CharactorTex", &picture);
  portrait.SetTexture("_CharactorMaskTex", &disc);
  add(&portrait).SetMainTexture(&disc);
  auto& soft = add(nullptr).GetSceneObject().AddComponent<interface::TextureBlur>();
  soft.offset = 1.5f;
  auto& pale = add(nullptr).GetSceneObject().AddComponent<interface::TextureBlur>();
  pale.alpha = 0.6f;
  pale.colorIntensity = 1.5f;
  for (int32_t i = 0; i < 3; ++i) {
    // Written out instead of calling Frame, because the panels must be refreshed after the world's
    // step and before drawing.
    world.Frame(0.05);
    ui::Panel::RefreshAll();
    painter.DrawFrame();
  }
  ExpectPicture("WidgetFilters");
}

// Checks that a particle is cut at the list's clip region, in both orders of adding UIParticle and
// UISpecialEffect, and that the cut follows when the region changes while the particle lives.
TEST_F(LooksPictureTest, ParticlesDrawnBesideAWidgetEndAtTheEdgesOfItsList) {
  ui::Panel& list = AddPage(draw::kBlack);
  list.SetClipping(true);
  auto& row = world.CreateObject("Row", &list.GetTransform()).AddComponent<ui::Picture>();
  row.SetSize(10, 10);
  row.SetMainTexture(&MakeTexture(4, [](float, float) { return kWhite; }));
  Material& red = MakeMaterial("Particles/Bright");
  red.SetTexture("_MainTex", &MakeTexture(4, [](float, float) { return draw::kRed; }));
  for (const bool isPlacedFirst : {false, true}) {
    // The only particle is larger than the list.
    SceneObject& object = world.CreateObject("Spark", &list.GetTransform());
    auto& spark = object.AddComponent<ParticleSystem>();
    spark.shape = ParticleSystem::Shape::Point;
    // No steady flow and no speed: one burst of one particle, which stays in the middle.
    spark.rateOverTime = spark.startSpeed = 0;
    spark.burst = 1;
    spark.startSize = 150;
    spark.SetMaterial(&red);
    if (!isPlacedFirst) object.AddComponent<interface::UIParticle>();
    object.AddComponent<interface::UISpecialEffect>().refUI = &row;
    if (isPlacedFirst) object.AddComponent<interface::UIParticle>();
    for (const float height : {90.0f, 45.0f}) {
      list.SetBaseClipRegion({0, 0, 90, height});
      for (int32_t i = 0; i < 3; ++i) {
        world.Frame(0.05);
        ui::Panel::RefreshAll();
        painter.DrawFrame();
      }
      // A height of 90 puts the edge at 0.5 + 45 / 180 = 0.75, one of 45 at 0.625. The points are
      // 0.03, or 5.4 pixels, to either side. Unclipped, the particle of 150 would reach about
      // 0.92, so black above the edge comes from the clipping.
      const float edge = 0.5f + height / 2 / 180;
      EXPECT_THAT(At(0.5f, edge - 0.03f), draw::Shows(draw::kRed)) << isPlacedFirst << height;
      EXPECT_THAT(At(0.5f, edge + 0.03f), draw::Shows(draw::kBlack)) << isPlacedFirst << height;
    }
    // Otherwise the first particle would still be in the pictures of the second round.
    world.DestroyNow(object);
  }
}

TEST_F(LooksPictureTest, SceneryIsSeenThroughBurnsAndBends) {
  Camera& camera = AddMainCamera({0, 4, -9}, {0, 1, 0});
  camera.settings.clearFlags = Camera::ClearFlags::Skybox;
  Material& sky = MakeMaterial("Scene/SkyPicture", kWhite);
  sky.SetTexture("_MainTex", &MakeTexture(32, [](float, float y) {
                   return Color{0.4f + y / 3, 0.6f, 0.9f, 1};
                 }));
  settings_.skybox = &sky;
  AddGround();
  Texture& noise = MakeTexture(16, [](float x, float y) {
    const float light = 0.5f + 0.25f * (std::sin(x * 12.566f) + std::cos(y * 12.566f));
    return Color{light, light, light, light > 0.5f ? 1.0f : 0.0f};
  });
  const auto add = [&](float x, const char* shader, Color color, const char* texture) -> MeshRenderer& {
    Material& material = MakeMaterial(shader, color);
    if (texture) material.SetTexture(texture, &noise);
    return AddBox({x, 1, 0}, {1.1f, 2, 1.1f}, &material);
  };
  add(-4, "Custom/OcclusionTransparent", {0.9f, 0.6f, 0.3f, 0.5f}, nullptr);
  add(-2.4f, "Custom/OcclusionTransparentCharacter", {0.3f, 0.5f, 0.9f, 0.5f}, nullptr);
  add(-0.8f, "Scene/Dissolve", {0.8f, 0.8f, 0.7f, 1}, "_NoiseTex")
      .GetSharedMaterial()
      ->SetFloat("_Progress", 0.5f);
  add(0.8f, "Scene/Cut", {0.6f, 0.4f, 0.2f, 1}, "_MainTex");
  add(2.4f, "Scene/Blended", {0.5f, 0.9f, 0.9f, 0.4f}, nullptr);
  MeshRenderer& plant = add(4, "Scene/Plant", {0.3f, 0.7f, 0.3f, 1}, nullptr);
  // The object is made blank and enters the world with Place, so Grass has its list of plants by
  // then.
  SceneObject& feet = world.CreateBlank("Feet");
  feet.GetTransform().SetPosition({3.4f, 1, -0.3f});
  feet.AddComponent<battle::Grass>().grasses = {&plant.GetTransform()};
  world.Place(feet);
  // Its lower face lies on the ground's surface and its upper face 0.02 above, so the two don't
  // fight for the same depth.
  MeshRenderer& mark =
      AddBox({0, 0.01f, -3}, {5, 0.02f, 1}, &MakeMaterial("Unlit/Shape", {1, 0.4f, 0.2f, 0.8f}));
  mark.GetSharedMaterial()->SetTexture("_MainTex", &noise);
  Frame();
  ExpectPicture("Scenery");
}

TEST_F(LooksPictureTest, FacesBlinkAndGrimace) {
  AddMainCamera({0, 0, -5}, {});
  // Two by two cells: open, half closed, closed and pressed together.
  Texture& eyes = MakeTexture(64, [](float x, float y) {
    const int32_t cell = (x < 0.5f ? 0 : 1) + (y < 0.5f ? 0 : 2);
    // Both count from 0 to 1 within the cell, so each cell holds a pair of eyes centred at 0.25
    // and 0.75.
    const float u = std::fmod(x * 2, 1.0f), v = std::fmod(y * 2, 1.0f);
    const float open = cell == 0 ? 0.3f : cell == 1 ? 0.15f : 0.05f;
    const float across = std::abs(u - (u < 0.5f ? 0.25f : 0.75f));
    // Only the last cell has bent eyes: the dark stripe is shifted by -0.12 at an eye's centre and
    // by nearly 0.12 at its sides, which makes it an arch.
    const float tilt = cell == 3 ? (across - 0.06f) * 2 : 0;
    const bool dark = across < 0.12f && std::abs(v - 0.5f - tilt) < open;
    return dark ? Color{0.1f, 0.1f, 0.2f, 1} : Color{1, 0.85f, 0.7f, 1};
  });
  // The third entry carries the number 5, and the third head is played with 5 instead of its
  // index; the first two are played by index.
  const std::vector<battle::FaceController::AnimData> looks = {
      {false, -1, {1}, {1}}, {false, -1, {2}, {3}}, {true, 5, {3, 4}, {4}}};
  for (int32_t i = 0; i < 3; ++i) {
    SceneObject& head = world.CreateBlank("Head");
    const float x = static_cast<float>(i) * 2.4f - 2.4f;
    const auto part = [&](float y, float height) -> SceneObject& {
      Material& skin = MakeMaterial("Custom/Character/CharacterFace", kWhite);
      skin.SetTexture("_MainTex", &eyes);
      return AddBox({x, y, 0}, {2, height, 0.1f}, &skin).GetSceneObject();
    };
    auto& face = head.AddComponent<battle::FaceController>();
    face.eye = &part(0.6f, 1);
    face.mouth = &part(-0.5f, 0.8f);
    face.gridEye = face.gridMouth = {2, 2};
    face.animations = looks;
    world.Place(head);
    face.Play(i == 2 ? 5 : i, false);
  }
  for (int32_t i = 0; i < 12; ++i) world.Frame(0.05);
  painter.DrawFrame();
  ExpectPicture("Faces");
}

// Scripts and weapons write names on materials that only the content's shaders can give a meaning.
TEST_F(LooksPictureTest, CharactersShowWhatIsWrittenOnThem) {
  Registry::Add<script_bridge::CharacterHelper>();
  LuaState lua;
  AddMainCamera({0, 0, -5}, {});
  settings_.ambientLight = {0.5f, 0.5f, 0.5f, 1};
  struct Case {
    const char* script;
    float light;
    bool grey;
  };
  // The cases run on one body in this order, each change followed by the call that undoes it.
  // Without the second call of a pair, the next pair would start from a changed colour.
  // ChangeGrayByCharacter darkens to a quarter; SetUIAvatarGray takes the colour away.
  const Case cases[] = {
      {"ChangeGrayByCharacter(body, true)", 0.25f, false},
      {"ChangeGrayByCharacter(body, false)", 1, false},
      {"SetCharacterBrightness(body, 0.5)", 0.5f, false},
      {"SetCharacterBrightness(body, 1)", 1, false},
      {"SetUIAvatarGray(body, true)", 1, true},
      {"SetUIAvatarGray(body, false)", 1, false},
  };
  for (const char* const shader : {"Custom/Character/CharacterGearX", "GlowShader/CharacterGearX",
                                   "Custom/Character/CharacterFace", "Custom/OcclusionTransparentCharacter",
                                   "Custom/Character/WeaponWithFlow", "GlowShader/WeaponWithFlow"}) {
    MeshRenderer& body = AddBox({}, {4, 4, 1}, &MakeMaterial(shader, {0.8f, 0.4f, 0.2f, 1}));
    Material& material = *body.GetMaterials()[0];
    material.SetFloat("_Power", 0);
    Frame();
    const Color plain = At(0.5f, 0.5f);
    for (const Case& one : cases) {
      // The text yields a function that takes the body, since a scene object can't be written into
      // the script's text. The first result is that function, called below.
      const auto run =
          lua.DoString(Format("return function(body) CharacterHelper.{0} end", one.script), "test");
      const Value arguments[] = {Value::Of(&body.GetSceneObject())};
      run.at(0).To<ScriptFunction>().CallOne(arguments);
      Frame();
      // The usual luma weights add up to 1, so white stays white; (0.8, 0.4, 0.2) gives about 0.5.
      const float grey = 0.299f * plain.r + 0.587f * plain.g + 0.114f * plain.b;
      const Color wanted =
          one.grey ? Color{grey, grey, grey, 1} : plain * Color{one.light, one.light, one.light, 1};
      EXPECT_THAT(At(0.5f, 0.5f), draw::Shows(wanted)) << shader << ": " << one.script;
    }
    // Wide enough to be everywhere.
    material.SetFloat("_Power", 1);
    material.SetFloat("_Power2", 0.001f);
    for (const char* const color : {"_Color3", "_Color4"}) material.SetColor(color, {0, 0, 0.5f, 1});
    Frame();
    const bool flows = std::string_view(shader).ends_with("WithFlow");
    EXPECT_NEAR(At(0.5f, 0.5f).b - plain.b, flows ? 0.5f : 0, 0.02f) << shader;
    world.DestroyNow(body.GetSceneObject());
  }
}

// The cloak begins while the body is grey, and the grey ends under the cloak. Whatever the cloak
// puts back at its end must not bring the darkening with it, so _Eom has to be 1 both under the
// cloak and after it.
TEST_F(LooksPictureTest, ACharacterThatStopsBeingGreyUnderACloakHasItsColourAfterwards) {
  Registry::Add<script_bridge::CharacterHelper>();
  LuaState lua;
  battle::BattleLooks looks;
  const Scoped<battle::CharacterView*> view(battle::CharacterView::current, &looks);
  MeshRenderer& body = AddBox({}, {4, 4, 1}, &MakeMaterial("Custom/Character/CharacterFace", kWhite));
  // Asks the renderer anew each time, since the cloak may put another material on the body.
  const auto light = [&] { return body.GetSharedMaterial()->GetColor("_Eom").r; };
  const auto setGrey = [&](bool grey) {
    const auto run = lua.DoString("return CharacterHelper.ChangeGrayByCharacter", "test");
    const Value arguments[] = {Value::Of(&body.GetSceneObject()), Value::Of(grey)};
    run.at(0).To<ScriptFunction>().CallOne(arguments);
  };
  setGrey(true);
  auto cloak = looks.Cloak(body.GetSceneObject(), 15, "", 0.5f);
  setGrey(false);
  EXPECT_EQ(light(), 1);
  cloak.reset();
  EXPECT_EQ(light(), 1);
}

// Scenes come and go all day.
TEST_F(LooksPictureTest, FiftyScenesLeaveNothingBehind) {
  // No picture is compared here and over two hundred frames are drawn, so the screen is tiny.
  Context().Resize({64, 36});
  screen_.width = 64;
  screen_.height = 36;
  // Materials found on renderers that are not among looks. The check for null at the end allows
  // for those that went with their scene; the ones still set have outlived it.
  std::vector<Ref<Material>> seen;
  Texture& noise = MakeTexture(16, [](float x, float y) { return Color{x, y, 0, 1}; });
  const auto mesh = MakeObject<Mesh>();
  mesh->SetData(draw::MakeBox({1, 1, 1}));
  const char* const shaders[] = {"Scene/Water", "Scene/Mirror",    "Scene/Dissolve",
                                 "Scene/Plant", "Interface/Shade", "Custom/Character/CharacterFace"};
  std::vector<Material*> looks;
  for (const char* const shader : shaders) looks.push_back(&MakeMaterial(shader, kWhite));

  // One scene from start to end: everything hangs below the stage, runs for three frames and is
  // destroyed with it. Materials that effects have put on renderers are noted first.
  const auto play = [&] {
    SceneObject& stage = world.CreateObject("Stage");
    const auto add = [&](size_t look) -> SceneObject& {
      SceneObject& object = world.CreateObject("Part", &stage.GetTransform());
      object.GetTransform().SetPosition({static_cast<float>(look) * 1.5f - 4, 0, 0});
      auto& renderer = object.AddComponent<MeshRenderer>();
      renderer.sharedMesh = mesh.get();
      renderer.SetMaterial(looks[look]);
      return object;
    };
    Camera& camera = AddMainCamera({0, 2, -9}, {});
    camera.GetTransform().SetParent(&stage.GetTransform());
    auto& effect = camera.GetSceneObject().AddComponent<NewBloom>();
    effect.enableEffectDistortion = effect.enableMotionBlur = true;
    effect.distortionNoiseTex = &noise;
    effect.StartMotionBlur({}, battle::MotionBlurIntensity::Strong);
    camera.GetSceneObject().AddComponent<battle::HdrGlowFilter>();
    camera.GetSceneObject().AddComponent<battle::CameraBlur>();
    add(0).AddComponent<battle::PlaneReflection>();
    add(1).AddComponent<battle::PlanarReflection>().downSampling = 16;
    add(2).AddComponent<battle::DissolveDelay>();
    SceneObject& plant = add(3);
    plant.AddComponent<battle::Grass>().grasses = {&plant.GetTransform()};
    add(4).AddComponent<battle::CameraShade>().Begin(1);
    // The operator lives until play returns, which is after the stage has been destroyed, so its
    // end also happens without the plant.
    const auto faded =
        battle::RendererHolder::BuildOperator(plant, 5, {"Custom/OcclusionTransparent", 0.5f, false});
    auto& shapes = *battle::DrawMeshManager::Instance;
    shapes.DrawSectorSolid({{0, 0, 1}, {}, &plant.GetTransform()}, {});
    for (int32_t i = 0; i < 3; ++i) Frame();
    for (const MeshRenderer* const renderer : stage.GetComponentsInChildren<MeshRenderer>(true)) {
      Material* const material = renderer->GetSharedMaterial();
      if (std::ranges::find(looks, material) == looks.end()) seen.emplace_back(material);
    }
    shapes.ClearDrawMeshs();
    world.DestroyNow(stage);
  };
  // So long targets wait for somebody who wants the same again.
  const auto settle = [&] {
    // Forty frames make two seconds without a stage. The pair counts what would grow if a scene
    // left a copy or a camera behind.
    for (int32_t i = 0; i < 40; ++i) Frame();
    return std::pair(painter.CountCopies(), world.FindComponents<Camera>(true).size());
  };
  // The first scene fills whatever is kept for reuse, so its counts are the measure: fifty more
  // must end at the same ones. Its materials are forgotten, and only those of the fifty are
  // judged.
  play();
  const auto first = settle();
  seen.clear();
  for (int32_t i = 0; i < 50; ++i) play();
  EXPECT_EQ(settle(), first);
  // All shapes have one colour. Renderers' own materials end in heaps, now and then.
  std::set<const Material*> left;
  // The set holds each material once, so one shared by fifty scenes counts as one, while a new one
  // for each scene would count fifty times.
  for (const auto& material : seen) {
    if (material && !material->name.ends_with("(Instance)")) left.insert(material.Get());
  }
  EXPECT_EQ(left.size(), 1u);
}

}  // namespace
}  // namespace engine
