/*
 * Builds, blends and reads back rotations held as unit quaternions, and inverts and composes
 * affine matrices. AngleAxis takes its sine and cosine from Sine, and Euler multiplies three such
 * turns; EulerAngles goes the other way through Arctangent. LookRotation builds three axes for
 * FromAxes, or falls back to FromToRotation when `up` gives no side direction. Directions too
 * short to normalize lead to the identity instead of a division by zero.
 */
#include "engine/base/Geometry.h"

#include <algorithm>
#include <numbers>

#include "engine/base/Format.h"

namespace engine {
namespace {

// Rotation whose columns are three orthogonal unit vectors.
Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) {
  // The trace is 4w² - 1, so a positive one means that w is beyond one half and can be divided by.
  // Otherwise the largest diagonal entry picks the largest of x, y and z as divisor. A half turn,
  // for instance, has trace -1 and w = 0. In each case `s` is four times the chosen component.
  const float trace = x.x + y.y + z.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x > y.y && x.x > z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

// Its own series, as the sines of two processors' libraries may differ in the last bit: ticks read how
// scripts have turned parts of a stage.
double Sine(double degrees) {
  // Brings the angle to -180 to 180, then mirrors it into -90 to 90, where the short series is
  // accurate: 510 becomes 150, then 30.
  double rest = std::remainder(degrees, 360.0);
  if (std::abs(rest) > 90) rest = std::copysign(180.0, rest) - rest;
  const double angle = rest * (std::numbers::pi / 180);
  double series = 1;
  // The Taylor series nested from the inside out, up to the 17th power of the angle.
  for (int n = 16; n > 0; n -= 2) series = 1 - angle * angle / (n * (n + 1)) * series;
  return angle * series;
}

// The angle of the direction (x, y) in degrees, as std::atan2 has it. Its own series, too: scripts read
// angles in ticks.
double Arctangent(double y, double x) {
  const double along = std::abs(x);
  const double across = std::abs(y);
  if (along + across == 0) return 0;
  // The smaller side over the larger keeps the slope within 0 to 1; the swap is undone below.
  double slope = std::min(along, across) / std::max(along, across);
  const bool isSteep = slope > 0.4142135623730951;  // 22.5 degrees
  // Measures from 45 degrees instead, which keeps the slope within about 0.4142 either way, so
  // that 14 terms are enough.
  if (isSteep) slope = (slope - 1) / (slope + 1);
  double series = 0;
  for (int n = 27; n > 0; n -= 2) series = 1.0 / n - slope * slope * series;
  double angle = slope * series * (180 / std::numbers::pi) + (isSteep ? 45 : 0);
  // The order matters: first undo the swap, then mirror for negative x, then take the sign of y.
  // For x = -1, y = 2 the slope 0.5 gives 26.57, then 63.43, then 116.57.
  if (across > along) angle = 90 - angle;
  if (x < 0) angle = 180 - angle;
  return std::copysign(angle, y);
}

float Positive(double degrees) {
  // Round before the test; a tiny negative angle such as -1e-9 then gives 360, not 0.
  const auto rounded = static_cast<float>(degrees);
  return rounded < 0 ? rounded + 360 : rounded;
}

}  // namespace

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(Dot(*this));
  if (length < 1e-6f) return {};
  return {x / length, y / length, z / length, w / length};
}

