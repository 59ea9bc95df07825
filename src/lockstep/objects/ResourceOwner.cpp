#include "lockstep/objects/ResourceOwner.h"

#include <algorithm>

#include "lockstep/states/Effects.h"

namespace battle {

void ResourceOwner::AddFX(engine::SceneObject& instance) {
  if (std::ranges::find(fxList, &instance) == fxList.end()) fxList.emplace_back(&instance);
}

void ResourceOwner::RemoveFX(const engine::SceneObject& instance) {
  std::erase_if(fxList, [&](const auto& entry) { return !entry || entry == &instance; });
}

void ResourceOwner::ClearFXs() {
  // Stopping one takes it out of the list.
  for (const auto& instance : std::exchange(fxList, {})) {
    if (instance && EffectPlayer::current) EffectPlayer::current->Stop(*instance);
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
