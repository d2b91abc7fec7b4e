/*
 * Reads animation clips from stored JSON and registers the loader for .clip assets. Parse walks
 * the properties, collects errors and goes on, so one bad track or event costs just itself.
 * ReadTrack keeps each key's value as a step and, where the values are numbers, arrays or colours,
 * also builds curves from them. The clip's length is settled last, since it depends on the tracks
 * and events.
 */
#include "engine/animation/clip.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/package.h"

namespace game {
namespace {

using Json = StoredJson;

// A colour as its three or four numbers; empty for any other text.
Json ColorNumbers(const Json& value) {
  const auto text = value.get<std::string>();
  Color color;
  if (text.find_first_not_of("0123456789ABCDEFabcdef") != text.npos) return {};
  if (text.size() != 6 && text.size() != 8) return {};
  Stored<Color>::Set(color, Value(text));
  Json numbers = {color.r, color.g, color.b};
  if (text.size() == 8) numbers.push_back(color.a);
  return numbers;
}

// The keys with numbers for values; empty if they have others.
Json NumberKeys(Json keys) {
  // The keys are a copy, so colours become numbers for the curves while the steps keep the values
  // as written.
  for (Json& key : keys) {
    Json& value = key.at(1);
    if (value.is_string()) value = ColorNumbers(value);
    if (!value.is_number() && !value.is_array()) return {};
  }
  return keys;
}

AnimationClip::Track ReadTrack(const Json& json) {
  AnimationClip::Track track;
  for (const auto& [key, value] : json.items()) {
    if (key == "node") {
      track.node = value.get<std::string>();
    } else if (key == "property") {
      track.property = value.get<std::string>();
    } else if (key != "keys" && key != "note") {
      throw GameError(Join("unknown property ", key));
    }
  }
  const Json& keys = json.at("keys");
  if (track.property.empty() || keys.empty()) throw GameError("a track needs a property and keys");
  for (const Json& key : keys) {
    const auto time = key.at(0).get<float>();
    if (!track.steps.empty() && time < track.steps.back().first) {
      throw GameError(Join("the key at ", time, " stands behind a later one"));
    }
    track.steps.emplace_back(time, ToValue(key.at(1)));
  }
  const Json numbers = NumberKeys(keys);
  if (numbers.is_null()) return track;
  size_t parts = 4;
  // A plain number has size 1 and gives one curve. If some keys have three parts and others four,
  // three curves are made, as a curve needs its part in every key.
  for (const Json& key : numbers) parts = std::min(parts, key[1].size());
  for (size_t i = 0; i < parts; ++i) track.curves.push_back(ReadCurve(numbers, i));
  return track;
}

AssetKind::Finish LoadClip(const AssetSource& source) {
  // Text and name are captured by value, so the returned function doesn't need the source. The
  // clip is returned even after errors, with whatever could be read.
  return [text = source.Bytes(), name = source.name] {
    std::vector<std::string> errors;
    auto clip = AnimationClip::Parse(text, name, errors);
    for (const std::string& error : errors) LogError(error);
    return clip;
  };
}
const AssetKind kKind(".clip", ClassOf<AnimationClip>(), LoadClip);

}  // namespace

const Value& AnimationClip::Track::StepAt(float time) const {
  // Finds the last key at or before the time: with keys at 0, 1 and 2, a time of 1 takes the
  // second. Of keys at the same time the later one wins. There must be at least one step.
  const auto next = std::ranges::upper_bound(steps, time, {}, &std::pair<float, Value>::first);
  return next == steps.begin() ? steps.front().second : (next - 1)->second;
}

std::unique_ptr<AnimationClip> AnimationClip::Parse(std::string_view text, std::string_view file,
                                                    std::vector<std::string>& errors) {
  auto clip = std::make_unique<AnimationClip>();
  clip->SetName(std::string(file));
  Content& content = *clip->content_;
  const auto read = [&](std::string_view place, auto&& step) {
    try {
      step();
    } catch (const std::exception& error) {
      errors.push_back(Join(file, ": ", place, ": ", error.what()));
    }
  };
  const auto read_all = [&](std::string_view key, const Json& items, auto&& add) {
    for (size_t i = 0; i < items.size(); ++i) {
      read(Join(key, " ", i + 1), [&] { add(items.at(i)); });
    }
  };
  const Json json = ReadStored(text, file, errors);
  for (const auto& [key, value] : json.items()) {
    read(key, [&, &key = key, &value = value] {
      if (key == "name") {
        content.name = value.get<std::string>();
      } else if (key == "length") {
        // The stated length is a minimum: 1 with a last key at 1.5 ends as 1.5.
        content.length = std::max(content.length, value.get<float>());
      } else if (key == "wrap") {
        Stored<ClipWrap>::Set(content.wrap, ToValue(value));
      } else if (key == "tracks") {
        // A track that throws isn't added, so those kept have at least one step, on which
        // steps.back() below relies.
        read_all("track", value, [&](const Json& track) { content.tracks.push_back(ReadTrack(track)); });
      } else if (key == "events") {
        read_all("event", value, [&](const Json& event) {
          content.events.push_back(
              {event.at("time").get<float>(), ReadCall(event.at("call").get<std::string>())});
        });
      } else if (key != "note") {
        throw GameError("unknown property");
      }
    });
  }
  // Events at the same time keep the file's order. The length below needs the latest event at the
  // back.
  std::ranges::stable_sort(content.events, {}, &Event::time);
  for (const Track& track : content.tracks) {
    content.length = std::max(content.length, track.steps.back().first);
  }
  if (!content.events.empty()) content.length = std::max(content.length, content.events.back().time);
  return clip;
}

}  // namespace game
