#include "features/club/leaving.h"

#include "data/club/club_data_center.h"
#include "data/role/role_data_center.h"
#include "shell/ask.h"

namespace game::club {

KXTask<> QuitClub(std::string question) {
  const int64_t club = RoleDataCenter::Info().clubId;
  const auto asking = Ask(question);
  const bool agreed = co_await asking;
  if (agreed) ClubCGMessage::CG_Quit_Club(club);
}

KXTask<> DissolveClub(std::string question) {
  const int64_t club = RoleDataCenter::Info().clubId;
  const auto asking = Ask(question);
  const bool agreed = co_await asking;
  if (agreed) ClubCGMessage::CG_Dissolve_Club(club);
}

}  // namespace game::club
