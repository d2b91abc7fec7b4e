/*
 * Mirrors the server's ladder answers in one shared LadderState and derives from them which
 * rewards can be claimed. InitData() has to build the reward lines from the table first, as the
 * reward answers only mark lines that already exist. The match info and the list of claims may
 * then arrive in either order: both end in UpdateRewardState(), which waits until both are there.
 * Handlers change the state before they publish, so whoever reacts to the news reads current
 * values through the getters.
 */
#include "data/ladder/ladder_data_center.h"

#include <chrono>

#include "core/lifetime.h"
#include "data/has_base.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/system/system_data_center.h"
#include "data_types/LadderMatchInfo.h"
#include "data_types/LadderMatchLastWeekInfo.h"
#include "data_types/LadderMatchRank.h"
#include "data_types/LadderMatchRefreshInfo.h"
#include "data_types/LadderMatchShowAward.h"
#include "framework/ui_context.h"
#include "protocol/answers.h"
#include "tables/rows/ladder.h"

namespace game {
namespace {

using LadderLine = LadderMatchRewardData;

PerLogin<LadderState> ladder;

// Smaller ids are higher dans.
bool IsEarned(const RankRewardTemplateVO& row) {
  // Reads the match info and the dan without a check, as UpdateRewardState() has tested both. A
  // promotion row with condition 5 is earned with ladderID 3 but not with 6. Dan and rank rows end
  // in the default.
  switch (row.rewardType) {
    case LadderLine::kHonour: return ladder->ladderMatchInfo->medalDay >= row.rewardConditions;
    case LadderLine::kPromotion: return ladder->myDanVO->ladderID <= row.rewardConditions;
    default: return false;
  }
}

// Closed lines are passed over, which keeps claimed rewards from becoming claimable again and
// leaves the dan and rank lines as InitData() closed them.
void UpdateRewardState() {
  if (!ladder->ladderMatchInfo || !ladder->myDanVO || !ladder->areClaimsKnown) return;
  for (const auto& line : ladder->lmRewardList) {
    if (line->getState != LadderLine::kClosed)
      line->getState = IsEarned(*line->localData) ? LadderLine::kClaimable : LadderLine::kNotMet;
  }
}

// Returns the lines that it found.
std::vector<Shared<LadderLine>> MarkClaimed(const std::vector<int32_t>& ids) {
  std::vector<Shared<LadderLine>> lines;
  for (const int32_t id : ids) {
    // An id without a line in the list is skipped.
    if (const auto line = LadderDataCenter::GetLadderMatchRewardDataByID(id))
      lines.emplace_back(line)->getState = LadderLine::kClosed;
  }
  // Runs even if no id matched: ReceiveLadderMatchRewardData() has just reset its lines to kNotMet
  // and relies on this to raise the earned ones.
  UpdateRewardState();
  return lines;
}

const AnswerHandlers kLadderHandlers{LadderDataCenter::ReceiveLadderMatchInfo,
                                     LadderDataCenter::ReceiveLadderMatchRewardData,
                                     LadderDataCenter::ReceiveLadderMatchGetReward,
                                     LadderDataCenter::ReceiveLadderMatchRankData,
                                     LadderDataCenter::RecieveLadderMatchKnelData,
                                     LadderDataCenter::ReceiveLastWeekRankInfo,
                                     LadderDataCenter::ReceiveRivals};

}  // namespace

LadderState& LadderDataCenter::State() { return *ladder; }

void LadderDataCenter::InitData() {
  // A second call must not add the lines twice or lose their claim states.
  if (!State().lmRewardList.empty()) return;
  for (const RankRewardTemplateVO& row : RankRewardTemplateVODataCenter::All()) {
    if (row.rewardType > LadderLine::kRank) continue;
    LadderLine& line = *State().lmRewardList.emplace_back(MakeShared<LadderLine>());
    line.localData = &row;
    // Honour and promotion lines (1 and 2) start open; dan and rank lines (3 and 4) start closed
    // and so never count as claimable.
    line.getState = row.rewardType >= LadderLine::kDan ? LadderLine::kClosed : LadderLine::kNotMet;
  }
}

void LadderDataCenter::ReceiveLadderMatchInfo(const Shared<GC_Show_Ladder_Match_Info_Msg>& msg) {
  LadderState& state = State();
  const auto dan = GetDanVO(msg->integral);
  // Compares with the previous dan and points, so it must come before both are overwritten below.
  // A new dan counts only if the points grew: a fall to a lower dan gives false. The first answer
  // has nothing to compare with and leaves the flag alone.
  if (state.myDanVO) state.isDanUp = dan != state.myDanVO && state.curIntegral < msg->integral;
  state.ladderMatchInfo = msg;
  state.isOpenNewSeason = msg->state == 1;
  state.curIntegral = msg->integral;
  state.myDanVO = dan;
  UpdateRewardState();
  Publish(EmDataType::LadderMatchInfo, {msg});
}

void LadderDataCenter::RefreshRivals() {
  // Only starts the wait; whether an earlier one is still running is for the caller to ask of
  // refreshCdTime.
  State().refreshCdTime = Deadline::In(refreshCdTime_Const);
  LadderMatchCGMessage::CG_Refresh_Rival(true);
}

void LadderDataCenter::ReceiveRivals(const Shared<GC_Refresh_Rival_Msg>& msg) {
  const auto info = GetLadderMatchInfo();
  if (!HasBase(info, *msg)) return;
  // Written into the stored match info itself, so its other fields stay and later reads of
  // GetLadderMatchInfo() include the new rivals.
  info->refTime = msg->refTime;
  info->rivalInfo = msg->rivalInfo;
  Publish(EmDataType::LadderMatchRefreshInfo, {msg});
}

void LadderDataCenter::ReceiveLadderMatchRewardData(const Shared<GC_Ladder_Match_Show_Reward_Msg>& msg) {
  // The answer counts as the full set of claims: each honour or promotion line is reopened first,
  // and those it names are closed again by MarkClaimed().
  for (const auto& line : State().lmRewardList) {
    if (line->localData->rewardType < LadderLine::kDan) line->getState = LadderLine::kNotMet;
  }
  // Must be set before MarkClaimed(), whose UpdateRewardState() would otherwise return at once and
  // leave earned rewards at kNotMet.
  State().areClaimsKnown = true;
  MarkClaimed(ItemsOf(msg->rewardInfos));
  Publish(EmDataType::LadderMatchShowAward, {msg});
}

void LadderDataCenter::ReceiveLadderMatchGetReward(const Shared<GC_Ladder_Match_Get_Reward_Msg>& msg) {
  // The popup appears only if at least one id belongs to a known line. It is cleared first, so
  // that it shows the items of this answer alone.
  if (const auto claimed = MarkClaimed(ItemsOf(msg->id)); !claimed.empty()) {
    CommonRewardPanel::Clear();
    for (const auto& line : claimed) {
      for (const Reward& reward : line->localData->rewards()) {
        if (reward.kind > 0) CommonRewardPanel::AddItem(reward.kind, reward.id, reward.count);
      }
    }
    CommonRewardPanel::ShowList();
  }
  // Counted after MarkClaimed(), so the rewards just taken are no longer included.
  UiContext::Current().redPoints.LadderMatchGetReward(
      static_cast<int>(GetCurCanGetReward(LadderLine::kAnyType).size()));
  Publish(EmDataType::LadderMatchShowAward, {msg});
}

void LadderDataCenter::ReceiveLadderMatchRankData(const Shared<GC_Show_Ladder_Match_Rank_Msg>& msg) {
  State().lmRankData = msg;
  State().RankIsWorshipData = ItemsOf(msg->isWorship);
  Publish(EmDataType::LadderMatchRank);
}

void LadderDataCenter::RecieveLadderMatchKnelData(const Shared<GC_Kneel_Msg>& msg) {
  // The check keeps a uid from being listed twice if the same salute is reported again.
  if (!HasApplauded(msg->uid)) State().RankIsWorshipData.push_back(msg->uid);
  const auto& ranking = ItemsOf(GetRankData() ? GetRankData()->ladderMatchRankList : nullptr);
  // Takes over the server's total instead of adding one, and writes it into the entry of the
  // stored ranking. A player outside the ranking has no entry to update.
  if (const auto saluted = FirstWhere(ranking, [&](const auto& entry) { return entry->rolekey == msg->uid; }))
    saluted->kneelNum = msg->keenlNum;
  Publish(EmDataType::LadderMatchRank);
}

void LadderDataCenter::ReceiveLastWeekRankInfo(const Shared<GC_LastWeek_Rank_Data_Msg>& msg) {
  State().lastWeekRankInfo = msg;
  Publish(EmDataType::LadderMatchLastWeekInfo);
}

bool LadderDataCenter::IsCheckLadderMatchOpen() {
  using namespace std::chrono;
  const auto now = SystemDataCenter::GetRemoteServerDateTime();
  // Midnight of the server's day, so the difference below is the time of day. Monday 11:59 gives
  // false, Monday 12:00 and the other days give true.
  const auto today = floor<days>(now);
  return weekday(today) != Monday || now - today >= 12h;
}

bool LadderDataCenter::HasApplauded(int64_t uid) { return Contains(State().RankIsWorshipData, uid); }

int32_t LadderDataCenter::GetLadderFromRoleKey(int64_t roleKey) {
  const auto best = State().lastWeekRankInfo;
  // IndexWhere() counts from 0 and gives -1 for a miss, so adding 1 makes the first entry 1 and a
  // missing one 0. Without last week's data the result is 0 as well.
  return best ? IndexWhere(ItemsOf(best->uid), [&](int64_t uid) { return uid == roleKey; }) + 1 : 0;
}

Ptr<const LadderDanTemplateVO> LadderDataCenter::GetDanVO(int32_t tempIntegral) {
  Ptr<const LadderDanTemplateVO> dan;
  for (const LadderDanTemplateVO& row : LadderDanTemplateVODataCenter::All()) {
    // Set before the test, so points below every threshold still get the last row, the lowest dan.
    // With thresholds 2000, 1000 and 0, 1500 points pass over the first row and stop at the
    // second.
    dan = &row;
    if (row.ladderIntegral <= tempIntegral) break;
  }
  return dan;
}

Ptr<const LadderDanTemplateVO> LadderDataCenter::GetMyNextDanVO() {
  if (!GetMyDanVO()) return nullptr;
  Ptr<const LadderDanTemplateVO> next;
  for (const LadderDanTemplateVO& row : LadderDanTemplateVODataCenter::All()) {
    // Going down from the highest dan, each row above the player's own replaces the one before,
    // which leaves the nearest above. With thresholds 3000, 2000 and 1000, a player in the last
    // row gets 2000. The first row is taken in any case, which is why the highest dan gets itself.
    if (!next || row.ladderIntegral > GetMyDanVO()->ladderIntegral) next = &row;
  }
  return next;
}

LadderDataCenter::RewardLine LadderDataCenter::GetLadderMatchRewardDataByID(int32_t id) {
  return FirstWhere(State().lmRewardList,
                    [&](const auto& line) { return line->localData->ladderRewardID == id; });
}

std::vector<int32_t> LadderDataCenter::GetCurCanGetReward(int32_t type) {
  std::vector<int32_t> ids;
  for (const auto& line : State().lmRewardList) {
    const bool wanted = type == LadderLine::kAnyType || line->localData->rewardType == type;
    if (wanted && line->getState == LadderLine::kClaimable) ids.push_back(line->localData->ladderRewardID);
  }
  return ids;
}

std::vector<LadderDataCenter::RewardLine> LadderDataCenter::GetLadderMatchRewardListByType(int32_t type) {
  auto lines =
      Where(State().lmRewardList, [&](const auto& line) { return line->localData->rewardType == type; });
  // Each line receives the condition of the line before it in table order: 3, 7 and 10 give 0, 3
  // and 7. The values are written into the shared lines, not into copies.
  int32_t condition = 0;
  for (const auto& line : lines)
    line->lastCondition = std::exchange(condition, line->localData->rewardConditions);
  return lines;
}

}  // namespace game
