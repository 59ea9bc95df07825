/*
 * Gives the widget a material of its own when enabled and writes the window's values into it, once
 * or in every frame. The shader depends on the one the widget had: a grey or ordinary one is
 * exchanged for its masked counterpart, an unknown one is kept.
 */
#include "interface/materials/ColorMaskX.h"

#include "engine/SceneObject.h"
#include "interface/materials/PictureMask.h"

namespace interface {

using engine::Shader;

namespace {

constexpr const char* kMasked = "Hidden/Unlit/Transparent Masked 1";
constexpr const char* kMaskedGray = "Hidden/Unlit/Transparent Colored Gray 1";

}  // namespace

void ColorMaskX::Describe(engine::TypeBuilder<ColorMaskX>& type) {
  type.Base<Component>();
  type.Fields<&ColorMaskX::maskImage, &ColorMaskX::restored, &ColorMaskX::autoUpdate>();
  type.Methods<&ColorMaskX::Execute>();
  DescribeFields(type);
}

const Shader* ColorMaskX::ChooseShader(const Shader* before) {
  // A widget without a shader counts as ordinary and gets `kMasked`. Null means an unknown shader
  // and leaves `isGray_` as it was.
  const auto gray = before ? FindGrayness(before) : false;
  isGray_ = gray.value_or(isGray_);
  if (!gray) return before;
  return Shader::Find(isGray_ ? kMaskedGray : kMasked);
}

void ColorMaskX::OnEnabled() {
  uiTexture_ = GetComponent<engine::ui::Picture>();
  if (!uiTexture_) return;
  const Shader* const before = uiTexture_->GetShader();
  const bool masked = before && (before->name == kMasked || before->name == kMaskedGray);
  if (restored || !masked || !placementMaterial_) {
    // A masked shader can still be there from the last time if `restored` is off. Its name must
    // not replace the remembered one.
    if (!masked) uiTexShader_ = before ? before->name : std::string();
    placementMaterial_ = engine::Material::Make(ChooseShader(before));
  }
  UpdateMaterial();
}

void ColorMaskX::UpdateMaterial() {
  if (!uiTexture_ || !placementMaterial_) return;
  WriteTo(*placementMaterial_, maskImage.Get(), "_Mask");
  if (uiTexture_->GetMaterial() != placementMaterial_.get())
    uiTexture_->SetMaterial(placementMaterial_.get());
}

void ColorMaskX::OnFrame() {
  if (autoUpdate) UpdateMaterial();
}

void ColorMaskX::OnDisabled() {
  isGray_ = false;
  if (!restored || !uiTexture_) return;
  uiTexture_->SetMaterial(nullptr);
  uiTexture_->SetShader(Shader::Find(uiTexShader_));
}

}  // namespace interface
