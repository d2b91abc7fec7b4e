/*
 * Holds the rules behind the settings that need no panel: reading the help text, ordering the
 * servers and judging a new name. Each function returns its result and leaves its arguments
 * unchanged.
 */
#include "features/city/settings_rules.h"

#include <algorithm>

#include "core/split.h"
#include "core/text_checks.h"
#include "data/system/system_data_center.h"
#include "engine/text.h"
#include "platform/login/level_manager_login.h"

namespace game::city {

// "0&Q&2|0&P&5" gives P and then Q.
std::vector<Shared<HelpEntry>> ReadHelp(std::string_view text) {
  constexpr size_t kText = 1, kIndex = 2, kType = 3, kFields = 5;
  std::vector<Shared<HelpEntry>> entries;
  for (const std::string_view entry : Split(text, '|', EmptyPieces::Dropped)) {
    // Empty fields are kept, or those after them would move to a wrong position.
    const auto fields = Split(entry, '&', EmptyPieces::Kept);
    bool sound = fields.size() > kText;
    // Checks the numbers before an entry is made, so the dereferences below always find a value.
    // The image is checked too, though not stored.
    for (size_t i = kIndex; i < std::min(fields.size(), kFields); ++i) {
      sound &= ParseNumber<int32_t>(fields[i]).has_value();
    }
    if (!sound) continue;
    const auto& help = entries.emplace_back(MakeShared<HelpEntry>());
    help->info = fields[kText];
    if (fields.size() > kIndex) help->index = *ParseNumber<int32_t>(fields[kIndex]);
    if (fields.size() > kType) help->type = login::NoticeType{*ParseNumber<int32_t>(fields[kType])};
  }
  // Because of the reversal, entries with equal indexes come out in the opposite order to the
  // text.
  std::ranges::stable_sort(entries, {}, [](const auto& help) { return help->index; });
  std::ranges::reverse(entries);
  return entries;
}

std::vector<Shared<GameServerVO>> ServersForSwitch(const GameServers& servers) {
  const auto in_use = servers.GetEffectServerInfo();
  auto sorted = servers.gameServersDataAll;
  // Tuples compare from left to right and true is greater than false, so the id decides just
  // between servers alike in the first two.
  std::ranges::stable_sort(sorted, std::greater(), [&](const Shared<GameServerVO>& server) {
    return std::tuple(in_use && server->serverID == in_use->serverID,
                      bool(servers.GetEverLogined(server->serverID)), server->serverID);
  });
  return sorted;
}

NameFault CheckNewName(std::string_view name, std::string_view current, int32_t maxLength,
                       bool mergedServer) {
  if (SystemDataCenter::IsBlankName(name)) return NameFault::Blank;
  if (MUtils::DisplayWidth(name) > maxLength) return NameFault::TooLong;
  // With "s1.Anna" as the current name on a merged server, "Anna" counts as unchanged.
  if (const size_t dot = current.find('.'); mergedServer && dot != current.npos)
    current.remove_prefix(dot + 1);
  return name == current ? NameFault::Unchanged : NameFault::None;
}

}  // namespace game::city
