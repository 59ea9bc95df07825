// Base of components that change a camera's finished picture. They disable themselves on devices that can't
// do this.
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
  // Creates a material with this shader. Logs an error and returns null if there is no shader, or if the
  // device doesn't support it.
  std::unique_ptr<engine::Material> CreateMaterial(const engine::Shader* shader) const;
};

// Takes a temporary texture from the graphics system, and returns it when destroyed.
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
  // Returns the texture, unless its graphics system was destroyed, and all textures with it.
  ~Temporary() {
    if (texture_ && engine::Graphics::current == graphics_) graphics_->ReleaseTemporary(*texture_);
  }
  engine::RenderTexture& operator*() const { return *texture_; }

 private:
  engine::Graphics* graphics_;
  engine::RenderTexture* texture_;
};

// Returns a smaller, blurred copy of `source`: its size is divided by `divisor`. Each round blurs more than
// the last one, by `growth`. Uses the passes 0, 2 and 3 of the shader "NewBloom".
Temporary ReduceAndBlur(engine::Graphics& graphics, engine::RenderTexture& source, engine::Material& material,
                        int32_t divisor, int32_t rounds, float growth);
engine::Graphics::TargetFormat Reduced(const engine::RenderTexture& source, int32_t divisor);

}  // namespace battle
