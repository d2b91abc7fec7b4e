/*
 * Answers questions about offers, prices and cards from two sources: the state that the server's
 * answers fill in, reached through State(), and the charge tables. Lookups by status or card type
 * go through IsOnSale, so they find only products of the running app id. A bought card is tied to
 * its product by that same lookup, and the questions about time left and first purchase build on
 * it. An offer whose message hasn't come yet counts as closed.
 */
#include "data/charge/charge_data_center.h"

#include "core/durations.h"
#include "core/lifetime.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/ui_context.h"
#include "panels/VanTorPanel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Charges = ChargeDataCenter;

// GC_Get_SeckillReward writes the same 3 into `status` under a name of its own, so the two have to
// change together.
constexpr int32_t kNoBestSell = -1, kBestSellFinished = 3;

PerLogin<ChargeState> charge_state;

// A product needs both: its `platform` is the running app's id, and its status has a row in the
// status table. A row that fails either is invisible to the lookups below.
bool IsOnSale(const ChargeTemplateVO& row) {
  return row.platform == RolePort::Get().AppId() &&
         ChargeStatusTemplateVODataCenter::CheckHasID(row.statusID);
}

Charges::Product FirstOnSale(std::span<const ChargeTemplateVO* const> rows) {
  for (const ChargeTemplateVO* row : rows) {
    if (IsOnSale(*row)) return row;
  }
  return nullptr;
}

// A record of the general card decides alone if there is one: it must show no purchase, and the
// `first` product must be on sale. Only without it does the record of the first card count. With
// neither record the answer is false.
bool IsFirstCard(EmMonthCardType first, EmMonthCardType general) {
  if (const auto card = Charges::GetMonthCardInfoByMonthType(general)) {
    return card->historyBuyTimes < 1 && Charges::GetChargeTemplateVOByMonthCardType(first);
  }
  const auto card = Charges::GetMonthCardInfoByMonthType(first);
  return card && card->historyBuyTimes < 1;
}

// The rate table has a column for each language, found by the language's name. A product without a
// row there, a language without a column or a column that isn't Float falls back to `chargeRmb`.
float LocalPrice(const ChargeTemplateVO& product) {
  const auto rates = ChargeExchangeRateTemplateVODataCenter::GetTemplateVO(product.ID, false);
  const Column* column = ChargeExchangeRateTemplateVO::table.FindColumn(Localization::curLanguage());
  return rates && column && column->type == ColumnType::Float ? column->Get<float>(rates.Get())
                                                              : product.chargeRmb;
}

}  // namespace

ChargeState& ChargeDataCenter::State() { return *charge_state; }

bool ChargeDataCenter::IsFirstRechargeOver() {
  const auto& offer = State().firstRechargeDayInfo;
  return !offer || Deadline::At(offer->surplusTime).Passed();
}

bool ChargeDataCenter::NewFirstRechargeGiftIsOpen() {
  const auto& offer = State().firstRechargeDayInfo;
  if (!offer || !RoleDataCenter::IsFunctionOpened(EmFunctionID::FisrtRecharge)) return false;
  if (offer->chargeFirst == 0) return !IsFirstRechargeOver();
  // Each of the next days brings a gift, and `status` is 1 while one waits. After the last one it stays 1,
  // and `days` stands behind them all.
  const auto constants = firstChargeConsTemplateVODataCenter::GetTemplateVO(1, true);
  // If `claimTimes` is 3, a `status` of 1 keeps the gift open while `days` is 3 and closes it once
  // `days` is 4. Any other `status` keeps it open whatever the day.
  return offer->status != 1 || (constants && offer->days <= constants->claimTimes);
}

bool ChargeDataCenter::IsFitToShowBestSellOpen() {
  const auto& offer = State().bestSellData;
  return offer && !GetBestSellEnd().Passed() && offer->seckillid != kNoBestSell &&
         offer->status != kBestSellFinished;
}

Deadline ChargeDataCenter::GetBestSellEnd() {
  return State().bestSellData ? State().bestSellData->surplustime : Deadline();
}

std::vector<Charges::Product> ChargeDataCenter::GetChargeStatusTempData() {
  std::vector<Product> products;
  for (const ChargeTemplateVO& row : ChargeTemplateVODataCenter::All()) {
    if (IsOnSale(row)) products.push_back(&row);
  }
  return products;
}

Charges::Product ChargeDataCenter::GetChargeTemplateVOByStatus(int32_t status) {
  return FirstOnSale(AllBy<&ChargeTemplateVO::statusID>(status));
}

// `second` is tried only if `first` has no product on sale, so the order of the arguments is a
// preference.
Charges::Product ChargeDataCenter::GetChargeTemplateVOByMonthCardType(EmMonthCardType first,
                                                                      EmMonthCardType second) {
  for (const EmMonthCardType type : {first, second}) {
    if (type == EmMonthCardType::Null) continue;
    if (const Product card = FirstOnSale(AllBy<&ChargeTemplateVO::isMonthCard>(static_cast<int32_t>(type))))
      return card;
  }
  return nullptr;
}

