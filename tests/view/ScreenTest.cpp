/*
 * Checks the effects that a camera applies to its picture by the copies and renders they ask for,
 * without drawing anything. A recording graphics device notes these requests as text, with the
 * width of a picture as its name. The fixture sets up that device, the shaders and a camera before
 * a test adds its effect. Tests of the bloom then draw one frame at a time and compare the
 * recorded steps, where the pass number at the end of a step tells which effects took part.
 */
#include <gmock/gmock.h>

#include "core/MessengerEvents.h"
#include "engine/World.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/Graphics.h"
#include "launcher/identity/GameSettings.h"
#include "view/Types.h"
#include "view/camera/GameMainCamera.h"
#include "view/reflections/PlanarReflection.h"
#include "view/screen/CameraBlur.h"
#include "view/screen/NewBloom.h"

namespace battle {
namespace {

using engine::RenderTexture;

// Records the calls that it receives. Pictures are recorded by their size, the screen as "screen".
class Recorder final : public engine::Graphics {
 public:
  Recorder() { current = this; }
  ~Recorder() override { current = nullptr; }

  // The textures stay in the list after their release, so a test can go on reading them. The count
  // in held goes up here and down in ReleaseTemporary; zero means that an effect gave back as many
  // as it took.
  RenderTexture& TakeTemporary(const TargetFormat& format) override {
    auto& made =
        static_cast<RenderTexture&>(*textures.emplace_back(engine::TypeOf<RenderTexture>().Create()));
    made.width = format.width;
    made.height = format.height;
    ++held;
    return made;
  }
  void ReleaseTemporary(RenderTexture&) override { --held; }
  void Copy(engine::Texture* source, RenderTexture* target, engine::Material* material,
            int32_t pass) override {
    steps.push_back(Name(source) + ">" + Name(target) + (material ? " " + std::to_string(pass) : ""));
  }
  void Render(engine::Camera& camera) override { views.push_back(camera.GetWorldToCamera()); }
  // The step is recorded even when nothing is drawn. The result tells the effect whether the mask
  // has anything in it, which lets it leave out the passes that follow.
  bool RenderWith(engine::Camera& camera, const engine::Shader& shader, std::string_view) override {
    steps.push_back(shader.name + ">" + Name(camera.settings.targetTexture.Get()));
    return !isEmpty;
  }
  std::string MakeJpeg(engine::RenderTexture&, engine::Rect) override { return {}; }
  bool SupportsImageEffects() const override { return true; }
  bool Supports(const engine::Shader&) override { return true; }

  static std::string Name(const engine::Texture* texture) {
    return texture ? std::to_string(texture->width) : "screen";
  }
  std::vector<std::unique_ptr<engine::Object>> textures;
  std::vector<std::string> steps;
  std::vector<engine::Matrix> views;
  bool isEmpty = false;  // no object has the pass of a replacement shader
  int32_t held = 0;
};

class ScreenTest : public testing::Test {
 protected:
  ScreenTest() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    engine::ShaderTable shaders;
    for (const char* name :
         {"Custom/QJ/Camera/NewBloom", "GlowTool/Blur", "GlowTool/RenderType", "DistortionTool/RenderType"}) {
      shaders.shaders.push_back({name, 2000, {}});
    }
    shaders.Apply();
    camera = &world.CreateObject("Camera");
    camera->AddComponent<engine::Camera>();
    source.reset(static_cast<RenderTexture*>(engine::TypeOf<RenderTexture>().Create().release()));
    source->width = 800;
    source->height = 400;
  }

  NewBloom& AddWithAllEffects() {
    // The flag is set while the component is being added, because the quality is judged within
    // that call: on a low setting the component comes out disabled.
    return static_cast<NewBloom&>(camera->AddComponent(
        engine::TypeOf<NewBloom>(),
        [](engine::Component& made) { static_cast<NewBloom&>(made).ignoreQualitySetting = true; }));
  }
  // One frame's steps.
  std::vector<std::string> Draw(NewBloom& effect) {
    graphics.steps.clear();
    effect.OnBeforeRender();
    effect.OnRenderImage(*source, nullptr);
    return graphics.steps;
  }

