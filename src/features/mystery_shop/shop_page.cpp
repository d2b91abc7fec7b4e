/*
 * Shows the mystery shop and the black market on one page, with market_ telling which is open.
 * Choosing a tab hides the contents and asks the server; its answers arrive through listeners,
 * which drop those of the other market, and fill the refresh counts and the goods. Buying and
 * refreshing first ask the player, then check that what he agreed to still holds, and only send a
 * request. The page changes when the answer comes.
 */
#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_dots.h"
#include "data_types/MYSTERY_SHOP_BUY.h"
#include "data_types/MYSTERY_SHOP_LIST.h"
#include "data_types/MYSTERY_SHOP_SHOW.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/mystery_shop/offers.h"
#include "features/shop/public/shop.h"
#include "framework/dots/function_switches.h"
#include "platform/analytics.h"
#include "protocol/black_marketeer.h"
#include "protocol/mystery_shop.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/cell_entrance.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/players/vip_privilege_tip.h"
#include "widgets/texts/count_down_timer.h"

namespace game::mystery_shop {
namespace {

constexpr PublisherEvent kBought{21};

// An offer with its price.
class UIMysteryShopItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto offer = Data<Offer>();
    // An offer is locked only if it names a hero whom the player owns in no form.
    const bool is_locked = offer->neededHero != 0 && !HeroQueries::IsOwnedInAnyForm(offer->neededHero);
    iconCtrl->SetInfo(offer->goods.id, offer->goods.kind, offer->goods.count);
    nameLabel->SetText(AppearanceOf(offer->goods.kind, offer->goods.id).Name());
    promptLabel->SetText(is_locked ? TextOf("SHOP_ITEM_OWNHERO_CAN_EXCHANGE") : "");
    promptLabel->SetColor(palette::kLack);
    price->Show(offer->price);
    // The button is the price itself. It stays visible for locked and sold goods, so that their
    // price can still be read, but cannot be pressed.
    price->node().GetComponent<UIButton3>()->SetIsEnabled(!is_locked && !offer->isBought);
    // The [s] pair strikes the old price through; an offer without one gives an empty text.
    part::ShowText(formerPrice,
                   {offer->formerPrice > 0 ? Join("[s]", MUtils::FormatNumber(offer->formerPrice), "[/s]")
                                           : std::string()});
    discountBadge->SetActive(offer->discount > 0);
    part::Write(discountLabel, {"-", offer->discount, "%"});
    recommended->SetActive(offer->isRecommended);
    locked->SetActive(is_locked);
    bought->SetActive(offer->isBought);
  }
  // Emptied so that a touch elsewhere on the cell starts no purchase.
  void OnClick() override {}  // only its button buys
  // Calls the base by name, since the override above does nothing; this is what reaches the grid's
  // callback and so Buy.
  void OnButtonClick() { UISuperGridItemCtrl::OnClick(); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"goodsName"}, promptLabel{"limit"}, formerPrice{"formerPrice"};
  Field<UILabel> discountLabel{"discountLabel"};
  Field<PriceCtrl> price{"buy"};
  Field<Node> discountBadge{"discount"}, recommended{"hot"}, locked{"locked"}, bought{"soldOut"};
};
const ComponentClass<UIMysteryShopItem, &UIMysteryShopItem::OnButtonClick> kItemClass;

// The mystery shop and the black market, whose few goods the server draws anew.
class UIMysteryShopPanel : public shop::ShopPage {
 public:
  void OnEnable() override {
    // Hidden until ShowGoods has something to show.
    contents->SetActive(false);
    nextFree->ShowAs("MysteryShop_NextFree");
    leaves->ShowAs("BlackMarket_Leaves");
    grid->SetItemCallbackAction(
        {this, [this](UISuperGridItemCtrl& cell) { StartRoutine(Buy(cell.Data<Offer>())); }});
    // Each data type carries the answers of both markets, so it has two handlers, which differ in
    // the message they take.
    Listen(EmDataType::MYSTERY_SHOP_SHOW, &UIMysteryShopPanel::OnMysteryShop);
    Listen(EmDataType::MYSTERY_SHOP_SHOW, &UIMysteryShopPanel::OnBlackMarket);
    Listen(EmDataType::MYSTERY_SHOP_LIST, &UIMysteryShopPanel::OnMysteryGoods);
    Listen(EmDataType::MYSTERY_SHOP_LIST, &UIMysteryShopPanel::OnBlackGoods);
    Listen(EmDataType::MYSTERY_SHOP_BUY, &UIMysteryShopPanel::OnMysteryBought);
    Listen(EmDataType::MYSTERY_SHOP_BUY, &UIMysteryShopPanel::OnBlackBought);
  }
  void Open(int32_t inner_tab) override {
    const bool is_in_town = IsBlackMarketInTown();
    blackTab->SetActive(is_in_town);
    // Set before SelectTab, because OnTab is what chooses the market and sends the first request.
    tabs->OnTabSelected = {this, &UIMysteryShopPanel::OnTab};
    // A wish for the black market while it is away, like any other number, leads to tab 0, the
    // mystery shop.
    tabs->SelectTab(is_in_town && Market{inner_tab} == Market::Black ? inner_tab : 0);
  }
  Amount Currency() const override {
    return {market_ == Market::Black ? EItemType::herosoul : EItemType::None, 0, 0};
  }

