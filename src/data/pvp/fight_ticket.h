#pragma once

#include <cstdint>
#include <functional>

#include "enums/modes.h"
#include "net/request_sink.h"

namespace game {

// What kind of recorded fight was asked for or is being replayed. The server's answer does not say.
struct FightTicket {
  EmPVPType pvpType = EmPVPType::None;
  int64_t enemyPower = 0;  // shown by the rank-up panel
  int32_t enemyRank = 0;
  bool IsLostBattleHymnFight = false;  // until the fight's scene has been chosen
  bool isClubBossBattle = false;
  bool IsReportPlayback = false;  // of the double tower: one recorded fight instead of a pair
};

// The ticket of the latest fight. Result screens reset it.
FightTicket& CurrentFight();

// Makes the ticket the current one; pass the result to the sender of the fight's request. A refused or lost
// request drops the ticket, so that the next fight does not inherit it, and then calls `failed`.
//
//   ClimbCGMessage::CG_Dekaron_HiddenPass(true, BeginFight({.pvpType = EmPVPType::Tower}));
[[nodiscard]] RequestEnded BeginFight(const FightTicket& ticket, std::function<void()> failed = {});

}  // namespace game
