/*
 * Checks the club's stores from finding and joining a club to leaving it: lists, members, log,
 * donations, posts, red packets and the dots that point to news. LoadClub gives the player a club
 * with a level, a post and a contribution, and many tests compare the behaviour before and after
 * it. The limits in the small tables are low, so a few entries are enough to reach them. Quitting,
 * dissolving and logging out each clear a different part of the shared state.
 */
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_job_award_data_center.h"
#include "data/club/club_red_packet_data_center.h"
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "panels/ClubJoinPanel.h"
#include "panels/ClubLobbyPanel.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class BlankJoinPanel : public UIPanelCtrlBase {};
class BlankLobbyPanel : public UIPanelCtrlBase {};
const PanelClass<BlankJoinPanel> kBlankJoinPanel(panels::ClubJoinPanel);
const PanelClass<BlankLobbyPanel> kBlankLobbyPanel(panels::ClubLobbyPanel);

struct ClubTest : ClubStores {
  using Club = ClubDataCenter;
  using Packets = ClubRedPacketDataCenter;
  // The log holds 3 entries and the pick record 2, and 3 packets may be sent. A packet of kind 1
  // has 5 shares.
  ClubTest() {
    Tables(
        {{"ClubGeneralTemplateVO", "clubConstID,logNumMax,feeMsgNum,sendFeeLimit,getFeeLimit\n1,3,2,3,9\n"},
         {"ClubFunctionTemplateVO", "functionID,openLv\n4,3\n12,1\n"},
         {"ClubTemplateVO", "clubLevel,impeachTime,price\n3,5000,200\n"},
         {"JobTemplateVO", "jobID,nameID,replace\n1,leader,0\n3,elder,1\n"},
         {"ClubJobRewardTemplateVO",
          "rewardID,jobType,rewardType1,rewardNum1,rewardType3\n7,1,2,9,8\n8,3,2,5,0\n9,3,1,1,0\n"},
         {"ClubFeeTemplateVO", "feeID,feeNum\n1,5\n"},
         {"HeroFragmentTemplateVO", "heroID,Donation\n10,5\n20,0\n"}});
    // A short name may be four columns wide.
    Constants().clubAbbreviationLong = 4;
  }
  void LoadClub() {
    Receive<GC_Load_Club_Info_Msg>([](auto& answer) {
      auto& info = *answer.clubInfo;
      info.id = kClubId;
      info.lv = 3;
      info.clubName = "Night Watch";
      info.clubExp = 40;
      auto& self = *answer.myInfo;
      self.title = 3;
      self.rewardTitle = 3;
      self.curContribute = 77;
    });
  }
  struct Packet {
    int64_t key;
    bool picked = false;  // by the player
    bool expired = false;
    int32_t shares_taken = 0;
  };
  // Sends one notice about a red packet. With kind 1 the shares left are 5 minus shares_taken.
  void PacketNotice(int32_t operation, const Packet& change) {
    Receive<GC_Update_GetClubGift_Msg>([&](auto& answer) {
      auto& packet = *answer.roleGiftInfoList;
      answer.operType = operation;
      packet.giftKey = change.key;
      packet.giftId = 1;
      packet.isGet = change.picked;
      packet.giftState = change.expired;
      packet.useNum = change.shares_taken;
    });
  }
};

TEST_F(ClubTest, ClubsOfTheOwnServerComeFirstAndAnApplicationMarksItsClub) {
  Receive<GC_Club_List_Info_Msg>([](auto& answer) {
    *answer.serverIds = {7};  // with which the ids of its clubs end
    for (const auto& [id, lv] : {std::pair(10003, 9), {10007, 3}, {20012, 9}, {20007, 5}}) {
      auto& listed = Add(answer.clubList);
      listed.id = id;
      listed.lv = lv;
    }
  });
  Receive<GC_Join_Club_Msg>([](auto& answer) {
    answer.state = 2;  // applied
    answer.clubId = 10003;
  });
  EXPECT_THAT(Column(Club::State().showClubInfoLst, &ClubInfoBean::id),
              ElementsAre(20007, 10007, 10003, 20012));
  EXPECT_THAT(Column(Club::State().showClubInfoLst, &ClubInfoBean::isApply), ElementsAre(0, 0, 1, 0));
  // An application is not yet a membership.
  EXPECT_FALSE(Club::State().isHaveClub);
}

