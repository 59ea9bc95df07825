// Effects on the finished picture of the battle: colours, bloom, glow of selected objects, distortion by hot
// air, a vignette, and a short motion blur. An effect runs only if three settings allow it: the scene's, the
// player's graphics quality, and the designers' for the whole game.
#pragma once

#include "battle/data/GameGlobalSettings.h"
#include "view/screen/SelectiveCamera.h"

namespace battle {

enum class MotionBlurIntensity : int32_t { Noraml, Weak, Strong };

// How the glow is blurred: well or fast.
enum class BlurAlgorithm : int32_t { HighAlgorithm, LowAlgorithm };
void DescribeType(engine::TypeBuilder<BlurAlgorithm>& type);

struct MotionBlurArgs {
  static void Describe(engine::TypeBuilder<MotionBlurArgs>& type);
  float power = 0.1f;
  float range = 1.5f;
  float lum = 0.01f;
  float time = 0.7f;  // seconds
};

// Marks objects that keep their glow, for people who edit scenes. Does nothing in the game.
class KeepBloomGlowForArt final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<KeepBloomGlowForArt>& type);
};

class NewBloom final : public PostEffectsBase, public engine::CameraHook {
 public:
  static void Describe(engine::TypeBuilder<NewBloom>& type);
  bool ignoreQualitySetting = false;
  bool enableVignette = false;
  bool enableMotionBlur = false;
  bool enableEffectDistortion = false;
  bool enableBloom = true;
  bool enableGlow = true;
  engine::Ref<engine::Shader> postShader;  // if unset, the shader `kPostShader` is used
  engine::Ref<engine::Texture> vignetteTex;
  float vignetteAlpha = 0;
  MotionBlurArgs motionBlurArgsWeak;
  MotionBlurArgs motionBlurArgsNormal;
  MotionBlurArgs motionBlurArgsStrong;
  engine::Ref<engine::Texture> distortionNoiseTex;  // if null, hot air doesn't distort the picture
  int32_t distortionSamples = 2;  // the picture of the hot air has the screen's size, divided by this number
  float distortionSpeed = 0.08f;
  float distortionForce = 0.013f;
  engine::LayerMask distortionLayer = engine::LayerMask::All();
  int32_t iterations = 3;
  float bloomOffset = 2;
  int32_t downSample = 2;
  float bloomTransparency = 0.4f;
  float contrastBloom = 1.42f;
  float contrastAvgColorBloom = 1;
  float contAvgColor = 0.7f;
  float contrast = 1.1f;
  float saturation = 1.2f;
  engine::LayerMask glowLayer = engine::LayerMask::All();
  BlurAlgorithm blurAlgorithm = BlurAlgorithm::HighAlgorithm;
  int32_t blurIterations = 2;  // how often the glow is blurred; at most 10 times with `HighAlgorithm`
  int32_t glowSamples = 2;
  float blurSpreadInner = 0.6f;
  float glowAdd = 1;

  // Blurs the picture for a moment. `center` is the middle of the blur, a point in the world.
  void StartMotionBlur(engine::Vector3 center, MotionBlurIntensity intensity);

  void OnCreated() override;
  void OnDisabled() override;
  void OnBeforeRender() override;
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override;

 private:
  // Effects that the player's graphics quality allows.
  struct Allowed {
    bool vignette = true;
    bool motionBlur = true;
    bool distortion = true;
    bool bloom = true;
    bool glow = true;
  };
  using Options = GameGlobalSettings::PostEffectOptions;

  static const Options& GetOptions();
  void OnGameQualityChanged();
  void TakeOptions(const Options& options, bool high);
  static bool KeepsEmpty(const engine::Material& material);
  bool IsDistorting() const;
  bool CanBlurMotion() const;
  // Writes a value to the material, but only if it has changed.
  void Write(const char* name, float value);

  // Returns whether motion blur is running. Only then it has drawn a picture into `target`.
  bool BlurMotion(engine::Graphics& graphics, engine::RenderTexture& source, engine::RenderTexture& target);
  void Distort(engine::Graphics& graphics, engine::RenderTexture& source, engine::RenderTexture& target);
  void Finish(engine::Graphics& graphics, engine::RenderTexture& source, engine::RenderTexture* target);
  Temporary BlurGlow(engine::Graphics& graphics, engine::RenderTexture& source);
  void BlurWell(engine::Graphics& graphics, engine::RenderTexture& inner, engine::RenderTexture& scratch);
  void BlurFast(engine::Graphics& graphics, engine::RenderTexture& inner, engine::RenderTexture& scratch);

  std::unique_ptr<engine::Material> material_;
  std::unique_ptr<engine::Material> glowMaterial_;
  Allowed allowed_;
  SelectiveCamera glowing_{"selectiveGlowCameraObject", "GlowTool/RenderType"};
  SelectiveCamera distorting_{"selectiveDistortionCameraObject", "DistortionTool/RenderType"};

  MotionBlurArgs motionBlur_{.range = 40};
  bool openMotionBlur_ = false;
  double motionBlurStartTime_ = -1e9;
};

}  // namespace battle
