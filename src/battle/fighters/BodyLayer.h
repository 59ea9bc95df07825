// The layer by which trigger areas recognise a character's colliders.
#pragma once

#include "battle/fighters/Character.h"

namespace battle {

// Ignores a layer that a state gives the body for a while, or areas would miss the character entering or
// leaving.
inline int32_t GetLayerForAreas(const Character& character, const VTColliderProxy& part) {
  const bool isBody = &part.GetSceneObject() == &character.GetSceneObject();
  return isBody ? character.ownLayer.value_or(character.GetSceneObject().GetLayer()) : part.Layer();
}

}  // namespace battle
