/*
 * Collects requests to walk until the end of the frame, then frees the player from its current
 * orders and broadcasts the NPC's name.
 */
#include "interface/lobby/UIMoveToNpc.h"

#include "battle/fighters/Player.h"
#include "battle/room/Room.h"
#include "core/MessengerEvents.h"
#include "engine/ui/input/Button.h"

namespace interface {

void UIMoveToNpc::Describe(engine::TypeBuilder<UIMoveToNpc>& type) {
  using Self = UIMoveToNpc;
  type.Base<Component>();
  type.Fields<&Self::npcName, &Self::enableUIName, &Self::autoBindButton>();
  type.Properties<&Self::npcName, &Self::enableUIName, &Self::autoBindButton>();
  type.Methods<&Self::Run, &Self::RunImmediately>();
}

void UIMoveToNpc::OnCreated() {
  auto* const button = autoBindButton ? GetComponent<engine::ui::Button>() : nullptr;
  if (button) Listen(button->onClick, &UIMoveToNpc::Run);
}

void UIMoveToNpc::OnLateFrame() {
  // Clear the flag first: if a listener calls `Run` during the broadcast, the flag then stays set
  // for a later frame.
  if (std::exchange(isDirty_, false)) RunImmediately();
}

void UIMoveToNpc::RunImmediately() {
  battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
  // Without a living player only this step is skipped; the message still goes out.
  if (self && !self->isDead) {
    battle::Room::WarnOutsideTick("UIMoveToNpc", "Run");
    self->orders.Drop();
    self->ChangeToIdleState(false);
  }
  core::Messenger::Broadcast(MessengerEvents::ON_MOVE_TO_NPC, enableUIName, npcName);
}

}  // namespace interface
