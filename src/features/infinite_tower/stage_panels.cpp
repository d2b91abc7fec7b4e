/*
 * Fills two panels about a floor: one offers the difficulties of a guard and starts the fight, the
 * other sets the stars won against the tiers of rewards. Both are filled once, on opening, from
 * their arguments and the shared tower state, so the climb and floor info must have been received
 * by then. The figures come from StageOf, asked by floor, guard and difficulty, and the small
 * components only lay one such row out. The samples at the end request the server's data before
 * they work out their arguments.
 */
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/pvp/pvp_data_center.h"
#include "features/infinite_tower/pages.h"
#include "features/infinite_tower/tower_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/InfiniteTowerAwardsPreviewPanel.h"
#include "panels/InfiniteTowerChooseDifficultyPanel.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/stage/model.h"

namespace game::infinite_tower {
namespace {

// What one difficulty of a guard asks and gives.
class TowerDifficultyCtrl : public Component {
 public:
  // The star widgets are a fixed row of which the first row.star are lit: with 2, those at index 0
  // and 1 are lit and the one at index 2 is not.
  void SetData(const EndlessDekaronTemplateVO& row) {
    for (size_t i = 0; i < stars.size(); ++i)
      stars[i]->SetSprite(static_cast<int32_t>(i) < row.star ? "marks/star" : "marks/star_off");
    gold->ShowGain({row.rewardType1, row.rewardID1, row.rewardNum1});
    honour->ShowGain({row.rewardType2, row.rewardID2, row.rewardNum2});
    recommendPower->SetText(Format("{0:N0}", row.fightingForce));
  }

 private:
  Field<std::vector<Ref<UISprite>>> stars{"stars"};
  Field<PriceCtrl> gold{"gold"}, honour{"honour"};
  Field<UILabel> recommendPower{"recommendPower"};
};

// Chooses how hard the fight against a guard is to be. Its arguments are the floor and the guard.
class InfiniteTowerChooseDifficultyPanel : public PanelOf<panels::InfiniteTowerChooseDifficultyPanel> {
 public:
  void OnOpen(int32_t floor, int32_t guard) override { SetData(floor, guard); }

  void OnChallengeBtnClicked(int difficulty) {
    InfiniteTowerDataCenter::Challenge(difficulty);
    // Only a skipped replay closes the panel from here; otherwise it is left open when the fight
    // is requested.
    if (PvpDataCenter::State().pvpSkipPlay) CloseClick();
  }
  void OnEmbattleBtnClicked() { ChangeLineUp(); }

 private:
  void SetData(int32_t floor, int32_t guard) {
    numLevel->SetText(TextOf("Id_General_LevelNumber2", TextOf(Join("Id_General_", guard))));
    const auto& guards = ItemsOf(InfiniteTowerDataCenter::State().floorInfo->passRoleList);
    // Guards count from 1 and the list from 0, so guard 1 is entry 0. Guard 0 would wrap round to
    // a huge index and fail the bounds check below, just as a number past the end does.
    const auto at = static_cast<size_t>(guard - 1);
    const auto hero = at < guards.size() ? StaticDataCenter::GetHeroTemplate(guards[at]->passRole) : nullptr;
    // Without a hero the name and the model stay as they were; the difficulties are filled all the
    // same.
    if (hero) bossName->SetText(TextOf(hero->nameType));
    if (hero) guest->Load(ModelAssetOf(hero->model, /*niceModel=*/true));
    for (size_t i = 0; i < difficulties.size(); ++i) {
      // Difficulties count from 1 in the table, so the widget at index 0 shows difficulty 1.
      const auto row = StageOf(floor, guard, static_cast<int32_t>(i) + 1);
      // The first missing row ends the filling, and the widgets from there on keep what they held.
      // The rows of a guard therefore have to run from 1 without a gap.
      if (!row) return;
      // One condition is shown for the whole panel, and it is read from the row of difficulty 1.
      if (i == 0)
        passCondition->SetText(
            InfiniteTowerDataCenter::GetPassConditionText(row->condition, row->conditionType));
      difficulties[i]->SetData(*row);
    }
  }

