// Controls the current scene's main camera. Each frame, after the simulation, it moves the camera behind its
// target or along a free move. It outlives scenes: each new scene sets its own camera.
#pragma once

#include "battle/fighters/Player.h"
#include "core/HeldSwitch.h"
#include "core/Singleton.h"
#include "engine/scene/rendering/Camera.h"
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
    float toTargetFixDis = 0;  // distance kept between the camera and `targetPos`
    Vector3 targetPos;
    Quaternion incrementRot;  // added to the camera's rotation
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

  // ---- Setup
  void SetGameMainCamera(engine::Camera* mainCamera, engine::Transform* forcedTarget);
  engine::Camera* camera() const { return camera_.Get(); }
  // The battle's audio listener; null if the camera has no child "AudioListener".
  AudioEventListener* audioListener() const { return audioListener_.Get(); }
  // Whether the camera is set, enabled and in no free move.
  bool isValid() const { return camera_ && camera_->IsEnabled() && !isFreeMoveMode_; }
  // Raised with the new camera, or null when there is none. Scripts have their own callback.
  engine::Event<engine::Camera*> onGameMainCameraChanged;
  engine::Delegate<void(engine::Camera*)> onCameraChangedForScripts;

  // ---- Following
  // Set by scripts to start following; a new camera resets it.
  bool startFollow = false;
  // While this is set, other targets are ignored.
  engine::Ref<engine::Transform> forcedFollowTarget;
  // Ignores players other than this device's own.
  void SetFollowTarget(Player* player);
  void SetFollowTarget(engine::Transform* target);
  // Call it late in every frame.
  void UpdateLate();
  void FollowImmediatly();
  bool IsInHorizontal(Vector3 point) const { return !bonus_ || bonus_->IsBetweenSides(point); }
  bool IsInVertical(Vector3 point) const { return !bonus_ || bonus_->IsBetweenTopAndBottom(point); }

  // ---- Free moves
  // Moves from `target` back to the followed target, without turning.
  void StartFreeMove(const engine::Transform* target, float duration, bool keepOffset);
  void StartFreeMoveByPath(const std::string& targetPath, float duration, bool keepOffset);
  void FreeMoveToTarget(const FreeMoveInfo& newMoveInfo, Action onMoveEnd);
  void FreeMoveToTargetByPath(const std::string& targetPath, float duration, Action onMoveEnd);
  void FreeMoveToInitPos(float duration);
  // Returns to the followed target at once, and stores this move for `RecoverFreeMove`.
  void StopFreeMove(float duration);
  // Plays the last move backwards. A duration of 0 keeps the move's own.
  void RecoverFreeMove(float duration);
  // Moves from another camera's pose back to the followed target, also during a pause. Calls `completed`
  // once, even if the move is cut short.
  void RecoverFrom(Vector3 position, Quaternion rotation, Action completed);

  // ---- Panning
  void MoveDirectly(Vector3 deltaMove, Space relativeTo, bool moveBonus);
  // Does nothing: this camera never turns.
  void DoManRot(engine::Vector2 /*delta*/) {}
  void SetCameraInitPosByPath(const std::string& targetPath);
  void ResetToInitPosition();

  // ---- Components of the camera. Without them the functions do nothing
  CameraPositioner* positioner() const { return positioner_.Get(); }
  CameraShaker* shaker() const { return shaker_.Get(); }
  CameraShade* shade() const { return shade_.Get(); }
  NewBloom* newBloom() const { return newBloom_.Get(); }
  void EnableBlur(bool enabled);
  void CalculateShakerInfo(Vector3& position, Vector3& eulerAngles) const;
  void SetEnabled(bool enabled) { enabled_.Set(enabled); }
  // Disables the bound camera until the result is released; a camera bound in the meantime, too.
  std::shared_ptr<void> HoldOff() { return enabled_.Hold(); }
  void SetVisible(bool visible);

  // ---- Projections; zero without a camera
  Quaternion GetFromToRotation(Vector3 to) const;
  Vector3 GetScr4eenPos(Vector3 point) const;
  Vector3 GetSccreenCenter() const;

  // Draws a single picture into the texture. Null switches back to the screen.
  void SetRenderTarget(engine::RenderTexture* texture);

 private:
  static void DescribeHooks(engine::TypeBuilder<GameMainCamera>& type);

  void Bind(engine::Camera* camera);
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
  core::HeldSwitch enabled_{[this](bool on) {
    if (camera_) camera_->SetEnabled(on);
  }};
  engine::Ref<AudioEventListener> audioListener_;
  engine::Ref<CameraPositioner> positioner_;
  engine::Ref<CameraShaker> shaker_;
  engine::Ref<CameraShade> shade_;
  engine::Ref<CameraOcclusionHandler> occHandler_;
  engine::Ref<NewBloom> newBloom_;
  engine::Ref<CameraBlur> blur_;
  engine::Ref<engine::Transform> followTarget_;
  engine::Ref<engine::SceneObject> marker_;  // the scene's object "CameraInitPos"
  Vector3 originalPosition_;
  Vector3 originEulerAngles_;
  Vector3 lastCamPos_;

  engine::Ref<CameraBonus> bonus_;
  // Coordinates at which the followed target left the area of `bonus_`; 0 while the target is inside.
  float cachedPosX_ = 0;
  float cachedPosZ_ = 0;

  bool isFreeMoveMode_ = false;
  float moveTime_ = 0;
  FreeMoveInfo moveInfo_;
  Action onFreeMoveCompleted_;
  Action onRecovered_;

  struct TargetChange {
    engine::Ref<engine::RenderTexture> texture;
    int32_t delay = 0;  // frames until the camera draws into `texture`
  };
  std::optional<TargetChange> targetChange_;
};

}  // namespace battle
