#pragma once

#include <string>
#include <string_view>

#include "widgets/players/duel_list.h"

// The fights and bets of both championships, the server's own and the one of all servers, as lists show them.
namespace game::all_star {

// Somebody of whom a record tells beside others: the names of his fields begin with `side`, as in "target" or
// "guest". Without one he is the record's own player.
PlayerLook SideOf(const MessageRecord& record, std::string_view side);

// What each list of fights begins with: both players with their heads, frames, names, levels, powers and
// servers. Their VIP levels are shown where a list has room for them.
enum class VipMarks { Hidden, Shown };
DuelLine DuelOf(const Shared<MessageRecord>& record, std::string_view first, std::string_view second,
                VipMarks vip = VipMarks::Hidden);

std::string FightName(int32_t number);  // of a match; empty beyond the third

}  // namespace game::all_star
