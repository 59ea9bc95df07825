/*
 * Lets a player move for as long as the run state lasts, and gives it the skill's status effects
 * meanwhile if `isSkill` is set. RunStateFrog builds on this but starts with movement locked, and
 * then opens and closes movement and rotation at set frames of an animation pass. Both undo their
 * switches in StateEnded.
 */
#include "battle/actors/states/RunState.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "engine/base/Log.h"
#include "lockstep/states/AnimationPasses.h"

namespace battle {

void RunState::Describe(engine::TypeBuilder<RunState>& type) {
  type.Base<CharacterBaseState>().Fields<&RunState::isSkill>();
}

void RunState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (!player) {
    engine::Log::Error("{0} is needed for {1} of object {2}", "Player", GetType().GetName(),
                       fsm.GetSceneObject().GetName());
    return;
  }
  player->SetMovable(true);
  player->ClearLastAttackingContext();
  if (!isSkill) return;
  using Frames = std::numeric_limits<int32_t>;
  player->GenerateStatusEffectByStateName(name, 0, Frames::min(), Frames::max(), *player);
}

bool RunState::PreAction(AIBehaviors& fsm) {
  // The check for `player` protects DoAction, which uses it unchecked.
  return CharacterBaseState::PreAction(fsm) && player;
}

void RunState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (player->weapon) player->weapon->ShowWhileLoaded();
}

void RunState::StateEnded(AIBehaviors& fsm) {
  if (player) {
    if (isSkill) {
      player->RemoveStatusEffectByStateName(name, 0, std::numeric_limits<int32_t>::max(), *player);
    }
    player->SetMovable(false);
  }
  CharacterBaseState::StateEnded(fsm);
}

// ---- RunStateFrog

void RunStateFrog::DurationRotate::Describe(engine::TypeBuilder<DurationRotate>& type) {
  type.Fields<&DurationRotate::rotateStartFrame, &DurationRotate::rotateEndFrame>();
}

void RunStateFrog::Describe(engine::TypeBuilder<RunStateFrog>& type) {
  using Self = RunStateFrog;
  type.Base<RunState>()
      .Fields<&Self::durationMove, &Self::moveStartFrame, &Self::moveEndFrame, &Self::durationRotates>();
}

void RunStateFrog::Init(AIBehaviors& fsm, const InitParam* param) {
  RunState::Init(fsm, param);
  // Takes back the movement that RunState::Init has just allowed; PassGates decides from here on.
  if (player) player->SetMovable(false);
}

bool RunStateFrog::PreAction(AIBehaviors& fsm) {
  const bool goesOn = RunState::PreAction(fsm);
  // Needed although the base has tested `player` too: the gates are passed even if `goesOn` is
  // false, and PassGates uses the pointer unchecked.
  if (!player) return false;
  ForEachPass(*this, [this](int32_t firstFrame) { PassGates(firstFrame); });
  return goesOn;
}

void RunStateFrog::PassGates(int32_t firstFrame) {
  // Gate frames count from the start of a pass: with `firstFrame` 30, a gate at frame 5 is reached
  // at frame 35.
  const auto isReached = [&](int32_t frame) { return IsFrameJustMatched(firstFrame + frame); };
  if (durationMove) {
    if (isReached(moveStartFrame)) player->SetMovable(true);
    if (isReached(moveEndFrame)) player->SetMovable(false);
  }
  // The windows share one switch, so their order counts. If one ends at frame 10 and the next in
  // the list starts at 10, rotation stays on; listed the other way round, it goes off.
  for (const DurationRotate& window : durationRotates) {
    if (isReached(window.rotateStartFrame)) player->SetRotable(true);
    if (isReached(window.rotateEndFrame)) player->SetRotable(false);
  }
}

void RunStateFrog::StateEnded(AIBehaviors& fsm) {
  RunState::StateEnded(fsm);
  // The state may end inside a window, before its end frame has turned rotation off.
  if (player) player->SetRotable(false);
}

}  // namespace battle
