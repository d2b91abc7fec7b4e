#pragma once

#include <nlohmann/json_fwd.hpp>
#include <vector>

namespace game {

// A curve drawn by hand: values at times, joined smoothly. It may overshoot; beyond its ends it stays level.
struct AnimationCurve {
  struct Key {
    float time, value;
    float in = 0, out = 0;  // slopes on either side
  };
  std::vector<Key> keys;  // empty: straight from 0, 0 to 1, 1

  float Evaluate(float time) const;
};

// Points are [time, value], and the way to the next one is straight. [time, value, "easeOut"] eases it, with
// "hold" the value stays until the next point. [time, value, slope before, slope after] draws it by hand.
// Where values are lists, `channel` picks one of their numbers.
AnimationCurve ReadCurve(const nlohmann::ordered_json& points, size_t channel = 0);

}  // namespace game
