/*
 * Sends the request to quit or dissolve the player's club. Both routines go the same way: the war
 * may forbid it, then the player is asked, and just his consent sends the request.
 */
#include "features/club/leaving.h"

#include "core/deadline.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/role/role_data_center.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/toast.h"

namespace game::club {

// Nobody leaves a club during the alliance war.
static bool CheckIsFree() {
  // Tells the player the reason itself, so the callers simply stop. During settlement it also
  // names the time that is left.
  const auto war = CrossAllianceDataCenter::GetActivityStatus();
  if (war == CrossAllianceActivityStatus::FIGHTING) Toast("crossAlliance100");
  if (war == CrossAllianceActivityStatus::SETTLEMENT) {
    const int64_t end =
        CrossAllianceDataCenter::State().activityEndTime + CrossAllianceDataCenter::SETTLEMENT_TIME();
    Toast("crossAlliance195", TimeLeftText(end - ServerNow()));
  }
  return war != CrossAllianceActivityStatus::FIGHTING && war != CrossAllianceActivityStatus::SETTLEMENT;
}

Routine QuitClub(std::string question) {
  if (!CheckIsFree()) co_return;
  // Taken before the question, so the consent applies to the club that the player was in when he
  // was asked.
  const int64_t club = RoleDataCenter::Info().clubId;
  const auto asking = Ask(question);
  const bool agreed = co_await asking;
  if (agreed) ClubCGMessage::CG_Quit_Club(club);
}

Routine DissolveClub(std::string question) {
  if (!CheckIsFree()) co_return;
  const int64_t club = RoleDataCenter::Info().clubId;
  const auto asking = Ask(question);
  const bool agreed = co_await asking;
  if (agreed) ClubCGMessage::CG_Dissolve_Club(club);
}

}  // namespace game::club
