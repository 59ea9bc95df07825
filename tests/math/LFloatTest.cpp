/*
 * Pins down the arithmetic of LFloat, a fixed-point number that keeps ten-thousandths in a 64-bit
 * integer, so raw 10000 is 1. Most expectations are raw values, because a result that is off by
 * one unit already counts as different. Compile-time checks settle which types may be mixed with
 * it, and the tests then cover rounding, wrapping, division by zero and conversions.
 */
#include "math/LFloat.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/base/Format.h"

namespace Lockstep::Math {
namespace {

constexpr LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}
constexpr int64_t kMin = std::numeric_limits<int64_t>::min();
constexpr int64_t kMax = std::numeric_limits<int64_t>::max();

// Operators must only compile with types that can't be confused with another one.
template <class T>
constexpr bool kMultiplies = requires(LFloat a, T b) {
  a* b;
};
template <class T>
constexpr bool kAdds = requires(LFloat a, T b) {
  b + a;
};
template <class T>
constexpr bool kCompares = requires(LFloat a, T b) {
  a < b;
};
// An operand must work in all three operators and a refused type in none, so a type that works in
// only some of them fails both checks.
template <class T>
constexpr bool kOperand = kMultiplies<T>&& kAdds<T>&& kCompares<T>;
template <class T>
constexpr bool kRefused = !kMultiplies<T> && !kAdds<T> && !kCompares<T>;
static_assert(kOperand<int32_t> && kOperand<int64_t> && kOperand<float> && kOperand<LFloat>);
static_assert(kRefused<uint32_t> && kRefused<uint64_t> && kRefused<bool> && kRefused<char>);
// Only the 64-bit integer converts silently; an int32_t has to be converted explicitly.
static_assert(std::is_convertible_v<int64_t, LFloat> && !std::is_convertible_v<int32_t, LFloat>);
static_assert(!std::is_constructible_v<LFloat, bool> && !std::is_constructible_v<LFloat, uint32_t>);
static_assert(std::is_trivially_copyable_v<LFloat> && sizeof(LFloat) == 8);

TEST(LFloat, ArithmeticTruncatesWrapsAndNeverTraps) {
  // Products are divided by 10000 and quotients multiplied by it first: 1.5 * 1.5 is 15000 * 15000
  // / 10000 = 22500, and 1 / 3 is 10000 * 10000 / 30000 = 3333. The rest is cut off towards zero,
  // so -3333 and not -3334. Overflow wraps around: the smallest value minus 1 goes 10000 units
  // down and arrives at kMax - 9999.
  const struct {
    LFloat result;
    int64_t raw;
  } cases[] = {
      {Raw(15000) * Raw(15000), 22500},
      {Raw(-15000) * Raw(15000), -22500},
      {Raw(-1) * Raw(9999), 0},
      {Raw(10000) / Raw(30000), 3333},
      {Raw(-10000) / Raw(30000), -3333},
      {Raw(kMax) + Raw(1), kMin},
      {Raw(kMin) - 1, kMax - 9999},
      {-Raw(kMin), kMin},
      {Raw(int64_t{1} << 62) * Raw(4), 0},
      // Whole numbers are scaled in sums, not in products.
      {Raw(1) + 2, 20001},
      {2 - Raw(1), 19999},
      {Raw(70000) * 2, 140000},
      {Raw(70000) / int64_t{2}, 35000},
      {7 / Raw(20000), 35000},
      // Divisions that a processor would trap on.
      {Raw(5) / Raw(0), 0},
      {Raw(5) / 0, 0},
      {5 / Raw(0), 0},
      {Raw(kMin) / -1, kMin},
      {Raw(kMin) / int64_t{-1}, kMin},
      // 2^59 * 10000 wraps to the smallest value.
      {Raw(int64_t{1} << 59) / Raw(-1), kMin},
  };
  for (const auto& c : cases) EXPECT_EQ(c.result._val, c.raw) << &c - cases;
}

TEST(LFloat, Compares) {
  EXPECT_TRUE(Raw(30000) == 3 && 3 == Raw(30000));
  EXPECT_TRUE(Raw(30001) > 3 && int64_t{3} < Raw(30001) && Raw(29999) != 3);
  EXPECT_EQ(Raw(1).CompareTo(Raw(2)), -1);
  EXPECT_EQ(Raw(2).CompareTo(Raw(2)), 0);
  EXPECT_EQ(Raw(kMax).CompareTo(Raw(kMin)), 1);
  // The hash keeps the lower 32 bits, so 2^32 + 5 and 5 share one.
  EXPECT_EQ(Raw((int64_t{1} << 32) + 5).GetHashCode(), 5);
}

TEST(LFloat, ConvertsFromNumbers) {
  EXPECT_EQ(LFloat(0.1f)._val, 1000);
  EXPECT_EQ(LFloat(1.0e-5f)._val, 0);
  // -1.9 units become -1: conversion cuts off towards zero instead of rounding.
  EXPECT_EQ(LFloat(-0.00019f)._val, -1);
  EXPECT_EQ(LFloat(0.29)._val, 2900);
  EXPECT_EQ(LFloat(int16_t{-3})._val, -30000);
  EXPECT_EQ(LFloat(std::numeric_limits<int32_t>::max())._val, 21474836470000);
  // With a string in front the number counts thousandths, so 7 becomes raw 7000; with a bool it is
  // the raw value itself.
  EXPECT_EQ(LFloat("old", 7)._val, 7000);
  EXPECT_EQ(LFloat(false, 7)._val, 7);
}

TEST(LFloat, ConvertsToNumbers) {
  // Below zero the three ways part: raw -15000, which is -1.5, truncates to -1, has the floor -2
  // and the ceiling -1.
  const struct {
    int64_t raw;
    int32_t truncated, floor, ceil;
  } cases[] = {{0, 0, 0, 0},         {1, 0, 0, 1},        {9999, 0, 0, 1},   {10000, 1, 1, 1},
               {19999, 1, 1, 2},     {-1, 0, -1, 0},      {-9999, 0, -1, 0}, {-10000, -1, -1, -1},
               {-10001, -1, -2, -1}, {-15000, -1, -2, -1}};
  for (const auto& c : cases) {
    EXPECT_EQ(Raw(c.raw).ToInt(), c.truncated) << c.raw;
    EXPECT_EQ(Raw(c.raw).Floor(), c.floor) << c.raw;
    EXPECT_EQ(Raw(c.raw).Ceil(), c.ceil) << c.raw;
  }
  // Only the lower 16 bits remain: 65537 - 65536 = 1.
  EXPECT_EQ(static_cast<int16_t>(LFloat(65537)), 1);
  // The two conversions give slightly different doubles, and neither is the one nearest to 0.0003.
  // Both are compared exactly, so replacing one by the other would show.
  EXPECT_EQ(Raw(3).ToDouble(), 0.00029999998514540493);
  EXPECT_EQ(static_cast<double>(Raw(3)), 0.00029999999242136255);
  EXPECT_EQ(engine::Format("{0}", Raw(-15000)), "-1.5");
}

}  // namespace
}  // namespace Lockstep::Math
