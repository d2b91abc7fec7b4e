/*
 * Holds three small popups that tell of a change of points, the rewards of the last season, and
 * the start of a new one. Each fills its texts or grid once, on opening, and listens for nothing.
 * The first reads the season from the arena's shared state, while the other two get all they show
 * as arguments.
 */
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/items/rewards.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaIntegralChangePopupPanel.h"
#include "panels/CrossArenaLastRewardPanel.h"
#include "panels/CrossArenaNewSeasonPanel.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"

namespace game::cross_arena {
namespace {

// What the player's points have gained or lost since the last visit.
class UICrossArenaIntegralChangePopupPanel : public PanelOf<panels::CrossArenaIntegralChangePopupPanel> {
 public:
  void OnOpen() override {
    const auto season = CrossArenaDataCenter::State().crossArenaMainPanelData;
    // Without a season the texts stay as they are.
    if (!season) return;
    points_->SetText(TextOf("crossArena10", season->point));
    // Only a gain needs a sign added, as a negative number brings its own: 25 gives +25, and -12
    // stays -12.
    change_->SetText(Join(season->changePoint > 0 ? "+" : "", season->changePoint));
  }

 private:
  Field<UILabel> points_{"points"}, change_{"change"};
};

// What the last season has brought.
class UICrossArenaLastRewardPanel : public PanelOf<panels::CrossArenaLastRewardPanel> {
 public:
  void OnOpen(Shared<List<Shared<RewardData>>> rewards) override { awards_->ShowAwards(rewards); }

 private:
  Field<AwardGridCtrl> awards_{"awards"};
};

// A new season begins, for which the points have been lowered.
class UICrossArenaNewSeasonPanel : public PanelOf<panels::CrossArenaNewSeasonPanel> {
 public:
  // The order of the arguments matters: {0} takes the points from before, {1} those from after.
  void OnOpen(int32_t before, int32_t after) override {
    // The text's key is its Chinese wording.
    constexpr std::string_view kKey =
        "新的赛季开始，您的积分已从{0}变为了{1}，希望您在本赛季中更加强大，获得更多的荣誉";
    // The numbers are formatted first and go into the text as finished strings, since its
    // placeholders carry no format.
    message_->SetText(TextOf(kKey, Format("{0:N0}", before), Format("{0:N0}", after)));
  }

 private:
  Field<UILabel> message_{"message"};
};

const PanelClass<UICrossArenaIntegralChangePopupPanel> kPoints(panels::CrossArenaIntegralChangePopupPanel);
const PanelClass<UICrossArenaLastRewardPanel> kReward(panels::CrossArenaLastRewardPanel);
const PanelClass<UICrossArenaNewSeasonPanel> kSeason(panels::CrossArenaNewSeasonPanel);

// Gives the popup no arguments, as its OnOpen takes none, but sets a change of 25 in the shared
// season so that there is a gain to show. It needs the season that `before` asks for, and the 25
// remains in the state afterwards.
Args SampleMatch() {
  const auto season = CrossArenaDataCenter::State().crossArenaMainPanelData;
  if (season) season->changePoint = 25;
  return {};
}
const PanelSample kPointsSample(panels::CrossArenaIntegralChangePopupPanel,
                                {.player = "veteran",
                                 .before = [] { CrossArenaCGMessage::CG_Show_CrossArena(0, 0); },
                                 .args = SampleMatch});
const PanelSample kRewardSample(panels::CrossArenaLastRewardPanel, {.args = [] {
                                  return Args{Rewards{{EItemType::Diamond, 0, 200}}.ToRewardData()};
                                }});
// The first number is the higher one, as the popup tells of lowered points.
const PanelSample kSeasonSample(panels::CrossArenaNewSeasonPanel, {.args = [] { return Args{1840, 1420}; }});

}  // namespace
}  // namespace game::cross_arena
