/*
 * Passes the light direction, colour and falloff of flat shadows to global shader values, where
 * the last `Apply` wins.
 */
#include "view/scene/PlanarShadowSetting.h"

#include "battle/data/GameGlobalSettings.h"
#include "engine/Service.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace battle {

void PlanarShadowSetting::Apply() const {
  const auto& options = GameGlobalSettings::GetPart(&GameGlobalSettings::plannerShadowOptions);
  // Only the direction comes from this component. Turning the forward vector keeps its length of
  // 1.
  const engine::Vector3 light = engine::Quaternion::Euler(lightRotation) * engine::Vector3::Forward();
  auto& globals = engine::Service<engine::RenderSettings>().globals;
  globals.Set("_LightDir", engine::Vector4{light.x, light.y, light.z, 1});
  globals.Set("_ShadowColor", options.shadowColor.AsVector());
  globals.Set("_ShadowFalloff", options.shadowFalloff);
}

}  // namespace battle
