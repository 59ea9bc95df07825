// Holds the status effects that run on a character, in the order in which they came.
#pragma once

#include "battle/effects/StatusEffect.h"

namespace battle {

class StatusController final : public StatusHolder {
 public:
  static void Describe(engine::TypeBuilder<StatusController>& type);

  engine::Event<StatusEffect&, engine::SceneObject*, std::string_view> onEffectAdded;
  engine::Event<StatusEffect&, bool> onEffectRemoved;  // (effect, `removeRemotely` of `RemoveStatus`)

  bool AddStatus(CharacterEffect& effect, engine::SceneObject* maker,
                 std::string_view triggerBuffName) override;
  // With `removeRemotely` the first call only marks the effect, and the next one removes it.
  bool RemoveStatus(std::string_view name, bool removeRemotely) override;
  void RemoveAllStatuses() override;
  void RemoveAllStatuses(const std::function<bool(const CharacterEffect&)>& check) override;
  void RemoveAllDebuffs() override;
  void OnFixedUpdate() override;
  CharacterEffect* GetStatusEffect(std::string_view name) const override;
  bool IsStatusAvailable(std::string_view name) const override;
  bool ContainsDebuff() const override;
  void GetAllStatusEffectNames(std::vector<std::string>& names) const override;
  void DumpBuffer(std::string& text) const override;

  std::span<const engine::Ref<StatusEffect>> GetStatusEffects() const { return statusEffects_; }

 private:
  using Effects = std::vector<engine::Ref<StatusEffect>>;
  void Finish(const Effects& removed);
  bool IsBetweenStates(const StatusEffect& effect) const;

  Effects statusEffects_;
  Effects updated_;          // effects of the running update; reused to avoid allocations
  uint32_t generation_ = 0;  // how often RemoveAllStatuses() was called
};

}  // namespace battle
