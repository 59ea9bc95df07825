// A material of a sprite's own, whose shader also learns where in its atlas the picture lies.
#pragma once

#include "engine/ui/Sprite.h"

namespace interface {

struct SpriteMaterial {
  // The sprite of the component's object when it has a picture and the content knows the shader; else null,
  // and the log says what is missing.
  static engine::ui::Sprite* FindSprite(const engine::Component& component, const std::string& shader);
  static std::unique_ptr<engine::Material> Make(const engine::ui::Sprite& sprite, const std::string& shader);
  // False when the picture has no size.
  static bool WriteRectangle(const engine::ui::Sprite& sprite, engine::Material& material);
};

}  // namespace interface
