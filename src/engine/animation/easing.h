#pragma once

#include "engine/scene/field.h"

namespace game {

// How a movement goes from its start to its end.
enum class Easing { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut, Overshoot };
template <>
struct EnumNames<Easing> {
  static constexpr std::pair<std::string_view, Easing> kAll[] = {
      {"linear", Easing::Linear},       {"easeIn", Easing::EaseIn},     {"easeOut", Easing::EaseOut},
      {"easeInOut", Easing::EaseInOut}, {"bounceIn", Easing::BounceIn}, {"bounceOut", Easing::BounceOut},
      {"overshoot", Easing::Overshoot}};
};
// `ratio` is the part of the time, the answer that of the way; it may go beyond the end.
float Ease(Easing easing, float ratio);

}  // namespace game
