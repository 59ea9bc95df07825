// What all effects on the finished picture of a camera share. Where the device can't run one, the picture
// stays as it is.
#pragma once

#include "engine/SceneObject.h"
#include "engine/stage/rendering/Graphics.h"
#include "engine/stage/rendering/RenderHooks.h"

namespace battle {

class PostEffectsBase : public engine::Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<PostEffectsBase>& type);
  void OnStarted() override;

 protected:
  PostEffectsBase() = default;
  // Null, with a word in the log, without a shader.
  std::unique_ptr<engine::Material> CreateMaterial(const engine::Shader* shader) const;
};

// A picture to draw into, for as long as this lives.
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
  // It ended with its painter if that is gone.
  ~Temporary() {
    if (texture_ && engine::Graphics::current == graphics_) graphics_->ReleaseTemporary(*texture_);
  }
  engine::RenderTexture& operator*() const { return *texture_; }

 private:
  engine::Graphics* graphics_;
  engine::RenderTexture* texture_;
};

// The source smaller and blurred, by the passes 0, 2 and 3 of the main camera's shader. The blur gets wider
// with each round.
Temporary ReduceAndBlur(engine::Graphics& graphics, engine::RenderTexture& source, engine::Material& material,
                        int32_t divisor, int32_t rounds, float growth);
engine::Graphics::TargetFormat Reduced(const engine::RenderTexture& source, int32_t divisor);

}  // namespace battle
