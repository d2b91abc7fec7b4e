/*
 * Shows the reward for a first purchase in one of two panels, which share the gift and the
 * purchase record in ChargeDataCenter. The first panel sells a certain product; once it is bought,
 * the same button claims the gifts of the following days. The second panel only shows the gift,
 * sends the player to the recharge panel and closes when a purchase is on record. Both redraw on
 * FIRST_RECHARGE_DATA, so a purchase or claim shows up through the changed record and not through
 * the click itself.
 */
#include "data/go_to.h"
#include "data/items/item_helpers.h"
#include "data/role/role_screens.h"
#include "data_types/FIRST_RECHARGE_DATA.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/charge/public/sales.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FirstChargePanel.h"
#include "panels/FirstRechargeGiftPanel.h"
#include "panels/UIRechargePanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/heroes.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/stage/hero_theatre.h"

namespace game::charge {
namespace {

// Can be null, so callers check it or rely on IsBought, which counts a null record as not bought.
const Shared<GC_Charge_First_By_Day_Msg>& DayRecord() {
  return ChargeDataCenter::State().firstRechargeDayInfo;
}
bool IsBought() { return DayRecord() && DayRecord()->chargeFirst != 0; }

// What comes with a first purchase.
Rewards FirstGift() {
  // The constants name an item, and that item's useID is unpacked into the rewards. Without a row
  // for it the gift is empty.
  const auto pack =
      ItemTemplateVODataCenter::GetTemplateVO(StaticDataCenter::GetConstVO()->firstRecharge, true);
  return pack ? Rewards(MUtils::MakeGiftTemplateVoToRewardDataList(pack->useID)) : Rewards();
}

// A first purchase at a good price, and gifts on the days after it.
class UINewFirstChargePanel : public PanelOf<panels::FirstChargePanel> {
 public:
  void OnOpen() override {
    const Rewards rewards = FirstGift();
    firstChargeReward->ShowAwards(rewards.ToRewardData());
    // Just the first reward can put a hero on stage, so the order within the pack matters.
    if (!rewards.empty()) ShowHero(rewards.front());
    dailyReward->ShowAwards(Rewards(Offer().rewards()).ToRewardData());
    discount->SetText(TextOf("firstCharge_Discount", Offer().discount));
    Watch(EmDataType::FIRST_RECHARGE_DATA, &UINewFirstChargePanel::UpdateFirstChargeData);
  }

  void OnClickRechargeBtn() {
    // After the purchase the button claims. ShowDays enables it only while a gift waits, so the
    // request isn't checked again here.
    if (IsBought()) return ChargeCGMessage::CG_Charge_First_Draw(true);
    Buy(Product());
  }

 private:
  static const firstChargeConsTemplateVO& Offer() {
    // The result is dereferenced at once, so the table must hold row 1.
    return *firstChargeConsTemplateVODataCenter::GetTemplateVO(1, true);
  }
  static ChargeDataCenter::Product Product() {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(Offer().statusID);
  }

  void ShowHero(const Amount& reward) {
    // The kind is tested before the lookup, because an id of another kind could match a hero by
    // chance.
    const auto hero =
        EItemType{reward.kind} == EItemType::Hero ? StaticDataCenter::GetHeroTemplate(reward.id) : nullptr;
    theatre->node().SetActive(hero != nullptr);
    if (hero) theatre->Show(*hero);
  }

  void UpdateFirstChargeData() {
    const bool bought = IsBought();
    giftTaken->SetActive(bought);
    discountPlate->SetActive(!bought);
    endsIn->SetActive(!bought);
    // ShowDays reads the record without a check; IsBought has just proved that there is one.
    bought ? ShowDays() : ShowOffer();
  }
  void ShowOffer() {
    // Without a record there is no end time to count down to, but the offer itself can still be
    // shown.
    if (DayRecord())
      activities::ShowTimeLeft(*countDown, DayRecord()->surplusTime,
                               {this, &UINewFirstChargePanel::endTimer});
    dayTaken->SetActive(false);
    dailyAbout->SetText(TextOf("firstCharge4"));
    const auto product = Product();
    vip->SetText(TextOf("firstCharge5", product ? product->getVIPExp : 0));
    recharge->label->SetText(PriceOf(product));
    // A missing product gives 0 VIP experience and a disabled button, so there is nothing to buy
    // by mistake.
    recharge->SetIsEnabled(product != nullptr);
  }
  void ShowDays() {
    const int32_t days = DayRecord()->days, all_days = Offer().claimTimes;
    constexpr int32_t kClaimable = 1;
    // A gift can be claimed only within the allowed days and with status 1. With 7 claim times,
    // day 3 and status 1 enable the button; day 8 doesn't, whatever the status.
    const bool waits = days <= all_days && DayRecord()->status == kClaimable;
    dayTaken->SetActive(!waits);
    // The day is capped, so day 8 of 7 still reads as 7 of 7.
    dailyAbout->SetText(TextOf("firstCharge9", std::min(days, all_days), all_days));
    // The tip that today's gift is taken appears only if more days follow; on the last day and
    // later the usual text stays.
    vip->SetText(TextOf(waits || days >= all_days ? "firstCharge10" : "OperationActivity_DailyGiftGotTip"));
    recharge->label->SetText(TextOf("firstCharge11"));
    recharge->SetIsEnabled(waits);
  }
  // Runs when the countdown of the unsold offer ends. The main city is told too, since its top
  // buttons include this function.
  void endTimer() {
    activities::LeaveEnded(*this);
    ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::FisrtRecharge);
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<AwardGridCtrl> firstChargeReward{"firstChargeReward"};
  Field<Node> giftTaken{"giftTaken"};
  Field<AwardGridCtrl> dailyReward{"dailyReward"};
  Field<Node> dayTaken{"dayTaken"};
  Field<UILabel> dailyAbout{"dailyAbout"};
  Field<Node> discountPlate{"discountPlate"};
  Field<UILabel> discount{"discount"};
  Field<Node> endsIn{"endsIn"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UILabel> vip{"vip"};
  Field<UIButton3> recharge{"recharge"};
};
const PanelClass<UINewFirstChargePanel, &UINewFirstChargePanel::OnClickRechargeBtn> kFirstPurchasePanel(
    panels::FirstChargePanel);

// An edition without that product gives the same to whoever buys any gems.
class UIFirstRechargePanel : public PanelOf<panels::FirstRechargeGiftPanel> {
 public:
  void OnOpen() override {
    gift->ShowAwards(FirstGift().ToRewardData());
    Watch(EmDataType::FIRST_RECHARGE_DATA, &UIFirstRechargePanel::UpdateFirstRechargeInfo);
  }
  void OnGotoRechargePanelClick() {
    ClosePanel();
    GoTo(panels::UIRechargePanel);
  }

 private:
  void UpdateFirstRechargeInfo() {
    // Closes the panel as soon as the record shows a purchase, wherever it was made.
    if (IsBought()) ClosePanel();
  }

  Field<AwardGridCtrl> gift{"gift"};
};
const PanelClass<UIFirstRechargePanel, &UIFirstRechargePanel::OnGotoRechargePanelClick> kGiftPanel(
    panels::FirstRechargeGiftPanel);

}  // namespace
}  // namespace game::charge
