// The one way to the camera of the current scene. In each frame, after the simulation, it puts the camera
// behind what it follows, or lets it glide where somebody sent it. It outlives scenes; each binds its camera.
#pragma once

#include "battle/fighters/Player.h"
#include "core/Singleton.h"
#include "engine/stage/rendering/Camera.h"
#include "view/camera/CameraBonus.h"
#include "view/camera/CameraPositioner.h"
#include "view/camera/CameraShade.h"
#include "view/camera/CameraShaker.h"
#include "view/looks/CameraOcclusionHandler.h"
#include "view/screen/CameraBlur.h"
#include "view/screen/NewBloom.h"
#include "view/sound/AudioEventListener.h"

namespace battle {

class GameMainCamera final : public Vantorel::Singleton<GameMainCamera> {
 public:
  using Vector3 = engine::Vector3;
  using Quaternion = engine::Quaternion;
  using Action = engine::Delegate<void()>;

  struct FreeMoveInfo {
    static void Describe(engine::TypeBuilder<FreeMoveInfo>& type);
    void CopyFrom(const FreeMoveInfo& other) { *this = other; }
    float moveDuration = 0;    // seconds
    float toTargetFixDis = 0;  // kept between the camera and the point that it looks at
    Vector3 targetPos;
    Quaternion incrementRot;  // on top of the camera's angles
    Vector3 posBegin;
    Vector3 posEnd;
    Quaternion rotBegin;
    Quaternion rotEnd;
  };
  enum class Space : int32_t { World, Self };

  static constexpr const char* CAMERA_INITPOS = "CameraInitPos";
  static constexpr float RECOVER_TIME = 0.8f;

  static void Describe(engine::TypeBuilder<GameMainCamera>& type);

  ~GameMainCamera() override;
  void Init() override;

  // ---- Binding
  void SetGameMainCamera(engine::Camera* mainCamera, engine::Transform* forcedTarget);
  engine::Camera* camera() const { return camera_.Get(); }
  // Where the battle is heard from; null without a child "AudioListener".
  AudioEventListener* audioListener() const { return audioListener_.Get(); }
  // Bound, enabled and not gliding.
  bool isValid() const { return camera_ && camera_->IsEnabled() && !isFreeMoveMode_; }
  // Tells the camera that was bound, or none. Scripts have a listener of their own.
  engine::Event<engine::Camera*> onGameMainCameraChanged;
  engine::Delegate<void(engine::Camera*)> onCameraChangedForScripts;

  // ---- Following
  // Nothing is followed before scripts allow it; each binding takes that back.
  bool startFollow = false;
  // While there is one, nothing else is followed.
  engine::Ref<engine::Transform> forcedFollowTarget;
  // Only this device's own player.
  void SetFollowTarget(Player* player);
  void SetFollowTarget(engine::Transform* target);
  // Late in every frame.
  void UpdateLate();
  void FollowImmediatly();
  bool IsInHorizontal(Vector3 point) const { return !bonus_ || bonus_->IsBetweenSides(point); }
  bool IsInVertical(Vector3 point) const { return !bonus_ || bonus_->IsBetweenTopAndBottom(point); }

  // ---- Glides
  // From the target back to what is followed, without turning.
  void StartFreeMove(const engine::Transform* target, float duration, bool keepOffset);
  void StartFreeMoveByPath(const std::string& targetPath, float duration, bool keepOffset);
  void FreeMoveToTarget(const FreeMoveInfo& newMoveInfo, Action onMoveEnd);
  void FreeMoveToTargetByPath(const std::string& targetPath, float duration, Action onMoveEnd);
  void FreeMoveToInitPos(float duration);
  // Follows again at once, but remembers the way back for RecoverFreeMove.
  void StopFreeMove(float duration);
  // The last glide backwards; a duration of 0 keeps its own.
  void RecoverFreeMove(float duration);
  // From the pose of another camera back to what is followed. `completed` is called once, however it ends.
  void RecoverFrom(Vector3 position, Quaternion rotation, Action completed);

  // ---- Moved by hand
  void MoveDirectly(Vector3 deltaMove, Space relativeTo, bool moveBonus);
  // Taken, but this rig never turns.
  void DoManRot(engine::Vector2 /*delta*/) {}
  void SetCameraInitPosByPath(const std::string& targetPath);
  void ResetToInitPosition();

  // ---- What sits on the camera; without it nothing happens
  CameraPositioner* positioner() const { return positioner_.Get(); }
  CameraShaker* shaker() const { return shaker_.Get(); }
  CameraShade* shade() const { return shade_.Get(); }
  NewBloom* newBloom() const { return newBloom_.Get(); }
  void EnableBlur(bool enabled);
  void CalculateShakerInfo(Vector3& position, Vector3& eulerAngles) const;
  void SetEnabled(bool enabled);
  void SetVisible(bool visible);

  // ---- Projections; zero without a camera
  Quaternion GetFromToRotation(Vector3 to) const;
  Vector3 GetScr4eenPos(Vector3 point) const;
  Vector3 GetSccreenCenter() const;

  // A texture gets one picture and keeps it; none leads back to the screen.
  void SetRenderTarget(engine::RenderTexture* texture);

 private:
  static void DescribeHooks(engine::TypeBuilder<GameMainCamera>& type);

  void FindParts();
  void OnPlayerInit(Player* player) { SetFollowTarget(player); }
  void AdoptBonus(const engine::SceneObject& place);
  Vector3 GetRigOffset() const { return positioner_ ? positioner_->localPosition() : originalPosition_; }
  Vector3 GetRigAngles() const { return positioner_ ? positioner_->localEulerAngles() : originEulerAngles_; }
  void Place(Vector3 position, Quaternion rotation);
  void PlaceAtMarker();
  Vector3 HoldInBonus(Vector3 target);
  void BeginGlide(float duration);
  void RecordWayBack(float duration);
  void Glide(float delta);
  void TellRecovered();
  void ApplyRenderTarget();

  engine::Ref<engine::Camera> camera_;
  engine::Ref<AudioEventListener> audioListener_;
  engine::Ref<CameraPositioner> positioner_;
  engine::Ref<CameraShaker> shaker_;
  engine::Ref<CameraShade> shade_;
  engine::Ref<CameraOcclusionHandler> occHandler_;
  engine::Ref<NewBloom> newBloom_;
  engine::Ref<CameraBlur> blur_;
  engine::Ref<engine::Transform> followTarget_;
  engine::Ref<engine::SceneObject> marker_;  // "CameraInitPos"
  Vector3 originalPosition_;
  Vector3 originEulerAngles_;
  Vector3 lastCamPos_;

  engine::Ref<CameraBonus> bonus_;
  // Where the target left the bounds; 0 while it is inside.
  float cachedPosX_ = 0;
  float cachedPosZ_ = 0;

  bool isFreeMoveMode_ = false;
  float moveTime_ = 0;
  FreeMoveInfo moveInfo_;
  Action onFreeMoveCompleted_;
  Action onRecovered_;

  struct TargetChange {
    engine::Ref<engine::RenderTexture> texture;
    int32_t delay = 0;  // late steps
  };
  std::optional<TargetChange> targetChange_;
};

}  // namespace battle
