#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace game {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegrees = kPi / 180;  // degrees to radians

struct Vec2 {
  float x = 0, y = 0;

  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
  friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
  Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  Vec2& operator*=(float f) { return *this = *this * f; }
  friend bool operator==(Vec2 a, Vec2 b) {
    const Vec2 d = a - b;
    return d.x * d.x + d.y * d.y < 1e-10f;
  }
  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  Vec3() = default;
  Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  explicit Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
  friend Vec3 operator/(Vec3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
  friend Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
  Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  Vec3& operator*=(float f) { return *this = *this * f; }
  // Points closer than a hundred-thousandth are one point.
  friend bool operator==(Vec3 a, Vec3 b) { return (a - b).SquaredLength() < 1e-10f; }

  float SquaredLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SquaredLength()); }
  // The unit vector; none (zero) for anything up to 1e-5 long.
  Vec3 Unit() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vec3();
  }
  Vec2 Xy() const { return {x, y}; }
};

inline float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 Cross(Vec3 a, Vec3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

// Interpolation clamps its ratio to 0..1.
inline float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

// Moves by at most `step` and lands exactly.
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const Vec3 way = to - from;
  const float length = way.Length();
  return length <= step || length == 0 ? to : from + way / length * step;
}

// A turn. Euler angles are degrees about x, y, z, applied z first, then x, then y; yaw turns z towards x.
struct Quat {
  float x = 0, y = 0, z = 0, w = 1;

  static Quat Euler(Vec3 degrees);
  static Quat About(Vec3 axis, float degrees);
  // The turn that brings z to `forward` and keeps `up` as far up as possible.
  static Quat Look(Vec3 forward, Vec3 up = {0, 1, 0});

  Vec3 Angles() const;  // each 0 to 360
  Quat Inverse() const { return {-x, -y, -z, w}; }
  friend Quat operator*(Quat a, Quat b);
  friend Vec3 operator*(Quat q, Vec3 v);
  bool operator==(const Quat&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  // 0xF8EBD1 with an alpha of its own.
  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
  }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
  bool operator==(const Color&) const = default;
};
inline Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

// An upright rectangle by its lower left corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static Rect Around(Vec2 centre, Vec2 size) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
  }
  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
  Vec2 Size() const { return {width, height}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  bool Overlaps(const Rect& o) const { return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top(); }
  // The smallest one around both.
  Rect Including(const Rect& o) const {
    const float left = std::min(x, o.x), low = std::min(y, o.y);
    return {left, low, std::max(Right(), o.Right()) - left, std::max(Top(), o.Top()) - low};
  }
  bool operator==(const Rect&) const = default;
};

// Column-major, as graphics want it.
struct Matrix {
  std::array<float, 16> m = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  static Matrix Pose(Vec3 position, Quat rotation, Vec3 scale);
  static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);
  static Matrix Perspective(float vertical_degrees, float aspect, float near, float far);

  Matrix Inverse() const;     // the zero matrix where there is none
  Vec3 Point(Vec3 p) const;   // an affine point
  Vec3 Vector(Vec3 v) const;  // a direction, not moved
  // A point through a projection; `w` receives the divisor, which is the depth in front of the eye.
  Vec3 Project(Vec3 p, float* w = nullptr) const;
  Vec3 Position() const { return {m[12], m[13], m[14]}; }
  friend Matrix operator*(const Matrix& a, const Matrix& b);
  bool operator==(const Matrix&) const = default;
};

// A float or double as an integer, cut towards zero, held at the ends of the range; not a number is 0.
template <class To, class From>
To TruncTo(From value) {
  static_assert(std::is_integral_v<To> && std::is_floating_point_v<From>);
  if (std::isnan(value)) return 0;
  if (value >= static_cast<From>(std::numeric_limits<To>::max())) return std::numeric_limits<To>::max();
  if (value <= static_cast<From>(std::numeric_limits<To>::min())) return std::numeric_limits<To>::min();
  return static_cast<To>(value);
}

}  // namespace game
