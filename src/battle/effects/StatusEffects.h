// The templates of status effects, and the copies of them that each character gets.
#pragma once

#include <unordered_map>

#include "battle/effects/StatusEffectEx.h"

namespace battle {

// The component that lists the status effects of a template.
class StatusEffectManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StatusEffectManager>& type);
  std::vector<engine::Ref<StatusEffect>> statusEffects;
};

// A character's own effects, by name.
class StatusEffectRepository final : public CharacterEffects {
 public:
  void Build(std::span<engine::SceneObject* const> providers);
  CharacterEffect* GetStatusEffect(std::string_view name) const override;
  // Draws `needCount` random effects for stages, never the same one twice in a row. If there is only one to
  // choose from, returns just that one.
  std::vector<StatusEffectEx*> GetRandomEffects(int32_t needCount) const;

 private:
  std::vector<engine::Ref<StatusEffect>> effectList_;  // in the order of the templates
  std::unordered_map<std::string, engine::Ref<StatusEffect>> repository_;
};

class StatusEffects final : public engine::Component, public EffectTemplates {
 public:
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;
  static void Describe(engine::TypeBuilder<StatusEffects>& type);

  Templates commonEffectPrefabs;
  Templates playerEffectPrefabs;
  Templates puppetEffectPrefabs;
  Templates stagerandomEffectPrefabs;

  std::shared_ptr<CharacterEffects> BuildRepository(engine::SceneObject& object, int32_t groups) override;

  void OnCreated() override;
  void OnDestroyed() override;
};

}  // namespace battle
