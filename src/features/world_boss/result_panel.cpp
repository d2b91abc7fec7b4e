#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "data/world_boss/world_boss_data_center.h"
#include "engine/format.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/results/public/first_look.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WorldBossResultPanel.h"
#include "protocol/worldboss.h"
#include "widgets/items/award_grid.h"

namespace game::world_boss {
namespace {

// What a fight against the boss has done. It is the end of the replay's scene, so every way out leaves that.
class WorldBossResultPanel : public PanelOf<panels::WorldBossResultPanel> {
 public:
  void OnOpen() override {
    first_look_.Begin();
    const auto result = WorldBossDataCenter::TakeResult();
    if (!result) return;
    thisTimeDmgLbl->SetText(Format("{0:N0}", result->finalHurt));
    totalDmgLbl->SetText(Format("{0:N0}", result->totalHurt));
    rankLbl->SetText(Join(result->rank));
    grid->ShowAwards(result->rewardList);
  }
  void CloseClick() override {
    if (first_look_.IsOver()) LeaveFight();
  }
  void OnContinueClick() { LeaveFight(); }

 private:
  Field<UILabel> thisTimeDmgLbl{"thisTimeDmgLbl"}, totalDmgLbl{"totalDmgLbl"}, rankLbl{"rankLbl"};
  Field<AwardGridCtrl> grid{"grid"};
  results::FirstLook first_look_;
};

const PanelClass<WorldBossResultPanel, &WorldBossResultPanel::OnContinueClick> kResultPanel(
    panels::WorldBossResultPanel);
const PanelSample kResultSample(panels::WorldBossResultPanel, {.before = [] {
                                  const auto result = MakeShared<GC_Boss_battle_reward_Msg>();
                                  result->finalHurt = 48'210;
                                  result->totalHurt = 131'560;
                                  result->rank = 12;
                                  Rewards won;
                                  won.emplace_back(EItemType::Silver, 0, 12'000);
                                  won.emplace_back(EItemType::Diamond, 0, 30);
                                  result->rewardList = won.ToRewardData();
                                  WorldBossDataCenter::KeepResult(result);
                                }});

}  // namespace
}  // namespace game::world_boss
