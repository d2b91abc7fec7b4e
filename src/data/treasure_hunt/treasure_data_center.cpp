/*
 * Keeps the last overview and the last draw of the lottery for one login and announces changes to
 * them. A new overview replaces the held one, while a draw's answer only patches it, so LuckEnd
 * and the free-draw dot go on reading the same object. Both paths publish TREASURE_INFO and then
 * set the dot anew. Lucky prizes and the bar's earlier luck wait in the state until
 * EndLuckAnimation takes them.
 */
#include "data/treasure_hunt/treasure_data_center.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data_types/TREASURE_INFO.h"
#include "data_types/TREASURE_UPDATESLIDER.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "panels/TreasureRewardPanel.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/bands.h"
#include "tables/rows/base.h"
#include "tables/rows/treasure_hunt.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kCountedFreeDraws = 1, kTimedFreeDraw = 2;  // a lottery row's freeType
constexpr int64_t kMaxFreeDrawWait = 100000000;               // more than a day, by when the counts are new

PerLogin<TreasureState> treasure;

const List<Shared<LotteryInfo>>& Lotteries() {
  const auto& overview = treasure->treasureServerData;
  return ItemsOf(overview ? overview->lotteryList : nullptr);
}

// The state is patched before the panel opens, so the new luck and the draws left are already in
// place.
void GC_Lottery(const Shared<GC_Lottery_Msg>& msg) {
  TreasureDataCenter::UpdateTreasureServerData(msg);
  Open(panels::TreasureRewardPanel, msg->lotteryRewardList, msg->id);
}

void GC_Get_Lottery_BroadCast(const Shared<GC_Get_Lottery_BroadCast_Msg>& msg) {
  treasure->news = msg->lotteryMsgList;
  Publish(EmDataType::TREASURE_INFO);
}

void GC_Ref_Prop(const Shared<GC_Ref_Prop_Msg>&) {
  treasure->isRefreshProp = true;
  Toast("Treasure_RefreshSuccess");
}

void GC_Get_Luck_Prop_Id(const Shared<GC_Get_Luck_Prop_Id_Msg>& msg) {
  treasure->receiveLuckyItemList.push_back(msg->luckyPropsId);
}

const AnswerHandlers kTreasureHandlers{TreasureDataCenter::SetTreasureServerData, GC_Lottery,
                                       GC_Get_Lottery_BroadCast, GC_Ref_Prop, GC_Get_Luck_Prop_Id};

const Registered<TopicFunction> kTreasureFunction{{.id = EmFunctionID::LookForGod,
                                                   .opened = [] { LotteryCGMessage::CG_Show_Lottery(false); },
                                                   .has_city_dot = true}};

}  // namespace

// Takes the earliest freeCdTime among the lotteries that can give a free draw. Timed ones count in
// any case, counted ones only while leftTimes is at least 1. Cool-downs ending at 500 and 300 give
// 300; without a candidate the dot waits for kMaxFreeDrawWait.
void TreasureHaveFree() {
  Deadline first = Deadline::In(kMaxFreeDrawWait);
  for (const auto& lottery : Lotteries()) {
    const auto row = RowLoggedOnce<LotteryTemplateVO>(lottery->id);
    if (!row) continue;
    if (row->freeType == kTimedFreeDraw || (row->freeType == kCountedFreeDraws && lottery->leftTimes >= 1))
      first = std::min(first, lottery->freeCdTime);
  }
  LightDotAt(EmRedPointType::TreasureHaveFree, first);
}

TreasureState& TreasureDataCenter::State() { return *treasure; }

void TreasureDataCenter::SetTreasureServerData(const Shared<GC_Show_Lottery_Msg>& res) {
  TreasureState& state = State();
  state.treasureServerData = res;
  Publish(EmDataType::TREASURE_INFO);
  TreasureHaveFree();
  // Reading the flag also clears it, so a refresh moves the slider once, after the new overview is
  // in place.
  if (std::exchange(state.isRefreshProp, false)) Publish(EmDataType::TREASURE_UPDATESLIDER);
}

void TreasureDataCenter::UpdateTreasureServerData(const Shared<GC_Lottery_Msg>& res) {
  TreasureState& state = State();
  state.lotteryServerData = res;
  // Comes before the check for an overview, so the totals fit this draw even when there is nothing
  // to patch.
  SumLuck();
  const auto overview = GetTreasureServerData();
  if (!overview) return;
  // Must run before the overview is overwritten below. If two draws take the luck from 10 to 25
  // and then 40, this stays at 10 until EndLuckAnimation.
  if (!state.luckShown) state.luckShown = {overview->luck, overview->luckypropsid};
  overview->luck = res->luck;
  overview->luckypropsid = res->luckypropsid;
  // LuckEnd counts from this time, so a draw restarts the countdown.
  overview->luckLastTime = ServerNow();
  if (const auto drawn = GetLotteryInfo(res->id)) {
    drawn->freeCdTime = res->freeCdTime;
    drawn->leftTimes = res->leftTimes;
  }
  Publish(EmDataType::TREASURE_INFO);
  TreasureHaveFree();
}

Shared<LotteryInfo> TreasureDataCenter::GetLotteryInfo(int32_t id) {
  return FirstWhere(Lotteries(), [&](const auto& lottery) { return lottery->id == id; });
}

std::optional<Deadline> TreasureDataCenter::LuckEnd() {
  const auto overview = GetTreasureServerData();
  if (!overview || overview->luck < 1) return std::nullopt;
  const Deadline end =
      Deadline::At(overview->luckLastTime + StaticDataCenter::GetConstVO()->treasureHuntCountdown);
  // Luck whose time is up counts as none, though the overview still holds its number.
  return end.Passed() ? std::nullopt : std::optional(end);
}

void TreasureDataCenter::RemindOfGems(int32_t search, bool reminds) {
  auto& reminders = State().gem_reminders;
  reminds ? void(reminders.insert(search)) : void(reminders.erase(search));
}

void TreasureDataCenter::SumLuck() {
  TreasureState& state = State();
  state.totalLuckValue = state.totalLuckCritCount = 0;
  if (!state.lotteryServerData) return;
  for (const auto& gain : ItemsOf(state.lotteryServerData->lotteryLuckList)) {
    state.totalLuckValue += gain->luck;
    // Adds one for a gain however high its criticalStrike is: values of 0, 1 and 3 make 2.
    state.totalLuckCritCount += gain->criticalStrike > 0;
  }
}

std::vector<int32_t> TreasureDataCenter::EndLuckAnimation() {
  State().luckShown.reset();
  return std::exchange(State().receiveLuckyItemList, {});
}

std::string TreasureDataCenter::GetCurrentTreasureTips(float luckyValue) {
  using Tip = luckyValueTemplateVO;
  // The bounds are in ten-thousandths, so a luckyValue of 0.25 is looked up as 2500. Rows with an
  // empty describe are turned down.
  const auto tip = FindBand<&Tip::luckyValuelow, &Tip::luckyValueup>(
      luckyValue * 10000, [](const Tip& row) { return !row.describe.empty(); });
  return tip ? TextOf(tip->describe) : "";
}

}  // namespace game
