// Three ripples on water, which start again at random places. Off at low quality.
#pragma once

#include <array>

#include "engine/Component.h"
#include "engine/scene/rendering/Material.h"

namespace battle {

class Wave final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Wave>& type);

  float waveLenth = 250;
  float timeFactor = -10;
  float totalFactor = 100;
  float waveWidth = 0.005f;
  float waveSpeed = 0.1f;
  float intervalTime = 2;  // seconds until a ripple starts again

  // Range of the points where ripples start, in texture coordinates of the surface.
  float waveRangeStart = 0.45f;
  float waveRangeEnd = 0.55f;
  // Each ripple starts as if it had already run for a random time, in whole seconds below this number.
  int32_t waveIntervalRange = 3;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  struct Ripple {
    double startTime = 0;
    float x = 0;
    float y = 0;
  };
  void Begin(Ripple& ripple) const;
  void OnApplyQuality();

  engine::Ref<engine::Material> mat_;
  std::array<Ripple, 3> ripples_;
};

}  // namespace battle
