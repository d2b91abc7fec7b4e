/*
 * Shows how a fight for a fort ended, with its loot and the fort's morale rolling down from the
 * old value to the new. OnOpen fills the texts and leaves shown_ above until_; OnUpdate then
 * lowers shown_ step by step until the two meet. Without a report there is only the title and the
 * sound, taken from the result in the PvP state. A click to close counts only once first_look_ is
 * over, while the continue button leaves at once.
 */
#include "data/pvp/fight.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/cross_alliance/war_actions.h"
#include "features/results/public/first_look.h"
#include "framework/anim/number_effect.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceBattleJiesuanPanel.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::cross_alliance {
namespace {

// What a fight for a fort has changed. It is the end of the fight's scene, so every way out leaves that.
class UIcrossAllianceResultPanel : public PanelOf<panels::UICrossAllianceBattleJiesuanPanel> {
 public:
  void OnOpen(Shared<CrossMineReportData> report) override {
    first_look_.Begin();
    // Reset before the early return below. Without a report, values left from an earlier opening
    // would otherwise keep OnUpdate rolling.
    shown_ = until_ = 0;
    morale_part_->SetActive(report != nullptr);
    const bool won = report ? report->isWin == 1 : PvpDataCenter::State().result == 1;
    const bool defended = report && report->reportType == kDefence;
    // A lost defence is not yet a lost fort: only when isHold is not 1 has the fort fallen too.
    const bool overrun = defended && !won && report->isHold != 1;
    AudioMgr::PlayOutcome(won);
    // The order counts. An overrun fort is also a lost fight, so testing for defeat first would
    // make crossAlliance154 unreachable.
    title_->SetText(TextOf(overrun    ? "crossAlliance154"
                           : !won     ? "crossAlliance152"
                           : defended ? "crossAlliance153"
                                      : "crossAlliance151"));
    part::ShowText(loot_, {""});
    part::ShowText(outcome_, {""});
    if (!report) return;
    const auto loot = LootOf(*report);
    part::ShowText(outcome_, {TextOf(OutcomeKey(loot, won, defended))});
    if (loot) part::ShowText(loot_, {loot->Text()});
    part::ShowText(change_, {report->lossMorale > 0 ? TextOf("crossAlliance47", report->lossMorale) : ""});
    until_ = report->nowMorale;
    // The old morale is not in the report and is worked back: 45 left after a loss of 30 starts
    // the roll at 75 and ends it at 45.
    shown_ = report->nowMorale + report->lossMorale;
    ShowMorale(*morale_, *caption_, shown_);
    morale_icon_->SetImage(War::Constants().moraleIcon);
  }

  void OnUpdate() override {
    if (shown_ <= until_) return;
    // The cast cuts off any fraction: with until_ at 45, a step to 45.6 becomes 45 and the roll
    // ends.
    shown_ = static_cast<int32_t>(RollStep(shown_, until_));
    ShowMorale(*morale_, *caption_, shown_);
  }

  void CloseClick() override {
    if (first_look_.IsOver()) LeaveFight();
  }
  void OnContinueClick() { LeaveFight(); }

 private:
  static std::string_view OutcomeKey(const std::optional<Loot>& loot, bool won, bool defended) {
    if (!loot) return defended ? "crossAlliance45" : "crossAlliance42";  // it stays with its holder
    // Loot that was not taken is told in the same way to winner and loser; only a taken fort needs
    // the two sides apart.
    if (!loot->taken) return "crossAlliance43";
    return won ? "crossAlliance44" : "crossAlliance46";
  }

  int32_t shown_ = 0, until_ = 0;  // morale
  Field<UILabel> title_{"title"}, outcome_{"outcome"}, loot_{"loot"}, change_{"change"}, caption_{"caption"};
  Field<Node> morale_part_{"moralePart"};
  Field<UIProgressBar> morale_{"progress"};
  Field<UIImageCtrl> morale_icon_{"moraleIcon"};
  results::FirstLook first_look_;
};

const PanelClass<UIcrossAllianceResultPanel, &UIcrossAllianceResultPanel::OnContinueClick> kResultPanel(
    panels::UICrossAllianceBattleJiesuanPanel);
const PanelSample kResultSample(panels::UICrossAllianceBattleJiesuanPanel, {.args = [] {
                                  const auto report = MakeShared<CrossMineReportData>();
                                  report->isWin = report->isHold = 1;
                                  report->lossMorale = 44;
                                  report->lootBoxNum = 2;
                                  // The list is used without being made first, so it relies on a
                                  // new report bringing an empty one along.
                                  const auto supplies =
                                      report->lootRewardList->emplace_back(MakeShared<RewardData>());
                                  supplies->rewardKind = static_cast<int32_t>(EItemType::CrossAllianceRes);
                                  supplies->rewardCount = 420;
                                  return Args{report};
                                }});

}  // namespace
}  // namespace game::cross_alliance
