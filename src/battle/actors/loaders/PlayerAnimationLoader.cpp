/*
 * Finds the animation template listed for a career, loads it as a character part and adds its
 * clips to a layered animation. The short `Load` takes the animation on the component's own object
 * as the destination and passes on to the long one.
 */
#include "battle/actors/loaders/PlayerAnimationLoader.h"

#include "battle/actors/loaders/PartLoading.h"
#include "core/ScriptTableAccess.h"
#include "engine/scene/animation/LayeredAnimation.h"

namespace battle {

using CommonExtern::SafeCall;

std::string PlayerAnimationLoader::GetAnimationPrefab(int32_t careerID) const {
  // If a career is listed twice, the first entry wins.
  const auto found = std::ranges::find(animationInfos, careerID, &AnimationInfo::careerID);
  return found == animationInfos.end() ? std::string() : found->animPrefab;
}

void PlayerAnimationLoader::Load(int32_t careerID, std::function<void()> loaded) {
  Load(careerID, GetComponent<engine::LayeredAnimation>(), std::move(loaded));
}

void PlayerAnimationLoader::Load(int32_t careerID, engine::LayeredAnimation* destination,
                                 std::function<void()> loaded) {
  const std::string name = GetAnimationPrefab(careerID);
  // With nothing to load, or nowhere to put it, the callback still runs, and does so before this
  // call returns.
  if (!destination || name.empty() || !VTPackSystem::ResourceManager::isValid()) return SafeCall(loaded);
  LoadPart(*this, name, VTPackSystem::ResourceType::Animation,
           [to = engine::Ref<engine::LayeredAnimation>(destination),
            loaded = std::move(loaded)](engine::SceneObject* prefab) {
             // The destination is tested again here, as it may have gone while the template was
             // loading. The callback runs even if no clips could be added.
             const auto* const from = prefab ? prefab->GetComponent<engine::LayeredAnimation>() : nullptr;
             if (to && from && !from->m_Layers.empty()) {
               for (const auto& state : from->m_Layers.front().states) {
                 const bool isDefault =
                     state.defaultState || state.name == engine::LayeredAnimation::kDefaultStateName;
                 // Only the template's first layer is read. Its default state, known by flag or by
                 // name, is left out.
                 if (!isDefault && state.clip) to->AddClip(*state.clip, state.name, 0);
               }
             }
             SafeCall(loaded);
           });
}

}  // namespace battle
