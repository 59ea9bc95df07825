// Ripples on water: three grow from points of the surface, and begin again somewhere else. Not at low
// quality.
#pragma once

#include <array>

#include "engine/Component.h"
#include "engine/stage/rendering/Material.h"

namespace battle {

class Wave final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Wave>& type);

  float waveLenth = 250;
  float timeFactor = -10;
  float totalFactor = 100;
  float waveWidth = 0.005f;
  float waveSpeed = 0.1f;
  float intervalTime = 2;  // seconds until a ripple begins again
  // Where they begin, in the surface's texture.
  float waveRangeStart = 0.45f;
  float waveRangeEnd = 0.55f;
  int32_t waveIntervalRange = 3;  // up to so many seconds old when it begins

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
