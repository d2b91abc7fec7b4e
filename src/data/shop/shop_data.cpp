/*
 * Turns a row of the shop table and the server's record of the player's purchases into an offer
 * that can be priced, checked and bought. Buying runs the check first, which either passes or
 * shows the player the obstacle, and then picks the request by shop type. Plane-war shops have
 * their own request, some shops send the mall request directly, and the others reach it through a
 * script function called by name. The number left starts at the VIP limit; past purchases are
 * taken off by the code that attaches the record.
 */
#include <algorithm>

#include "data/items/cost.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/role/role_data_center.h"
#include "data/shop/goods_state.h"
#include "protocol/crossplane.h"
#include "shell/notices.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/shop.h"
#include "tables/rules/prices.h"

namespace game {
namespace {

using Shops = ShopDataCenter;

// The base constructor still reads the caller's row, because own_row does not exist until it has
// finished. Only then is tmpl pointed at the copy, so the caller's row need not outlive the offer.
struct OfferWithOwnRow : ShopData {
  explicit OfferWithOwnRow(const PvPshopTemplateVO& row) : ShopData(row), own_row(row) { tmpl = &own_row; }
  const PvPshopTemplateVO own_row;
};

struct EndArgument : Record {
  explicit EndArgument(RequestEnded ended) : ended(std::move(ended)) {}
  RequestEnded ended;
};

// The fourth argument may be left out, in which case an empty RequestEnded goes with the request.
// The indexes here must match the order of the list that ShopData::Buy passes.
const ScriptEntry kBuyEntry("ILRShopDataCenter", "Buy", [](const Args& args) -> Value {
  MallCGMessage::CG_Buy_Mall(args.at(0).As<int32_t>(), args.at(1).As<int32_t>(), args.at(2).As<int32_t>(),
                             true,
                             args.size() > 3 ? args[3].As<Shared<EndArgument>>()->ended : RequestEnded());
  return {};
});

bool IsUnlimited(const PvPshopTemplateVO& row) {
  return ShopLimitType{row.shopModel} == ShopLimitType::NoLimit;
}
bool IsPassShop(int32_t shop) {
  return shop == Shops::NEWBATTLEPASS_SHOP || shop == Shops::NEWCOPYBATTLEPASS_SHOP;
}
bool IsClubShop(int32_t shop) { return shop == Shops::CLUB_NORMAL_SHOP || shop == Shops::CLUB_REWARD_SHOP; }
// A range test, so the three plane-war values must stay adjacent in ShopType.
bool IsPlaneWarShop(int32_t shop) { return shop >= Shops::PLANEWAR_SHOP1 && shop <= Shops::PLANEWAR_SHOP3; }

}  // namespace

ShopData::ShopData(const PvPshopTemplateVO& row) : tmpl(&row), id(row.ID) { num = GetVipLimitNum(); }

Shared<ShopData> ShopData::WithOwnRow(const PvPshopTemplateVO& row) {
  return MakeShared<OfferWithOwnRow>(row);
}

Amount ShopData::Goods() const { return {tmpl->itemType, tmpl->itemID, tmpl->theNumber}; }
int32_t ShopData::GetCostType() const { return tmpl->sellType; }
int32_t ShopData::GetCostID() const { return tmpl->sellID; }
bool ShopData::IsCanQuickBuy() const { return tmpl->isFast == 1; }
// A num below zero is raised to 0, because -1 would read as unlimited.
int32_t ShopData::GetCanBuyNum() const { return IsUnlimited(*tmpl) ? -1 : std::max(num, 0); }
int32_t ShopData::GetVipLimitNum() const { return GoodsLimit(*tmpl, RoleDataCenter::Info().vipLv); }
// Unlimited goods give -1, which passes the test against 0. A row with isGrowth above 0 passes
// even with nothing left.
bool ShopData::isCanBuy() const { return GetCanBuyNum() != 0 || tmpl->isGrowth > 0; }
// What can still be bought comes first, and of that what needs the higher VIP level.
std::tuple<bool, int32_t, int32_t> ShopData::Order() const { return {!isCanBuy(), ~tmpl->vip, tmpl->sort}; }

// The price depends on the purchases already recorded, not just on count. Until a record arrives,
// bought is 0 and no discount applies.
int64_t ShopData::GetPrice(int32_t count) const {
  const int32_t bought = mallInfo ? mallInfo->incrementBuyCount : 0;
  if (mallInfo && mallInfo->isDiscount == 1) return GoodsCost(*tmpl, count, bought, mallInfo->discount);
  return GoodsCost(*tmpl, count, bought);
}

Cost ShopData::CostOf(int32_t count) const {
  const bool takes_items = tmpl->shopType != Shops::REWARD_SHOP;
  return {GetCostType(), takes_items ? GetCostID() : 0, GetPrice(count)};
}

bool ShopData::Check(int32_t count) {
  if (IsPlaneWarShop(tmpl->shopType) && !PlaneWarDataCenter::CheckActivityOpen()) return false;
  const GoodsState state = StateOf(Shared<ShopData>(this), Buyer::Player(), count);
  if (state.sale == GoodsState::Sale::Open) return true;
  if (state.sale != GoodsState::Sale::TooDear) {
    // A notice key is turned into its text; without one the ready-made note is shown.
    MUtils::ShowNoticeWithoutCancel(state.notice.empty() ? state.note : TextOf(state.notice));
  } else if (IsPassShop(tmpl->shopType)) {
    Toast("item_not_enough");  // nothing but the pass brings more
  } else {
    CostOf(count).ShowOrigin();
  }
  return false;
}

void ShopData::Buy(int32_t sellNum, const RequestEnded& ended) {
  // When the check refuses, no request is sent and ended is not handed on.
  if (!Check(sellNum)) return;
  const int32_t shop = tmpl->shopType;
  if (IsPlaneWarShop(shop)) {
    CrossplaneCGMessage::CG_CrossPlane_Buy_Item(tmpl->ID, true, ended);
  } else if (shop == Shops::REWARD_SHOP || IsClubShop(shop) || IsPassShop(shop)) {
    MallCGMessage::CG_Buy_Mall(shop, id, sellNum, true, ended);
  } else {
    ILRContext::CallStaticFunc("ILRShopDataCenter", "Buy",
                               {shop, id, sellNum, MakeShared<EndArgument>(ended)});
  }
}

}  // namespace game
