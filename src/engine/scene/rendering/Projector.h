// Projects its material on all solid objects in a box in front of it: shadows, rings on the ground. The
// texture of the material covers the box from side to side. Faces that are turned away from the projector
// stay as they are.
#pragma once

#include "engine/LayerMask.h"
#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Material.h"

namespace engine {

class Projector final : public Component, public ActiveList<Projector> {
 public:
  static void Describe(TypeBuilder<Projector>& type) {
    using Self = Projector;
    Registry::Add<Material>();
    type.In("Engine")
        .Base<Component>()
        .Fields<&Self::material, &Self::orthographicSize, &Self::aspectRatio, &Self::nearClipPlane,
                &Self::farClipPlane, &Self::ignoreLayers>()
        .Properties<&Self::material, &Self::orthographicSize>();
  }

  Ref<Material> material;
  float orthographicSize = 5;  // half the height of the box
  float aspectRatio = 1;
  float nearClipPlane = 0.1f;
  float farClipPlane = 100;
  LayerMask ignoreLayers;

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override { Leave(); }
};

}  // namespace engine
