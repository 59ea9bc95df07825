// The battle of the sample content: the scene's bodies, stepped by the lockstep loop. After each tick it
// reports what every client must agree on, as one number.
#pragma once

#include "app/battle/Body.h"

namespace app {

class SampleBattle final : public engine::Component, public battle::Battle {
 public:
  static void Describe(engine::TypeBuilder<SampleBattle>& type);

  int32_t length = 400;  // in ticks

  // Gets each tick's number and the hash of its outcome.
  static inline engine::Event<int32_t, uint64_t> OnTick;
  // Raised after the last tick, outside of it.
  static inline engine::Event<> OnEnd;

  // Starts the stage as the given player; scripts call it once the connection stands.
  void Begin(int32_t selfPlayerID);
  // Goes on after the connection was lost and is back.
  void Resume();

  // The bodies that people steer.
  std::vector<engine::Ref<Body>> GetPlayers() const;

  int32_t GetRealPlayerCount() const override;
  bool ApplyInputs(int32_t playerID, std::span<const battle::LockstepInput> inputs) override;
  void OnFixedUpdate() override {}
  void GetObjects(battle::BattleList list, std::vector<battle::BattleObjectRef>& objects) const override;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Body* FindPlayer(int32_t playerID) const;

  std::vector<engine::Ref<Body>> bodies_;  // in the order of their names
  bool over_ = false;
};

}  // namespace app
