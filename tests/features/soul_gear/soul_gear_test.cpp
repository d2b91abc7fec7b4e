/*
 * Works the soul gear screens as a player would: fitting, strengthening, selling, locking and
 * exchanging stones. What the panels show is checked against YuHunDataCenter, which also holds the
 * selection that the strengthening and selling panels share. Several tests log in again at the
 * end, to tell what was really kept from what the client only displayed. The last test builds two
 * pages of the bag on a bare sheet, apart from their usual panel.
 */
#include "data/role/role_data_center.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/format.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "framework/ui_context.h"
#include "panels/HeroInfoPanel.h"
#include "panels/YuHunBagUIPanel.h"
#include "panels/YuHunDetailPanel.h"
#include "panels/YuHunExchangeTypePanel.h"
#include "panels/YuHunSellPanel.h"
#include "panels/YuHunShareShowPanel.h"
#include "panels/YuHunStrengtheningPanel.h"
#include "panels/YuHunStrengtheningSuccessPanel.h"
#include "shell/game_content.h"
#include "support/game_test.h"
#include "widgets/grid/super_grid.h"

namespace game::soul_gear {
namespace {

using testing::Contains;
using testing::HasSubstr;

class SoulGearScreensTest : public GameTest {
 protected:
  static constexpr int64_t kHero = 5001;

  SoulGearScreensTest() : GameTest("veteran") {}

