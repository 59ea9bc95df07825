/*
 * Finds the character or player that derived triggers test, and logs an error if the object has
 * none. The reference is looked up in `Init` and kept, so later calls search again only while it
 * is null. Derived triggers must still test it for null, as a failed search doesn't stop them from
 * being evaluated.
 */
#include "battle/combat/triggers/BaseTriggers.h"

#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {
namespace {

void TellMissing(const BaseTrigger& trigger, const AIBehaviors& fsm, std::string_view needed) {
  engine::Log::Error("{0} is needed for {1} of game object [{2}]", needed, trigger.GetType().GetName(),
                     fsm.GetSceneObject().GetName());
}

}  // namespace

void CharacterBaseTrigger::Describe(engine::TypeBuilder<CharacterBaseTrigger>& type) {
  type.Base<BaseTrigger>();
}

void PlayerBaseTrigger::Describe(engine::TypeBuilder<PlayerBaseTrigger>& type) {
  type.Base<BaseTrigger>();
}

void CharacterBaseTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  if (!character) character = fsm.GetComponent<Character>();
  if (!character) return TellMissing(*this, fsm, "Character");
  // Null for a character of another kind, which is not reported as an error.
  fightableCharacter = engine::As<FightableCharacter>(character.Get());
}

void PlayerBaseTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  if (!player) player = fsm.GetComponent<Player>();
  if (!player) TellMissing(*this, fsm, "Player");
}

bool PlayerBaseTrigger::Evaluate(AIBehaviors&) {
  return player && player->GetSceneObject().IsActiveInHierarchy();
}

int32_t PlayerBaseTrigger::GetCurrentAnmFrame(const AIBehaviors& fsm) {
  // The cast also gives null when there is no current state, so both cases lead to frame 0.
  const auto* const state = engine::As<AnimationBasedState>(fsm.GetCurrentState());
  return state ? state->curAnimFrame : 0;
}

}  // namespace battle
