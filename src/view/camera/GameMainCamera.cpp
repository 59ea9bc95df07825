/*
 * Moves the main camera in one of two modes. Normally `UpdateLate` follows the target, held inside
 * the bonus area and shaken if needed; in free move mode it glides between two poses recorded in
 * `moveInfo_`. Both modes, and panning, move the camera through `Place`. `SetGameMainCamera` must
 * bind a camera first. The camera and its parts may be missing, so the methods check for them.
 */
#include "view/camera/GameMainCamera.h"

#include "battle/fighters/FighterEvents.h"
#include "battle/room/RoomStatic.h"
#include "core/SceneOperations.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Graphics.h"

namespace battle {

GameMainCamera::GameMainCamera() {
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_INIT,
                               core::Callback<Player*>(this, &GameMainCamera::OnPlayerInit));
}

// The listener points to this object, so it must not outlive it.
GameMainCamera::~GameMainCamera() {
  engine::Unsubscribe(MessengerEvents::ON_PLAYER_INIT,
                      core::Callback<Player*>(this, &GameMainCamera::OnPlayerInit));
}

// ---- Setup

void GameMainCamera::Bind(engine::Camera* camera) {
  if (camera_ && enabled_.IsHeld()) camera_->SetEnabled(enabled_.IsSet());
  // The switch starts as set for each camera, but doesn't enable one that its scene has disabled.
  camera_ = nullptr;
  enabled_.Set(true);
  camera_ = camera;
  if (camera && enabled_.IsHeld()) camera->SetEnabled(false);
}

void GameMainCamera::SetGameMainCamera(engine::Camera* mainCamera, engine::Transform* forcedTarget) {
  // Must come before `FindParts`, which searches the camera bound here.
  Bind(mainCamera);
  startFollow = isFreeMoveMode_ = false;
  marker_ = nullptr;
  // Forget the last camera's request to draw into a texture. It would disable the new camera.
  targetChange_.reset();
  // Forget where the target left the last scene's `CameraBonus`, the area in which the camera follows it.
  cachedPosX_ = cachedPosZ_ = 0;
  forcedFollowTarget = forcedTarget;
  // Without a forced target, the target of the last camera is followed further.
  if (forcedTarget) followTarget_ = forcedTarget;
  FindParts();
  if (mainCamera) {
    const engine::Transform& transform = mainCamera->GetTransform();
    originalPosition_ = transform.GetLocalPosition();
    originEulerAngles_ = transform.GetEulerAngles();
    lastCamPos_ = transform.GetPosition();
    if (positioner_) {
      positioner_->SetTarget(followTarget_.Get());
      marker_ = RoomStatic::FindSceneObject(CAMERA_INITPOS, false, false);
      PlaceAtMarker();
    }
  }
  // The glide of the last camera was dropped above, so whoever waits for its end must be told now.
  TellRecovered();
  onGameMainCameraChanged(mainCamera);
  if (onCameraChangedForScripts) onCameraChangedForScripts(mainCamera);
}

// Looks up the camera's optional parts. Without a camera all of them become null, so none of the
// last camera's parts stays in use.
void GameMainCamera::FindParts() {
  const engine::SceneObject* const object = camera_ ? &camera_->GetSceneObject() : nullptr;
  const engine::Transform* const listener = object ? object->GetTransform().Find("AudioListener") : nullptr;
  audioListener_ = listener ? &listener->GetSceneObject().GetOrAddComponent<AudioEventListener>() : nullptr;
  positioner_ = object ? object->GetComponent<CameraPositioner>() : nullptr;
  shaker_ = object ? object->GetComponent<CameraShaker>() : nullptr;
  shade_ = object ? object->GetComponentInChildren<CameraShade>(true) : nullptr;
  occHandler_ = object ? object->GetComponent<CameraOcclusionHandler>() : nullptr;
  if (occHandler_) occHandler_->SetTarget(followTarget_.Get());
  newBloom_ = object ? object->GetComponent<NewBloom>() : nullptr;
  blur_ = object ? object->GetComponent<CameraBlur>() : nullptr;
  EnableBlur(false);
  // The camera's own area is the default. `AdoptBonus` can replace it with that of a place.
  bonus_ = object ? object->GetComponent<CameraBonus>() : nullptr;
}

void GameMainCamera::AdoptBonus(const engine::SceneObject& place) {
  auto* const bonus = place.GetComponent<CameraBonus>();
  // A place without an enabled area leaves the current one in use.
  if (!bonus || !bonus->IsEnabled()) return;
  // Undoes shifts that panning made to this area earlier.
  bonus->ResetBonus();
  bonus_ = bonus;
}

