// Unused: battles draw from core/UtilExRandom.h, visuals and sounds from engine/Random.h.
// Random generators, each with its own state and reproducible from its seed. Battles must use
// core/UtilExRandom.h instead.
#pragma once

#include <concepts>
#include <stdexcept>

#include "math/LFloat.h"

namespace Lockstep::Util {

// Thrown for reversed bounds; names the parameter.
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
  // From 0 to max - 1; 0 if `max` is 0.
  uint32_t Next(uint32_t max);
  int32_t Next(int32_t max);
  // From min to max - 1; `min` if they are equal. For reversed bounds the unsigned function throws, and the
  // signed one returns `min`. If only `min` is possible, the signed function doesn't advance the generator.
  uint32_t Range(uint32_t min, uint32_t max);
  int32_t Range(int32_t min, int32_t max);
};

// A shared generator, for code that needs no generator of its own.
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

// The same generator, with functions for fixed-point numbers.
class Random : public Util::Random {
 public:
  using Util::Random::Random;
  using Util::Random::Range;

  // Throws for reversed bounds; equal bounds return `min`.
  LFloat Range(LFloat min, LFloat max);
  // 0 to 0.0999.
  LFloat value();
};

}  // namespace Lockstep::Math
