// The unit that every client applies identically: the inputs of all players for one tick.
// Frames are used over and over, and keep the memory of their lists.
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
  // Of all that one player may put into a frame: texts by their length, and each value. It is far more than a
  // match needs. Weighed is what was read, so that a recording keeps exactly what was played.
  static constexpr size_t kMostWeight = 64 * 1024;

  // Without inputs, for battles that wait for nobody. Main thread only.
  static LockstepFrame DefaultValue;

  int32_t frameID = 0;
  int32_t sendTime = 0;  // ms since frame 0 at the server
  std::vector<PlayerInputs> playerInputs;
  bool bSend = false;  // holds local inputs that nobody got yet

  void OnEnterPool() override;

  void Clear();
  // Of one entry; nothing when the frame has none.
  void ClearInputs(size_t index);
  std::vector<LockstepInput>* GetInputs(size_t index);
  // Null outside a battle, or without an entry of the local player.
  PlayerInputs* GetSelfPlayer();
  // The player's entry, made when there is none.
  PlayerInputs& AddPlayerInput(int32_t playerID);

  // Replaces the input of the same key and event, else appends; true when it replaced.
  static bool UpdateInputs(std::vector<LockstepInput>& list, const LockstepInput& input);
  // Merges all of the other frame's inputs and takes over its number.
  void UpdateInputs(const LockstepFrame& other);
  void UpdateInputsByPlayerID(int32_t playerID, std::span<const LockstepInput> list);
  static bool IsEquals(std::span<const LockstepInput> list, const LockstepInput& input);
  void CopyFrom(const LockstepFrame& other);

  engine::Json ToJson() const;
  // Throws when the server's part of it can't be read; the frame is then of no use. What of a player can't be
  // read or is too much is left out, as on every other client: one faulty peer must not stop the battle for
  // all.
  void FromJson(const engine::Json& json);

 private:
  PlayerInputs& Append(int32_t playerID);
  void ReadPlayer(const engine::Json& player);
  void ReadInputs(const engine::Json& inputs, PlayerInputs& entry) const;

  std::vector<PlayerInputs> spare_;
};

}  // namespace battle