  engine::World world;
  Recorder graphics;
  engine::SceneObject* camera;
  std::unique_ptr<RenderTexture> source;
};

// The main camera sleeps while an entrance has its own.
TEST_F(ScreenTest, AMirrorShowsWhatTheCameraInUseSees) {
  auto& main = *camera->GetComponent<engine::Camera>();
  GameMainCamera::Instance->SetGameMainCamera(&main, nullptr);
  main.GetTransform().SetPosition({0, 5, 0});
  auto& entrance = world.CreateObject("Entrance").AddComponent<engine::Camera>();
  entrance.GetTransform().SetPosition({0, 9, 0});
  auto& mirror = world.CreateObject("Mirror");
  const std::unique_ptr<engine::Material> material = engine::Material::Make(nullptr);
  mirror.AddComponent<engine::MeshRenderer>().SetMaterial(material.get());
  auto& reflection = mirror.AddComponent<PlanarReflection>();
  // The mirror lies at height 0, so the eye that draws the reflection is below it. The inverse of
  // its view matrix turns the origin into that eye's place, for example y = -5 for a camera at 5,
  // and the minus sign gives 5 again. The entrance camera is passed each time, so a result of 5
  // shows that the main camera was preferred.
  const auto height = [&] {
    world.Frame(0.02);
    reflection.OnWillRender(entrance);
    return -graphics.views.back().Inverse().Point({}).y;
  };
  EXPECT_FLOAT_EQ(height(), 5);
  main.SetEnabled(false);
  EXPECT_FLOAT_EQ(height(), 9);
  main.SetEnabled(true);
  EXPECT_FLOAT_EQ(height(), 5);
  // The instance was given a camera of this test's world, so it is let go before that world ends.
  GameMainCamera::Instance.Release();
}

TEST_F(ScreenTest, EachEffectHasItsPasses) {
  NewBloom& effect = AddWithAllEffects();
  effect.enableGlow = false;
  effect.iterations = 1;
  // Pass 0 halves the source, the pair 2 and 3 blurs it once for the single iteration, and pass 4
  // brings the result to the screen.
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>400 0", "400>400 2", "400>400 3", "800>screen 4"));

  effect.enableBloom = false;
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>screen"));

  effect.enableGlow = true;
  effect.blurIterations = 99;  // as many as there are weights for
  const auto glow = Draw(effect);
  EXPECT_EQ(glow.front(), "GlowTool/RenderType>640");
  // Two steps come first and one last, with four for each blur iteration between them. The 99
  // iterations are cut to 10, which makes 43 steps and not 399.
  EXPECT_EQ(glow.size(), 2u + 10 * 4 + 1);
  EXPECT_EQ(glow.back(), "800>screen 5");
  effect.blurAlgorithm = BlurAlgorithm::LowAlgorithm;
  effect.blurIterations = 1;
  EXPECT_THAT(Draw(effect), testing::ElementsAre("GlowTool/RenderType>640", "640>400", "400>400 2",
                                                 "400>400 3", "800>screen 5"));
  EXPECT_EQ(graphics.held, 1) << "the glow's own picture lasts until the next frame";
  effect.SetEnabled(false);
  EXPECT_EQ(graphics.held, 0);
}

// Shaders of the content may change the picture even where nothing glows or shimmers.
TEST_F(ScreenTest, WithoutGlowAndHotAirTheirPassesAreLeftOut) {
  NewBloom& effect = AddWithAllEffects();
  effect.enableBloom = false;
  effect.enableEffectDistortion = true;
  effect.blurAlgorithm = BlurAlgorithm::LowAlgorithm;
  effect.blurIterations = 1;
  engine::Texture noise;
  effect.distortionNoiseTex = &noise;
  // Steps with "Tool" in them are renders with a replacement shader. For other steps find returns
  // npos, which is larger than the size, so just the copies are counted.
  const auto countCopies = [&] {
    const auto steps = Draw(effect);
    return std::ranges::count_if(steps,
                                 [](const std::string& step) { return step.find("Tool") > step.size(); });
  };
  for (const bool keepsEmpty : {false, true}) {
    const std::string tag = keepsEmpty ? "\ntag EmptyMask Unchanged" : "";
    engine::ShaderTable shaders;
    for (const std::string name : {"Custom/QJ/Camera/NewBloom", "GlowTool/Blur"})
      shaders.shaders.push_back(
          {name, 2000, {}, "shader " + name + tag + "\npass\nfragment\nvec4 Fragment();\n"});
    shaders.Apply();
    for (const bool isEmpty : {false, true}) {
      graphics.isEmpty = isEmpty;
      // Passes are dropped only if nothing was drawn and the shaders declare that an empty mask
      // changes nothing; then one copy is left. Otherwise there are five: the four that the low
      // glow took in the test above, and one more with the distortion on.
      EXPECT_EQ(countCopies(), isEmpty && keepsEmpty ? 1 : 5) << keepsEmpty << isEmpty;
    }
  }
  effect.enableBloom = true;
  // The loop leaves an empty mask and the tag behind, so pass 4 finishes the picture as it does
  // for bloom alone. Once something is drawn, pass 6 takes its place.
  EXPECT_EQ(Draw(effect).back(), "800>screen 4");
  graphics.isEmpty = false;
  EXPECT_EQ(Draw(effect).back(), "800>screen 6");
}

TEST_F(ScreenTest, AMotionBlurBeginsWithTheNextFrameAndEndsInTime) {
  auto& effect = camera->AddComponent<NewBloom>();
  effect.enableMotionBlur = true;
  effect.enableBloom = effect.enableGlow = false;
  world.Frame(1);
  effect.StartMotionBlur({}, MotionBlurIntensity::Strong);
  // The blur was asked for in the very frame that is drawn, so nothing shows of it yet.
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>screen"));
  world.Frame(0.5);
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>320", "800>800 7", "800>screen"));
  world.Frame(0.5);
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>screen"));

  // One that was asked for while the camera was hidden is over when it comes back.
  camera->SetActive(false);
  effect.StartMotionBlur({}, MotionBlurIntensity::Strong);
  camera->SetActive(true);
  Draw(effect);
  world.Frame(0.5);
  EXPECT_THAT(Draw(effect), testing::ElementsAre("800>screen"));
}

TEST_F(ScreenTest, TheQualitySettingDecides) {
  const int32_t usual = std::exchange(launcher::GameSettings::quality, core::GameQuality::Low);
  auto& effect = camera->AddComponent<NewBloom>();
  EXPECT_FALSE(effect.IsEnabled());
  launcher::GameSettings::quality = core::GameQuality::Med;
  // The component is disabled at this point and must still hear the message, or it would stay off.
  core::Messenger::Broadcast(MessengerEvents::ON_APPLY_QUALITY);
  EXPECT_TRUE(effect.IsEnabled());
  EXPECT_EQ(Draw(effect).back(), "800>screen 4") << "no glow";
  launcher::GameSettings::quality = usual;
}

TEST_F(ScreenTest, AMenuBlursAllBehindIt) {
  auto& blur = camera->AddComponent<CameraBlur>();
  blur.iterations = 1;
  blur.OnRenderImage(*source, nullptr);
  // This blur works at a quarter of the width, and pass 0 also brings it to the screen. Unlike the
  // glow it keeps no picture between frames, hence the zero below.
  EXPECT_THAT(graphics.steps, testing::ElementsAre("800>200 0", "200>200 2", "200>200 3", "200>screen 0"));
  EXPECT_EQ(graphics.held, 0);
}

}  // namespace
}  // namespace battle