  void OnRefreshBtnClick() { StartRoutine(Refresh()); }

 private:
  Routine Refresh() {
    // Free refreshes count apart from the others, so the player is turned away only when both have
    // run out. The toast speaks of VIP levels only if a higher one would bring more.
    if (refreshes_ < 1 && free_ < 1)
      co_return Toast(HigherVipHasMore() ? "MysteryShop_Prompt_VIP" : "MysteryShop_NoneLeft");
    const Market asked_in = market_;  // which may leave meanwhile
    const Cost cost = RefreshCost(market_, free_);
    // A free refresh needs no check of the purse.
    if (free_ < 1 && !cost.Check()) co_return;
    const auto asking = AskForGems(TextOf("MysteryShop_RefreshQuestion"), cost);
    const bool agreed = co_await asking;
    // The cost is worked out again, because it may have changed during the question. If the last
    // item was spent meanwhile, RefreshCost now names money, to which the player has not agreed.
    if (!agreed || market_ != asked_in || cost != RefreshCost(market_, free_)) co_return;
    market_ == Market::Mystery ? MysteryShopCGMessage::CG_Refresh_MysteryShop(true)
                               : BlackMarketeerCGMessage::CG_Refresh_BlackMarketeer(true);
  }

  void OnTab(int index) {
    // Comes first, as Currency and Ask below read it.
    market_ = Market{index};
    // Keeps the goods of the market just left from showing under the new tab until the answer
    // comes.
    contents->SetActive(false);
    souls->SetActive(market_ == Market::Black);
    onCurrency(Currency());
    AskWith(&UIMysteryShopPanel::Ask);
  }
  void Ask() {
    market_ == Market::Mystery ? MysteryShopCGMessage::CG_Show_MysteryShop(true)
                               : BlackMarketeerCGMessage::CG_Show_BlackMarketeer(true);
  }

  // Both shops are published alike, and an answer may come when the player has gone to the other one.
  void OnMysteryShop(const Shared<GC_Show_MysteryShop_Msg>& answer) {
    if (market_ == Market::Mystery) ShowRefreshes(*answer, {});
  }
  void OnBlackMarket(const Shared<GC_Show_BlackMarketeer_Msg>& answer) {
    if (market_ != Market::Black) return;
    // A market that stays for good gets an empty deadline, so that no countdown to its leaving
    // shows.
    ShowRefreshes(*answer, answer->blackMarketeerResident != 0 ? Deadline() : answer->blackMarketeercdTime);
  }
  void OnMysteryGoods(const Shared<GC_MysteryShop_List_Msg>& answer) {
    if (market_ == Market::Mystery) ShowGoods(ItemsOf(answer->MysteryShopInfoList));
  }
  void OnBlackGoods(const Shared<GC_BlackMarketeer_List_Msg>& answer) {
    if (market_ == Market::Black) ShowGoods(ItemsOf(answer->BlackMarketeerInfoList));
  }
  void OnMysteryBought(const Shared<GC_Buy_MysteryShop_Msg>& answer) {
    if (market_ == Market::Mystery) MarkBought(answer->shopid);
  }
  void OnBlackBought(const Shared<GC_Buy_BlackMarketeer_Msg>& answer) {
    if (market_ == Market::Black) MarkBought(answer->shopid);
  }

  // Decides which toast Refresh gives when nothing is left. It is false on a server under review,
  // where VIP is not to be mentioned.
  bool HigherVipHasMore() const {
    using enum EmVipPriVilege;
    const auto refreshes = market_ == Market::Mystery ? MesteryShopRefreshTimes : BLackMarketRefreshTimes;
    return !FunctionOpenMgr::Current().hideInReview &&
           NextVipGain(refreshes, RoleDataCenter::Info().vipLv).has_value();
  }