  // Gives null for a place where the hero wears nothing, so tests that go on to use the stone
  // depend on that place being filled.
  static Shared<YuHunData> Worn(int32_t position) {
    const WornYuHun worn = YuHunDataCenter::GetHeroYuHunDic(kHero);
    const auto gear = worn.find(position);
    return gear == worn.end() ? nullptr : gear->second;
  }
  void OpenHero() {
    Open(panels::HeroInfoPanel, {0, kHero});
    Tap("soulGearTab");
  }
  // Lets the screen choose enough material for the next level, then waits for the show and for the
  // answer. Needs the strengthening panel to be open.
  void Strengthen() {
    Tap("addForLevel");
    Tap("materialPage/strengthen");
    Pass(2);
    Settle();
  }
};

TEST_F(SoulGearScreensTest, AFittedStoneIsStrengthenedAndBothAreKept) {
  // The place has to be empty at first, or the stone found there later would prove nothing.
  ASSERT_FALSE(Worn(4));
  OpenHero();
  Tap("slot4");
  Tap("bagPage/yuHunGrid/0");
  Tap("detailPanel1/putOnBtnObj");
  EXPECT_TRUE(IsShown("YuHunBagPanel/sumLines/gain"));
  const auto fitted = Worn(4);
  ASSERT_TRUE(fitted);
  EXPECT_FALSE(IsOpen(panels::YuHunDetailPanel));

  // Copied as a number, since the record behind the pointer may be updated by the strengthening.
  const int32_t level = fitted->serverData->yuhunLv;
  const int64_t coins = RoleDataCenter::Resources().gold;
  const int32_t stones = YuHunDataCenter::GetExpYuHunCount();
  Tap("YuHunBagPanel/slot4");
  Tap("detailPanel1/strengthBtnObj");
  Tap("addForLevel");
  Tap("materialPage/strengthen");
  // The old level has to stay on show although the request is already out. The new one appears
  // after the two seconds below.
  EXPECT_THAT(Texts("stonePage"), Contains(Join("+", level)));  // until the show is over
  Pass(2);
  Settle();
  EXPECT_THAT(Texts("stonePage"), testing::Not(Contains(Join("+", level))));
  EXPECT_THAT(Texts("YuHunStrengtheningSuccessPanel"), Contains(Join("+", level + 1)));
  Tap("YuHunStrengtheningSuccessPanel/continue");

  SignInAgain();
  ASSERT_TRUE(Worn(4));
  // The key tells one stone from another, so this is the same stone and not merely one of its
  // kind.
  EXPECT_EQ(Worn(4)->Key(), fitted->Key());
  EXPECT_EQ(Worn(4)->serverData->yuhunLv, level + 1);
  EXPECT_LT(YuHunDataCenter::GetExpYuHunCount(), stones);
  EXPECT_LT(RoleDataCenter::Resources().gold, coins);
}

TEST_F(SoulGearScreensTest, ARefusedStrengtheningUsesNothingUpAndFreesTheScreen) {
  const int32_t stones = YuHunDataCenter::GetExpYuHunCount();
  Open(panels::YuHunStrengtheningPanel, {Worn(1)->Key()});
  Serve(Serving::Refusing);
  Strengthen();
  Serve(Serving::Usual);
  EXPECT_EQ(YuHunDataCenter::GetExpYuHunCount(), stones);
  // The chosen material survives the refusal, which is why the second try below does not tap
  // "addForLevel" again.
  EXPECT_FALSE(YuHunDataCenter::GetSelection().empty());
  Tap("materialPage/strengthen");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen(panels::YuHunStrengtheningSuccessPanel));
}

TEST_F(SoulGearScreensTest, ARaisedStoneIsNotFedUnasked) {
  constexpr int64_t kRaised = 8708;
  Open(panels::YuHunStrengtheningPanel, {Worn(1)->Key()});
  // Puts the raised stone straight into the selection. The panel then has to ask before using it
  // up, and after "CancelBtn" the stone is still owned.
  YuHunDataCenter::AddSelection(kRaised);
  Tap("materialPage/strengthen");
  Tap("CancelBtn");
  EXPECT_TRUE(YuHunDataCenter::GetYuHunByKey(kRaised));
}

TEST_F(SoulGearScreensTest, WhatAFilterChoseIsSoldForTheShownPrice) {
  const int32_t owned = YuHunDataCenter::GetYuHunCount();
  const int64_t coins = RoleDataCenter::Resources().gold;
  Open(panels::YuHunSellPanel);
  Tap("filterPage/pos1");
  // Noted before the sale, and as a signed number so that it can be subtracted from the count
  // owned.
  const auto chosen = std::ssize(YuHunDataCenter::GetSelection());
  ASSERT_GT(chosen, 0);
  Tap("stonePage/sell");
  // Read while the question is still open. The text has separators between thousands, so the coins
  // gained are formatted in the same way before they are compared.
  const std::string price = Texts("coinCountLabel").at(0);
  Tap("YuHunSellTipsPanel/sure");
  EXPECT_EQ(YuHunDataCenter::GetYuHunCount(), owned - chosen);
  SignInAgain();
  EXPECT_EQ(YuHunDataCenter::GetYuHunCount(), owned - chosen);
  EXPECT_EQ(Format("{0:N0}", RoleDataCenter::Resources().gold - coins), price);
}

TEST_F(SoulGearScreensTest, ALockedStoneLeavesTheSale) {
  Open(panels::YuHunSellPanel);
  const size_t sellable = YuHunDataCenter::GetAllCanSellYuHunList().size();
  // The tap selects the stone, and holding it for 1.5 seconds opens its details, where it can be
  // locked.
  Tap("yuHunGrid/listGrid/0");
  Hold("yuHunGrid/listGrid/0", 1.5);
  Tap("detailPanel1/unlockBtnObj");
  // Locking has three effects at once: the stone is no longer for sale, it leaves the selection,
  // and its details close.
  EXPECT_EQ(YuHunDataCenter::GetAllCanSellYuHunList().size(), sellable - 1);
  EXPECT_TRUE(YuHunDataCenter::GetSelection().empty());
  EXPECT_FALSE(IsOpen(panels::YuHunDetailPanel));
}

TEST_F(SoulGearScreensTest, CrystalsAreExchangedForAStoneOfTheChosenPlace) {
  Open(panels::YuHunBagUIPanel);
  const int32_t owned = YuHunDataCenter::GetYuHunCount();
  Tap("bagPage/exchange");
  Tap("YuHunExchangeTypePanel/listGrid/3");  // the fourth set
  // No place has been chosen yet, so this tap must not send a request.
  Tap("YuHunExchangePosPanel/sure");
  EXPECT_THAT(Sent(), testing::Not(Contains(HasSubstr("CG_Draw_Yuhun"))));
  Tap("place6");
  Tap("YuHunExchangePosPanel/sure");
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(IsOpen(panels::YuHunShareShowPanel));
  EXPECT_FALSE(IsOpen(panels::YuHunExchangeTypePanel));
  // The button shows the present state, so tapping the open lock closes it.
  Tap("YuHunShareShowPanel/unLockObj");
  EXPECT_TRUE(IsShown("YuHunShareShowPanel/lockObj"));
  EXPECT_FALSE(IsShown("YuHunShareShowPanel/unLockObj"));
  // The drawn stone is expected at the end of the list, here and after the login.
  EXPECT_TRUE(YuHunDataCenter::GetNormalYuhunDatas().back()->IsLocked());
  SignInAgain();
  ASSERT_EQ(YuHunDataCenter::GetYuHunCount(), owned + 1);
  const SecStoneConfigureTemplateVO& drawn = *YuHunDataCenter::GetNormalYuhunDatas().back()->templateData;
  // Cell 3 of the list is set 4, as cells count from 0, and "place6" is position 6.
  EXPECT_EQ(std::pair(drawn.typeID, drawn.position), std::pair(4, 6)) << "set and place";
}

TEST_F(SoulGearScreensTest, ASetTellsHowManyOfItsStonesNobodyWears) {
  Open(panels::YuHunBagUIPanel);
  Tap("bagPage/bySet");
  // Read before the tap, which opens the set and fills the grid that is counted next.
  const std::string told = Texts("typesShowGrid/0/haveNum").at(0);
  Tap("typesShowGrid/0");
  EXPECT_EQ(Join(Find("bagPage/yuHunGrid").GetComponentInChildren<UISuperGrid>()->itemInfoCount()), told);
}

TEST_F(SoulGearScreensTest, TheSourcesOfStonesTellNoCount) {
  OpenHero();
  Tap("sources");
  EXPECT_TRUE(IsShown("MaterialOriginPanel/materialName"));
  EXPECT_FALSE(IsShown("MaterialOriginPanel/materialOwnedCount"));
}

TEST_F(SoulGearScreensTest, AllStonesComeOffAtOnce) {
  OpenHero();
  Tap("takeAllOff");
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(YuHunDataCenter::GetHeroYuHunDic(kHero).empty());
  Tap("takeAllOff");
  // With nothing left to take off, the second tap must not ask for confirmation.
  EXPECT_FALSE(IsShown("UILogPanel/OKBtn"));
}

TEST_F(SoulGearScreensTest, AMaterialsCardLetsTheNextTapThrough) {
  Open(panels::YuHunStrengtheningPanel, {Worn(1)->Key()});
  Tap("YuHunGrid/0");
  // The first tap opened a card with details. The second has to reach its cell all the same, so
  // that two stones are chosen.
  Tap("YuHunGrid/1");
  EXPECT_EQ(YuHunDataCenter::GetSelection().size(), 2);
  EXPECT_TRUE(IsOpen(panels::YuHunDetailPanel));
  // A tap on a chosen stone takes it out of the selection and closes the card.
  Tap("YuHunGrid/1");
  EXPECT_EQ(YuHunDataCenter::GetSelection().size(), 1);
  EXPECT_FALSE(IsOpen(panels::YuHunDetailPanel));
  Tap("YuHunGrid/2");
  // The button has to respond although the card is open, and the card gives way to the filter.
  Tap("filterButton");
  EXPECT_FALSE(IsOpen(panels::YuHunDetailPanel));
  EXPECT_TRUE(IsShown("filterAndSortPanel"));
}

// As they stand on a tab of another screen.
TEST_F(SoulGearScreensTest, ThePagesOfTheBagFillThemselves) {
  Node& sheet = World::Current().NewNode("sheet", UIPanelManagerLocal::Instance().UiRoot().Get());
  sheet.AddComponent<UIPanel>();
  // Puts a copy of the page on the sheet, gives it three frames to fill its grid and counts the
  // entries. The page is destroyed afterwards, so that the next one stands on the sheet alone.
  const auto cells = [&](const std::string& piece, std::string_view grid) {
    Node& page = Content().Keep<Template>({piece})[0]->Instantiate(&sheet);
    // Set for the whole tree, so that the page and its children are on the same layer as the rest
    // of the screen.
    page.SetLayerOfTree(sheet.Parent()->Layer());
    Frames(3);
    const int count =
        Find(Join(page.Name(), "/", grid)).GetComponentInChildren<UISuperGrid>()->itemInfoCount();
    page.Destroy();
    return count;
  };
  // The page is expected to open on place 1 and to leave out the stones that heroes wear.
  const auto first = YuHunDataCenter::GetAllYuHunByFilterConditions({.position = 1, .ignoreOnHeros = true});
  EXPECT_EQ(cells("SoulGearPage", "yuHunGrid"), std::ssize(first));
  EXPECT_EQ(cells("ExperienceStonePage", "bagYuhunExpGrid"), YuHunDataCenter::GetExpYuHunCount());
}

}  // namespace
}  // namespace game::soul_gear
