/*
 * Sells offers for reached levels against points, and in a second panel congratulates on a level
 * and leads on to the recharge. In the first, Redraw picks the table rows up to the reached level
 * and hands them to the grid, whose cells draw one offer each. A cell compares price and points
 * itself, and a tap on it either sends the request or opens the recharge panel. The second panel
 * takes the row of the current level and chooses its look by showLvRecommend. Neither panel stores
 * any of this: each redraw reads role, activity state and tables again.
 */
#include "data/activities/level_offers.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/dots/dots.h"
#include "data/go_to.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/LevelPreferentialData.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationLevelPreferentialPanel.h"
#include "panels/OperationLevelRecommendedPanel.h"
#include "protocol/role.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "tables/rows/offers.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::offers {
namespace {

// The recharge buttons of both panels and the cells all come through here, so the check whether
// the function is open stands in one place.
void OpenRecharge() {
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Recharge)) GoTo("City/RechargePanel");
}

// What one level offers, and for how many points.
class UIOperationLevelPreferentialItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // The row that the grid gave to this cell. OnBtnClick reads it in the same way, so a tap is
    // for the offer that is drawn.
    const auto offer = Data<LevelRecommendTemplateVO>();
    level->SetText(TextOf("LevelOffers_Level", offer->level));
    iconCtrl->SetInfo(offer->itemID, offer->itemType, offer->itemNum);
    const std::string price = TextOf("Id_Op_LvPref_Button", offer->value);
    const bool is_open = LevelOffers::IsLevelPreferentialItemAvaliable(offer->level);
    // For a price of 50, an open offer is coloured at 30 points and plain from 50 points on. A
    // closed one is plain whatever the points, since its button is disabled anyway.
    button->label->SetText(!is_open || CanPay(*offer) ? price : MUtils::Colored(palette::kLack, price));
    // Too few points don't disable the button, because the tap is then the way to the recharge.
    button->SetIsEnabled(is_open);
  }
  void OnBtnClick() {
    const auto offer = Data<LevelRecommendTemplateVO>();
    // Compared again at the tap, as the points may have changed since the cell was drawn.
    if (!CanPay(*offer)) return OpenRecharge();
    // The offer is named by its level. No points are taken off here; the display changes with the
    // data that the panel watches.
    RoleCGMessage::CG_Reward_Level_Preferential(offer->level, true);
  }

 private:
  static bool CanPay(const LevelRecommendTemplateVO& offer) {
    return RoleDataCenter::Resources().lvPreferential >= offer.value;
  }

  Field<UILabel> level{"level"};
  Field<UIIconCtrl> iconCtrl{"icon"};
  Field<UIButton3> button{"exchange"};
};
const ComponentClass<UIOperationLevelPreferentialItem, &UIOperationLevelPreferentialItem::OnBtnClick>
    kOfferCell;

// One offer for each level that was reached, for a limited time. It costs points that come with purchases.
class UIOperationLevelPreferentialPanel : public PanelOf<panels::OperationLevelPreferentialPanel> {
 public:
  void OnOpen() override {
    // The points are read from the role, the end time and the reached level from the activity
    // state, so news of either has to redraw.
    Watch({EmDataType::PLAYERINFO, EmDataType::LevelPreferentialData},
          &UIOperationLevelPreferentialPanel::Redraw);
  }
  void OnRechargeBtn() { OpenRecharge(); }

 private:
  void Redraw() {
    activities::CloseAtEnd(*uiCountDownTimer, ActivityStore::State().preferentialTime.End());
    // Holds pointers to the table's rows. The loop must therefore take each row by reference, as a
    // pointer to a copy would dangle after its turn.
    std::vector<Ptr<const LevelRecommendTemplateVO>> offers;
    for (const LevelRecommendTemplateVO& offer : LevelRecommendTemplateVODataCenter::All()) {
      // With preferentialLv at 20 and rows for 10, 20 and 30, the first two are listed.
      if (offer.level <= ActivityStore::State().preferentialLv) offers.emplace_back(&offer);
    }
    uiItemList->SetInfoList(offers, sample);
    labelJiFen->SetText(TextOf("LevelOffers_Points", RoleDataCenter::Resources().lvPreferential));
  }

  Field<UILabel> labelJiFen{"points"};
  Field<UICountDownTimer> uiCountDownTimer{"timeLeft"};
  Field<UISuperGrid> uiItemList{"offerGrid"};
  Field<UIOperationLevelPreferentialItem> sample{"offer"};
};
const PanelClass<UIOperationLevelPreferentialPanel, &UIOperationLevelPreferentialPanel::OnRechargeBtn>
    kPreferentialPanel(panels::OperationLevelPreferentialPanel);
// The panel sends no request of its own when it opens, so the sample sends it beforehand.
const PanelSample kPreferentialSample(panels::OperationLevelPreferentialPanel,
                                      {.player = "reveller",
                                       .before = [] { RoleCGMessage::CG_Show_Level_Preferential(); }});

// Congratulates on a level, and tells what a purchase would bring now.
class UIOperationLevelRecommendedPanel : public PanelOf<panels::OperationLevelRecommendedPanel> {
 public:
  void OnOpen() override {
    // Opening the panel is enough to clear the dot, whether or not the player goes on to recharge.
    SetDot(EmRedPointType::LevelRecommend, 0);
    Watch(EmDataType::PLAYERINFO, &UIOperationLevelRecommendedPanel::Redraw);
  }
  void OnRechargeBtn() { OpenRecharge(); }

 private:
  void Redraw() {
    const int32_t level = RoleDataCenter::GetLevel();
    // Read at each redraw, so a level gained while the panel is open brings up that level's row. A
    // level without a row is logged and closes the panel before anything is drawn.
    const auto row = LevelRecommendTemplateVODataCenter::GetTemplateVO(level, false);
    if (!row) {
      LogError("level ", level, " has no recommendation");
      return ClosePanel();
    }
    const int32_t state = ActivityStore::State().showLvRecommend;
    // There are three looks. LvRecommend_Already changes the title, empties the hint and hides the
    // button; LvRecommend_Cannot shows the button enabled; any other state shows it disabled.
    const bool taken = state == LevelOffers::LvRecommend_Already;
    labelLevel->SetText(TextOf(taken ? "LevelAdvice_Taken" : "Id_Op_LvRec_Congra", level));
    labelRechargeTip->SetText(taken ? "" : TextOf("Id_Op_LvRec_Recharge_Tip", row->chargeID));
    // The rewards are shown in each state, also once they have been taken.
    awards->ShowAwards(Rewards(row->rewards()).ToRewardData());
    buttonRecharge->SetIsEnabled(state == LevelOffers::LvRecommend_Cannot);
    buttonRecharge->node().SetActive(!taken);
  }

  Field<UILabel> labelLevel{"level"};
  Field<UILabel> labelRechargeTip{"hint"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UIButton3> buttonRecharge{"recharge"};
};
const PanelClass<UIOperationLevelRecommendedPanel, &UIOperationLevelRecommendedPanel::OnRechargeBtn>
    kRecommendedPanel(panels::OperationLevelRecommendedPanel);
const PanelSample kRecommendedSample(panels::OperationLevelRecommendedPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
