// An arrow at the feet of this device's player that shows the way to the room's next goal, while that is far
// away and no opponent is near.
#pragma once

#include "battle/room/ports/Shows.h"
#include "engine/SceneObject.h"

namespace battle {
class FightableCharacter;
class RoomCommandHandler;
}  // namespace battle

namespace interface {

class MapIndicator final : public battle::MapPointer {
 public:
  static void Describe(engine::TypeBuilder<MapIndicator>& type);

  float visDisToTarget = 10;     // shown from here on,
  float invisDisToTarget = 8;    // never nearer than this,
  float invisDisToOpponent = 5;  // nor with an opponent so near
  float visChangeInterval = 2;   // seconds from one change to the next
  bool ignoreHeight = true;      // points along the ground

  void Setup(battle::Player* player) override;
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool IsTargetValid() const;
  void FindTarget();
  // Places the arrow, and tells whether it should be seen.
  bool Point(battle::Player& owner) const;

  engine::Ref<engine::Transform> indicator_;
  engine::Ref<engine::Transform> targetPoint_;
  engine::Ref<battle::FightableCharacter> targetCharacter_;
  engine::Ref<battle::RoomCommandHandler> targetHandler_;
  double nextVisChangeTime_ = 0;
};

}  // namespace interface
