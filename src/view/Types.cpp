#include "view/Types.h"

#include "view/animation/AnimationPlayListener.h"
#include "view/animation/AnimationTransitionManager.h"
#include "view/animation/AnimatorHelpers.h"
#include "view/animation/MecanimAnimationCallback.h"
#include "view/animation/PassiveAnimCurveManager.h"
#include "view/camera/AddCameraAntialiasing.h"
#include "view/camera/CameraGyroController.h"
#include "view/camera/CameraSettings.h"
#include "view/camera/CameraZoomer.h"
#include "view/camera/FlyCam.h"
#include "view/camera/GameMainCamera.h"
#include "view/camera/RoomCamera.h"
#include "view/camera/RoomWinCamera.h"
#include "view/effects/EffectSequencer.h"
#include "view/effects/HeadFXController.h"
#include "view/looks/CameraObstacleHider.h"
#include "view/looks/DamageGlow.h"
#include "view/looks/FaceController.h"
#include "view/looks/MaterialSwitcher.h"
#include "view/looks/Shadow.h"
#include "view/looks/VisibleController.h"
#include "view/reflections/PlanarReflection.h"
#include "view/reflections/PlaneReflection.h"
#include "view/scene/CameraColorSetting.h"
#include "view/scene/DissolveDelay.h"
#include "view/scene/Flicker.h"
#include "view/scene/FogSetting.h"
#include "view/scene/Grass.h"
#include "view/scene/PlanarShadowSetting.h"
#include "view/scene/RenderToggle.h"
#include "view/scene/SceneSettings.h"
#include "view/scene/ShaderController.h"
#include "view/scene/SkyBoxSetting.h"
#include "view/screen/CameraBlur.h"
#include "view/screen/ClayShader.h"
#include "view/screen/HdrGlowFilter.h"
#include "view/screen/NewBloom.h"
#include "view/sound/Types.h"

namespace battle {

void CameraBlur::Describe(engine::TypeBuilder<CameraBlur>& type) {
  using Self = CameraBlur;
  type.Base<PostEffectsBase>().Fields<&Self::blurPower, &Self::downSample, &Self::iterations>();
}

void RegisterViewTypes() {
  using engine::Registry;
  Registry::Add<GameMainCamera>();
  Registry::Add<GameMainCamera::Space>();
  Registry::Add<CameraPositioner>();
  Registry::Add<CameraPositioner::State>();
  Registry::Add<CameraSettings>();
  Registry::Add<CameraBonus>();
  Registry::Add<CameraShaker>();
  Registry::Add<CameraShade>();
  Registry::Add<CameraOcclusionHandler>();
  Registry::Add<CameraBlur>();
  Registry::Add<NewBloom>();
  Registry::Add<MotionBlurIntensity>();
  Registry::Add<KeepBloomGlowForArt>();
  Registry::Add<HdrGlowFilter>();
  Registry::Add<ClayShader>();
  Registry::Add<PlaneReflection>();
  Registry::Add<PlanarReflection>();
  Registry::Add<CameraObstacleHider>();
  Registry::Add<EffectSequencer>();
  Registry::Add<HeadFXController>();
  Registry::Add<RendererHolder>();
  Registry::Add<Shadow>();
  Registry::Add<DamageGlow>();
  Registry::Add<CameraColorSetting>();
  Registry::Add<FogSetting>();
  Registry::Add<SkyBoxSetting>();
  Registry::Add<SkyBoxSettingApply>();
  Registry::Add<ShaderController>();
  Registry::Add<ShaderController::ColorMode>();
  Registry::Add<ShaderController::SkyBoxMode>();
  Registry::Add<ShaderController::FgMode>();
  Registry::Add<PlanarShadowSetting>();
  Registry::Add<SceneSettings>();
  Registry::Add<RenderToggle>();
  Registry::Add<Grass>();
  Registry::Add<GrassBrush>();
  Registry::Add<DissolveDelay>();
  Registry::Add<FireEffect>();
  Registry::Add<ScaleRotation>();
  Registry::Add<FlickerLight>();
  Registry::Add<Rotate>();
  Registry::Add<VisibleController>();
  Registry::Add<MaterialSwitcher>();
  Registry::Add<FaceController>();
  Registry::Add<CameraZoomer>();
  Registry::Add<CameraGyroController>();
  Registry::Add<WaypointCam>();
  Registry::Add<FlyCam>();
  Registry::Add<RoomCamera>();
  Registry::Add<RoomWinCamera>();
  Registry::Add<Antialiasing>();
  Registry::Add<AddCameraAntialiasing>();
  Registry::Add<AnimationPlayListener>();
  Registry::Add<AnimationTransitionManager>();
  Registry::Add<PassiveAnimCurveManager>();
  Registry::Add<AnimatorModifier>();
  Registry::Add<AnimationStateController>();
  Registry::Add<MecanimAnimationCallback>();
  RegisterSoundTypes();
}

}  // namespace battle
