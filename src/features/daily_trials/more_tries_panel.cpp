/*
 * Decides on opening whether one more try can be sold for the trial type it is given, and shows
 * one of two faces. MoreTries answers that question and also sets the price on the confirm button.
 * Any other answer becomes a line of advice above the middle button. A confirmed purchase goes to
 * the server with the type kept from opening, and only if the cost shown on the button can be met.
 */
#include "data/charge/charge_data_center.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/items/cost.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/daily_trials/trial_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIDailyBuyChallege.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "widgets/items/price.h"

namespace game::daily_trials {
namespace {

// Sells one more try, or tells what would bring one.
class UIDailyByChallege : public PanelOf<panels::UIDailyBuyChallege> {
 public:
  void OnOpen(int32_t type) override {
    type_ = type;
    const MoreTries tries = MoreTries::Of(type);
    const bool offered = tries.Asked() == MoreTries::Answer::Offer;
    message->SetText(offered ? TextOf("DialyBuyChallegeNoticeRight") : Advice(tries.Asked()));
    confirmBtn->node().SetActive(offered);
    confirmBtn->Show({EItemType::Diamond, 0, tries.Price()});
    middleBtn->SetActive(!offered);
  }

  void OnOkClick() {
    // Copied out before the panel closes, so the check below does not read the button. If the
    // check fails, nothing is sent, yet the panel is closed all the same.
    const Cost cost = confirmBtn->cost();
    ClosePanel();
    if (cost.Check()) WarDailyCGMessage::CG_WarDaily_Buy(1, type_, true);
  }

 private:
  static std::string Advice(MoreTries::Answer answer) {
    using enum MoreTries::Answer;
    if (answer == SeeCard) return TextOf("monthlyCardTips4", ChargeDataCenter::ExtraTriesWithCard());
    for (const VipPrivilegeTemplateVO& row : VipPrivilegeTemplateVODataCenter::All()) {
      // The first row in table order that grants purchases supplies both numbers. NoneLeft matches
      // no row and falls through to the last text, as does SeeVip when no level grants any.
      if (answer == SeeVip && row.buyDailyInstance > 0)
        return TextOf("monthlyCardTips5", row.buyDailyInstance, row.vipLv);
    }
    return TextOf("DailyTrials_AllBought");
  }

  Field<UILabel> message{"message"};
  Field<PriceCtrl> confirmBtn{"confirmBtn"};
  Field<Node> middleBtn{"middleBtn"};
  int32_t type_ = 0;
};

const PanelClass<UIDailyByChallege, &UIDailyByChallege::OnOkClick> kMoreTriesPanel(
    panels::UIDailyBuyChallege);
const PanelSample kMoreTriesSample(panels::UIDailyBuyChallege,
                                   {.player = "veteran",
                                    .before = [] { WarDailyCGMessage::CG_WarDaily_ChallengeTimes(1); },
                                    .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::daily_trials