// Moves the camera. Remembers the position, as the player may drag the camera on from there.
void GameMainCamera::Place(Vector3 position, Quaternion rotation) {
  if (!camera_) return;
  engine::Transform& transform = camera_->GetTransform();
  transform.SetPosition(position);
  transform.SetRotation(rotation);
  lastCamPos_ = position;
}

void GameMainCamera::PlaceAtMarker() {
  if (!marker_ || !positioner_) return;
  // The positioner otherwise recalculates only in its own late frame, so its offset could be out
  // of date here.
  positioner_->CalcFinal();
  Place(marker_->GetTransform().GetPosition() + GetRigOffset(), Quaternion::Euler(GetRigAngles()));
}

void GameMainCamera::ResetToInitPosition() {
  PlaceAtMarker();
}

void GameMainCamera::SetCameraInitPosByPath(const std::string& targetPath) {
  const engine::SceneObject* const place = RoomStatic::FindSceneObject(targetPath, false, false);
  if (!place) return;
  AdoptBonus(*place);
  // Uses the place's own position and rotation, without the rig's offset.
  Place(place->GetTransform().GetPosition(), place->GetTransform().GetRotation());
}

// ---- Following

void GameMainCamera::SetFollowTarget(Player* player) {
  if (player && player->isSelf()) SetFollowTarget(&player->GetTransform());
}

void GameMainCamera::SetFollowTarget(engine::Transform* target) {
  // A forced target stays until the next `SetGameMainCamera`.
  if (forcedFollowTarget) return;
  followTarget_ = target;
  if (positioner_) positioner_->SetTarget(target);
  if (occHandler_) occHandler_->SetTarget(target);
}

void GameMainCamera::UpdateLate() {
  if (!camera_) return;
  if (isFreeMoveMode_) {
    // Use real time while the camera returns from a cutscene. The interface is hidden until the camera
    // arrives, and a pause of the game must not delay that.
    const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
    Glide(onRecovered_ ? static_cast<float>(time.GetPlayedDelta()) : time.delta);
  } else {
    FollowImmediatly();
  }
  ApplyRenderTarget();
  if (audioListener_) audioListener_->followTarget = followTarget_;
}

void GameMainCamera::FollowImmediatly() {
  if (!camera_ || !startFollow || !followTarget_) return;
  // The area limits the followed point, not the camera, so the offset is added afterwards.
  Vector3 position = HoldInBonus(followTarget_->GetPosition()) + GetRigOffset();
  Vector3 angles = GetRigAngles();
  CalculateShakerInfo(position, angles);
  Place(position, Quaternion::Euler(angles));
}

// Keeps the followed point inside the area of `bonus_`. When the target leaves the area, the point stays
// where the target left it.
GameMainCamera::Vector3 GameMainCamera::HoldInBonus(Vector3 target) {
  const auto hold = [](float& axis, float& cached, bool inside) {
    if (inside) {
      // 0 means that no position is kept.
      cached = 0;
    } else {
      // Keeps the first position outside. If the target leaves at x = 12 and runs on to 15, the
      // camera still follows x = 12, while z is free.
      if (cached == 0) cached = axis;
      axis = cached;
    }
  };
  // Make both tests before `hold` changes the point, or the second would test a different one.
  const bool inHorizontalBonus = IsInHorizontal(target);
  const bool inVerticalBonus = IsInVertical(target);
  hold(target.x, cachedPosX_, inHorizontalBonus);
  hold(target.z, cachedPosZ_, inVerticalBonus);
  return target;
}

void GameMainCamera::CalculateShakerInfo(Vector3& position, Vector3& eulerAngles) const {
  if (!shaker_ || !shaker_->isShaking()) return;
  position += shaker_->localPosition();
  eulerAngles += shaker_->localEulerAngles();
}

// ---- Free moves

void GameMainCamera::BeginGlide(float duration) {
  // Only starts the clock. The caller must have recorded both poses in `moveInfo_`.
  isFreeMoveMode_ = true;
  moveTime_ = 0;
  moveInfo_.moveDuration = duration;
}

void GameMainCamera::StartFreeMove(const engine::Transform* target, float duration, bool) {
  if (!target || !camera_ || !positioner_) return;
  const Quaternion rotation = Quaternion::Euler(GetRigAngles());
  moveInfo_.posBegin = GetRigOffset() + target->GetPosition();
  // Glides from the given object to the followed target, or to the world's origin if there is
  // none. The rotation stays the same all the way.
  moveInfo_.posEnd = GetRigOffset() + (followTarget_ ? followTarget_->GetPosition() : Vector3());
  moveInfo_.rotBegin = moveInfo_.rotEnd = rotation;
  camera_->GetTransform().SetRotation(rotation);
  BeginGlide(duration);
  // A new move replaces a return from a cutscene, so the callback waiting for that return is
  // called now.
  TellRecovered();
}

