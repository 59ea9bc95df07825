// The layer by which trigger areas recognise a character's colliders.
#pragma once

#include "battle/fighters/Character.h"

namespace battle {

// The layer by which trigger areas recognise the collider `part` of `character`. For the body this is the
// character's own layer, even while a state has moved the body to another one: otherwise the areas would miss
// characters that enter or leave.
inline int32_t GetLayerForAreas(const Character& character, const VTColliderProxy& part) {
  const bool isBody = &part.GetSceneObject() == &character.GetSceneObject();
  return isBody ? character.ownLayer.value_or(character.GetSceneObject().GetLayer()) : part.Layer();
}

}  // namespace battle
