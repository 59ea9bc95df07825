// Loading the parts of a character: clothes, weapons, animations and the states that come with them.
#pragma once

#include "VTPackSystem/ResourceManager.h"
#include "lockstep/loop/BesideMatch.h"

namespace battle {

// `owner` is the character or anything below it. Expects a resource manager.
inline void LoadPart(const engine::Component& owner, const std::string& resName,
                     VTPackSystem::ResourceType type, const VTPackSystem::TemplateLoaded& loaded) {
  auto& resources = *VTPackSystem::ResourceManager::Instance;
  if (IsBesideMatch(owner)) {
    // The match must not wait for what a page shows.
    resources.LoadResourceGameObject(resName, type, loaded);
  } else {
    resources.LoadForBattle(resName, type, loaded);
  }
}

}  // namespace battle
