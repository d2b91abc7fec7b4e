/*
 * Builds made-up matches, teams and attacks in the same message types that the server sends, so
 * the war's panels draw them with their usual code. The builders don't look at the debug switch;
 * whoever calls them tests IsMadeUp() first. Each call makes a new message.
 */
#include "features/club_war/made_up.h"

#include "core/durations.h"
#include "data/club/club_war_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/base/random.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "panels/ClubWarDefensiveFormationPanel.h"
#include "panels/ClubWarQueryTheMatchPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"
#include "tables/static_data_center.h"

namespace game::club_war {
namespace {

constexpr int32_t kMorgan = 10046, kHeroStars = 4, kHeroSteps = 6;

// Two clubs each that stand side by side meet.
void AddRound(List<Shared<MatchInfo>>& matches, uint8_t round, const std::vector<int32_t>& clubs,
              const std::vector<int32_t>& winners) {
  // There must be two clubs for each winner. Group 1 here takes clubs[2] and clubs[3] and gets
  // groupId 2, since MatchTree expects groups to count from 1.
  for (size_t group = 0; group < winners.size(); ++group) {
    MatchInfo& match = *matches.emplace_back(MakeShared<MatchInfo>());
    match.round = round;
    match.groupId = static_cast<uint8_t>(group + 1);
    match.clubId1 = clubs[group * 2];
    match.clubId2 = clubs[group * 2 + 1];
    match.clubName1 = Join("Club ", match.clubId1);
    match.clubName2 = Join("Club ", match.clubId2);
    match.winClubId = winners[group];
  }
}

}  // namespace

bool IsMadeUp() { return ClubWarDebugTool::State().isInDebugMode; }

Shared<GC_Club_Fight_Match_Info_Msg> MadeUpMatches() {
  const auto answer = MakeShared<GC_Club_Fight_Match_Info_Msg>();
  // The winners of one round are the clubs of the next, in the same order; otherwise the tree
  // would not hang together. So 101 meets 103, 105 meets 107, and 103 beats 107 in the end.
  AddRound(*answer->matchInfos, 1, {101, 102, 103, 104, 105, 106, 107, 108}, {101, 103, 105, 107});
  AddRound(*answer->matchInfos, 2, {101, 103, 105, 107}, {103, 107});
  AddRound(*answer->matchInfos, 3, {103, 107}, {103});
  return answer;
}

Shared<GC_Club_Fight_Member_Detail_Info_Msg> MadeUpTeams() {
  constexpr int32_t kTeams = 10, kLevel = 50, kPets = 7;
  const auto answer = MakeShared<GC_Club_Fight_Member_Detail_Info_Msg>();
  Random random;
  for (int32_t i = 0; i < kTeams; ++i) {
    ClubFightMemberDetailInfo& member =
        *answer->ClubMemberInfo->emplace_back(MakeShared<ClubFightMemberDetailInfo>());
    member.Name = Join("Member ", i);
    // Random positions come unsorted and may repeat, which leaves the order to the panel's own
    // sorting.
    member.position = static_cast<uint8_t>(random.Int(0, 100));
    // Members 0 and 7 get petId 0, which the rows draw as no pet.
    member.petId = i % kPets;
    member.lv = kLevel;
    // One member bears the player's own key, so that the own mark can be seen.
    if (i == 0) member.Uid = RoleDataCenter::Info().roleKey;
    // The teams differ in size: full for member 0, one hero fewer for member 1, two fewer for
    // member 2, and then again from full.
    for (int32_t place = 0; place < StaticDataCenter::maxFormationSize() - i % 3; ++place) {
      ClubFightCityHeroInfo& hero = *member.heroList->emplace_back(MakeShared<ClubFightCityHeroInfo>());
      hero.heroId = kMorgan;
      hero.star = kHeroStars;
      hero.stepLv = kHeroSteps;
      hero.lv = place + kLevel;
      hero.status = place % 2;
      hero.pvpIndex = place;
    }
  }
  return answer;
}

Shared<GC_Club_Fight_Info_Msg> MadeUpSituation() {
  constexpr int32_t kAttacks = 10, kOwnStars = 30, kEnemyStars = 40;
  const auto answer = MakeShared<GC_Club_Fight_Info_Msg>();
  MatchInfo& match = *answer->matchInfos;
  match.clubId1 = 1;
  match.clubId2 = 2;
  match.clubName1 = "Own club";
  match.clubName2 = "Enemy club";
  match.star1 = kOwnStars;
  match.star2 = kEnemyStars;
  for (int32_t i = 0; i < kAttacks; ++i) {
    FightInfo& fight = *answer->fightInfo->emplace_back(MakeShared<FightInfo>());
    fight.name = Join("Own ", i);
    fight.uName = Join("Enemy ", i);
    // Every attack comes from the club named first in the match.
    fight.cludId = 1;
    fight.vipLv = fight.uVipLv = static_cast<uint8_t>(i);
    // Later entries are later attacks, so the list, which shows the latest first, begins with
    // number 9.
    fight.time = kHour + i;
  }
  return answer;
}

}  // namespace game::club_war
