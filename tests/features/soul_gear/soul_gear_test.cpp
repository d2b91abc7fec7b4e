#include "data/role/role_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/format.h"
#include "panels/HeroInfoPanel.h"
#include "panels/YuHunBagUIPanel.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunExchangeTypePanel.h"
#include "panels/YuHunSellPanel.h"
#include "panels/YuHunShareShowPanel.h"
#include "panels/YuHunStrengtheningPanel.h"
#include "panels/YuHunStrengtheningSuccessPanel.h"
#include "support/game_test.h"

namespace game::soul_gear {
namespace {

using testing::Contains;
using testing::HasSubstr;

class SoulGearScreensTest : public GameTest {
 protected:
  static constexpr int64_t kHero = 5001;

  SoulGearScreensTest() : GameTest("veteran") {}

  static Shared<YuHunData> Worn(int32_t position) {
    const WornYuHun worn = YuHunDataCenter::GetHeroYuHunDic(kHero);
    const auto gear = worn.find(position);
    return gear == worn.end() ? nullptr : gear->second;
  }
  void OpenHero() {
    Open(UIPanelDefine::HeroInfoPanel, {0, kHero});
    Tap("soulGearTab");
  }
  void Strengthen() {
    Tap("addForLevel");
    Tap("stonePage/strengthen");
    Pass(2);
    Settle();
  }
};

TEST_F(SoulGearScreensTest, AFittedStoneIsStrengthenedAndBothAreKept) {
  ASSERT_FALSE(Worn(4));
  OpenHero();
  Tap("slot4");
  Tap("bagPage/yuHunGrid/0");
  Tap("detailPanel1/putOnBtnObj");
  const auto fitted = Worn(4);
  ASSERT_TRUE(fitted);
  EXPECT_FALSE(IsOpen(UIPanelDefine::YuHunDetailPanel));

  const int32_t level = fitted->serverData->yuhunLv;
  const int64_t coins = RoleDataCenter::Resources().gold;
  const int32_t stones = YuHunDataCenter::GetExpYuHunCount();
  Tap("YuHunBagPanel/slot4");
  Tap("detailPanel1/strengthBtnObj");
  Strengthen();
  EXPECT_THAT(Texts("YuHunStrengtheningSuccessPanel"), Contains(Join("+", level + 1)));
  Tap("YuHunStrengtheningSuccessPanel/continue");

  SignInAgain();
  ASSERT_TRUE(Worn(4));
  EXPECT_EQ(Worn(4)->Key(), fitted->Key());
  EXPECT_EQ(Worn(4)->serverData->yuhunLv, level + 1);
  EXPECT_LT(YuHunDataCenter::GetExpYuHunCount(), stones);
  EXPECT_LT(RoleDataCenter::Resources().gold, coins);
}

TEST_F(SoulGearScreensTest, ARefusedStrengtheningUsesNothingUpAndFreesTheScreen) {
  const int32_t stones = YuHunDataCenter::GetExpYuHunCount();
  Open(UIPanelDefine::YuHunStrengtheningPanel, {Worn(1)->Key()});
  Serve(Serving::Refusing);
  Strengthen();
  Serve(Serving::Usual);
  EXPECT_EQ(YuHunDataCenter::GetExpYuHunCount(), stones);
  EXPECT_FALSE(YuHunDataCenter::GetSelection().empty());
  Tap("stonePage/strengthen");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen(UIPanelDefine::YuHunStrengtheningSuccessPanel));
}

TEST_F(SoulGearScreensTest, WhatAFilterChoseIsSoldForTheShownPrice) {
  const int32_t owned = YuHunDataCenter::GetYuHunCount();
  const int64_t coins = RoleDataCenter::Resources().gold;
  Open(UIPanelDefine::YuHunSellPanel);
  Tap("filterPage/pos1");
  const auto chosen = std::ssize(YuHunDataCenter::GetSelection());
  ASSERT_GT(chosen, 0);
  Tap("stonePage/sell");
  const std::string price = Texts("coinCountLabel").at(0);
  Tap("YuHunSellTipsPanel/sure");
  EXPECT_EQ(YuHunDataCenter::GetYuHunCount(), owned - chosen);
  SignInAgain();
  EXPECT_EQ(YuHunDataCenter::GetYuHunCount(), owned - chosen);
  EXPECT_EQ(Format("{0:N0}", RoleDataCenter::Resources().gold - coins), price);
}

TEST_F(SoulGearScreensTest, ALockedStoneLeavesTheSale) {
  Open(UIPanelDefine::YuHunSellPanel);
  const size_t sellable = YuHunDataCenter::GetAllCanSellYuHunList().size();
  Tap("yuHunGrid/listGrid/0");
  Hold("yuHunGrid/listGrid/0", 1.5);
  Tap("detailPanel1/unlockBtnObj");
  EXPECT_EQ(YuHunDataCenter::GetAllCanSellYuHunList().size(), sellable - 1);
  EXPECT_TRUE(YuHunDataCenter::GetSelection().empty());
  EXPECT_FALSE(IsOpen(UIPanelDefine::YuHunDetailPanel));
}

TEST_F(SoulGearScreensTest, CrystalsAreExchangedForAStoneOfTheChosenPlace) {
  Open(UIPanelDefine::YuHunBagUIPanel);
  const int32_t owned = YuHunDataCenter::GetYuHunCount();
  Tap("bagPage/exchange");
  Tap("YuHunExchangeTypePanel/listGrid/3");
  Tap("YuHunExchangePosPanel/sure");
  EXPECT_THAT(Sent(), testing::Not(Contains(HasSubstr("CG_Draw_Yuhun"))));
  Tap("place6");
  Tap("YuHunExchangePosPanel/sure");
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(IsOpen(UIPanelDefine::YuHunShareShowPanel));
  EXPECT_FALSE(IsOpen(UIPanelDefine::YuHunExchangeTypePanel));
  SignInAgain();
  ASSERT_EQ(YuHunDataCenter::GetYuHunCount(), owned + 1);
  const SecStoneConfigureTemplateVO& drawn = *YuHunDataCenter::GetNormalYuhunDatas().back()->templateData;
  EXPECT_EQ(std::pair(drawn.typeID, drawn.position), std::pair(4, 6));
}

TEST_F(SoulGearScreensTest, AllStonesComeOffAtOnce) {
  OpenHero();
  Tap("takeAllOff");
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(YuHunDataCenter::GetHeroYuHunDic(kHero).empty());
  Tap("takeAllOff");
  EXPECT_FALSE(IsShown("UILogPanel/OKBtn"));
}

}  // namespace
}  // namespace game::soul_gear
