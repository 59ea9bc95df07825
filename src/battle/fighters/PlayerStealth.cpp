/*
 * Turns the grasses around a player and the status effects on it into one opacity: 1 is fully
 * shown, `CloakAlpha` is hidden but seen by the own team, and 0 is not drawn. Every change of
 * opacity passes through `StartCloak(float)`, which may replace the requested value and then
 * updates shadows, ground marks, listeners and the cloak on the view. Entering or leaving grass
 * changes the list first and then starts a cloak from it. Questions about visibility go through
 * `GetShown`, so that a rider answers with its mount's opacity.
 */
#include "battle/fighters/PlayerStealth.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/EyeSight.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/World.h"
#include "lockstep/loop/Battle.h"

namespace battle {
namespace {

// `Battlefield::current` must be set unless the player is a friend, since the first test then
// decides.
bool IsSeenBySelfTeam(const Player& player) {
  return FactionManager::IsSelfTeamFriend(player) ||
         Battlefield::current->IsInSelfTeamEyeSight(player.networkID());
}

float GetHiddenAlpha(const Player& player) {
  return IsSeenBySelfTeam(player) ? PlayerStealth::CloakAlpha() : 0;
}

}  // namespace

float PlayerStealth::CloakAlpha() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  return settings ? settings->cloakLogicSetting.characterCloakAlpha : 0.5f;
}

// ---- Grass

void PlayerStealth::OnEnterGrass(CloakGrass& grass) {
  enterGrasses_.push_back(&grass);
  StartCloak();
}

void PlayerStealth::OnExitGrass(CloakGrass& grass) {
  // Removes all entries for this grass, so one exit is enough even if it was entered twice.
  std::erase(enterGrasses_, &grass);
  if (enterGrasses_.empty()) {
    // Asks for full opacity, but `StartCloak` keeps the player hidden while a status effect cloaks
    // it.
    StartCloak(1);
  } else if (curCloakAlpha_ == CloakAlpha() && !IsSeenBySelfTeam(player_)) {
    // The player still stands in another grass and was shown because the own team saw it. Now that
    // nobody there does, it disappears.
    StartCloak(0);
  }
}

// Iterate over a copy: each grass removes itself from the list.
void PlayerStealth::LeaveAllGrasses() {
  for (const auto& grass : std::vector(enterGrasses_)) {
    if (grass) grass->RemovePlayerFromGrass(player_);
  }
  // Entries whose grass no longer exists were skipped in the loop and are dropped here.
  enterGrasses_.clear();
}

bool PlayerStealth::IsOtherInMyGrass(int32_t otherID) const {
  return std::ranges::any_of(enterGrasses_,
                             [&](const auto& grass) { return grass && grass->IsPlayerInThere(otherID); });
}

// Returns a copy. A grass that both players stand in appears twice when the opponent's are added.
std::vector<engine::Ref<CloakGrass>> PlayerStealth::GetCurCloakGrass(bool needOppoGrass) const {
  auto grasses = enterGrasses_;
  const auto* const opponent =
      needOppoGrass ? engine::As<Player>(FactionManager::GetLockedOpponent(player_)) : nullptr;
  if (opponent) {
    grasses.insert(grasses.end(), opponent->stealth.enterGrasses_.begin(),
                   opponent->stealth.enterGrasses_.end());
  }
  return grasses;
}

// ---- Sight

bool PlayerStealth::IsOtherInEyesight(int32_t otherID) const {
  return std::ranges::find(eyesightCharacters_, otherID) != eyesightCharacters_.end();
}

void PlayerStealth::OtherPlayerInEyeSight(int32_t id) {
  eyesightCharacters_.push_back(id);
}

// Removes one entry at most, unlike the grass list. An ID that was added twice stays in sight
// until the second call. An unknown ID is ignored.
void PlayerStealth::OtherPlayerOutOfEyeSight(int32_t id) {
  const auto found = std::ranges::find(eyesightCharacters_, id);
  if (found != eyesightCharacters_.end()) eyesightCharacters_.erase(found);
}

