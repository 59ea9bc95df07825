// Values for the bars over heads, calculated without widgets.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace interface {

namespace heads {

// The highest number of pieces in a bar. Scripts may give a weapon any amount of ammunition.
inline constexpr int32_t kMostMarks = 200;

// Returns `cur / max`, or 0 if `max` isn't positive.
float GetFraction(double cur, double max);
// Rounds to the nearest integer, and halves to the even one.
int32_t ToWhole(double value);
// Returns the index of the alarm level for a fraction of the full health; null if the health is above all
// levels. `ratios` holds the fraction at which each level begins, the highest first.
std::optional<size_t> FindAlarm(float fraction, std::span<const float> ratios);

// Values for a bar of one piece. A mask over the bar shrinks from the old value to the new one.
class ContinuousValue {
 public:
  struct Shown {
    float fraction = 0;
    int32_t maskFrom = 0;  // width of the mask in pixels at the start of its animation; `maskTo` at the end
    int32_t maskTo = 0;
  };
  Shown Update(double cur, double max, int32_t width);

 private:
  int32_t oldValue_ = 0;  // value at the last update; 0 before the first one
};

// Values for a bar of several pieces, one per `valuePerGrid` points. The part that was lost since the last
// update fades away.
class SegmentedValue {
 public:
  struct Segment {
    std::optional<float> fill;  // how full the piece is; null if it is empty
    std::optional<float> lost;
  };
  const std::vector<Segment>& Update(double cur, double max, int32_t valuePerGrid);

 private:
  int32_t oldValue_ = 0;  // value at the last update; 0 before the first one
  std::vector<Segment> segments_;
};

// Returns how many cells of `perGridValue` points fit into a bar of `maxValue` points. The number isn't
// rounded (it may be 2.5) and is never below 1.
float GetGridStretch(int32_t maxValue, int32_t perGridValue);

}  // namespace heads

}  // namespace interface
