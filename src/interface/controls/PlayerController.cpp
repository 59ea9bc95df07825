#include "interface/controls/PlayerController.h"

#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/Guard.h"
#include "interface/controls/BattleButtons.h"
#include "interface/hud/BattleUI.h"
#include "launcher/GameManager.h"
#include "launcher/identity/GameSettings.h"
#include "lockstep/loop/LockstepManager.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using battle::Player;

namespace {

template <class Stick, class F>
void Tell(const engine::Ref<Stick>& stick, F&& call) {
  engine::Guard("Controls", [&] {
    if (stick) call(*stick);
  });
}

}  // namespace

void PlayerController::Describe(engine::TypeBuilder<PlayerController>& type) {
  using Self = PlayerController;
  type.Base<Component>();
  type.Property(
      "locked", [](Self&) { return IsLocked(); },
      [](Self& self, bool locked) {
        // A script may write back what it has read while the game held the controls.
        if (locked != IsLocked()) self.locked_ = locked;
      });
  type.StaticProperty("Instance", [] { return Instance; });
  type.Methods<&Self::Lock, &Self::Stop, &Self::SetJoystickMode>();
}

void PlayerController::OnCreated() {
  Instance = this;
  current = this;
  rotator_ = GetSceneObject().GetComponentInChildren<UIRotator>(true);
  if (rotator_) {
    rotator_->onRotate = {this, [](engine::Vector2 delta) {
                            if (!IsLocked()) battle::GameMainCamera::Instance->DoManRot(delta);
                          }};
  }
  Listen(MessengerEvents::ON_PLAYER_RELIVE, &PlayerController::OnPlayerRelive);
  Listen(MessengerEvents::ON_LODING_COMPLETEED, &PlayerController::OnLoadingCompleted);
  Listen(MessengerEvents::ON_BATTLE_START, &PlayerController::OnBattleStart);
  Listen(MessengerEvents::ON_APPLY_JOYSTICK_MODE, &PlayerController::SetJoystickMode);
  for (const auto& end : MessengerEvents::STAGE_ENDS) Listen(end, &PlayerController::OnStageOver);
}

// The match goes on while the program is paused.
void PlayerController::OnPaused(bool paused) {
  if (!paused) return;
  Stop();
  if (battle::LockstepManager::Instance) battle::LockstepManager::Instance->SendNow();
}

// Scripts may give this device's player another body without new data, as after a ride.
void PlayerController::OnLateFrame() {
  const battle::Battlefield& world = *battle::Battlefield::current;
  Player* const self = world.IsInBattleRoom() ? world.GetSelfPlayer() : nullptr;
  if (self && self != player_) OnSelfPlayerInitialize(*self, self->isInTutorial);
}

void PlayerController::OnDestroyed() {
  // Enable touches again: they are still off if the player left after loading, before the battle began.
  touchesOff_.reset();
  // Keep `Instance` if the next scene's controller has already replaced this one.
  if (Instance == this) Instance = nullptr;
  if (current == this) current = nullptr;
}

// ---- All sticks

void PlayerController::Lock(bool lock) {
  if (lock) Stop();
  locked_ = lock;
}

void PlayerController::Stop() {
  Tell(curMoveJoystick, [](auto& stick) { stick.Stop(); });
  Tell(curSkillJoystick, [](auto& stick) { stick.Cancel(); });
  Tell(curAttackJoystick, [](auto& stick) { stick.Cancel(); });
  if (rotator_) rotator_->Stop();
}

void PlayerController::SetJoystickMode() {
  const auto mode = static_cast<UIJoystick::Mode>(std::clamp(launcher::GameSettings::joystickMode, 0, 2));
  Tell(curMoveJoystick, [=](auto& stick) { stick.SetMode(mode); });
  Tell(curSkillJoystick, [=](auto& stick) { stick.SetMode(mode); });
}

// ---- The battle

void PlayerController::OnLoadingCompleted() {
  GetSceneObject().SetActive(false);
  if (const auto& game = Vantorel::GameManager::Instance; game && !touchesOff_)
    touchesOff_ = game->HoldUIEvents();
}

