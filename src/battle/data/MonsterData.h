// A kind of monster. Its one record is shared by all monsters of the kind and holds the values of the level
// that was requested last, so copy them at once.
#pragma once

#include "battle/data/BaseFXConfig.h"
#include "battle/data/CharacterTypes.h"
#include "battle/data/StatusEffectInfos.h"

namespace battle {

// The values that depend on the level.
struct MonsterAttrData {
  int32_t basicArmor = 0;
  int32_t basicHP = 0;
  int32_t basicAttack = 0;
  int32_t basicDefence = 0;
  int32_t basicCrit = 0;
  LFloat basicCritResist;
};

struct MonsterData : MonsterAttrData {
  int32_t monsterID = 0;
  std::string tag;  // names the monster's rows in the attribute tables
  std::string prefab;
  int32_t heroID = 0;  // for monsters with a player's looks
  float heroMoveSpeed = 0;
  CharacterGender gender{};
  std::string name;
  std::string fxClass;
  float armorRecoveryTime = 0;
  int32_t bossValue = 0;
  int32_t buffResistID = 0;
  int32_t buffImmuneID = 0;
  std::string description;
  std::string icon;
  std::vector<int32_t> skillIDs;
  engine::Vector3 fxScale;
  Race race = Race::None;
  CharacterWeight weight = CharacterWeight::Imm;
  std::vector<const BaseFXConfig*> baseFXs;
  std::vector<BuffTimeBonus> buffTimeBonuses;

  // Names of status effects that the monster is immune to, as listed for `buffImmuneID`; null without a list.
  const std::vector<std::string>* immnueBuffs = nullptr;
  int32_t maxSP = 0;

  void From(const TableRow& row);
};

}  // namespace battle
