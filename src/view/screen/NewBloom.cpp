/*
 * Before the camera draws, OnBeforeRender renders glowing and distorting objects into extra
 * pictures. OnRenderImage then applies motion blur, distortion and finally bloom and glow, each
 * step reading the result of the one before. An effect needs the component's own switch, the
 * permission of the quality level and the global option. StartMotionBlur only leaves a request,
 * which BlurMotion picks up with the next picture.
 */
#include "view/screen/NewBloom.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/MessengerEvents.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "launcher/identity/GameSettings.h"

namespace battle {

void KeepBloomGlowForArt::Describe(engine::TypeBuilder<KeepBloomGlowForArt>& type) {
  type.Base<Component>();
}

using engine::Graphics;
using engine::RenderTexture;

namespace {

constexpr const char* kPostShader = "Custom/QJ/Camera/NewBloom";
constexpr float kLeastVignette = 0.01f;
constexpr float kMotionSample = 0.4f;  // size of the copy for motion blur; 1 for the picture's size
// Excluded from glow and distortion.
constexpr int32_t kInterfaceLayer = 5;
// The numbers are passed to the copies as pass indexes, so they must match the order of the passes
// in the shader of `material_`.
enum PostPass : int32_t {
  kBloomPass = 4,
  kGlowPass = 5,
  kBothPass = 6,
  kMotionPass = 7,
  kDistortionPass = 8
};
// Values of the cumulative normal distribution at 0, 0.1, 0.2 and so on.
constexpr std::array kGaussFilter = {0.5f,    0.5398f, 0.5793f, 0.6179f, 0.6554f, 0.6915f,
                                     0.7257f, 0.758f,  0.7881f, 0.8159f, 0.8413f};

engine::LayerMask WithoutInterface(engine::LayerMask layers) {
  // Clears the bit whether or not it was set, so a mask with layers 4, 5 and 6 keeps 4 and 6.
  return {layers.bits & ~engine::LayerMask::Bit(kInterfaceLayer)};
}

}  // namespace

void DescribeType(engine::TypeBuilder<BlurAlgorithm>& type) {
  type.In("NewBloom");
}

void MotionBlurArgs::Describe(engine::TypeBuilder<MotionBlurArgs>& type) {
  using Self = MotionBlurArgs;
  type.Fields<&Self::power, &Self::range, &Self::lum, &Self::time>();
}

void NewBloom::Describe(engine::TypeBuilder<NewBloom>& type) {
  using B = NewBloom;
  type.Base<PostEffectsBase>().Base<engine::CameraHook>();
  type.Fields<&B::ignoreQualitySetting, &B::enableVignette, &B::enableMotionBlur, &B::enableEffectDistortion,
              &B::enableBloom, &B::enableGlow, &B::postShader, &B::blurAlgorithm, &B::vignetteTex,
              &B::vignetteAlpha, &B::motionBlurArgsWeak, &B::motionBlurArgsNormal, &B::motionBlurArgsStrong,
              &B::distortionNoiseTex, &B::distortionSamples, &B::distortionSpeed, &B::distortionForce,
              &B::distortionLayer, &B::iterations, &B::bloomOffset, &B::downSample, &B::bloomTransparency,
              &B::contrastBloom, &B::contrastAvgColorBloom, &B::contAvgColor, &B::contrast, &B::saturation,
              &B::glowLayer, &B::blurIterations, &B::glowSamples, &B::blurSpreadInner, &B::glowAdd>();
}

// ---- Settings

void NewBloom::OnCreated() {
  material_ = CreateMaterial(postShader ? postShader.Get() : engine::Shader::Find(kPostShader));
  if (!material_)
    engine::Log::Error("[{0}] can't create material for PostEffect", GetSceneObject().GetName());
  // The glow's shader is optional. Without it `glowMaterial_` stays null and Finish leaves the
  // glow out.
  if (const auto* const blur = engine::Shader::Find("GlowTool/Blur"))
    glowMaterial_ = engine::Material::Make(blur);
  if (auto* const camera = GetComponent<engine::Camera>()) {
    // These settings belong to the camera and stay in force when this component is disabled.
    camera->settings.allowHDR = true;
    camera->settings.allowMSAA = false;
  }
  Listen(MessengerEvents::ON_APPLY_QUALITY, &NewBloom::OnGameQualityChanged);
  // The message announces only later changes, so the current quality is applied here.
  OnGameQualityChanged();
}

const NewBloom::Options& NewBloom::GetOptions() {
  return GameGlobalSettings::GetPart(&GameGlobalSettings::postEffectOptions);
}

void NewBloom::OnGameQualityChanged() {
  if (ignoreQualitySetting) return;
  const int32_t quality = launcher::GameSettings::quality;
  const bool high = quality == core::GameQuality::High, middle = quality == core::GameQuality::Med;
  // The values are positional and must keep the order of the members of `allowed_`. Two of them
  // need high quality; below middle quality all five are false.
  allowed_ = {high || middle, high || middle, high, high || middle, high};
  if (high || middle) TakeOptions(GetOptions(), high);
  // This overrides whatever enabled state the component had before.
  SetEnabled(high || middle);
}

void NewBloom::TakeOptions(const Options& options, bool high) {
  iterations = options.iterations;
  bloomOffset = options.bloomOffset;
  downSample = options.downSample;
  saturation = options.saturation;
  contAvgColor = options.contAvgColor;
  contrast = options.contrast;
  bloomTransparency = options.bloomTransparency;
  // These values hold until StartMotionBlur replaces them with one of the component's own sets.
  motionBlur_.power = options.motionBlurPower;
  motionBlur_.range = options.motionBlurRange;
  motionBlur_.time = options.motionBlurTime;
  // At middle quality the remaining fields keep what they held, which can be values taken earlier
  // at high quality.
  if (!high) return;
  motionBlur_.lum = options.motionBlurLum;
  blurIterations = options.blurIterations;
  glowAdd = options.glowAdd;
  blurSpreadInner = options.blurSpreadInner;
  glowSamples = options.glowSamples;
  distortionSamples = options.effectDistortionSamples;
  distortionSpeed = options.distortionSpeed;
  distortionForce = options.distortionForce;
  distortionNoiseTex = options.distortionNoiseTex;
}

bool NewBloom::IsDistorting() const {
  // The noise texture counts as a condition because Distort hands it to the shader. OnRenderImage
  // doesn't ask again, but goes by the picture that `distorting_` holds.
  return enableEffectDistortion && allowed_.distortion && GetOptions().enableEffectDistortionGlobal &&
         distortionNoiseTex;
}

void NewBloom::Write(const char* name, float value) {
  // Compares with the value in the material itself, so no separate copy can get out of step.
  // `material_` must not be null.
  if (material_->GetFloat(name) != value) material_->SetFloat(name, value);
}

// Whether the shader draws nothing new from a picture that is empty. Otherwise its passes must run even then.
bool NewBloom::KeepsEmpty(const engine::Material& material) {
  const engine::Shader* const shader = material.GetShader();
  // Without a shader or the tag the answer is no, so the pass runs rather than being skipped by
  // mistake.
  return shader && shader->GetTag("EmptyMask") == "Unchanged";
}

// ---- Extra pictures before the camera draws

void NewBloom::OnBeforeRender() {
  const auto* const camera = GetComponent<engine::Camera>();
  if (!material_ || !camera || !engine::Graphics::current) return;
  Graphics& graphics = *Graphics::current;
  if (enableGlow && allowed_.glow && GetOptions().enableGlowGlobal) {
    glowing_.Render(graphics, *camera, glowSamples, WithoutInterface(glowLayer));
  } else {
    glowing_.Clear();
  }
  if (IsDistorting()) {
    distorting_.Render(graphics, *camera, distortionSamples, WithoutInterface(distortionLayer));
  } else {
    distorting_.Clear();
  }
}

void NewBloom::OnDisabled() {
  // Otherwise a request that no picture has picked up yet would start a blur when the component is
  // enabled again.
  openMotionBlur_ = false;
  glowing_.Clear();
  distorting_.Clear();
}

// ---- Effects on the finished picture

void NewBloom::OnRenderImage(RenderTexture& source, RenderTexture* target) {
  Graphics& graphics = *Graphics::current;
  if (!material_) return graphics.Copy(&source, target);
  const Graphics::TargetFormat format{source.width, source.height, 0, false, engine::Texture::Filter::Point};
  Temporary chain(graphics, format);
  const bool darkens = enableVignette && allowed_.vignette && GetOptions().enableVignetteGlobal &&
                       vignetteTex && vignetteAlpha >= kLeastVignette;
  if (darkens) material_->SetTexture("_Vignette", vignetteTex.Get());
  // Written even when the vignette is off, since the material would otherwise keep the last value.
  Write("_VignetteAlpha", darkens ? vignetteAlpha : 0);
  // `drawn` tells where the latest picture is: in `chain` if true, still in `source` if not.
  bool drawn = BlurMotion(graphics, source, *chain);
  if (distorting_.IsEmpty() && KeepsEmpty(*material_)) {
    // Later passes would read the distorted picture without a filter.
    if (distorting_.GetPicture()) source.filterMode = format.filter;
  } else if (distorting_.GetPicture()) {
    if (drawn) {
      // A copy can't read and write the same target, so the result goes to a second one, which
      // then takes the place of `chain`.
      Temporary next(graphics, format);
      Distort(graphics, *chain, *next);
      chain = std::move(next);
    } else {
      Distort(graphics, source, *chain);
    }
    drawn = true;
  }
  Finish(graphics, drawn ? *chain : source, target);
}

bool NewBloom::CanBlurMotion() const {
  return enableMotionBlur && allowed_.motionBlur && GetOptions().enableMotionBlurGlobal;
}

void NewBloom::StartMotionBlur(engine::Vector3 center, MotionBlurIntensity intensity) {
  // Ignore the request if the camera is hidden or motion blur is switched off.
  openMotionBlur_ = IsActiveAndEnabled() && CanBlurMotion();
  const auto* const camera = GetComponent<engine::Camera>();
  if (!openMotionBlur_ || !material_ || !camera) return;
  switch (intensity) {
    case MotionBlurIntensity::Noraml:
      motionBlur_ = motionBlurArgsNormal;
      break;
    case MotionBlurIntensity::Weak:
      motionBlur_ = motionBlurArgsWeak;
      break;
    case MotionBlurIntensity::Strong:
      motionBlur_ = motionBlurArgsStrong;
      break;
    default:
      return;
  }
  // The centre is converted once, at the request. The blur doesn't follow if the camera moves
  // afterwards.
  const engine::Vector3 place = camera->WorldToViewportPoint(center);
  material_->SetFloat("_MotionBlurScreenPosX", place.x);
  material_->SetFloat("_MotionBlurScreenPosY", place.y);
}

// Blurs for `motionBlur_.time` seconds, beginning with the frame after the request.
bool NewBloom::BlurMotion(Graphics& graphics, RenderTexture& source, RenderTexture& target) {
  const double now = engine::Service<engine::World>().GetTime().now;
  const auto passed = static_cast<float>(now - motionBlurStartTime_);
  // While the graphics are preparing, the pass runs even without a request, provided that motion
  // blur is allowed.
  const bool runs = passed < motionBlur_.time || (graphics.IsPreparing() && CanBlurMotion());
  if (runs) {
    Write("_MotionBlurPower", motionBlur_.power);
    Write("_MotionBlurRange", motionBlur_.range);
    Write("_MotionBlurLum", motionBlur_.lum);
    // Outside preparation this is 1 only if a new request arrives while an earlier blur is still
    // running, because the first request is cleared below before its blur begins.
    Write("_OpenMotionBlur", openMotionBlur_ ? 1 : 0);
    // Falls from 1 to 0 during a blur. With a time of 0.5 seconds, 0.3 / 0.5 = 0.6 is left after
    // 0.2 seconds.
    Write("_MotionBlurResidueTime", (motionBlur_.time - passed) / motionBlur_.time);
    const auto part = [](int32_t size) {
      // Rounding up keeps the copy at least one pixel wide and high: 1366 pixels become 547, and 1
      // stays 1.
      return static_cast<int32_t>(std::ceil(static_cast<float>(size) * kMotionSample));
    };
    const Temporary sample(graphics, {part(source.width), part(source.height)});
    graphics.Copy(&source, &*sample);
    material_->SetTexture("_MotionBlurTex", &*sample);
    graphics.Copy(&source, &target, material_.get(), kMotionPass);
  }
  // Takes the request and starts the clock in one step, so each request counts once. A request
  // during a running blur starts the time afresh.
  if (std::exchange(openMotionBlur_, false)) motionBlurStartTime_ = now;
  return runs;
}

void NewBloom::Distort(Graphics& graphics, RenderTexture& source, RenderTexture& target) {
  material_->SetTexture("_DistortionNoiseTex", distortionNoiseTex.Get());
  material_->SetTexture("_DistortionMaskTex", distorting_.GetPicture());
  Write("_DistortionHeatTime", distortionSpeed);
  Write("_DistortionHeatForce", distortionForce);
  graphics.Copy(&source, &target, material_.get(), kDistortionPass);
}

void NewBloom::Finish(Graphics& graphics, RenderTexture& source, RenderTexture* target) {
  const bool blooms = enableBloom && allowed_.bloom && GetOptions().enableBloomGlobal;
  bool glows = glowing_.GetPicture() && glowMaterial_;
  if (!blooms && !glows) return graphics.Copy(&source, target);
  // In this case blurring is pointless, as an empty picture stays empty. The unblurred one then
  // serves as the glow's texture.
  const bool isDark = glows && glowing_.IsEmpty() && KeepsEmpty(*glowMaterial_);
  // With nothing that glows, the pass for both effects would draw the same as the pass for bloom.
  if (isDark && blooms && KeepsEmpty(*material_)) glows = false;
  // Declared outside the blocks because the material refers to these pictures until the last copy
  // has been drawn.
  std::optional<Temporary> bloom, glow;
  if (blooms) {
    bloom.emplace(ReduceAndBlur(graphics, source, *material_, downSample, iterations, bloomOffset));
    Write("_Contrast", contrast);
    Write("_Saturation", saturation);
    Write("_ContrastAvgColor", contAvgColor);
    Write("_BloomTransparency", bloomTransparency);
    Write("_ContrastBloom", contrastBloom);
    Write("_ContrastAvgColorBloom", contrastAvgColorBloom);
    material_->SetTexture("_Bloom", &**bloom);
  }
  if (glows) {
    if (!isDark) glow.emplace(BlurGlow(graphics, source));
    Write("_GlowAdd", glowAdd);
    material_->SetTexture("_Bloom2", isDark ? glowing_.GetPicture() : &**glow);
  }
  // Finish changes to the bloom pass as soon as nothing glows, so preparation runs it too. The
  // next copy draws over its result.
  if (blooms && glows && graphics.IsPreparing()) graphics.Copy(&source, target, material_.get(), kBloomPass);
  // At least one effect is still on here, since `glows` is switched off above only if `blooms` is
  // true.
  graphics.Copy(&source, target, material_.get(),
                blooms && glows ? kBothPass
                : blooms        ? kBloomPass
                                : kGlowPass);
}

Temporary NewBloom::BlurGlow(Graphics& graphics, RenderTexture& source) {
  const auto format = Reduced(source, glowSamples);
  Temporary inner(graphics, format);
  const Temporary scratch(graphics, format);
  // The blur works on a smaller copy and leaves the picture in `glowing_` as it is. Both blur
  // methods end each round in `inner`, so that is the result to return.
  graphics.Copy(glowing_.GetPicture(), &*inner);
  blurAlgorithm == BlurAlgorithm::LowAlgorithm ? BlurFast(graphics, *inner, *scratch)
                                               : BlurWell(graphics, *inner, *scratch);
  return inner;
}

void NewBloom::BlurFast(Graphics& graphics, RenderTexture& inner, RenderTexture& scratch) {
  for (int32_t i = 1; i <= blurIterations; ++i) {
    // The blur widens by the same amount each round: with a spread of 0.5 the sizes are 1.5, 2 and
    // 2.5. With no iterations the picture stays unblurred.
    glowMaterial_->SetFloat("_BlurSize", blurSpreadInner * static_cast<float>(i) + 1);
    graphics.Copy(&inner, &scratch, glowMaterial_.get(), 2);
    graphics.Copy(&scratch, &inner, glowMaterial_.get(), 3);
  }
}

// Blurs in several rounds. Pass 0 blurs along one axis. Pass 1 blurs the same source along the other axis and
// draws it half transparent over the result of pass 0.
void NewBloom::BlurWell(Graphics& graphics, RenderTexture& inner, RenderTexture& scratch) {
  // The round number is an index into the table of 11 values, so 10 rounds are the limit. With 0
  // rounds the loop, and with it the division by `rounds`, is never reached.
  const int32_t rounds = std::clamp(blurIterations, 0, static_cast<int32_t>(kGaussFilter.size()) - 1);
  for (int32_t i = 1; i <= rounds; ++i) {
    // The last round reaches ten times `blurSpreadInner`, however many rounds there are. With a
    // spread of 1, two rounds and `glowSamples` of 2, the offsets are 5 / 2 * 0.5398 = 1.3495 and
    // 10 / 2 * 0.5793 = 2.8965.
    const float spread = blurSpreadInner * 10 * static_cast<float>(i) / static_cast<float>(rounds);
    glowMaterial_->SetFloat("_Offset", spread / static_cast<float>(std::max(glowSamples, 1)) *
                                           kGaussFilter[static_cast<size_t>(i)]);
    // Pass 1 must come second, because it blends with what pass 0 has left in the same target. The
    // way back to `inner` repeats both passes.
    for (const int32_t pass : {0, 1}) graphics.Copy(&inner, &scratch, glowMaterial_.get(), pass);
    for (const int32_t pass : {0, 1}) graphics.Copy(&scratch, &inner, glowMaterial_.get(), pass);
  }
}

}  // namespace battle
