/*
 * Gives the dungeon's screens their common requests, prices, texts and clock, read from the shared
 * battle data and the club's settings. Missing settings count as zero or leave the clock alone.
 */
#include "features/club_dungeon/dungeon.h"

#include "data/club/club_battle_data_center.h"
#include "data/club/own_club.h"
#include "data/system/server_day.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "features/club_dungeon/castle_rules.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"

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

std::string FightsLeft(const ClubCastleInfo& castle) {
  const auto settings = StaticDataCenter::GetClubConstVO();
  return TextOf("clubfb_fights", castle.challenge, settings ? settings->clubBattleNum : 0);
}

// The order is that of the castle list, and screens turn a pager's place back into an id by it.
std::vector<int64_t> CastleIds() {
  std::vector<int64_t> ids;
  for (const auto& castle : ClubBattleDataCenter::State().clubCastleInfos) {
    if (castle) ids.push_back(castle->castleId);
  }
  return ids;
}

void ShowBattleHours(UICountDownTimer& time) {
  const auto settings = StaticDataCenter::GetClubConstVO();
  if (!settings) return;
  const BattleHours hours{settings->battleTime / 1000, settings->closeTime / 1000};
  const int64_t now = ServerTimeOfDay();
  time.ShowAs(hours.Contains(now / 1000) ? "clubfb_battle_end_time" : "clubfb_challenge_time");
  // The part of the second already gone is taken off: at 90400 ms with a begin of 100 s, 10 s less
  // 400 ms leaves 9600 ms.
  time.StartCountDown(Deadline::In(hours.UntilChange(now / 1000) * 1000 - now % 1000));
}

void ShowHouse(const Node& houses, int64_t castle) {
  // Castle 23 shows the third child and hides the others. An id ending in 0 shows none, as
  // counting starts at 1.
  const int64_t place = castle % 10;  // in its level, from 1
  int64_t at = 0;
  for (Node* house : houses.Children()) house->SetActive(++at == place);
}

}  // namespace game::club_dungeon
