#include "features/club_dungeon/dungeon.h"
#include "tables/static_data_center.h"

#include "data/club/club_battle_data_center.h"
#include "data/club/own_club.h"
#include "tables/rows/clubs.h"

namespace game::club_dungeon {

void AskForDungeon() {
  ClubBattleDataCenter::RequestBattleStatus();
  ClubBattleDataCenter::RequestEnterBattle();
  ClubBattleCGMessage::CG_Club_Battle_Show_Help_Hero(OwnShortClubId());
}

Cost ChallengePrice() {
  const auto settings = StaticDataCenter::GetClubConstVO();
  return {EItemType::Diamond, 0, settings ? settings->clubBattleCost : 0};
}

std::vector<int64_t> CastleIds() {
  std::vector<int64_t> ids;
  for (const auto& castle : ClubBattleDataCenter::State().clubCastleInfos) {
    if (castle) ids.push_back(castle->castleId);
  }
  return ids;
}

}  // namespace game::club_dungeon
