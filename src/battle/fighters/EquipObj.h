// Something that a player holds and fights with: a weapon, or the scroll that calls a mount.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "battle/data/EquipData.h"
#include "core/OrderedMap.h"
#include "engine/Component.h"

namespace battle {

class Player;
struct AIDetail;
struct AILoadInfo;
struct SkillInitiativeData;

class EquipObj : public engine::Component {
 public:
  // AI templates that the equipment asks for, by name. If two of them have a state of the same name, the
  // first template's is used.
  using AILoadInfos = core::OrderedMap<AILoadInfo>;

  static void Describe(engine::TypeBuilder<EquipObj>& type);

  std::vector<AnimOverrideInfo> animOverrideInfos;
  std::shared_ptr<AIDetail> aiDetail;  // the AI template loaded for this equipment; may be null

  // Skills of the normal attack and of the attack while running. For a weapon with skills, both are the first
  // of its `weaponSkills`.
  std::shared_ptr<SkillInitiativeData> attackSkillData;
  std::shared_ptr<SkillInitiativeData> runAttackSkillData;
  engine::Ref<Player> player;

  virtual void Init() {}
  virtual void InitSkills();
  virtual void GetAILoadInfos(AILoadInfos& /*loadInfos*/, bool /*loadAsMainAI*/) {}
  void AddAIToLoad(AILoadInfos& loadInfos, const std::string& aiName, bool isMainAI, int32_t priority);
  virtual void OnCastSkill(int32_t /*changeAmmo*/) {}
  virtual bool IsCastable() const { return true; }
  virtual bool CanBranchAttack() const { return true; }
};

}  // namespace battle
