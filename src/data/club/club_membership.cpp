/*
 * Stores what the server tells about the player's club, its members and applicants and the clubs
 * on offer, and answers questions about levels and rights from it. An answer is put in order,
 * stored in the shared club state and only then published, so listeners that read the state find
 * the new data. Requests for members and applicants are held back by deadlines, which the matching
 * Set methods renew. SetClubPublicInfo passes its three parts on to the Update methods for the
 * club, the player and the notice.
 */
#include <algorithm>

#include "core/durations.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "core/text_checks.h"
#include "data/club/club_data_center.h"
#include "data/club/member_card.h"
#include "data/lists.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data_types/CLUB_APPLY_LIST.h"
#include "data_types/CLUB_BUY_LIMIT_SHOP.h"
#include "data_types/CLUB_CONTRIBUTION.h"
#include "data_types/CLUB_CONTRIBUTION_STATE.h"
#include "data_types/CLUB_DONATION_DEBRISDATA.h"
#include "data_types/CLUB_DONATION_MAINDATA.h"
#include "data_types/CLUB_LIST.h"
#include "data_types/CLUB_LOG_INFO.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/CLUB_NOTICE_INFO.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/CLUB_RECEIVE_LIMIT_SHOP.h"
#include "data_types/CLUB_RESETGIFTBAG_INFO.h"
#include "data_types/CLUB_RESETGIFTBAG_RECORD.h"
#include "data_types/CLUB_SCORE_REWARD.h"
#include "data_types/CLUB_SEARCH_LIST.h"
#include "data_types/CLUB_UPDATE_LIMIT_SHOP.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "shell/game_state.h"
#include "tables/rows/base.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<ClubState> club;

// The constant is in seconds and the deadline takes milliseconds, so 30 would go in as 30000.
Deadline FreshFromNow() { return Deadline::In(ClubDataCenter::PAGE_REFRESH_SECOND * 1000); }

// Null while no club is loaded or when the table has no row for its level, so callers check it. A
// row also proves that clubInfo is set.
Ptr<const ClubTemplateVO> OwnClubRow() {
  return club->clubInfo ? ClubTemplateVODataCenter::GetTemplateVO(club->clubInfo->lv, true) : nullptr;
}

}  // namespace

// Remembers the member before asking for his profile, so that TakeShownClubMember can match the
// answer to him by uid.
void ShowClubMember(const Shared<ClubMemberInfoBean>& member) {
  club->curSelectedShowDetailMember = member;
  OtherPlayerDataCenter::RequireOtherPlayInfo(member->uid);
}

// Hands the remembered member out once. With member 7 remembered, asking for 9 gives null and
// keeps him, asking for 7 gives him, and asking for 7 again gives null. He is forgotten on a match
// even if the player has left the club state by then, and the result is null in that case.
Shared<ClubMemberInfoBean> TakeShownClubMember(int64_t uid) {
  const auto member = club->curSelectedShowDetailMember;
  if (!member || member->uid != uid) return nullptr;
  club->curSelectedShowDetailMember = nullptr;
  return GameStateManager::Instance().IsIn(GameState::GS_CLUB) ? member : nullptr;
}

ClubState& ClubDataCenter::State() { return *club; }

void ClubDataCenter::RemoveAllData() {
  // Resets only the part of the state that ClubMembership declares; the rest of ClubState is left
  // as it is.
  static_cast<ClubMembership&>(*club) = {};
  // Emptied in place, so whoever shares the list sees it empty too.
  if (club->resetGiftBagInfoList) club->resetGiftBagInfoList->clear();
  if (club->resetGiftBagRecordList) club->resetGiftBagRecordList->clear();
  using namespace EmDataType;
  Unpublish({CLUB_LIST, CLUB_SEARCH_LIST, CLUB_PUBLIC_INFO, CLUB_PERSONAL_INFO, CLUB_NOTICE_INFO,
             CLUB_LOG_INFO, CLUB_CONTRIBUTION_STATE, CLUB_SCORE_REWARD, CLUB_CONTRIBUTION,
             CLUB_RECEIVE_LIMIT_SHOP, CLUB_UPDATE_LIMIT_SHOP, CLUB_BUY_LIMIT_SHOP, CLUB_DONATION_MAINDATA,
             CLUB_DONATION_DEBRISDATA, CLUB_RESETGIFTBAG_INFO, CLUB_RESETGIFTBAG_RECORD});
}