std::string ChargeDataCenter::GetPriceWithMultilanguage(int32_t id) {
  const Product product = id < 0 ? nullptr : ChargeTemplateVODataCenter::GetTemplateVO(id, true);
  if (!product) return "0";
  const float price = LocalPrice(*product);
  // A price without a fraction is shown as an integer: 30.0 goes through FormatNumber as 30, while
  // 4.99 differs from its whole part 4 and is formatted as it is.
  const auto whole = static_cast<int64_t>(price);
  return static_cast<float>(whole) == price ? MUtils::FormatNumber(whole) : Format("{0}", price);
}

// The panel opens only if neither function has been switched off; one of them being off is enough
// to go straight to the SDK.
void ChargeDataCenter::ChooseWayToCharge(const ChargeTemplateVO& chargeVO) {
  for (const EmFunctionID way : {EmFunctionID::VANTOR_IOS_CHARGE, EmFunctionID::VANTOR_PANEL_OPEN}) {
    if (FunctionOpenMgr::Current().CheckFunctionOffByGM(static_cast<int32_t>(way)))
      return RolePort::Get().SDKRecharge(chargeVO);
  }
  const auto opening = UIPanelManagerGlobal::Instance().OpenPanelAwait(std::string(panels::VanTorPanel));
  // The callback holds the product by reference, so the row must live until the panel has opened.
  // A panel that isn't a PaymentChoiceScreen gets no product.
  opening.OnCompleted([opening, &chargeVO] {
    auto* screen = dynamic_cast<PaymentChoiceScreen*>(opening.GetResult().Get());
    if (screen) screen->SetChargeTmpl(chargeVO);
  });
}

Shared<MonthCardInfo> ChargeDataCenter::GetMonthCardInfo(int32_t chargeId) {
  for (const auto& card : State().monthCardList) {
    if (card->rechargeId == chargeId) return card;
  }
  return nullptr;
}

Shared<MonthCardInfo> ChargeDataCenter::GetMonthCardInfoByMonthType(EmMonthCardType monthCardType) {
  for (const auto& card : State().monthCardList) {
    // The card's `rechargeId` is looked up as a `statusID`, so a card whose product isn't on sale
    // in this app is passed over.
    const Product product = GetChargeTemplateVOByStatus(card->rechargeId);
    if (product && EmMonthCardType{product->isMonthCard} == monthCardType) return card;
  }
  return nullptr;
}

int32_t ChargeDataCenter::ExtraTriesWithCard() {
  const bool open = RoleDataCenter::IsFunctionOpened(EmFunctionID::MonthCardDailyTaskBuyTime);
  return open ? StaticDataCenter::GetConstVO()->monthlyCardBuyNum : 0;
}

// The -1 for a missing card and the zero or negative rest of an ended one fail the same test.
int32_t ChargeDataCenter::ExtraTriesOfCard() { return MonthCardTimeLeft() > 0 ? ExtraTriesWithCard() : 0; }

int64_t ChargeDataCenter::MonthCardTimeLeft() {
  const auto card = GetMonthCardInfoByMonthType(EmMonthCardType::GeneralMonthCardType);
  return card ? card->endTime - ServerNow() : -1;
}

bool ChargeDataCenter::GetIsFirstMonthCard() {
  return IsFirstCard(EmMonthCardType::FirstMonthCardType, EmMonthCardType::GeneralMonthCardType);
}
bool ChargeDataCenter::GetIsFirstWeekCard() {
  return IsFirstCard(EmMonthCardType::FirstWeekCardType, EmMonthCardType::GeneralWeekCardType);
}

Charges::CardTime ChargeDataCenter::GetMonthCardRemainTime(const Shared<MonthCardInfo>& monthCard) {
  if (!monthCard || monthCard->endTime <= 0) return {};
  const int64_t left = monthCard->endTime - ServerNow();
  // Under a day the exact rest is returned with 0 days. From a day on only days are, and a rest of
  // an hour or more counts as another: 2 days and 30 minutes give 2, 2 days and 1 hour give 3.
  if (left < kDay) return {0, left};
  const bool counts_rest = left % kDay >= kHour;  // as one more day
  return {static_cast<int32_t>(left / kDay) + counts_rest, 0};
}

// Drops the rest, unlike GetMonthCardRemainTime: 2 days and 23 hours give 2 here and 3 there.
int32_t ChargeDataCenter::GetMonthCardRemainTimeInt(const MonthCardInfo& monthCard) {
  return static_cast<int32_t>((monthCard.endTime - ServerNow()) / kDay);
}

}  // namespace game
