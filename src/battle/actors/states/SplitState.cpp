/*
 * Asks a monster to clone itself when its animation reaches `delayFrame`, at a place found in a
 * random direction around it. A character that isn't a monster is logged in Init, and PreAction
 * then ends the state.
 */
#include "battle/actors/states/SplitState.h"

#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "engine/base/Log.h"

namespace battle {

void SplitState::Describe(engine::TypeBuilder<SplitState>& type) {
  using Self = SplitState;
  type.Base<CharacterBaseState>()
      .Fields<&Self::delayFrame, &Self::splitRadius>()
      .InertFields<&Self::defaultState>();
}

void SplitState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (IsMonster()) return;
  engine::Log::Error("{0} is needed for {1} of {2}", "Monster", GetType().GetName(),
                     fsm.GetSceneObject().GetName());
}

bool SplitState::PreAction(AIBehaviors& fsm) {
  return CharacterBaseState::PreAction(fsm) && IsMonster();
}

void SplitState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  // The frame test keeps Split from running on every step.
  if (!IsStepOver() && IsFrameJustMatched(delayFrame)) Split();
}

void SplitState::Split() {
  constexpr int32_t maxCalcCount = 10;
  const LVector3 direction = Lockstep::Math::MathHelper::LRandomForward();
  const LVector3 center = character->transform3D()->position();
  LVector3 place;
  // If no valid place is found, Clone is skipped and the state simply goes on.
  if (VTCharacterMoveAgent::CalcValidPosition(center, splitRadius, direction, maxCalcCount, place)) {
    fightableCharacter->Clone(place, defaultState);
  }
}

}  // namespace battle