  Field<UILabel> numLevel{"title"}, bossName{"bossName"}, passCondition{"passCondition"};
  Field<UIModel> guest{"guest"};  // the guard
  Field<std::vector<Ref<TowerDifficultyCtrl>>> difficulties{"difficulties"};
};

// The reward for so many stars of a floor.
class TowerTierCtrl : public Component {
 public:
  // Exactly one of the two marks is visible after this, whichever state the widget had before.
  void SetData(const EndlessDekaronTemplateVO& row, bool isReached) {
    awards->ShowAwards(Rewards(row.layerRewards()).ToRewardData());
    gotTip->SetActive(isReached);
    notGotTip->SetActive(!isReached);
  }

 private:
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> gotTip{"gotTip"}, notGotTip{"notGotTip"};
};

// What the stars of a floor bring. Its argument is the floor.
class InfiniteTowerAwardsPreviewPanel : public PanelOf<panels::InfiniteTowerAwardsPreviewPanel> {
 public:
  void OnOpen(int32_t floor) override {
    // The stars of the floor are the sum over its guards, so 3, 2 and 1 make 6. A tier depends on
    // this sum and not on any single guard.
    const int32_t stars = SumOf(InfiniteTowerDataCenter::State().climbInfo->passStarList);
    starCount->SetText(TextOf("Tower_FloorStars", stars));
    for (size_t i = 0; i < tiers.size(); ++i) {
      const int32_t tier = static_cast<int32_t>(i) + 1;
      // The rewards of a tier are stored in a guard's row: those of tier 2 are the layer rewards
      // in the row of guard 2 at the hardest difficulty. Whether that guard has been beaten plays
      // no part.
      const auto row = StageOf(floor, tier, kHardest);  // its guard's number is the tier's
      if (!row) return;
      // Each tier needs kStarsForTier stars more than the one before, so tier 2 takes twice that
      // number. Having exactly enough counts as reached.
      tiers[i]->SetData(*row, stars >= tier * kStarsForTier);
    }
  }

 private:
  Field<UILabel> starCount{"starCount"};
  Field<std::vector<Ref<TowerTierCtrl>>> tiers{"tiers"};
};

const ComponentClass<TowerDifficultyCtrl> kDifficultyClass;
const ComponentClass<TowerTierCtrl> kTierClass;
const PanelClass<InfiniteTowerChooseDifficultyPanel,
                 &InfiniteTowerChooseDifficultyPanel::OnChallengeBtnClicked,
                 &InfiniteTowerChooseDifficultyPanel::OnEmbattleBtnClicked>
    kDifficultyPanel(panels::InfiniteTowerChooseDifficultyPanel);
const PanelClass<InfiniteTowerAwardsPreviewPanel> kPreviewPanel(panels::InfiniteTowerAwardsPreviewPanel);
const PanelSample kDifficultySample(panels::InfiniteTowerChooseDifficultyPanel,
                                    {.player = "veteran",
                                     .before = InfiniteTowerDataCenter::RequirestSeverData,
                                     .args = [] {
                                       // The arguments are worked out in a function because the
                                       // sample is built at program start, when no floor is
                                       // loaded. Their order has to match OnOpen: first the floor,
                                       // then the guard.
                                       return Args{InfiniteTowerDataCenter::State().floorInfo->steps,
                                                   InfiniteTowerDataCenter::State().climbInfo->pass};
                                     }});
const PanelSample kPreviewSample(panels::InfiniteTowerAwardsPreviewPanel,
                                 {.player = "veteran",
                                  .before = InfiniteTowerDataCenter::RequirestSeverData,
                                  .args = [] {
                                    // The floor alone, as this panel reads the stars from the
                                    // climb itself.
                                    return Args{InfiniteTowerDataCenter::State().floorInfo->steps};
                                  }});

}  // namespace
}  // namespace game::infinite_tower
