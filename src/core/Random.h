// Seeded generators with a state of their own, each reproducible from its seed. The battle draws from
// core/UtilExRandom.h alone.
#pragma once

#include <concepts>
#include <stdexcept>

#include "math/LFloat.h"

namespace Lockstep::Util {

// Reversed bounds; names the parameter.
class ArgumentOutOfRange : public std::out_of_range {
 public:
  ArgumentOutOfRange(const char* parameter, const std::string& message)
      : std::out_of_range(message), parameter_(parameter) {}
  const char* Parameter() const { return parameter_; }

 private:
  const char* parameter_;
};

class Random {
 public:
  explicit Random(uint32_t seed) : randSeed(seed) {}

  uint64_t randSeed;

  uint32_t Next();
  // From 0 up to but not including `max`; 0 when `max` is 0.
  uint32_t Next(uint32_t max);
  int32_t Next(int32_t max);
  // From `min` up to but not including `max`; `min` when they are equal. Reversed unsigned bounds throw,
  // signed ones give `min`. The signed form makes no step when only `min` is possible.
  uint32_t Range(uint32_t min, uint32_t max);
  int32_t Range(int32_t min, int32_t max);
};

// One generator for whoever needs no own.
struct LRandom {
  static void SetSeed(uint32_t seed) { _i = Random(seed); }
  static uint32_t Next() { return _i.Next(); }
  static uint32_t Next(uint32_t max) { return _i.Next(max); }
  static int32_t Next(int32_t max) { return _i.Next(max); }
  static uint32_t Range(uint32_t min, uint32_t max) { return _i.Range(min, max); }
  static int32_t Range(int32_t min, int32_t max) { return _i.Range(min, max); }

  inline static Random _i{3274};
};

}  // namespace Lockstep::Util

namespace Lockstep::Math {

// The same sequence, with fixed-point draws.
class Random : public Util::Random {
 public:
  using Util::Random::Random;
  using Util::Random::Range;

  // Reversed bounds throw; equal ones give `min`.
  LFloat Range(LFloat min, LFloat max);
  // From 0 to 0.0999.
  LFloat value();
};

}  // namespace Lockstep::Math
