// Values for the bars over heads, calculated without widgets.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace interface {

namespace heads {

// The most pieces in a bar. Scripts may give a weapon any amount of ammunition.
inline constexpr int32_t kMostMarks = 200;

// `cur / max`; 0 without a maximum.
float GetFraction(double cur, double max);
// Rounds halves to even. Accepts any number.
int32_t ToWhole(double value);
// Index of the alarm level for a share of health; null above all levels. `ratios` are the shares at which the
// levels begin, the highest first.
std::optional<size_t> FindAlarm(float fraction, std::span<const float> ratios);

// A bar of one piece with a mask that shrinks from the old value to the new one.
class ContinuousValue {
 public:
  struct Shown {
    float fraction = 0;
    int32_t maskFrom = 0;  // widths in pixels
    int32_t maskTo = 0;
  };
  Shown Update(double cur, double max, int32_t width);

 private:
  int32_t oldValue_ = 0;  // 0 before the first update
};

// A bar of one piece per `valuePerGrid` points. What was lost since the last update fades away.
class SegmentedValue {
 public:
  struct Segment {
    std::optional<float> fill;  // null for an empty piece
    std::optional<float> lost;
  };
  const std::vector<Segment>& Update(double cur, double max, int32_t valuePerGrid);

 private:
  int32_t oldValue_ = 0;  // 0 before the first update
  std::vector<Segment> segments_;
};

// How many cells of `perGridValue` points a bar of `maxValue` points has; not rounded, at least 1.
float GetGridStretch(int32_t maxValue, int32_t perGridValue);

}  // namespace heads

}  // namespace interface
