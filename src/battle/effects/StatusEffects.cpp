/*
 * Gives a character its own copies of the status effect templates and makes them findable.
 * BuildRepository instantiates the requested groups under the character's object, then Build
 * collects the effects that each copy lists into two containers. The map serves look-ups by name,
 * and the list serves random draws by index. The component that holds the templates publishes
 * itself as `EffectTemplates::current` from its creation to its destruction.
 */
#include "battle/effects/StatusEffects.h"

#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {

void StatusEffectManager::Describe(engine::TypeBuilder<StatusEffectManager>& type) {
  type.Base<Component>().Fields<&StatusEffectManager::statusEffects>();
}

// ---- A character's effects

void StatusEffectRepository::Build(std::span<engine::SceneObject* const> providers) {
  for (const engine::SceneObject* const provider : providers) {
    const auto* const manager = provider->GetComponent<StatusEffectManager>();
    if (!manager) continue;
    for (const auto& effect : manager->statusEffects) {
      if (!effect) continue;
      // On a duplicate name the map keeps the effect that came first, so the order of `providers`
      // decides which one a look-up finds. The later effect is logged and still joins the list.
      if (!repository_.try_emplace(effect->name, effect).second) {
        engine::Log::Error("Duplicated status effect: {0} in {1}", effect->name, provider->GetName());
      }
      // The same effect may be listed twice; it gets one place in the list, so that its odds in a
      // random draw do not double.
      if (std::ranges::find(effectList_, effect) == effectList_.end()) effectList_.push_back(effect);
    }
  }
}

CharacterEffect* StatusEffectRepository::GetStatusEffect(std::string_view name) const {
  const auto found = repository_.find(std::string(name));
  return found == repository_.end() ? nullptr : found->second.Get();
}

// Draws indices from the whole list and repeats a draw that hits an effect not meant for stages or
// the previous pick. With eligible effects at indices 1 and 3 and a `needCount` of 3, the result
// is 1, 3, 1 or 3, 1, 3. The first pick is made before `needCount` is looked at, so a count of 0
// still returns one effect.
std::vector<StatusEffectEx*> StatusEffectRepository::GetRandomEffects(int32_t needCount) const {
  std::vector<StatusEffectEx*> found;
  const auto at = [&](int32_t index) {
    auto* const effect = engine::As<StatusEffectEx>(effectList_[static_cast<size_t>(index)].Get());
    return effect && effect->isStageRandomEffect ? effect : nullptr;
  };
  const auto last = static_cast<int32_t>(effectList_.size()) - 1;
  int32_t eligible = 0;
  for (int32_t i = 0; i <= last; ++i) eligible += at(i) ? 1 : 0;
  // Without an eligible effect the inner loop below could not end. For the same reason the outer
  // loop stops after one pick if only one effect is eligible.
  if (eligible == 0) return found;
  int32_t lastPick = -1;
  do {
    int32_t index = 0;
    do {
      index = UtilEx::RandomRange(0, last);
    } while (!at(index) || index == lastPick);
    found.push_back(at(index));
    lastPick = index;
  } while (static_cast<int32_t>(found.size()) < needCount && eligible > 1);
  return found;
}

// ---- The templates

void StatusEffects::Describe(engine::TypeBuilder<StatusEffects>& type) {
  using Self = StatusEffects;
  type.Base<Component>()
      .Fields<&Self::commonEffectPrefabs, &Self::playerEffectPrefabs, &Self::puppetEffectPrefabs,
              &Self::stagerandomEffectPrefabs>();
}

void StatusEffects::OnCreated() {
  engine::Service<engine::World>().KeepAcrossScenes(GetSceneObject());
  EffectTemplates::current = this;
}

void StatusEffects::OnDestroyed() {
  // Another instance may have taken over as `current` in the meantime; destroying this one must
  // not unset it.
  if (EffectTemplates::current == this) EffectTemplates::current = nullptr;
}

std::shared_ptr<CharacterEffects> StatusEffects::BuildRepository(engine::SceneObject& object,
                                                                 int32_t groups) {
  std::vector<engine::SceneObject*> copies;
  const auto add = [&](const Templates& templates) {
    for (const auto& original : templates) {
      if (original) copies.push_back(&engine::Instantiate(*original, &object.GetTransform()));
    }
  };
  // `groups` is a set of bits, so several groups can be combined. The order of these calls matters
  // for duplicate names, because Build keeps the first effect of a name: common ones come before
  // those for players and puppets.
  if (groups & Common) add(commonEffectPrefabs);
  if (groups & ForPlayer) add(playerEffectPrefabs);
  if (groups & ForPuppet) {
    add(puppetEffectPrefabs);
    add(stagerandomEffectPrefabs);
  }
  auto repository = std::make_shared<StatusEffectRepository>();
  repository->Build(copies);
  return repository;
}

}  // namespace battle
