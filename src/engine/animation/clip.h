#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/asset.h"
#include "engine/scene/field.h"
#include "engine/scene/stored_json.h"

namespace game {

// What a clip does at its end.
enum class ClipWrap {
  Once,  // stops, in its last pose
  Loop,
  PingPong,
  Clamp,  // holds its last pose and goes on playing
};
template <>
struct EnumNames<ClipWrap> {
  static constexpr std::pair<std::string_view, ClipWrap> kAll[] = {{"once", ClipWrap::Once},
                                                                   {"loop", ClipWrap::Loop},
                                                                   {"pingPong", ClipWrap::PingPong},
                                                                   {"clamp", ClipWrap::Clamp}};
};

// A movement drawn with keys, in a .clip file:
//   {"wrap": "loop", "tracks": [
//     {"node": "body/arm", "property": "angles.z", "keys": [[0, -10, "easeInOut"], [0.5, 10], [1, -10]]},
//     {"node": "face", "property": "sprite", "keys": [[0, "fox/smile"], [0.8, "fox/wink"]]}],
//    "events": [{"time": 0.5, "call": "..:OnStep(1)"}]}
// Nodes are paths from the player's node, which is meant where none is written. Properties are position,
// angles, scale, active, and every declared field of a component there, such as color or fill; ".x" is a part
// of one, and alpha that of a widget or panel. Keys are as in ReadCurve(). It lasts until its last key or
// event, or for its "length" if that is longer. Players know it by its "name", or else by that of its file.
class AnimationClip : public Asset {
 public:
  struct Track {
    std::string node, property;
    std::vector<AnimationCurve> curves;          // one for each number; empty if the values aren't numbers
    std::vector<std::pair<float, Value>> steps;  // the values as they are written, for what can't be mixed
    mutable bool told = false;                   // that nothing has this property

    const Value& StepAt(float time) const;
  };
  struct Event {
    float time;
    MethodCall call;
  };
  // Lives as long as anybody plays it.
  struct Content : Record {
    std::string name;
    float length = 0;
    ClipWrap wrap = ClipWrap::Once;
    std::vector<Track> tracks;
    std::vector<Event> events;  // in order of time
  };

  // Whatever is wrong is reported in `errors`, each with its place; the rest of the clip works.
  static std::unique_ptr<AnimationClip> Parse(std::string_view json, std::string_view file,
                                              std::vector<std::string>& errors);

  const Shared<Content>& GetContent() const { return content_; }
  const std::string& PlayName() const { return content_->name.empty() ? Name() : content_->name; }
  float Length() const { return content_->length; }

 private:
  Shared<Content> content_ = MakeShared<Content>();
};

}  // namespace game
