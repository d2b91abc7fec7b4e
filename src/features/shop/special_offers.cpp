/*
 * Lists the offers of one shop type, sells them, and keeps the list current while it is visible.
 * Ask brings an answer to ShopShow, which fills the grid and sets at most one timer: for Renew
 * while the refresh time is still ahead, or for Poll within the hour of renewal. A tap on a cell
 * starts Buy, which checks the price, asks the player and sends the order. A success replaces that
 * one offer in offers_, a failure fetches the list anew.
 */
#include <algorithm>

#include "data/club/club_data_center.h"
#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data/system/system_data_center.h"
#include "data_types/PRICE_SHOP_SHOW.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/panels/screen_part.h"
#include "protocol/send.h"
#include "protocol/special_price_shop.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/club.h"
#include "tables/rows/shop.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::shop {
namespace {

constexpr int32_t kOpenToAll = 1;  // a row's shopType; the others are for clubs

Cost PriceOf(const OnSaleShopTemplateVO& row) { return {row.coinType, 0, row.price}; }
// Subtracts midnight and divides by an hour, dropping the rest: 13:59 gives 13.
int ServerHour() {
  const LocalTime time = SystemDataCenter::GetRemoteServerDateTime();
  return static_cast<int>((time - std::chrono::floor<std::chrono::days>(time)) / std::chrono::hours(1));
}
// When the offers of a shop change.
int RenewalHour(int32_t shop) {
  // The open shop's value is taken as an hour; the club's is divided by 60 without the remainder,
  // so 1290 gives 21.
  return shop == kOpenToAll ? StaticDataCenter::GetConstVO()->onSaleShopTime
                            : StaticDataCenter::GetClubConstVO()->clubGrabShopRefreshTime / 60;
}
bool NeedsHigherClub(const OnSaleShopTemplateVO& row) {
  return row.shopType != kOpenToAll && ClubDataCenter::ClubLevel() < row.clubLevel;
}

// An offer of which the whole server shares the stock.
class UIPriceShopItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto offer = Data<SpecialPriceShopInfo>();
    const auto row = OnSaleShopTemplateVODataCenter::GetTemplateVO(offer->shopId, true);
    // Set in both directions, so a cell hidden for an offer without a row shows again once it gets
    // one with a row.
    node().SetUiHidden(!row);
    if (!row) return;
    const bool locked = NeedsHigherClub(*row), bought = offer->isBuy > 0;
    iconCtrl->SetInfo(row->itemID, row->itemType, row->theNumber);
    nameLabel->SetText(AppearanceOf(row->itemType, row->itemID).Name());
    leftNum->SetText(locked ? TextOf("club_limit_shop_lv_prompt", row->clubLevel)
                            : TextOf("Shop_Stock", offer->count, row->stock));
    leftNum->SetColor(locked ? palette::kLack : palette::kQuiet);
    lockMark->SetActive(locked);
    // A lock hides the sold-out mark, and having bought goes before an empty stock in the text.
    soldOut->SetActive(!locked && (bought || offer->count == 0));
    soldOutText->SetText(TextOf(bought ? "Shop_Bought" : "Shop_SoldOut"));
    price->Show(PriceOf(*row));
    price->node().GetComponent<UIButton3>()->SetIsEnabled(!locked && !bought && offer->count > 0);
  }
  void OnButtonClick() { OnClick(); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"goodsName"};
  Field<UILabel> leftNum{"limit"};
  Field<PriceCtrl> price{"buy"};
  Field<Node> soldOut{"soldOut"};
  Field<UILabel> soldOutText{"soldOutText"};
  Field<Node> lockMark{"locked"};
};
const ComponentClass<UIPriceShopItem, &UIPriceShopItem::OnButtonClick> kOfferClass;

// Offers that the server draws anew from time to time. The piece is `SpecialOffers`.
class UIPriceShopTab : public ScreenPart {
 public:
  Field<int> shopType{"shopType", kOpenToAll};

  void OnEnable() override {
    grid->SetItemCallbackAction({this, [this](UISuperGridItemCtrl& cell) {
                                   // Only the id goes into the routine, as the cell may be filled
                                   // with another offer while the player is being asked.
                                   StartRoutine(Buy(cell.Data<SpecialPriceShopInfo>()->shopId));
                                 }});
    Listen(EmDataType::PRICE_SHOP_SHOW, &UIPriceShopTab::ShopShow);
    polls_ = 0;
    AskWith(&UIPriceShopTab::Ask);
  }
  void OnDisable() override {
    ScreenPart::OnDisable();
    CancelCalls();
  }

 private:
  void Ask() { SpecialPriceShopCGMessage::CG_Show_SpecialPriceShop(shopType, true); }
  void Renew() { SpecialPriceShopCGMessage::CG_Refresh_SpecialPriceShop(shopType, true); }
  void Poll() {
    constexpr int kMostPolls = 50;
    // Asks on polls 1 to 49; the 50th sends nothing, and without an answer no timer follows.
    // OnEnable sets the count back.
    if (++polls_ < kMostPolls) Ask();
  }

  void ShopShow(const Shared<GC_Show_SpecialPriceShop_Msg>& answer) {
    // The data type is the same for all shop types, so an answer for another one must not
    // overwrite this list.
    if (answer->shopType != shopType) return;
    offers_ = *answer->specialPriceShopInfoList;
    grid->SetInfoList(offers_, item);
    // Answers also come after a failed purchase, so the old timer goes first; two would double the
    // questions.
    CancelCalls();
    if (!answer->reFreshcdTime.Passed()) {
      CallLater(&UIPriceShopTab::Renew, static_cast<double>(answer->reFreshcdTime.ToAsk().Left()) / 1000);
    } else if (ServerHour() == RenewalHour(shopType)) {
      // The random wait spreads the questions of players who are waiting for the same hour.
      CallLater(&UIPriceShopTab::Poll, world().Chance().Int(50, 59));  // its offers come within this hour
    }
  }
  void ShowBought(const Shared<SpecialPriceShopInfo>& bought) {
    // Acts on the panel's own copy of the list; an id that is no longer in it changes nothing.
    std::ranges::replace_if(
        offers_, [&](const auto& offer) { return offer->shopId == bought->shopId; }, bought);
    grid->SetInfoList(offers_, item);
    Toast("ShopBuySuccess");
  }

  Routine Buy(int32_t id) {
    const auto row = OnSaleShopTemplateVODataCenter::GetTemplateVO(id, false);
    if (!row || !PriceOf(*row).Check()) co_return;
    const auto asking = game::Ask(BuyQuestion({row->itemType, row->itemID, row->theNumber}), PriceOf(*row));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    const auto buying = Send<GC_Buy_SpecialPriceShop_Msg>(SpecialPriceShopCGMessage::CG_Buy_SpecialPriceShop,
                                                          id, row->shopType);
    const auto bought = co_await buying;
    if (bought) {
      ShowBought(bought->specialPriceShopInfo);
    } else {
      Ask();
    }
  }

  Field<UISuperGrid> grid{"offerGrid"};
  Field<UIPriceShopItem> item{"goods"};
  std::vector<Shared<SpecialPriceShopInfo>> offers_;
  int polls_ = 0;
};
const ComponentClass<UIPriceShopTab> kOffersClass;

}  // namespace
}  // namespace game::shop
