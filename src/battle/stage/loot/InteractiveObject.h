// An object that players can use once, by the attack key while they stand before it. Every client tests all
// players; only the device's own player sees the tip.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/room/ports/StageParts.h"
#include "engine/LifeRef.h"

namespace battle {

class InteractiveObject : public StageMachine, public Interactive {
 public:
  static void Describe(engine::TypeBuilder<InteractiveObject>& type);

  float activeRadius = 5;
  // Largest angle in degrees between the object's forward direction and the direction to the player; 180 for
  // no limit.
  float activeAngle = 180;
  float tipHeightOffset = 0.1f;
  std::string interactionTip;

  bool interactOnce() const { return true; }
  bool available() const override { return !(interacted_ && interactOnce()); }
  bool IsReadyToInteract(Player&) const override { return true; }
  // Always calls `completed`; at once if the object is used up.
  void Interact(Player& player, std::function<void()> completed) override;
  // Shows the tip again if it is visible now, for a display that was loaded later.
  void ShowAgain() const;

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

  std::vector<engine::Ref<Player>> players_;  // copy of the player list, made in each tick
  std::vector<engine::LifeRef<Player>> offeredTo_;
  std::function<void()> onCompleted_;
  LFloat sqrActiveRadius_;
  LFloat cosActiveAngle_;
  bool interacted_ = false;
  bool isTipShown_ = false;
};

}  // namespace battle
