// Draws another camera's view with a replacement shader that shows only certain objects: those that glow, or
// hot air.
#pragma once

#include <optional>

#include "view/screen/PostEffectsBase.h"

namespace battle {

class SelectiveCamera {
 public:
  SelectiveCamera(std::string name, const char* shader) : name_(std::move(name)), shader_(shader) {}
  ~SelectiveCamera() { Clear(); }

  // Replaces the last picture.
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
