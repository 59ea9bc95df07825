// Base of food and weapons on the ground: they fall in an arc, find the nearest player who may take them and
// fly to that player. All clients compute the same movement in each tick.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Pickup.h"
#include "battle/pickups/LootArc.h"
#include "battle/pickups/PickupFlight.h"
#include "core/Messenger.h"
#include "engine/LifeRef.h"

namespace battle {

// Tests on the ground plane; the edge counts as inside. For a player exactly on the centre the result is true
// for any radius, and `sqrDistance` is 0.
bool IsInCircle(const LVector3& center, const Player* player, LFloat radius, LFloat& sqrDistance);

class FlyingPickup : public Pickup {
 public:
  static void Describe(engine::TypeBuilder<FlyingPickup>& type);

  LFloat detectionRadius = LFloat::one;
  bool isPlayerDetected = false;
  engine::LifeRef<Player> pickingTarget;
  bool isPicked = false;
  bool isDropItem = false;  // a character dropped the pickup
  engine::LifeRef<Character> dropCha;
  bool isRelease = false;

  bool IsValid() const override { return GetNetWorkID() != 0 && GetSceneObject().IsActiveInHierarchy(); }

 protected:
  FlyingPickup() = default;

  // Draws two random numbers.
  void BeginFlight() { flight_.Begin(); }
  // Lifts the pickup to where its fall begins. Draws three random numbers.
  void SetBornPosition();
  bool IsFalling() const { return !dropBornFinished_; }
  void Fall();

  // The nearest living player within `radius`, or null; at equal distance, the first one in the room's list.
  // With `usePlayerEnhance`, the radius grows by each player's own bonus. The player `preferredID` comes
  // before nearer ones; 0 for none.
  Player* GetInTriggerPlayer(LFloat radius, bool usePlayerEnhance, int32_t preferredID = 0);
  // Called for each player that `GetInTriggerPlayer` tests.
  virtual void OnTested(const Player& /*player*/, LFloat /*radius*/, LFloat /*sqrDistance*/) {}
  // Moves one step towards the target; true on arrival.
  bool Fly(const Player& target);

  // Leaves the simulation and returns to the pool `poolKey`.
  void Leave(std::string_view poolKey);

 private:
  LootArc arc_;
  LFloat y_;  // world height; the fall ends at 0
  PickupFlight flight_;
  bool dropBornFinished_ = false;
};

}  // namespace battle
