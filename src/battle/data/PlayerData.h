// A player as the scripts describe it. They send a table when a player is made, and again whenever its values
// change.
#pragma once

#include "battle/data/CharacterTypes.h"
#include "battle/data/TableRow.h"

namespace battle {

struct PlayerData {
  engine::ScriptTable luaData;  // passed back to the scripts in calls about this player
  int32_t playerID = 0;         // above 0 for those who take part in a match
  int32_t careerID = 0;
  CharacterGender gender = CharacterGender::Man;
  int32_t creatureID = 0;
  std::string creatureBranchType;
  std::string name;
  std::string titleName;
  int32_t level = 0;
  int32_t faction = 0;  // 0 keeps the faction that the player has
  int32_t maxHP = 0;
  int32_t maxSP = 0;
  int32_t maxTP = 0;
  int32_t curHP = 0;
  int32_t hpPerGridValue = 0;
  int32_t attack = 0;
  int32_t defence = 0;
  float spRecovery = 0;
  float tpRecovery = 0;
  float healballRatio = 0;
  LFloat moveSpeed;  // units in a second
  float attackSpeedBonus = 0;
  float eyeSightDis = 0;  // 0 keeps the radius of the template
  float scaleFactorForCameraDis = 0;
  std::vector<int32_t> skillIDs;
  engine::Vector3 fxScale = engine::Vector3::One();
  LFloat ammoRecoverySpeedBonus;  // a refresh without this value keeps it
  std::string aiPreafab;          // template of the bot's AI
  LFloat recoverHPRatio;
  // The AI plays the player, and what is meant for people alone, such as the condition `RbcSelfPlayerHP`,
  // leaves the player out. Bots need `isRobot`, too.
  bool aiEnabled = false;
  bool isDevils = false;  // the player picks nothing up
  bool charInfoDisabled = false;
  bool disableNameOfCharInfo = false;
  bool disableLevelOfCharInfo = false;
  bool isNPC = false;
  bool isMonster = false;
  // The player doesn't count as a person. A match with fewer than two persons runs by itself; any other waits
  // for a server's frames, also one of bots without `isRobot`. These ignore `strategyLevel`, too.
  bool isRobot = false;
  bool isLocalRobot = false;
  bool resourceCacheable = false;
  EncryptedInt strategyLevel;
  int32_t slotIndex = 0;
  int32_t randomSlotIndex = 0;

  bool IsPerson() const { return !isMonster && !isRobot; }
  bool isValid() const { return static_cast<bool>(luaData); }
  void From(const engine::ScriptTable& lt);
  // Updates everything but `playerID` and `luaData`.
  void RefreshData(const engine::ScriptTable& lt);
  void SetLuaData(engine::ScriptTable lt) { luaData = std::move(lt); }
  void SetMoveSpeed(LFloat speed) { moveSpeed = speed; }
};

}  // namespace battle
