/*
 * Decides whether a buyer can purchase an offer and which text explains the answer. StateOf tries
 * the locks of the table, then a reason from the script entry, then the stock and last the money,
 * and the first obstacle ends the search. Both tables are read from the top, so the order of their
 * rows is part of the rules, and moving a row can change what the player is told. What the buyer
 * has is passed in as a Buyer, so the table's locks can be tested against other values than the
 * player's own.
 */
#include "data/shop/goods_state.h"

#include <algorithm>

#include "data/arena/arena_data_center.h"
#include "data/club/club_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

using Goods = PvPshopTemplateVO;
using Shops = ShopDataCenter;

// A set of shop types, a bit for each; without any, all shops.
struct InShops {
  // Types 3 and 5 give the bits 8 + 32 = 40. Each type must lie between 0 and 63, and an empty
  // list gives 0, which Has takes for all shops.
  template <class... Types>
  constexpr InShops(Types... types) : bits(((uint64_t{1} << types) | ... | 0)) {}
  // The range is checked before the shift, which is undefined for a negative count or one of 64
  // and more. A type outside it belongs only to the set of all shops.
  constexpr bool Has(int32_t type) const { return bits == 0 || (type >= 0 && type < 64 && bits >> type & 1); }
  uint64_t bits;
};
constexpr InShops kAllShops{};
constexpr InShops kArenaShops{Shops::MATCH_SHOP, Shops::ARENA_JUNIOR_SHOP, Shops::ARENA_SENIOR_SHOP,
                              Shops::ARENA_TOP_SHOP};
constexpr InShops kClubShops{Shops::CLUB_NORMAL_SHOP, Shops::CLUB_REWARD_SHOP};
// Shops that say "none left" where the others tell when there are more.
constexpr InShops kRefusingShops{Shops::MATCH_SHOP,       Shops::REWARD_SHOP,       Shops::CLUB_NORMAL_SHOP,
                                 Shops::CLUB_REWARD_SHOP, Shops::ARENA_JUNIOR_SHOP, Shops::ARENA_SENIOR_SHOP,
                                 Shops::ARENA_TOP_SHOP};

// For pieces, ranking holds the id of the hero; 0 names none and locks nothing.
bool IsPieceOfUnknownHero(const Goods& row, const Buyer& buyer) {
  const EItemType kind{row.itemType};
  return (kind == EItemType::HeroDebris || kind == EItemType::HeroDebrisNotSingle) && row.ranking != 0 &&
         !buyer.owns_hero(row.ranking);
}

// What an offer asks of the player beside money; the first that he lacks is told.
struct GoodsLock {
  InShops shops;
  // True when the buyer falls short, which means that the lock is closed.
  bool (*holds)(const Goods&, const Buyer&);
  std::string_view note;
  std::string_view notice = {};
  int32_t Goods::*value = &Goods::ranking;  // which the note names
};
// What ranking means depends on the shop: a club level to reach in club shops, but the worst rank
// allowed in rank shops, where 100 admits rank 100 and refuses 101. In arena shops a ranking of 0
// asks for no rank.
constexpr GoodsLock kGoodsLocks[] = {
    {kAllShops,
     [](const Goods& row, const Buyer& buyer) { return buyer.vip < row.vip; },
     "VIP_get_buy",
     {},
     &Goods::vip},
    {{Shops::ARENANEW_SHOP},
     [](const Goods& row, const Buyer& buyer) { return buyer.level < row.levelLimit; },
     "ShopItem_limitLv",
     {},
     &Goods::levelLimit},
    {kClubShops, [](const Goods& row, const Buyer& buyer) { return buyer.club_level < row.ranking; },
     "SHOP_ITEM_CLUBLV_LIMIT", "Club_Level_less"},
    {{Shops::REWARD_SHOP},
     [](const Goods& row, const Buyer& buyer) { return row.ranking < buyer.pvp_rank; },
     "SHOP_ITEM_RANK_LIMIT",
     "RankLess"},
    {kArenaShops,
     [](const Goods& row, const Buyer& buyer) { return row.ranking != 0 && buyer.arena_rank > row.ranking; },
     "SHOP_ITEM_RANK_LIMIT"},
    {kArenaShops, [](const Goods& row, const Buyer& buyer) { return buyer.arena_level < row.shopType; },
     "Shop_ArenaLocked"},
    {{Shops::SHAKE_DICE_SHOP}, IsPieceOfUnknownHero, "SHOP_ITEM_OWNHERO_CAN_EXCHANGE"}};

