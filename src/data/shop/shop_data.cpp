#include <algorithm>

#include "data/club/club_data_center.h"
#include "data/items/cost.h"
#include "data/items/item_tips.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data/shop/shop_util.h"
#include "protocol/crossplane.h"
#include "shell/notices.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/competition.h"
#include "tables/rules/prices.h"

namespace game {
namespace {

using Shops = ShopDataCenter;

struct OfferWithOwnRow : ShopData {
  explicit OfferWithOwnRow(const PvPshopTemplateVO& row) : ShopData(row), own_row(row) { tmpl = &own_row; }
  const PvPshopTemplateVO own_row;
};

const ScriptEntry kBuyEntry("ILRShopDataCenter", "Buy", [](const Args& args) -> Value {
  MallCGMessage::CG_Buy_Mall(args.at(0).As<int32_t>(), args.at(1).As<int32_t>(), args.at(2).As<int32_t>(),
                             true);
  return {};
});

bool IsUnlimited(const PvPshopTemplateVO& row) {
  return ShopLimitType{row.shopModel} == ShopLimitType::NoLimit;
}
bool IsPassShop(int32_t shop) {
  return shop == Shops::NEWBATTLEPASS_SHOP || shop == Shops::NEWCOPYBATTLEPASS_SHOP;
}
bool IsClubShop(int32_t shop) { return shop == Shops::CLUB_NORMAL_SHOP || shop == Shops::CLUB_REWARD_SHOP; }
bool IsPlaneWarShop(int32_t shop) { return shop >= Shops::PLANEWAR_SHOP1 && shop <= Shops::PLANEWAR_SHOP3; }

// The key of the text that tells which rank the player lacks; empty if none.
std::string_view MissingRank(const PvPshopTemplateVO& row) {
  if (row.shopType == Shops::REWARD_SHOP && row.ranking < Shops::selfPvpRank()) return "RankLess";
  if (IsClubShop(row.shopType) && ClubDataCenter::ClubLevel() < row.ranking) return "Club_Level_less";
  return {};
}

}  // namespace

ShopData::ShopData(const PvPshopTemplateVO& row) : tmpl(&row), id(row.ID) { num = GetVipLimitNum(); }

Shared<ShopData> ShopData::WithOwnRow(const PvPshopTemplateVO& row) {
  return MakeShared<OfferWithOwnRow>(row);
}

Amount ShopData::Goods() const { return {tmpl->itemType, tmpl->itemID, tmpl->theNumber}; }
int32_t ShopData::GetCostType() const { return tmpl->sellType; }
int32_t ShopData::GetCostID() const { return tmpl->sellID; }
bool ShopData::IsCanQuickBuy() const { return tmpl->isFast == 1; }
int32_t ShopData::GetCanBuyNum() const { return IsUnlimited(*tmpl) ? -1 : std::max(num, 0); }
int32_t ShopData::GetVipLimitNum() const { return GoodsLimit(*tmpl, RoleDataCenter::Info().vipLv); }
bool ShopData::isCanBuy() const { return GetCanBuyNum() != 0 || tmpl->isGrowth > 0; }
// What can still be bought comes first, and of that what needs the higher VIP level.
std::tuple<bool, int32_t, int32_t> ShopData::Order() const { return {!isCanBuy(), ~tmpl->vip, tmpl->sort}; }

int64_t ShopData::GetPrice(int32_t count) const {
  const int32_t bought = mallInfo ? mallInfo->incrementBuyCount : 0;
  if (mallInfo && mallInfo->isDiscount == 1) return GoodsCost(*tmpl, count, bought, mallInfo->discount);
  return GoodsCost(*tmpl, count, bought);
}

Cost ShopData::CostOf(int32_t count) const { return {GetCostType(), GetCostID(), GetPrice(count)}; }

bool ShopData::CheckCost(int32_t count) const {
  const int32_t currency = tmpl->shopType == Shops::REWARD_SHOP ? 0 : tmpl->sellID;
  if (ShopUtil::GetCostOwnNum(tmpl->sellType, currency) >= GetPrice(count)) return true;
  if (IsPassShop(tmpl->shopType)) {
    Toast("item_not_enough");
  } else {
    MUtils::ShowItemSources(EItemType{tmpl->sellType}, currency);
  }
  return false;
}

void ShopData::Buy(int32_t sellNum) const {
  if (sellNum <= 0 || GetCanBuyNum() == 0)
    return MUtils::ShowNoticeWithoutCancel(TextOf("SHOP_ITEM_REACH_LIMIT"));
  const int32_t shop = tmpl->shopType;
  if (IsPlaneWarShop(shop) && !PlaneWarDataCenter::CheckActivityOpen()) return;
  if (!CheckCost(sellNum)) return;
  if (const auto key = MissingRank(*tmpl); !key.empty()) return MUtils::ShowNoticeWithoutCancel(TextOf(key));

  if (IsPlaneWarShop(shop)) {
    CrossplaneCGMessage::CG_CrossPlane_Buy_Item(tmpl->ID, true);
  } else if (shop == Shops::REWARD_SHOP || IsClubShop(shop) || IsPassShop(shop)) {
    MallCGMessage::CG_Buy_Mall(shop, id, sellNum, true);
  } else {
    ILRContext::CallStaticFunc("ILRShopDataCenter", "Buy", {shop, id, sellNum});
  }
}

}  // namespace game
