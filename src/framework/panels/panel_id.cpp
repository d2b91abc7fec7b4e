/*
 * Splits the written form of a panel into its id and numbers, passing over empty pieces, and cuts
 * an id down to its asset name.
 */
#include "framework/panels/panel_id.h"

#include "engine/text.h"

namespace game {

PanelNameParser::PanelNameParser(std::string_view text) {
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of("|,"), text.size());
    const std::string_view piece = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (piece.empty()) continue;
    if (panelName.empty()) {
      panelName = piece;
    } else if (const auto number = ParseNumber<int32_t>(piece)) {
      paramsLst.push_back(*number);
    } else {
      panelName.clear();
      paramsLst.clear();
      return;
    }
  }
}

// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole id comes back.
std::string_view PanelAssetName(std::string_view id) { return id.substr(id.rfind('/') + 1); }

}  // namespace game
