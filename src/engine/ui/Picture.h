// A widget that shows a texture or a part of it, without an atlas.
#pragma once

#include "engine/ui/Image.h"

namespace engine::ui {

class Picture final : public Image {
 public:
  static void Describe(TypeBuilder<Picture>& type);

  Texture* GetMainTexture() const override;
  void SetMainTexture(Texture* texture) { Change(texture_, Ref<Texture>(texture)); }
  // The part of the texture that is shown, in fractions from its bottom left; outside 0 to 1 the texture
  // repeats if its wrap mode allows it.
  Rect GetUvRect() const { return uv_; }
  void SetUvRect(Rect uv) { Change(uv_, uv); }
  Vector4 GetBorder() const override { return border_; }
  void SetBorder(Vector4 border) { Change(border_, border); }

 protected:
  Source GetSource() const override;

 private:
  Ref<Texture> texture_;
  Rect uv_{0, 0, 1, 1};
  Vector4 border_;
};

}  // namespace engine::ui
