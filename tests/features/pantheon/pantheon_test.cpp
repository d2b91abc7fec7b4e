/*
 * Plays the statue screens: drawing parts, setting them in and raising them, waking and raising
 * statues, trying for stars, breaking up what is spare, and looking at another player's pantheon.
 * The tests that pay note the balance before they tap and compare it after a new sign-in, so both
 * the price and its keeping are checked. Draws, raises and attempts are shown over time, so Pass
 * and Settle have to come before the next tap. Rarer outcomes, such as an empty draw or a master
 * stroke, are pushed as answers.
 */
#include "data/items/cost.h"
#include "data/pantheon/pantheon_data_center.h"
#include "enums/items.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/UIPantheonDecomposePanel.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "panels/UIStatuePartsTenUpPopup.h"
#include "panels/UIStatuePartsUpLvSuccessPanel.h"
#include "panels/UIStatuePartsUplvPanel.h"
#include "panels/UIStatueRecruitNewPartsPanel.h"
#include "panels/UIStatueRecruitResultPanel.h"
#include "panels/UIStatueUpLvSuccessPanel.h"
#include "support/game_test.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr int32_t kOffering = 1701, kHammer = 1702, kPearl = 1703;  // items
constexpr int32_t kPartsTab = 2;                                    // where parts of statues are drawn

class PantheonScreensTest : public GameTest {
 protected:
  PantheonScreensTest() : GameTest("veteran") {}

  // A cost of zero is only a way to ask for the balance; nothing is paid.
  static int64_t Items(int32_t id) { return Cost(EItemType::NormalItem, id, 0).Owned(); }
  static int64_t Marble() { return Cost(EItemType::PantheonCurrency, 0, 0).Owned(); }
  static int64_t SpareParts() { return std::ssize(PantheonDataCenter::GetPackPartsDatas()); }
  // Returns a copy, which does not follow later changes, so the tests call it anew for each check.
  static PartInfoNData Part(int32_t statue, int32_t part) {
    return *PantheonDataCenter::GetStatue(statue)->GetPart(part);
  }
  std::string EffectOf(std::string_view name) const {
    return Find(name).GetComponent<UIParticleEffect>()->uiEffectName;
  }
  // Closes the introductions of new parts until the draw has been shown.
  void WatchDraw() {
    // Waits at most 120 * 0.25 = 30 seconds. The introductions have to be closed along the way,
    // because the draw goes on only after each of them.
    for (int i = 0; i < 120 && !IsShown("endButtons"); ++i) {
      Pass(0.25);
      Settle();
      if (IsOpen(panels::UIStatueRecruitNewPartsPanel)) Tap("StatueRecruitNewPartsPanel/continue");
    }
    ASSERT_TRUE(IsShown("endButtons"));
  }
};

TEST_F(PantheonScreensTest, DrawnPartsArePaidForAndKept) {
  const int64_t offerings = Items(kOffering), parts = SpareParts();
  Open(panels::DirectionalRecruitPanel, {kPartsTab});
  Tap("statueFrame/tenBtn");  // the first ten are free
  WatchDraw();
  EXPECT_EQ(SpareParts(), parts + 10);
  EXPECT_EQ(Items(kOffering), offerings);
  // This second ten is paid for: together 20 parts come in, but only 10 offerings go out.
  Tap("oneMoreTimesBtn");
  WatchDraw();
  Tap("backBtn");
  EXPECT_THAT(Texts("statueFrame/tenCost"), ElementsAre("10"));

  SignInAgain();
  EXPECT_EQ(SpareParts(), parts + 20);
  EXPECT_EQ(Items(kOffering), offerings - 10);
}

TEST_F(PantheonScreensTest, NoDrawIsFreeBeforeTheServerSaysSo) {
  // Set before the panel opens, so that its first question about free draws is already refused.
  Serve(Serving::Refusing);
  Open(panels::DirectionalRecruitPanel, {kPartsTab});
  EXPECT_TRUE(IsShown("statueFrame/tenBtn"));
  EXPECT_FALSE(IsShown("oneBtnFreeText") || IsShown("tenBtnFreeText"));
}

TEST_F(PantheonScreensTest, AnEmptyDrawStillEndsAtTheButtons) {
  Open(panels::DirectionalRecruitPanel, {kPartsTab});
  // Nothing was drawn, so there is no part to show, yet the show must run through to its end
  // buttons.
  Answer("GC_Draw_Part", R"({"drawPartList": []})");
  WatchDraw();
  EXPECT_FALSE(IsShown("slot1"));
}

