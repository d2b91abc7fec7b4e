#include <nlohmann/json.hpp>

#include "tables/static_data_center.h"

namespace game {
namespace {

// The sprites that widgets show for image ids, one for each row of uiskin.json.
std::vector<UISkinInfo>& Skins() {
  static auto& skins = *new std::vector<UISkinInfo>;
  return skins;
}

}  // namespace

void StaticDataCenter::LoadUISkinInfoDone(std::string_view text) {
  try {
    std::vector<UISkinInfo> skins;
    for (const auto& entry : nlohmann::json::parse(text)) {
      skins.push_back({entry.value("imageID", 0), entry.value("atlasName", ""), entry.value("spriteName", ""),
                       entry.value("assetPath", "")});
    }
    Skins() = std::move(skins);
  } catch (const nlohmann::json::exception&) {
    // The widgets keep the sprites of their layouts.
  }
}

Ptr<const UISkinInfo> StaticDataCenter::GetUISkinInfo(int32_t image) {
  const auto found = std::ranges::find(Skins(), image, &UISkinInfo::imageID);
  return found == Skins().end() ? nullptr : &*found;
}

}  // namespace game
