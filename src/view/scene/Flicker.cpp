#include "view/scene/Flicker.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/rendering/Light.h"

namespace battle {
namespace {

float Draw(float min, float max) {
  return engine::Service<engine::Random>().Between(min, max);
}

void Jitter(engine::Transform& transform, float scale, float roll) {
  engine::Vector3 angles = transform.GetLocalEulerAngles();
  angles.z = roll;
  transform.SetLocalScale({scale, scale, scale});
  transform.SetLocalEulerAngles(angles);
}

}  // namespace

void FireEffect::Describe(engine::TypeBuilder<FireEffect>& type) {
  using F = FireEffect;
  type.Base<Component>()
      .Fields<&F::localScaleRandomMin, &F::localScaleRandomMax, &F::localEulerAnglesRandomMin,
              &F::localEulerAnglesRandomMax>();
}

void FireEffect::OnFrame() {
  const float scale = Draw(localScaleRandomMin, localScaleRandomMax);
  const float roll = Draw(localEulerAnglesRandomMin, localEulerAnglesRandomMax);
  Jitter(GetTransform(), scale, roll);
}

void ScaleRotation::OnFrame() {
  const float scale = Draw(0.8f, 1.2f);
  const float roll = Draw(0, 90);
  Jitter(GetTransform(), scale, roll);
}

void FlickerLight::Describe(engine::TypeBuilder<FlickerLight>& type) {
  using F = FlickerLight;
  type.Name("flick_light_simple").Base<Component>();
  type.Fields<&F::CampfireIntensityBaseValue, &F::CampfireIntensityFlickerValue, &F::CampfireRangeBaseValue,
              &F::CampfireRangeFlickerValue>();
}

void FlickerLight::OnFrame() {
  auto* const light = GetComponent<engine::Light>();
  if (!light) return;
  light->intensity = CampfireIntensityBaseValue + Draw(0, CampfireIntensityFlickerValue);
  light->range = CampfireRangeBaseValue + Draw(0, CampfireRangeFlickerValue);
}

void Rotate::OnFrame() {
  GetTransform().Rotate(axis * (engine::World::Get().GetTime().delta * rate));
}

}  // namespace battle
