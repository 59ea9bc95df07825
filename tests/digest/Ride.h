// Lets one player ride on another. As in matches, the room doesn't know the rider meanwhile.
#pragma once

#include "battle/actors/CharacterCustomization.h"
#include "battle/room/Room.h"

namespace digest {

// A ride lasts from the constructor to End. Only the rider tells whether it is under way, as the
// mount stays set afterwards.
class Ride {
 public:
  Ride() = default;
  Ride(battle::Player& mount, battle::Player& rider) : mount(&mount), rider(&rider) {
    auto& model = *mount.GetComponent<battle::CharacterCustomization>();
    // The saddle is made once for each model and used again for later rides.
    if (!model.playerOfMountRoot) {
      model.playerOfMountRoot =
          &engine::Service<engine::World>().CreateObject("Saddle", &mount.GetTransform()).GetTransform();
    }
    rider.GetComponent<battle::CharacterCustomization>()->CallMount();
    mount.isMount = true;
    battle::Room::current->RemoveCharacter(rider);
    model.SetPlayerPosInMount(rider.GetSceneObject());
  }
  explicit operator bool() const { return static_cast<bool>(rider); }

  void End() {
    // Needs a ride under way, because the rider is used without a check. Clearing the member first
    // marks the ride as over.
    const engine::Ref<battle::Player> player = std::exchange(rider, nullptr);
    player->GetTransform().SetParent(mount->GetTransform().GetParent());
    battle::Room::current->AddCharacter(*player);
    for (const auto& one : {player, mount}) one->GetComponent<battle::CharacterCustomization>()->MountDead();
    // The rider gets down where the mount stands now, not where he got on.
    player->moveAgent()->TeleportAnyway(mount->transform3D()->position());
    // A ride may end because the mount has no health left, so it gets all of it back.
    mount->ChangeHP(mount->maxHP(), nullptr, battle::ChangeStatus::None);
  }

  engine::Ref<battle::Player> mount, rider;
};

}  // namespace digest