void GameMainCamera::StartFreeMoveByPath(const std::string& targetPath, float duration, bool keepOffset) {
  if (const engine::SceneObject* const target = RoomStatic::FindSceneObject(targetPath, false, false)) {
    StartFreeMove(&target->GetTransform(), duration, keepOffset);
  }
}

void GameMainCamera::FreeMoveToTarget(const FreeMoveInfo& newMoveInfo, Action onMoveEnd) {
  if (!camera_) return;
  const engine::Transform& transform = camera_->GetTransform();
  // Copies the request first; the start and end poses are then worked out from the camera's
  // present pose.
  moveInfo_ = newMoveInfo;
  moveInfo_.posBegin = transform.GetPosition();
  moveInfo_.rotBegin = transform.GetRotation();
  moveInfo_.rotEnd = Quaternion::Euler(transform.GetEulerAngles() + newMoveInfo.incrementRot.EulerAngles());
  // Stops `toTargetFixDis` units in front of the target, looking at it with the final rotation.
  // With a distance of 0 the camera ends exactly on the target.
  moveInfo_.posEnd =
      newMoveInfo.targetPos + moveInfo_.rotEnd * Vector3{0, 0, -1} * newMoveInfo.toTargetFixDis;
  onFreeMoveCompleted_ = std::move(onMoveEnd);
  BeginGlide(newMoveInfo.moveDuration);
  TellRecovered();
}

void GameMainCamera::FreeMoveToTargetByPath(const std::string& targetPath, float duration, Action onMoveEnd) {
  const engine::SceneObject* const target = RoomStatic::FindSceneObject(targetPath, false, false);
  if (!target) return;
  AdoptBonus(*target);
  // Starts from the last move, so its added rotation and its distance to the target apply again.
  // `FreeMoveToInitPos` starts from default values instead.
  FreeMoveInfo info = moveInfo_;
  info.targetPos = target->GetTransform().GetPosition();
  info.moveDuration = duration;
  FreeMoveToTarget(info, std::move(onMoveEnd));
}

void GameMainCamera::FreeMoveToInitPos(float duration) {
  if (!marker_) return;
  FreeMoveInfo info;
  info.targetPos = marker_->GetTransform().GetPosition();
  info.moveDuration = duration;
  FreeMoveToTarget(info, {});
}

// Records a glide from the camera's present pose to its follow position, but doesn't start it. The
// caller must make sure that there is a camera.
void GameMainCamera::RecordWayBack(float duration) {
  const engine::Transform& transform = camera_->GetTransform();
  moveInfo_.moveDuration = duration;
  moveTime_ = 0;
  moveInfo_.posBegin = transform.GetPosition();
  moveInfo_.rotBegin = transform.GetRotation();
  moveInfo_.posEnd = GetRigOffset() + (followTarget_ ? followTarget_->GetPosition() : Vector3());
  moveInfo_.rotEnd = Quaternion::Euler(GetRigAngles());
}

void GameMainCamera::StopFreeMove(float duration) {
  // Does nothing if no free move is running. Otherwise following takes over again, and the
  // recorded way serves only a later `RecoverFreeMove`.
  if (!std::exchange(isFreeMoveMode_, false) || !camera_) return;
  RecordWayBack(duration);
  TellRecovered();
}

void GameMainCamera::RecoverFreeMove(float duration) {
  if (!camera_) return;
  // Plays the recorded move backwards. After `StopFreeMove` it therefore leads from the follow
  // position to where the camera was stopped. A duration of 0 reuses the recorded one.
  std::swap(moveInfo_.posBegin, moveInfo_.posEnd);
  std::swap(moveInfo_.rotBegin, moveInfo_.rotEnd);
  BeginGlide(duration == 0 ? moveInfo_.moveDuration : duration);
  TellRecovered();
}

void GameMainCamera::RecoverFrom(Vector3 position, Quaternion rotation, Action completed) {
  // Tells an earlier caller before its callback is overwritten.
  TellRecovered();
  onRecovered_ = std::move(completed);
  if (camera_) {
    // The interrupted move won't arrive, so its callback is dropped without a call.
    onFreeMoveCompleted_ = {};
    // Must come before `RecordWayBack`, which takes the camera's present pose as the start.
    Place(position, rotation);
    RecordWayBack(RECOVER_TIME);
    isFreeMoveMode_ = true;
  } else {
    // Without a camera there is nothing to wait for.
    TellRecovered();
  }
  core::Messenger::Broadcast(MessengerEvents::ON_CAMERA_ANIMATION_STOP);
}