TEST_F(ClubTest, ServerRangesAreMergedAndClampedToServerIds) {
  const auto ids = [](std::vector<std::pair<int32_t, int32_t>> ranges) {
    std::vector<Shared<ClubServerPart>> parts;
    for (const auto& range : ranges) {
      auto& part = *parts.emplace_back(MakeShared<ClubServerPart>());
      std::tie(part.clubNumDown, part.clubNumTop) = range;
    }
    return Club::ServerIdsOf(parts);
  };
  // The first two ranges overlap and give 5 to 9 once each. The reversed range 20 to 19 gives
  // nothing, and 12 to 12 gives one id.
  EXPECT_THAT(ids({{6, 9}, {5, 7}, {20, 19}, {12, 12}}), ElementsAre(5, 6, 7, 8, 9, 12));
  // Ranges have to be clamped to 0 to 9999 before they are counted out. A loop over the raw bounds
  // would run through billions of ids, and a 32-bit counter cannot step past the upper one.
  const auto all = ids({{INT32_MIN, INT32_MAX}, {INT32_MAX, INT32_MAX}});
  ASSERT_EQ(all.size(), 10000u);
  EXPECT_EQ(all.front(), 0);
}

TEST_F(ClubTest, TheMemberListIsSortedAndReusedForFiveSeconds) {
  Club::RequestClubMemberLstInfo(false);
  EXPECT_THAT(LastRequest<int64_t>(), ElementsAre(kClubId));
  EXPECT_FALSE(Club::IsLeaderOrVice());
  Receive<GC_Get_Club_Member_Info_Msg>([](auto& answer) {
    // The values are key, post and contribution. The lower post number comes first, and members 6
    // and 5 with the same post are ordered by the larger contribution.
    for (const auto& values : {std::tuple(5, 6, 10), {0, 2, 0}, {6, 6, 30}, {7, 1, 0}}) {
      auto& member = Add(answer.clubMemberList);
      std::tie(member.uid, member.title, member.totalContribute) = values;
    }
  });
  EXPECT_THAT(Column(Club::State().myClubMemberList, &ClubMemberInfoBean::uid), ElementsAre(7, 0, 6, 5));
  EXPECT_TRUE(Club::IsLeaderOrVice());
  requests.Take();
  // At 13'000 the list is still fresh and only the forced request goes out. That request does not
  // restart the five seconds, or the last case, three seconds later, would send nothing.
  for (const auto& [now, at_once, sent] :
       {std::tuple(13'000, false, 0u), {13'000, true, 1u}, {16'000, false, 1u}}) {
    SetServerNow(now);
    Club::RequestClubMemberLstInfo(at_once);
    EXPECT_EQ(requests.Take().size(), sent) << now;
  }
}

TEST_F(ClubTest, TheShortNameIsCutByWidthAndNeverInsideACharacter) {
  // A cut that ends in a space loses it, as with "Fox". A Chinese character is wider than a
  // letter, so only one fits behind the "a". The emoji takes all four columns: it fills the name
  // alone and no longer fits behind "ab".
  for (const auto& [name, cut] : {std::pair("Moth", "Moth"),
                                  {"Night Watch", "Nigh"},
                                  {"Fox Den", "Fox"},
                                  {"a中文", "a中"},
                                  {"ab😀", "ab"},
                                  {"😀a", "😀"}}) {
    EXPECT_EQ(Club::CutClubShortNameByClubFullName(name), cut);
  }
}

TEST_F(ClubTest, TheClubsRecordDecidesFunctionsHoldingsAndTheLeadersReplacement) {
  // Function 4 needs level 3, so it stays closed until the club's record arrives with that level.
  RoleDataCenter::Info().clubLv = 2;
  EXPECT_FALSE(Club::IsClubFunctionOpened(4));
  EXPECT_FALSE(Club::CanReplaceLeader());
  LoadClub();
  EXPECT_TRUE(Club::State().isHaveClub) << "a club may accept a player at any time";
  // Function 0 has no row and counts as open, while 5 has no row either and stays closed.
  for (const auto& [function, open] : {std::pair(4, true), {0, true}, {12, true}, {5, false}})
    EXPECT_EQ(Club::IsClubFunctionOpened(function), open) << function;
  // The record came without a short name, so one is cut from the full name.
  EXPECT_EQ(Club::State().clubInfo->clubAbbreviation, "Nigh");
  EXPECT_EQ(OwnedCount(EItemType::ClubContribute, 0), 77);
  EXPECT_EQ(OwnedCount(EItemType::ClubExp, 0), 40);
  EXPECT_TRUE(Club::CanReplaceLeader());
  // Without a club id even function 0 is closed, although the record is still loaded.
  RoleDataCenter::Info().clubId = 0;
  EXPECT_FALSE(Club::IsClubFunctionOpened(0));
}

TEST_F(ClubTest, AFullLogDropsItsOldestEntryWhateverTheOrder) {
  // Four entries arrive out of order where three are allowed. Age goes by time and not by
  // position, so 10, 20 and 30 leave in turn and the rest stand from oldest to newest.
  Receive<GC_Load_Club_Log_Info_Msg>([](auto& answer) {
    for (const int64_t time : {20, 10, 40, 30}) Add(answer.logInfoList).logTime = time;
  });
  for (const int64_t time : {50, 60})
    Receive<GC_Update_Club_Log_Info_Msg>([=](auto& answer) { answer.logInfo->logTime = time; });
  EXPECT_THAT(Column(Club::State().logInfo, &LogInfoBean::logTime), ElementsAre(40, 50, 60));
}

TEST_F(ClubTest, OnlyTheFirstOwnRequestThatIsFullyDonatedAsksForItsChips) {
  // Hero 10 needs 5 donations. Chip 20 needs 0 and chip 99 has no row, and neither may count as
  // fully donated. A status of 1 rules the request out as well.
  for (const auto& [status, chip, donated, asks] : {std::tuple(0, 10, 5, true),
                                                    {0, 10, 4, false},
                                                    {1, 10, 5, false},
                                                    {0, 20, 5, false},
                                                    {0, 99, 5, false}}) {
    // The first entry belongs to somebody else. The third is the player's own and fully donated in
    // each case, so it would send a request if the search went past his first entry.
    const std::tuple<int64_t, int32_t, int32_t, int32_t> board[] = {
        {2, 0, 10, 5}, {kOwnKey, status, chip, donated}, {kOwnKey, 0, 10, 5}};
    Receive<GC_Show_DonateData_Msg>([&](auto& answer) {
      for (const auto& values : board) {
        auto& request = Add(answer.requestList);
        std::tie(request.requestUid, request.status, request.chipId, request.donate) = values;
      }
    });
    EXPECT_EQ(requests.Take(), asks ? Names{"CG_Show_GetChipData"} : Names{}) << chip << ' ' << donated;
  }
}

TEST_F(ClubTest, TheGiftBagDotGoesOutWithTheLastBag) {
  Receive<GC_Show_ResetGiftInfo_Msg>([](auto& answer) {
    for (const int64_t key : {1, 2}) Add(answer.clubGiftRewardList).keyId = key;
  });
  // Key 9 matches no bag, so the dot has to stay lit. It goes out only when the list is empty.
  for (const auto& [key, lit] : {std::pair(1, true), {9, true}, {2, false}}) {
    Receive<GC_Get_ResetGiftAward_Msg>([key = key](auto& answer) { answer.removeKeyId = key; });
    EXPECT_EQ(IsDotLit(EmRedPointType::CLUB_RESET), lit) << key;
  }
}

TEST_F(ClubTest, TheClubsIdLeadsToJoiningOrToTheLobbyUnlessAskedQuietly) {
  constexpr int32_t kQuietly = 0, kToEnter = 1;
  const auto answer_id = [&](int32_t type, int64_t id) {
    Receive<GC_Get_Club_Id_Msg>([=](auto& answer) {
      answer.type = type;
      answer.clubId = id;
    });
    // The panels open and close over the following frames, not within the answer.
    Frames(2);
    return std::tuple(Club::State().isHaveClub, scene.IsPanelOpen(panels::ClubJoinPanel),
                      scene.IsPanelOpen(panels::ClubLobbyPanel));
  };
  EXPECT_EQ(answer_id(kToEnter, 0), std::tuple(false, true, false));
  // A quiet answer records the club but leaves the join panel open. Only the next answer, meant to
  // enter, replaces it with the lobby.
  EXPECT_EQ(answer_id(kQuietly, kClubId), std::tuple(true, true, false));
  EXPECT_EQ(answer_id(kToEnter, kClubId), std::tuple(true, false, true));
}

TEST_F(ClubTest, AnAcceptedApplicantRefreshesMembersUnlessHeJoinedElsewhere) {
  // With the default state the applicant is now a member, so both lists are out of date. If he
  // joined elsewhere, only the applications have changed.
  Receive<GC_Accept_Apply_Msg>();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Get_Club_Member_Info", "CG_Get_Apply_Info"));
  Receive<GC_Accept_Apply_Msg>([](auto& answer) { answer.applyState = 1; });
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Get_Apply_Info"));
  EXPECT_THAT(messages.Take(), ElementsAre("tip Club_Apply_Role_InOtherClub"));
}

TEST_F(ClubTest, ADissolvedClubLeavesNoDotAndEndsNoSubscription) {
  LoadClub();
  int heard = 0;
  // Registered before the club is dissolved. Clearing the club's data must leave this subscription
  // in place, so that the club loaded afterwards is still reported.
  context.data.RequestData(
      EmDataType::CLUB_PUBLIC_INFO, [&](const Args&) { ++heard; }, false, false);
  SetDot(EmRedPointType::CLUB_RESET, 1);
  Receive<GC_Dissolve_Club_Msg>();
  EXPECT_FALSE(IsDotLit(EmRedPointType::CLUB_RESET));
  LoadClub();
  context.data.Update();
  EXPECT_EQ(heard, 1);
}

TEST_F(ClubTest, QuittingKeepsTheSearchAndLoggingOutKeepsNothing) {
  // Fills every store that is checked below, since an empty one would pass without having been
  // cleared.
  LoadClub();
  Receive<GC_Search_Club_Msg>([](auto& answer) { Add(answer.clubList); });
  Receive<GC_Get_Club_Member_Info_Msg>([](auto& answer) { Add(answer.clubMemberList); });
  Receive<GC_ClubBoss_Show_BagInfo_List_Msg>([](auto& answer) { Add(answer.showClubBossBagList); });
  PacketNotice(Packets::UpdateAdd, {.key = 1});
  SetDot(EmRedPointType::CLUB_RESET, 1);
  Receive<GC_Quit_Club_Msg>();
  EXPECT_FALSE(Club::State().clubInfo);
  EXPECT_THAT(Club::State().myClubMemberList, IsEmpty());
  EXPECT_THAT(*Packets::State().roleGiftInfoList, IsEmpty());
  EXPECT_THAT(ClubBossDataCenter::wareHouseList(), IsEmpty());
  EXPECT_FALSE(IsDotLit(EmRedPointType::CLUB_RESET));
  EXPECT_FALSE(context.data.HasReceived(EmDataType::CLUB_PUBLIC_INFO));
  // What is forgotten on quitting is chosen by data type: the club's record goes, but the member
  // data still counts as received.
  EXPECT_TRUE(context.data.HasReceived(EmDataType::CLUB_MEMBER_INFO));
  EXPECT_EQ(Club::State().searchClubInfoLst.size(), 1u);
  LogOut();
  EXPECT_THAT(Club::State().searchClubInfoLst, IsEmpty());
}

TEST_F(ClubTest, JobAwardsFollowThePlayersPostAndAClaimNeedsTheClub) {
  using Awards = ClubJobAwardDataCenter;
  const auto place = [] {
    Awards::UpdateClubJobList();
    return std::pair(Awards::State().jobPosition, Awards::State().rewardId);
  };
  EXPECT_EQ(place(), std::pair(-1, -1));
  // Without a club the answer is ignored and leaves no message behind.
  Receive<GC_Get_Job_Award_Msg>();
  EXPECT_FALSE(Awards::State().jobGetAwardMsg);
  LoadClub();
  // Post 3 is the second row of the job table, hence position 1. Rewards 8 and 9 both belong to
  // that post, and the later row wins.
  EXPECT_EQ(place(), std::pair(1, 9));
  EXPECT_EQ(Awards::State().clubJobList[0].jobName, "leader");
  Awards::UpdateClubJobAwardList();
  // Reward 7 has no second kind, and the gap is skipped instead of being listed as an empty
  // reward.
  EXPECT_THAT(Column(*Awards::State().rewardDic.at(7), &RewardData::rewardKind), ElementsAre(2, 8));
  // With a club, an accepted claim asks for the awards again.
  Receive<GC_Get_Job_Award_Msg>();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Show_Job_Award"));
}

TEST_F(ClubTest, RedPacketsThatCanBePickedComeFirstByTheirSharesLeft) {
  constexpr int32_t kNoOperation = 3;
  const auto keys = [] { return Column(*Packets::State().roleGiftInfoList, &RoleGiftInfoBean::giftKey); };
  PacketNotice(Packets::UpdateAdd, {.key = 1, .picked = true, .shares_taken = 2});
  PacketNotice(Packets::UpdateAdd, {.key = 2, .expired = true});
  PacketNotice(Packets::UpdateAdd, {.key = 3, .shares_taken = 5});
  // None of the three can be picked: one was picked already, one has expired, and one has all its
  // 5 shares taken.
  EXPECT_FALSE(Packets::IsRoleHaveCanGetRoleRedPacket());
  PacketNotice(Packets::UpdateAdd, {.key = 4, .shares_taken = 1});
  EXPECT_TRUE(Packets::IsRoleHaveCanGetRoleRedPacket());
  // Packet 4 leads as the only one that can be picked. Behind it come the one without shares, the
  // expired one and the one already picked.
  EXPECT_THAT(keys(), ElementsAre(4, 3, 2, 1));
  PacketNotice(Packets::UpdateModify, {.key = 4, .picked = true, .shares_taken = 4});
  // A change to an unknown packet must not add it. The unknown operation below likewise leaves
  // packet 3 as it was.
  PacketNotice(Packets::UpdateModify, {.key = 8});
  PacketNotice(Packets::UpdateDelete, {.key = 2});
  PacketNotice(kNoOperation, {.key = 3, .picked = true, .expired = true});
  // Packets 1 and 4 are both picked and are ordered by their shares left, 5 - 2 = 3 before 5 - 4 =
  // 1.
  EXPECT_THAT(keys(), ElementsAre(3, 1, 4));
}

TEST_F(ClubTest, ThePickRecordKeepsItsLastEntries) {
  Receive<GC_Load_Club_Gift_Info_Msg>([](auto& answer) {
    answer.sendTimes = 3;
    for (const int32_t count : {1, 2, 3}) Add(answer.myGiftInfoList).itemCount = count;
  });
  Receive<GC_Update_MyGetClubGift_Msg>([](auto& answer) { answer.clubGiftInfoList->itemCount = 4; });
  // Two entries are kept. Of 1, 2, 3 and the later 4 only the last two remain.
  EXPECT_THAT(Column(*Packets::State().myGiftInfoList, &MyGiftInfoBean::itemCount), ElementsAre(3, 4));
  // Three packets have been sent and the limit is 3, so reaching it already forbids another.
  EXPECT_FALSE(Packets::IsSendTimesEnough());
}

}  // namespace
}  // namespace game
