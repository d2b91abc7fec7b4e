/*
 * Turns message records into lines of two players with their servers. The fields of a side are
 * found by joining its prefix with a fixed ending, so one reader serves records of different
 * messages. DuelOf reads both sides this way and then removes the VIP levels if they are to be
 * hidden.
 */
#include "features/all_star/duels.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/lists.h"
#include "data/login/game_servers.h"
#include "data/role/server_label.h"
#include "protocol/read_fields.h"
#include "shell/texts.h"

namespace game::all_star {
namespace {

// Its number, since a name has no room beside a level. Some records tell only the name.
std::string ServerOf(const MessageRecord& record, std::string_view side) {
  const std::string_view name = ReadText(record, {Join(side, "ServerName")});
  // The record's own field begins with a small letter, so it can't be built by joining an empty
  // prefix.
  auto id = static_cast<int32_t>(ReadNumber(record, {side.empty() ? "serverId" : Join(side, "ServerId")}));
  // The list of servers is searched only if the record has a name but no number. If the search
  // fails too, the id stays below 1 and the name is shown as it is.
  if (id < 1 && !name.empty() && GameServers::Exists()) {
    const auto server = FirstWhere(GameServers::Current().gameServersDataAll,
                                   [&](const auto& each) { return each->serverName == name; });
    id = server ? server->serverID : 0;
  }
  return id < 1 ? std::string(name) : MUtils::ServerIdFormatString(id);
}

}  // namespace

PlayerLook SideOf(const MessageRecord& record, std::string_view side) {
  if (side.empty()) return PlayerLook::Of(record);
  const auto number = [&](std::string_view field) {
    return static_cast<int32_t>(ReadNumber(record, {Join(side, field)}));
  };
  // The highest of the three is taken, so 0, 7 and 0 give 7.
  const int32_t frames[] = {number("HeadFrameId"), number("HeadframeId"), number("HeadImage")};
  return {.name = ReadText(record, {Join(side, "Name")}),
          .image = number("Image"),
          .headFrameId = std::ranges::max(frames),  // messages write its name in three ways
          .nameColor = number("NameColor"),
          .level = number("Lv"),
          .vip = number("Vip"),
          .power = ReadNumber(record, {Join(side, "FightPower"), "guesFightPower"})};
}

DuelLine DuelOf(const Shared<MessageRecord>& record, std::string_view first, std::string_view second,
                VipMarks vip) {
  DuelLine line{.entry = record,
                .players = {SideOf(*record, first), SideOf(*record, second)},
                .servers = {ServerOf(*record, first), ServerOf(*record, second)}};
  for (PlayerLook& player : line.players) player.vip = vip == VipMarks::Shown ? player.vip : 0;
  return line;
}

std::string FightName(int32_t number) {
  constexpr std::string_view kNames[] = {"allstarFirstMatch", "allstarSecondMatch", "allstarThirdMatch"};
  // Matches count from 1: 1 to 3 have names, while 0 and 4 give an empty text.
  return 1 <= number && number <= std::ssize(kNames) ? TextOf(kNames[number - 1]) : "";
}

}  // namespace game::all_star