void GameMainCamera::TellRecovered() {
  // Empties the member first, so the callback runs once and may set a new one.
  if (const Action recovered = std::exchange(onRecovered_, {})) recovered();
}

void GameMainCamera::Glide(float delta) {
  moveTime_ += delta;
  const bool arrived = moveTime_ >= moveInfo_.moveDuration;
  // A duration of 0 arrives at once and is never divided by. After 0.5 of 2 seconds, t is 0.25.
  const float t = arrived ? 1 : moveTime_ / moveInfo_.moveDuration;
  Place(engine::Lerp(moveInfo_.posBegin, moveInfo_.posEnd, t),
        Quaternion::Lerp(moveInfo_.rotBegin, moveInfo_.rotEnd, t));
  if (!arrived) return;
  // Must be cleared before the callbacks, or it would end a move that they start.
  isFreeMoveMode_ = false;
  // The target may have moved since the end pose was recorded, so go to its present position
  // before the callback runs.
  if (onRecovered_) FollowImmediatly();
  // Call the two callbacks last: each of them may start another move.
  const Action completed = std::exchange(onFreeMoveCompleted_, {});
  TellRecovered();
  if (completed) completed();
}

// ---- Panning

void GameMainCamera::MoveDirectly(Vector3 deltaMove, Space relativeTo, bool moveBonus) {
  if (!camera_) return;
  const engine::Transform& transform = camera_->GetTransform();
  Vector3 position = transform.GetPosition();
  if (relativeTo == Space::Self) {
    // The move is along the camera's own axes, as for zooming.
    const Vector3 move = transform.GetRotation() * deltaMove;
    position += move;
    // Refuses the whole move instead of shortening it: at height 59 with `yMax` 60, a step up of 2
    // has no effect.
    if (bonus_ && (position.y > bonus_->yMax || position.y < bonus_->yMin)) return;
    // Shifts the area along with the camera.
    if (bonus_ && moveBonus) bonus_->Move(move);
  } else {
    position += deltaMove;
    // Undoes only the axis that leaves the area, so the camera can slide along its edge.
    if (!IsInHorizontal(position)) position.x = lastCamPos_.x;
    if (!IsInVertical(position)) position.z = lastCamPos_.z;
  }
  Place(position, transform.GetRotation());
}

// ---- Camera object

void GameMainCamera::EnableBlur(bool enabled) {
  if (blur_) blur_->SetEnabled(enabled);
}

void GameMainCamera::SetVisible(bool visible) {
  if (camera_) camera_->GetSceneObject().SetActive(visible);
}

GameMainCamera::Quaternion GameMainCamera::GetFromToRotation(Vector3 to) const {
  if (!camera_) return {};
  const Vector3 from = camera_->GetTransform().GetForward();
  // Height is left out of both directions, so only the turn on the ground counts.
  return Quaternion::FromToRotation({from.x, 0, from.z}, {to.x, 0, to.z});
}

GameMainCamera::Vector3 GameMainCamera::GetScr4eenPos(Vector3 point) const {
  return camera_ ? camera_->WorldToScreenPoint(point) : Vector3();
}

GameMainCamera::Vector3 GameMainCamera::GetSccreenCenter() const {
  const auto& screen = engine::Service<engine::Screen>();
  const Vector3 center{static_cast<float>(screen.width) / 2, static_cast<float>(screen.height) / 2, 0};
  return camera_ ? camera_->ScreenToWorldPoint(center) : Vector3();
}

void GameMainCamera::SetRenderTarget(engine::RenderTexture* texture) {
  if (!camera_) return;
  // A texture waits for one call of `ApplyRenderTarget`: the first lowers the delay from 1 to 0,
  // the second switches. Null has no delay and is applied at once.
  targetChange_ = {texture, texture ? 1 : 0};
  if (!texture) return ApplyRenderTarget();
  if (!engine::Graphics::current) return;
  camera_->settings.targetTexture = texture;
  // Fills the texture right away. Then the camera draws to its normal target again until the
  // delayed switch.
  engine::Graphics::current->Render(*camera_);
  camera_->settings.targetTexture = nullptr;
}

// Callers must have checked `camera_`.
void GameMainCamera::ApplyRenderTarget() {
  if (!targetChange_ || targetChange_->delay-- > 0) return;
  camera_->settings.targetTexture = targetChange_->texture;
  // With a texture set, the camera is switched off and the texture keeps its picture. A request
  // with null switches it on again.
  SetEnabled(!targetChange_->texture);
  targetChange_.reset();
}

}  // namespace battle
