/*
 * Turns the text of a level file into the marks that the view draws, beside the rules that
 * ReadLevel takes from the same text. The rules come first because a road's ribbon is built from
 * one of their paths. The background is required, while roadMaps and decorations may be missing.
 * The JSON library's exceptions leave as GameError, so callers have one type to catch.
 * InstanceMarkManager answers from the template tables.
 */
#include "battle/view/level_info.h"

#include <nlohmann/json.hpp>

#include "battle/sim/paths/path_mark.h"
#include "battle/view/stage_art.h"
#include "engine/base/error.h"
#include "tables/rows/images.h"

namespace game::battle {
namespace {

DecorationMark ReadDecoration(const nlohmann::json& json) {
  DecorationMark mark;
  mark.sprite = InstanceMarkManager::GetDecorationAssetBundleName(json.at("id"));
  // The file gives x and z, so [3, 5] becomes (3, 0, 5), on the board.
  mark.position = {json.at("at").at(0), 0, json.at("at").at(1)};
  mark.width = json.at("width");
  // Once there is a turning part its axle is required too; at() throws without it, and Read makes
  // that a GameError.
  if (json.contains("turning")) {
    mark.turning = json.at("turning");
    mark.axle = {json.at("axle").at(0), json.at("axle").at(1)};
  }
  return mark;
}

RoadMapMark ReadRoadMap(const nlohmann::json& json, std::span<const LevelPath> paths) {
  const auto path = std::ranges::find(paths, json.at("path").get<int32_t>(), &LevelPath::id);
  if (path == paths.end()) throw GameError("Bad level: a ribbon without a path");
  return {json.at("texture"), PathMark(*path).CreateMeshVertices(json.at("width"), json.at("block"))};
}

}  // namespace

LevelInfo LevelInfo::Read(std::string_view text) {
  LevelInfo info;
  info.rules = ReadLevel(text);
  try {
    const auto json = nlohmann::json::parse(text);
    const auto& area = json.at("background").at("area");
    info.background = {json.at("background").at("sprite"), {area.at(0), area.at(1), area.at(2), area.at(3)}};
    for (const auto& entry : json.value("roadMaps", nlohmann::json::array())) {
      info.roadMapMarkList.push_back(ReadRoadMap(entry, info.rules.paths));
    }
    for (const auto& entry : json.value("decorations", nlohmann::json::array())) {
      info.decorationList.push_back(ReadDecoration(entry));
    }
  } catch (const nlohmann::json::exception& error) {
    throw GameError(Join("Bad level: ", error.what()));
  }
  return info;
}

std::string InstanceMarkManager::GetDecorationAssetBundleName(int32_t id) {
  const auto row = DecorationMarkTemplateVODataCenter::GetTemplateVO(id, false);
  if (!row) return FigureOf(id);
  // A row without a name is logged and still yields the empty string; FigureOf is asked just where
  // the row itself is missing.
  if (row->assetBundleName.empty()) LogError("DecorationMarkTemplateVO ID=", id, " assetBundleName is null.");
  return std::string(row->assetBundleName);
}

int32_t InstanceMarkManager::GetModelChangeByResourseId(int32_t id) {
  const auto row = InstanceMarkTemplateVODataCenter::GetTemplateVO(id, false);
  return row ? row->change : 0;
}

}  // namespace game::battle
