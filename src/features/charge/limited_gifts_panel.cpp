/*
 * Lists the gifts from LimitedGifts and sells them. On opening, the panel first asks for the gift
 * chains, then for the activities' data, and only then subscribes to changes, so that the first
 * RefreshUI sees a full list. RefreshUI remembers by status id what has been on sale since the
 * opening and filters the list with it. Each item draws itself from its gift and the product found
 * by the same status id, and checks end and limit again when clicked.
 */
#include <algorithm>
#include <set>

#include "core/common_define.h"
#include "data/activities/limited_offers.h"
#include "data/activities/operator_gifts.h"
#include "data/lists.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/GC_Gift_Chain_Msg.h"
#include "data_types/OperationActivityShowItemDetail_limitActivity.h"
#include "data_types/StaticDataOperationActivityShowItemDetail_limitActivity.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/charge/limited_gifts.h"
#include "features/charge/public/sales.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/OperationLimitActivityPanel.h"
#include "platform/analytics.h"
#include "protocol/send.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::charge {
namespace {

using enum EmLimitActivityType;

// The parts of `param` of the activities that have a title and a value of their own for each gift.
enum GiftParam : size_t { kTitle = 1, kValue, kCardAbout, kGiftParams = 5 };

// Needs both a fitting activity type and at least 5 parts in param; with fewer, the general name
// and the product's discount are used. The check also covers the reads of parts 1 to 3 in SetInfo.
bool HasOwnTitle(const LimitActivityData& gift) {
  const ActivityType type{gift.activityId};
  const bool can_have = type == ActivityType::BARGAINPRICE_GIFT ||
                        type == ActivityType::NEWBARGAINPRICE_GIFT || type == ActivityType::SMALLMONTHCARD;
  return can_have && ProgressParts(gift.activityBean->param, '|').size() >= kGiftParams;
}

// A gift, what it costs, and how long and how often it can still be bought.
class LimitActivityItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto gift = Data<LimitActivityData>();
    // Can be null: the item then shows no VIP experience, and no value either unless its param
    // brings one.
    const auto product = ChargeDataCenter::GetChargeTemplateVOByStatus(StatusOf(*gift));
    const ProgressParts param(gift->activityBean->param, '|');
    const bool own_title = HasOwnTitle(*gift);
    const bool is_card = gift->limitActivityType == SmallMonthCard;
    title->SetText(own_title ? Localization::Get(param.Text(kTitle))
                             : Format(Localization::Get(gift->activityName), gift->openlevel));
    part::ShowText(
        cardAbout,
        {is_card && own_title ? TextOf("LimitActivity_smallMonthCardDes", param.Int(kCardAbout)) : ""});
    // A value in param goes before the product's discount, and 0 hides the plate.
    ShowValue(own_title ? param.Int(kValue) : product ? product->discount : 0);
    picture->SetTexture(gift->activityImageId);
    Rewards rewards(gift->activityBean->itemRewardList);
    // VIP experience isn't among the gift's rewards, so it is added as a last award for display.
    if (product) rewards.emplace_back(EItemType::vipnumber, 0, product->getVIPExp);
    awards->ShowAwards(rewards.ToRewardData());
    // Shows what remains: a limit of 5 with 2 bought gives 3. Gifts without a limit get an empty
    // text.
    part::ShowText(
        left,
        {gift->limitBuyTimes ? TextOf("LimitedTimeGift_Limit", gift->limitTimes - gift->buyTimes) : ""});
    buy->label->SetText(PriceOf(product));
    // Kept in the item, since OnClickGo asks it again at the time of the click.
    end_ = Deadline::At(gift->surplusTime);
    buy->SetIsEnabled(!end_.Passed() && !IsSoldOut(*gift));
    time->SetActive(!end_.Passed());
    // An item stays listed when its time runs out, so the timer has to disable its button.
    activities::ShowTimeLeft(*countDown, gift->surplusTime, {this, [this] { buy->BeDisabled(); }});
    // The publisher counts who has seen some of the gifts.
    if (const int32_t spot = CommonDefine::GetTalvikLogSpot(gift->activityId))
      Analytics::Get().SendAnalyticsEvt(PublisherEvent{spot});
  }

  void OnClickGo() {
    const auto gift = Data<LimitActivityData>();
    // The end is checked before the limit, so a gift that is both over and sold out gives the
    // message about time.
    if (end_.Passed()) return Toast("LimitActivity_OutTime");
    if (IsSoldOut(*gift)) return Toast("LimitActivity_BuyEnough");
    Buy(ChargeDataCenter::GetChargeTemplateVOByStatus(StatusOf(*gift)));
  }

 private:
  void ShowValue(int32_t ten_thousandths) {
    // Whole multiples only: with a chance of 10000, 50000 gives 5, 15000 gives 1, and 9999 gives
    // 0, which hides the plate. The max keeps a chance of 0 from dividing by zero.
    const int32_t times = ten_thousandths / std::max(StaticDataCenter::GetConstVO()->chance, 1);
    valuePlate->SetActive(times > 0);
    value->SetText(TextOf("LimitActivityPanel_CostPerformance", times));
  }

  Field<UITextureCtrl> picture{"picture"};
  Field<UILabel> title{"title"};
  Field<UILabel> cardAbout{"cardAbout"};
  Field<Node> valuePlate{"valuePlate"};
  Field<UILabel> value{"value"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> time{"time"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UILabel> left{"left"};
  Field<UIButton3> buy{"buyGift"};
  Deadline end_;
};
const ComponentClass<LimitActivityItemCtrl, &LimitActivityItemCtrl::OnClickGo> kGiftClass;

// Gifts for money that are there for a while only.
class LimitActivityPanel : public PanelOf<panels::OperationLimitActivityPanel> {
 public:
  void OnOpen() override {
    // Taken before anything is asked for, and kept until the first list with gifts in it can use
    // it.
    wanted_ = LimitedOffers::TakeSelected();
    // Both are reset on every opening, because on_sale_ only grows while the panel is open.
    known_ = false;
    on_sale_.clear();
    if (!PlayerPreferEntries::FisrtLimitActivityNew.Get())
      PlayerPreferEntries::FisrtLimitActivityNew.Set(true);
    AskWith(&LimitActivityPanel::Ask);
  }
  void OnClose() override {
    // Seen gifts are noted only on closing, and the main city is told to refresh its button.
    ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::LimitActivity);
    MarkGmGiftsShown();
    LimitedOffers::NoteOffersSeen();
  }

 private:
  void Ask() { AskForAll(); }
  // The list comes once all activities have told of their gifts.
  KXTask<> AskForAll() {
    // The chains must have been answered before the activities are requested; Begin then starts
    // with both.
    const auto asking = Send(ActivityCGMessage::CG_Gift_Chain);
    co_await asking;
    LimitedOffers::RequestLimitActivityData({&Scope(), [this] { Begin(); }});
  }
  void Begin() {
    // Subscribing earlier would let a half-filled list reach RefreshUI, which closes the panel
    // when it finds nothing on sale.
    Watch(
        {EmDataType::OperationActivityShowItemDetail_limitActivity,
         EmDataType::StaticDataOperationActivityShowItemDetail_limitActivity, EmDataType::GC_Gift_Chain_Msg},
        &LimitActivityPanel::RefreshUI);
  }

  // What had ended before, or was sold out, stays away; what ends now stays until the next time.
  void RefreshUI() {
    auto gifts = LimitedGifts();
    // True only for the first refresh since the opening, the one that can find that there was
    // nothing to come for.
    const bool begins = !std::exchange(known_, true);
    for (const auto& gift : gifts) {
      const bool is_on_sale = !Deadline::At(gift->surplusTime).Passed() && !IsSoldOut(*gift);
      // Ids are added and never removed here. A gift bought up while the panel is open therefore
      // stays, with its button disabled, and is gone at the next opening. Gifts that share a
      // status id stay or go together.
      if (is_on_sale) on_sale_.insert(StatusOf(*gift));
    }
    std::erase_if(gifts, [&](const auto& gift) { return !on_sale_.contains(StatusOf(*gift)); });
    // Leaves before the grid is touched, so the grid never gets an empty list.
    if (gifts.empty()) return Leave(begins);
    list->SetInfoList(gifts, item);
    // Used up by the first list shown, so later refreshes don't pull the player back to that gift.
    const int32_t wanted = std::exchange(wanted_, 0);
    const int32_t place = IndexWhere(gifts, [=](const auto& gift) { return StatusOf(*gift) == wanted; });
    // The wanted gift may have been filtered out; the list then stays where it is. A wanted id of
    // 0 means none, even if a gift's status id is 0.
    if (wanted > 0 && place >= 0) list->SelectItem(place, {.bcenter = true});
  }
  void Leave(bool came_for_nothing) {
    ClosePanel();
    // TakeNoItemTip stands first so that it is called in any case; behind came_for_nothing it
    // would be skipped whenever that is true.
    if (HoroscopeDataCenter::TakeNoItemTip() || came_for_nothing) Toast("vowTips27");
  }

  Field<UISuperGrid> list{"giftList"};
  Field<LimitActivityItemCtrl> item{"gift"};
  std::set<int32_t> on_sale_;  // the status ids of what has been so since the panel opened
  int32_t wanted_ = 0;         // of the gift to begin with
  // Whether RefreshUI has run since the panel opened.
  bool known_ = false;
};
const PanelClass<LimitActivityPanel> kLimitedGiftsPanel(panels::OperationLimitActivityPanel);

}  // namespace
}  // namespace game::charge
