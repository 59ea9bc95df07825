// A player in stealth grass. Which grasses it stands in is part of the simulation; its looks differ between
// devices.
#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/EyeSight.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/World.h"

namespace battle {
namespace {

bool IsSeenBySelfTeam(const Player& player) {
  return FactionManager::IsSelfTeamFriend(player) ||
         Battlefield::current->IsInSelfTeamEyeSight(player.networkID());
}

float GetHiddenAlpha(const Player& player) {
  return IsSeenBySelfTeam(player) ? Player::CloakAlpha() : 0;
}

}  // namespace

float Player::CloakAlpha() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  return settings ? settings->cloakLogicSetting.characterCloakAlpha : 0.5f;
}

// ---- Grass

void Player::OnEnterGrass(CloakGrass& grass) {
  FightableCharacter::OnEnterGrass(grass);
  enterGrasses_.push_back(&grass);
  invisibleInGrass_ = true;
  StartCloak();
}

void Player::OnPlayExitGrass(CloakGrass& grass) {
  FightableCharacter::OnPlayExitGrass(grass);
  std::erase(enterGrasses_, &grass);
  invisibleInGrass_ = !enterGrasses_.empty();
  if (robotAI_ && aiEnabled_) robotAI_->OnPlayExitGrass(grass);
  if (!invisibleInGrass_) {
    StartCloak(1);
  } else if (curCloakAlpha_ == CloakAlpha() && !IsSeenBySelfTeam(*this)) {
    StartCloak(0);
  }
}

// Iterate over a copy: each grass removes itself from the list.
void Player::LeaveAllGrasses() {
  for (const auto& grass : std::vector(enterGrasses_)) {
    if (grass) grass->RemovePlayerFromGrass(*this);
  }
  enterGrasses_.clear();
  invisibleInGrass_ = false;
}

bool Player::IsOtherInMyGrass(int32_t otherID) const {
  return std::ranges::any_of(enterGrasses_,
                             [&](const auto& grass) { return grass && grass->IsPlayerInThere(otherID); });
}

std::vector<engine::Ref<CloakGrass>> Player::GetCurCloakGrass(bool needOppoGrass) const {
  auto grasses = enterGrasses_;
  const auto* const opponent = needOppoGrass ? engine::As<Player>(lockedOpponent()) : nullptr;
  if (opponent) {
    grasses.insert(grasses.end(), opponent->enterGrasses_.begin(), opponent->enterGrasses_.end());
  }
  return grasses;
}

// ---- Sight

bool Player::IsOtherInEyesight(int32_t otherID) const {
  return std::ranges::find(eyesightCharacters_, otherID) != eyesightCharacters_.end();
}

void Player::OtherPlayerInEyeSight(int32_t id) {
  eyesightCharacters_.push_back(id);
}

void Player::OtherPlayerOutOfEyeSight(int32_t id) {
  const auto found = std::ranges::find(eyesightCharacters_, id);
  if (found != eyesightCharacters_.end()) eyesightCharacters_.erase(found);
}

void Player::AddEyesight() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !settings->cloakLogicSetting.enableEyeSight) return;
  constexpr const char* kName = "EyeSight";
  engine::Transform* const made = GetTransform().Find(kName);
  engine::SceneObject& object =
      made ? made->GetSceneObject() : engine::Service<engine::World>().CreateObject(kName, &GetTransform());
  object.GetOrAddComponent<EyeSight>().InitPlayerEyeSight();
}

// ---- How it is shown

void Player::StartCloak() {
  StartCloak(GetHiddenAlpha(*this));
}

void Player::StartCloak(float targetAlpha) {
  // A status effect may still hide the player.
  if (targetAlpha == 1 && cloaking) targetAlpha = GetHiddenAlpha(*this);
  SetShadowActive(targetAlpha >= 1);
  occOp_.reset();
  CloakGroundMarks(targetAlpha == 0 && !isSelf());
  if (!isSelf()) {
    core::Messenger::Broadcast(MessengerEvents::ON_PLAY_CLOAK, this, targetAlpha != 0 && !isDead);
  }
  if (targetAlpha == 1) return;
  curCloakAlpha_ = targetAlpha;
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!CharacterView::current || !settings) return;
  occOp_ = CharacterView::current->Cloak(GetSceneObject(), settings->rendererOperatorPriority.cloakOperator,
                                         settings->cloakLogicSetting.characterShader, targetAlpha);
}

void Player::OnCloakBeFound() {
  if (IsInCloakGrass()) StartCloak(CloakAlpha());
}

void Player::OnReCloak() {
  if (IsInCloakGrass()) StartCloak();
}

void Player::OnChangeWeapon() {
  if (invisibleInGrass_ || cloaking) StartCloak();
}

void Player::SetShadowActive(bool active) {
  if (CharacterView::current) CharacterView::current->CastShadows(GetSceneObject(), active);
}

}  // namespace battle
