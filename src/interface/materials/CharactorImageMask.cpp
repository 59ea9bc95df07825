/*
 * Feeds the portrait shader for the base class. Each enabling writes the mask texture and `lum`;
 * each drawing writes the portrait, its position and the grey flag, so changes to those show at
 * once.
 */
#include "interface/materials/CharactorImageMask.h"

namespace interface {

void CharactorImageMask::Describe(engine::TypeBuilder<CharactorImageMask>& type) {
  using Self = CharactorImageMask;
  type.Base<PictureMask>();
  type.Fields<&Self::charactorMaskTex, &Self::charactorTex, &Self::lum, &Self::pos>();
  type.Methods<&Self::SetCharactorTex>();
}

void CharactorImageMask::SetCharactorTex(engine::Texture* texture) {
  if (!texture) return;
  charactorTex = texture;
  // Before the first enabling there is no material. The stored texture then reaches the shader
  // through `UpdateMaterial`.
  if (engine::Material* const material = GetMaskMaterial()) material->SetTexture("_CharactorTex", texture);
}

void CharactorImageMask::Prepare(engine::Material& material) {
  if (charactorMaskTex) material.SetTexture("_CharactorMaskTex", charactorMaskTex.Get());
  material.SetFloat("_Lum", lum);
}

void CharactorImageMask::UpdateMaterial(engine::Material& material) {
  if (charactorMaskTex) material.SetTexture("_CharactorMaskTex", charactorMaskTex.Get());
  if (charactorTex) {
    // This changes the texture object itself, not the material.
    charactorTex->wrapMode = engine::Texture::Wrap::Clamp;
    material.SetTexture("_CharactorTex", charactorTex.Get());
  }
  material.SetFloat("_IsGray", isGray_);
  material.SetVector("_Pos", pos);
}

}  // namespace interface