void PlayerStealth::AddEyesight() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !settings->cloakLogicSetting.enableEyeSight) return;
  constexpr const char* kName = "EyeSight";
  engine::Transform& transform = player_.GetTransform();
  // Reuse the child from an earlier call, so that repeated calls don't pile up volumes.
  engine::Transform* const made = transform.Find(kName);
  engine::SceneObject& object =
      made ? made->GetSceneObject() : engine::Service<engine::World>().CreateObject(kName, &transform);
  object.GetOrAddComponent<EyeSight>().InitPlayerEyeSight();
}

// ---- How it is shown

void PlayerStealth::StartCloak() {
  StartCloak(GetHiddenAlpha(player_));
}

void PlayerStealth::Refresh() {
  player_.IsInCloakGrass() ? StartCloak() : StartCloak(1);
}

void PlayerStealth::StartCloak(float targetAlpha) {
  // The mount's cloak hides its rider. Only the rider's own cloak from before the ride has to end.
  if (player_.IsCarried() && curCloakAlpha_ == 1) return;
  // Ignoring cloaks outranks both grass and status effects.
  if (IgnoresCloaks()) {
    targetAlpha = 1;
  } else if (targetAlpha == 1 && player_.cloaking) {
    // A status effect still hides the player.
    targetAlpha = GetHiddenAlpha(player_);
  }
  // Must be set before the calls below, because `IsInvisible` reads it.
  curCloakAlpha_ = targetAlpha;
  if (CharacterView::current) CharacterView::current->CastShadows(player_.GetSceneObject(), targetAlpha >= 1);
  // Let go of the previous cloak before another is requested. At full opacity none follows.
  occOp_.reset();
  player_.CloakGroundMarks(IsInvisible());
  if (!player_.isSelf()) {
    core::Messenger::Broadcast(MessengerEvents::ON_PLAY_CLOAK, &player_, !IsInvisible() && !player_.isDead);
  }
  if (targetAlpha == 1) return;
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  // Without a view the opacity is still recorded, so the visibility queries keep working.
  if (!CharacterView::current || !settings) return;
  occOp_ = CharacterView::current->Cloak(player_.GetSceneObject(),
                                         settings->rendererOperatorPriority.cloakOperator,
                                         settings->cloakLogicSetting.characterShader, targetAlpha);
}

void PlayerStealth::EndCloak() {
  // Does nothing at full opacity, which spares listeners a needless broadcast.
  if (curCloakAlpha_ != 1) StartCloak(1);
}

void PlayerStealth::IgnoreCloaks(bool ignored) {
  // Set the flag first: `StartCloak` reads it through `IgnoresCloaks`.
  ignoresCloaks_ = ignored;
  ignored ? EndCloak() : OnReCloak();
}

// Cloaks end with the match, though ticks may still run and change them.
bool PlayerStealth::IgnoresCloaks() const {
  return ignoresCloaks_ || player_.IsCarried() || IsMatchOver();
}

// Falls back to the player's own state when it isn't carried, has no parent or no mount is found
// above it.
const PlayerStealth& PlayerStealth::GetShown() const {
  const engine::Transform* const seat = player_.IsCarried() ? player_.GetTransform().GetParent() : nullptr;
  const auto* const mount = seat ? seat->GetSceneObject().GetComponentInParent<Player>(true) : nullptr;
  return mount ? mount->stealth : *this;
}

bool PlayerStealth::IsHiddenOnScreen() const {
  const PlayerStealth& shown = GetShown();
  if (shown.IgnoresCloaks() ||
      FactionManager::IsFriendlyFaction(&player_, Battlefield::current->GetSelfPlayer()))
    return false;
  // A status effect counts even while the own team sees the player at `CloakAlpha`. Grass counts
  // only at opacity 0.
  return shown.player_.cloaking || shown.curCloakAlpha_ == 0;
}

bool PlayerStealth::IsInvisible() const {
  return GetShown().curCloakAlpha_ == 0 && !player_.isSelf();
}

void PlayerStealth::OnCloakBeFound() {
  // Passes the opacity directly, so the result doesn't depend on whether the team's eyesight
  // already lists the player.
  if (player_.IsInCloakGrass()) StartCloak(CloakAlpha());
}

void PlayerStealth::OnReCloak() {
  if (player_.IsInCloakGrass()) StartCloak();
}

void PlayerStealth::OnChangeWeapon() {
  if (player_.IsInCloakGrass()) StartCloak();
}

}  // namespace battle
