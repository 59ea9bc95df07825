// A curve through keys with tangents, as designers draw it: smooth between two keys, flat before the first
// and after the last.
#pragma once

#include <span>
#include <vector>

namespace engine {

struct CurveKey {
  float time = 0;
  float value = 0;
  float inTangent = 0;  // slope just before the key (`outTangent`: just after it); infinite for a step
  float outTangent = 0;
  bool operator==(const CurveKey&) const = default;
};

class Curve {
 public:
  Curve() = default;
  // Sorts the keys by time; keys of equal time keep their order.
  explicit Curve(std::vector<CurveKey> keys);

  std::span<const CurveKey> GetKeys() const { return keys_; }
  // Time of the last key; 0 without keys.
  float GetEnd() const { return keys_.empty() ? 0 : keys_.back().time; }
  // The curve's value at `time`; 0 without keys.
  float Evaluate(float time) const;
  bool operator==(const Curve&) const = default;

 private:
  std::vector<CurveKey> keys_;
};

}  // namespace engine
