#include "battle/actors/states/StorageState.h"

#include "battle/combat/FreeMovement.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"

namespace battle {

void StorageState::Describe(engine::TypeBuilder<StorageState>& type) {
  type.Base<CharacterBaseState>().Fields<&StorageState::enableFreeMove, &StorageState::freeMove>();
}

void StorageState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (player) player->GetInputManager().GetAttackPress().OnCharge();
}

// Returns false, which ends the state, once the attack key is no longer held. After a release the state's
// triggers start the attack. The player returns to its idle state instead if the release breaks the charge
// off, or if its keys were cleared without a release, as a lock of all players does.
bool StorageState::PreAction(AIBehaviors& fsm) {
  const bool isHeld =
      !player || player->aiEnabled() || player->GetInputManager().IsBattleKeyDown(BattleKeyType::Attack);
  if (isHeld) return CharacterBaseState::PreAction(fsm);
  const bool isReleased = player->GetInputManager().IsBattleKeyUp(BattleKeyType::Attack);
  const EquipObj* const equipment = player->equipObj.Get();
  if ((isReleased && !BreaksOff()) || !equipment || !equipment->aiDetail) return false;
  BaseState* const idle = fsm.GetStateByName(equipment->aiDetail->idleStateName);
  if (idle && idle->Available()) fsm.ChangeActiveState(idle, nullptr);
  return false;
}

bool StorageState::BreaksOff() const {
  const Weapon* const weapon = player->weapon.Get();
  if (!weapon) return false;
  const LFloat charge = player->GetInputManager().StorageValue();
  const bool canBreak = weapon->attackSkillData && weapon->attackSkillData->storageCanBreak;
  const bool hasOneAttack = weapon->weaponData && weapon->weaponData->attackIDs.size() == 1;
  return (canBreak && charge != LFloat::one) || (hasOneAttack && charge == LFloat::zero);
}

void StorageState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver() || !enableFreeMove || !fightableCharacter) return;
  FreeMovement::Update(freeMove, *fightableCharacter, GetRealTimeSpeed(), curAnimFrame);
}

// Skips the base version: the effects and sounds of `startGlobalAction` continue during the attack.
void StorageState::BeforeSwitchState(AIBehaviors&, BaseState&) {
  if (character) FreeMovement::ShowWalk(freeMove, *character, false);
}

}  // namespace battle
