#include "view/Types.h"

#include "view/camera/CameraSettings.h"
#include "view/camera/GameMainCamera.h"
#include "view/effects/EffectSequencer.h"
#include "view/effects/HeadFXController.h"
#include "view/looks/DamageGlow.h"
#include "view/looks/EyeSight.h"
#include "view/looks/Shadow.h"

namespace battle {

void RegisterViewTypes() {
  using engine::Registry;
  Registry::Add<GameMainCamera>();
  Registry::Add<CameraPositioner>();
  Registry::Add<CameraSettings>();
  Registry::Add<CameraBonus>();
  Registry::Add<CameraShaker>();
  Registry::Add<CameraShade>();
  Registry::Add<CameraOcclusionHandler>();
  Registry::Add<EffectSequencer>();
  Registry::Add<HeadFXController>();
  Registry::Add<RendererHolder>();
  Registry::Add<Shadow>();
  Registry::Add<DamageGlow>();
  Registry::Add<EyeSight>();
}

}  // namespace battle