TEST_F(PantheonScreensTest, APartIsPutInPlaceAndRaised) {
  Open(panels::UIPantheonMainUIPanel);
  // Cells count from 0 and statues from 1, so this is statue 2, and its slot2 takes part 202.
  Tap("statueGrid/listGrid/1");  // the Lamplighter lacks one part
  Tap("slot2");
  EXPECT_EQ(Part(2, 202).partLv, 1);
  Pass(1);
  // The same slot now does something else: empty, it took in the part, and filled, it opens the
  // panel that raises it.
  Tap("slot2");
  ASSERT_TRUE(IsOpen(panels::UIStatuePartsUplvPanel));
  const int64_t hammers = Items(kHammer);
  Tap("upLvBtn");
  Pass(2);
  Settle();
  ASSERT_TRUE(IsOpen(panels::UIStatuePartsUpLvSuccessPanel));
  Tap("StatuePartsUpSuccessPanel/continue");

  SignInAgain();
  EXPECT_EQ(Part(2, 202).partLv, 2);
  EXPECT_EQ(Items(kHammer), hammers - 3);
}

TEST_F(PantheonScreensTest, ACompleteStatueWakesAndGrows) {
  Open(panels::UIPantheonMainUIPanel);
  Tap("statueGrid/listGrid/1");
  // The last missing part makes the statue complete, and the dot tells that it can be woken.
  Tap("slot2");
  EXPECT_TRUE(IsShown("wakeDot"));
  Tap("activeBtn");
  Pass(3);
  EXPECT_TRUE(IsShown("levelUpBtn"));
  // Over to statue 1, which is already awake and has a level to gain.
  Tap("statueGrid/listGrid/0");
  const int64_t marble = Marble();
  Tap("levelUpBtn");
  Tap("lvUpBtn");
  EXPECT_EQ(EffectOf("upLvEffect"), "StatueRisesRed");  // as marble is
  Pass(3.5);
  Settle();
  EXPECT_TRUE(IsOpen(panels::UIStatueUpLvSuccessPanel));

  SignInAgain();
  EXPECT_EQ(PantheonDataCenter::GetStatue(2)->servStatueData()->isEnable, 1);
  EXPECT_EQ(PantheonDataCenter::GetStatue(1)->servStatueData()->statueLv, 4);
  EXPECT_EQ(Marble(), marble - 240);
}

TEST_F(PantheonScreensTest, ARefusalIsNeverCelebratedLater) {
  Open(panels::UIPantheonMainUIPanel);
  Tap("statueGrid/listGrid/1");
  Serve(Serving::Refusing);
  Tap("slot2");
  // The server answers again, but no part was set in. Neither the wait nor the change of statue
  // may bring up the message of success.
  Serve(Serving::Usual);
  Pass(3);
  Tap("statueGrid/listGrid/0");
  EXPECT_THAT(Texts(), Not(Contains("The part is in its place.")));
  Tap("statueGrid/listGrid/1");
  Tap("slot2");
  // Shows that the message does come after a real success, so its absence above means something.
  EXPECT_THAT(Texts(), Contains("The part is in its place."));
}

TEST_F(PantheonScreensTest, TenAttemptsStopAtTheStarAndArePaidSingly) {
  Open(panels::UIStatuePartsUplvPanel, {1, 102});  // 780 of 800
  const int64_t pearls = Items(kPearl);
  Tap("starTab");
  Tap("upStarTenBtn");
  Pass(1);
  Settle();
  Tap("stageOk");
  Pass(3);
  EXPECT_THAT(Texts(), Contains("A new star on attempt 1!"));

  SignInAgain();
  EXPECT_EQ(Part(1, 102).partStar, 3);
  // Only the one attempt made is paid for, at 4 pearls; all ten would have cost 40.
  EXPECT_EQ(Items(kPearl), pearls - 4);
}

TEST_F(PantheonScreensTest, TenAttemptsCountUpToWhatTheyHaveEarned) {
  Open(panels::UIStatuePartsUplvPanel, {1, 103});
  Tap("starTab");
  Tap("upStarTenBtn");
  // The part's data already has the final sum when the screen has only begun to count, so the
  // number must be missing at first and there after six seconds.
  const auto earned = Contains(HasSubstr(Join(Part(1, 103).starPlan, "/")));
  EXPECT_THAT(Texts(), Not(earned));
  Pass(6);
  EXPECT_THAT(Texts(), earned);
}

