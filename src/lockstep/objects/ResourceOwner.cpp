/*
 * Keeps lists of an object's running effects and retained resources, so that both can be ended
 * together. Clearing a list empties the member before it stops or releases the entries.
 */
#include "lockstep/objects/ResourceOwner.h"

#include <algorithm>

namespace battle {

void ResourceOwner::Describe(engine::TypeBuilder<ResourceOwner>& type) {
  type.Base<Component>();
}

void ResourceOwner::AddFX(const PlayedFX& played) {
  if (std::ranges::find(fxList_, played) == fxList_.end()) fxList_.push_back(played);
}

void ResourceOwner::RemoveFX(const PlayedFX& played) {
  // Also drops entries that have become empty.
  std::erase_if(fxList_, [&](const auto& entry) { return !entry || entry == played; });
}

void ResourceOwner::ClearFXs() {
  // `Stop` removes the effect from `fxList_`.
  for (const PlayedFX& played : std::exchange(fxList_, {})) {
    // Without a current player the effects are only forgotten.
    if (EffectPlayer::current) EffectPlayer::current->Stop(played);
  }
}

void ResourceOwner::AddResource(std::shared_ptr<core::CountedLoad> resource) {
  if (resource && std::ranges::find(resList_, resource) == resList_.end())
    resList_.push_back(std::move(resource));
}

void ResourceOwner::RemoveResource(const core::CountedLoad& resource) {
  // Doesn't call `Release`; after this, destroying the object won't release the resource either.
  std::erase_if(resList_, [&](const auto& entry) { return entry.get() == &resource; });
}

void ResourceOwner::ClearResources() {
  for (const auto& resource : std::exchange(resList_, {})) resource->Release();
}

}  // namespace battle
