#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A panel as links, tables and scripts write it: "City/ArenaPanel|2,3", an id and integers behind it. A text
// with anything else behind the id names no panel.
struct PanelNameParser {
  explicit PanelNameParser(std::string_view text);

  std::string panelName;  // empty for none
  std::vector<int32_t> paramsLst;
};

// The name under which a panel's layout is stored: "HeroPanel" for "City/HeroPanel".
std::string_view PanelAssetName(std::string_view id);

}  // namespace game
