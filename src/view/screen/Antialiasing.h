// Smooths edges: the camera draws a larger picture, which is then scaled down.
#pragma once

#include "view/screen/PostEffectsBase.h"

namespace battle {

class Antialiasing final : public PostEffectsBase {
 public:
  static void Describe(engine::TypeBuilder<Antialiasing>& type) {
    type.Base<PostEffectsBase>().Fields<&Antialiasing::scale>();
  }

  int32_t scale = 2;  // factor on the picture's size, up to 4

  int32_t GetSourceScale() const override { return scale; }
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override {
    engine::Graphics::current->Copy(&source, target);
  }
};

}  // namespace battle
