#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/deadline.h"
#include "protocol/club.h"

namespace game {

enum class EmClubFunctionID : int32_t;
struct JobTemplateVO;

// What ends when the player leaves the club.
struct ClubMembership {
  bool isHaveClub = false;
  std::vector<Shared<ClubInfoBean>> showClubInfoLst;

  Shared<MyClubInfoBean> clubInfo;
  Shared<MyInfoBean> myInfo;
  Ptr<const JobTemplateVO> myJobTempData;  // the player's rights
  Shared<NoticeInfoBean> noticeInfo;
  std::vector<Shared<LogInfoBean>> logInfo;  // in any order

  std::vector<Shared<ClubMemberInfoBean>> myClubMemberList;  // by SortRank
  Deadline myClubMemberLstRequestTime;
  Shared<ClubMemberInfoBean> curSelectedShowDetailMember;

  std::vector<Shared<ApplyMemberInfoBean>> applyClubMemberList;
  Deadline applyClubMemberLstRequestTime;
};

struct ClubState : ClubMembership {
  bool showAnnouncement = false;
  std::vector<Shared<ClubInfoBean>> searchClubInfoLst;
  std::vector<int32_t> selfServerIds;      // whose clubs are listed first
  std::vector<int32_t> canCrossServerIds;  // ascending
  int32_t todayDonationCount = 0;          // donations left
  Shared<GC_Show_DonateData_Msg> thanks;   // of those whom the player has helped, until he sees them
  // Null before their answers. The record has the latest first.
  Shared<List<Shared<ClubResetGiftBean>>> resetGiftBagInfoList, resetGiftBagRecordList;
};

// The clubs that the player may join, his own club with its members, and the club's activity records.
class ClubDataCenter {
 public:
  enum JoinMode : int32_t { ALLOW_ANYONE_ENTER = 1, NEED_APPLY, FORBIDDEN_ANYONE_ENTER };
  // A member's title, from the leader down.
  enum Job : int16_t { JOB_LEADER = 1, JOB_VICE_LEADER, JOB_ELDER, JOB_GUARDIAN, JOB_VETERAN, JOB_MEMBER };
  static constexpr int32_t PAGE_REFRESH_SECOND = 5;  // for which the answer of a list is reused

  using Clubs = std::vector<Shared<ClubInfoBean>>;
  using Members = std::vector<Shared<ClubMemberInfoBean>>;
  using Applicants = std::vector<Shared<ApplyMemberInfoBean>>;
  using GiftBags = List<Shared<ClubResetGiftBean>>;

  static ClubState& State();
  static bool TakeAnnouncement() { return std::exchange(State().showAnnouncement, false); }
  static void RemoveAllData();

  // Unless the last answer is fresh. Who watches the list has drawn that already.
  static void RequestClubMemberLstInfo(bool isImmediately);
  static void RequestApplyClubMemberInfo(bool isImmediately);

  static bool IsClubFunctionOpened(int32_t functionID);
  static bool IsClubFunctionOpened(EmClubFunctionID function) {
    return IsClubFunctionOpened(static_cast<int32_t>(function));
  }
  static int32_t ClubLevel();  // known from the role before the club's record has come
  static Shared<ClubMemberInfoBean> GetClubMemberInfo(int64_t uid);  // null for a stranger
  static bool IsLeaderOrVice();
  static bool CanReplaceLeader();  // by the player, to whose post he has been away long enough
  static int32_t ReplaceNeedDiamondCount();
  static std::string CutClubShortNameByClubFullName(std::string_view fullName);

  // Whether the first stands before the second.
  static bool SortRank(const Shared<ClubMemberInfoBean>& beanA, const Shared<ClubMemberInfoBean>& beanB);
  // Every server id of the ranges, once and ascending.
  static std::vector<int32_t> ServerIdsOf(const std::vector<Shared<ClubServerPart>>& clubServerPartList);

  static void SetClubMemberList(Members clubMemberInfoLst);
  static void SetApplyClubMemberList(Applicants clubMemberInfoLst);
  static void ReceivedCrossServerIds(std::vector<int32_t> ids,
                                     const std::vector<Shared<ClubServerPart>>& clubServerPartList);
  static void ReceivedClubInfoBean(Clubs clubInfoLst);
  static void ReceivedSearchClubInfoBean(Clubs clubInfoLst);
  static void MarkClubApplied(int64_t clubId);  // the player has applied there
  static void SetClubPublicInfo(const Shared<GC_Load_Club_Info_Msg>& msg);
  static void UpdateClubPublicInfo(const Shared<MyClubInfoBean>& msg);
  static void UpdateClubPersonalInfo(const Shared<MyInfoBean>& msg);
  static void UpdateClubNoticeInfo(const Shared<NoticeInfoBean>& msg);
  static void UpdateClubIconInfo(int32_t id);

  static void UpdateClubLogInfo(std::vector<Shared<LogInfoBean>> msg);
  static void UpdateClubLogSingleInfo(const Shared<LogInfoBean>& msg);
  static void ReceiveContributeState(const Shared<GC_Get_Contribute_State_Msg>& msg);
  static void ReceiveDonationMainInfo(const Shared<GC_Show_DonateData_Msg>& msg);
  static void ReceivedClubGiftBagInfoData(const Shared<GC_Show_ResetGiftInfo_Msg>& msg);
  static void ReceivedClubGiftBagRecordData(const Shared<GC_Show_ResetGiftRecord_Msg>& msg);
  static void RemoveClubGiftBagInfoDataById(const Shared<GC_Get_ResetGiftAward_Msg>& msg);
  static void ModifyClubAbbreviatedName(const Shared<GC_Modify_Club_Abbreviation_Msg>& msg);
};

// The dungeon, the war, the dice and the red packets carry only the low 32 bits of a club's id.
constexpr int32_t ShortClubId(int64_t clubId) { return static_cast<int32_t>(clubId); }

// The dot on the club's icon, lit while a reset gift bag waits.
void ShowGiftBagDot();
void LightClubChatDot();

}  // namespace game
