/*
 * Turns the description of a shelf into a filtered and sorted grid, cut into pages where there is
 * a pager, and keeps it up to date. GoodsPage matches tabs to shelves and passes the chosen one to
 * GoodsList::Show. A new shelf, a turned page and a change in the watched data all go through
 * Fill, which selects and sorts the goods, applies the remembered places and then cuts out the
 * page.
 */
#include "features/shop/public/goods_page.h"

#include <algorithm>

#include "data/activities/event_goods.h"
#include "data_types/ARENA_DATA.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SHOP_BUY.h"
#include "data_types/SHOP_SHOW_LIST.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/shop.h"
#include "tables/static_data_center.h"
#include "widgets/grid/cell_entrance.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"

// The lists of goods in all shops.
namespace game::shop {
namespace {

constexpr int32_t kGoodsOnAPage = 8;

bool IsBoughtUp(const ShopData& offer) { return offer.GetCanBuyNum() == 0; }

const ComponentClass<GoodsList> kGoodsListClass;
const ComponentClass<GoodsPage> kGoodsPageClass;

}  // namespace

Amount GoodsShelf::Currency() const {
  // The column takes precedence over item_id. The count is 0 because this names a currency and not
  // a sum.
  return {currency, item ? (*StaticDataCenter::GetConstVO()).*item : item_id, 0};
}

ShopDataCenter::Offers GoodsOn(const GoodsShelf& shelf, ShopDataCenter::Offers offers, const Buyer& buyer) {
  // Three things remove an offer: a VIP level too far above the player's, being used up for good
  // on a shelf that drops such goods, or an event that rests. For a player at VIP 3 and vip_ahead
  // 2, goods for VIP 5 stay and those for VIP 6 go.
  std::erase_if(offers, [&](const Shared<ShopData>& offer) {
    const bool gone =
        ShopLimitType{offer->tmpl->shopModel} == ShopLimitType::ForeverLimit && IsBoughtUp(*offer);
    return offer->tmpl->vip > buyer.vip + shelf.vip_ahead || (shelf.drops_bought_up && gone) ||
           RestsWithItsEvent(EItemType{offer->tmpl->itemType}, offer->tmpl->itemID);
  });
  switch (shelf.order) {
    case GoodsOrder::Table: break;
    case GoodsOrder::Usual: {
      std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->Order(); });
      const auto sold_out =
          std::ranges::find_if_not(offers, [](const auto& offer) { return offer->isCanBuy(); });
      // Only the stretch before the first offer that fails isCanBuy is rearranged: locked goods
      // move to its end, and the rest keep their order. If A, B and C pass, B is locked and D
      // fails, then A B C D becomes A C B D.
      std::stable_partition(offers.begin(), sold_out, [&](const auto& offer) {
        return StateOf(offer, buyer).sale != GoodsState::Sale::Locked;
      });
      break;
    }
    case GoodsOrder::SoldOutLast:
      std::ranges::stable_partition(offers, [](const auto& offer) { return !IsBoughtUp(*offer); });
      break;
    case GoodsOrder::HighVipFirst:
      std::ranges::stable_sort(
          offers, {}, [](const auto& offer) { return std::pair(-offer->tmpl->vip, offer->tmpl->sort); });
  }
  return offers;
}

void GoodsList::Show(const GoodsShelf& shelf) {
  shelf_ = shelf;
  page_ = 0;
  places_.Forget();
  // The shelf is stored in either case, but the grid is filled here only if the part is running.
  if (Running()) Fill({.bResetPos = true});
}

void GoodsList::OnEnable() {
  places_.Forget();
  if (pager) {
    pager->onTurn = [this](int page) {
      // The places are not forgotten here, unlike in Show, so the next page continues the same
      // arrangement.
      page_ = page;
      Fill({.bResetPos = true});
    };
  }
  Watch({EmDataType::SHOP_SHOW_LIST, EmDataType::SHOP_BUY, EmDataType::PLAYERINFO, EmDataType::HERO_DATA_LIST,
         EmDataType::ARENA_DATA, EmDataType::OperationActivityShowList},
        &GoodsList::Redraw);
}

