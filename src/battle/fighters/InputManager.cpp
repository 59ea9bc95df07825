#include "battle/fighters/InputManager.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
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
  ReleaseKeys();
}

// ---- This device's controls

void InputManager::OnBattleKey(BattleKeyType key, BattleKeyState state, const LVector3& dir, LFloat storage) {
  Queue(key, state, dir, storage);
}

// Compares with the last queued direction, too. Otherwise a stick that is released before a frame has
// confirmed its direction would not send its return to zero.
void InputManager::MoveDir(const LVector3& dir) {
  if (dir == moveDir_ && dir == queuedMoveDir_) return;
  queuedMoveDir_ = dir;
  Queue(BattleKeyType::ChangeDir, BattleKeyState::KeyNone, dir, LFloat::zero);
}

void InputManager::SkillAxis(const LVector3& axis) {
  if (axis == skillAxis_ && axis == queuedSkillAxis_) return;
  queuedSkillAxis_ = axis;
  Queue(BattleKeyType::SkillAxis, BattleKeyState::KeyNone, axis, LFloat::zero);
}

// ---- Ticks

void InputManager::ApplyInputs(std::span<const LockstepInput> inputs, int32_t playerID) {
  for (const LockstepInput& input : inputs) {
    if (Index(input.key) >= keys_.states.size()) {
      engine::Log::Error("Player {0} sent an unknown key: {1}", playerID, static_cast<int32_t>(input.key));
      continue;
    }
    if (input.key == BattleKeyType::SkillAxis) {
      skillAxis_ = input.dir;
      continue;
    }
    if (input.key == BattleKeyType::ChangeDir) {
      moveDir_ = input.dir;
      continue;
    }
    const bool isAttack = input.key == BattleKeyType::Attack;
    const bool isTaken = !isAttack || keys_.attack.Apply(input.state);
    if (isTaken) SetBattleKey(input.key, input.state);
    // A press that waits after a lock already aims.
    if (!isAttack || (!isTaken && !keys_.attack.IsWaiting())) continue;
    attackAxis_ = input.dir;
    if (input.state == BattleKeyState::KeyUp) storageValue_ = input.storageValue;
    // An aimed or charged attack lets go of the locked opponent.
    if (storageValue_ > LFloat::zero || attackAxis_ != LVector3::zero) {
      if (Player* const player = Battlefield::current->GetPlayer(playerID)) player->lockedOpponent(nullptr);
    }
  }
}

void InputManager::ClearBattleKeys() {
  keys_.attack.OnLock();
  DropTaps();
  ReleaseKeys();
}

// Keeps the keys that were released in this tick: a running character stops only when its state reads the
// release of the move key.
void InputManager::ReleaseKeys() {
  ++doClearKeyTimes_;
  // A stick that is still held will send its key again, as all keys are released here. LockstepManager must
  // forget the keys it has sent, or it would skip this one as unchanged.
  if (LockstepManager::Instance) LockstepManager::Instance->ForgetSentKeys();
  std::ranges::replace(keys_.states, BattleKeyState::KeyDown, BattleKeyState::KeyNone);
  onSelfMoveDir = {};
}

void InputManager::DropTaps() {
  for (const BattleKeyType key : {BattleKeyType::Attack, BattleKeyType::Skill}) {
    if (IsBattleKeyUp(key)) SetBattleKey(key, BattleKeyState::KeyNone);
  }
}

void InputManager::OnChangeWeapon() {
  if (keys_.attack.OnChangeWeapon()) SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyNone);
}

void InputManager::OnNewWeapon() {
  if (keys_.attack.OnNewWeapon()) SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyNone);
}

void InputManager::EndTick() {
  if (keys_.attack.OnTick()) SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
  const auto ended = leftTaps_ & ~awaitedTaps_;
  for (size_t key = 0; ended.any() && key < ended.size(); ++key) {
    if (ended[key] && keys_.states[key] == BattleKeyState::KeyUp) keys_.states[key] = BattleKeyState::KeyNone;
  }
  leftTaps_.reset();
  awaitedTaps_.reset();
}

LVector3 InputManager::SkillDir() const {
  return skillAxis_.normalized();
}

void InputManager::Dump(engine::JsonObject& json) const {
  std::string states;
  for (const BattleKeyState state : keys_.states) {
    if (!states.empty()) states += '|';
    states += NameOf(state);
  }
  json.Set("inputs", states);
  json.Set("inputs.dir.x", moveDir_.x.RawValue());
  json.Set("inputs.dir.z", moveDir_.z.RawValue());
  json.Set("doClearKeyTimes", doClearKeyTimes_);
}

}  // namespace battle