// Unless forced, does nothing until the deadline has passed. That deadline starts when
// SetClubMemberList gets an answer, not when the request goes out.
void ClubDataCenter::RequestClubMemberLstInfo(bool isImmediately) {
  if (!isImmediately && !club->myClubMemberLstRequestTime.Passed()) return;
  KXDebug::LogClub("asking for the members");
  ClubCGMessage::CG_Get_Club_Member_Info(RoleDataCenter::Info().clubId);
}

void ClubDataCenter::RequestApplyClubMemberInfo(bool isImmediately) {
  if (!isImmediately && !club->applyClubMemberLstRequestTime.Passed()) return;
  KXDebug::LogClub("asking for the applicants");
  ClubCGMessage::CG_Get_Apply_Info(RoleDataCenter::Info().clubId);
}

// Without a club nothing is open. An id below 1 stands for no restriction, and an id missing from
// the table counts as closed. At club level 3 a function with openLv 3 is open and one with openLv
// 4 is not.
bool ClubDataCenter::IsClubFunctionOpened(int32_t functionID) {
  if (RoleDataCenter::Info().clubId < 1) return false;
  if (functionID < 1) return true;
  const auto row = ClubFunctionTemplateVODataCenter::GetTemplateVO(functionID, true);
  return row && ClubLevel() >= row->openLv;
}

// Falls back on the level in the role's data while the club's own data has not arrived.
int32_t ClubDataCenter::ClubLevel() {
  return club->clubInfo ? club->clubInfo->lv : RoleDataCenter::Info().clubLv;
}

Shared<ClubMemberInfoBean> ClubDataCenter::GetClubMemberInfo(int64_t uid) {
  return FirstWhere(club->myClubMemberList, [uid](const auto& member) { return member->uid == uid; });
}

// A lower title is a higher post, so the comparison takes in the leader as well. It is false as
// long as the member list lacks the player.
bool ClubDataCenter::IsLeaderOrVice() {
  const auto self = GetClubMemberInfo(MUtils::GetSelfUID());
  return self && self->title <= JOB_VICE_LEADER;
}

bool ClubDataCenter::CanReplaceLeader() {
  const auto row = OwnClubRow();
  const auto post = club->myJobTempData;
  if (!row || !post || post->replace != 1) return false;
  // The longer of the two waits counts, and replacetime is in hours. If impeachTime comes to 72
  // hours and replacetime is 48, the leader must have been away for more than 72 hours.
  return ServerNow() - club->clubInfo->leadLastLoginTime >
         std::max<int64_t>(row->impeachTime, post->replacetime * kHour);
}

int32_t ClubDataCenter::ReplaceNeedDiamondCount() {
  const auto row = OwnClubRow();
  return row ? row->price : 0;
}

std::string ClubDataCenter::CutClubShortNameByClubFullName(std::string_view fullName) {
  const int32_t room = StaticDataCenter::GetConstVO()->clubAbbreviationLong;
  // Trimmed after the cut, because the cut can leave a blank at the end: "Red Wolves" cut to four
  // characters is "Red " and ends up as "Red".
  return std::string(TrimBlanks(MUtils::TruncateString(fullName, room, "")));
}

// Orders by title upwards and, within a title, by contribution downwards, which is why the
// contributions are swapped between the pairs. Title 1 with 50 comes before title 2 with 900, and
// that before title 2 with 300.
bool ClubDataCenter::SortRank(const Shared<ClubMemberInfoBean>& beanA,
                              const Shared<ClubMemberInfoBean>& beanB) {
  return std::pair(beanA->title, beanB->totalContribute) < std::pair(beanB->title, beanA->totalContribute);
}

// Turns the ranges into one ascending list without duplicates. Each top is capped below
// kServerIdLimit, which also bounds the loop.
std::vector<int32_t> ClubDataCenter::ServerIdsOf(
    const std::vector<Shared<ClubServerPart>>& clubServerPartList) {
  std::vector<std::pair<int32_t, int32_t>> ranges;
  for (const auto& part : clubServerPartList)
    ranges.emplace_back(part->clubNumDown, std::min(part->clubNumTop, kServerIdLimit - 1));
  std::ranges::sort(ranges);
  std::vector<int32_t> ids;
  for (const auto& [first, last] : ranges) {
    // Starts behind the last id taken, which works only because the ranges are sorted. For 1 to 6
    // and 5 to 8 the second range starts at 7 and adds 7 and 8; a range inside an earlier one adds
    // nothing.
    for (int32_t id = std::max(first, ids.empty() ? 0 : ids.back() + 1); id <= last; ++id) ids.push_back(id);
  }
  return ids;
}

