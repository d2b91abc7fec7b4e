/*
 * Checks the growth fund's milestones, the tower fund's reset and the dots that go with them.
 * Server answers fill the stores, the role's level decides which milestones can be collected, and
 * FlushDots brings the day dot up to date before it is read. The privilege dot is instead worked
 * out by calling CheckMainCityPrivilegeRP.
 */
#include <gmock/gmock.h>

#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/privileges/funds.h"
#include "data/privileges/month_cards.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/newguide.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::ElementsAre;

struct PrivilegesTest : testing::Test, Stores {
  PrivilegesTest() {
    LoadTables(
        {{"GrowthFundTemplateVO", "ID,receiveLv1,goldIngot1,receiveLv3,goldIngot3\n1,10,100,30,300\n"}});
    LoadRole();
  }
};

TEST_F(PrivilegesTest, AFundMarksPaidMilestonesAndLightsTheDayDotOnce) {
  const auto award = MakeShared<FundRewardInfo>();
  // The same award object serves pay and show, so the level set here is also what a later show
  // reports unless it is changed back.
  const auto pay = [&](int32_t level) {
    award->lv = level;
    Receive<GC_Award_LevelUpFund_Msg>([&](auto& answer) { answer.fundRewardInfo = award; });
  };
  const auto orders = [] {
    std::vector<std::pair<bool, int32_t>> all;
    for (const auto& milestone : GrowthFundDataCenter::GetGrowthFundList()) all.push_back(milestone->Order());
    return all;
  };
  pay(10);
  EXPECT_TRUE(orders().empty()) << "before the fund itself is known";
  const auto show = [&] {
    Receive<GC_Show_LevelUpFund_Msg>([&](auto& answer) {
      answer.isActive = 1;
      answer.fundRewardList = ListOf({award});
    });
    FlushDots();
  };
  // Milestone 10 is paid and 30 is one level away, so there is nothing to collect.
  RoleDataCenter::Info().lv = 29;
  show();
  EXPECT_FALSE(IsDotLit(EmRedPointType::GrowthFundCanAward));
  EXPECT_THAT(orders(), ElementsAre(std::pair(true, 10), std::pair(false, 30)));
  pay(30);
  EXPECT_THAT(orders(), ElementsAre(std::pair(true, 10), std::pair(true, 30)));

  Receive<GC_Show_TowerUpFund_Msg>([](auto& answer) { answer.towerId = 7; });  // without a row
  EXPECT_FALSE(IsDotLit(EmRedPointType::GrowthFundCanAward)) << "for an offer";
  // Only milestone 10 counts as paid again, and level 30 reaches the second one, which lights the
  // dot until it is paid.
  award->lv = 10;
  RoleDataCenter::Info().lv = 30;
  show();
  EXPECT_TRUE(IsDotLit(EmRedPointType::GrowthFundCanAward));
  pay(30);
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::GrowthFundCanAward));
  LogOut();
  EXPECT_TRUE(orders().empty());
  EXPECT_EQ(TowerUpFundDataCenter::State().towerId, 0);
}

TEST_F(PrivilegesTest, ThePrivilegeDotAsksForTheFundAndSparesItsBuyers) {
  Receive<GC_Load_OpenFunction_Msg>([](auto& answer) {
    for (const auto id : {EmFunctionID::GrowthFund, EmFunctionID::RedPoint}) {
      const auto opened = answer.openFunctionList->emplace_back(MakeShared<OpenFunctionBean>());
      opened->openFunctionId = static_cast<int32_t>(id);
    }
  });
  // Drops whatever opening the functions has asked for, so that the checks below see only the
  // requests of the privilege check.
  requests.Take();
  Receive<GC_Active_LevelUpFund_Msg>([](auto& answer) { answer.isActive = 1; });
  CheckMainCityPrivilegeRP();
  EXPECT_FALSE(IsDotLit(EmRedPointType::MainCityPrivilegeNoBuy));
  EXPECT_THAT(requests.Take(), ElementsAre());
  // An answer with isActive left at 0 stands for a player without the fund: the dot lights and the
  // fund is asked for.
  Receive<GC_Active_LevelUpFund_Msg>([](auto&) {});
  CheckMainCityPrivilegeRP();
  EXPECT_TRUE(IsDotLit(EmRedPointType::MainCityPrivilegeNoBuy));
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Show_LevelUpFund"));
}

}  // namespace
}  // namespace game
