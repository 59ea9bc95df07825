/*
 * Gives Image the texture, the part of it and the size to draw. The texture is the picture's own
 * or, without one, the main texture of its material.
 */
#include "engine/ui/Picture.h"

namespace engine::ui {

void Picture::Describe(TypeBuilder<Picture>& type) {
  using Self = Picture;
  type.In("Engine.UI").Base<Image>();
  type.Field("mainTexture", &Self::texture_).Field("uvRect", &Self::uv_);
  type.Fields<&Self::border_>();
  type.Property("mainTexture", &Self::GetMainTexture, &Self::SetMainTexture);
  type.Property("uvRect", &Self::GetUvRect, &Self::SetUvRect);
  type.Property("border", &Self::GetBorder, &Self::SetBorder);
}

Texture* Picture::GetMainTexture() const {
  if (texture_) return texture_.Get();
  const Material* const material = GetMaterial();
  return material ? material->GetTexture("_MainTex") : nullptr;
}

Image::Source Picture::GetSource() const {
  const Texture* const texture = GetMainTexture();
  // A material can draw without a texture, but Image skips a picture of size 0: use 1 by 1 pixel.
  if (!texture) return {uv_, GetMaterial() ? Vector2{1, 1} : Vector2(), {}};
  // The size is that of the shown part in pixels. A negative uv width still gives a positive size:
  // -0.5 of 256 pixels makes 128.
  return {uv_,
          {static_cast<float>(texture->width) * std::abs(uv_.width),
           static_cast<float>(texture->height) * std::abs(uv_.height)},
          {}};
}

}  // namespace engine::ui
