/*
 * Keeps the offers of the shop table for one login, both by id and by shop, and brings them up to
 * date from the server's answers. A list answer rebuilds the offers, lays the purchase records
 * over them and replaces the renewal times, while a purchase answer touches one offer. Both maps
 * share the same objects, so a change made through the id shows in the shop's list too. Screens
 * are told only after the state has changed.
 */
#include "data/shop/shop_data_center.h"

#include <unordered_map>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_follower.h"
#include "data_types/SHOP_BUY.h"
#include "data_types/SHOP_SHOW_LIST.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

struct ShopState {
  std::unordered_map<int32_t, Shared<ShopData>> by_id;
  std::unordered_map<int32_t, ShopDataCenter::Offers> by_shop;
  std::unordered_map<int32_t, Deadline> refresh_times;
  bool cross_arena_shown = false;
  int32_t pvp_rank = 0;
};
PerLogin<ShopState> shops;

// With a limit of 5 and 2 bought, 3 are left. An unlimited offer has a limit of -1 and ends at 0
// here, which does no harm because GetCanBuyNum looks at the limit type before it reads num.
void CountStock(ShopData& offer) {
  offer.num = std::max(0, offer.GetVipLimitNum() - (offer.mallInfo ? offer.mallInfo->buyCount : 0));
}

// The lists are ordered by sort, so among several matches the one with the lowest sort wins.
template <class Test>
Shared<ShopData> FirstOffer(int32_t shop, Test test) {
  for (const auto& offer : ShopDataCenter::ShopList(shop)) {
    if (test(*offer->tmpl)) return offer;
  }
  return nullptr;
}

// Another VIP level changes what is offered.
const Registered<RoleFollower> kShopsFollowRole{
    {.updated = [](const RoleInfoBean&) { ShopDataCenter::RefreshAllShopData(); }}};

}  // namespace

void ShopDataCenter::InitShopDic() {
  shops->by_id.clear();
  shops->by_shop.clear();
  for (const PvPshopTemplateVO& row : PvPshopTemplateVODataCenter::All()) {
    const auto offer = MakeShared<ShopData>(row);
    // Of rows with the same ID only the first is taken, and it enters the shop's list only if it
    // entered by_id, which keeps the two maps in step.
    if (shops->by_id.emplace(row.ID, offer).second) shops->by_shop[row.shopType].push_back(offer);
  }
  for (auto& [shop, offers] : shops->by_shop) {
    // The stable sort leaves rows of equal sort in table order.
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->tmpl->sort; });
  }
}

void ShopDataCenter::ShowMallList(const Shared<GC_Show_Mall_List_Msg>& msg) {
  // The new offers must exist before the records are applied, since each record is attached to an
  // offer found by id.
  InitShopDic();
  for (const auto& item : ItemsOf(msg->mallInfoList)) RefreshOneShopData(item);
  shops->refresh_times.clear();
  for (const auto& end : ItemsOf(msg->mallEndTimeBeanList))
    shops->refresh_times.emplace(end->shopId, end->endTime);
  // Once true this stays true for the login, even if a later list has no time for that shop.
  shops->cross_arena_shown |= shops->refresh_times.contains(CROSSARENA_SHOP);
  Publish(EmDataType::SHOP_SHOW_LIST, {msg});
}

void ShopDataCenter::BuyMall(const Shared<GC_Buy_Mall_Msg>& msg) {
  RefreshOneShopData(msg->mallInfo);
  Publish(EmDataType::SHOP_BUY, {msg});
}

void ShopDataCenter::RefreshOneShopData(const Shared<MallInfo>& item) {
  // In this record shopId is matched against the row's ID, whereas in the end times it is the shop
  // type. A record without a row is ignored.
  const Shared<ShopData> offer = Find(item->shopId);
  if (!offer) return;
  offer->mallInfo = item;
  CountStock(*offer);
}

void ShopDataCenter::RefreshAllShopData() {
  for (const auto& [id, offer] : shops->by_id) CountStock(*offer);
}

// An unknown shop gets an empty list inserted, so there is always something to refer to. The
// reference lasts only until InitShopDic clears the map.
const ShopDataCenter::Offers& ShopDataCenter::ShopList(int32_t shopType) { return shops->by_shop[shopType]; }

Shared<ShopData> ShopDataCenter::Find(int32_t id) {
  const auto found = shops->by_id.find(id);
  return found == shops->by_id.end() ? nullptr : found->second;
}

Shared<ShopData> ShopDataCenter::QuickShopBuyInfo(EItemType kind, int32_t itemId) {
  return FirstOffer(GOLD_SHOP,
                    [=](const auto& row) { return EItemType{row.itemType} == kind && row.itemID == itemId; });
}

Shared<ShopData> ShopDataCenter::FindShopDataByVipLv(int32_t lv) {
  return FirstOffer(GIFT_SHOP, [=](const auto& row) { return row.vip == lv; });
}

Deadline ShopDataCenter::RefreshOf(int32_t mallId) {
  const auto found = shops->refresh_times.find(mallId);
  return found == shops->refresh_times.end() ? Deadline() : found->second;
}
bool ShopDataCenter::crossArenaShopShow() { return shops->cross_arena_shown; }
int32_t& ShopDataCenter::selfPvpRank() { return shops->pvp_rank; }

}  // namespace game
