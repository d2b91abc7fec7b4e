/*
 * Describes each event as one table of functions, data types and text keys, so that the same
 * panels can serve all three. The functions turn the event's own data center into the common
 * Ladder form, read its constants and send its messages. Ladders are built afresh at each call and
 * not kept here, so callers ask the server, wait for the data types named in the table and then
 * read again. The flag behind ended is shared state that callers can also set.
 */
#include "features/wishes/wish_event.h"

#include <algorithm>

#include "data/role/server_label.h"
#include "data/wishes/wish_events.h"
#include "data_types/ChristmasWishCrossServerUpdate.h"
#include "data_types/ChristmasWishSelfUpdate.h"
#include "data_types/SpringFestivalCrossServerUpdate.h"
#include "data_types/SpringFestivalSelfUpdate.h"
#include "data_types/WishingWell.h"
#include "enums/activities.h"
#include "features/activities/public/reward_state.h"
#include "panels/UIChristmasWishPanel.h"
#include "panels/UISpringFestivalWishPanel.h"
#include "panels/UIWishingWellWishPanel.h"
#include "tables/rows/wishes.h"

// The three events in which players spend coins on wishes, and where each differs.
namespace game::wishes {
namespace {

// Turns the steps of one event, whatever their type, into rows in the same order. If nothing is to
// come, or Current finds no step, next stays null and missing stays 0.
template <class Step>
Ladder LadderOf(const WishLadder<Step>& steps, int64_t wishes, bool nothing_to_come) {
  Ladder ladder{.wishes = wishes, .all_reached = steps.IsAllReached()};
  for (const auto& step : steps) {
    ladder.steps.push_back({.id = step->RewardId(),
                            .rewards = step->rewardList,
                            .state = activities::StateOf(step->RewardState()),
                            .need = step->GetShowTargetNum()});
  }
  if (const auto current = nothing_to_come ? nullptr : steps.Current(wishes)) {
    ladder.next = current->rewardList;
    // With a target of 500, 420 wishes leave 80 missing. At 520 the difference of -20 is raised to
    // 0, so a target already passed does not show as a negative number.
    ladder.missing = std::max<int64_t>(current->GetShowTargetNum() - wishes, 0);
  }
  return ladder;
}

// The wishing well has a table of constants. Christmas has row 1 of another one, the spring festival row 2.
template <class Row, int32_t kRow>
const Row& Rules() {
  // The row is fixed at compile time, which lets Christmas and the spring festival share a table
  // type without mixing up their constants.
  return *DataCenter<Row>::GetTemplateVO(kRow, true);
}

// What is left of payTimes after the coins already given for purchases: 10 less 4 leaves 6, and 10
// less 12 leaves 0.
template <class Event, class Row, int32_t kRow>
int32_t CoinsToBuy() {
  return std::max(Rules<Row, kRow>().payTimes - Event::State().PayGivenWishingCoinNum, 0);
}

// Returns a reference, so the caller can set the flag as well as read it, and whoever looks at
// this data center sees the same value.
template <class Event>
bool& Ended() {
  return Event::State().WishingWellActivityEnd;
}

// Fits the events whose data center has IsPersonLastAwardClaimed. There the next reward goes away
// once the last one is claimed. Christmas uses another test and builds its ladder itself.
template <class Event>
Ladder OwnLadder() {
  return LadderOf(Event::State().PersonWishDataList, Event::State().PersonWishNum,
                  Event::IsPersonLastAwardClaimed());
}

// Detail needs nullptr_t as its default type too, because a default argument alone does not let
// the compiler deduce it. The ranking gets a new list, so the vector in the data center is not
// handed out, though its entries are shared.
template <class Rank, class Score, class Detail = std::nullptr_t>
void ShowRanks(Ranking& ranking, const std::vector<Shared<Rank>>& ranks, Score score,
               Detail detail = nullptr) {
  ranking.Show(MakeShared<List<Shared<Rank>>>(ranks), score, detail);
}

using Well = WishingWellDataCenter;
using Spring = SpringFestivalDataCenter;
using Christmas = ChristmasWishDataCenter;

}  // namespace

// One data type reports changes to both ladders here, and one message asks for either, so the
// requests carry the ladder's number. The other two events have separate types and messages for
// each ladder.
const WishEvent kWishingWell{
    .activity = ActivityType::WishingWell,
    .own_changed = EmDataType::WishingWell,
    .common_changed = EmDataType::WishingWell,
    .own = OwnLadder<Well>,
    .common =
        [] {
          return LadderOf(Well::State().AllServerWishDataList, Well::State().AllServerWishNum,
                          Well::IsAllServerLastAwardClaimed());
        },
    .show_ranking =
        [](Ranking& ranking) {
          // Only this ranking has a detail for its entries: the label made from the server's id.
          ShowRanks(ranking, Well::State().AllServerWishRankList, &TreviRankBean::treviNum,
                    [](const TreviRankBean& entry) { return MUtils::ServerIdFormatString(entry.serverId); });
        },
    .ended = Ended<Well>,
    .coin = [] { return Rules<treviConsTemplateVO, 1>().itemID; },
    .coins_to_buy = CoinsToBuy<Well, treviConsTemplateVO, 1>,
    .ask_own = [] { TreviCGMessage::CG_Show_TreviInfo_List(kOwnLadder, true); },
    .ask_common = [] { TreviCGMessage::CG_Show_TreviInfo_List(kCommonLadder, true); },
    .wish = [](int32_t count,
               const RequestEnded& done) { TreviCGMessage::CG_Trevi_do(kOwnLadder, count, true, done); },
    .claim = [](int32_t ladder, int32_t step) { TreviCGMessage::CG_Trevi_GetReward(ladder, step, true); },
    .asks_at_end = true,
    .popup = panels::UIWishingWellWishPanel,
    .help = "treviTips24",
    .from_purchases = "treviTips6",
    .wished_so_far = "treviTips28",
    .next_step = "treviTips13",
    .all_steps = "treviTips14",
    .ended_text = "treviTips21",
    .wish_done = "treviTips20"};

// Own and common progress arrive separately, so each has its own request and data type. Only
// claims carry the number of the ladder.
const WishEvent kSpringFestival{
    .activity = ActivityType::SpringFestivalActivity,
    .own_changed = EmDataType::SpringFestivalSelfUpdate,
    .common_changed = EmDataType::SpringFestivalCrossServerUpdate,
    .own = OwnLadder<Spring>,
    .common =
        [] {
          // The common ladder goes by IsAllServerWishReached, while the player's own goes by
          // whether the last award is claimed. The two can therefore stop offering a next reward
          // at different points.
          return LadderOf(Spring::State().AllServerWishDataList, Spring::State().AllServerWishNum,
                          Spring::IsAllServerWishReached());
        },
    .show_ranking =
        [](Ranking& ranking) {
          ShowRanks(ranking, Spring::State().AllServerWishRankList, &ChristmaPartyRankInfo::christmaNum);
        },
    .ended = Ended<Spring>,
    .coin = [] { return Rules<christmasConsTemplateVO, 2>().itemID; },
    .coins_to_buy = CoinsToBuy<Spring, christmasConsTemplateVO, 2>,
    .ask_own = [] { ChristmapartyCGMessage::CG_Show_Role_ChristmaParty_Info(true); },
    .ask_common = [] { ChristmapartyCGMessage::CG_Show_Server_ChristmaParty_Info(true); },
    .wish =
        [](int32_t count, const RequestEnded& done) {
          ChristmapartyCGMessage::CG_ChristmaParty_Trevi(count, true, done);
        },
    .claim = [](int32_t ladder,
                int32_t step) { ChristmapartyCGMessage::CG_Fecth_ChristmaParty_Reward(ladder, step, true); },
    .asks_at_end = true,
    .popup = panels::UISpringFestivalWishPanel,
    .help = "springFestival10",
    .from_purchases = "springFestival9",
    .wished_so_far = "springFestival3",
    .next_step = "springFestival17",
    .all_steps = "springFestival0",
    .ended_text = "springFestival24",
    .wish_done = "springFestival23"};

// The one event whose claims end with it: claim_too_late is set, so the panel answers a late claim
// with that text instead of sending it. In line with this, asks_at_end is false and the panel no
// longer asks for progress after the end.
const WishEvent kChristmas{
    .activity = ActivityType::ChristmasWishActivity,
    .own_changed = EmDataType::ChristmasWishSelfUpdate,
    .common_changed = EmDataType::ChristmasWishCrossServerUpdate,
    .own =
        [] {
          const auto& state = Christmas::State();
          // One test serves both ladders here, as it takes the list to look at. It goes by the
          // last award being reached, not claimed.
          return LadderOf(state.PersonWishDataList, state.PersonWishNum,
                          Christmas::IsLastAwardReached(state.PersonWishDataList));
        },
    .common =
        [] {
          const auto& state = Christmas::State();
          // The common count is called serverChristmaNum here, unlike AllServerWishNum in the
          // other two events.
          return LadderOf(state.CrossServerWishDataList, state.serverChristmaNum,
                          Christmas::IsLastAwardReached(state.CrossServerWishDataList));
        },
    .show_ranking =
        [](Ranking& ranking) {
          ShowRanks(ranking, Christmas::State().CrossServerWishRankList, &ChristmaRankInfo::christmaNum);
        },
    .ended = Ended<Christmas>,
    .coin = [] { return Rules<christmasConsTemplateVO, 1>().itemID; },
    .coins_to_buy = CoinsToBuy<Christmas, christmasConsTemplateVO, 1>,
    .ask_own = [] { ChristmaCGMessage::CG_Show_Role_Christma_Info(true); },
    .ask_common = [] { ChristmaCGMessage::CG_Show_Server_Christma_Info(true); },
    .wish = [](int32_t count,
               const RequestEnded& done) { ChristmaCGMessage::CG_Christma_Trevi(count, true, done); },
    .claim = [](int32_t ladder,
                int32_t step) { ChristmaCGMessage::CG_Fecth_Christma_Reward(ladder, step, true); },
    .asks_at_end = false,
    .popup = panels::UIChristmasWishPanel,
    .help = "ChristmasTips8",
    .from_purchases = "ChristmasTips2",
    .wished_so_far = "ChristmasTips10",
    .next_step = "ChristmasTips16",
    .all_steps = "ChristmasTips17",
    .ended_text = "ChristmasTips24",
    .wish_done = "ChristmasTips23",
    .claim_too_late = "ChristmasTips29"};

}  // namespace game::wishes
