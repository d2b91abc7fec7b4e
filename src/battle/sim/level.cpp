/*
 * Turns the JSON text of a level into a `Level`. `ReadLevel` parses the text and hands each named
 * list to `ReadLevelList`, which applies one of the small readers to each entry. Keys fetched with
 * `at` are required and their absence makes the JSON library throw, while `value` and `contains`
 * mark those that may be left out. The library's exceptions become `GameError` in `ReadLevel`, so
 * callers need to handle one type of error.
 */
#include "battle/sim/level.h"

#include <nlohmann/json.hpp>

#include "engine/base/error.h"

namespace game::battle {
namespace {

using LevelJson = nlohmann::json;

// A point is the array [x, z], and its height is set to 0: [3, 5] becomes (3, 0, 5).
Vec3 ReadGroundPoint(const LevelJson& point) {
  return {point.at(0).get<float>(), 0, point.at(1).get<float>()};
}

// A list that is left out is empty.
template <class T>
std::vector<T> ReadLevelList(const LevelJson& owner, const char* name, T (*read)(const LevelJson&)) {
  std::vector<T> list;
  if (!owner.contains(name)) return list;
  for (const LevelJson& entry : owner.at(name)) list.push_back(read(entry));
  return list;
}

LevelPath ReadLevelPath(const LevelJson& json) {
  LevelPath path{json.at("id"), ReadLevelList(json, "points", ReadGroundPoint), json.at("width"), {}};
  if (path.roadPoints.size() < 2) throw GameError(Join("Path ", path.id, " has fewer than two points"));
  if (json.contains("portal")) {
    const LevelJson& portal = json.at("portal");
    // Once a portal is given, its start and end are required.
    path.portal = {portal.at("start"), portal.at("end"), portal.value("time", 0.0f),
                   static_cast<PortalType>(portal.value("type", 0))};
  }
  return path;
}

LevelArea ReadLevelArea(const LevelJson& json) {
  // The order must match `EmPolygonAreaType`, because the index found here is cast to it:
  // "moveable" at index 2 becomes `moveable` = 2.
  constexpr std::string_view kTypes[] = {"enemyPath", "road", "moveable", "inaccessible"};
  const auto name = json.at("type").get<std::string>();
  const auto type = std::find(std::begin(kTypes), std::end(kTypes), name);
  if (type == std::end(kTypes)) throw GameError(Join("No area is of type ", name));
  return {static_cast<EmPolygonAreaType>(type - kTypes), ReadLevelList(json, "corners", ReadGroundPoint)};
}

LevelPost ReadLevelPost(const LevelJson& json) {
  return {json.at("id"), ReadGroundPoint(json.at("at")), ReadGroundPoint(json.at("guard")),
          json.value("recommend", 0)};
}

LevelMark ReadLevelMark(const LevelJson& json) {
  return {json.at("id"), ReadGroundPoint(json.at("at")), json.value("yaw", 180.0f), json.value("path", -1)};
}

}  // namespace

Level ReadLevel(std::string_view text) {
  try {
    const LevelJson json = LevelJson::parse(text);
    Level level;
    level.paths = ReadLevelList(json, "paths", ReadLevelPath);
    level.areas = ReadLevelList(json, "areas", ReadLevelArea);
    level.posts = ReadLevelList(json, "posts", ReadLevelPost);
    level.endPoints = ReadLevelList(json, "endPoints", ReadLevelMark);
    level.interactives = ReadLevelList(json, "interactives", ReadLevelMark);
    // Without this key `npc` stays an empty optional, which differs from an NPC with default
    // values.
    if (json.contains("npc")) level.npc = ReadLevelMark(json.at("npc"));
    level.boxMarks = ReadLevelList(json, "boxes", ReadGroundPoint);
    level.triggerMarks = ReadLevelList(json, "triggers", ReadGroundPoint);
    const LevelJson& screen = json.at("screen");
    level.screen = {screen.at(0), screen.at(1), screen.at(2), screen.at(3)};
    return level;
  } catch (const LevelJson::exception& error) {
    throw GameError(Join("Bad level: ", error.what()));
  }
}

}  // namespace game::battle
