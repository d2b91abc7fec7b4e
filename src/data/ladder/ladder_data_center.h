#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "core/deadline.h"
#include "protocol/ladder_match.h"

namespace game {

struct LadderDanTemplateVO;
struct RankRewardTemplateVO;

struct LadderMatchRewardData : Record {
  enum Type : int32_t { kAnyType, kHonour, kPromotion, kDan, kRank };  // the row's `rewardType`
  enum State : int32_t { kClosed = -1, kNotMet, kClaimable };          // closed: claimed, or not for claiming

  Ptr<const RankRewardTemplateVO> localData;
  State getState = kNotMet;
  int32_t lastCondition = 0;  // of the line before it, as GetLadderMatchRewardListByType() found it
};

struct LadderState {
  Shared<GC_Show_Ladder_Match_Info_Msg> ladderMatchInfo;
  Ptr<const LadderDanTemplateVO> myDanVO;
  int32_t curIntegral = 0;
  std::vector<Shared<LadderMatchRewardData>> lmRewardList;
  bool areClaimsKnown = false;  // until then, nothing can be claimed
  Shared<GC_Show_Ladder_Match_Rank_Msg> lmRankData;
  std::vector<int64_t> RankIsWorshipData;  // the players who have been saluted
  Shared<GC_LastWeek_Rank_Data_Msg> lastWeekRankInfo;

  bool isDanUp = false, isOpenNewSeason = false;  // until they are taken

  Deadline refreshCdTime;  // of the rivals' refresh button
};

// The ladder: weekly seasons in which points lead through ranks, the dans.
class LadderDataCenter {
 public:
  using RewardLine = Shared<LadderMatchRewardData>;
  static constexpr int32_t refreshCdTime_Const = 5000;

  static LadderState& State();
  static void InitData();  // lists the rewards

  // News that the screen tells once.
  static bool TakeDanUp() { return std::exchange(State().isDanUp, false); }
  static bool TakeNewSeason() { return std::exchange(State().isOpenNewSeason, false); }
  static void RefreshRivals();  // not again for a moment

  static void ReceiveLadderMatchInfo(const Shared<GC_Show_Ladder_Match_Info_Msg>& msg);
  static void ReceiveRivals(const Shared<GC_Refresh_Rival_Msg>& msg);
  static void ReceiveLadderMatchRewardData(const Shared<GC_Ladder_Match_Show_Reward_Msg>& msg);
  static void ReceiveLadderMatchGetReward(const Shared<GC_Ladder_Match_Get_Reward_Msg>& msg);
  static void ReceiveLadderMatchRankData(const Shared<GC_Show_Ladder_Match_Rank_Msg>& msg);
  static void RecieveLadderMatchKnelData(const Shared<GC_Kneel_Msg>& msg);
  static void ReceiveLastWeekRankInfo(const Shared<GC_LastWeek_Rank_Data_Msg>& msg);

  static bool IsCheckLadderMatchOpen();  // not on the server's Monday mornings
  static Shared<GC_Show_Ladder_Match_Info_Msg> GetLadderMatchInfo() { return State().ladderMatchInfo; }
  static Shared<GC_Show_Ladder_Match_Rank_Msg> GetRankData() { return State().lmRankData; }
  static bool HasApplauded(int64_t uid);
  static int32_t GetLadderFromRoleKey(int64_t roleKey);  // last week's place from 1, or 0

  // The table lists the highest dan first. Null if it is empty.
  static Ptr<const LadderDanTemplateVO> GetDanVO(int32_t tempIntegral);
  static Ptr<const LadderDanTemplateVO> GetMyDanVO() { return State().myDanVO; }
  static Ptr<const LadderDanTemplateVO> GetMyNextDanVO();  // the highest has itself as its next

  static RewardLine GetLadderMatchRewardDataByID(int32_t id);
  static std::vector<int32_t> GetCurCanGetReward(int32_t type);  // a LadderMatchRewardData::Type
  static std::vector<RewardLine> GetLadderMatchRewardListByType(int32_t type);
};

}  // namespace game
