/*
 * Turns a single distance into the camera's offset from its target. Battle, evolution and stage
 * end each set a target distance, a speed and a hold time. `OnLateFrame` counts the hold time
 * down, glides `curDis_` towards the target distance and recalculates the offset if it has
 * changed.
 */
#include "view/camera/CameraPositioner.h"

#include <cmath>

#include "engine/World.h"

namespace battle {
namespace {

// Seconds; with less time left to the target distance, the camera jumps there.
constexpr float kArrived = 0.01f;

}  // namespace

void CameraPositioner::Describe(engine::TypeBuilder<CameraPositioner>& type) {
  using C = CameraPositioner;
  type.Base<Component>();
  type.Fields<&C::positionOffset, &C::forceDirty, &C::originEuler, &C::initDis, &C::enableBattleDis,
              &C::disInBattle, &C::speedWithBattle, &C::resetTimerInBattle, &C::enableStageEndDis,
              &C::disOnStageEnd, &C::moveSpeedOnStageEnd, &C::enableFactorDis, &C::defaultFactor,
              &C::enableEvolutionDis, &C::disOnEvolution, &C::speedWithEvolution, &C::resetTimerOnEvolution>()
      .InertFields<&C::stateNormal, &C::stateBattle>();
}

// ---- Target

void CameraPositioner::SetTarget(engine::Transform* target) {
  Player* const player = target ? target->GetComponent<Player>() : nullptr;
  if (!player || targetPlayer_ == player) return;
  // Level 1 or a lower level than before counts as a fresh start. Going from level 3 to 4 plays
  // the evolution move instead.
  const bool isInit = !targetPlayer_ || player->level() < targetPlayer_->level() || player->level() == 1;
  targetPlayer_ = player;
  SetScaleFactor(isInit);
}

void CameraPositioner::SetScaleFactor(bool isInit) {
  const float own = targetPlayer_ ? targetPlayer_->playerData.scaleFactorForCameraDis : 0;
  // A factor of 0 means that the player has none of its own. With `initDis` 10, a factor of 1.5
  // gives a normal distance of 15.
  nowFactor_ = own == 0 || !enableFactorDis ? defaultFactor : own;
  if (isInit) {
    Reset();
  } else {
    StartEvolutionCamera();
  }
}

void CameraPositioner::Reset() {
  // Takes effect once per component; later calls return here.
  if (std::exchange(wasReset_, true)) return;
  curAction_ = Action::None;
  isStageEnd_ = isInBattle_ = false;
  curDis_ = initDis * nowFactor_;
  resetTimer_ = 0;
  CalcFinal();
}

void CameraPositioner::CalcFinal(std::optional<float> forcedCurDis) {
  curRot_ = originEuler;
  localRotation_ = engine::Quaternion::Euler(originEuler);
  // Steps back from the target against the viewing direction. A forced distance affects only this
  // result, not `curDis_`.
  localPosition_ =
      positionOffset + localRotation_ * engine::Vector3{0, 0, -1} * forcedCurDis.value_or(curDis_);
  dirty_ = false;
}

// ---- Distance

void CameraPositioner::ScaleCameraView(float dis, float speed) {
  cameraTargetDis_ = nowFactor_ * dis;
  // Cancels a running hold time, which would otherwise bring the camera back to the normal
  // distance.
  resetTimer_ = 0;
  if (speed > 0) smoothSpeed_ = speed;
}

void CameraPositioner::ResetCameraView() {
  cameraTargetDis_ = initDis * nowFactor_;
  resetTimer_ = 0;
}

void CameraPositioner::Begin(Action action, float distance, float speed, float hold) {
  curAction_ = action;
  cameraTargetDis_ = distance * nowFactor_;
  smoothSpeed_ = speed;
  resetTimer_ = hold;
}

void CameraPositioner::StartBattleCamera(const BattleCameraArgs&) {
  if (!enableBattleDis || isStageEnd_) return;
  if (std::exchange(isInBattle_, true)) {
    // Another battle event during a battle only renews the hold time.
    resetTimer_ = resetTimerInBattle;
  } else {
    Begin(Action::BatCam, disInBattle, speedWithBattle, resetTimerInBattle);
  }
}

void CameraPositioner::StartStageEndCamera(EndCallback ended) {
  const bool starts = enableStageEndDis && !isStageEnd_;
  if (starts) {
    // From now on, battle and evolution moves are refused.
    isStageEnd_ = true;
    Begin(Action::StageEnd, disOnStageEnd, moveSpeedOnStageEnd, 0);
  }
  // Keep the callback only if `Glide` can run and report the arrival.
  if (starts && targetPlayer_ && smoothSpeed_ > 0 && IsActiveAndEnabled()) {
    onStageEndActionEnd_ = std::move(ended);
  } else if (ended) {
    ended();
  }
}

void CameraPositioner::StartEvolutionCamera() {
  if (!enableEvolutionDis || isStageEnd_) return;
  Begin(Action::Evolution, disOnEvolution, speedWithEvolution, resetTimerOnEvolution);
}

void CameraPositioner::OnLateFrame() {
  if (!targetPlayer_) return TellStageEnd();
  const float delta = engine::Service<engine::World>().GetTime().delta;
  if (resetTimer_ > 0) {
    resetTimer_ -= delta;
    if (resetTimer_ < 0) {
      isInBattle_ = false;
      cameraTargetDis_ = initDis * nowFactor_;
    }
  }
  // Without a speed the camera keeps its distance, and `Glide` would divide by 0.
  if (smoothSpeed_ > 0) Glide(delta);
  if (curAction_ == Action::Evolution && curDis_ == initDis * nowFactor_) curAction_ = Action::None;
  if (dirty_ || forceDirty) CalcFinal();
}

void CameraPositioner::Glide(float delta) {
  const float remaining = std::abs(cameraTargetDis_ - curDis_) / smoothSpeed_;
  dirty_ = dirty_ || curDis_ != cameraTargetDis_;
  if (remaining > kArrived) {
    // Gives a constant speed: from 10 to 40 at speed 10, 3 seconds remain, so a frame of 0.1
    // seconds covers 1/30 of the way, 1 unit.
    curDis_ = engine::Lerp(curDis_, cameraTargetDis_, delta / remaining);
  } else {
    curDis_ = cameraTargetDis_;
    curAction_ = Action::None;
    TellStageEnd();
  }
}

void CameraPositioner::TellStageEnd() {
  // Empties the member before the call, so the callback runs only once.
  if (const EndCallback ended = std::exchange(onStageEndActionEnd_, {})) ended();
}

}  // namespace battle
