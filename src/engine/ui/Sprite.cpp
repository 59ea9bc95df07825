/*
 * Shows an entry of an atlas through Image. Border and source look the entry up by name at each
 * call, so no pointer into the atlas is kept.
 */
#include "engine/ui/Sprite.h"

namespace engine::ui {

void Sprite::Describe(TypeBuilder<Sprite>& type) {
  using Self = Sprite;
  type.In("Engine.UI").Base<Image>();
  type.Fields<&Self::atlas_>().Field("spriteName", &Self::sprite_);
  type.Property("atlas", &Self::GetAtlas, &Self::SetAtlas);
  type.Property("spriteName", &Self::GetSpriteName, &Self::SetSpriteName);
}

Material* Sprite::GetMaterial() const {
  Material* const own = Widget::GetMaterial();
  // The widget's own material goes before that of the atlas.
  return own || !atlas_ ? own : atlas_->material.Get();
}

Texture* Sprite::GetMainTexture() const {
  return atlas_ ? atlas_->GetTexture() : nullptr;
}

Vector4 Sprite::GetBorder() const {
  const Atlas::Sprite* const entry = GetEntry();
  return entry ? entry->border : Vector4();
}

Image::Source Sprite::GetSource() const {
  const Atlas::Sprite* const entry = GetEntry();
  const Texture* const texture = GetMainTexture();
  // Without an entry or a texture with a size, Image gets an empty source.
  if (!entry || !texture || texture->width <= 0 || texture->height <= 0) return {};
  return {atlas_->GetUv(entry->rect), {entry->rect.width, entry->rect.height}, entry->padding};
}

}  // namespace engine::ui
