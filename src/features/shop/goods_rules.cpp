#include "features/shop/public/goods_rules.h"

#include <algorithm>

#include "data/arena/arena_data_center.h"
#include "data/club/club_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "tables/rows/competition.h"
#include "tables/rules/prices.h"

// What an offer of a shop asks of the player, and which offers a list shows.
namespace game::shop {
namespace {

using Row = PvPshopTemplateVO;
using Shops = ShopDataCenter;

// A set of shop types, a bit for each.
struct In {
  template <class... Types>
  constexpr In(Types... types) : bits(((uint64_t{1} << types) | ... | 0)) {}
  constexpr bool Has(int32_t type) const { return type >= 0 && type < 64 && bits >> type & 1; }
  uint64_t bits;
};
constexpr In kArenaShops{Shops::MATCH_SHOP, Shops::ARENA_JUNIOR_SHOP, Shops::ARENA_SENIOR_SHOP,
                         Shops::ARENA_TOP_SHOP};
constexpr In kClubShops{Shops::CLUB_NORMAL_SHOP, Shops::CLUB_REWARD_SHOP};
// Shops that say "none left" where the others tell when there are more.
constexpr In kRefusingShops{Shops::MATCH_SHOP,       Shops::REWARD_SHOP,       Shops::CLUB_NORMAL_SHOP,
                            Shops::CLUB_REWARD_SHOP, Shops::ARENA_JUNIOR_SHOP, Shops::ARENA_SENIOR_SHOP,
                            Shops::ARENA_TOP_SHOP};
constexpr In kAllShops = [] {
  In all;
  all.bits = ~uint64_t{0};
  return all;
}();

bool IsHeroOfAnother(const Row& row, const Buyer& buyer) {
  const EItemType kind{row.itemType};
  return (kind == EItemType::HeroDebris || kind == EItemType::HeroDebrisNotSingle) && row.ranking != 0 &&
         !buyer.owns_hero(row.ranking);
}

// What stands in the player's way; the first one is told.
struct Lock {
  In shops;
  bool (*holds)(const Row&, const Buyer&);
  std::string_view key;
  int32_t Row::*value = &Row::ranking;
};
constexpr Lock kLocks[] = {
    {{Shops::ARENANEW_SHOP},
     [](const Row& row, const Buyer& buyer) { return buyer.level < row.levelLimit; },
     "ShopItem_limitLv",
     &Row::levelLimit},
    {kClubShops, [](const Row& row, const Buyer& buyer) { return buyer.club_level < row.ranking; },
     "SHOP_ITEM_CLUBLV_LIMIT"},
    {{Shops::REWARD_SHOP},
     [](const Row& row, const Buyer& buyer) { return row.ranking < buyer.pvp_rank; },
     "SHOP_ITEM_RANK_LIMIT"},
    {kArenaShops,
     [](const Row& row, const Buyer& buyer) { return row.ranking != 0 && buyer.arena_rank > row.ranking; },
     "SHOP_ITEM_RANK_LIMIT"},
    {kArenaShops, [](const Row& row, const Buyer& buyer) { return buyer.arena_level < row.shopType; },
     "Shop_ArenaLocked"},
    {{Shops::SHAKE_DICE_SHOP}, IsHeroOfAnother, "SHOP_ITEM_OWNHERO_CAN_EXCHANGE"}};

// How often an offer can be bought; the first row that fits tells it.
enum class Stock { Any, Left, None };
struct LimitText {
  In shops;
  int32_t model;  // 0: any
  Stock stock;
  std::string_view key;
  enum { Left, AtAll } number = Left;
};
constexpr int32_t kNoLimit = 1, kForever = 2, kDay = 3, kWeek = 4;
constexpr LimitText kLimitTexts[] = {
    {kAllShops, kNoLimit, Stock::Any, "SHOP_ITEM_NO_LIMIT"},
    {kRefusingShops, 0, Stock::None, "SHOP_ITEM_REACH_LIMIT"},
    {kRefusingShops, kForever, Stock::Left, "SHOP_ITEM_LIMIT"},
    {kAllShops, kForever, Stock::Any, "shop_item_buyed_forever_limit", LimitText::AtAll},
    {kAllShops, kWeek, Stock::None, "SHOP_ITEM_REFRESH_LIMIT_WEEK"},
    {kAllShops, kDay, Stock::None, "SHOP_ITEM_REFRESH_LIMIT"},
    {kAllShops, kDay, Stock::Left, "SHOP_ITEM_DAY_LIMIT"},
    {kAllShops, kWeek, Stock::Left, "SHOP_ITEM_WEEK_LIMIT"}};

std::string LimitNote(const ShopData& offer) {
  const Row& row = *offer.tmpl;
  const Stock stock = offer.GetCanBuyNum() == 0 ? Stock::None : Stock::Left;
  const auto text = std::ranges::find_if(kLimitTexts, [&](const LimitText& one) {
    return one.shops.Has(row.shopType) && (one.model == 0 || one.model == row.shopModel) &&
           (one.stock == Stock::Any || one.stock == stock);
  });
  if (text == std::end(kLimitTexts)) return {};
  return TextOf(text->key, text->number == LimitText::AtAll ? offer.GetVipLimitNum() : offer.GetCanBuyNum());
}

// Scripts may close an offer for a reason of their own.
const ScriptEntry kReasonEntry("ILRUIShopItemDetail", "GetBuyBtnStatue",
                               [](const Args&) -> Value { return ""; });

std::string LockNote(const Shared<ShopData>& offer, const Buyer& buyer) {
  const Row& row = *offer->tmpl;
  if (buyer.vip < row.vip) return TextOf("VIP_get_buy", row.vip);
  for (const Lock& lock : kLocks) {
    if (lock.shops.Has(row.shopType) && lock.holds(row, buyer)) return TextOf(lock.key, row.*lock.value);
  }
  return ILRContext::CallStaticFunc<std::string>("ILRUIShopItemDetail", "GetBuyBtnStatue", {offer});
}

}  // namespace

Buyer Buyer::Player() {
  const auto& role = RoleDataCenter::Info();
  const auto& arena = ArenaDataCenter::State();
  return {.vip = role.vipLv,
          .level = role.lv,
          .club_level = ClubDataCenter::ClubLevel(),
          // Until the arena has told, nothing seems closed.
          .arena_level = arena.arenaLv > 0 ? arena.arenaLv : int32_t{ShopDataCenter::ARENA_SENIOR_SHOP},
          .arena_rank = arena.arenaRank,
          .pvp_rank = ShopDataCenter::selfPvpRank(),
          .owns_hero = HeroQueries::IsOwnedInAnyForm};
}

GoodsState StateOf(const Shared<ShopData>& offer, const Buyer& buyer) {
  using enum GoodsState::Sale;
  if (std::string reason = LockNote(offer, buyer); !reason.empty()) return {Locked, std::move(reason)};
  return {offer->GetCanBuyNum() == 0 ? SoldOut : Open, LimitNote(*offer)};
}

int32_t DiscountOf(const ShopData& offer) {
  return offer.mallInfo && offer.mallInfo->isDiscount == 1 ? (10000 - offer.mallInfo->discount) / 100 : 0;
}

std::optional<VipGain> NextLimitGain(const PvPshopTemplateVO& goods, int32_t vip) {
  const int32_t now = GoodsLimit(goods, vip);
  const auto highest = static_cast<int32_t>(goods.vipLimits().size());
  for (int32_t level = vip + 1; now >= 0 && level <= highest; ++level) {
    if (const int32_t more = GoodsLimit(goods, level) - now; more > 0) return VipGain{level, more};
  }
  return std::nullopt;
}

}  // namespace game::shop
