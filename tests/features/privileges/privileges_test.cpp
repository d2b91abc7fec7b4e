/*
 * Checks what is offered, bought and collected on the panel of monthly cards and the growth fund.
 * The choice between the two cards is tested on records written straight into ChargeDataCenter;
 * the purchases go through the panel and are looked at again after a new sign-in. Dots are lit by
 * hand to see that a visit puts them out.
 */
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/privileges/cards.h"
#include "panels/MonthCardPanel.h"
#include "panels/RechargeCompilationPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/charge.h"

namespace game::privileges {
namespace {

using testing::Contains;
using testing::Not;
using enum EmMonthCardType;

class PrivilegesTest : public GameTest {};

TEST_F(PrivilegesTest, TheHelpOfTheCardsHasBothParts) {
  SignIn("veteran");
  Open(panels::RechargeCompilationPanel);
  Tap("cards/help");
  EXPECT_THAT(Texts("UIHelpPanel"),
              Contains(Join(TextOf("monthlyCardTips8"), "\n", TextOf("monthlyCardTips9"))));
}

TEST_F(PrivilegesTest, TheCardForNewcomersGivesWayToTheGeneralOne) {
  constexpr int32_t kGeneral = 1, kFirst = 9;  // status ids
  const std::optional<int> none;
  // No record is not the same as a record of zero purchases. With the first card bought once, it
  // is still offered if the general one has a record of 0, but gives way if that has none. A
  // purchase of the general card settles it in each case listed.
  const struct {
    std::optional<int> general, first;  // how often it was bought, if the player has its record
    int32_t offered;
  } cases[] = {{none, none, kFirst}, {0, none, kFirst},   {none, 0, kFirst}, {0, 0, kFirst},  {0, 1, kFirst},
               {1, none, kGeneral},  {none, 1, kGeneral}, {1, 0, kGeneral},  {2, 1, kGeneral}};
  for (const auto& [general, first, offered] : cases) {
    auto& cards = ChargeDataCenter::State().monthCardList;
    // The list is rebuilt for each case, or the records of the previous one would decide with it.
    cards.clear();
    for (const auto& [status, times] : {std::pair(kGeneral, general), {kFirst, first}}) {
      if (!times) continue;
      const auto card = cards.emplace_back(MakeShared<MonthCardInfo>());
      card->rechargeId = status;
      card->historyBuyTimes = *times;
    }
    EXPECT_EQ(CardOnOffer(GeneralMonthCardType, FirstMonthCardType)->statusID, offered)
        << general.value_or(-1) << " " << first.value_or(-1);
  }
}

TEST_F(PrivilegesTest, ACardRunsFromItsPurchaseOn) {
  Open(panels::RechargeCompilationPanel);
  EXPECT_THAT(Texts("monthCard"), Contains(TextOf("MonthCard_First")));
  Tap("monthCard/buyCard");
  // Run once after the purchase and once after a new sign-in, so the panel has to say the same
  // from the kept data as it did right away.
  const auto runs = [&] {
    EXPECT_THAT(Texts("monthCard"), Contains(TextOf("Charge_LeftDays", 30)));
    EXPECT_THAT(Texts("monthCard"), Not(Contains(TextOf("MonthCard_First"))));
    EXPECT_THAT(Texts("monthCard"), Contains("$4.99"));
  };
  runs();
  SignInAgain();
  Open(panels::RechargeCompilationPanel);
  runs();
}

TEST_F(PrivilegesTest, ACardTellsTheTimeLeftOnItsLastDay) {
  constexpr int64_t kHour = 3'600'000;
  Open(panels::RechargeCompilationPanel);
  Tap("monthCard/buyCard");
  // A second is taken off each span. Just under 30 hours is more than a day and is rounded up to 2
  // days; just under 5 hours is shown as a clock, of which only hours and minutes are compared
  // because the seconds run on.
  for (const auto& [hours, shown] : {std::pair(30, TextOf("Charge_LeftDays", 2)), {5, "04:59:"}}) {
    for (const auto& card : ChargeDataCenter::State().monthCardList)
      card->endTime = ServerNow() + hours * kHour - 1000;
    Open(panels::MonthCardPanel);
    EXPECT_THAT(Texts("MonthCardPanel"), Contains(testing::StartsWith(shown)));
    Close(panels::MonthCardPanel);
  }
}

TEST_F(PrivilegesTest, TheirDotIsOutOnceTheyWereSeen) {
  for (const EmRedPointType dot :
       {EmRedPointType::MonthCardCanAward, EmRedPointType::MainCityPrivilegeNoBuy}) {
    // Either dot goes out although the panel is opened at the fund and nothing is bought or
    // collected.
    SetDot(dot, 1);
    Open(panels::RechargeCompilationPanel, {static_cast<int32_t>(EmFunctionID::GrowthFund)});
    Close(panels::RechargeCompilationPanel);
    EXPECT_FALSE(IsDotLit(dot));
  }
}

TEST_F(PrivilegesTest, AFundPaysOnceForEachLevelThatWasReached) {
  const auto gems = [] { return OwnedCount(EItemType::Diamond); };
  const int64_t before = gems();
  Open(panels::RechargeCompilationPanel, {static_cast<int32_t>(EmFunctionID::GrowthFund)});
  // Nothing can be collected before the fund is bought. The purchase itself adds no gems, so the
  // 200 come from the one collection.
  EXPECT_FALSE(IsShown("growthFund/collect"));
  Tap("growthFund/buyBtn");
  Tap("growthFund/collect");
  EXPECT_EQ(gems(), before + 200);
  EXPECT_FALSE(IsShown("growthFund/collect"));
  SignInAgain();
  Open(panels::RechargeCompilationPanel, {static_cast<int32_t>(EmFunctionID::GrowthFund)});
  // The fund still counts as bought, and the level that was paid for is not offered a second time.
  EXPECT_THAT(Texts("growthFund"), Contains(TextOf("Fund_Bought")));
  EXPECT_FALSE(IsShown("growthFund/collect"));
}

}  // namespace
}  // namespace game::privileges
