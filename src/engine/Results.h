// Returned by functions that give several results to scripts:
//
//   local near, distance = UtilEx.IsCharacterInRadius(character, center, radius, nil)
#pragma once

#include <vector>

#include "engine/Value.h"

namespace engine {

struct Results {
  std::vector<Value> items;
};

}  // namespace engine
