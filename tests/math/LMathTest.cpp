/*
 * Pins down the fixed-point functions of LMath by raw results, where 10000 is 1 and angles are in
 * radians, so 31416 is half a turn. Sines and arctangents are held against fixed values, and the
 * arctangent also against floating point. The fast square root is compared with a second one that
 * works digit by digit. The remaining tests cover rounding, clamping, wrapping and empty input,
 * and then vectors.
 */
#include "math/LMath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace Lockstep::Math {
namespace {

constexpr LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}

struct Case {
  LFloat result;
  int64_t raw;
};
void Expect(std::initializer_list<Case> cases) {
  // The position in the list is printed, since the cases have no names.
  for (const Case& c : cases) EXPECT_EQ(c.result._val, c.raw) << "case " << &c - cases.begin();
}

TEST(LMath, SinesComeFromTheTable) {
  // Angles fold into one turn: 62831 + 62832 is a whole turn more than 62831, whose entry is 7199.
  // Arguments of Asin and Acos beyond 1 or -1 count as the limit, so 30000 gives the same as
  // 10000.
  Expect({{LMath::Sin(Raw(0)), 0},
          {LMath::Sin(Raw(15708)), 10000},
          {LMath::Sin(Raw(31416)), 0},
          {LMath::Sin(Raw(-15708)), -10000},
          {LMath::Sin(Raw(62831 + 62832)), LUTSin::table[7199]},
          // Rounded down twice: not 5000.
          {LMath::Sin(Raw(5236)), 4992},
          {LMath::Cos(Raw(0)), 10000},
          {LMath::Cos(Raw(15708)), 0},
          {LMath::Asin(Raw(10000)), 15707},
          {LMath::Asin(Raw(30000)), 15707},
          {LMath::Asin(Raw(-5000)), -5235},
          {LMath::Acos(Raw(-10000)), 31415},
          {LMath::Acos(Raw(-30000)), 31415}});
}

TEST(LMath, ArctangentFoldsTheOctants) {
  // The first argument is y. Only the ratio matters, so 3 and 4 give the same angle as 30000 and
  // 40000. The signs choose the quadrant: 10000 over -10000 is 135 degrees, which is 23562. For 0
  // and 0 the answer is 0.
  Expect({{LMath::Atan2(LFloat::one, LFloat::one), 7854},
          {LMath::Atan2(10000, -10000), 23562},
          {LMath::Atan2(-10000, -10000), -23562},
          {LMath::Atan2(0, -5), 31416},
          {LMath::Atan2(0, 0), 0},
          {LMath::Atan2(5, 0), 15708},
          {LMath::Atan2(-5, 0), -15708},
          {LMath::Atan2(1, 20000), 0},
          {LMath::Atan2(10000, 20000), 4637},
          {LMath::Atan2(20000, 10000), 11071},
          {LMath::Atan2(-10000, 20000), -4637},
          {LMath::Atan2(10000, -20000), 26779},
          {LMath::Atan2(3, 4), 6436},
          {LMath::Atan2(30000, 40000), 6436}});
  // The loop leaves out -180, because that direction is the same as 180 and the result there is
  // positive.
  for (int degree = -179; degree <= 180; ++degree) {
    const double angle = degree * 3.14159265358979 / 180;
    const LFloat result = LMath::Atan2(LFloat(std::sin(angle) * 10), LFloat(std::cos(angle) * 10));
    EXPECT_NEAR(static_cast<double>(result), angle, 0.0005) << degree;
  }
  // Products of huge coordinates wrap; the lookup stays inside the table.
  for (const int64_t huge : {std::numeric_limits<int64_t>::min(), int64_t{922337203685478}, INT64_MAX}) {
    EXPECT_LE(std::abs(LMath::Atan2(huge, int64_t{3})._val), LMath::LPI);
    EXPECT_LE(std::abs(LMath::Atan2(int64_t{-3}, huge)._val), LMath::LPI);
  }
}

TEST(LMath, RootsAreExactFloors) {
  // A failed ASSERT_EQ leaves only the lambda, so the loop goes on with the next number.
  const auto expectRoot = [](uint64_t a) { ASSERT_EQ(SquareRoot(a), SquareRootByDigits(a)) << a; };
  // A fixed start makes the numbers the same in each run, so a failure can be repeated.
  uint64_t random = 1;
  for (int i = 0; i < 200000; ++i) {
    random = random * 6364136223846793005u + 1442695040888963407u;
    // The shift spreads the numbers over all sizes, from 64 bits down to a single one.
    expectRoot(random >> (i % 64));
    // A square and its neighbours, where a root is easily one off.
    const uint64_t square = (random >> 32) * (random >> 32);
    expectRoot(square);
    // For a square of 0 this wraps to the largest number, which is a valid input as well.
    expectRoot(square - 1);
    expectRoot(square + 1);
    expectRoot(i);
  }
  expectRoot(std::numeric_limits<uint64_t>::max());
  static_assert(SquareRootByDigits(99) == 9 && SquareRootByDigits(UINT64_MAX) == UINT32_MAX);

  // A fixed-point root has to scale first: 2 is raw 20000, and the root of 20000 * 10000 is 14142.
  // The integer form below takes plain numbers, so 65536 * 65536 gives 65536. Negative input gives
  // 0 in both.
  Expect({{LMath::Sqrt(Raw(20000)), 14142}, {LMath::Sqrt(Raw(10000)), 10000}, {LMath::Sqrt(Raw(-1)), 0}});
  EXPECT_EQ(LMath::Sqrt(int64_t{4294967296}), 65536);
  EXPECT_EQ(LMath::Sqrt(-4), 0);
}

