/*
 * Decides which products a customer is offered and in which order, and works out what cards and
 * VIP levels amount to. ProductsFor filters by VIP level, review state and the newcomer flags,
 * then attaches the card details and sorts. The filter itself reads no player data: it sees just
 * the Customer passed in, which Player() fills from the current state.
 */
#include "features/charge/products.h"

#include <algorithm>

#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "framework/dots/function_switches.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"

namespace game::charge {
namespace {

using enum EmMonthCardType;

constexpr int32_t kSoldElsewhere = 1;  // a chargeType

bool IsOffered(const ChargeTemplateVO& product, const Customer& customer) {
  if (product.chargeType == kSoldElsewhere || product.vipLimit > customer.vip) return false;
  if (product.isMonthCard > 0 && customer.in_review) return false;
  // First and general cards exclude each other: with first_month set, the newcomers' month card is
  // offered and the general one is hidden. The week cards follow first_week in the same way.
  switch (EmMonthCardType{product.isMonthCard}) {
    case GeneralMonthCardType: return !customer.first_month;
    case FirstMonthCardType: return customer.first_month;
    case GeneralWeekCardType: return !customer.first_week;
    case FirstWeekCardType: return customer.first_week;
    default: return true;
  }
}

}  // namespace

Customer Customer::Player() {
  return {RoleDataCenter::Info().vipLv, FunctionOpenMgr::Current().hideInReview,
          ChargeDataCenter::GetIsFirstMonthCard(), ChargeDataCenter::GetIsFirstWeekCard()};
}

std::vector<RechargeItemData> ProductsFor(const Customer& customer) {
  std::vector<RechargeItemData> products;
  for (const auto& product : ChargeDataCenter::GetChargeStatusTempData()) {
    if (!IsOffered(*product, customer)) continue;
    const bool can_run = product->isMonthCard > 0 && EmMonthCardType{product->isMonthCard} != ForeverCardType;
    products.push_back({product, can_run ? ChargeDataCenter::GetMonthCardInfo(product->statusID) : nullptr});
  }
  // Negating the card type puts the highest type first and products that are no cards, type 0,
  // last. Equal types go by rising ID.
  std::ranges::sort(products, {}, [](const RechargeItemData& item) {
    return std::pair(-item.product->isMonthCard, item.product->ID);
  });
  return products;
}

static int32_t DaysOf(EmMonthCardType card) {
  switch (card) {
    case GeneralMonthCardType:
    case FirstMonthCardType: return 30;
    case GeneralWeekCardType:
    case FirstWeekCardType: return 7;
    default: return 0;
  }
}

int64_t GemsOf(const ChargeTemplateVO& card) {
  const int32_t days = DaysOf(EmMonthCardType{card.isMonthCard});
  // Widened before multiplying, so that the product can't overflow 32 bits. A week card with 50 at
  // once and 100 a day gives 50 + 100 * 7 = 750.
  return days == 0 ? 0 : card.awardNum + int64_t{card.monthCardDailyGet} * days;
}

VipGoal NextVipLevel(int32_t level) {
  const int32_t highest = StaticDataCenter::GetConstVO()->vip;
  // With a highest level of 15, level 14 aims at 15, and level 15 stays at 15 instead of looking
  // for a row 16; reached tells the two apart.
  const int32_t next = std::min(level + 1, highest);
  const auto row = VipTemplateVODataCenter::GetTemplateVO(next, true);
  return {next, row ? row->vipIntegral : 0, level >= highest};
}

}  // namespace game::charge
