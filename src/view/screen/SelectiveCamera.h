// Looks where another camera looks, but sees only what a replacement shader shows: things that glow, or hot
// air.
#pragma once

#include <optional>

#include "view/screen/PostEffectsBase.h"

namespace battle {

class SelectiveCamera {
 public:
  SelectiveCamera(std::string name, const char* shader) : name_(std::move(name)), shader_(shader) {}
  ~SelectiveCamera() { Clear(); }

  // Keeps its picture until the next one.
  void Render(engine::Graphics& graphics, const engine::Camera& like, int32_t divisor,
              engine::LayerMask layers);
  // Null before the first picture.
  engine::RenderTexture* GetPicture() const { return picture_ ? &**picture_ : nullptr; }
  void Clear();

 private:
  engine::Camera& GetCamera();

  std::string name_;
  const char* shader_;
  engine::Ref<engine::Camera> camera_;
  std::optional<Temporary> picture_;
};

}  // namespace battle
