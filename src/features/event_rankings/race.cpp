/*
 * Turns award lists from messages into ranges of places with their rewards, and looks up the range
 * a place falls into. A derived panel stores the ranges through ShowPrizes; the prize part of each
 * ranking row then finds its panel among its parents and reads them there. The prize dialog lists
 * the same ranges.
 */
#include "features/event_rankings/race.h"

#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/items/rewards.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "features/activities/public/activity_view.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/rank_row_part.h"

namespace game::event_rankings {
namespace {

// What a place brings, in its row of the ranking.
class PlacePrize : public RankRowPart {
 public:
  void Show(const MessageRecord&, int64_t place) override { ShowOwn(place); }
  void ShowOwn(int64_t place) override {
    // The result is used unchecked, so this part must sit below a RacePanel.
    const Prizes& prizes = node().GetComponentInParent<RacePanel>()->prizes();
    awards->ShowAwards(PrizeFor(place, prizes).ToRewardData());
  }

 private:
  Field<AwardGridCtrl> awards{"awards"};
};
const ComponentClass<PlacePrize> kPrizeClass;

}  // namespace

Prizes PrizesOf(const std::vector<Shared<CrossRecruitRankAwardBean>>& awards) {
  Prizes prizes;
  for (const auto& award : awards) prizes.push_back({award->startIndex, award->endIndex, award->rewardData});
  return prizes;
}

Prizes PrizesOf(const List<Shared<ActivityItemBean>>& items) {
  Prizes prizes;
  for (const auto& item : items) {
    const ProgressParts places(item->progress);
    // "4#10" becomes places 4 to 10; a lone "500" has one part and is left out.
    if (places.size() == 2) prizes.push_back({places.Long(0), places.Long(1), item->itemRewardList});
  }
  return prizes;
}

const Rewards& PrizeFor(int64_t place, const Prizes& prizes) {
  // Static, as the function returns a reference. A prize that is found lives in `prizes`, which
  // must outlast the use of the result.
  static const Rewards kNone;
  // Both ends count, and the first match wins: with ranges 1 to 1 and 2 to 3, place 3 gets the
  // second.
  const auto prize = std::ranges::find_if(
      prizes, [=](const Prize& each) { return each.first <= place && place <= each.last; });
  return prize == prizes.end() ? kNone : prize->rewards;
}

void RacePanel::OnWake() {
  prizesBtn->AddClickAction({this, &RacePanel::OpenPrizes});
  closePrizes->AddClickAction({this, &RacePanel::ClosePrizes});
}

void RacePanel::OpenPrizes() {
  prizeDialog->Show(true);
  // Built at each opening, so prizes that change meanwhile appear at the next one.
  std::vector<RewardLine> lines;
  for (const auto& [first, last, rewards] : prizes_)
    lines.push_back(RewardLine::ForPlaces(first, last, rewards));
  prizeList->Show(std::move(lines));
}

void RacePanel::ShowTime(Deadline end, Callback<> ended) {
  // `ended` goes to the running countdown; an end that has already passed does not call it.
  if (!end.Passed()) return activities::ShowTimeLeft(*countDown, end.End(), std::move(ended));
  countDown->SetCounting(false);
  countDown->SetText(TextOf("treviTips22"));
}

}  // namespace game::event_rankings
