// Remembers for a while what a player wore when its character went, so that it can be dressed again without
// loading.
#pragma once

#include "battle/actors/CustomizationData.h"

namespace battle {

class PlayerResourceCache {
 public:
  // Replaces what the player had there, and begins its time anew.
  static void RegisterCache(int32_t playerID, const CustomizationData& data);
  static void UnregisterCache(int32_t playerID);
  // Null for an unknown template and for one that is gone.
  static engine::SceneObject* GetResourcePrefab(std::string_view resName);
  // Forgets players whose time is over, and templates that no player needs any more.
  static void ClearInvalidCaches();
  // Destroys the templates too.
  static void ClearAll();
};

}  // namespace battle
