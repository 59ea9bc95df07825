// An arrow at the feet of this device's player that points to the room's next goal. Hidden near the goal and
// while an opponent is near.
#pragma once

#include "battle/room/ports/Shows.h"
#include "engine/LifeRef.h"

namespace battle {
class FightableCharacter;
class RoomCommandHandler;
}  // namespace battle

namespace interface {

class MapIndicator final : public battle::MapPointer {
 public:
  static void Describe(engine::TypeBuilder<MapIndicator>& type);

  float visDisToTarget = 10;     // the arrow appears when the goal is further away than this
  float invisDisToTarget = 8;    // the arrow disappears when the goal is nearer than this
  float invisDisToOpponent = 5;  // the arrow also disappears when an opponent is nearer than this
  float visChangeInterval = 2;   // seconds for which the arrow at least stays visible or hidden
  bool ignoreHeight = true;      // keeps the arrow horizontal

  void Setup(battle::Player* player) override;
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool IsTargetValid() const;
  void FindTarget();
  // Turns the arrow towards the goal. Returns whether the arrow should be visible.
  bool Point(battle::Player& owner) const;

  engine::Ref<engine::Transform> indicator_;
  engine::Ref<engine::Transform> targetPoint_;
  engine::LifeRef<battle::FightableCharacter> targetCharacter_;
  engine::Ref<battle::RoomCommandHandler> targetHandler_;
  double nextVisChangeTime_ = 0;
};

}  // namespace interface
