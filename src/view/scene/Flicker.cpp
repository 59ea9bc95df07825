/*
 * Animates scene objects frame by frame, without keeping state of its own. Two components draw a
 * random scale and roll for `Jitter`, one draws random light values, and one turns its object at a
 * steady rate.
 */
#include "view/scene/Flicker.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Light.h"

namespace battle {
namespace {

float Pick(float min, float max) {
  return engine::Service<engine::Random>().Between(min, max);
}

// Uses one scale for all axes and replaces only the z angle; x and y stay as they are.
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
  // Separate statements fix which random number is drawn first, as C++ doesn't specify the order
  // in which call arguments are evaluated.
  const float scale = Pick(localScaleRandomMin, localScaleRandomMax);
  const float roll = Pick(localEulerAnglesRandomMin, localEulerAnglesRandomMax);
  Jitter(GetTransform(), scale, roll);
}

void ScaleRotation::OnFrame() {
  const float scale = Pick(0.8f, 1.2f);
  const float roll = Pick(0, 90);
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
  // The base is the lower limit: by default, the intensity lies between 0.3 and 3.3.
  light->intensity = CampfireIntensityBaseValue + Pick(0, CampfireIntensityFlickerValue);
  light->range = CampfireRangeBaseValue + Pick(0, CampfireRangeFlickerValue);
}

void Rotate::OnFrame() {
  // Scaled by the frame time: rate 90 and a frame of 0.02 seconds turn the object by 1.8 degrees
  // if `axis` has length 1.
  GetTransform().Rotate(axis * (engine::Service<engine::World>().GetTime().delta * rate));
}

}  // namespace battle
