/*
 * Sells an offer in two halves, with a possible wait that blocks the next purchase. The server's
 * answer lands in TakeOffer, which fills offer_ and wait_; a purchase lands in TakePurchase, which
 * updates buyNum, shows the rewards and asks for the offer again. Both end in Redraw, which
 * derives buttons, price and countdown from offer_, wait_ and waited_. When the countdown ends,
 * EndWait sets waited_ and redraws. From the opening to the first answer offer_ is null, so the
 * handlers that need it check it first.
 */
#include "data/charge/charge_data_center.h"
#include "data/items/reward_popup.h"
#include "data/mirror.h"
#include "data/system/system_data_center.h"
#include "data_types/HugeAwardArrive_Buy.h"
#include "data_types/HugeAwardArrive_ShowInfo.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationHugeAwardArrivePanel.h"
#include "protocol/activity.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"

namespace game::offers {
namespace {

// On odd days of the event the price is a surprise, which the end of a wait reveals.
bool IsPriceTold(int32_t day, bool waited) { return day % 2 == 0 || waited; }

// An offer that is bought twice, perhaps with a wait between.
class UIOperationActivityHugeAwardArrive : public PanelOf<panels::OperationHugeAwardArrivePanel> {
 public:
  void OnOpen() override {
    // Forgets the offer of an earlier opening; the content stays hidden until a new answer has
    // come.
    offer_ = nullptr;
    waited_ = false;
    content->SetActive(false);
    showAwardObj->Show(false);
    Listen(EmDataType::HugeAwardArrive_ShowInfo, &UIOperationActivityHugeAwardArrive::TakeOffer);
    Listen(EmDataType::HugeAwardArrive_Buy, &UIOperationActivityHugeAwardArrive::TakePurchase);
    AskWith(&UIOperationActivityHugeAwardArrive::AskDaily);
    activities::CloseWithEvent(*this, ActivityType::HUGEAWARD_ARRIVE);
  }
  void OnClose() override { secondEffect->Stop(); }

  void OnBuyBtnClick() {
    // Both halves are paid with the same product. Redraw settles by buyNum which button is
    // enabled.
    if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
  }
  void OnSecondAwardBtnClick() {
    if (!offer_) return;
    // The second half can be looked at only after the first was bought and the wait is over; until
    // then a tap brings a notice.
    if (offer_->buyNum == 0 || !wait_.Passed()) return Toast("HugeAwardArrive_SecondCanShow");
    showAwardGrid->ShowAwards(offer_->list2);
    showAwardObj->Show(true);
  }
  void OnCloseShowAwardClick() { showAwardObj->Show(false); }

 private:
  ChargeDataCenter::Product Product() const {
    return offer_ ? ChargeDataCenter::GetChargeTemplateVOByStatus(offer_->rechargeId) : nullptr;
  }
  // Each of the server's days has its own offer.
  void AskDaily() {
    ActivityCGMessage::CG_Show_Favorable_Data(true);
    // Drops a call that is still pending, so that asking again doesn't leave two of them running
    // side by side.
    CancelCall(&UIOperationActivityHugeAwardArrive::AskDaily);
    // The time left is in milliseconds and the delay in seconds: 90000 becomes 90.0. Each call
    // sets up the next one, so the panel goes on asking day after day while it is open.
    CallLater(&UIOperationActivityHugeAwardArrive::AskDaily,
              static_cast<double>(SystemDataCenter::dailyRefresh.ToAsk().Left()) / 1000);
  }

