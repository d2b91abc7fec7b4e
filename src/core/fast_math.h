#pragma once

// Trigonometry in degrees, from tables that are filled on first use.
namespace game::FastMath {

inline constexpr float CIRCLE = 360, HALF_CIRCLE = 180;

float fsin(float angle);
float fcos(float angle);
// A value beyond -1 or 1 counts as that end.
float fasin(float value);
float facos(float value);

}  // namespace game::FastMath
