// The tables of skills, and which skill each player uses for which attack, key and state. Scripts provide
// both, and install functions here that answer further questions.
#pragma once

#include <optional>
#include <unordered_map>

#include "battle/data/AttackEffectItem.h"
#include "battle/data/MonsterData.h"
#include "battle/data/PlayerData.h"
#include "battle/data/SkillAIData.h"
#include "battle/data/SkillBasicData.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/data/SkillModeData.h"
#include "battle/data/SkillPassiveData.h"
#include "lockstep/loop/LockstepInput.h"

namespace battle {

class SkillDataManager {
 public:
  static void Describe(engine::TypeBuilder<SkillDataManager>& type);

  struct SkillKey {
    int32_t skillID = 0;
    int32_t level = 0;
    bool operator==(const SkillKey&) const = default;
    void From(const TableRow& row);
  };
  // The data by which a character's skills are looked up; both null for others than players and monsters.
  struct SkillUser {
    const PlayerData* player = nullptr;
    const MonsterData* monster = nullptr;
  };
  // Finds the SkillUser of a character that a script passes. Set by the layer that defines players and
  // monsters.
  static inline SkillUser (*getUser)(engine::Component& character) = nullptr;

  // Cached answers about one player. Failed look-ups are cached too, as 0, null or empty, so that the scripts
  // are asked and the error is logged only once.
  struct SkillCache {
    std::unordered_map<std::string, int32_t> skillNameToSkillID;
    std::unordered_map<std::string, int32_t> skillNameToSkillLevel;
    std::unordered_map<int32_t, SkillKey> skillIDToSkillKey;
    // Ids and levels of skills by their position in the scripts' lists. Attacks count from 1, skill slots
    // from 0.
    std::unordered_map<int32_t, const SkillKey*> attackIndexToInfo;
    std::unordered_map<int32_t, const SkillKey*> runAttackIndexToInfo;
    std::unordered_map<int32_t, const SkillKey*> skillSlotIndexToInfo;
    std::unordered_map<int32_t, std::optional<SkillKey>> dodgeTypeToSkillInfo;
    std::unordered_map<int32_t, std::optional<SkillModeData>> skillIDToModeData;
    std::vector<SkillKey> passiveSkillInfos;
  };

  // The keys that cast an equipped skill, in the order of the slots.
  static inline std::vector<BattleKeyType> SKILL_KEYS{BattleKeyType::Skill};
  static constexpr int32_t SKILL_EQUIP_SLOT_COUNT = 1;

  // Call this first: InitInitiativeData copies some of its values.
  static void InitBasicData(const engine::ScriptTable& lt);
  static void InitInitiativeData(const engine::ScriptTable& lt);
  static void InitAttackEffectItems(const engine::ScriptTable& lt);
  static void InitPassiveData(const engine::ScriptTable& lt);
  static void InitAIData(const engine::ScriptTable& lt);

  // Add or update the skills that the table names. Only ResetPlayerSkillCache removes the player's other
  // skills.
  static void InitPlayerSkillCache(int32_t playerID, const engine::ScriptTable& lt);
  static void RefreshPlayerSkillCache(int32_t playerID, const engine::ScriptTable& lt);
  static void ResetPlayerSkillCache(int32_t playerID, const engine::ScriptTable& lt);
  static void ClearPlayerSkillCache();
  static SkillCache& GetSkillCacheByPlayerID(int32_t playerID);

  // Return the record in the table itself, or null if there is none.
  static const SkillInitiativeData* FindSkillInitiativeData(int32_t skillID, int32_t level);
  static const SkillBasicData* GetSkillBasicData(int32_t skillID);
  static const SkillBasicData* GetSkillBasicData(const std::string& skillStateName, const PlayerData& player);
  static const SkillPassiveData* GetSkillPassiveData(int32_t skillID, int32_t level);
  static const SkillPassiveData* GetSkillPassiveData(SkillKey key) {
    return GetSkillPassiveData(key.skillID, key.level);
  }
  static const SkillAIData* GetSkillAIData(int32_t skillID);
  static const SkillAIData* GetSkillAIData(const std::string& skillStateName, const PlayerData& player);
  static const AttackEffectItem* GetAttackEffectItem(int32_t effectID);

  // 0 for a state that belongs to none of the player's skills.
  static int32_t GetSkillID(const std::string& skillStateName, const PlayerData& player);

  // These copy the skill into the caller's `data`. False when there is none.
  static bool GetSkillInitiativeData(int32_t skillID, int32_t level, SkillInitiativeData& data);
  // Copies the skill at the level to which the player has learned it, or at level 1 if it isn't learned.
  static bool GetSkillInitiativeData(int32_t skillID, const PlayerData& player, SkillInitiativeData& data);
  static bool GetSkillInitiativeData(const std::string& skillStateName, const PlayerData& player,
                                     SkillInitiativeData& data);
  static bool GetMonsterSkillData(int32_t skillID, SkillInitiativeData& data);
  static bool GetMonsterSkillData(const std::string& stateName, const MonsterData& monster,
                                  SkillInitiativeData& data);
  static bool GetAttackSkillData(int32_t attackIndex, const PlayerData& player, SkillInitiativeData& data,
                                 bool berror);
  static bool GetRunAttackSkillData(int32_t index, const PlayerData& player, SkillInitiativeData& data,
                                    bool berror);
  static bool GetEquippedSkillData(int32_t slotIndex, const PlayerData& player, SkillInitiativeData& data,
                                   bool berror);
  static bool GetDodgeSkillData(int32_t dodgeType, const PlayerData& player, SkillInitiativeData& data);

  static const std::vector<SkillKey>& GetPassiveSkills(const PlayerData& player);
  static int32_t GetMaxSPRequirementBySkillConfig(const PlayerData& player);
  static bool TestBuffImmune(const std::string& buffID, const PlayerData& player);
  static LFloat GetBuffTimeBonus(const std::string& buffID, const PlayerData& player);

  // Applies the bonuses of the player's game mode to a copied skill.
  static void CorrectSkillDataByMode(SkillInitiativeData& raw, const PlayerData& player);
  static void CorrectSkillData(const SkillInitiativeData& raw, SkillInitiativeData& data) {
    data.CopyFrom(raw);
  }

  // Functions that scripts install. Each gets the player's `luaData` as its last argument.
  using Value = engine::Value;
  template <class... A>
  using Function = engine::Delegate<Value(A..., engine::ScriptTable playerInfo)>;
  static inline Function<int32_t> getSkillMode;  // returns a skill's bonuses in the player's game mode
  static inline Function<std::string> testBuffImmune;
  static inline Function<std::string> getBuffTimeBonus;  // returns a raw fixed-point number
  static inline Function<int32_t> getDodgeSkillInfo;     // returns "skillID" and "level" for a kind of dodge

  // Functions that scripts store here for each other; the program doesn't call them.
  static inline Function<> getMeleeBuff;
  static inline Function<> getDamBuff;
  static inline Function<Value> getDamOnByTargetBuffs;
  static inline Function<Value> getDamByByTargetBuffs;
  static inline Function<Value> getDamOnBySelfBuffs;
  static inline Function<Value> getDamByBySelfBuffs;
  static inline Function<int32_t> getAttackSkillInfo;
  static inline Function<std::string> getSkillIDByStateName;

  // Clears the tables, the players' cached skills and the functions. Scripts then have to set them again.
  static void Clear();

 private:
  static void DescribeLookUps(engine::TypeBuilder<SkillDataManager>& type);
};

}  // namespace battle
