#include "lockstep/objects/ResourceOwner.h"

#include <algorithm>

namespace battle {

void ResourceOwner::AddFX(const PlayedFX& played) {
  if (std::ranges::find(fxList, played) == fxList.end()) fxList.push_back(played);
}

void ResourceOwner::RemoveFX(const PlayedFX& played) {
  std::erase_if(fxList, [&](const auto& entry) { return !entry || entry == played; });
}

void ResourceOwner::ClearFXs() {
  // Stopping one takes it out of the list.
  for (const PlayedFX& played : std::exchange(fxList, {})) {
    if (EffectPlayer::current) EffectPlayer::current->Stop(played);
  }
}

void ResourceOwner::AddResource(std::shared_ptr<core::Counted> resource) {
  if (resource && std::ranges::find(resList, resource) == resList.end())
    resList.push_back(std::move(resource));
}

void ResourceOwner::RemoveResource(const core::Counted& resource) {
  std::erase_if(resList, [&](const auto& entry) { return entry.get() == &resource; });
}

void ResourceOwner::ClearResources() {
  for (const auto& resource : std::exchange(resList, {})) resource->Release();
}

}  // namespace battle