void ClubDataCenter::SetClubMemberList(Members clubMemberInfoLst) {
  std::ranges::stable_sort(clubMemberInfoLst, SortRank);
  club->myClubMemberList = std::move(clubMemberInfoLst);
  club->myClubMemberLstRequestTime = FreshFromNow();
  Publish(EmDataType::CLUB_MEMBER_INFO, {"TRUE"});
}

void ClubDataCenter::SetApplyClubMemberList(Applicants clubMemberInfoLst) {
  club->applyClubMemberList = std::move(clubMemberInfoLst);
  club->applyClubMemberLstRequestTime = FreshFromNow();
  Publish(EmDataType::CLUB_APPLY_LIST);
}

void ClubDataCenter::ReceivedCrossServerIds(std::vector<int32_t> ids,
                                            const std::vector<Shared<ClubServerPart>>& clubServerPartList) {
  club->selfServerIds = std::move(ids);
  club->canCrossServerIds = ServerIdsOf(clubServerPartList);
}

// Puts clubs of the player's own servers first, then higher levels; ties keep the order they came
// in. A level 3 club of an own server goes before a level 9 club of another. It reads
// selfServerIds, so ReceivedCrossServerIds has to come earlier for this to take effect.
void ClubDataCenter::ReceivedClubInfoBean(Clubs clubInfoLst) {
  std::vector<int32_t> own = club->selfServerIds;
  // The binary search needs sorted ids; sorting a copy leaves the order in the state alone.
  std::ranges::sort(own);
  std::ranges::stable_sort(clubInfoLst, std::greater(), [&](const Shared<ClubInfoBean>& each) {
    return std::pair(std::ranges::binary_search(own, each->id % kServerIdLimit), each->lv);
  });
  club->showClubInfoLst = std::move(clubInfoLst);
  Publish(EmDataType::CLUB_LIST);
}

void ClubDataCenter::ReceivedSearchClubInfoBean(Clubs clubInfoLst) {
  club->searchClubInfoLst = std::move(clubInfoLst);
  Publish(EmDataType::CLUB_SEARCH_LIST);
}

void ClubDataCenter::MarkClubApplied(int64_t clubId) {
  // The same club can stand in both lists as two separate records, so each list is searched.
  for (const Clubs* clubs : {&club->showClubInfoLst, &club->searchClubInfoLst}) {
    const auto applied = FirstWhere(*clubs, [clubId](const auto& each) { return each->id == clubId; });
    if (applied) applied->isApply = 1;
  }
  Publish(EmDataType::CLUB_SEARCH_LIST);
  Publish(EmDataType::CLUB_LIST);
}

void ClubDataCenter::SetClubPublicInfo(const Shared<GC_Load_Club_Info_Msg>& msg) {
  // Both flags are set before the updates below publish, so listeners already see them. An id of 0
  // means no club.
  club->isHaveClub = msg->clubInfo->id != 0;  // comes by itself when an application is accepted
  club->showAnnouncement = msg->isAffiche == 1;
  UpdateClubPublicInfo(msg->clubInfo);
  UpdateClubPersonalInfo(msg->myInfo);
  UpdateClubNoticeInfo(msg->noticeInfo);
}

void ClubDataCenter::UpdateClubPublicInfo(const Shared<MyClubInfoBean>& msg) {
  // Filled in on the message itself, so the stored club and the published one both carry the short
  // name.
  if (msg->clubAbbreviation.empty()) msg->clubAbbreviation = CutClubShortNameByClubFullName(msg->clubName);
  club->clubInfo = msg;
  Publish(EmDataType::CLUB_PUBLIC_INFO, {msg});
}

void ClubDataCenter::UpdateClubPersonalInfo(const Shared<MyInfoBean>& msg) {
  club->myInfo = msg;
  // Has to follow each change of title, since CanReplaceLeader and the job award tabs read the
  // post from here.
  club->myJobTempData = JobTemplateVODataCenter::GetTemplateVO(msg->title, true);
  Publish(EmDataType::CLUB_PERSONAL_INFO);
}

void ClubDataCenter::UpdateClubNoticeInfo(const Shared<NoticeInfoBean>& msg) {
  club->noticeInfo = msg;
  Publish(EmDataType::CLUB_NOTICE_INFO, {msg});
}

void ClubDataCenter::UpdateClubIconInfo(int32_t id) {
  if (club->clubInfo) club->clubInfo->clubIcon = id;
}

}  // namespace game
