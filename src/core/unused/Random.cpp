/*
 * Draws numbers from a linear congruential generator whose whole state is `randSeed`; the other
 * functions reduce a draw of Next() to their range, so the same seed and order of calls repeat the
 * same results.
 */
#include "core/unused/Random.h"

#include "engine/base/Format.h"

namespace Lockstep::Util {
namespace {

template <class T>
void CheckOrder(const T& min, const T& max) {
  if (max < min) {
    throw ArgumentOutOfRange("minValue", engine::Format("'{0}' cannot be greater than {1}.", min, max));
  }
}

}  // namespace

uint32_t Random::Next() {
  // The state wraps at 64 bits, and the draw is its bits 16 to 47. Seed 1 gives the state
  // 1103551398 and the draw 16838.
  randSeed = randSeed * 1103515245 + 36153;
  return static_cast<uint32_t>(randSeed >> 16);
}

uint32_t Random::Next(uint32_t max) {
  const uint32_t draw = Next();
  return max == 0 ? 0 : draw % max;
}

int32_t Random::Next(int32_t max) {
  const int64_t draw = Next();
  return max == 0 ? 0 : static_cast<int32_t>(draw % max);
}

uint32_t Random::Range(uint32_t min, uint32_t max) {
  CheckOrder(min, max);
  return min + Next(max - min);
}

int32_t Random::Range(int32_t min, int32_t max) {
  // In 64 bits the distance can't overflow, even between the extreme int32_t values. For -2 and 3
  // it is 5, so the result is -2 to 2.
  const int64_t count = int64_t{max} - min;
  if (count <= 1) return min;
  return static_cast<int32_t>(min + Next() % count);
}

}  // namespace Lockstep::Util

namespace Lockstep::Math {

LFloat Random::Range(LFloat min, LFloat max) {
  Util::CheckOrder(min, max);
  const uint32_t count = static_cast<uint32_t>((max - min)._val);
  return LFloat::FromRaw(Wrap::Add<int64_t>(min._val, Next(count)));
}

LFloat Random::value() {
  return LFloat::FromRaw(Next() % 1000);
}

}  // namespace Lockstep::Math
