/*
 * Checks the fixed-point rotations in two ways. Within a tolerance they must turn points as the
 * engine's floating-point rotations do, so that the simulation matches what is drawn. Where
 * clients have to agree, the raw values must be exact, including those for odd input such as an
 * axis without length. The tests of LMatrix33 fix its storage order, its products and its
 * conversion to angles, and the last test fixes the texts of the errors.
 */
#include "math/LQuaternion.h"

#include <gmock/gmock.h>

#include "math/LMathExtension.h"

namespace Lockstep::Math {
namespace {

using testing::ThrowsMessage;

constexpr LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}
constexpr LQuaternion Raw(int64_t x, int64_t y, int64_t z, int64_t w) {
  return {Raw(x), Raw(y), Raw(z), Raw(w)};
}

// Compares a fixed-point result with that of the engine's floating-point rotations. They may differ by
// `tolerance`.
void ExpectNear(const LVector3& fixed, engine::Vector3 real, float tolerance, const std::string& what) {
  // Rotated points are compared instead of the quaternions, because a quaternion and its negative
  // have different components but turn a point alike.
  EXPECT_LT(engine::Distance(LMathExtension::ToVector3(fixed), real), tolerance) << what;
}

TEST(LQuaternion, AgreesWithTheRenderedWorld) {
  const engine::Vector3 point{1, 2, 3};
  const LVector3 fixedPoint = LMathExtension::ToLVector3(point);
  for (int x = -80; x <= 80; x += 40) {
    for (int y = -170; y <= 170; y += 34) {
      for (int z = -150; z <= 150; z += 75) {
        const std::string what = LVector3(x, y, z).ToString();
        const engine::Vector3 angles{float(x), float(y), float(z)};
        const engine::Quaternion real = engine::Quaternion::Euler(angles);
        const LQuaternion fixed = LQuaternion::Euler(LFloat(x), LFloat(y), LFloat(z));
        ExpectNear(fixed * fixedPoint, real * point, 0.08f, what);
        // And back through matrix and angles.
        ExpectNear(LQuaternion::Euler(fixed.eulerAngles()) * fixedPoint, real * point, 0.15f, what);
        ExpectNear(LQuaternion::MatrixToQuaternion(LQuaternion::QuaternionToMatrix(fixed)) * fixedPoint,
                   real * point, 0.1f, what);
        LFloat angle;
        LVector3 axis;
        fixed.ToAngleAxis(angle, axis);
        ExpectNear(LQuaternion::AngleAxis(angle, axis) * fixedPoint, real * point, 0.15f, what);

        const engine::Quaternion other = engine::Quaternion::Euler({10, 20, 30});
        const LQuaternion fixedOther = LQuaternion::Euler(LVector3(10, 20, 30));
        ExpectNear((fixed * fixedOther) * fixedPoint, (real * other) * point, 0.1f, what);
        // At a right angle both ways round are equally short.
        if (std::abs(real.Dot(other)) < 0.01f) continue;
        // Only the interpolations depend on which way round is shorter. A check that should run
        // for each rotation belongs above the continue.
        ExpectNear(LQuaternion::Slerp(fixed, fixedOther, LFloat(0.3)) * fixedPoint,
                   engine::Quaternion::Slerp(real, other, 0.3f) * point, 0.15f, what);
        ExpectNear(LQuaternion::Lerp(fixed, fixedOther, LFloat(0.3)) * fixedPoint,
                   engine::Quaternion::Lerp(real, other, 0.3f) * point, 0.1f, what);
      }
    }
  }
}

TEST(LQuaternion, LooksAlongADirection) {
  for (int x = -3; x <= 3; ++x) {
    for (int y = -3; y <= 3; ++y) {
      for (int z = -3; z <= 3; ++z) {
        // These directions point straight up or down, or nowhere, so the upward axis can't settle
        // the turn around them.
        if (x == 0 && z == 0) continue;
        const LVector3 way(x, y, z);
        const engine::Quaternion real = engine::Quaternion::LookRotation(LMathExtension::ToVector3(way));
        const LQuaternion fixed = LQuaternion::LookRotation(way);
        ExpectNear(fixed * LVector3::forward, real * engine::Vector3::Forward(), 0.01f, way.ToString());
        // Looking the right way leaves the roll open, so the upward axis is checked too.
        ExpectNear(fixed * LVector3::up, real * engine::Vector3::Up(), 0.01f, way.ToString());
      }
    }
  }
}

TEST(LQuaternion, RoundsAsEveryClientDoes) {
  const LQuaternion identity = LQuaternion::identity;
  // Sine and cosine of the half angle come from the same table position, and the result must match
  // both entries to the unit.
  EXPECT_EQ(LQuaternion::AngleAxis(LFloat::f90, LVector3::up),
            Raw(0, LUTSin::table[902], 0, LUTCos::table[902]));
  // An axis without length leaves x, y and z at 0, while w is still the cosine; nothing is
  // normalized afterwards.
  EXPECT_EQ(LQuaternion::AngleAxis(LFloat::f90, LVector3::zero), Raw(0, 0, 0, LUTCos::table[902]));
  EXPECT_EQ(LQuaternion::Euler(LVector3::zero), identity);
  // Inverse only changes the signs of x, y and z and doesn't divide by the length. This input
  // isn't of length 1 (0.01 + 0.04 + 0.09 + 0.81 = 0.95), so a division would show.
  EXPECT_EQ(LQuaternion::Inverse(Raw(1000, 2000, 3000, 9000)), Raw(-1000, -2000, -3000, 9000));
  // The product of two single units is 1 / 10000, which is cut off to 0.
  EXPECT_EQ(LQuaternion::Dot(Raw(1, 0, 0, 0), Raw(1, 0, 0, 0))._val, 0);
  EXPECT_EQ(LQuaternion::Angle(identity, identity)._val, 0);
  EXPECT_EQ(LQuaternion::RotateTowards(identity, identity, LFloat::one), identity);
  // Starts at 1, so that the 0 below proves that ToAngleAxis has written it. Without a rotation
  // the axis is to the right.
  LFloat angle = LFloat::one;
  LVector3 axis;
  identity.ToAngleAxis(angle, axis);
  EXPECT_EQ(angle._val, 0);
  EXPECT_EQ(axis, LVector3::right);
  // Only the clamped form stops at the end.
  const LQuaternion turned = LQuaternion::AngleAxis(LFloat::f45, LVector3::up);
  EXPECT_EQ(LQuaternion::Slerp(identity, turned, LFloat::two),
            LQuaternion::Slerp(identity, turned, LFloat::one));
  // At 2 the turn goes on to twice the angle, so y grows beyond that of the end.
  EXPECT_GT(LQuaternion::SlerpUnclamped(identity, turned, LFloat::two).y, turned.y);
}

TEST(LQuaternion, DegenerateInputsGiveNoError) {
  LQuaternion none;
  // Normalize leaves a default quaternion as it is, and the interpolation of two such ones gives
  // the same again.
  none.Normalize();
  EXPECT_EQ(none, LQuaternion());
  EXPECT_EQ(LQuaternion::LerpUnclamped(none, none, LFloat::half), LQuaternion());
  // Without a direction the result is 1 in x, not the identity, whose w would be 1.
  EXPECT_EQ(LQuaternion::LookRotation(LVector3::zero), Raw(10000, 0, 0, 0));
}

TEST(LMatrix33, IsStoredByColumns) {
  // The three vectors are columns, so the index is row + 3 * column: m(1, 2) is m[1 + 3 * 2] =
  // m[7], which holds 8.
  LMatrix33 m(LVector3(1, 2, 3), LVector3(4, 5, 6), LVector3(7, 8, 9));
  for (int i = 0; i < 9; ++i) EXPECT_EQ(m[i], i + 1) << i;
  EXPECT_EQ(m(1, 2), 8);
  EXPECT_EQ(m.GetRow(1), LVector3(2, 5, 8));
  m.SetRow(1, LVector3::zero);
  // Set after the row, so the last column ends up as ones, even where the row had just been
  // cleared.
  m.SetColumn(2, LVector3::one);
  EXPECT_EQ(m, LMatrix33(LVector3(1, 0, 3), LVector3(4, 0, 6), LVector3::one));
  EXPECT_EQ(m * LMatrix33::identity, m);
  // Adds the first two columns: (1, 0, 3) + (4, 0, 6) = (5, 0, 9).
  EXPECT_EQ(m * LVector3(1, 1, 0), LVector3(5, 0, 9));
  EXPECT_EQ(LMatrix33::identity * LVector3::FromRaw(12345, -6789, 5), LVector3::FromRaw(12345, -6789, 5));
}

TEST(LMatrix33, GivesEulerAngles) {
  EXPECT_EQ(LQuaternion::MatrixToEuler(LMatrix33::identity), LVector3::zero);
  LMatrix33 up;
  // The third column is where forward goes, so a 1 in its middle row looks straight up.
  up.m12 = LFloat::one;
  up.m00 = LFloat::one;
  // The angles are in radians and not negative: a quarter turn back is 62832 - 15708 = 47124,
  // which is 270 degrees. Euler takes degrees, so these angles can't be handed to it directly.
  EXPECT_EQ(LQuaternion::MatrixToEuler(up), LVector3::FromRaw(62832 - 15708, 0, 0));
}

TEST(LQuaternion, ErrorsHaveFixedTexts) {
  LMatrix33 m;
  EXPECT_THAT([] { LQuaternion::identity[4]; },
              ThrowsMessage<std::out_of_range>("Invalid LQuaternion index!"));
  EXPECT_THAT([&] { m[9]; }, ThrowsMessage<std::out_of_range>("Invalid matrix index!"));
  // A wrong column gives the text for a wrong element here, whereas GetRow and GetColumn have
  // texts of their own.
  EXPECT_THAT([&] { m.SetColumn(3, LVector3::one); },
              ThrowsMessage<std::out_of_range>("Invalid matrix index!"));
  EXPECT_THAT([&] { m.GetRow(3); }, ThrowsMessage<std::out_of_range>("Invalid row index!"));
  EXPECT_THAT([&] { m.GetColumn(-1); }, ThrowsMessage<std::out_of_range>("Invalid column index!"));
  // This throws although both directions are valid, so callers can't rely on it for a rotation.
  EXPECT_THAT([] { LQuaternion::FromToRotation(LVector3::up, LVector3::up); },
              ThrowsMessage<std::out_of_range>("Not Available!"));
}

}  // namespace
}  // namespace Lockstep::Math
