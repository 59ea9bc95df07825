// Smooths edges. For this the camera draws a larger picture, which is then scaled down to the screen's size.
#pragma once

#include "view/screen/PostEffectsBase.h"

namespace battle {

class Antialiasing final : public PostEffectsBase {
 public:
  static void Describe(engine::TypeBuilder<Antialiasing>& type) {
    type.Base<PostEffectsBase>().Fields<&Antialiasing::scale>();
  }

  int32_t scale = 2;  // width and height of the larger picture, as a multiple of the screen's; at most 4

  int32_t GetSourceScale() const override { return scale; }
  void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override {
    engine::Graphics::current->Copy(&source, target);
  }
};

}  // namespace battle
