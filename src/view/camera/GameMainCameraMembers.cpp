// What scripts may ask of the main camera.
#include "view/camera/GameMainCamera.h"

namespace battle {

void DescribeType(engine::TypeBuilder<GameMainCamera::Space>& type) {
  type.Name("GameMainCamera.Space").Enumerator("World", GameMainCamera::Space::World);
  type.Enumerator("Self", GameMainCamera::Space::Self);
}

void GameMainCamera::FreeMoveInfo::Describe(engine::TypeBuilder<FreeMoveInfo>& type) {
  using I = FreeMoveInfo;
  type.Name("GameMainCamera.FreeMoveInfo").Constructor<>();
  type.Property("moveDuration", &I::moveDuration).Property("toTargetFixDis", &I::toTargetFixDis);
  type.Property("targetPos", &I::targetPos).Property("incrementRot", &I::incrementRot);
  type.Property("posBegin", &I::posBegin).Property("posEnd", &I::posEnd);
  type.Property("rotBegin", &I::rotBegin).Property("rotEnd", &I::rotEnd);
  type.Method("CopyFrom", &I::CopyFrom);
}

void GameMainCamera::Describe(engine::TypeBuilder<GameMainCamera>& type) {
  using C = GameMainCamera;
  engine::Registry::Add<FreeMoveInfo>();
  type.Name("GameMainCamera");
  type.StaticProperty(
      "Instance", +[] { return &instance(); });
  type.Property("camera", &C::camera).Property("audioListener", &C::audioListener);
  type.Property("isValid", &C::isValid).Property("startFollow", &C::startFollow);
  type.Property("forcedFollowTarget", &C::forcedFollowTarget);
  type.Property("onGameMainCameraChanged", &C::onGameMainCameraChanged);
  type.Method("SetGameMainCamera", &C::SetGameMainCamera);
  type.Method("SetFollowTarget", static_cast<void (C::*)(Player*)>(&C::SetFollowTarget));
  type.Method("SetFollowTarget", static_cast<void (C::*)(engine::Transform*)>(&C::SetFollowTarget));
  type.Method("FollowImmediatly", &C::FollowImmediatly);
  type.Method("IsInHorizontal", &C::IsInHorizontal).Method("IsInVertical", &C::IsInVertical);
  type.Method("StartFreeMoveByPath", &C::StartFreeMoveByPath);
  type.Method("StartFreeMove", &C::StartFreeMove).Method("FreeMoveToTarget", &C::FreeMoveToTarget);
  type.Method("FreeMoveToTargetByPath", &C::FreeMoveToTargetByPath);
  type.Method("FreeMoveToInitPos", &C::FreeMoveToInitPos).Method("StopFreeMove", &C::StopFreeMove);
  type.Method("RecoverFreeMove", &C::RecoverFreeMove);
  type.Method(
      "RecoverFrom", +[](C& self, const engine::Transform& src, Action onCompleted) {
        self.RecoverFrom(src.GetPosition(), src.GetRotation(), std::move(onCompleted));
      });
  type.Method("MoveDirectly", &C::MoveDirectly).Method("SetCameraInitPosByPath", &C::SetCameraInitPosByPath);
  type.Method("ResetToInitPosition", &C::ResetToInitPosition);
  type.Method("SetEnabled", &C::SetEnabled).Method("SetVisible", &C::SetVisible);
  type.Method("GetFromToRotation", &C::GetFromToRotation).Method("GetScr4eenPos", &C::GetScr4eenPos);
  type.Method("GetSccreenCenter", &C::GetSccreenCenter).Method("SetRenderTarget", &C::SetRenderTarget);
  DescribeHooks(type);
}

// Each reaches a part of the camera, if that is there.
void GameMainCamera::DescribeHooks(engine::TypeBuilder<GameMainCamera>& type) {
  using C = GameMainCamera;
  using engine::Transform;
  type.Method(
      "ScaleCameraView", +[](C& self, float dis, float speed) {
        if (self.positioner()) self.positioner()->ScaleCameraView(dis, speed);
      });
  type.Method(
      "ResetCameraView", +[](C& self) {
        if (self.positioner()) self.positioner()->ResetCameraView();
      });
  type.Method(
      "SwitchState", +[](C& self, CameraPositioner::State state) {
        if (self.positioner()) self.positioner()->SwitchState(state);
      });
  type.Method(
      "StartCustomState", +[](C& self, const CameraPositioner::StateData& state) {
        if (self.positioner()) self.positioner()->StartCustomState(state);
      });
  type.Method(
      "StopCustomState", +[](C& self) {
        if (self.positioner()) self.positioner()->StopCustomState();
      });
  type.Method(
      "StartBattleCamera", +[](C& self, const BattleCameraArgs& args) {
        if (self.positioner()) self.positioner()->StartBattleCamera(args);
      });
  // Scripts wait for its end, with or without a rig.
  type.Method(
      "StartStageEndCamera", +[](C& self, Action ended) {
        if (self.positioner()) {
          self.positioner()->StartStageEndCamera(std::move(ended));
        } else if (ended) {
          ended();
        }
      });
  type.Method(
      "StopCurrentAction", +[](C& self) {
        if (self.positioner()) self.positioner()->StopCurrentAction();
      });
  type.Method(
      "Shake", +[](C& self, CameraShakeIntensity intensity) {
        if (self.shaker()) self.shaker()->Shake(intensity);
      });
  type.Method(
      "StartShade", +[](C& self, float duration) {
        if (self.shade()) self.shade()->Begin(duration);
      });
  type.Method(
      "StopShade", +[](C& self) {
        if (self.shade()) self.shade()->End();
      });
  type.Method("EnableBlur", &C::EnableBlur);
  type.Method(
      "MotionBlur", +[](C& self, engine::Vector3 center, MotionBlurIntensity intensity) {
        if (self.newBloom()) self.newBloom()->StartMotionBlur(center, intensity);
      });
  type.Method("DoManRot", &C::DoManRot);
  type.Method(
      "DoRunRot", +[](C&, float) {});
  type.Method(
      "DoRunRotOppo", +[](C&, const Transform*, const Transform*, bool) { return false; });
  type.Method(
      "AssistRotateYOnAttack", +[](C&, const Transform*, const Transform*) {});
  type.Method(
      "StartWinRotate", +[](C&) {});
  type.Method(
      "StopWinRotate", +[](C&) {});
}

}  // namespace battle
