/*
 * Turns an entry of the club's log into a line of text. The template row supplies the sentence and
 * one marker for each value; Marked converts the values by these, and item ids are replaced by
 * names last.
 */
#include "features/club/log_line.h"

#include "core/split.h"
#include "data/mirror.h"
#include "data/role/server_label.h"
#include "engine/text.h"
#include "engine/ui/markup.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/rows/items.h"

namespace game::club {
namespace {

constexpr std::string_view kTextKey = "1", kServer = "2";  // markers
constexpr int32_t kItemGiven = 9, kItemTaken = 10;  // kinds of entries whose second value is an item's id

std::string Marked(std::string_view marker, const std::string& value) {
  if (marker == kTextKey) return TextOf(value);
  // Other markers, the empty one included, leave the value as plain text.
  if (marker != kServer) return EscapeMarkup(value);
  const auto server = ParseNumber<int32_t>(value);
  if (!server && !value.empty()) LogWarning("no server in the club's log: ", value);
  return server.value_or(0) == 0 ? "" : MUtils::ServerIdFormatString(*server);
}

}  // namespace

std::string LogText(const LogInfoBean& entry) {
  const auto row = ClubLogTemplateVODataCenter::GetTemplateVO(entry.modelId, true);
  if (!row) return {};
  std::vector<std::string> values = ItemsOf(entry.parameterList);
  // Empty pieces count: in 2##1 the text key is the third value, and without the gap it would be
  // the second.
  const auto markers = Split(row->marker, '#', EmptyPieces::Kept);
  // Values that the entry lacks become empty, so the loop can go by the markers.
  values.resize(std::max(values.size(), markers.size()));
  for (size_t i = 0; i < markers.size(); ++i) values[i] = Marked(markers[i], values[i]);
  if ((row->condition == kItemGiven || row->condition == kItemTaken) && values.size() > 1) {
    // An unknown item leaves its number in the text.
    const auto item =
        ItemTemplateVODataCenter::GetTemplateVO(ParseNumber<int32_t>(values[1]).value_or(0), true);
    if (item) values[1] = TextOf(item->nameID);
  }
  return FormatList(TextOf(row->contentID), std::vector<FormatArg>(values.begin(), values.end()));
}

}  // namespace game::club
