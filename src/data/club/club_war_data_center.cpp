/*
 * Holds the state of the war between two paired clubs, fills it from the server's messages and
 * sends the player's attacks and formation. The pairing is put in order on arrival, with the
 * player's club at side 0, and both the match test and the sorting of member lists into own and
 * enemy build on that order. War data therefore has to arrive before the member lists. Handlers
 * change the state first and publish afterwards, while some answers simply open a panel with the
 * message.
 */
#include "data/club/club_war_data_center.h"

#include <algorithm>

#include "core/durations.h"
#include "core/lifetime.h"
#include "data/club/club_data_center.h"
#include "data/has_base.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_WAR_CITY_INFO.h"
#include "data_types/CLUB_WAR_MAIN_DATA.h"
#include "data_types/CLUB_WAR_MEMBER_LIST.h"
#include "data_types/ClubStarMembers.h"
#include "data_types/ClubWarRank.h"
#include "engine/base/random.h"
#include "panels/ClubWarDefensiveFormationPanel.h"
#include "panels/ClubWarMainBattlePanel.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/ClubWarQueryTheMatchPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"
#include "protocol/answers.h"
#include "shell/toast.h"

namespace game {
namespace {

using ClubWar = ClubWarDataCenter;

PerLogin<ClubWarState> club_war;
PerLogin<ClubWarDebugTool> club_war_debug;

constexpr int64_t kDebugStageTime = kHour;
constexpr int32_t kDebugKillers = 10, kDebugKills = 9000, kDebugMembers = 15;

// Null where the pairing has no such side.
Shared<ClubFightGroupClubInfo> PairedClub(int32_t side) {
  // Also null before any war data has come, so callers need not test for it themselves.
  return club_war->clubWarData ? EntryAt(ItemsOf(club_war->clubWarData->groupClubInfo), side) : nullptr;
}

bool IsOwnSide(int32_t side) {
  const auto paired = PairedClub(side);
  // The pairing carries short club ids, so the player's id has to be shortened before the two can
  // be compared.
  return paired && paired->clubId == ShortClubId(RoleDataCenter::Info().clubId);
}

Shared<ClubFightGroupClubInfo> DebugClub(int32_t id, std::string name, uint8_t star, int32_t lv,
                                         int32_t fightNum) {
  const auto side = MakeShared<ClubFightGroupClubInfo>();
  side->clubId = id;
  side->clubName = std::move(name);
  side->star = star;
  side->lv = lv;
  side->fightNum = fightNum;
  side->memberNum = kDebugMembers;
  return side;
}

ClubWar::Members DebugMembers(std::string_view name, Random& random) {
  ClubWar::Members members;
  for (int32_t i = 0; i < kDebugMembers; ++i) {
    const auto member = members.emplace_back(MakeShared<ClubFightMemberInfo>());
    member->Name = Join(name, i);
    member->star = static_cast<uint8_t>(random.Int(1, ClubWar::MAX_STAR + 1));
  }
  return members;
}

// The message is not kept in the state; the panel it opens gets it directly.
void GC_Club_Fight_Info(const Shared<GC_Club_Fight_Info_Msg>& msg) {
  Open(panels::ClubWarSituationDetailsPanel, msg);
}

void GC_Club_Fight_Member_Detail_Info(const Shared<GC_Club_Fight_Member_Detail_Info_Msg>& msg) {
  Open(panels::ClubWarDefensiveFormationPanel, msg);
}

void GC_Club_Fight_Match_Info(const Shared<GC_Club_Fight_Match_Info_Msg>& msg) {
  club_war->matches = msg;
  // The matches are stored before this, so whoever hears the publish finds the new ones. A panel
  // that is already open is not opened a second time.
  if (IsLocalPanelOpen(panels::ClubWarQueryTheMatchPanel)) return Publish(EmDataType::CLUB_WAR_MAIN_DATA);
  Open(panels::ClubWarQueryTheMatchPanel, msg);
}

const AnswerHandlers kClubWarHandlers{
    ClubWar::OnClubWarDataReceived,     ClubWar::OnClubWarMemberListReceived,
    ClubWar::OnCityInfoReceived,        ClubWar::ReceiveClubWarRankData,
    ClubWar::ReceiveClubStarMemberData, GC_Club_Fight_Info,
    GC_Club_Fight_Member_Detail_Info,   GC_Club_Fight_Match_Info};

}  // namespace

ClubWarDebugTool& ClubWarDebugTool::State() { return *club_war_debug; }

ClubWarState& ClubWarDataCenter::State() { return *club_war; }

bool ClubWarDataCenter::IsOpened() {
  const auto& war = club_war->clubWarData;
  return war && EmClubWarStatus{war->clubFightStatus} != EmClubWarStatus::Unopen;
}

bool ClubWarDataCenter::IsFighting() {
  const auto& war = club_war->clubWarData;
  // Both stages have to fit: a war that is Opened with its round still Preparing gives false.
  return war && EmClubWarStatus{war->clubFightStatus} == EmClubWarStatus::Opened &&
         EmClubWarRoundStatus{war->roundStatus} == EmClubWarRoundStatus::Fighting;
}

// Looking at side 0 is enough, because OnClubWarDataReceived moves the player's club there if it
// is in the pairing at all.
bool ClubWarDataCenter::IsMyClubInMatch() { return IsOwnSide(0); }

Deadline ClubWarDataCenter::StageEnd() {
  const auto& war = club_war->clubWarData;
  return war ? war->time : Deadline();
}

Shared<GC_Club_Fight_City_Info_Msg> ClubWarDataCenter::GetCityInfo(int64_t playerKey) {
  return FirstWhere(club_war->cityInfoList, [playerKey](const auto& city) { return city->uid == playerKey; });
}

Shared<ClubFightMemberInfo> ClubWarDataCenter::GetMemberInfo(int32_t index, bool findInMyClub) {
  return EntryAt(findInMyClub ? club_war->myClubMemberList : club_war->enemyClubMemberList, index);
}

bool ClubWarDataCenter::CheckMembersToReward() {
  const auto& stars = club_war->clubWarFightMemberInfo;
  // A list that has not come yet counts like an empty one. Either way the player gets a toast, so
  // this is a check for the moment he acts, not a silent query.
  if (stars && !ItemsOf(stars->clubMemberList).empty()) return true;
  Toast("ClubWar_RewardForNextStageTip");
  return false;
}

bool ClubWarDataCenter::KillHeroSort(const Shared<KillHeroInfo>& a, const Shared<KillHeroInfo>& b) {
  // The comparison is strict, as sorting requires: heroes with equal kills do not stand before
  // each other.
  return a->killHeroCount > b->killHeroCount;
}

// Sends one request for each side that exists. The answers are told apart by the club id of their
// first member, not by the order in which they come.
void ClubWarDataCenter::RequireMemberList() {
  for (const int32_t side : {0, 1}) {
    if (const auto paired = PairedClub(side))
      ClubfightCGMessage::CG_Club_Fight_Member_Info(/*groupId=*/0, paired->clubId);
  }
}

void ClubWarDataCenter::Attack(const ClubFightMemberInfo& owner) {
  // Noted for StarsOfShownAttack, which finds the attacked city by this key once the fight is
  // shown.
  club_war->lastAttackedPlayerKey = owner.Uid;
  // BeginFight is an argument of the message, so it has run before the message goes out.
  ClubfightCGMessage::CG_Club_Fight_battle(
      owner.Uid, /*isContinue=*/0, true,
      BeginFight({.back = {.panel = panels::ClubWarMainBattlePanel, .below = panels::ClubWarMainPanel}}));
}

// The answer to an attack brings the city's record with it.
int32_t ClubWarDataCenter::StarsOfShownAttack() {
  // A fight that is watched again takes the stars that WatchAgain noted, as the city's latest
  // attack may be a different one.
  if (CurrentFight().IsReport()) return club_war->watchedStars;
  const auto city = GetCityInfo(club_war->lastAttackedPlayerKey);
  Shared<FightInfo> latest;
  // Looks for the player's own attack with the latest time. Given his attacks at 100 with 1 star
  // and at 250 with 2 stars, and another member's at 300, the result is 2. A city without a
  // record, or without an attack of his, ends in MAX_STAR.
  for (const auto& attack : city ? ItemsOf(city->fightInfo) : List<Shared<FightInfo>>()) {
    const bool own = attack->uid == RoleDataCenter::Info().roleKey;
    if (own && (!latest || attack->time > latest->time)) latest = attack;
  }
  return latest ? latest->star : MAX_STAR;
}

void ClubWarDataCenter::SaveFormation(std::vector<Shared<ArenaEmbattleInfo>> team) {
  // The team is stored before the request goes out, which takes no argument of its own.
  club_war->myFormation = std::move(team);
  ClubfightCGMessage::CG_Club_Fight_Embattle_Hero();
}

void ClubWarDataCenter::CreateDebugData() {
  const ClubWarMainDebugData& wanted = club_war_debug->mainDebugData;
  const auto& own = ClubDataCenter::State().clubInfo;
  const auto war = MakeShared<GC_Show_Club_Fight_Info_Msg>();
  // The player's club has to be added first, since this data does not pass through the swap in
  // OnClubWarDataReceived.
  war->groupClubInfo->push_back(DebugClub(own ? ShortClubId(own->id) : 0, "自己", 40, 3, 20));
  war->groupClubInfo->push_back(DebugClub(0, "敌人", 30, 4, 10));
  war->clubFightStatus = static_cast<uint8_t>(wanted.mainStatus);
  war->roundStatus = static_cast<uint8_t>(wanted.roundStatus);
  war->round = wanted.round;
  war->time = Deadline::In(kDebugStageTime);
  for (int32_t i = 0; i < kDebugKillers; ++i) {
    const auto killer = war->killHeroCount->emplace_back(MakeShared<KillHeroInfo>());
    killer->name = Join("击杀者", i);
    killer->killHeroCount = kDebugKills + i;
  }
  club_war->clubWarData = war;
  // Seeded with the server's time, so the members' stars can differ from one call to the next.
  Random random(static_cast<uint64_t>(ServerNow()));
  club_war->myClubMemberList = DebugMembers("自己人 ", random);
  club_war->enemyClubMemberList = DebugMembers("敌敌人 ", random);
}

void ClubWarDataCenter::OnClubWarDataReceived(const Shared<GC_Show_Club_Fight_Info_Msg>& msg) {
  if (club_war_debug->isInDebugMode) return;
  club_war->clubWarData = msg;
  // IsOwnSide reads the stored data, so the message must be in the state by now; the swap then
  // acts on that same object. With short ids 7 and 12 in the pairing and the player in 12, the
  // order becomes 12, 7.
  if (IsOwnSide(1)) std::swap(msg->groupClubInfo->At(0), msg->groupClubInfo->At(1));
  // The id is the winner's.
  if (msg->clubId > 0) msg->roundStatus = static_cast<uint8_t>(EmClubWarRoundStatus::Accounting);
  // Stable, so heroes with equal kills keep the order in which the server sent them.
  std::ranges::stable_sort(*msg->killHeroCount, KillHeroSort);
  Publish(EmDataType::CLUB_WAR_MAIN_DATA);
}

void ClubWarDataCenter::OnClubWarMemberListReceived(const Shared<GC_Club_Fight_Member_Info_Msg>& msg) {
  // An empty list leaves both stored lists as they were, but is still published.
  if (const Members& members = ItemsOf(msg->ClubMemberInfo); !members.empty()) {
    if (!HasBase(club_war->clubWarData, *msg)) return;
    const auto first = PairedClub(0);
    // The first member decides for the whole message. If the player's club is not in the match, no
    // swap has taken place, and the list called his is simply that of side 0.
    const bool own = first && first->clubId == members.front()->clubId;
    (own ? club_war->myClubMemberList : club_war->enemyClubMemberList) = members;
  }
  Publish(EmDataType::CLUB_WAR_MEMBER_LIST);
}

void ClubWarDataCenter::OnCityInfoReceived(const Shared<GC_Club_Fight_City_Info_Msg>& msg) {
  // Matched by uid, so looking at a city again renews its record instead of adding another.
  Upsert(club_war->cityInfoList, msg, &GC_Club_Fight_City_Info_Msg::uid);
  // Newest fight first. The city's record shares this message, so sorting it here also orders what
  // was stored.
  std::ranges::stable_sort(*msg->fightInfo, std::greater(), [](const auto& fight) { return fight->time; });
  Publish(EmDataType::CLUB_WAR_CITY_INFO);
}

void ClubWarDataCenter::ReceiveClubWarRankData(const Shared<GC_Show_Week_Contribute_Rank_Msg>& msg) {
  club_war->clubWarRankInfo = msg;
  Publish(EmDataType::ClubWarRank);
}

void ClubWarDataCenter::ReceiveClubStarMemberData(const Shared<GC_Club_Fight_Member_Star_Info_Msg>& msg) {
  // CheckMembersToReward reads this list to tell whether there is anyone to reward.
  club_war->clubWarFightMemberInfo = msg;
  Publish(EmDataType::ClubStarMembers, {msg});
}

}  // namespace game
