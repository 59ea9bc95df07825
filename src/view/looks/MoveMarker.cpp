/*
 * Keeps one marker object at the player's position plus the direction of movement. It is created
 * at the first movement and merely hidden while there is none.
 */
#include "view/looks/MoveMarker.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/Room.h"
#include "engine/Instantiate.h"

namespace battle {

void MoveMarker::Update() {
  Player* const self = Battlefield::current->GetSelfPlayer();
  // A missing or dead player gives a zero direction. The return below therefore also ensures that
  // `self` isn't null where the marker is placed.
  const engine::Vector3 direction =
      self && !self->isDead ? self->GetInputManager().onSelfMoveDir : engine::Vector3();
  const bool isShown = direction != engine::Vector3();
  if (marker_) marker_->SetActive(isShown);
  if (!isShown) return;
  if (!marker_) {
    const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
    if (!settings || !settings->playerOptions.moveDian) return;
    // When the marker has been destroyed with its room, the next movement creates another here.
    marker_ = &engine::Instantiate(*settings->playerOptions.moveDian,
                                   Room::current ? &Room::current->GetSceneRoot() : nullptr);
  }
  engine::Transform& place = marker_->GetTransform();
  place.SetPosition(self->GetTransform().GetPosition() + direction);
  place.SetRotation(engine::Quaternion::LookRotation(direction));
}

}  // namespace battle
