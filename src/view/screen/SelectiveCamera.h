// Draws only certain objects that another camera sees, such as those that glow, into a picture of their own.
// A special shader leaves out all other objects.
#pragma once

#include <optional>

#include "view/screen/PostEffectsBase.h"

namespace battle {

class SelectiveCamera {
 public:
  SelectiveCamera(std::string name, const char* shader) : name_(std::move(name)), shader_(shader) {}
  ~SelectiveCamera() { Clear(); }

  // Draws the picture anew, from the place of the camera `like`. Its size is the screen's, divided by
  // `divisor`.
  void Render(engine::Graphics& graphics, const engine::Camera& like, int32_t divisor,
              engine::LayerMask layers);
  // Returns the picture drawn last; null if there is none.
  engine::RenderTexture* GetPicture() const { return picture_ ? &**picture_ : nullptr; }
  // Whether that picture shows nothing.
  bool IsEmpty() const { return isEmpty_; }
  void Clear();

 private:
  engine::Camera& GetCamera();

  std::string name_;
  const char* shader_;
  engine::Ref<engine::Camera> camera_;
  std::optional<Temporary> picture_;
  bool isEmpty_ = false;
};

}  // namespace battle
