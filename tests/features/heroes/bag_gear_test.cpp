/*
 * Looks at gear on the hero's page for two accounts: a newcomer with a single dagger, and a player
 * who owns pieces of two kinds. Each fixture's constructor opens the page and its gear tab, so the
 * tests begin on it; the second also puts on the best gear. From there they tap slots, tips and
 * lists, and check the panels that open and the messages that explain a refusal.
 */
#include "data/heroes/hero_queries.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "panels/HeroCompoundPanel.h"
#include "panels/HeroInfoPanel.h"
#include "panels/HeroPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/UIEquipmentReplace.h"
#include "support/game_test.h"
#include "widgets/buttons/button3.h"

namespace game::heroes {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;

// Somebody who has won a first dagger, and nothing that is made for one class.
class BagGearTest : public GameTest {
 protected:
  BagGearTest() : GameTest("newcomer") {
    SkipGuide();
    // The bag has to be prepared before SignInAgain, because signing in is what fetches it.
    WillAnswer("GC_Show_EquipBagInfo_List",
               R"({"showEquipBagList": [{"key": 77, "equipId": 1001, "count": 1}]})");
    SignInAgain();
    // Takes the first hero the account has; front() needs the list to hold at least one.
    Open(panels::HeroInfoPanel, {0, HeroQueries::GetHeroData(0, true).front()->Key()});
    Tap("gearTab");
  }
};

TEST_F(BagGearTest, IsWornOnTheHerosPage) {
  Tap("weapon");
  EXPECT_TRUE(IsOpen(panels::HeroChooseEquimentPanel));
  Close(panels::HeroChooseEquimentPanel);
  Tap("wearBest");
  EXPECT_THAT(Texts("weapon"), Contains(HasSubstr("Stagehand's Dagger")));
  // The dagger is already worn, so a second tap finds nothing better and must say so.
  Tap("wearBest");
  EXPECT_THAT(Texts(), Contains("This hero already wears the best you have."));
  Tap("takeOffAll");
  EXPECT_THAT(Texts("weapon"), Contains("Empty"));
}

TEST_F(BagGearTest, ButtonsToLockedScreensAreGreyUntilTheseOpen) {
  Open(panels::HeroPanel);
  // Looks the button up anew at every call, so the state after the server's message is read and
  // not an earlier one.
  const auto is_on = [this] { return Find("BookBtn").GetComponent<UIButton3>()->isEnabled(); };
  EXPECT_FALSE(is_on());
  // The grey button still takes the tap and answers with the level that is needed.
  Tap("BookBtn");
  EXPECT_THAT(Texts(), Contains("Opens at player level 11."));
  constexpr std::string_view kWorkshop = R"({"openFunctionList": [{"openFunctionId": 170}]})";
  // The function opens while the panel is showing, and the button must turn on without the panel
  // being reopened.
  Answer("GC_Update_OpenFunction", kWorkshop);
  EXPECT_TRUE(is_on());
  Tap("BookBtn");
  EXPECT_TRUE(IsOpen(panels::HeroCompoundPanel));
}

// Somebody who owns gear of both kinds.
class BothKindsOfGearTest : public GameTest {
 protected:
  static constexpr int64_t kGerwin = 5001;

  BothKindsOfGearTest() {
    Open(panels::HeroInfoPanel, {0, kGerwin});
    Tap("gearTab");
    Tap("wearBest");
  }
};

TEST_F(BothKindsOfGearTest, ASlotLeadsToThePiecesOfBoth) {
  // The two patterns must be met by different labels, so one text cannot stand for both pieces.
  EXPECT_THAT(Texts("weapon"), IsSupersetOf({HasSubstr("Wayfarer's Axe"), HasSubstr("Ward")}));
  Tap("weapon/secondPiece");
  EXPECT_THAT(Texts("UIEquipmentTips"), Contains("Crest Knife"));
  Tap("btnTakeOff");
  EXPECT_FALSE(IsShown("weapon/secondPiece"));
  // With the second piece taken off, the same place offers its empty slot, which leads to the list
  // of replacements.
  Tap("weapon/secondEmpty");
  EXPECT_TRUE(IsOpen(panels::UIEquipmentReplace));
  Close(panels::UIEquipmentReplace);
  Tap("weapon");
  EXPECT_THAT(Texts("detailPage"), Contains(HasSubstr("Wayfarer's Axe")));
  Tap("refine");
  EXPECT_TRUE(IsOpen(panels::EquipEnhanceAndRefiningPanel)) << "blue gear can be refined";
}

TEST_F(BothKindsOfGearTest, APieceAndAListWithoutOthersLeadToTheChestsThatHoldMore) {
  Tap("weapon/secondPiece");
  Tap("UIEquipmentTips/sources");
  EXPECT_THAT(Texts("MaterialOriginPanel"), Contains("Page's Crest Chest"));
  Close(panels::MaterialOriginPanel);
  // Closing the sources leads back to the piece's tips, from where its replacement list opens;
  // that list has a sources button of its own, checked next.
  Tap("btnReplace");
  Tap("UIEquipmentReplace/sources");
  EXPECT_THAT(Texts("MaterialOriginPanel"), Contains("Squire's Crest Chest"));
}

TEST_F(BothKindsOfGearTest, ATabThatIsClosedTellsWhy) {
  Tap("skinsTab");
  EXPECT_THAT(Texts(), Contains("Opens at player level 15."));
}

}  // namespace
}  // namespace game::heroes