Vector3 Quaternion::EulerAngles() const {
  const float sine = 2 * (w * x - y * z);
  // Looking straight up or down leaves the roll open; use 0.
  if (std::abs(sine) > 0.99999f) {
    // With the roll at 0, y and w are in the ratio of the sine and cosine of half the turn about
    // the y axis, hence the doubling.
    return {sine > 0 ? 90.0f : 270.0f, Positive(std::remainder(2 * Arctangent(y, w), 360.0)), 0};
  }
  // Subtract squares from each other, not from 1, so that a quarter turn reads back as exactly 90.
  return {Positive(Arctangent(sine, std::sqrt(1 - static_cast<double>(sine) * sine))),
          Positive(Arctangent(2 * (w * y + x * z), w * w - y * y + z * z - x * x)),
          Positive(Arctangent(2 * (w * z + x * y), w * w - z * z + y * y - x * x))};
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
  const Vector3 unit = axis.Normalized();
  if (unit.SquaredLength() == 0) return {};
  const double half = degrees * 0.5;
  const Vector3 part = unit * static_cast<float>(Sine(half));
  // The cosine of the half angle, taken as a sine so that it uses the same series.
  return {part.x, part.y, part.z, static_cast<float>(Sine(90 - half))};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
  return AngleAxis(degrees.y, Vector3::Up()) * AngleAxis(degrees.x, Vector3::Right()) *
         AngleAxis(degrees.z, Vector3::Forward());
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  const Vector3 z = forward.Normalized();
  if (z.SquaredLength() == 0) return {};
  const Vector3 x = up.Cross(z).Normalized();
  // `up` is zero or parallel to `forward`, so any roll will do.
  if (x.SquaredLength() == 0) return FromToRotation(Vector3::Forward(), z);
  return FromAxes(x, z.Cross(x), z);
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
  const Vector3 a = from.Normalized();
  const Vector3 b = to.Normalized();
  const float cosine = a.Dot(b);
  // For opposite directions the cross product and 1 + cosine both vanish. Make a half turn about
  // some perpendicular axis, crossing with whichever base axis is not nearly parallel to `a`.
  if (cosine < -0.999999f) {
    const Vector3 side = a.Cross(std::abs(a.x) < 0.9f ? Vector3::Right() : Vector3::Up());
    return AngleAxis(180, side);
  }
  const Vector3 axis = a.Cross(b);
  // With h as half the angle, the cross product has length 2 sin h cos h and 1 + cosine is 2 cos²
  // h, so normalizing leaves sin h and cos h without any trigonometry.
  return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::Lerp(Quaternion a, Quaternion b, float t) {
  t = Clamp01(t);
  // Both signs of `b` are the same rotation; take the one nearer to `a`, or the blend would go the
  // long way round.
  const float sign = a.Dot(b) < 0 ? -1.0f : 1.0f;
  const auto mix = [=](float from, float to) { return from + (to * sign - from) * t; };
  return Quaternion{mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), mix(a.w, b.w)}.Normalized();
}

Quaternion Quaternion::Slerp(Quaternion a, Quaternion b, float t) {
  t = Clamp01(t);
  const float cosine = a.Dot(b);
  const float sign = cosine < 0 ? -1.0f : 1.0f;
  // Close to equal, sin(angle) nears zero and the division loses precision, while a straight blend
  // hardly differs.
  if (cosine * sign > 0.9995f) return Lerp(a, b, t);
  const float angle = std::acos(cosine * sign);
  const float from = std::sin((1 - t) * angle) / std::sin(angle);
  const float to = std::sin(t * angle) / std::sin(angle) * sign;
  return {a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to};
}

Matrix Matrix::Inverse() const {
  // Must not be zero, as it is when a scale is zero. The cross products divided by it are the rows
  // of the inverse, so they are laid across its columns.
  const float determinant = x.Dot(y.Cross(z));
  const Vector3 a = y.Cross(z) / determinant;
  const Vector3 b = z.Cross(x) / determinant;
  const Vector3 c = x.Cross(y) / determinant;
  Matrix inverse{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
  // Undoes the translation after the linear part has been inverted, as Direction uses only the
  // three axes.
  inverse.t = -inverse.Direction(t);
  return inverse;
}

Matrix Matrix::Pose(Vector3 position, Quaternion rotation, Vector3 scale) {
  // The columns are the turned and scaled axes, so a point is scaled first, then rotated, then
  // moved.
  return {rotation * Vector3::Right() * scale.x, rotation * Vector3::Up() * scale.y,
          rotation * Vector3::Forward() * scale.z, position};
}

std::string ToText(Vector2 value) {
  return Format("({0:F1}, {1:F1})", value.x, value.y);
}
std::string ToText(Vector3 value) {
  return Format("({0:F1}, {1:F1}, {2:F1})", value.x, value.y, value.z);
}

}  // namespace engine