  template <class Answer>
  void ShowRefreshes(const Answer& answer, Deadline market_leaves) {
    // Kept for Refresh, which checks and prices by the counts of the latest answer.
    refreshes_ = answer.refreshTimes;
    free_ = answer.freeRefreshTimes;
    left->SetText(TextOf("MysteryShopVip", refreshes_));
    // What is left stands beside the allowance of the player's VIP level.
    freeLeft->SetText(TextOf("MysteryShopRefreshFree", free_, FreeRefreshes(market_)));
    // A server under review shows nothing of VIP levels.
    vipDesc->SetText(FunctionOpenMgr::Current().hideInReview
                         ? ""
                         : TextOf("MysteryShopVipDesc", RoleDataCenter::Info().vipLv));
    // Each countdown shows only while its time is still to come.
    nextFree->node().SetActive(!answer.freecdTime.Passed());
    nextFree->StartCountDown(answer.freecdTime);
    leaves->node().SetActive(!market_leaves.Passed());
    leaves->StartCountDown(market_leaves, {this, &UIMysteryShopPanel::OnMarketLeft});
    // With a free refresh left the price is hidden, and the button's text changes with it.
    refreshCost->node().SetActive(free_ < 1);
    const Cost cost = RefreshCost(market_, free_);
    refreshCost->showOwned = cost.kind == EItemType::NormalItem;  // which no purse counts
    refreshCost->Show(cost);
    refreshLabel->SetText(TextOf(free_ < 1 ? "MysteryShop_Refresh" : "MysteryShop_RefreshFree"));
  }
  void OnMarketLeft() {
    // Open asks whether the market is in town, so it has to be closed before Open can hide its tab
    // and fall back to the mystery shop.
    CloseBlackMarket();
    Open(0);
  }

  template <class Entries>
  void ShowGoods(const Entries& entries) {
    offers_.clear();
    for (const auto& entry : entries) {
      // Goods that the table lacks are skipped, so the list may be shorter than the server's.
      if (auto offer = OfferOf(market_, entry->shopId, entry->isBuy > 0)) offers_.push_back(std::move(offer));
    }
    contents->SetActive(true);
    grid->SetInfoList(offers_, item);
    // Played for new goods only; MarkBought fills the grid again without it.
    grid->node().GetComponent<CellEntrance>()->Play();
  }
  void MarkBought(int32_t id) {
    // The |= never takes back a mark: a purchase adds one, and goods sold before keep theirs. The
    // grid is then filled again to show it.
    for (const auto& offer : offers_) offer->isBought |= offer->id == id;
    grid->SetInfoList(offers_, item);
  }
  Routine Buy(Shared<Offer> offer) {
    // Checked before the question, so nobody is asked about goods that he cannot pay for.
    if (!offer->price.Check()) co_return;
    const Market asked_in = market_;
    // More than half of what the player owns: of 100, a price of 51 counts and one of 50 does not.
    // Such a price takes the other way of asking below.
    const bool takes_most = offer->price.count > offer->price.Owned() / 2;
    const std::string question = BuyQuestion(offer->goods);
    // The namespace must be written out for the first call, as the page's own Ask would hide that
    // function.
    const auto asking = takes_most ? game::Ask(question, offer->price) : AskForGems(question, offer->price);
    const bool agreed = co_await asking;
    // The offer in hand may belong to an older list, so its id is looked up in the present one. If
    // it is gone or already bought there, nothing is sent.
    const auto now = std::ranges::find(offers_, offer->id, &Offer::id);  // the list may have come anew
    if (!agreed || market_ != asked_in || now == offers_.end() || (*now)->isBought) co_return;
    market_ == Market::Mystery ? MysteryShopCGMessage::CG_Buy_MysteryShop(offer->id, true)
                               : BlackMarketeerCGMessage::CG_Buy_BlackMarketeer(offer->id, true);
    Analytics::Get().SendAnalyticsEvt(kBought);
  }

  Field<UITabCtrl> tabs{"marketTabs"};
  Field<Node> blackTab{"blackTab"}, contents{"marketContents"}, souls{"souls"};
  Field<UISuperGrid> grid{"marketGrid"};
  Field<UIMysteryShopItem> item{"goods"};
  Field<UILabel> left{"refreshesLeft"}, freeLeft{"freeLeft"}, vipDesc{"vipDesc"},
      refreshLabel{"refreshLabel"};
  Field<UICountDownTimer> nextFree{"nextFree"}, leaves{"leaves"};
  Field<PriceCtrl> refreshCost{"refreshCost"};
  Market market_ = Market::Mystery;
  // From the latest answer for the open market; 0 until one has come.
  int32_t refreshes_ = 0, free_ = 0;
  // Shared with the cells of the grid, so a mark set here is what they draw when filled again.
  std::vector<Shared<Offer>> offers_;
};
const ComponentClass<UIMysteryShopPanel, &UIMysteryShopPanel::OnRefreshBtnClick> kPageClass;

}  // namespace
}  // namespace game::mystery_shop
