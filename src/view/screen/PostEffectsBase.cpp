/*
 * Switches effect components off where the device can't run them, makes their materials, and
 * shrinks and blurs pictures. The blur is a chain: each step draws the last texture into a new
 * one, and moving that into `blurred` gives the old texture back, so the chain holds at most two
 * at a time. The caller owns the result.
 */
#include "view/screen/PostEffectsBase.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace battle {

void PostEffectsBase::Describe(engine::TypeBuilder<PostEffectsBase>& type) {
  type.Base<Component>().Base<engine::CameraFilter>();
}

void PostEffectsBase::OnStarted() {
  if (!engine::Graphics::current || engine::Graphics::current->SupportsImageEffects()) return;
  engine::Log::Warning("This platform does not support image effects or render textures.");
  SetEnabled(false);
}

std::unique_ptr<engine::Material> PostEffectsBase::CreateMaterial(const engine::Shader* shader) const {
  const std::string& name = GetSceneObject().GetName();
  if (!shader) {
    engine::Log::Error("[{0}] can't find bloomshader for PostEffect", name);
  } else if (engine::Graphics::current && !engine::Graphics::current->Supports(*shader)) {
    engine::Log::Error("[{0}] can't run on the end-users graphics card for PostEffect", name);
  } else {
    return engine::Material::Make(shader);
  }
  return nullptr;
}

engine::Graphics::TargetFormat Reduced(const engine::RenderTexture& source, int32_t divisor) {
  // A divisor of 0 or less counts as 1, and no side gets shorter than 1: 1920 by 4 gives 480, but
  // 3 by 4 gives 1, not 0.
  const int32_t by = std::max(divisor, 1);
  return {std::max(source.width / by, 1), std::max(source.height / by, 1)};
}

Temporary ReduceAndBlur(engine::Graphics& graphics, engine::RenderTexture& source, engine::Material& material,
                        int32_t divisor, int32_t rounds, float growth) {
  const auto format = Reduced(source, divisor);
  Temporary blurred(graphics, format);
  graphics.Copy(&source, &*blurred, &material, 0);
  for (int32_t i = 0; i < rounds; ++i) {
    // The first round uses 1 whatever the growth; with a growth of 0.6, the next two use 1.6 and
    // 2.2.
    material.SetFloat("_BlurSize", growth * static_cast<float>(i) + 1);
    for (const int32_t pass : {2, 3}) {
      Temporary next(graphics, format);
      graphics.Copy(&*blurred, &*next, &material, pass);
      blurred = std::move(next);
    }
  }
  return blurred;
}

}  // namespace battle
