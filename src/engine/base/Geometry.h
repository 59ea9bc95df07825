// Single-precision vectors, rotations and matrices of the rendered world: y up, z forward, x right,
// angles in degrees. Every step rounds to single precision in the written order.
#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>
#include <string>

namespace engine {

inline constexpr float kDegreesToRadians = std::numbers::pi_v<float> / 180.0f;
inline constexpr float kRadiansToDegrees = 180.0f / std::numbers::pi_v<float>;

constexpr float Clamp01(float t) {
  return t < 0 ? 0 : t > 1 ? 1 : t;
}
constexpr float Lerp(float a, float b, float t) {
  return a + (b - a) * Clamp01(t);
}

struct Vector2 {
  float x = 0, y = 0;

  constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  // Equal within 1e-5, as a distance.
  constexpr bool operator==(Vector2 o) const { return (*this - o).SquaredLength() < 1e-10f; }
  constexpr float Dot(Vector2 o) const { return x * o.x + y * o.y; }
  constexpr float SquaredLength() const { return Dot(*this); }
  float Length() const { return std::sqrt(SquaredLength()); }
  // A vector too short to have a direction gives zero.
  Vector2 Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector2{};
  }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
  // Equal within 1e-5, as a distance.
  constexpr bool operator==(Vector3 o) const { return (*this - o).SquaredLength() < 1e-10f; }
  constexpr float Dot(Vector3 o) const { return x * o.x + y * o.y + z * o.z; }
  constexpr Vector3 Cross(Vector3 o) const {
    return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
  }
  constexpr Vector3 Scale(Vector3 o) const { return {x * o.x, y * o.y, z * o.z}; }
  constexpr float SquaredLength() const { return Dot(*this); }
  float Length() const { return std::sqrt(SquaredLength()); }
  // A vector too short to have a direction gives zero.
  Vector3 Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
  }
  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
};

constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) {
  return a + (b - a) * Clamp01(t);
}
inline float Distance(Vector3 a, Vector3 b) {
  return (a - b).Length();
}

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  constexpr Vector4 operator-(Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
  constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
  constexpr bool operator==(const Vector4&) const = default;
  constexpr float Dot(Vector4 o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
};

struct Vector2Int {
  int32_t x = 0, y = 0;
  constexpr bool operator==(const Vector2Int&) const = default;
};

struct Vector3Int {
  int32_t x = 0, y = 0, z = 0;
  constexpr bool operator==(const Vector3Int&) const = default;
};

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  constexpr float Dot(Quaternion o) const { return x * o.x + y * o.y + z * o.z + w * o.w; }
  // A quaternion and its negative are the same rotation; equal within a tiny angle.
  constexpr bool operator==(Quaternion o) const { return Dot(o) > 1 - 1e-6f || Dot(o) < -1 + 1e-6f; }
  // Applies `o` first.
  constexpr Quaternion operator*(Quaternion o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
  }
  constexpr Vector3 operator*(Vector3 v) const {
    const Vector3 axis{x, y, z};
    const Vector3 twice = axis.Cross(v) * 2.0f;
    return v + twice * w + axis.Cross(twice);
  }
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;
  // Euler angles in degrees, 0 to 360; turned about z, then x, then y.
  Vector3 EulerAngles() const;

  static constexpr Quaternion Identity() { return {}; }
  static Quaternion AngleAxis(float degrees, Vector3 axis);
  static Quaternion Euler(Vector3 degrees);
  // The rotation that turns the z axis to `forward`, and the y axis as far towards `up` as possible. A zero
  // direction gives the identity.
  static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up());
  // The shortest turn from one direction to another.
  static Quaternion FromToRotation(Vector3 from, Vector3 to);
  static Quaternion Lerp(Quaternion a, Quaternion b, float t);
  static Quaternion Slerp(Quaternion a, Quaternion b, float t);
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  constexpr bool operator==(const Rect&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  constexpr bool operator==(const Color&) const = default;
  // Tints one colour with the other.
  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr Vector4 AsVector() const { return {r, g, b, a}; }
};

constexpr Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// An affine transformation, stored by columns: it maps a point p to x*p.x + y*p.y + z*p.z + t.
struct Matrix {
  Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, t{};

  constexpr Vector3 Direction(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
  constexpr Vector3 Point(Vector3 v) const { return Direction(v) + t; }
  constexpr Matrix operator*(const Matrix& o) const {
    return {Direction(o.x), Direction(o.y), Direction(o.z), Point(o.t)};
  }
  Matrix Inverse() const;
  static Matrix Pose(Vector3 position, Quaternion rotation, Vector3 scale);
};

std::string ToText(Vector2 value);
std::string ToText(Vector3 value);

}  // namespace engine
