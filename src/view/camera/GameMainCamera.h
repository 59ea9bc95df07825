// Controls the main camera of the current scene. In each frame, after the simulation, it moves the camera
// behind its target, or along a path that scripts have started (a free move). The object stays when scenes
// change; each new scene gives it another camera.
#pragma once

#include "battle/fighters/Player.h"
#include "core/HeldSwitch.h"
#include "core/Single.h"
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

class GameMainCamera final {
 public:
  static constexpr core::ReleasableSingle<GameMainCamera> Instance{};
  using Vector3 = engine::Vector3;
  using Quaternion = engine::Quaternion;
  using Action = engine::Delegate<void()>;

  struct FreeMoveInfo {
    static void Describe(engine::TypeBuilder<FreeMoveInfo>& type);
    void CopyFrom(const FreeMoveInfo& other) { *this = other; }
    float moveDuration = 0;    // seconds
    float toTargetFixDis = 0;  // distance between the camera and `targetPos` at the end of the move
    Vector3 targetPos;
    Quaternion incrementRot;  // the camera turns by this rotation during the move
    Vector3 posBegin;
    Vector3 posEnd;
    Quaternion rotBegin;
    Quaternion rotEnd;
  };
  enum class Space : int32_t { World, Self };

  static constexpr const char* CAMERA_INITPOS = "CameraInitPos";
  static constexpr float RECOVER_TIME = 0.8f;

  static void Describe(engine::TypeBuilder<GameMainCamera>& type);

  GameMainCamera();
  ~GameMainCamera();

  // ---- Setup
  void SetGameMainCamera(engine::Camera* mainCamera, engine::Transform* forcedTarget);
  engine::Camera* camera() const { return camera_.Get(); }
  // The component that hears the battle's sounds; null if the camera has no child "AudioListener".
  AudioEventListener* audioListener() const { return audioListener_.Get(); }
  // Returns whether there is an enabled camera that isn't in a free move.
  bool isValid() const { return camera_ && camera_->IsEnabled() && !isFreeMoveMode_; }
  // Both are called when another camera becomes the main camera, and with null when there is none. C++ code
  // listens to the first, scripts set the second.
  engine::Event<engine::Camera*> onGameMainCameraChanged;
  engine::Delegate<void(engine::Camera*)> onCameraChangedForScripts;

  // ---- Following
  // The camera follows its target only while this is true. Scripts set it; a new camera resets it.
  bool startFollow = false;
  // If set, the camera follows this object, and `SetFollowTarget` does nothing.
  engine::Ref<engine::Transform> forcedFollowTarget;
  // Follows the player of this device. Does nothing for other players.
  void SetFollowTarget(Player* player);
  void SetFollowTarget(engine::Transform* target);
  // Call it late in every frame.
  void UpdateLate();
  void FollowImmediatly();
  bool IsInHorizontal(Vector3 point) const { return !bonus_ || bonus_->IsBetweenSides(point); }
  bool IsInVertical(Vector3 point) const { return !bonus_ || bonus_->IsBetweenTopAndBottom(point); }

  // ---- Free moves: the camera doesn't follow its target until they end
  // Jumps to `target` and moves from there back to the followed target. The camera doesn't turn meanwhile.
  void StartFreeMove(const engine::Transform* target, float duration, bool keepOffset);
  void StartFreeMoveByPath(const std::string& targetPath, float duration, bool keepOffset);
  void FreeMoveToTarget(const FreeMoveInfo& newMoveInfo, Action onMoveEnd);
  void FreeMoveToTargetByPath(const std::string& targetPath, float duration, Action onMoveEnd);
  void FreeMoveToInitPos(float duration);
  // Ends a free move: the camera follows its target again at once. `RecoverFreeMove` can then move it back to
  // the place where this call has stopped it, in `duration` seconds.
  void StopFreeMove(float duration);
  // Plays the last free move backwards. If `duration` is 0, this takes as long as that move.
  void RecoverFreeMove(float duration);
  // Moves the camera from `position` back to the followed target, even while the game is paused. Used after
  // another camera was shown there. `completed` is called once, even if another move interrupts this one.
  void RecoverFrom(Vector3 position, Quaternion rotation, Action completed);

  // ---- Panning
  void MoveDirectly(Vector3 deltaMove, Space relativeTo, bool moveBonus);
  // Does nothing: this camera never turns.
  void DoManRot(engine::Vector2 /*delta*/) {}
  void SetCameraInitPosByPath(const std::string& targetPath);
  void ResetToInitPosition();

  // ---- Components on the camera's object. If one is missing, its functions do nothing
  CameraPositioner* positioner() const { return positioner_.Get(); }
  CameraShaker* shaker() const { return shaker_.Get(); }
  CameraShade* shade() const { return shade_.Get(); }
  NewBloom* newBloom() const { return newBloom_.Get(); }
  void EnableBlur(bool enabled);
  void CalculateShakerInfo(Vector3& position, Vector3& eulerAngles) const;
  void SetEnabled(bool enabled) { enabled_.Set(enabled); }
  // Keeps the main camera disabled until the returned pointer is released, even if another camera becomes the
  // main camera.
  std::shared_ptr<void> HoldOff() { return enabled_.Hold(); }
  void SetVisible(bool visible);

  // ---- Projections; zero without a camera
  Quaternion GetFromToRotation(Vector3 to) const;
  Vector3 GetScr4eenPos(Vector3 point) const;
  Vector3 GetSccreenCenter() const;

  // Draws one picture into the texture and then disables the camera. Null lets the camera draw on the screen
  // again.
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
  // The object "CameraInitPos" in the scene, where the camera starts.
  engine::Ref<engine::SceneObject> marker_;
  Vector3 originalPosition_;
  Vector3 originEulerAngles_;
  Vector3 lastCamPos_;

  engine::Ref<CameraBonus> bonus_;
  // Where the followed target left the area of `bonus_`. A coordinate is 0 while the target is inside in that
  // direction.
  float cachedPosX_ = 0;
  float cachedPosZ_ = 0;

  bool isFreeMoveMode_ = false;
  float moveTime_ = 0;
  FreeMoveInfo moveInfo_;
  Action onFreeMoveCompleted_;
  Action onRecovered_;

  struct TargetChange {
    engine::Ref<engine::RenderTexture> texture;
    int32_t delay = 0;  // number of frames until `texture` becomes the camera's target
  };
  std::optional<TargetChange> targetChange_;
};

}  // namespace battle
