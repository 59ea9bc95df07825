/*
 * Turns a current and a maximum value into the numbers that a bar draws. The two classes remember
 * the value of their last update, so each bar needs an instance of its own, and the result depends
 * on the order of updates.
 */
#include "interface/heads/BarValues.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Convert.h"

namespace interface {

namespace heads {

float GetFraction(double cur, double max) {
  return max > 0 ? static_cast<float>(cur) / static_cast<float>(max) : 0;
}

int32_t ToWhole(double value) {
  return engine::TruncateTo<int32_t>(engine::RoundHalfEven(value));
}

std::optional<size_t> FindAlarm(float fraction, std::span<const float> ratios) {
  // With ratios of 0.5 and 0.2, a fraction of 0.5 or 0.3 gives 0, and 0.1 gives 1. Levels after
  // the second are ignored.
  if (ratios.empty() || fraction > ratios[0]) return {};
  return ratios.size() > 1 && fraction <= ratios[1] ? 1 : 0;
}

ContinuousValue::Shown ContinuousValue::Update(double cur, double max, int32_t width) {
  // Without an old value, the mask starts at the present one and doesn't move. This also happens
  // after a value of 0.
  if (oldValue_ == 0) oldValue_ = engine::TruncateTo<int32_t>(cur);
  const float whole = static_cast<float>(width), fraction = GetFraction(cur, max);
  // With a maximum of 100 and a width of 200, a fall from 80 to 50 moves the mask from 160 to 100.
  const Shown shown{fraction, ToWhole(whole * GetFraction(oldValue_, max)),
                    ToWhole(std::clamp(fraction, 0.0f, 1.0f) * whole)};
  oldValue_ = engine::TruncateTo<int32_t>(cur);
  return shown;
}

const std::vector<SegmentedValue::Segment>& SegmentedValue::Update(double cur, double max,
                                                                   int32_t valuePerGrid) {
  const int32_t per = std::max(valuePerGrid, 1);
  const auto grid = static_cast<float>(per);
  if (oldValue_ == 0) oldValue_ = engine::TruncateTo<int32_t>(cur);
  const auto count =
      std::min(engine::TruncateTo<int32_t>(std::ceil(static_cast<float>(max) / grid)), kMostMarks);
  // For 130 points in pieces of 100, `full` is 1 and `rest` is 0.3.
  const auto full = engine::TruncateTo<int32_t>(cur / per);
  float rest = static_cast<float>(cur - static_cast<double>(per) * full) / grid;
  // A maximum of 250 ends in half a piece, which is drawn full when the value is at its maximum.
  if (rest > 0 && cur >= max) rest = 1;
  const bool fell = oldValue_ > cur;
  const int32_t oldIndex = fell ? oldValue_ / per : -1;
  const float oldRest = oldValue_ < max ? static_cast<float>(oldValue_ % per) / grid : 1;

  segments_.assign(static_cast<size_t>(std::max(count, 0)), {});
  for (int32_t i = 0; i < count; ++i) {
    Segment& segment = segments_[static_cast<size_t>(i)];
    if (i < full) segment.fill = 1.0f;
    if (i == full && rest > 0) segment.fill = rest;
    // After a fall from 230 to 130, piece 1 has lost 1 and piece 2 has lost 0.3. Without a fall,
    // `oldIndex` is -1 and no piece matches.
    if (i >= full && i <= oldIndex) segment.lost = i == oldIndex ? oldRest : 1;
  }
  oldValue_ = engine::TruncateTo<int32_t>(cur);
  return segments_;
}

float GetGridStretch(int32_t maxValue, int32_t perGridValue) {
  return std::max(static_cast<float>(maxValue) / static_cast<float>(std::max(perGridValue, 1)), 1.0f);
}

}  // namespace heads

}  // namespace interface
