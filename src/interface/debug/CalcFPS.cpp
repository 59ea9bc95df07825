/*
 * Counts frames until the interval has passed, then shows their average rate and starts counting
 * again from zero.
 */
#include "interface/debug/CalcFPS.h"

#include <algorithm>
#include <cmath>

#include "core/UtilExTools.h"
#include "engine/World.h"
#include "launcher/identity/Const.h"

namespace interface {

void CalcFPS::Describe(engine::TypeBuilder<CalcFPS>& type) {
  type.Base<Component>().Fields<&CalcFPS::label, &CalcFPS::updateInterval>();
}

void CalcFPS::OnCreated() {
  if (!label) label = GetComponent<engine::ui::Label>();
  if (!label) engine::Log::Error("label is not set to show fps!");
}

void CalcFPS::OnFrame() {
  if (!label) return;
  ++frames_;
  const double now = engine::Service<engine::World>().GetTime().realNow;
  // Update less often during performance measurements, as a new text costs time.
  const float interval = launcher::Const::DebugPerformance ? std::max(updateInterval, 5.0f) : updateInterval;
  if (now <= lastTime_ + interval) return;
  // 31 frames in 0.51 seconds are 60.8 per second, rounded up to 61.
  const double rate = std::ceil(frames_ / (now - lastTime_));
  // The clamp keeps the number in the range that the converter's name gives, so 144 is shown as
  // 100.
  label->SetText(UtilEx::ConvertIntToStringNoGC_0_To_100(static_cast<int32_t>(std::clamp(rate, 0.0, 100.0))));
  frames_ = 0;
  lastTime_ = now;
}

}  // namespace interface
