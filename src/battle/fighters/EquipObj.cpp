/*
 * Fills the attack skills of a piece of equipment from its player's data, and registers the AI
 * templates it asks for.
 */
#include "battle/fighters/EquipObj.h"

#include "battle/data/SkillDataManager.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/Player.h"

namespace battle {

void EquipObj::Describe(engine::TypeBuilder<EquipObj>& type) {
  type.Base<Component>().InertFields<&EquipObj::animOverrideInfos>();
}

void EquipObj::InitSkills() {
  attackSkillData = std::make_shared<SkillInitiativeData>();
  runAttackSkillData = std::make_shared<SkillInitiativeData>();
  // Without a player both skills stay empty, but the pointers are set.
  if (!player) return;
  SkillDataManager::GetAttackSkillData(1, player->playerData, *attackSkillData, true);
  SkillDataManager::GetRunAttackSkillData(1, player->playerData, *runAttackSkillData, true);
}

void EquipObj::AddAIToLoad(AILoadInfos& loadInfos, const std::string& aiName, bool isMainAI,
                           int32_t priority) {
  if (aiName.empty()) return;
  // Only a main AI receives the equipment's animation overrides; others get an empty list.
  loadInfos.Set(aiName,
                {aiName, isMainAI, priority, isMainAI ? animOverrideInfos : std::vector<AnimOverrideInfo>()});
}

}  // namespace battle
