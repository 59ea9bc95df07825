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

// Ends when the attack key is released; the state's triggers then start the attack. If the charge is broken
// off, the player returns to its idle state instead. The same happens if the release was never read, because
// a room that locks players clears their keys.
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

// Skips the base version, which would end this state's global action: the action continues during the attack.
void StorageState::BeforeSwitchState(AIBehaviors&, BaseState&) {
  if (character) FreeMovement::ShowWalk(freeMove, *character, false);
}

}  // namespace battle
