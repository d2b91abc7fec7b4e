/*
 * Keeps the month cards that the server sends in ChargeDataCenter's state and decides when the
 * dots of the city's privileges light up. A full list or a single update replaces the stored cards
 * and is then published. The full list also triggers CheckMainCityPrivilegeRP, which lights a dot
 * for a player who has neither the role-level fund nor a running card.
 */
#include "data/privileges/month_cards.h"

#include <algorithm>
#include <utility>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/mirror.h"
#include "data/privileges/funds.h"
#include "data/publish.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "data/system/daily_gate.h"
#include "data_types/MONTH_CARD_DATA.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

constexpr DailyGate kPrivilegeDotGate{"mainCityPriviligeTimeRp"};

// Raised only when the request is really sent: while the function is closed, the check stops
// before the exchange, and a later call can still ask.
PerLogin<bool> growth_fund_asked_for;

void KeepMonthCard(const Shared<MonthCardInfo>& card) {
  if (ChargeStatusTemplateVODataCenter::CheckHasID(card->rechargeId))
    ChargeDataCenter::State().monthCardList.push_back(card);
}

void GC_Show_MonthCard_Info(const Shared<GC_Show_MonthCard_Info_Msg>& msg) {
  ChargeState& state = ChargeDataCenter::State();
  state.monthCardList.clear();
  for (const auto& card : ItemsOf(msg->monthCardList)) KeepMonthCard(card);
  const bool reward_waits =
      std::ranges::any_of(state.monthCardList, [](auto& card) { return card->status == 0; });
  // The exchange runs only if a reward waits, so a list without one leaves the flag up for a later
  // list. Once the dot is lit, the flag is down.
  if (reward_waits && std::exchange(state.newDayPrivileRedpoint, false))
    SetDot(EmRedPointType::MonthCardCanAward, 1);
  Publish(EmDataType::MONTH_CARD_DATA);
  TouchDots(CheckMainCityPrivilegeRP);
}

void GC_Update_MonthCard_Info(const Shared<GC_Update_MonthCard_Info_Msg>& msg) {
  // The field holds a single card despite its name. The old entry goes first, so the update
  // doesn't list the card twice; the new one lands at the end.
  std::erase_if(ChargeDataCenter::State().monthCardList,
                [&](auto& card) { return card->rechargeId == msg->monthCardList->rechargeId; });
  KeepMonthCard(msg->monthCardList);
  Publish(EmDataType::MONTH_CARD_DATA);
}

const AnswerHandlers kMonthCardHandlers{GC_Show_MonthCard_Info, GC_Update_MonthCard_Info};

}  // namespace

void CheckMainCityPrivilegeRP() {
  if (!IsShowRedPoint()) return;
  const int32_t bought = GrowthFundDataCenter::State().IsActive;
  // The fund has a dot of its own.
  if (bought == 0 && RoleDataCenter::IsFunctionOpened(EmFunctionID::GrowthFund) &&
      !std::exchange(*growth_fund_asked_for, true))
    LevelupfundCGMessage::CG_Show_LevelUpFund(true);
  const auto runs = [](const auto& card) { return card->endTime > ServerNow(); };
  if (bought == 1 || !kPrivilegeDotGate.IsOpen() ||
      std::ranges::any_of(ChargeDataCenter::State().monthCardList, runs))
    return;
  SetDot(EmRedPointType::MainCityPrivilegeNoBuy, 1);
  SetDot(EmRedPointType::GrowthFoundation, 0);  // one of the two doors is enough
  // Closed only once the dot is lit, so the early returns above don't use up the day's showing.
  kPrivilegeDotGate.Close();
}

// What the player has seen stays out for today.
void CheckMainCityPricilegeCloseRP() {
  // Without this, the next full list with a waiting reward would light the dot again.
  ChargeDataCenter::State().newDayPrivileRedpoint = false;
  SetDot(EmRedPointType::MonthCardCanAward, 0);
  SetDot(EmRedPointType::MainCityPrivilegeNoBuy, 0);
  SetDot(EmRedPointType::GrowthFoundation, 0);
}

}  // namespace game
