/*
 * Handles a limited offer that is completed by a purchase: a panel with its rewards and buttons,
 * and a small countdown at its button in the city. Both read the same shared offer from the charge
 * data and draw themselves again when news of it arrives. The panel's buttons lead to the recharge
 * screen or send the claim. The claim changes nothing here by itself: the panel shows the rewards
 * and the new status when the answer comes.
 */
#include "data/charge/charge_data_center.h"
#include "data/go_to.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/role/city_buttons.h"
#include "data_types/BESTSELLINFO.h"
#include "data_types/BESTSELLREWARD.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/BestSellPanel.h"
#include "panels/UIRechargePanel.h"
#include "protocol/charge.h"
#include "shell/texts.h"
#include "tables/rows/small_events.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/count_down_timer.h"

namespace game::small_events {
namespace {

// Starts at 1, which leaves 0 for the case that there is no offer.
enum Status : int32_t { kRuns = 1, kCompleted, kTaken };  // of the offer

// Null as long as no offer has come, so callers check it before they read a field.
Shared<GC_Get_SeckillCharge_Msg> Offer() { return ChargeDataCenter::State().bestSellData; }
Deadline End() { return ChargeDataCenter::GetBestSellEnd(); }

// One purchase completes the offer, and its rewards are taken once.
class UIBestSellPanel : public PanelOf<panels::BestSellPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::BESTSELLINFO, &UIBestSellPanel::ShowBestSellInfo);
    Listen(EmDataType::BESTSELLREWARD, &UIBestSellPanel::ShowBestSellReward);
    AskWith(&UIBestSellPanel::Ask);
  }
  void OnBtnChargeClicked() { GoTo(panels::UIRechargePanel); }
  void OnBtnGetRewardClicked() { ChargeCGMessage::CG_Get_SeckillReward(true); }

 private:
  void Ask() { ChargeCGMessage::CG_Open_Charge(false); }
  static Ptr<const SaleList> Row() {
    const auto offer = Offer();
    // An id of 0 or less means that no row belongs to the offer, and the table isn't asked then.
    return offer && offer->seckillid > 0 ? SaleListDataCenter::GetTemplateVO(offer->seckillid, true)
                                         : nullptr;
  }
  static AwardList CreateRewardList() {
    const auto row = Row();
    // Without a row the list is empty, so callers need no check of their own.
    return (row ? Rewards(row->rewards()) : Rewards()).ToRewardData();
  }

  void ShowBestSellInfo() {
    const Deadline end = End();
    const int32_t status = Offer() ? Offer()->status : 0;
    time->SetActive(!end.Passed() && status != kTaken);
    activities::ShowTimeLeft(*countDown, end.End());
    // Buying needs a running offer with time left, but a completed one can be claimed even after
    // the end. With status 1 and the time passed, neither button shows and btnClose takes their
    // place. The same happens with status 3, or with no offer.
    btnCharge->SetActive(status == kRuns && !end.Passed());
    about->SetActive(btnCharge->IsActive());
    btnGetReward->SetActive(status == kCompleted);
    // Reads the two buttons back, so it has to come after both are set.
    btnClose->SetActive(!btnCharge->IsActive() && !btnGetReward->IsActive());
    if (const auto row = Row()) {
      worth->SetText(TextOf("BestSell_GetOwn_Worth", row->chargeAward));
      // A priceID of 0 or less gives an empty text, which also clears that of an earlier offer.
      part::ShowText(extra, {row->priceID > 0 ? TextOf("BestSell_Extra_Worth", row->priceID) : ""});
    }
    awards->ShowAwards(CreateRewardList());
  }
  void ShowBestSellReward() {
    CommonRewardPanel::Show(CreateRewardList());
    ShowBestSellInfo();
  }

  Field<UILabel> worth{"worth"};
  Field<UILabel> extra{"extra"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> time{"time"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<Node> about{"about"};
  Field<Node> btnCharge{"btnCharge"};
  Field<Node> btnGetReward{"btnGetReward"};
  Field<Node> btnClose{"btnClose"};
};

// What is left of the offer, at its button in the city.
class UIBestSellCtrl : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::BESTSELLINFO, &UIBestSellCtrl::ShowBestSellInfo); }

 private:
  void ShowBestSellInfo() {
    const bool runs = ChargeDataCenter::IsFitToShowBestSellOpen();
    countDown->node().SetActive(runs);
    // The offer is read only if runs is true. The order of the two conditions matters, since Offer
    // can be null.
    rewardDot->SetActive(runs && Offer()->status == kCompleted);
    if (!runs) return;
    // When the time is up, the buttons of the city are set anew.
    activities::ShowTimeLeft(*countDown, End().End(), ResetCityButtons);
  }

  Field<UICountDownTimer> countDown{"countDown"};
  Field<Node> rewardDot{"rewardDot"};
};

const ComponentClass<UIBestSellCtrl> kCityWidget;
const PanelClass<UIBestSellPanel, &UIBestSellPanel::OnBtnChargeClicked,
                 &UIBestSellPanel::OnBtnGetRewardClicked>
    kBargainPanel(panels::BestSellPanel);
const PanelSample kBargainSample(panels::BestSellPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::small_events