// Enables touches again: they are still off if the stage ends after loading, before the battle begins.
void PlayerController::OnStageOver() {
  touchesOff_.reset();
}

void PlayerController::OnBattleStart() {
  GetSceneObject().SetActive(true);
  SetJoystickMode();
  Player* const self = battle::Battlefield::current->GetSelfPlayer();
  // The controls may have loaded after their player.
  if (self) OnSelfPlayerInitialize(*self, self->isInTutorial);
  // Keep the sticks hidden for a player who joins late and is already dead. Show the attack stick otherwise,
  // as a death in the last match has hidden it.
  const bool isDead = self && self->isDead;
  Tell(curSkillJoystick, [](auto& stick) { stick.ResetJoystick(); });
  ShowSticks(isDead);
  touchesOff_.reset();
}

void PlayerController::ShowSticks(bool isDead) {
  isDead_ = isDead;
  Tell(curSkillJoystick,
       [=](auto& stick) { stick.GetSceneObject().SetActive(!isDead && stick.IsSkillVaild()); });
  Tell(curAttackJoystick, [=](auto& stick) { stick.GetSceneObject().SetActive(!isDead); });
}

void PlayerController::OnSelfPlayerInitialize(Player& player, bool isInTutorial) {
  player_ = &player;
  // A mount serves its rider's tutorial.
  if (!player.isMount) isInTutorial_ = isInTutorial;
  Listen(player.onDead, &PlayerController::OnPlayerDead);
  Tell(curSkillJoystick, [&](auto& stick) {
    const bool shown = stick.GetSceneObject().IsActiveSelf();
    stick.ResetPlayerSkill(&player);
    if (isInTutorial_) stick.GetSceneObject().SetActive(shown);
  });
  Tell(curAttackJoystick, [&](auto& stick) { stick.ResetPlayerSkill(&player); });
  // The last body may have died, or this one while it wasn't in the match.
  if (player.isDead != isDead_) ShowSticks(player.isDead);
}

void PlayerController::OnPlayerDead(battle::FightableCharacter*, battle::FightableCharacter& victim) {
  if (&victim != battle::Battlefield::current->GetSelfPlayer()) return;
  Tell(curSkillJoystick, [](auto& stick) { stick.ResetJoystick(); });
  ShowSticks(true);
}

void PlayerController::OnPlayerRelive(int32_t playerID) {
  Player* const player = battle::Battlefield::current->GetPlayer(playerID);
  if (!player || !player->isSelf()) return;
  ShowSticks(false);
  core::Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, player);
  ShowStorageTip();
}

void PlayerController::OnSelfPlayerCastSkill(int32_t skillID) {
  Tell(curSkillJoystick, [=](auto& stick) { stick.OnSelfPlayerCastSkill(skillID); });
  Tell(curAttackJoystick, [=](auto& stick) { stick.OnCastSkill(skillID); });
}

void PlayerController::ShowStorageTip() {
  Tell(curAttackJoystick, [](auto& stick) { stick.ShowStorageTip(); });
}

void PlayerController::AllowStorageRotate() {
  Tell(curAttackJoystick, [](auto& stick) { stick.AllowStorageRotate = true; });
}

void PlayerController::AmmoShark() {
  engine::Guard("Controls", [] {
    if (BattleUI* const display = BattleUI::Instansce.Get()) display->AmmoShark();
  });
}

void PlayerController::OnChangeWeapon() {
  Tell(curAttackJoystick, [](auto& stick) { stick.OnChangeWeapon(); });
}
void PlayerController::OnClearWeapon() {
  Tell(curAttackJoystick, [](auto& stick) { stick.OnClearWeapon(); });
}
void PlayerController::BuyMount() {
  Tell(curAttackJoystick, [](auto& stick) { stick.BuyMount(); });
}
void PlayerController::CallMount() {
  Tell(curAttackJoystick, [](auto& stick) { stick.CallMount(); });
}
void PlayerController::SetChangeWeaponEnable(bool enabled) {
  if (BattleButtons::instance) BattleButtons::instance->SetChangeWeaponEnable(enabled);
}

}  // namespace interface