void GoodsList::Fill(GridUpdate how) {
  // A type of 0 means that no shelf has been set, which can happen when data arrives before Show.
  if (shelf_.type == 0) return;
  const Buyer buyer = Buyer::Player();
  auto offers = GoodsOn(shelf_, ShopDataCenter::ShopList(shelf_.type), buyer);
  // What a higher VIP level opens belongs among the others. No purchase in the list itself brings one.
  if (std::exchange(vip_, buyer.vip) != buyer.vip) places_.Forget();
  // Works on the whole list before the page is cut, so the pages are slices of one common order.
  places_.Arrange(offers, [](const auto& offer) { return offer->id; });
  if (pager) {
    const auto count = static_cast<int32_t>(offers.size());
    // Rounds up: 17 goods make (17 + 7) / 8 = 3 pages, and none make 0. This call must precede the
    // cut below because it brings page_ into range.
    ShowPages((count + kGoodsOnAPage - 1) / kGoodsOnAPage);
    const auto begin = offers.begin() + std::min(page_ * kGoodsOnAPage, count);
    // The last page may be short: with 17 goods, page 2 begins at 16 and holds one.
    offers = {begin, begin + std::min<ptrdiff_t>(kGoodsOnAPage, offers.end() - begin)};
  }
  goods->SetInfoList(offers, cell, how);
  // The entrance plays for a new shelf or page, but not when a data change redraws the goods in
  // place.
  if (how.bResetPos) goods->node().GetComponent<CellEntrance>()->Play();
  part::ShowText(shelfNote, {shelf_.note ? TextOf(shelf_.note()) : ""});
  ShowClock();
}

void GoodsList::ShowPages(int32_t count) {
  page_ = std::clamp(page_, 0, std::max(count - 1, 0));  // there may be fewer now
  std::vector<int64_t> pages;
  for (int32_t page = 0; page < count; ++page) pages.push_back(page);
  pager->node().SetActive(count > 1);
  pager->Show(std::move(pages), page_);
  dots->Show(count, page_);
}

void GoodsList::ShowClock() {
  const Deadline renewed = ShopDataCenter::RefreshOf(shelf_.type);
  part::Show(renewal, !renewed.Passed());
  // This tests whether the piece has a renewal node at all, not whether it is visible. When the
  // time is up the list is requested anew.
  if (renewal) countDownTimer->AskAtEnd(renewed, [] { MallCGMessage::CG_Request_Mall_List(true); });
}

void GoodsPage::Open(int32_t inner_tab) {
  // Tabs without a shelf are hidden, and shelves beyond the last tab cell get no tab.
  for (size_t i = 0; i < tabs->cellList.size(); ++i) {
    const bool used = i < shelves_.size();
    Node& tab = tabs->cellList[i]->node();
    tab.SetActive(used);
    if (used) tab.GetComponentInChildren<UILabel>(Inactive::Include)->SetText(TextOf(shelves_[i].name));
  }
  tabs->OnTabSelected = {this, &GoodsPage::OnTab};
  // The handler is set first so that this selection can already reach OnTab. An inner tab outside
  // the shelves falls back to the first.
  tabs->SelectTab(inner_tab >= 0 && inner_tab < std::ssize(shelves_) ? inner_tab : 0);
}

void GoodsPage::OnTab(int index) {
  // Also covers a page without shelves, where Open still selects tab 0.
  if (index >= std::ssize(shelves_)) return;
  list->Show(shelves_[static_cast<size_t>(index)]);
  onCurrency(Currency());
}

Amount GoodsPage::Currency() const {
  const int index = tabs->curSelect();
  return index >= 0 && index < std::ssize(shelves_) ? shelves_[static_cast<size_t>(index)].Currency()
                                                    : Amount();
}

}  // namespace game::shop
