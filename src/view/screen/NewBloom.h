// Effects on the battle's finished picture: colours and bloom, glow of selected objects, hot-air distortion,
// vignette, and a short motion blur. Each runs only if the scene, the player's quality setting and the
// designers' global switch enable it.
#pragma once

#include "battle/data/GameGlobalSettings.h"
#include "view/screen/SelectiveCamera.h"

namespace battle {

enum class MotionBlurIntensity : int32_t { Noraml, Weak, Strong };

// Quality of the glow's blur.
enum class BlurAlgorithm : int32_t { HighAlgorithm, LowAlgorithm };
void DescribeType(engine::TypeBuilder<BlurAlgorithm>& type);

struct MotionBlurArgs {
  static void Describe(engine::TypeBuilder<MotionBlurArgs>& type);
  float power = 0.1f;
  float range = 1.5f;
  float lum = 0.01f;
  float time = 0.7f;  // seconds
};

// Marks objects that scene authors want to keep glowing.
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
  engine::Ref<engine::Shader> postShader;  // if unset, `kPostShader`
  engine::Ref<engine::Texture> vignetteTex;
  float vignetteAlpha = 0;
  MotionBlurArgs motionBlurArgsWeak;
  MotionBlurArgs motionBlurArgsNormal;
  MotionBlurArgs motionBlurArgsStrong;
  engine::Ref<engine::Texture> distortionNoiseTex;  // null switches hot-air distortion off
  int32_t distortionSamples = 2;                    // divisor of the screen's size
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
  int32_t blurIterations = 2;  // at most 10 with `HighAlgorithm`
  int32_t glowSamples = 2;
  float blurSpreadInner = 0.6f;
  float glowAdd = 1;

  // `center` is a point in the world.
  void StartMotionBlur(engine::Vector3 center, MotionBlurIntensity intensity);

  void OnCreated() override;
  void OnDisabled() override;
  void OnBeforeRender() override;
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override;

 private:
  // Effects that the quality setting allows.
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
  bool IsDistorting() const;
  bool CanBlurMotion() const;
  // Writes the value only if it has changed.
  void Write(const char* name, float value);

  // `BlurMotion` returns whether it drew into `target`.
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
