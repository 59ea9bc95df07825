// The sky of one camera, in place of the scene's.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/Material.h"

namespace engine {

class Skybox final : public Component {
 public:
  static void Describe(TypeBuilder<Skybox>& type) {
    Registry::Add<Material>();
    type.In("Engine").Base<Component>().Fields<&Skybox::material>();
    type.Properties<&Skybox::material>();
  }
  Ref<Material> material;
};

}  // namespace engine
