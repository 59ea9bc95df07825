// Makes a material for one sprite. The material's shader also gets the sprite's rectangle in its atlas.
#pragma once

#include "engine/ui/Sprite.h"

namespace interface {

struct SpriteMaterial {
  // Returns the sprite on the component's object. Logs an error and returns null if the sprite, its picture
  // or the shader is missing.
  static engine::ui::Sprite* FindSprite(const engine::Component& component, const std::string& shader);
  static std::unique_ptr<engine::Material> Make(const engine::ui::Sprite& sprite, const std::string& shader);
  // Writes the sprite's rectangle in its atlas to the material. Returns false if the sprite's picture has no
  // size.
  static bool WriteRectangle(const engine::ui::Sprite& sprite, engine::Material& material);
};

}  // namespace interface
