/*
 * Puts the view's components, and the types nested in some of them, into the engine's type
 * registry. One call of `RegisterViewTypes` adds the whole list and then lets the sound classes
 * add theirs. The list needs the complete classes, hence the long row of headers. Of the listed
 * classes, only `CameraBlur` is described here.
 */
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

// Tells the registry the base class and three fields of `CameraBlur`. A new field must be added to
// this list before the registry can know of it.
void CameraBlur::Describe(engine::TypeBuilder<CameraBlur>& type) {
  using Self = CameraBlur;
  type.Base<PostEffectsBase>().Fields<&Self::blurPower, &Self::downSample, &Self::iterations>();
}

void RegisterViewTypes() {
  using engine::Registry;
  // Types nested in a class need their own place in the list, as `ShaderController::ColorMode`
  // has; naming the class alone doesn't add them here. `Transitions` is absent because
  // `AnimationTransitionManager::Describe` adds it.
  engine::AddTypes<
      GameMainCamera, GameMainCamera::Space, CameraPositioner, CameraPositioner::State, CameraSettings,
      CameraBonus, CameraShaker, CameraShade, CameraOcclusionHandler, CameraBlur, NewBloom,
      MotionBlurIntensity, KeepBloomGlowForArt, HdrGlowFilter, ClayShader, PlaneReflection, PlanarReflection,
      CameraObstacleHider, EffectSequencer, HeadFXController, RendererHolder, Shadow, DamageGlow,
      CameraColorSetting, FogSetting, SkyBoxSetting, SkyBoxSettingApply, ShaderController,
      ShaderController::ColorMode, ShaderController::SkyBoxMode, ShaderController::FgMode,
      PlanarShadowSetting, SceneSettings, RenderToggle, Grass, GrassBrush, DissolveDelay, FireEffect,
      ScaleRotation, FlickerLight, Rotate, VisibleController, MaterialSwitcher, FaceController, CameraZoomer,
      CameraGyroController, WaypointCam, FlyCam, RoomCamera, RoomWinCamera, Antialiasing,
      AddCameraAntialiasing, AnimationPlayListener, AnimationTransitionManager, PassiveAnimCurveManager,
      AnimatorModifier, AnimationStateController, MecanimAnimationCallback>();
  // The sound classes have a list of their own. Calling it here gives callers of this function
  // both lists with one call.
  RegisterSoundTypes();
}

}  // namespace battle
