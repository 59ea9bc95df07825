// Something in the arena that players use once: while one stands before it, the attack key does. Every client
// tests all players; only the own one sees the tip.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/room/ports/StageParts.h"
#include "engine/LifeRef.h"

namespace battle {

class InteractiveObject : public StageMachine, public Interactive {
 public:
  static void Describe(engine::TypeBuilder<InteractiveObject>& type);

  float activeRadius = 5;
  float activeAngle = 180;  // degrees between its forward direction and the player; 180 for any
  float tipHeightOffset = 0.1f;
  std::string interactionTip;

  bool interactOnce() const { return true; }
  bool available() const override { return !(interacted_ && interactOnce()); }
  bool IsReadyToInteract(Player&) const override { return true; }
  // `completed` always comes, at once when it is used up.
  void Interact(Player& player, std::function<void()> completed) override;

  void OnFixedUpdate() override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  InteractiveObject() = default;
  virtual void OnInteracted(Player& /*player*/) { Complete(); }
  virtual void OnCompleted() {}
  void Complete();

 private:
  bool IsInReach(const Player& player) const;
  void Offer(Player& player);
  void Withdraw(Player& player);
  void WithdrawFromAll();
  void UpdateTip();

  std::vector<engine::Ref<Player>> players_;  // of the last tick
  std::vector<engine::LifeRef<Player>> offeredTo_;
  std::function<void()> onCompleted_;
  LFloat sqrActiveRadius_;
  LFloat cosActiveAngle_;
  bool interacted_ = false;
  bool isTipShown_ = false;
};

}  // namespace battle
