/*
 * Points an arrow at the feet of this device's player to the room's current goal. Each late frame
 * keeps the stored goal while it is valid, otherwise asks the room for one, and lets `Point` set
 * the pose and say whether the arrow should show. A change of visibility must wait until the hold
 * time since the last one is over.
 */
#include "interface/hud/arrows/MapIndicator.h"

#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "battle/stage/RoomCommandHandler.h"
#include "engine/World.h"
#include "launcher/identity/GameSettings.h"

namespace interface {

using battle::Battlefield;
using battle::CharacterFindMode;
using battle::FactionManager;
using battle::FightableCharacter;
using battle::Player;
using battle::Room;
using battle::RoomCommandHandler;
using engine::Vector3;

void MapIndicator::Describe(engine::TypeBuilder<MapIndicator>& type) {
  using Self = MapIndicator;
  type.Base<MapPointer>()
      .Fields<&Self::visDisToTarget, &Self::invisDisToTarget, &Self::invisDisToOpponent,
              &Self::visChangeInterval, &Self::ignoreHeight>();
}

void MapIndicator::Setup(Player*) {
  // Lets the next change of visibility happen without waiting for an interval left from before.
  nextVisChangeTime_ = 0;
}

void MapIndicator::OnCreated() {
  // The first child is the arrow. Without a child `indicator_` stays null and `OnLateFrame` does
  // nothing.
  if (GetTransform().GetChildCount() > 0) indicator_ = &GetTransform().GetChild(0);
}

void MapIndicator::OnLateFrame() {
  if (!indicator_) return;
  engine::SceneObject& arrow = indicator_->GetSceneObject();
  Player* const owner = Battlefield::current->GetSelfPlayer();
  // Without a player the arrow is hidden at once, regardless of the hold time.
  if (!owner) return arrow.SetActive(false);
  if (!IsTargetValid()) FindTarget();
  // Runs before the hold time is checked, so a visible arrow keeps turning and moving while its
  // visibility may not change yet.
  const bool wanted = targetPoint_ && Point(*owner);
  const double now = engine::Service<engine::World>().GetTime().now;
  // An arrow shown at 10 s with an interval of 2 can be hidden only after 12 s.
  if (wanted == arrow.IsActiveSelf() || now <= nextVisChangeTime_) return;
  arrow.SetActive(wanted);
  nextVisChangeTime_ = now + visChangeInterval;
}

bool MapIndicator::IsTargetValid() const {
  if (!targetPoint_ || !targetPoint_->GetSceneObject().IsActiveInHierarchy()) return false;
  // A goal that is a fighter lasts until its death, one with a command handler until that is
  // activated. A point with neither is never valid, so it is asked for again every frame.
  if (targetCharacter_) return !targetCharacter_->isDead;
  return targetHandler_ && !targetHandler_->isActivated();
}

void MapIndicator::FindTarget() {
  targetPoint_ = Room::current ? Room::current->GetIndicationPoint() : nullptr;
  targetCharacter_ = targetPoint_ ? targetPoint_->GetComponent<FightableCharacter>() : nullptr;
  targetHandler_ =
      targetPoint_ && !targetCharacter_ ? targetPoint_->GetComponent<RoomCommandHandler>() : nullptr;
}

bool MapIndicator::Point(Player& owner) const {
  const Room* const room = Room::current.Get();
  if (!owner.GetSceneObject().IsActiveInHierarchy() || !launcher::GameSettings::mapIndicator || !room ||
      !room->status.mapIndicatorEnabled || room->status.isBattleEnded)
    return false;
  const Vector3 from = owner.GetTransform().GetPosition();
  Vector3 way = targetPoint_->GetPosition() - from;
  // Measured before the height is removed: a goal straight above the player still counts as far
  // away, although the arrow stays horizontal.
  const float squared = way.SquaredLength();
  if (ignoreHeight) way.y = 0;
  // A way of length 0 has no direction to look along, so the arrow then takes the player's.
  const Vector3 forward = way.SquaredLength() > 0 ? way : owner.GetTransform().GetForward();
  indicator_->SetRotation(engine::Quaternion::LookRotation(forward));
  indicator_->SetPosition(from);
  if (squared < invisDisToTarget * invisDisToTarget) return false;
  const bool isThreatened = FactionManager::Instance->FindOpponent(&owner, {}, invisDisToOpponent,
                                                                   CharacterFindMode::Closest) != nullptr;
  return !isThreatened && squared >= visDisToTarget * visDisToTarget;
}

}  // namespace interface
