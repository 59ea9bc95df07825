// Base of effects on a camera's finished picture. Disables itself on devices that don't support them.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/scene/rendering/RenderHooks.h"

namespace battle {

class PostEffectsBase : public engine::Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<PostEffectsBase>& type);
  void OnStarted() override;

 protected:
  PostEffectsBase() = default;
  // Without a shader it logs an error and returns null.
  std::unique_ptr<engine::Material> CreateMaterial(const engine::Shader* shader) const;
};

// Holds a temporary texture and releases it at its end.
class Temporary {
 public:
  Temporary(engine::Graphics& graphics, const engine::Graphics::TargetFormat& format)
      : graphics_(&graphics), texture_(&graphics.TakeTemporary(format)) {}
  Temporary(Temporary&& other) noexcept
      : graphics_(other.graphics_), texture_(std::exchange(other.texture_, nullptr)) {}
  Temporary& operator=(Temporary other) noexcept {
    std::swap(graphics_, other.graphics_);
    std::swap(texture_, other.texture_);
    return *this;
  }
  // Releases the texture, unless its painter was destroyed together with all textures.
  ~Temporary() {
    if (texture_ && engine::Graphics::current == graphics_) graphics_->ReleaseTemporary(*texture_);
  }
  engine::RenderTexture& operator*() const { return *texture_; }

 private:
  engine::Graphics* graphics_;
  engine::RenderTexture* texture_;
};

// A reduced and blurred copy of `source`, by passes 0, 2 and 3 of the shader "NewBloom". Each round blurs
// more by `growth`.
Temporary ReduceAndBlur(engine::Graphics& graphics, engine::RenderTexture& source, engine::Material& material,
                        int32_t divisor, int32_t rounds, float growth);
engine::Graphics::TargetFormat Reduced(const engine::RenderTexture& source, int32_t divisor);

}  // namespace battle
