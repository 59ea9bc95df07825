#include "interface/lobby/UIAvatarTransform.h"

#include "battle/fighters/Character.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/World.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/states/AIBehaviors.h"

namespace interface {

namespace {

constexpr float kTickSeconds = 0.05f;

// Returns whether a battle is loading or running. Then the character must not be simulated outside the
// battle's ticks, as the clients would get different results.
bool IsBattleAhead() {
  const battle::Battlefield& world = *battle::Battlefield::current;
  const bool isOver = world.isBattleEnded() || battle::IsMatchOver();
  return battle::battleValues.onBattleReady == 1 || (world.IsInBattleRoom() && !isOver);
}

}  // namespace

void UIAvatarTransform::Describe(engine::TypeBuilder<UIAvatarTransform>& type) {
  type.Base<Component>();
}

void UIAvatarTransform::OnFixedStep() {
  if (IsBattleAhead()) return;
  sinceTick_ += engine::Service<engine::World>().GetTime().fixedDelta;
  if (sinceTick_ < kTickSeconds) return;
  sinceTick_ -= kTickSeconds;
  if (auto* const character = GetComponent<battle::Character>()) {
    character->OnFixedUpdate();
  } else if (auto* const machine = GetComponent<battle::AIBehaviors>()) {
    machine->OnFixedUpdate();
  }
}

}  // namespace interface
