/*
 * Lights and clears the city dots that belong to shops and times the next request for the
 * special-price shop. The mystery shop's dot follows a daily gate: opening the function lights it
 * and notes the server time, and closing hands that time to the gate.
 */
#include "data/shop/shop_dots.h"

#include <utility>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "data/system/daily_gate.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "framework/dots/red_points.h"
#include "protocol/special_price_shop.h"

namespace game {
namespace {

constexpr DailyGate kShopDotGate{"mainCityShopTimeRp"};

// Zero means that the dot is not lit.
PerLogin<int64_t> shop_dot_lit_at;

}  // namespace

void CheckMainCityShopRP() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::MysteriousShop)) return;
  const bool lit = kShopDotGate.IsOpen();
  *shop_dot_lit_at = lit ? ServerNow() : 0;
  SetDot(EmRedPointType::MysteryShop, lit);
}

void CheckMainCityShopCloseRP() {
  SetDot(EmRedPointType::MysteryShop, 0);
  // The gate gets the time at which the dot was lit, not the time of closing. The exchange leaves
  // 0 behind, so a second call does not close the gate again.
  if (*shop_dot_lit_at > 0) kShopDotGate.Close(std::exchange(*shop_dot_lit_at, 0));
}

bool IsBlackMarketInTown() {
  return IsDotLit(EmRedPointType::BlackMarket) && RoleDataCenter::IsFunctionOpened(EmFunctionID::BlackMarket);
}

void CloseBlackMarket() { SetDot(EmRedPointType::BlackMarket, 0); }

void PriceShopUpdate(Deadline renewed) {
  constexpr int32_t kOpenToAll = 1;  // the other shops are for clubs
  const std::string key = DotKey(EmRedPointType::PriceShopUpdate);
  ClearDot(EmRedPointType::PriceShopUpdate);
  // The old timer goes first, so a deadline that has already passed leaves no request waiting.
  StopLoginTimer(key);
  if (!renewed.Passed())
    AskAtEnd(key, renewed, [] { SpecialPriceShopCGMessage::CG_Show_SpecialPriceShop(kOpenToAll, true); });
}

}  // namespace game
