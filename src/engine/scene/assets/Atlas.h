// Many small pictures of the interface in one texture.
#pragma once

#include <algorithm>

#include "engine/scene/rendering/Material.h"

namespace engine {

class Atlas final : public Object {
 public:
  struct Sprite {
    static void Describe(TypeBuilder<Sprite>& type);
    std::string name;
    Rect rect;        // pixels, from the top left
    Vector4 border;   // pixels that keep their size when the picture is stretched: left, bottom, right, top
    Vector4 padding;  // empty pixels cut off at the left, bottom, right and top
  };
  static void Describe(TypeBuilder<Atlas>& type);
  // Null when there is none.
  const Sprite* Find(std::string_view sprite) const {
    const auto found = std::ranges::find(sprites, sprite, &Sprite::name);
    return found == sprites.end() ? nullptr : &*found;
  }
  // The atlas's own texture, else that of its material.
  Texture* GetTexture() const {
    return texture ? texture.Get() : material ? material->GetTexture("_MainTex") : nullptr;
  }
  // Converts pixels, from the top left, to texture coordinates from 0 to 1, from the bottom left.
  Rect GetUv(Rect pixels) const {
    const Texture* const of = GetTexture();
    if (!of || of->width <= 0 || of->height <= 0) return {};
    const auto width = static_cast<float>(of->width), height = static_cast<float>(of->height);
    return {pixels.x / width, (height - pixels.y - pixels.height) / height, pixels.width / width,
            pixels.height / height};
  }

  std::string name;
  Ref<Texture> texture;
  Ref<Material> material;  // null for the default material of widgets
  std::vector<Sprite> sprites;
  std::unique_ptr<Material> ownMaterial;  // owns `material` if the atlas was made at run time
};

}  // namespace engine