TEST(LMath, RoundsAndMixes) {
  // 2.5 becomes 2 and -2.5 becomes -2; one unit further from zero gives 3 and -3. Lerp goes past
  // its end for 1.5, while InverseLerp stops at 0 and also gives 0 for a range without length.
  // From 1 to 3, the value 1.5 lies at a quarter: 2500.
  Expect({{LMath::Round(Raw(25000)), 20000},
          {LMath::Round(Raw(25001)), 30000},
          {LMath::Round(Raw(-25000)), -20000},
          {LMath::Round(Raw(-25001)), -30000},
          {LMath::Lerp(Raw(0), Raw(10000), Raw(15000)), 15000},
          // The offset wraps at 32 bits.
          {LMath::Lerp(Raw(5), Raw(3000000005), Raw(10000)), 3000000005 - 4294967296},
          {LMath::InverseLerp(Raw(2), Raw(2), Raw(9)), 0},
          {LMath::InverseLerp(Raw(10000), Raw(30000), Raw(15000)), 2500},
          {LMath::InverseLerp(Raw(30000), Raw(10000), Raw(50000)), 0},
          {LMath::MoveTowardsAngle(Raw(10000), Raw(5000), Raw(1000)), 5000},
          {LMath::MoveTowardsAngle(Raw(1000), Raw(5000), Raw(1000)), 2000},
          {LMath::Max(std::span<const LFloat>{}), 0}});
  EXPECT_EQ(LMath::FloorToInt(Raw(-1)), -1);
  EXPECT_EQ(LMath::FloorToInt(Raw(-10000)), -1);
  EXPECT_EQ(LMath::Sign(Raw(-1)), -1);
  EXPECT_FALSE(LMath::SameSign(Raw(0), Raw(1)));
  const int32_t values[] = {-3, -7, -1};
  EXPECT_EQ(LMath::Max(values), -1);
  EXPECT_EQ(LMath::Min(values), -7);
  // The smallest int32_t has no positive counterpart, so it comes back negative.
  EXPECT_EQ(LMath::Abs(std::numeric_limits<int32_t>::min()), std::numeric_limits<int32_t>::min());
}

TEST(LMath, FindsPowersOfTwo) {
  EXPECT_EQ(LMath::CeilPowerOfTwo(5), 8);
  EXPECT_EQ(LMath::CeilPowerOfTwo(8), 8);
  // Zero is an edge where the functions differ: CeilPowerOfTwo keeps 0, RoundPowOfTwo gives 1, and
  // IsPowerOfTwo accepts 0.
  EXPECT_EQ(LMath::CeilPowerOfTwo(0), 0);
  EXPECT_EQ(LMath::RoundPowOfTwo(0u), 1u);
  EXPECT_EQ(LMath::RoundPowOfTwo(uint64_t{5} << 40), uint64_t{8} << 40);
  EXPECT_TRUE(LMath::IsPowerOfTwo(0) && LMath::IsPowerOfTwo(64) && !LMath::IsPowerOfTwo(65));
}

TEST(LMath, MovesVectors) {
  const LVector3 far{0, 0, 10};
  EXPECT_EQ(LMath::MoveTowards(LVector3::zero, far, LFloat(3)), LVector3(0, 0, 3));
  // A step as long as the whole way ends exactly on the target.
  EXPECT_EQ(LMath::MoveTowards(LVector3::zero, far, LFloat(10)), far);
  EXPECT_EQ(LMath::AngleInt(LVector3::up, LVector3::right)._val, 15707);
  // The frame of a view to the right; the scale's x holds for all directions.
  const LVector3 point{1, 2, 3}, place{10, 0, 0};
  // With the view to the right, the point's z runs along x and its x along negative z: 10 + 3 =
  // 13, and 1 becomes -1. Scaled by 2 that is 10 + 6 = 16, 4 and -2.
  EXPECT_EQ(LMath::Transform(point, LVector3::right, place), LVector3(13, 2, -1));
  EXPECT_EQ(LMath::Transform(point, LVector3::right, place, LVector3(2, 7, 7)), LVector3(16, 4, -2));
}

}  // namespace
}  // namespace Lockstep::Math
