#include "battle/stage/props/Wave.h"

#include "battle/room/ports/Shows.h"
#include "core/Messenger.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/rendering/Renderer.h"

namespace battle {

void Wave::OnCreated() {
  const auto* const renderer = GetComponent<engine::Renderer>();
  mat = renderer ? renderer->GetSharedMaterial() : nullptr;
  if (!mat) return;
  for (Ripple& ripple : ripples_) Begin(ripple);
  Listen("OnApplyQuality", &Wave::OnApplyQuality);
  OnApplyQuality();
}

void Wave::Begin(Ripple& ripple) const {
  auto& random = engine::Service<engine::Random>();
  ripple.startTime = engine::World::Get().GetTime().now - random.Below(0, waveIntervalRange);
  ripple.x = random.Between(waveRangeStart, waveRangeEnd);
  ripple.y = random.Between(waveRangeStart, waveRangeEnd);
}

void Wave::OnApplyQuality() {
  constexpr int32_t kMed = 1;
  constexpr int32_t kHigh = 2;
  const int32_t quality = RoomHooks::GetQuality ? RoomHooks::GetQuality() : kHigh;
  SetEnabled(quality == kMed || quality == kHigh);
}

void Wave::OnEnabled() {
  if (mat) mat->SetFloat("_UseWave", 1);
}

void Wave::OnDisabled() {
  if (mat) mat->SetFloat("_UseWave", 0);
}

void Wave::OnFrame() {
  if (!mat) return;
  const double now = engine::World::Get().GetTime().now;
  std::vector<float> startX, startY, distance;
  for (Ripple& ripple : ripples_) {
    if (now - ripple.startTime > intervalTime) Begin(ripple);
    startX.push_back(ripple.x);
    startY.push_back(ripple.y);
    distance.push_back(static_cast<float>(now - ripple.startTime) * waveSpeed);
  }
  mat->SetFloat("_DistanceFactor", waveLenth);
  mat->SetFloat("_TimeFactor", timeFactor);
  mat->SetFloat("_TotalFactor", totalFactor);
  mat->SetFloat("_WaveWidth", waveWidth);
  mat->SetFloatArray("_StartPosX", std::move(startX));
  mat->SetFloatArray("_StartPosY", std::move(startY));
  mat->SetFloatArray("_CurWaveDis", std::move(distance));
}

void Wave::Describe(engine::TypeBuilder<Wave>& type) {
  type.Name("Wave").Base<Component>().Field("waveLenth", &Wave::waveLenth);
  type.Field("timeFactor", &Wave::timeFactor).Field("totalFactor", &Wave::totalFactor);
  type.Field("waveWidth", &Wave::waveWidth).Field("waveSpeed", &Wave::waveSpeed);
  type.Field("intervalTime", &Wave::intervalTime).Field("waveRangeStart", &Wave::waveRangeStart);
  type.Field("waveRangeEnd", &Wave::waveRangeEnd).Field("waveIntervalRange", &Wave::waveIntervalRange);
}

}  // namespace battle
