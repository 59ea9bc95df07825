/*
 * Feeds a water shader with the origins of ripples and the distances they have run. Each frame
 * restarts the ripples whose time is over, then passes the values on as parallel arrays with one
 * entry per ripple. The quality setting enables or disables the component, which in turn sets the
 * shader's wave switch.
 */
#include "battle/stage/props/Wave.h"

#include "battle/room/ports/LocalClient.h"
#include "core/MessengerEvents.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

void Wave::Describe(engine::TypeBuilder<Wave>& type) {
  type.Base<Component>()
      .Fields<&Wave::waveLenth, &Wave::timeFactor, &Wave::totalFactor, &Wave::waveWidth, &Wave::waveSpeed,
              &Wave::intervalTime, &Wave::waveRangeStart, &Wave::waveRangeEnd, &Wave::waveIntervalRange>();
}

void Wave::OnCreated() {
  const auto* const renderer = GetComponent<engine::Renderer>();
  mat_ = renderer ? renderer->GetSharedMaterial() : nullptr;
  if (!mat_) return;
  for (Ripple& ripple : ripples_) Begin(ripple);
  Listen(MessengerEvents::ON_APPLY_QUALITY, &Wave::OnApplyQuality);
  // The event only reports a change, so the current quality is applied once here.
  OnApplyQuality();
}

void Wave::Begin(Ripple& ripple) const {
  auto& random = engine::Service<engine::Random>();
  // A start in the past keeps the ripples out of step. With a range of 3 the shift is 0, 1 or 2
  // seconds; after a shift of 2, an `intervalTime` of 2 is used up and the ripple starts again in
  // the next frame.
  ripple.startTime = engine::Service<engine::World>().GetTime().now - random.Below(0, waveIntervalRange);
  ripple.x = random.Between(waveRangeStart, waveRangeEnd);
  ripple.y = random.Between(waveRangeStart, waveRangeEnd);
}

void Wave::OnApplyQuality() {
  const int32_t quality = LocalClient::current->GetQuality();
  SetEnabled(quality == core::GameQuality::Med || quality == core::GameQuality::High);
}

void Wave::OnEnabled() {
  if (mat_) mat_->SetFloat("_UseWave", 1);
}

void Wave::OnDisabled() {
  if (mat_) mat_->SetFloat("_UseWave", 0);
}

void Wave::OnFrame() {
  if (!mat_) return;
  const double now = engine::Service<engine::World>().GetTime().now;
  std::vector<float> startX, startY, distance;
  for (Ripple& ripple : ripples_) {
    if (now - ripple.startTime > intervalTime) Begin(ripple);
    startX.push_back(ripple.x);
    startY.push_back(ripple.y);
    // At a speed of 0.1, a ripple that started 1.5 seconds ago has run 0.15.
    distance.push_back(static_cast<float>(now - ripple.startTime) * waveSpeed);
  }
  mat_->SetFloat("_DistanceFactor", waveLenth);
  mat_->SetFloat("_TimeFactor", timeFactor);
  mat_->SetFloat("_TotalFactor", totalFactor);
  mat_->SetFloat("_WaveWidth", waveWidth);
  mat_->SetFloatArray("_StartPosX", std::move(startX));
  mat_->SetFloatArray("_StartPosY", std::move(startY));
  mat_->SetFloatArray("_CurWaveDis", std::move(distance));
}

}  // namespace battle
