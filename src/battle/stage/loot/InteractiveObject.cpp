/*
 * Offers the object to living players in reach, takes the offer back when they leave or die, and
 * runs the use itself. Each tick compares the player list with offeredTo_; Offer and Withdraw
 * change both that list and the player's registration. Interact stores the caller's callback,
 * marks the object as used and calls OnInteracted, and the use ends when Complete or OnDisabled
 * runs the callback. The tip is derived from offeredTo_, so UpdateTip has to follow changes to
 * that list.
 */
#include "battle/stage/loot/InteractiveObject.h"

#include "battle/fighters/ports/Battlefield.h"
#include "collision/ColliderLookup.h"
#include "collision/SimulatedPose.h"
#include "core/MathHelper.h"
#include "core/MessengerEvents.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using core::Messenger;
using Lockstep::Collision::SimulatedPose;
using Lockstep::Math::MathHelper;

void InteractiveObject::Describe(engine::TypeBuilder<InteractiveObject>& type) {
  using Self = InteractiveObject;
  type.Base<StageMachine>().Fields<&Self::activeRadius, &Self::activeAngle, &Self::tipHeightOffset>();
}

void InteractiveObject::OnCreated() {
  // Both limits are computed once, so later changes of activeRadius or activeAngle have no effect.
  // A radius of 5 gives 25, and an angle of 60 gives a cosine of 0.5.
  const LFloat radius(activeRadius);
  sqrActiveRadius_ = radius * radius;
  cosActiveAngle_ = activeAngle >= 180 ? LFloat::negOne : MathHelper::CosDegree(LFloat(activeAngle));
  Messenger::Broadcast(MessengerEvents::ON_ADD_TIP_TEXT, &GetSceneObject(),
                       &UtilEx::GetFloatingPivot(GetTransform(), "HudTextPivot", tipHeightOffset));
}

// Takes back the offer to all players. If a player is using the object, reports the use as completed, or the
// player would wait forever.
void InteractiveObject::OnDisabled() {
  WithdrawFromAll();
  if (const auto completed = std::exchange(onCompleted_, {})) completed();
}

void InteractiveObject::OnDestroyed() {
  Messenger::Broadcast(MessengerEvents::ON_REMOVE_TIP_TEXT, &GetSceneObject());
}

// ---- Players in reach

void InteractiveObject::OnFixedUpdate() {
  if (!available()) return;
  players_ = Battlefield::current->GetRealPlayers();
  // Forget players who left the battle.
  std::erase_if(offeredTo_, [&](const auto& player) {
    return !player || std::ranges::find(players_, player.Get()) == players_.end();
  });
  for (const auto& player : players_) {
    if (!player) continue;
    const bool isOffered = std::ranges::find(offeredTo_, player.Get()) != offeredTo_.end();
    const bool isInReach = !player->isDead && IsInReach(*player);
    if (isInReach && !isOffered) Offer(*player);
    if (!isInReach && isOffered) Withdraw(*player);
  }
  UpdateTip();
}

bool InteractiveObject::IsInReach(const Player& player) const {
  const SimulatedPose place(GetTransform());
  const LVector3 way = player.transform3D()->position() - place.GetPosition();
  if (way.sqrMagnitude() > sqrActiveRadius_) return false;
  if (cosActiveAngle_ <= LFloat::negOne) return true;
  // The cosine falls as the angle grows, hence >=. With a limit of 60 degrees, a player at 45
  // gives about 0.71 and passes 0.5; one at 90 gives 0 and fails.
  return LVector3::Dot(place.GetForward(), way.normalized()) >= cosActiveAngle_;
}

void InteractiveObject::Offer(Player& player) {
  // Recorded first, so later ticks count the player as offered, whatever the guarded call does.
  offeredTo_.emplace_back(&player);
  GuardStep(*this, [&] { player.RegisterInteractiveObject(PartRef<Interactive>(*this)); });
}

void InteractiveObject::Withdraw(Player& player) {
  std::erase(offeredTo_, &player);
  GuardStep(*this, [&] { player.UnregisterInteractiveObject(PartRef<Interactive>(*this)); });
}

void InteractiveObject::WithdrawFromAll() {
  // Loops over a copy because Withdraw erases from offeredTo_.
  for (const auto& player : std::vector(offeredTo_)) {
    if (player) Withdraw(*player);
  }
  offeredTo_.clear();
  UpdateTip();
}

// Shows the tip while the object is offered to this device's player.
void InteractiveObject::UpdateTip() {
  const bool shown =
      std::ranges::any_of(offeredTo_, [](const auto& player) { return player && player->isSelf(); });
  // OnFixedUpdate gets here in each tick while the object is available; only a change is
  // broadcast.
  if (std::exchange(isTipShown_, shown) == shown) return;
  Messenger::Broadcast(MessengerEvents::ON_SHOW_TIP_TEXT, &GetSceneObject(), shown,
                       shown ? interactionTip : std::string());
}

void InteractiveObject::ShowAgain() const {
  if (isTipShown_)
    Messenger::Broadcast(MessengerEvents::ON_SHOW_TIP_TEXT, &GetSceneObject(), true, interactionTip);
}

// ---- Use

void InteractiveObject::Interact(Player& player, std::function<void()> completed) {
  if (!available()) return completed();
  // Must be stored before OnInteracted, whose default calls Complete at once.
  onCompleted_ = std::move(completed);
  interacted_ = true;
  OnInteracted(player);
  if (!available()) WithdrawFromAll();
}

void InteractiveObject::Complete() {
  OnCompleted();
  // Emptied before the call, so a later OnDisabled can't report the same use twice.
  if (const auto completed = std::exchange(onCompleted_, {})) completed();
}

}  // namespace battle
