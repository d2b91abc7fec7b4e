/*
 * Builds turns and matrices and applies them to points. Matrices store columns, so element (row,
 * column) lies at column * 4 + row, and in a product of matrices or turns the right factor acts
 * first. Pose() and Look() lean on this: the columns are the turned axes. Turns are taken to have
 * length 1; nothing here normalises them.
 */
#include "engine/base/math.h"

namespace game {

Quat Quat::About(Vec3 axis, float degrees) {
  const Vec3 unit = axis.Unit();
  // Half the angle, since a turn applies its quaternion twice: 90 degrees about y gives y = w =
  // 0.7071.
  const float half = degrees * kDegrees / 2, s = std::sin(half);
  return {unit.x * s, unit.y * s, unit.z * s, std::cos(half)};
}

Quat Quat::Euler(Vec3 degrees) {
  return About({0, 1, 0}, degrees.y) * About({1, 0, 0}, degrees.x) * About({0, 0, 1}, degrees.z);
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
  const Vec3 z = forward.Unit();
  if (z == Vec3()) return {};
  Vec3 x = Cross(up, z).Unit();
  // Looking straight along the default up leaves no sideways direction; this choice makes x (1, 0,
  // 0) for both straight up and straight down.
  if (x == Vec3()) x = Cross(Vec3(0, 0, z.y > 0 ? -1.0f : 1.0f), z).Unit();
  const Vec3 y = Cross(z, x);
  const float trace = x.x + y.y + z.z;
  // Each branch divides by four times the component it takes from the root, chosen to be well away
  // from zero. Facing backwards, (0, 0, -1), the trace is -1 and y.y is largest: s = 4 and the
  // result is {0, 1, 0, 0}.
  if (trace > 0) {
    const float s = 2 * std::sqrt(trace + 1);
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x > y.y && x.x > z.z) {
    const float s = 2 * std::sqrt(1 + x.x - y.y - z.z);
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    const float s = 2 * std::sqrt(1 + y.y - x.x - z.z);
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  const float s = 2 * std::sqrt(1 + z.z - x.x - y.y);
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Vec3 Quat::Angles() const {
  // Rounding may push the sine just past 1, where asin would give not a number.
  const float sine = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
  Vec3 angles;
  if (std::abs(sine) > 0.99999f) {  // looking straight up or down: all turning counts as yaw
    angles = {std::copysign(90.0f, sine), 2 * std::atan2(y, w) / kDegrees, 0};
  } else {
    angles = {std::asin(sine) / kDegrees, std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) / kDegrees,
              std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) / kDegrees};
  }
  const auto positive = [](float a) {
    a = std::fmod(a, 360.0f);
    // fmod keeps the sign, so -90 becomes 270; a tiny negative rest becomes 0 instead of nearly
    // 360.
    return a < 0 ? (a > -1e-4f ? 0.0f : a + 360) : a;
  };
  return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

Quat operator*(Quat a, Quat b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vec3 operator*(Quat q, Vec3 v) {
  const Vec3 axis(q.x, q.y, q.z);
  // The same as q * v * inverse of q for a unit q, with fewer products.
  const Vec3 t = Cross(axis, v) * 2;
  return v + t * q.w + Cross(axis, t);
}

Matrix Matrix::Pose(Vec3 p, Quat q, Vec3 s) {
  const Vec3 x = q * Vec3(s.x, 0, 0), y = q * Vec3(0, s.y, 0), z = q * Vec3(0, 0, s.z);
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, p.x, p.y, p.z, 1}};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
  const float w = right - left, h = top - bottom, d = far - near;
  return {{2 / w, 0, 0, 0, 0, 2 / h, 0, 0, 0, 0, 2 / d, 0, -(right + left) / w, -(top + bottom) / h,
           -(far + near) / d, 1}};
}

Matrix Matrix::Perspective(float degrees, float aspect, float near, float far) {
  const float f = 1 / std::tan(degrees * kDegrees / 2), d = far - near;
  // The 1 copies z into the divisor w. With near 1 and far 3 the depth is (2z - 3) / z: -1 at
  // near, 1 at far.
  return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / d, 1, 0, 0, -2 * far * near / d, 0}};
}

Vec3 Matrix::Point(Vec3 p) const { return Vector(p) + Position(); }

Vec3 Matrix::Vector(Vec3 v) const {
  return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
          m[2] * v.x + m[6] * v.y + m[10] * v.z};
}

Vec3 Matrix::Project(Vec3 p, float* w) const {
  const float divisor = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
  if (w) *w = divisor;
  return divisor == 0 ? Vec3() : Point(p) / divisor;
}

Matrix operator*(const Matrix& a, const Matrix& b) {
  Matrix out;
  for (int column = 0; column < 4; ++column) {
    for (int row = 0; row < 4; ++row) {
      float sum = 0;
      for (int k = 0; k < 4; ++k) sum += a.m[k * 4 + row] * b.m[column * 4 + k];
      out.m[column * 4 + row] = sum;
    }
  }
  return out;
}

Matrix Matrix::Inverse() const {
  // Gauss-Jordan with row exchange, on rows of the matrix and of the unit matrix side by side.
  double a[4][8] = {};
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) a[row][column] = m[column * 4 + row];
    a[row][4 + row] = 1;
  }
  for (int step = 0; step < 4; ++step) {
    int best = step;
    for (int row = step + 1; row < 4; ++row) {
      if (std::abs(a[row][step]) > std::abs(a[best][step])) best = row;
    }
    // The inner braces give zeros; a plain {} would give the unit matrix.
    if (std::abs(a[best][step]) < 1e-20) return {{}};
    std::swap(a[step], a[best]);
    const double pivot = a[step][step];
    for (double& value : a[step]) value /= pivot;
    for (int row = 0; row < 4; ++row) {
      // Copied first, as the loop clears a[row][step] while later columns still need it.
      const double factor = row == step ? 0 : a[row][step];
      for (int column = 0; factor != 0 && column < 8; ++column) a[row][column] -= factor * a[step][column];
    }
  }
  Matrix out;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column)
      out.m[column * 4 + row] = static_cast<float>(a[row][4 + column]);
  }
  return out;
}

}  // namespace game
