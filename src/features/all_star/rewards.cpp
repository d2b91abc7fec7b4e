/*
 * Turns the reward table of the contest into lines for display and shows them in two panels, one
 * for a chosen step and one for the knockout alone. Both panels get their lines from RewardsOf,
 * which picks the rows by step. PlaceName reads the knockout's rows of the same table to put a
 * place into words.
 */
#include "features/all_star/rewards.h"

#include "data/items/rewards.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/all_star/follow_step.h"
#include "features/all_star/steps.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStarAwardPanel.h"
#include "panels/UIAllStarAwardPreviewPanel.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/all_star.h"

namespace game::all_star {
namespace {

// The rewards of one step, beside the player's place in it.
class UIAllStarAwardPanel : public PanelOf<panels::AllStarAwardPanel> {
 public:
  void OnOpen(int32_t step) override {
    // Anything below kTopTen is raised to it, so a smaller argument shows the rewards of that
    // step.
    step = std::max<int32_t>(step, kTopTen);
    rewards_->Show(RewardsOf(step));
    const int32_t place = LocalStars::State().allstarData->rank;  // on the ladder, so not of the finals
    // A place of 0 means there is none to show. In the two steps of the finals it stays hidden,
    // whatever its value.
    place_->node().SetActive(place > 0 && step != kTop32 && step != kKnockout);
    place_->SetText(TextOf("AllStar_YourPlace", RankText(place)));
  }

 private:
  Field<RewardList> rewards_{"rewards"};
  Field<UILabel> place_{"ownPlace"};
};

// The rewards of the knockout, before it begins.
class UIAllStarAwardPreviewPanel : public PanelOf<panels::UIAllStarAwardPreviewPanel> {
 public:
  void OnOpen() override { rewards_->Show(RewardsOf(kKnockout)); }

 private:
  Field<RewardList> rewards_{"rewards"};
};

const PanelClass<UIAllStarAwardPanel> kAwardPanel(panels::AllStarAwardPanel);
const PanelClass<UIAllStarAwardPreviewPanel> kPreviewPanel(panels::UIAllStarAwardPreviewPanel);
const PanelSample kAwardSample(panels::AllStarAwardPanel,
                               {.player = "star1",
                                .before = [] { AllstarCGMessage::CG_Show_AllStar(); },
                                .args = [] { return Args{1}; }});

}  // namespace

std::vector<RewardLine> RewardsOf(int32_t step) {
  constexpr int32_t kThird = 3;
  std::vector<RewardLine> lines;
  for (const AllStarRewardTemplateVO* row : AllBy<&AllStarRewardTemplateVO::activeStage>(step)) {
    // A row covers the places from topLimit to lowerLimit, topLimit being the better and so the
    // smaller number. Without a depictID the line keeps what ForPlaces gave it.
    RewardLine line = RewardLine::ForPlaces(row->topLimit, row->lowerLimit, Rewards(row->rewards()));
    if (!row->depictID.empty()) line.title = TextOf(row->depictID);
    // Sets one place in spite of the row's range, and only in the knockout; in other steps a row
    // that starts at 3 keeps its range.
    if (step == kKnockout && row->topLimit == kThird)
      line.place = kThird;  // both semi-finalists have its medal
    lines.push_back(std::move(line));
  }
  return lines;
}

std::string PlaceName(int32_t place) {
  for (const AllStarRewardTemplateVO* row : AllBy<&AllStarRewardTemplateVO::activeStage>(kKnockout)) {
    // Both limits count: a row from 5 to 8 names the places 5, 6, 7 and 8. The first row that fits
    // decides.
    if (row->topLimit <= place && place <= row->lowerLimit) return TextOf(row->depictID);
  }
  // A place that no row covers, such as 0 when the rows begin at 1, has no name.
  return "";
}

}  // namespace game::all_star
