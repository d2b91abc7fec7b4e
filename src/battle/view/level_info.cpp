#include "battle/view/level_info.h"

#include <nlohmann/json.hpp>

#include "engine/base/error.h"
#include "tables/rows/functions.h"

namespace game::battle {
namespace {

DecorationMark ReadDecoration(const nlohmann::json& json) {
  DecorationMark mark;
  mark.sprite = json.at("sprite");
  mark.position = {json.at("at").at(0), 0, json.at("at").at(1)};
  mark.width = json.at("width");
  if (json.contains("turning")) {
    mark.turning = json.at("turning");
    mark.axle = {json.at("axle").at(0), json.at("axle").at(1)};
  }
  return mark;
}

}  // namespace

LevelInfo LevelInfo::Read(std::string_view text) {
  LevelInfo info;
  info.rules = ReadLevel(text);
  try {
    const auto json = nlohmann::json::parse(text);
    const auto& area = json.at("background").at("area");
    info.background = {json.at("background").at("sprite"), {area.at(0), area.at(1), area.at(2), area.at(3)}};
    for (const auto& entry : json.value("decorations", nlohmann::json::array())) {
      info.decorationList.push_back(ReadDecoration(entry));
    }
  } catch (const nlohmann::json::exception& error) {
    throw GameError(Join("Bad level: ", error.what()));
  }
  return info;
}

int32_t InstanceMarkManager::GetModelChangeByResourseId(int32_t id) {
  const auto row = InstanceMarkTemplateVODataCenter::GetTemplateVO(id, false);
  return row ? row->change : 0;
}

}  // namespace game::battle