  // The old offer must be compared before it is replaced. waited_ survives only if day and buyNum
  // are both unchanged.
  void TakeOffer(const Shared<GC_Show_Favorable_Data_Msg>& offer) {
    // The answer that follows the end of a wait doesn't hide the price again.
    waited_ = waited_ && offer_ && offer_->day == offer->day && offer_->buyNum == offer->buyNum;
    offer_ = offer;
    // A negative lastTime stands for no wait, hence the empty Deadline.
    wait_ = offer->lastTime < 0 ? Deadline() : Deadline::In(offer->lastTime);
    Redraw();
  }
  // The rewards of both halves come with the second one.
  void TakePurchase(const Shared<GC_Buy_Favorable_Item_Msg>& bought) {
    if (!offer_) return;
    // Written into the held offer, so that the Redraw below moves on to the other half without
    // waiting for the new answer.
    offer_->buyNum = bought->buyNum;
    CommonRewardPanel::Clear();
    for (const auto& reward : ItemsOf(offer_->list1)) CommonRewardPanel::NewItem(reward);
    // buyNum already includes this purchase: at 1 the popup lists list1 alone, at 2 it lists list1
    // and list2.
    if (bought->buyNum > 1) {
      for (const auto& reward : ItemsOf(offer_->list2)) CommonRewardPanel::NewItem(reward);
    }
    if (const auto product = Product())
      CommonRewardPanel::NewItem(static_cast<int32_t>(EItemType::vipnumber), 0, product->getVIPExp);
    CommonRewardPanel::ShowList();
    ActivityCGMessage::CG_Show_Favorable_Data(false);
    Redraw();
  }
  void EndWait() {
    waited_ = true;
    Redraw();
  }

  void Redraw() {
    // Needs offer_: TakeOffer has just set it, TakePurchase returns without it, and EndWait comes
    // from a countdown that is started here.
    content->SetActive(true);
    // Once the wait is over and the product is known, buyNum 0 enables the first button, 1 the
    // second and 2 neither.
    const bool can_buy = wait_.Passed() && Product();
    firstBuyBtn->SetIsEnabled(can_buy && offer_->buyNum == 0);
    firstBuyBtn->label->SetText(TextOf(offer_->buyNum == 0 ? "GrandPrize_Buy" : "GrandPrize_Bought"));
    secondBuyBtn->SetIsEnabled(can_buy && offer_->buyNum == 1);
    secondBuyBtn->label->SetText(TextOf(offer_->buyNum > 1 ? "GrandPrize_Bought" : "GrandPrize_Buy"));
    // Plays from the first purchase on, even while the wait still keeps the second button
    // disabled.
    offer_->buyNum == 1 ? secondEffect->Play() : secondEffect->Stop();
    awardGrid->ShowAwards(offer_->list1);
    lblShowTip->SetText(Localization::Get(offer_->desc));
    const auto product = Product();
    const std::string price = product ? ChargeDataCenter::GetPriceWithMultilanguage(product->ID) : "0";
    // On day 3 the label shows a question mark until waited_ is set; on day 4 it shows the price
    // at once.
    lblBuyPrice->SetText(TextOf("NormalCharge{0}Money", IsPriceTold(offer_->day, waited_) ? price : "?"));
    waitRow->SetActive(!wait_.Passed());
    if (!wait_.Passed())
      activities::ShowTimeLeft(*activityCountTimer, wait_.End(),
                               {this, &UIOperationActivityHugeAwardArrive::EndWait});
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> activityCountTimer{"timeLeft"};
  Field<Node> waitRow{"wait"};
  Field<UIButton3> firstBuyBtn{"buyFirst"};
  Field<UIButton3> secondBuyBtn{"buySecond"};
  Field<UIParticleEffect> secondEffect{"secondEffect"};
  Field<AwardGridCtrl> awardGrid{"awards"};
  Field<InnerDialog> showAwardObj{"preview"};
  Field<AwardGridCtrl> showAwardGrid{"secondAwards"};
  Field<UILabel> lblBuyPrice{"price"};
  Field<UILabel> lblShowTip{"hint"};
  Shared<GC_Show_Favorable_Data_Msg> offer_;
  Deadline wait_;  // before the next purchase
  bool waited_ = false;
};
const PanelClass<UIOperationActivityHugeAwardArrive, &UIOperationActivityHugeAwardArrive::OnBuyBtnClick,
                 &UIOperationActivityHugeAwardArrive::OnSecondAwardBtnClick,
                 &UIOperationActivityHugeAwardArrive::OnCloseShowAwardClick>
    kPrizePanel(panels::OperationHugeAwardArrivePanel);
const PanelSample kPrizeSample(panels::OperationHugeAwardArrivePanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
