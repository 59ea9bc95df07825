/*
 * OnStarted copies the instance's dot size and threshold into the static values, and OnFrame
 * copies these back in each frame, so the instance started last decides for all. OnRenderImage
 * hands the fields to a material that it makes at first use, and again after OnDisabled has
 * dropped it.
 */
#include "view/screen/ClayShader.h"

#include <cmath>

#include "engine/World.h"
#include "launcher/framework/BuiltIn.h"

namespace battle {
namespace {

constexpr const char* kAtlas = "ClayShader";
constexpr float kLongestTime = 100;

// Returns where the picture of this background lies in the atlas.
engine::Vector2 FindCell(float background) {
  if (background == 0) return {0.75f, 0.5f};
  // The negated test also catches NaN, which must not reach the conversion to an integer.
  if (!(background >= 1 && background <= 8)) return {};
  const auto place = static_cast<int32_t>(background) - 1;
  // Numbers 1 to 8 fill two rows of four. Background 3 has place 2 and lies at (0.5, 0.25);
  // background 6 has place 5 and lies at (0.25, 0).
  return {0.25f * static_cast<float>(place % 4), place < 4 ? 0.25f : 0};
}

}  // namespace

void ClayShader::Describe(engine::TypeBuilder<ClayShader>& type) {
  using C = ClayShader;
  type.Name("Clay_Shader").Base<Component>().Base<engine::CameraFilter>();
  type.Fields<&C::Background, &C::DotSize, &C::Inverse, &C::Threshold>();
}

void ClayShader::OnStarted() {
  ChangeThreshold = Threshold;
  ChangeDotSize = DotSize;
  Texture2 = launcher::BuiltIn::Find<engine::Texture>(kAtlas);
  SCShader_ = engine::Shader::Find("ClayShader/Clay");
  if (engine::Graphics::current && !engine::Graphics::current->SupportsImageEffects()) SetEnabled(false);
}

void ClayShader::OnFrame() {
  Threshold = ChangeThreshold;
  DotSize = ChangeDotSize;
  // FindCell compares with exactly 0 and finds no picture for 0.3, for example. Rounding turns
  // that into background 0.
  Background = std::nearbyint(Background);
  Inverse = std::nearbyint(Inverse);
}

void ClayShader::OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) {
  engine::Graphics& graphics = *engine::Graphics::current;
  if (!SCShader_) return graphics.Copy(&source, target);
  TimeX_ += engine::Service<engine::World>().GetTime().delta;
  if (TimeX_ > kLongestTime) TimeX_ = 0;
  if (!SCMaterial_) SCMaterial_ = engine::Material::Make(SCShader_.Get());
  const engine::Vector2 cell = FindCell(Background);
  SCMaterial_->SetFloat("_TimeX", TimeX_);
  SCMaterial_->SetFloat("_Distortion", Threshold);
  SCMaterial_->SetFloat("_DotSize", DotSize);
  SCMaterial_->SetFloat("_BackGroundX", cell.x);
  SCMaterial_->SetFloat("_BackGroundY", cell.y);
  SCMaterial_->SetTexture("_MainTex2", Texture2.Get());
  SCMaterial_->SetFloat("_Inverse", Inverse);
  graphics.Copy(&source, target, SCMaterial_.get());
}

}  // namespace battle
