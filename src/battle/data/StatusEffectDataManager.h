// The tables of status effects.
#pragma once

#include "battle/data/BuffForEffectStateData.h"
#include "battle/data/StageRandomEffectData.h"
#include "battle/data/StatusEffectData.h"
#include "battle/data/StatusEffectShowData.h"

namespace battle {

class StatusEffectDataManager {
 public:
  static void Describe(engine::TypeBuilder<StatusEffectDataManager>& type);

  static void Init(const engine::ScriptTable& lt);
  static void InitShow(const engine::ScriptTable& lt);
  static void InitStagerandomEffect(const engine::ScriptTable& lt);
  static void InitEffectStateBuff(const engine::ScriptTable& lt);

  // Null without an entry. All characters share the record; each look-up resets its `assistData`.
  static StatusEffectData* GetStatusEffectData(const std::string& statusEffectName, int32_t level);
  static const StatusEffectShowData* GetStatusEffectShowData(const std::string& statusEffectName);
  static const StageRandomEffectData* GetStageRandomEffectData(const std::string& effectName, int32_t level);

  // Append the rules that give status effects to a puppet or a projectile, in the order of the table.
  using Rules = std::vector<const BuffForEffectStateData*>;
  static void GetEffectForStateDatasByPuppetID(int32_t puppetID, Rules& list);
  static void GetEffectForStateDatasByProjectileName(const std::string& projName, Rules& list);

  // Empties the tables, which scripts then have to fill again.
  static void Clear();
};

}  // namespace battle
