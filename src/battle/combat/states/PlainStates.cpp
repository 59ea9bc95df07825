/*
 * Gives the idle and event states their small additions: standing clears the fighter's last attack
 * and keeps the weapon's display up to date, and `SendEventState` broadcasts its event at the
 * start, the end or both.
 */
#include "battle/combat/states/PlainStates.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "core/Messenger.h"
#include "lockstep/loop/BesideMatch.h"

namespace battle {

void IdleStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  // `FightingTrigger` reads this context when it listens for attacks, so a test made after this
  // sees the cleared one.
  if (fightableCharacter) fightableCharacter->ClearLastAttackingContext();
}

void IdleStateEx::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  // Repeated on every action, not done once in `Init`, so a weapon that changes while the
  // character stands is still handled.
  if (player && player->weapon) player->weapon->ShowWhileLoaded();
}

void SendEventState::Describe(engine::TypeBuilder<SendEventState>& type) {
  using Self = SendEventState;
  type.Base<AnimationBasedState>().Fields<&Self::eventName, &Self::sendOnInit, &Self::sendOnEnd>();
}

void SendEventState::Init(AIBehaviors& fsm, const InitParam* param) {
  AnimationBasedState::Init(fsm, param);
  // Fighters and nodes of the match may wait for the event.
  if (sendOnInit && !IsBesideMatch(fsm)) core::Messenger::Broadcast(core::Message<>{eventName});
}

void SendEventState::OnStateFinished(AIBehaviors& fsm) {
  AnimationBasedState::OnStateFinished(fsm);
  if (sendOnEnd) core::Messenger::Broadcast(core::Message<>{eventName});
}

}  // namespace battle
