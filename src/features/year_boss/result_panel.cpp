/*
 * Shows the damage and the winnings of a fight against the year's boss as soon as it opens, with
 * no steps to skip. OnOpen reads the kept result once and asks the server for fresh data on the
 * event. From here the player either watches the fight again, which keeps the result, or goes on,
 * which drops it.
 */
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "data/pvp/replay_scene.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "engine/format.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/results/public/first_look.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationHitPlannnerResultPanel.h"
#include "shell/audio_manager.h"
#include "shell/screen_slot.h"
#include "widgets/items/award_grid.h"

namespace game::year_boss {
namespace {

// What a fight has brought, and the next one. The result is kept until the player goes, since he may watch
// the fight again.
class UIHitPlannnerResultPanel : public PanelOf<panels::OperationHitPlannnerResultPanel> {
 public:
  void OnOpen() override {
    first_look_.Begin();
    AudioMgr::PlayOutcome(/*won=*/true);
    if (const auto result = HitPlannnerDataCenter::State().result) {
      damage->SetText(Format("{0:N0}", result->hurt));
      Rewards won;
      // An amount of 0 adds no entry, so the grid shows only what was won. The result's gold is
      // shown as silver.
      if (result->gold > 0) won.emplace_back(EItemType::Silver, 0, result->gold);
      if (result->diamond > 0) won.emplace_back(EItemType::Diamond, 0, result->diamond);
      awards->ShowAwards(won.ToRewardData());
    }
    ActivityCGMessage::CG_Show_Year_World_Boss_Data(true);  // how many fights are left
  }
  void CloseClick() override {
    // A click to close does nothing until the first look is over, which guards against leaving
    // before the result has been seen.
    if (first_look_.IsOver()) OnContinueClick();
  }
  void OnContinueClick() {
    HitPlannnerDataCenter::ForgetResult();
    LeaveFight();
  }
  void OnBtnReplayClicked() {
    // The result is not forgotten here, so the panel can show it again after the replay.
    ClosePanel();
    ScreenSlot<PvpReplayScene>::Call(&PvpReplayScene::Replay);
  }

 private:
  Field<UILabel> damage{"damage"};
  Field<AwardGridCtrl> awards{"awards"};
  results::FirstLook first_look_;
};

const PanelClass<UIHitPlannnerResultPanel, &UIHitPlannnerResultPanel::OnContinueClick,
                 &UIHitPlannnerResultPanel::OnBtnReplayClicked>
    kResultPanel(panels::OperationHitPlannnerResultPanel);
// The result must be kept before the panel opens, because OnOpen does not watch for one that comes
// later.
const PanelSample kResultSample(panels::OperationHitPlannnerResultPanel,
                                {.player = "reveller", .before = [] {
                                   const auto result = MakeShared<GC_Fight_Year_World_Boss_Msg>();
                                   result->hurt = 26'430;
                                   result->gold = 18'000;
                                   result->diamond = 20;
                                   HitPlannnerDataCenter::KeepResult(result);
                                 }});

}  // namespace
}  // namespace game::year_boss
