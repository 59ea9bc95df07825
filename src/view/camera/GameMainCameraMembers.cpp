// Registers the main camera's functions and values for scripts.
#include "engine/Results.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

// Lets scripts build a move description, fill it in and hand it to `FreeMoveToTarget`. A new one
// starts with a duration and a distance of 0.
void GameMainCamera::FreeMoveInfo::Describe(engine::TypeBuilder<FreeMoveInfo>& type) {
  using I = FreeMoveInfo;
  type.Constructor<>();
  type.Properties<&I::moveDuration, &I::toTargetFixDis, &I::targetPos, &I::incrementRot, &I::posBegin,
                  &I::posEnd, &I::rotBegin, &I::rotEnd>();
  // Assigns the whole struct, so it overwrites every field of the receiving object, not just those
  // that differ.
  type.Methods<&I::CopyFrom>();
}

void GameMainCamera::Describe(engine::TypeBuilder<GameMainCamera>& type) {
  using C = GameMainCamera;
  // `FreeMoveToTarget` below takes this type as a parameter, so scripts need it registered to call
  // that function.
  engine::Registry::Add<FreeMoveInfo>();
  // The lambda looks up the instance at each read, not once during registration.
  type.StaticProperty("Instance", [] { return &*Instance; });
  type.StaticProperties<&RECOVER_TIME>();
  type.StaticProperty("CAMERA_INITPOS", [] { return std::string(CAMERA_INITPOS); });
  // The first three are getter functions that scripts read like values. `isValid` is worked out at
  // each read: with an enabled camera, it is false during a free move and true again afterwards.
  type.Properties<&C::camera, &C::audioListener, &C::isValid, &C::startFollow, &C::forcedFollowTarget>();
  // Under this name, scripts reach the delegate `onCameraChangedForScripts`, not the C++ event
  // that is really called so. A script that sets it leaves the C++ listeners alone.
  type.Property("onGameMainCameraChanged", &C::onCameraChangedForScripts);
  type.Methods<&C::SetGameMainCamera>();
  // The casts pick one overload each; the bare name would be ambiguous. Both share one script
  // name, so the argument's type decides which one runs.
  type.Method("SetFollowTarget", static_cast<void (C::*)(Player*)>(&C::SetFollowTarget));
  type.Method("SetFollowTarget", static_cast<void (C::*)(engine::Transform*)>(&C::SetFollowTarget));
  type.Methods<&C::FollowImmediatly, &C::IsInHorizontal, &C::IsInVertical, &C::StartFreeMoveByPath,
               &C::StartFreeMove, &C::FreeMoveToTarget, &C::FreeMoveToTargetByPath, &C::FreeMoveToInitPos,
               &C::StopFreeMove, &C::RecoverFreeMove>();
  // Scripts pass an object instead of a position and a rotation. Both are read once, here, so the
  // move doesn't notice if `src` moves later.
  type.Method("RecoverFrom", [](C& self, const engine::Transform& src, Action onCompleted) {
    self.RecoverFrom(src.GetPosition(), src.GetRotation(), std::move(onCompleted));
  });
  type.Methods<&C::MoveDirectly, &C::SetCameraInitPosByPath, &C::ResetToInitPosition, &C::SetEnabled,
               &C::SetVisible, &C::GetFromToRotation, &C::GetScr4eenPos, &C::GetSccreenCenter,
               &C::SetRenderTarget>();
  DescribeHooks(type);
}

// Registers functions that call a component on the camera's object. They do nothing if it is missing.
void GameMainCamera::DescribeHooks(engine::TypeBuilder<GameMainCamera>& type) {
  using C = GameMainCamera;
  using engine::Transform;
  type.Method("ScaleCameraView", [](C& self, float dis, float speed) {
    if (self.positioner()) self.positioner()->ScaleCameraView(dis, speed);
  });
  type.Method("ResetCameraView", [](C& self) {
    if (self.positioner()) self.positioner()->ResetCameraView();
  });
  type.Method("SwitchState", [](C& self, CameraPositioner::State state) {
    if (self.positioner()) self.positioner()->SwitchState(state);
  });
  // A null state is ignored, whereas `StartBattleCamera` below replaces null arguments with
  // default ones.
  type.Method("StartCustomState", [](C& self, const CameraPositioner::StateData* state) {
    if (self.positioner() && state) self.positioner()->StartCustomState(*state);
  });
  type.Method("StopCustomState", [](C& self) {
    if (self.positioner()) self.positioner()->StopCustomState();
  });
  type.Method("StartBattleCamera", [](C& self, const BattleCameraArgs* args) {
    if (self.positioner()) self.positioner()->StartBattleCamera(args ? *args : BattleCameraArgs());
  });
  // Call `ended` even if the camera has no positioner: scripts wait for it.
  type.Method("StartStageEndCamera", [](C& self, Action ended) {
    if (self.positioner()) {
      self.positioner()->StartStageEndCamera(std::move(ended));
    } else if (ended) {
      // Runs before this function returns, so a script must be ready for the callback while it is
      // still making the call.
      ended();
    }
  });
  type.Method("StopCurrentAction", [](C& self) {
    if (self.positioner()) self.positioner()->StopCurrentAction();
  });
  type.Method("Shake", [](C& self, CameraShakeIntensity intensity) {
    if (self.shaker()) self.shaker()->Shake(intensity);
  });
  type.Method("StartShade", [](C& self, float duration) {
    if (self.shade()) self.shade()->Begin(duration);
  });
  type.Method("StopShade", [](C& self) {
    if (self.shade()) self.shade()->End();
  });
  // Adds the present shake to a position and angles, and returns both.
  type.Method("CalculateShakerInfo", [](const C& self, Vector3 position, Vector3 eulerAngles) {
    self.CalculateShakerInfo(position, eulerAngles);
    return engine::Results{{engine::Value::Of(position), engine::Value::Of(eulerAngles)}};
  });
  type.Methods<&C::EnableBlur>();
  type.Method("MotionBlur", [](C& self, engine::Vector3 center, MotionBlurIntensity intensity) {
    if (self.newBloom()) self.newBloom()->StartMotionBlur(center, intensity);
  });
  type.Methods<&C::DoManRot>();
  type.Method("DoRunRot", [](C&, float) {});
  // The answer is false for any arguments, so a script that tests it takes the same branch each
  // time.
  type.Method("DoRunRotOppo", [](C&, const Transform*, const Transform*, bool) { return false; });
  type.Method("AssistRotateYOnAttack", [](C&, const Transform*, const Transform*) {});
  type.Method("StartWinRotate", [](C&) {});
  type.Method("StopWinRotate", [](C&) {});
}

}  // namespace battle
