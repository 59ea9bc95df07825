// The battle input of one player. What the simulation reads changes only with the confirmed inputs of a
// frame; the sticks and buttons of this device merely queue inputs for a coming one.
#pragma once

#include <array>
#include <bitset>
#include <span>

#include "battle/fighters/AttackPress.h"
#include "engine/GeometryTypes.h"
#include "engine/JsonValue.h"
#include "lockstep/loop/LockstepInput.h"
#include "math/LVector3.h"

namespace battle {

class InputManager {
 public:
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;
  struct KeyStates {
    std::array<BattleKeyState, static_cast<size_t>(BattleKeyType::KeyCount)> states{};
    AttackPress attack;
  };

  InputManager();

  // Called by this device's controls. They queue inputs for a coming frame; the state below doesn't change
  // yet.
  void OnBattleKey(BattleKeyType key, BattleKeyState state, const LVector3& dir, LFloat storage);
  void MoveDir(const LVector3& dir);
  void SkillAxis(const LVector3& axis);
  static BattleKeyState GetBattleKeyState(bool isPressed) {
    return isPressed ? BattleKeyState::KeyDown : BattleKeyState::KeyUp;
  }
  // For display only: the stick's raw axis, and its direction in the world as seen by the camera.
  engine::Vector2 moveAxis;
  engine::Vector3 onSelfMoveDir;

  // Applies the confirmed inputs of a tick, which are the same on every client.
  void ApplyInputs(std::span<const LockstepInput> inputs, int32_t playerID);
  // Sets a key without sending an input, for instance to clear a press that was handled.
  void SetBattleKey(BattleKeyType key, BattleKeyState state) { keys_.states[Index(key)] = state; }
  void OnBattleKeyLocal(BattleKeyType key, BattleKeyState state) { SetBattleKey(key, state); }
  // For a lock: releases all keys, and ends the present touch of the attack button.
  void ClearBattleKeys();
  // For a player with new data: releases all keys, but a touch that hasn't attacked yet still attacks when it
  // ends.
  void ReleaseKeys();
  // Clears the attack and the skill that were released but haven't begun. Call it after a lock, too, or they
  // would begin by themselves.
  void DropTaps();
  AttackPress& GetAttackPress() { return keys_.attack; }
  const AttackPress& GetAttackPress() const { return keys_.attack; }
  // Call when the player holds another weapon or has another body. Clears the attack key if that ends its
  // touch.
  void OnChangeWeapon();
  // Call when the player receives a weapon, for either hand.
  void OnNewWeapon();

  // Triggers that share a released key: one whose conditions don't hold leaves the key to the others of this
  // tick, and one whose frames haven't come yet lets the key wait for them.
  void LeaveTap(BattleKeyType key) { leftTaps_.set(Index(key)); }
  void AwaitTap(BattleKeyType key) { awaitedTaps_.set(Index(key)); }
  // Call in each tick when all triggers were tested. Clears the keys that were left and that no trigger
  // awaits.
  void EndTick();

  bool IsBattkeKeyInState(BattleKeyType key, BattleKeyState state) const {
    return keys_.states[Index(key)] == state;
  }
  bool IsBattleKeyDown(BattleKeyType key) const { return IsBattkeKeyInState(key, BattleKeyState::KeyDown); }
  bool IsBattleKeyUp(BattleKeyType key) const { return IsBattkeKeyInState(key, BattleKeyState::KeyUp); }
  // Whether the attack key is held and may begin something.
  bool IsAttackHeld() const {
    return IsBattleKeyDown(BattleKeyType::Attack) && keys_.attack.AttacksWhileHeld();
  }
  bool IsDirectionArrowDown() const { return IsBattleKeyDown(BattleKeyType::Move); }
  const LVector3& MoveDir() const { return moveDir_; }
  const LVector3& SkillAxis() const { return skillAxis_; }
  LVector3 SkillDir() const;
  const LVector3& AttackAxis() const { return attackAxis_; }
  LFloat StorageValue() const { return storageValue_; }

  // Restore saved inputs, for instance when a player's object is replaced by that of a mount.
  void SetRawMoveDir(const LVector3& dir) { moveDir_ = dir; }
  void SetSkillAxis(const LVector3& axis) { skillAxis_ = axis; }
  KeyStates GetBattleKeyStates() const { return keys_; }
  void SetBattleKeyStates(const KeyStates& states) { keys_ = states; }

  void Dump(engine::JsonObject& json) const;

 private:
  static size_t Index(BattleKeyType key) { return static_cast<size_t>(key); }

  LVector3 moveDir_;
  LVector3 skillAxis_;
  LVector3 attackAxis_;
  LFloat storageValue_;
  KeyStates keys_;
  std::bitset<static_cast<size_t>(BattleKeyType::KeyCount)> leftTaps_, awaitedTaps_;
  int32_t doClearKeyTimes_ = 0;
  // The last queued values, which a frame may not have confirmed yet.
  LVector3 queuedMoveDir_;
  LVector3 queuedSkillAxis_;
};

}  // namespace battle
