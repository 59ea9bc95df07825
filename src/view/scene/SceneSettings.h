// The values in the entry "settings" of a scene file.
#pragma once

#include "core/JsonUtil.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {

class SceneSettings final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<SceneSettings>& type) {
    type.Base<Object>().Fields<&SceneSettings::ambientLight>();
  }

  engine::Vector3 ambientLight = ToVector(engine::RenderSettings().ambientLight);  // red, green, blue

 private:
  static engine::Vector3 ToVector(engine::Color color) { return {color.r, color.g, color.b}; }
};

}  // namespace battle
