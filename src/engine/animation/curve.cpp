/*
 * Reads curves from JSON points and gives their value at a time. ReadCurve() turns each way from
 * point to point, be it straight, held, eased or drawn by hand, into keys with slopes, so that
 * Evaluate() needs just one cubic formula between them. Keys stay in order of time; two may share
 * a time, which makes a jump.
 */
#include "engine/animation/curve.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <span>

#include "engine/animation/easing.h"

namespace game {
namespace {

using Json = nlohmann::ordered_json;
using Key = AnimationCurve::Key;

float Part(const Json& value, size_t channel) {
  return (value.is_array() ? value.at(channel) : value).get<float>();
}

// Every easing consists of cubic pieces, which keys with the right slopes draw exactly. Four points of each
// piece give its slopes at both ends.
void AddEased(std::vector<Key>& keys, Easing easing, Key to) {
  // Where the pieces begin and end, as parts of the time.
  constexpr float kWhole[] = {0, 1};
  // These must be the borders between the parabolas of Bounce(); kHopsBack has them mirrored, as 1
  // minus each.
  constexpr float kHops[] = {0, 1 / 2.75f, 2 / 2.75f, 2.5f / 2.75f, 1};
  constexpr float kHopsBack[] = {0, 0.25f / 2.75f, 0.75f / 2.75f, 1.75f / 2.75f, 1};
  const std::span<const float> marks = easing == Easing::BounceIn    ? std::span<const float>(kHopsBack)
                                       : easing == Easing::BounceOut ? std::span<const float>(kHops)
                                                                     : kWhole;
  // A copy, since the list grows below.
  const Key from = keys.back();
  for (size_t i = 1; i < marks.size(); ++i) {
    const float start = marks[i - 1], length = marks[i] - start;
    const auto at = [&](float part) {
      return from.value + (to.value - from.value) * Ease(easing, start + length * part);
    };
    const float a = at(0), b = at(1 / 3.0f), c = at(2 / 3.0f), d = at(1);
    const float seconds = length * (to.time - from.time);
    // For EaseIn from 0 to 1 in one second the four values are 0, 1/9, 4/9 and 1: the slopes come
    // out as 0 here and 2 at the end.
    keys.back().out = (-11 * a + 18 * b - 9 * c + 2 * d) / (2 * seconds);
    keys.push_back({from.time + seconds + start * (to.time - from.time), d,
                    (-2 * a + 9 * b - 18 * c + 11 * d) / (2 * seconds)});
  }
  keys.back().time = to.time;
  keys.back().value = to.value;
}

}  // namespace

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return std::clamp(time, 0.0f, 1.0f);
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // The first key later than the time asked for, so the two never share a time and the length is
  // above 0, even at a jump.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  const Key &a = *(next - 1), &b = *next;
  const float length = b.time - a.time;
  const float t = (time - a.time) / length, rest = 1 - t;
  return rest * rest * (1 + 2 * t) * a.value + t * t * (3 - 2 * t) * b.value +
         length * t * rest * (rest * a.out - t * b.in);
}

AnimationCurve ReadCurve(const Json& points, size_t channel) {
  AnimationCurve curve;
  auto& keys = curve.keys;
  const Json* before = nullptr;
  for (const Json& point : points) {
    const Key key = {point.at(0).get<float>(), Part(point.at(1), channel)};
    const float seconds = before ? key.time - keys.back().time : 0;
    if (seconds < 0) throw GameError(Join("the point at ", key.time, " stands behind a later one"));
    const std::string way = before && before->size() == 3 ? before->at(2).get<std::string>() : "";
    if (way == "hold") {
      // Two keys at one time: level up to the first, then a jump to the second.
      keys.push_back({key.time, keys.back().value});
      keys.push_back(key);
    } else if (!way.empty() && seconds > 0) {
      Easing easing = {};
      Stored<Easing>::Set(easing, Value(way));
      AddEased(keys, easing, key);
    } else {
      // Points at the same time make a jump, which has no slope to divide for.
      const float slope = seconds > 0 ? (key.value - keys.back().value) / seconds : 0;
      // A point with four entries has brought its own slope, which must stay.
      if (before && before->size() < 4) keys.back().out = slope;
      keys.push_back({key.time, key.value, slope});
    }
    if (point.size() == 4) {
      keys.back().in = Part(point[2], channel);
      keys.back().out = Part(point[3], channel);
    }
    before = &point;
  }
  return curve;
}

}  // namespace game
