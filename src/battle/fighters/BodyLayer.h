// The layer by which trigger areas recognise a character's colliders.
#pragma once

#include "battle/fighters/Character.h"

namespace battle {

// Ignores a layer that a state gives the body for a while: with it, trigger areas would miss characters that
// enter or leave.
inline int32_t GetLayerForAreas(const Character& character, const VTColliderProxy& part) {
  const bool isBody = &part.GetSceneObject() == &character.GetSceneObject();
  return isBody ? character.ownLayer.value_or(character.GetSceneObject().GetLayer()) : part.Layer();
}

}  // namespace battle
