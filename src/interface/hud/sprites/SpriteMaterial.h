// Makes a material for one sprite, whose shader also gets the picture's rectangle in its atlas.
#pragma once

#include "engine/ui/Sprite.h"

namespace interface {

struct SpriteMaterial {
  // The sprite on the component's object. Logs and returns null if sprite, picture or shader is missing.
  static engine::ui::Sprite* FindSprite(const engine::Component& component, const std::string& shader);
  static std::unique_ptr<engine::Material> Make(const engine::ui::Sprite& sprite, const std::string& shader);
  // False if the picture has no size.
  static bool WriteRectangle(const engine::ui::Sprite& sprite, engine::Material& material);
};

}  // namespace interface