TEST_F(PantheonScreensTest, TenMoreAttemptsTellTheirPrice) {
  Open(panels::UIStatuePartsTenUpPopup);
  for (const int star : {1, 2}) {
    Answer("GC_Part_Upstar_Info", Join(R"({"statueId": 1, "partSite": 1, "partCode": 101, "num": 10,
                                           "upStarInfoList": [{"endStar": )",
                                       star, "}]}"));
    // The price of ten more depends on the star reached: 3 each at one star, 4 each at two.
    EXPECT_THAT(Texts("StatuePartsTenUpPopup/price"), Contains(HasSubstr(star == 1 ? "/30" : "/40")));
  }
}

TEST_F(PantheonScreensTest, AMasterStrokeIsMarked) {
  Open(panels::UIStatuePartsTenUpPopup);
  // The first attempt says nothing of a stroke and must stay unmarked, which shows that the mark
  // belongs to its own cell.
  Answer("GC_Part_Upstar_Info", R"({"statueId": 1, "partSite": 1, "partCode": 101, "num": 10,
                                    "upStarInfoList": [{}, {"isCrit": 1}]})");
  Pass(2);  // until both have come
  EXPECT_FALSE(IsShown("StatuePartsTenUpPopup/grid/listGrid/0/critMark"));
  EXPECT_TRUE(IsShown("StatuePartsTenUpPopup/grid/listGrid/1/critMark"));
}

TEST_F(PantheonScreensTest, TheLastAttemptsOfTenComeIntoSight) {
  Open(panels::UIStatuePartsTenUpPopup);
  Answer("GC_Part_Upstar_Info", R"({"statueId": 1, "partSite": 1, "partCode": 101, "num": 10,
                                    "upStarInfoList": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}]})");
  Pass(8);
  Pass(1);
  // Nobody has dragged the list, so an offset above 0 means that it scrolled along by itself.
  EXPECT_GT(Find("StatuePartsTenUpPopup/grid").GetComponentInChildren<UISuperGrid>()->GetCurrentOffset(), 0);
}

TEST_F(PantheonScreensTest, WhatWasChosenIsBrokenUp) {
  const int64_t parts = SpareParts(), marble = Marble();
  Open(panels::UIPantheonDecomposePanel);
  Tap("rightSuperGrid/listGrid/0/iconCtrl");
  Tap("rightSuperGrid/listGrid/1/iconCtrl");
  // A tap on the left puts the first of the two chosen back, so one part is broken up and one is
  // missing afterwards.
  Tap("leftSuperGrid/listGrid/0/iconCtrl");
  Sent();
  Tap("break");
  Pass(1.5);
  Settle();
  EXPECT_THAT(Sent(), Contains(HasSubstr(R"("num": 1)")));

  SignInAgain();
  EXPECT_EQ(SpareParts(), parts - 1);
  EXPECT_GT(Marble(), marble);
}

TEST_F(PantheonScreensTest, PreciousPartsAreNotBrokenUpUnasked) {
  const auto parts = PantheonDataCenter::GetPackPartsDatas();
  // The position in the pack is used below as the number of the cell, so the grid must list the
  // parts in the same order. The player has to own at least one part above grade 3.
  const auto precious =
      std::ranges::find_if(parts, [](const auto& unit) { return unit.GetPartsGrade() > 3; });
  Open(panels::UIPantheonDecomposePanel);
  Tap(Join("rightSuperGrid/listGrid/", precious - parts.begin(), "/iconCtrl"));
  Sent();
  for (const char* answer : {"CancelBtn", "OKBtn"}) {
    // Stands at the head of the round, so in the second one it sees what cancelling has sent,
    // which must be nothing. What the OK sends is checked after the loop.
    EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Part_Resolve"))));
    Tap("break");
    Tap(answer);
    Pass(1.5);
  }
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Part_Resolve")));
}

TEST_F(PantheonScreensTest, AnotherPlayersPantheonIsOnlyLookedAt) {
  // The panel is not opened by the test but by the answer to this request.
  PantheonCGMessage::CG_Preview_Statue_Info(5);
  Settle();
  ASSERT_TRUE(IsOpen(panels::UIPantheonMainUIPanel));
  EXPECT_FALSE(IsShown("levelUpBtn"));
  EXPECT_FALSE(IsShown("resolveBtn"));
  Sent();
  Tap("slot1");
  EXPECT_THAT(Sent(), IsEmpty());
  Close(panels::UIPantheonMainUIPanel);
  // Which pantheon is shown is kept outside the panel, so closing has to set it back to the
  // player's own.
  EXPECT_EQ(PantheonDataCenter::State().crtPDT, PantheonDataType::PDT_Self);
}

TEST_F(PantheonScreensTest, WithoutStatuesTheScreenIsEmpty) {
  Open(panels::UIPantheonMainUIPanel);
  // Takes the statues away while the screen is open; the page must go with them.
  Answer("GC_Show_Pantheon_Info", R"({"statueInfoList": []})");
  EXPECT_FALSE(IsShown("statuePage"));
}

}  // namespace
}  // namespace game
