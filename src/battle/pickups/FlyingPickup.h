// What foods and weapons on the ground share: they fall out in an arc, watch for the nearest player who may
// take them and fly to that player. Every client sees the same, tick by tick.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Pickup.h"
#include "battle/pickups/LootArc.h"
#include "battle/pickups/PickupFlight.h"
#include "core/Messenger.h"
#include "engine/LifeRef.h"

namespace battle {

// On the ground plane, the edge included. `sqrDistance` is 0 for one who stands on the centre, who is always
// inside.
bool IsInCircle(const LVector3& center, const Player* player, LFloat radius, LFloat& sqrDistance);

class FlyingPickup : public Pickup {
 public:
  static void Describe(engine::TypeBuilder<FlyingPickup>& type);

  LFloat detectionRadius = LFloat::one;
  bool isPlayerDetected = false;
  engine::LifeRef<Player> pickingTarget;
  bool isPicked = false;
  bool isDropItem = false;  // somebody dropped it
  engine::LifeRef<Character> dropCha;
  bool isRelease = false;

  bool IsValid() const override { return GetNetWorkID() != 0 && GetSceneObject().IsActiveInHierarchy(); }

 protected:
  FlyingPickup() = default;

  // Anew, with two draws.
  void ResetPicking();
  // Above where it was dropped, with three draws.
  void SetBornPosition();
  bool IsFalling() const { return !dropBornFinished_; }
  void Fall();

  // The nearest living one inside; the first of the room's list among equals.
  Player* GetInTriggerPlayer(LFloat radius, bool usePlayerEnhance);
  // Told of each player tested.
  virtual void OnTested(const Player& /*player*/, LFloat /*radius*/, LFloat /*sqrDistance*/) {}
  // A step towards the target; true once it is there.
  bool Fly(const Player& target);

  // Back into the pool of that key, out of the simulation.
  void Leave(std::string_view poolKey);

 private:
  LootArc arc_;
  LFloat y_;  // height above the world's zero, which ends the fall
  PickupFlight flight_;
  bool dropBornFinished_ = false;
};

}  // namespace battle
