/*
 * OnStarted makes targets of fixed sizes and their materials. For each picture OnRenderImage
 * shrinks the source in two copies, extracts the bright parts, blurs them at four sizes, merges
 * the results and combines them with the source. The order of the copies matters: the first
 * level's `half` holds the shrunken picture until the bright parts are extracted, and is then
 * overwritten by the blur.
 */
#include "view/screen/HdrGlowFilter.h"

namespace battle {
namespace {

using engine::RenderTexture;

// Distance between the samples when the camera's picture is made smaller, as fractions of its width and
// height.
constexpr engine::Vector4 kTexelSize{0.0015625f, 0.002777778f, 0, 0};

std::unique_ptr<RenderTexture> MakeTarget(int32_t width, int32_t height) {
  // The cast is valid because the object was created as a RenderTexture. `release` passes its
  // ownership to the new pointer.
  std::unique_ptr<RenderTexture> made(
      static_cast<RenderTexture*>(engine::TypeOf<RenderTexture>().Create().release()));
  made->width = width;
  made->height = height;
  made->depthBits = 32;
  made->wrapMode = engine::Texture::Wrap::Clamp;
  return made;
}

std::unique_ptr<engine::Material> MakeMaterial(const char* shader) {
  return engine::Material::Make(engine::Shader::Find(shader));
}

}  // namespace

void HdrGlowFilter::OnStarted() {
  SCShader_ = engine::Shader::Find("Lumivex/Hdr");
  SCMaterialLight_ = MakeMaterial("Lumivex/Hdr_Light");
  SCMaterialLightAll_ = MakeMaterial("Lumivex/Hdr_All");
  SCMaterialLightCom_ = MakeMaterial("Lumivex/Hdr_Combai");
  tempHalf_ = MakeTarget(320, 180);
  tempall_ = MakeTarget(256, 256);
  const char* const blurs[] = {"Lumivex/Hdr_1", "Lumivex/Hdr_2", "Lumivex/Hdr_3", "Lumivex/Hdr_4"};
  int32_t size = 256;
  // The index serves both arrays, so each level needs a name in `blurs`.
  for (size_t i = 0; i < levels_.size(); ++i, size /= 2) {
    levels_[i] = {MakeTarget(size, size), MakeTarget(size, size), MakeTarget(size, size),
                  MakeMaterial(blurs[i])};
  }
  if (engine::Graphics::current && !engine::Graphics::current->SupportsImageEffects()) SetEnabled(false);
}

void HdrGlowFilter::OnRenderImage(RenderTexture& source, RenderTexture* target) {
  engine::Graphics& graphics = *engine::Graphics::current;
  if (!SCShader_) return graphics.Copy(&source, target);
  if (!SCMaterial_) SCMaterial_ = engine::Material::Make(SCShader_.Get());
  // The values are 1 / 640 and 1 / 360, which is half a pixel of the 320 by 180 target in the next
  // copy.
  SCMaterial_->SetVector("_texelSize", kTexelSize);
  graphics.Copy(&source, tempHalf_.get(), SCMaterial_.get());
  graphics.Copy(tempHalf_.get(), levels_[0].half.get(), SCMaterial_.get());
  graphics.Copy(levels_[0].half.get(), levels_[0].bright.get(), SCMaterialLight_.get());
  for (size_t i = 0; i < levels_.size(); ++i) {
    const Level& level = levels_[i];
    // Each smaller level starts from the previous one's unblurred copy, so the blurs don't add up
    // from level to level.
    if (i > 0) graphics.Copy(levels_[i - 1].bright.get(), level.bright.get());
    // Blur the largest copy vertically both times, the smaller ones first horizontally and then vertically.
    level.blur->SetVector("_scaler", i == 0 ? engine::Vector4{0, 1, 0, 0} : engine::Vector4{1, 0, 0, 0});
    graphics.Copy(level.bright.get(), level.half.get(), level.blur.get());
    // Both steps share one material, so the direction must change between the two copies.
    level.blur->SetVector("_scaler", {0, 1, 0, 0});
    graphics.Copy(level.half.get(), level.blurred.get(), level.blur.get());
  }
  SCMaterialLightAll_->SetTexture("_MainTex1", levels_[1].blurred.get());
  SCMaterialLightAll_->SetTexture("_MainTex2", levels_[2].blurred.get());
  SCMaterialLightAll_->SetTexture("_MainTex3", levels_[3].blurred.get());
  // The largest level is the source of this copy; the three smaller ones come in as extra
  // textures.
  graphics.Copy(levels_[0].blurred.get(), tempall_.get(), SCMaterialLightAll_.get());
  SCMaterialLightCom_->SetTexture("_MainTex1", tempall_.get());
  graphics.Copy(&source, target, SCMaterialLightCom_.get());
}

}  // namespace battle
