// The inputs of all players for one tick; every client applies the same frames. Frames are pooled and keep
// the memory of their lists.
#pragma once

#include <span>

#include "core/ObjectPool.h"
#include "lockstep/loop/LockstepInput.h"

namespace battle {

class LockstepFrame final : public Vantorel::IPooledObject {
 public:
  struct PlayerInputs {
    int32_t playerID = 0;
    std::vector<LockstepInput> inputs;
  };
  // Limit of one player's inputs in a frame: the length of texts plus a weight for each value. Far more than
  // a match needs. Inputs beyond it are dropped when a frame is read, before it is recorded or played.
  static constexpr size_t kMostWeight = 64 * 1024;

  // An empty frame, for battles without a server. Main thread only.
  static LockstepFrame DefaultValue;

  int32_t frameID = 0;
  int32_t sendTime = 0;  // ms since frame 0 at the server
  std::vector<PlayerInputs> playerInputs;
  bool bSend = false;  // contains local inputs that were not sent yet

  void OnEnterPool() override;

  void Clear();
  // Clears one player's inputs; does nothing when `index` is out of range.
  void ClearInputs(size_t index);
  std::vector<LockstepInput>* GetInputs(size_t index);
  // Null outside a battle, or without an entry of the local player.
  PlayerInputs* GetSelfPlayer();
  // Adds an entry for the player when there is none.
  PlayerInputs& AddPlayerInput(int32_t playerID);

  // Replaces the input of the same key and event, else appends; true when it replaced.
  static bool UpdateInputs(std::vector<LockstepInput>& list, const LockstepInput& input);
  // Merges all inputs of `other` and takes its frame number.
  void UpdateInputs(const LockstepFrame& other);
  void UpdateInputsByPlayerID(int32_t playerID, std::span<const LockstepInput> list);
  static bool HasKey(std::span<const LockstepInput> list, BattleKeyType key);
  static bool IsEquals(std::span<const LockstepInput> list, const LockstepInput& input);
  void CopyFrom(const LockstepFrame& other);

  engine::Json ToJson() const;
  // Throws when the server's fields can't be read; the frame is unusable then. A player's unreadable or
  // excessive inputs are skipped, on every client alike, so that one faulty peer can't stop the battle for
  // all.
  void FromJson(const engine::Json& json);

 private:
  PlayerInputs& Append(int32_t playerID);
  void ReadPlayer(const engine::Json& player);
  void ReadInputs(const engine::Json& inputs, PlayerInputs& entry) const;

  std::vector<PlayerInputs> spare_;
};

}  // namespace battle
