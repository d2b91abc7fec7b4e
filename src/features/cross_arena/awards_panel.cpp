/*
 * Lists the arena's rewards in three parts: tasks of the day, dans, and places at the season's
 * end. The first two are asked for separately, and each answer is turned into sorted lines for its
 * own list. The places come from the template table and need no answer. Collecting sends the
 * line's id back with the kind of its list.
 */
#include <algorithm>

#include "data/cross_arena/cross_arena_data_center.h"
#include "data/items/rewards.h"
#include "data/missing_rows.h"
#include "data_types/CrossArenaUpdateRewardPanel.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "features/cross_arena/arena_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaAwardPanel.h"
#include "shell/texts.h"
#include "widgets/items/place_rewards.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;

// The same numbers go out with a request and come back as the type of the answer, which picks the
// list.
constexpr int32_t kDaily = 0, kOfDans = 1;

// A dan (a rank) that was reached once, or a task of the day.
RewardLine LineOf(const CrossArenaRewardStatusBean& reward, const CrossArenaTaskTemplateVO& row,
                  bool of_dan) {
  // Any status other than these two goes into the second argument of StateOf: 0 gives false and
  // false, 1 true and false, 2 false and true.
  constexpr int32_t kNotYet = 0, kReady = 1;
  // The row's `times` has two meanings: the id of a dan here, and the amount to reach for a task
  // of the day. That is why dans get no progress, with 0 for both have and need.
  const auto dan = of_dan ? Arena::GetDanInfoById(row.times) : nullptr;
  return {.id = reward.rewardId,
          .title = of_dan ? TextOf(row.descId, NameOf(dan)) : TextOf(row.descId, row.times),
          .rewards = Rewards(row.rewards()),
          .state = RewardLine::StateOf(reward.status == kReady,
                                       reward.status != kReady && reward.status != kNotYet),
          .have = of_dan ? 0 : reward.progress,
          .need = of_dan ? 0 : row.times};
}

// What the arena gives for the tasks of the day, for dans, and for places at the end of the season.
class UICrossArenaAwardPanel : public PanelOf<panels::CrossArenaAwardPanel> {
 public:
  void OnOpen() override {
    daily_->onCollect = [](const RewardLine& line) {
      CrossArenaCGMessage::CG_Get_Reward(kDaily, line.id, true);
    };
    dans_->onCollect = [](const RewardLine& line) {
      CrossArenaCGMessage::CG_Get_Reward(kOfDans, line.id, true);
    };
    // A line carries no dan, so the row is looked up again by the line's id. Hidden pictures must
    // be searched too: ShowDan hides the badge when there is no dan, and the badge could otherwise
    // not be found again.
    dans_->onRow = [](const RewardLine& line, Node& row) {
      const auto task = RowLoggedOnce<CrossArenaTaskTemplateVO>(line.id);
      if (task)
        ShowDan(*row.GetComponentInChildren<UITextureCtrl>(Inactive::Include),
                Arena::GetDanInfoById(task->times));
    };
    Listen(EmDataType::CrossArenaUpdateRewardPanel, &UICrossArenaAwardPanel::ShowRewards);
    AskWith(&UICrossArenaAwardPanel::Ask);

    places_->Show(
        PlaceRewards<&CrossArenaRankingTemplateVO::rankingLower, &CrossArenaRankingTemplateVO::rankingTop>());
    // The countdown is left out if the season has not been loaded; the lists don't depend on it.
    if (const auto season = Arena::State().crossArenaMainPanelData) {
      season_->ShowAs("crossArena4");
      season_->StartCountDown(season->seasonCountdown);
    }
  }

 private:
  // Two questions bring two answers, and ShowRewards handles them in whichever order they come.
  void Ask() {
    for (const int32_t kind : {kDaily, kOfDans}) CrossArenaCGMessage::CG_Reward_Info(kind, true);
  }
  void ShowRewards(const Shared<DayOrDanRankRewardData>& rewards) {
    std::vector<std::pair<int32_t, RewardLine>> lines;
    for (const auto& reward : rewards->beans) {
      // A reward without a task row has neither text nor place in the order, so it is left out.
      if (const auto row = RowLoggedOnce<CrossArenaTaskTemplateVO>(reward->bean->rewardId))
        lines.emplace_back(row->showSerial, LineOf(*reward->bean, *row, rewards->type == kOfDans));
    }
    // Equal serials keep the order of the answer: 2 A, 1 B, 2 C become B, A, C. Only the serial is
    // compared, so lines need no order of their own.
    std::ranges::stable_sort(lines, {}, &std::pair<int32_t, RewardLine>::first);
    std::vector<RewardLine> sorted;
    for (auto& [order, line] : lines) sorted.push_back(std::move(line));
    (rewards->type == kDaily ? daily_ : dans_)->Show(std::move(sorted));
    // Only the tasks of the day start again, so an answer for dans must not touch the countdown.
    if (rewards->type != kDaily) return;
    reset_->ShowAs("crossArena49");
    reset_->AskAtEnd(rewards->time, {});
  }

  Field<RewardList> daily_{"daily"}, dans_{"ofDans"}, places_{"places"};
  Field<UICountDownTimer> reset_{"reset"}, season_{"seasonEnd"};
};

const PanelClass<UICrossArenaAwardPanel> kAwardPanel(panels::CrossArenaAwardPanel);
// The season is asked for first, so that the sample can show its countdown.
const PanelSample kAwardSample(panels::CrossArenaAwardPanel, {.player = "veteran", .before = [] {
                                                                CrossArenaCGMessage::CG_Show_CrossArena(0, 0);
                                                              }});

}  // namespace
}  // namespace game::cross_arena
