#pragma once

#include <nlohmann/json.hpp>

#include "framework/anim/timeline.h"

namespace game {

// What makes the plays of a clip of this type, with the settings in `json`. Throws GameError for an unknown
// type.
UTATimelineAsset::MakeBehaviour ClipKind(const std::string& type, const nlohmann::json& json,
                                         const FindAsset& find_asset);

}  // namespace game
