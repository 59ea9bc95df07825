// The tables of monsters. Scripts fill them when the configuration has loaded; spawners and monsters read
// them.
#pragma once

#include "battle/data/MonsterData.h"
#include "battle/data/MonsterSkillData.h"
#include "battle/data/MonsterTables.h"
#include "engine/SceneObject.h"

namespace battle {

class MonsterDataManager {
 public:
  static void Describe(engine::TypeBuilder<MonsterDataManager>& type);

  // Call this first: InitMonsterData looks up these configurations.
  static void InitMonsterBaseFXConfigs(const engine::ScriptTable& lt);
  static void InitMonsterData(const engine::ScriptTable& lt);
  static void InitMonsterBuffImmune(const engine::ScriptTable& lt);
  static void InitMonsterSkillData(const engine::ScriptTable& lt);
  static void InitMonsterHeroCorrectData(const engine::ScriptTable& lt);
  // Each reads one attribute at all levels; a later value replaces an earlier one.
  static void InitMonsterDataArmor(const engine::ScriptTable& lt);
  static void InitMonsterDataHP(const engine::ScriptTable& lt);
  static void InitMonsterDataAttack(const engine::ScriptTable& lt);
  static void InitMonsterDataDefence(const engine::ScriptTable& lt);
  static void InitMonsterDatCrit(const engine::ScriptTable& lt);
  static void InitMonsterDatCritResist(const engine::ScriptTable& lt);

  // Returns the monster's shared record, filled with the values of that level. Logs an unknown monster or
  // level and returns null.
  static const MonsterData* GetMonsterData(int32_t monsterID, int32_t level);
  // These are null without an entry.
  static const MonsterSkillData* GetMonsterSkillData(int32_t monsterID, const std::string& stateName);
  static const BaseFXConfig* GetMonsterBaseFXConfig(const std::string& configID);
  static const std::string* GetMonsterPrefab(int32_t monsterID);
  static const std::vector<const BaseFXConfig*>* GetMonsterBaseFXs(int32_t monsterID);
  static const MonsterHeroCorrectionData* GetMonsterHeroCorrectionData(int32_t heroID);

  // Functions that scripts install for monsters that look like players. As long as they are missing,
  // PreloadMonsterPlayer and SetupMonsterPlayer do nothing.
  using Completed = engine::Delegate<void()>;
  static inline engine::Delegate<void(engine::SceneObject* monObj, std::string monType, Completed cb)>
      preloadMonsterPlayer;
  static inline engine::Delegate<void(engine::SceneObject* monObj, engine::ScriptTable args)>
      setupMonsterPlayer;
  static void PreloadMonsterPlayer(engine::SceneObject* monObj, const std::string& monType,
                                   const Completed& cb);
  static void SetupMonsterPlayer(engine::SceneObject* monObj, const engine::ScriptTable& args);

  // Empties tables and functions, which scripts then have to set again.
  static void Clear();
};

}  // namespace battle
