// On which layer areas find the colliders of a character.
#pragma once

#include "battle/fighters/Character.h"

namespace battle {

// A state may give the body another layer for a while. Areas must not miss it coming or going meanwhile.
inline int32_t GetLayerForAreas(const Character& character, const VTColliderProxy& part) {
  const bool isBody = &part.GetSceneObject() == &character.GetSceneObject();
  return isBody ? character.ownLayer.value_or(character.GetSceneObject().GetLayer()) : part.Layer();
}

}  // namespace battle
