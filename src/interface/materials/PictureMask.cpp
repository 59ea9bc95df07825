/*
 * Exchanges a widget's material while the component is enabled. `OnEnabled` remembers the shader's
 * name, fills the mask material and listens to the widget's drawing, which then calls
 * `UpdateMaterial`; `OnDisabled` undoes this.
 */
#include "interface/materials/PictureMask.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

using engine::Material;
using engine::Shader;

std::optional<bool> FindGrayness(const Shader* shader) {
  if (shader && shader->name == "Unlit/Transparent Colored Gray") return true;
  if (shader && shader->name == "Unlit/Transparent Colored") return false;
  return {};
}

void PictureMask::Describe(engine::TypeBuilder<PictureMask>& type) {
  type.Base<Component>();
}

void PictureMask::OnEnabled() {
  const Shader* const shader = Shader::Find(GetShaderName());
  if (!shader) return engine::Log::Error("Not Find Shader");
  texure_ = GetComponent<engine::ui::Picture>();
  if (!texure_) return;
  // Made once and used again at later enablings, so `Prepare` may find values from before.
  if (!colorMaskMaterial_) colorMaskMaterial_ = Material::Make(shader);
  const Shader* const before = texure_->GetShader();
  uiTexShader_ = before ? before->name : std::string();
  isGray_ = FindGrayness(before).value_or(isGray_);
  if (auto* const picture = texure_->GetMainTexture()) colorMaskMaterial_->SetTexture("_MainTex", picture);
  Prepare(*colorMaskMaterial_);
  Listen(texure_->onRender, &PictureMask::OnRender);
  renderHandled_ = true;
  texure_->SetMaterial(colorMaskMaterial_.get());
}

void PictureMask::OnDisabled() {
  // The flag is set only when `OnEnabled` got as far as listening. After an early return there is
  // nothing to undo, and a second call does nothing.
  if (!std::exchange(renderHandled_, false) || !texure_) return;
  StopListening(texure_->onRender, &PictureMask::OnRender);
  texure_->SetMaterial(nullptr);
  texure_->SetShader(Shader::Find(uiTexShader_));
  isGray_ = false;
}

void PictureMask::OnRender(Material& drawn) {
  UpdateMaterial(drawn);
}

}  // namespace interface
