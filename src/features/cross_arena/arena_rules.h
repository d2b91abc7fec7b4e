#pragma once

#include <string_view>

#include "data/cross_arena/cross_arena_data_center.h"
#include "data/role/server_label.h"
#include "features/profiles/public/profile.h"
#include "protocol/role.h"
#include "tables/rows/cross_arena.h"
#include "widgets/pictures/texture_ctrl.h"

// The world arena: seasons of matches between players of all servers. Each player sends three teams, which
// fight on one ground after the other. Points lead from one dan to the next; those are the ranks.
namespace game::cross_arena {

// Its emblem, with the mark of its step. The piece is `WorldDanBadge`.
void ShowDan(UITextureCtrl& badge, Ptr<const CrossArenaCodeTemplateVO> dan);
std::string NameOf(Ptr<const CrossArenaCodeTemplateVO> dan);

// Text keys; both are empty if an opponent may be looked for.
std::string_view WhyNoMatch();
std::string_view LackingTeams();

// How a match moves the player within his dan, or into another one.
struct Standing {
  static Standing After(int32_t points, int32_t change);

  Ptr<const CrossArenaCodeTemplateVO> dan = nullptr, next = nullptr;  // no next one above the highest
  int32_t from = 0, to = 0;                                           // points within the dan
  int32_t full = 0;                                                   // that lead to the next one
};

// Opens the card of a player whom a ranking shows, or the hall of fame.
constexpr int32_t kOwnServer = 0, kAllServers = 1;
template <class Player>
void OpenCard(const Player& player, int32_t ranking) {
  const auto card = MakeShared<GC_Other_Role_Data_Msg>();
  card->roleId = player.uid;
  card->image = player.image;
  card->headFrameId = player.headframeId;
  card->name = player.name;
  card->fight = player.teamBattle;
  card->type = ranking;
  // These cards show the server, in place of the guild.
  card->guiderName = MUtils::ServerIdFormatString(player.serverId);
  card->heroBeanList = player.heroBeanList;
  profiles::Open(player.uid, OtherPlayerInfoType::CrossArena, card);
}

}  // namespace game::cross_arena
