/*
 * Pins the results of the fixed-point vector types to the last raw unit, where a raw value of
 * 10000 is 1. Many expected values are written as raw numbers, so a changed order of multiplying,
 * dividing or narrowing shows even when it shifts a result by only 0.0001. The static_asserts
 * settle at compile time which products and constructors exist; the tests then cover arithmetic,
 * turning, indexing, texts and the conversions to engine vectors.
 */
#include <gmock/gmock.h>

#include "engine/base/Format.h"
#include "math/LAxis.h"
#include "math/LMathExtension.h"

namespace Lockstep::Math {
namespace {

using testing::ThrowsMessage;

// The overloads differ by their number of arguments. Raw(1, 2, 3) is (0.0001, 0.0002, 0.0003),
// whereas LVector3(1, 2, 3) takes whole units.
constexpr LVector3 Raw(int64_t x, int64_t y, int64_t z) {
  return LVector3::FromRaw(x, y, z);
}
constexpr LVector2 Raw(int64_t x, int64_t y) {
  return LVector2::FromRaw(x, y);
}
constexpr LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}

// Of the integer types, only `int32_t` can be multiplied with a 2D vector. With others, it would be unclear
// whether the number is a raw value.
template <class T>
constexpr bool kScales = requires(LVector2 a, T b) {
  a* b;
};
static_assert(kScales<int32_t> && kScales<LFloat> && !kScales<int64_t> && !kScales<uint32_t> &&
              !kScales<bool>);
static_assert(LVector3(1, 2, 3) == Raw(10000, 20000, 30000) &&
              LVector3(1.5f, 0.5, LFloat::one).x == Raw(15000));
static_assert(!std::is_constructible_v<LVector3, unsigned, unsigned, unsigned>);
static_assert(std::is_trivially_copyable_v<LVector3> && sizeof(LVector3) == 24);

TEST(LVector, OnlySomeProductsKeep32Bits) {
  const LVector3 v = Raw(30000, -20000, 0);
  EXPECT_EQ(v * LFloat::half, Raw(15000, -10000, 0));
  EXPECT_EQ(v / LFloat::two, Raw(15000, -10000, 0));
  EXPECT_EQ(v / LFloat::zero, LVector3::zero);

  // Does not fit in 32 bits: 3000000000 - 2^32 = -1294967296. The operators with LFloat or a
  // vector and LMath::Lerp narrow their result this way, but LVector3::Scale and LVector3::Lerp
  // keep 64 bits. Swapping one for the other changes results from about 214748 units on.
  constexpr int64_t kBig = 3000000000, kNarrowed = -1294967296;
  const LVector3 big = Raw(kBig, 0, kBig), narrowed = Raw(kNarrowed, 0, kNarrowed);
  EXPECT_EQ(big * LFloat::one, narrowed);
  EXPECT_EQ(big / LFloat::one, narrowed);
  EXPECT_EQ(big * LVector3::one, narrowed);
  EXPECT_EQ(LMath::Lerp(LVector3::zero, big, LFloat::one), narrowed);
  EXPECT_EQ(LVector3::Scale(big, LVector3::one), big);
  EXPECT_EQ(LVector3::Lerp(LVector3::zero, big, LFloat::one), big);

  const LVector2 flat = Raw(kBig, 7);
  EXPECT_EQ(flat * LFloat::one, Raw(kNarrowed, 7));
  // Unlike its 3D namesake, the 2D Lerp narrows.
  EXPECT_EQ(LVector2::Lerp(LVector2::zero, flat, LFloat::one), Raw(kNarrowed, 7));
  EXPECT_EQ(flat * 2, Raw(2 * kBig, 14));
  EXPECT_EQ(flat / 2, Raw(kBig / 2, 3));
}

TEST(LVector, MeasuresAndNormalizes) {
  const LVector3 v = Raw(30000, 40000, 0);
  EXPECT_EQ(v.magnitude()._val, 50000);
  // (30000² + 40000²) / 10000 = 250000 raw, which is 25.
  EXPECT_EQ(v.sqrMagnitude()._val, 250000);
  EXPECT_EQ(v.normalized(), Raw(6000, 8000, 0));
  EXPECT_EQ(LVector3(v).Normalize(LFloat::f10), Raw(60000, 80000, 0));
  EXPECT_EQ(LVector3::zero.normalized(), LVector3::zero);
  EXPECT_EQ(LVector2::zero.normalized(), LVector2::zero);
  EXPECT_EQ(Raw(0, -7).normalized(), LVector2::down);
  // A tiny vector loses its length, and the distance its rounded squares.
  EXPECT_EQ(Raw(1, 1, 1).normalized(), LVector3::one);
  // The root of 3 is cut to 1, so dividing each component by it gives a full 1 above. Distance
  // divides the squares by 10000 first, which leaves 0.
  EXPECT_EQ(Raw(1, 1, 1).magnitude()._val, 1);
  EXPECT_EQ(LVector3::Distance(LVector3::zero, Raw(1, 1, 1))._val, 0);
}

TEST(LVector, MultipliesVectors) {
  EXPECT_EQ(LVector3::Cross(LVector3::up, LVector3::forward), LVector3::right);
  // One division for the whole sum.
  EXPECT_EQ(LVector3::Dot(Raw(1, 1, 1), Raw(4000, 4000, 4000))._val, 1);
  EXPECT_EQ(LVector2::Cross(LVector2::right, LVector2::up), LFloat::one);
  // With the number on the right the result is (s * y, -s * x), here (6, -3). On the left both
  // signs flip.
  EXPECT_EQ(LVector2::Cross(LVector2(LFloat(1), LFloat(2)), LFloat(3)), Raw(60000, -30000));
  EXPECT_EQ(LVector2::Cross(LFloat(3), LVector2(LFloat(1), LFloat(2))), Raw(-60000, 30000));
}

TEST(LVector, Turns) {
  // An angle turns counterclockwise, and the result is only near (0, 1).
  EXPECT_EQ(LVector2::right.Rotate(LFloat::f90), Raw(-34, 9999));
  const LVector2 v = Raw(1, 2);
  // The integer overload counts quarter turns clockwise, (x, y) to (y, -x), against the direction
  // of the angle overload. Four turns lead back to the start, so 5 equals 1.
  const LVector2 turned[] = {v, Raw(2, -1), Raw(-1, -2), Raw(-2, 1), v, Raw(2, -1)};
  for (int r = 0; r < 6; ++r) EXPECT_EQ(LVector2::Rotate(v, r), turned[r]) << r;
  EXPECT_THROW(LVector2::Rotate(v, -1), std::out_of_range);
  EXPECT_EQ(LMathExtension::RightVec(LVector2::right), LVector2::down);
  EXPECT_EQ(LMathExtension::LeftVec(LVector2::right), LVector2::up);
  // Degrees are measured from up: about 0 for up and -90 for left. The expected value repeats the
  // multiplication by Rad2Deg to carry the same rounding.
  EXPECT_EQ(LMathExtension::ToDeg(LVector2::up), LFloat::f90 - Raw(15708) * LMath::Rad2Deg);
  EXPECT_EQ(LMathExtension::ToDeg(LVector2::left), LFloat::f90 - Raw(31416) * LMath::Rad2Deg);
}

TEST(LVector, IndicesAreChecked) {
  LVector3 v(1, 2, 3);
  v[1] = LFloat(7);
  EXPECT_EQ(v, LVector3(1, 7, 3));
  EXPECT_THAT([&] { v[3]; }, ThrowsMessage<std::out_of_range>("vector idx invalid3"));
  EXPECT_THAT([] { LVector2::zero[-1]; }, ThrowsMessage<std::out_of_range>("vector idx invalid-1"));
  EXPECT_THAT([] { LAxis2D::identity[2]; }, ThrowsMessage<std::out_of_range>("vector idx invalid2"));
  EXPECT_THAT([] { LVector3Int::zero[3]; },
              ThrowsMessage<std::out_of_range>("Invalid Vector3Int index addressed: 3!"));
  EXPECT_THAT([] { LVector2Int::zero[2]; },
              ThrowsMessage<std::out_of_range>("Invalid Vector2Int index addressed: 2!"));
}

TEST(LVector, HashesAndPrints) {
  // The terms are multiplied out: 38699326 = 2 * 19349663 and 250478373 = 3 * 83492791.
  EXPECT_EQ(Raw(1, 2, 3).GetHashCode(), 73856093 ^ 38699326 ^ 250478373);
  EXPECT_EQ(Raw(2, 1).GetHashCode(), 196631);
  EXPECT_EQ(engine::Format("{0} {1}", Raw(10000, -5000, 1), LVector2::up), "(1,-0.5,0.0001) (0,1)");
  EXPECT_EQ(engine::Format("{0}", LVector3Int(1, -2, 3)), "(1, -2, 3)");
  EXPECT_EQ(LVector3Int(1, -2, 3).ToString("D2"), "(01, -02, 03)");
}

TEST(LAxis3D, ChangesFrames) {
  const LAxis3D axes(LVector3::back, LVector3::up, LVector3::right);
  // Each local component is the dot product with one axis: back gives -3, up 2 and right 1.
  EXPECT_EQ(axes.WorldToLocal(LVector3(1, 2, 3)), LVector3(-3, 2, 1));
  EXPECT_EQ(axes.LocalToWorld(LVector3(-3, 2, 1)), LVector3(1, 2, 3));
}

TEST(LVectorInt, WorksOnTheGrid) {
  EXPECT_EQ(LVector2Int(3, 4).magnitude()._val, 50000);
  EXPECT_EQ(LVector2Int::Distance(LVector2Int::zero, LVector2Int::one)._val, 14142);
  LVector2Int v(5, -5);
  v.Clamp(LVector2Int::zero, LVector2Int(3, 3));
  EXPECT_EQ(v, LVector2Int(3, 0));
  EXPECT_EQ(static_cast<LVector2Int>(LVector3Int(1, 2, 3)), LVector2Int(1, 2));
  // 65536² is 2^32, which wraps to 0 in 32 bits.
  EXPECT_EQ(LVector3Int(65536, 0, 0).sqrMagnitude(), 0);
}

TEST(LMathExtension, ConvertsAtTheBorder) {
  using E = LMathExtension;
  // Decimals beyond the fourth are cut towards zero: -1.9 raw becomes -1.
  EXPECT_EQ(E::ToLVector3(engine::Vector3{0.1f, -0.00019f, 2.5f}), Raw(1000, -1, 25000));
  const LVector2 v = Raw(10000, 20000);
  EXPECT_EQ(E::ToVector3(v), (engine::Vector3{1, 2, 0}));
  EXPECT_EQ(E::ToVector3XZ(v, LFloat(5)), (engine::Vector3{1, 5, 2}));
  EXPECT_EQ(E::ToLVector3(v), Raw(10000, 0, 20000));
  EXPECT_EQ(E::ToLVector3(v, 3), Raw(10000, 30000, 20000));
  EXPECT_EQ(E::ToLVector2XZ(LVector3(1, 2, 3)), Raw(10000, 30000));
  // Floor rounds down, so -0.0001 lands in cell -1. ToLVector2Int cuts towards zero and gives 0.
  EXPECT_EQ(E::Floor(Raw(-1, 19999)), LVector2Int(-1, 1));
  EXPECT_EQ(E::ToLVector2Int(Raw(-1, 19999)), LVector2Int(0, 1));
  const LVector3 list[] = {LVector3::up, LVector3::half};
  EXPECT_THAT(LVectorExtension::ToLVecArray(LVectorExtension::ToVecArray(list)),
              testing::ElementsAreArray(list));
}

}  // namespace
}  // namespace Lockstep::Math
