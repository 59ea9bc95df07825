#include "battle/fighters/InputManager.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {
namespace {

void Queue(BattleKeyType key, BattleKeyState state, const LVector3& dir, LFloat storage) {
  if (LockstepManager::Instance) LockstepManager::Instance->AddInput(key, state, dir, storage);
}

std::string_view NameOf(BattleKeyState state) {
  constexpr std::string_view kNames[] = {"KeyNone", "KeyDown", "KeyUp"};
  return kNames[static_cast<size_t>(state)];
}

}  // namespace

InputManager::InputManager() {
  ClearBattleKeys();
}

// ---- This device's controls

void InputManager::OnBattleKey(BattleKeyType key, BattleKeyState state, const LVector3& dir, LFloat storage) {
  Queue(key, state, dir, storage);
}

// A stick let go before its direction was confirmed must still send its zero, so the last queued value counts
// too.
void InputManager::MoveDir(const LVector3& dir) {
  if (dir == moveDir && dir == queuedMoveDir) return;
  queuedMoveDir = dir;
  Queue(BattleKeyType::ChangeDir, BattleKeyState::KeyNone, dir, LFloat::zero);
}

void InputManager::SkillAxis(const LVector3& axis) {
  if (axis == skillAxis && axis == queuedSkillAxis) return;
  queuedSkillAxis = axis;
  Queue(BattleKeyType::SkillAxis, BattleKeyState::KeyNone, axis, LFloat::zero);
}

// ---- Ticks

void InputManager::ApplyInputs(std::span<const LockstepInput> inputs, int32_t playerID) {
  for (const LockstepInput& input : inputs) {
    if (Index(input.key) >= keyStates.size()) {
      engine::Log::Error("Player {0} sent an unknown key: {1}", playerID, static_cast<int32_t>(input.key));
      continue;
    }
    if (input.key == BattleKeyType::SkillAxis) {
      skillAxis = input.dir;
      continue;
    }
    if (input.key == BattleKeyType::ChangeDir) {
      moveDir = input.dir;
      continue;
    }
    keyStates[Index(input.key)] = input.state;
    if (input.key != BattleKeyType::Attack) continue;
    attackAxis = input.dir;
    if (input.state == BattleKeyState::KeyUp) storageValue = input.storageValue;
    // An aimed or charged attack lets go of the locked opponent.
    if (storageValue > LFloat::zero || attackAxis != LVector3::zero) {
      if (Player* const player = World::Get().GetPlayer(playerID)) player->lockedOpponent(nullptr);
    }
  }
}

void InputManager::ClearBattleKeys() {
  ++doClearKeyTimes;
  keyStates.fill(BattleKeyState::KeyNone);
  onSelfMoveDir = {};
}

void InputManager::Reset() {
  *this = InputManager();
}

LVector3 InputManager::SkillDir() const {
  return skillAxis.normalized();
}

void InputManager::Dump(engine::JsonObject& json) const {
  std::string states;
  for (const BattleKeyState state : keyStates) {
    if (!states.empty()) states += '|';
    states += NameOf(state);
  }
  json.Set("inputs", states);
  json.Set("inputs.dir.x", moveDir.x.RawValue());
  json.Set("inputs.dir.z", moveDir.z.RawValue());
  json.Set("doClearKeyTimes", doClearKeyTimes);
}

}  // namespace battle