// Why an offer is closed, in any shop but the arena's. Scripts may have reasons of their own.
const ScriptEntry kReasonEntry("ILRUIShopItemDetail", "GetBuyBtnStatue", [](const Args& args) -> Value {
  // An empty text means no objection and lets StateOf go on to the stock.
  const int32_t needed = args.at(0).As<Shared<ShopData>>()->tmpl->levelLimit;
  return RoleDataCenter::GetLevel() < needed ? TextOf("ShopItem_limitLv", needed) : "";
});

// How often an offer can be bought; the first row that fits tells it.
using enum ShopLimitType;
// The zero value serves StockNote as a wildcard, so a row cannot single out a limit type that is
// numbered 0.
constexpr ShopLimitType kAnyLimit{};
enum class StockLeft { Any, Some, None };
struct StockText {
  InShops shops;
  ShopLimitType limit;
  StockLeft stock;
  std::string_view key;
  enum { Left, AtAll } number = Left;
};
// The special rows must stay above the general ones. A daily offer with none left matches the
// second row in a club shop, but the refresh text in a shop outside kRefusingShops. A forever
// limit outside those shops shows the total, whether or not some are left.
constexpr StockText kStockTexts[] = {
    {kAllShops, NoLimit, StockLeft::Any, "SHOP_ITEM_NO_LIMIT"},
    {kRefusingShops, kAnyLimit, StockLeft::None, "SHOP_ITEM_REACH_LIMIT"},
    {kRefusingShops, ForeverLimit, StockLeft::Some, "SHOP_ITEM_LIMIT"},
    {kAllShops, ForeverLimit, StockLeft::Any, "shop_item_buyed_forever_limit", StockText::AtAll},
    {kAllShops, WeekLimit, StockLeft::None, "SHOP_ITEM_REFRESH_LIMIT_WEEK"},
    {kAllShops, DayLimit, StockLeft::None, "SHOP_ITEM_REFRESH_LIMIT"},
    {kAllShops, DayLimit, StockLeft::Some, "SHOP_ITEM_DAY_LIMIT"},
    {kAllShops, WeekLimit, StockLeft::Some, "SHOP_ITEM_WEEK_LIMIT"},
    {kAllShops, kAnyLimit, StockLeft::None, "SHOP_ITEM_REACH_LIMIT"}};

std::string StockNote(const ShopData& offer) {
  const StockLeft stock = offer.GetCanBuyNum() == 0 ? StockLeft::None : StockLeft::Some;
  const auto text = std::ranges::find_if(kStockTexts, [&](const StockText& one) {
    return one.shops.Has(offer.tmpl->shopType) &&
           (one.limit == kAnyLimit || one.limit == ShopLimitType{offer.tmpl->shopModel}) &&
           (one.stock == StockLeft::Any || one.stock == stock);
  });
  // A limit type without a row of its own gets no note while some are left.
  if (text == std::end(kStockTexts)) return {};
  return TextOf(text->key, text->number == StockText::AtAll ? offer.GetVipLimitNum() : offer.GetCanBuyNum());
}

}  // namespace

// The numbers are a snapshot, so a Buyer must be made anew after a level or rank changes; only
// owns_hero looks things up when it is called.
Buyer Buyer::Player() {
  const auto& role = RoleDataCenter::Info();
  const auto& arena = ArenaDataCenter::State();
  return {.vip = role.vipLv,
          .level = role.lv,
          .club_level = ClubDataCenter::ClubLevel(),
          // Until the arena has told, nothing seems closed.
          .arena_level = arena.arenaLv > 0 ? arena.arenaLv : int32_t{Shops::ARENA_SENIOR_SHOP},
          .arena_rank = arena.arenaRank,
          .pvp_rank = Shops::selfPvpRank(),
          .owns_hero = HeroQueries::IsOwnedInAnyForm};
}

GoodsState StateOf(const Shared<ShopData>& offer, const Buyer& buyer, int32_t count) {
  using enum GoodsState::Sale;
  const Goods& row = *offer->tmpl;
  for (const GoodsLock& lock : kGoodsLocks) {
    if (lock.shops.Has(row.shopType) && lock.holds(row, buyer))
      return {Locked, TextOf(lock.note, row.*lock.value), lock.notice};
  }
  std::string reason =
      ILRContext::CallStaticFunc<std::string>("ILRUIShopItemDetail", "GetBuyBtnStatue", {offer});
  // Locks from the script carry no notice, so a refused purchase shows the reason itself.
  if (!reason.empty()) return {Locked, std::move(reason)};
  // A count below 1 ends here like an empty stock, before a cost is worked out for it.
  if (count < 1 || offer->GetCanBuyNum() == 0) return {SoldOut, StockNote(*offer), "SHOP_ITEM_REACH_LIMIT"};
  // Lack of money leaves the note about the stock in place, as the offer still counts as for sale.
  return {offer->CostOf(count).Enough() ? Open : TooDear, StockNote(*offer)};
}
}  // namespace game
