/*
 * Turns a progress and a method into a position, scale or alpha. The public functions differ in
 * type and in the range of methods they accept; Follow clamps the progress, picks a curve from the
 * table and either blends start and end or multiplies the end value. The method is the index, so
 * the table needs a row for each number up to Alpha_Breath, the unused 5 and 15 included.
 */
#include "framework/anim/curves.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr float k2Pi = 6.2831855f;

// Either the weight of the end value against the start value, or what the end value is multiplied with.
struct Curve {
  float (*at)(float f);
  bool multiplies = false;
};

float Linear(float f) { return f; }
float Square(float f) { return f * f; }
float CubeOut(float f) { return 1 - (1 - f) * (1 - f) * (1 - f); }
// Overshoots in three dying swings: at f = 1/6, b is about 0.23 and the result about 1.09; at 1, b
// is 0 and the result exactly 1.
float ElasticOut(float f) {
  const float b = std::pow(1 - f, 8.0f);
  return (1 - b) + 0.7f * b * (1 - std::cos(k2Pi * f * 3));
}
// Rises from 1 to about 1.44 at a third of the way, where both branches give g = 0.667, and falls
// back to 1.
float Jump(float f) {
  const float g = f < 0.333f ? 2 * f : 1 - f;
  return 1 + g * g;
}
float Bounce(float f) {
  if (f < 0.3f) return 1 + 2.5f * f;
  if (f < 0.4f) return 1.75f - 2.5f * f;
  if (f < 0.7f) return 0.75f + 0.5f * f;
  return 1.35f - 0.35f * f;
}

// In the order of CurveMethod.
constexpr Curve kCurves[] = {
    {Linear},
    {Square},
    {CubeOut},
    {[](float f) { return f - std::sin(k2Pi * f) / k2Pi; }},
    {ElasticOut},
    {Linear},
    {Linear},
    {Square},
    {[](float f) { return 1 - (1 - f) * (1 - f); }},
    {[](float f) { return 1.236f * std::sin(k2Pi * f * 0.35f); }},
    {ElasticOut},
    {[](float f) { return std::pow(f, 4.0f) * (1 + 0.5f * std::sin(k2Pi * f * 6)); }},
    {Jump, true},
    {[](float f) { return 1 + 0.1f * (0.5f - 0.5f * std::cos(k2Pi * f)); }, true},
    {Bounce, true},
    {Linear},
    {Linear},
    {[](float f) { return f * f * f; }},
    {CubeOut},
    {[](float f) { return f < 0.5f ? 2 * f : 1 - f * f; }, true},
};

template <class T>
T Follow(T from, T to, float factor, CurveMethod method, CurveMethod first, CurveMethod last) {
  const float f = std::clamp(factor, 0.0f, 1.0f);
  // A method outside the range takes the first, linear row, so the index cannot leave the table.
  const Curve& curve = kCurves[static_cast<int>(method >= first && method <= last ? method : first)];
  const float at = curve.at(f);
  // A weight above 1 goes past the end: from 0 to 100, a weight of 1.09 gives 109.
  return curve.multiplies ? to * at : to * at + from * (1 - at);
}

}  // namespace

Vec3 UpdateVector3(Vec3 from, Vec3 to, float factor, CurveMethod method) {
  return Follow(from, to, factor, method, CurveMethod::Pos_Linear, CurveMethod::Pos_EaseOutElastic);
}
Vec3 UpdateScale(Vec3 from, Vec3 to, float factor, CurveMethod method) {
  return Follow(from, to, factor, method, CurveMethod::Scale_Linear, CurveMethod::Scale_Bounce);
}
float UpdateFloat(float from, float to, float factor, CurveMethod method) {
  return Follow(from, to, factor, method, CurveMethod::Alpha_Linear, CurveMethod::Alpha_Breath);
}

}  // namespace game
