/*
 * Finds in each fixed tick which living players stand within reach of a capture point and
 * broadcasts the resulting faction. `GetInTriggerPlayer` updates the list of occupants, and
 * `ResultFaction` turns that list into one message. `held_` is shared by all capture points, so
 * that one of them can tell that another made the last broadcast. Effects go the other way: the
 * static methods of `CaptureManager` pass script calls on to the current capture point, where
 * `Show` keeps at most one lasting effect.
 */
#include "battle/room/CaptureCenter.h"

#include "battle/room/Room.h"
#include "core/FixedPointFields.h"
#include "core/MessengerEvents.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void CaptureCenter::OnCreated() {
  transform3D_ = GetComponent<VTTransform>();
}

void CaptureCenter::OnEnabled() {
  if (Room::current) Room::current->AddCaptureCenter(*this);
}

// ---- Occupation

void CaptureCenter::OnFixedUpdate() {
  if (!transform3D_) return;
  const bool changed = GetInTriggerPlayer();
  // Broadcast also without a change here if `held_` doesn't match this capture point: the last broadcast then
  // came from another one.
  if (changed || held_ != (enterPlayers_.empty() ? nullptr : this)) ResultFaction();
}

void CaptureCenter::FreeHidden() {
  if (!held_ || held_->IsActiveAndEnabled()) return;
  // Needs a reference of its own, as `ResultFaction` sets `held_` to null.
  CaptureCenter& hidden = *held_;
  // With an empty list the broadcast says faction 0. Players still standing there count as
  // entering anew once the point is enabled again.
  hidden.enterPlayers_.clear();
  hidden.ResultFaction();
}

bool CaptureCenter::GetInTriggerPlayer() {
  // Players who left the battle no longer count.
  bool changed = std::erase_if(enterPlayers_, [](const auto& entry) {
                   return !Battlefield::current->GetPlayer(entry.playerID);
                 }) > 0;
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    LFloat sqrDistance;
    const LFloat radius = player->GetAdjustedFoodPickRadius(detectionRadius);
    const bool inside =
        !player->isDead && IsInCircle(transform3D_->position(), player.Get(), radius, sqrDistance);
    const auto found = std::ranges::find(enterPlayers_, player->playerID(), &Occupant::playerID);
    // The list already agrees. A player who stays inside thus keeps the faction recorded on
    // entering, while one who dies counts as outside and is removed below.
    if (inside == (found != enterPlayers_.end())) continue;
    changed = true;
    if (inside) {
      enterPlayers_.push_back({player->playerID(), player->faction()});
    } else {
      enterPlayers_.erase(found);
    }
  }
  return changed;
}

// Compares each occupant's faction with the result so far, which starts at 0. Factions 1, 1 make
// one change and give 1; factions 1, 2 make two changes and give 3. From the second change on the
// result stays 3, whoever follows.
void CaptureCenter::ResultFaction() {
  constexpr int32_t kContested = 3;
  held_ = enterPlayers_.empty() ? nullptr : this;
  int32_t result = 0;
  int32_t changes = 0;
  for (const auto [playerID, faction] : enterPlayers_) {
    if (faction != result) ++changes;
    result = changes < 2 ? faction : kContested;
  }
  core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, result, changes >= 2);
}

// ---- Effects

void CaptureCenter::StopOtherFxs() {
  StateComponent::StopFX(std::span<BaseFX>(&shown_, 1));
  shown_ = {};
}

// Replaces the effect shown. An invalid `fx` still ends the old one.
void CaptureCenter::Show(const BaseFX& fx) {
  StopOtherFxs();
  if (!fx.IsValid()) return;
  shown_ = fx;
  StateComponent::PlayFX(GetSceneObject(), std::span<BaseFX>(&shown_, 1));
}

void CaptureCenter::PlayCapturingFX(int32_t faction) {
  const Player* const self = Battlefield::current->GetSelfPlayer();
  if (self) Show(faction == self->faction() ? selfCapturingFX : otherCapturingFX);
}

void CaptureCenter::PlayCapturedFX(int32_t faction) {
  const Player* const self = Battlefield::current->GetSelfPlayer();
  if (!self) return;
  const BaseFX& fx = faction == self->faction() ? selfCapturedFX : otherCapturedFX;
  // A repeated call lets an effect of the same name go on instead of starting it over.
  if (!shown_.IsValid() || shown_.stateFXName != fx.stateFXName) Show(fx);
}

void CaptureCenter::PlayFinshCaptureFX() {
  // Isn't stored in `shown_`, so `StopOtherFxs` doesn't reach it.
  if (finshCapturedFX.IsValid()) StateComponent::PlayFXOnce(GetSceneObject(), {&finshCapturedFX, 1});
}

void CaptureCenter::PlayFinshCaptureAudio() {
  Player* const self = Battlefield::current->GetSelfPlayer();
  if (self) StateComponent::PlayAudioOnce(self->GetSceneObject(), {&finshCapturedAudio, 1});
}

// ---- Description

void CaptureCenter::Describe(engine::TypeBuilder<CaptureCenter>& type) {
  using Self = CaptureCenter;
  type.Base<Component>()
      .Fields<&Self::selfCapturingFX, &Self::selfCapturedFX, &Self::otherCapturingFX, &Self::otherCapturedFX,
              &Self::finshCapturedFX, &Self::finshCapturedAudio, &Self::detectionRadius>();
}

void CaptureManager::OnEnabled() {
  // The manager enabled last wins.
  if (CanTakePart(GetSceneObject())) capture = GetComponent<CaptureCenter>();
}

void CaptureManager::OnDisabled() {
  if (capture != GetComponent<CaptureCenter>()) return;
  CaptureCenter* const other = Room::current ? Room::current->GetCaptureCenter() : nullptr;
  // The successor needs a `CaptureManager` too: without one, nothing would clear `capture` when it
  // is disabled.
  capture = other && other->GetComponent<CaptureManager>() ? other : nullptr;
}

void CaptureManager::Describe(engine::TypeBuilder<CaptureManager>& type) {
  type.Base<Component>().StaticProperties<&capture>();
  type.StaticMethod("StopCapturingFX", [] {
    if (capture) capture->StopOtherFxs();
  });
  type.StaticMethod("PlayCapturingFX", [](int32_t faction) {
    if (capture) capture->PlayCapturingFX(faction);
  });
  type.StaticMethod("PlayCapturedFX", [](int32_t faction) {
    if (capture) capture->PlayCapturedFX(faction);
  });
  type.StaticMethod("PlayFinshCaptureFX", [] {
    if (capture) capture->PlayFinshCaptureFX();
  });
  type.StaticMethod("PlayFinshCaptureAudio", [] {
    if (capture) capture->PlayFinshCaptureAudio();
  });
}

}  // namespace battle
