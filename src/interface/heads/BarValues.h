// What the bars over heads show, worked out apart from the widgets that show it.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace interface {

namespace heads {

// 0 when there is no maximum.
float GetFraction(double cur, double max);
// The nearest whole number of something on the screen, halves to even; any number will do.
int32_t ToWhole(double value);
// The stage of alarm for a share of the health, by the shares at which the stages begin, the mildest first;
// none above them.
std::optional<size_t> FindAlarm(float fraction, std::span<const float> ratios);

// A bar of one piece, and the mask behind it that shrinks from the value before to the new one.
class ContinuousValue {
 public:
  struct Shown {
    float fraction = 0;
    int32_t maskFrom = 0;  // widths
    int32_t maskTo = 0;
  };
  Shown Update(double cur, double max, int32_t width);

 private:
  int32_t oldValue_ = 0;  // 0 for none yet
};

// A bar of as many pieces as the maximum has; what was lost since the last update fades away.
class SegmentedValue {
 public:
  struct Segment {
    std::optional<float> fill;  // none where it is empty
    std::optional<float> lost;
  };
  const std::vector<Segment>& Update(double cur, double max, int32_t valuePerGrid);

 private:
  int32_t oldValue_ = 0;  // 0 for none yet
  std::vector<Segment> segments_;
};

// Lines over a bar, one for every so many points: how much wider the picture of lines is than the bar.
float GetGridStretch(int32_t maxValue, int32_t perGridValue);

}  // namespace heads

}  // namespace interface
