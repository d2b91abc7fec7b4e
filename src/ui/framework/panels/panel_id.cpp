/*
 * Splits an id such as "City/ArenaPanel|2" into the name and the numbers behind it, here 2, and
 * cuts the path off an id.
 */
#include "ui/framework/panels/panel_id.h"

#include <charconv>
#include <optional>

namespace game {
namespace {

std::optional<int32_t> ParseInt(std::string_view text) {
  while (text.starts_with(' ')) text.remove_prefix(1);
  while (text.ends_with(' ')) text.remove_suffix(1);
  // from_chars takes a minus but no plus. "+5" is read as 5, while "+-5" keeps its plus and fails.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace

PanelNameParser::PanelNameParser(std::string_view text) {
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of("|,"), text.size());
    const std::string_view piece = text.substr(0, end);
    // The last piece has no separator behind it; min keeps the cut within the text.
    text.remove_prefix(std::min(end + 1, text.size()));
    if (piece.empty()) continue;
    if (panelName.empty()) {
      panelName = piece;
    } else if (const auto number = ParseInt(piece)) {
      paramsLst.push_back(*number);
    } else {
      // One bad piece voids everything: "A|2|x" leaves no name and no numbers.
      panelName.clear();
      paramsLst.clear();
      return;
    }
  }
}

// Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole id stays.
std::string_view PanelAssetName(std::string_view id) { return id.substr(id.rfind('/') + 1); }

}  // namespace game
