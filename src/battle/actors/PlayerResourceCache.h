// Keeps the templates of a player's model for a while after the character's end, so that the next one needs
// no loading.
#pragma once

#include "battle/actors/CustomizationData.h"

namespace battle {

class PlayerResourceCache {
 public:
  // Replaces the player's entry and restarts its lifetime.
  static void RegisterCache(int32_t playerID, const CustomizationData& data);
  static void UnregisterCache(int32_t playerID);
  // Null for a template that is unknown or destroyed.
  static engine::SceneObject* GetResourcePrefab(std::string_view resName);
  // Removes the expired entries, and templates that no other entry uses.
  static void ClearInvalidCaches();
  // Removes all entries and destroys their templates.
  static void ClearAll();
};

}  // namespace battle
