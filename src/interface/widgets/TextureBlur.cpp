/*
 * Gives the object's picture a material of its own and keeps it in step with the fields. OnCreated
 * builds the material and subscribes to the picture's onRender event. From then on UpdateMaterial
 * compares the fields and the texture with the values stored last and writes only after a change.
 */
#include "interface/widgets/TextureBlur.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

void TextureBlur::Describe(engine::TypeBuilder<TextureBlur>& type) {
  using B = TextureBlur;
  type.Base<Component>().Fields<&B::offset, &B::alpha, &B::colorIntensity, &B::shderName>();
  type.Properties<&B::offset, &B::alpha, &B::colorIntensity>();
}

void TextureBlur::OnCreated() {
  const std::string& name = GetSceneObject().GetName();
  auto* const widget = GetComponent<engine::ui::Widget>();
  // If the widget, the picture or the shader is missing, setup ends before the listener is added,
  // and the picture keeps the material it had.
  if (!widget) return engine::Log::Error("[{0}] have no UIWidget", name);
  auto* const picture = GetComponent<engine::ui::Picture>();
  if (!picture) return engine::Log::Error("[{0}] have no UITexture Component", name);
  const auto* const shader = engine::Shader::Find(shderName);
  if (!shader) return engine::Log::Error("[{0}]'s shader is missing", name);
  mat_ = engine::Material::Make(shader);
  Write(*mat_);
  tex_ = picture;
  // The picture gets a plain pointer; `mat_` remains the owner.
  picture->SetMaterial(mat_.get());
  Listen(picture->onRender, &TextureBlur::UpdateMaterial);
}

void TextureBlur::Write(engine::Material& material) {
  material.SetFloat("_Offset", offset);
  material.SetFloat("_Alpha", alpha);
  material.SetFloat("_ColorIntensity", colorIntensity);
}

void TextureBlur::UpdateMaterial(engine::Material& material) {
  engine::Texture* const texture = tex_ ? tex_->GetMainTexture() : nullptr;
  if (!texture || (offset == offsetPre_ && alpha == alphaPre_ && colorIntensity == colorIntensityPre_ &&
                   mainTexPre_ == texture))
    return;
  Write(material);
  material.SetTexture("_MainTex", texture);
  // Stored before the object is switched off and on below, so that a render caused by the switch
  // finds no difference and doesn't start another one.
  offsetPre_ = offset;
  alphaPre_ = alpha;
  colorIntensityPre_ = colorIntensity;
  mainTexPre_ = texture;
  // Switch the object off and on: other components then read the new settings.
  GetSceneObject().SetActive(false);
  GetSceneObject().SetActive(true);
}

}  // namespace interface
