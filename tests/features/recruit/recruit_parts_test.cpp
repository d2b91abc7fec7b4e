/*
 * Tries the parts that recruiting is built from, some inside the recruit panels and some alone on
 * the gallery page "RecruitParts", where Part<> hands out a widget to be set up by the test. Tests
 * that draw use WaitForCards to get through the ceremony, then compare what the player owns with
 * the trainer's known beginnings.
 */
#include "app/widget_gallery.h"
#include "data/heroes/hero_queries.h"
#include "data/role/role_data_center.h"
#include "engine/input.h"
#include "features/recruit/public/recruit_controls.h"
#include "features/recruit/recruit_widgets.h"
#include "features/recruit/result_cards.h"
#include "features/recruit/waiting.h"
#include "panels/HeroAttributePanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/UIRecruitEggOpenPanel.h"
#include "shell/texts.h"
#include "support/constants.h"

namespace game::recruit {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Gt;
using testing::Le;

class RecruitPartsTest : public WidgetGalleryTest {
 protected:
  // The tests add to this number instead of counting first, so it has to match what the trainer's
  // account starts with.
  static constexpr int kOwnedBefore = 6;  // heroes

  RecruitPartsTest() { SignIn("trainer"); }

  // Runs up to 60 rounds of half a second and taps past each hero who is introduced. It does not
  // fail when the rounds run out; the checks that follow have to notice. The frames at the end let
  // the cards come to rest.
  void WaitForCards() {
    for (int i = 0; i < 60 && !IsShown("okBtn"); ++i) {
      Pass(0.5);
      Settle();
      if (IsShown("clickToSkipTip")) Tap("showHeroCtrl");
    }
    Frames(25);
  }
};

TEST_F(RecruitPartsTest, AFriendshipDrawRepeatsSinglyAtThePriceItShows) {
  Open(panels::RecruitPanel);
  Tap("leftBtn");
  Pass(2);
  Tap("friendRecruit/tenBtn");
  Tap("OKBtn");
  WaitForCards();
  LeavePicture("friendship");
  EXPECT_EQ(RoleDataCenter::Resources().friendship, 30);
  EXPECT_THAT(Texts("againConsumeItem"), Contains("10"));
  Tap("againBtn");
  // By now eleven draws are made, so the hero count below can reach 6 + 11 = 17. It must be above
  // 7, which takes a hero from at least two of them.
  WaitForCards();
  EXPECT_EQ(RoleDataCenter::Resources().friendship, 20);
  // Some hearts bring scraps.
  EXPECT_THAT(HeroQueries::GetHeroDataCount(), AllOf(Gt(kOwnedBefore + 1), Le(kOwnedBefore + 10 + 1)));
}

TEST_F(RecruitPartsTest, AnEventsPoolDrawsOnceWithoutTheRecruitPanel) {
  Show("RecruitParts");
  auto& pool = Part<UIRecruitItemCtrl>("eventPool");
  // Both ids are set before SetData(), so that the widget is filled for this pool.
  pool.recruitOnceID = EmRecruitType::Senior;
  pool.recruitTenTimesID = EmRecruitType::Senior10;
  pool.SetData();
  Find("heroBlock").Send("SetData", {HeroQueries::GetHeroDataByKey(5001)});
  Frames(3);
  LeavePicture("recruit_parts");
  EXPECT_TRUE(IsShown("firstTenDiaTips"));
  EXPECT_THAT(Texts("heroBlock"), Contains("Marlow"));
  Tap("onceBtn");
  // A second click while the first draw is under way. That the count ends at one more hero shows
  // it was ignored.
  pool.OnPlayOnceBtnClicked();
  EXPECT_FALSE(IsOpen(panels::RecruitResultPanel));
  WaitForCards();
  EXPECT_TRUE(IsShown("card 1"));
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), kOwnedBefore + 1);
}

TEST_F(RecruitPartsTest, ARuneDimsByItselfAndACardTurnsOver) {
  Show("RecruitParts");
  Node& front = Find("cardFront");
  Part<UIRecruitRune>("rune").LightRune(true, 1);
  // The front is hidden as soon as the flip starts and must end in view at its full width. The
  // rune is still lit after 25 frames and out after 35, with no call here to put it out.
  Part<UIRecruitFlipAnimation>("flip").StartAnimation(&Find("cardBack"), &front);
  EXPECT_FALSE(front.IsActive());
  Frames(25);
  EXPECT_TRUE(IsShown("rune/select") && IsShown("cardFront") && !IsShown("cardBack"));
  EXPECT_EQ(front.Scale().x, 1);
  Frames(10);
  EXPECT_FALSE(IsShown("rune/select"));
}

TEST_F(RecruitPartsTest, EveryKindOfCardTellsWhatItIs) {
  const auto draw = SampleDraw();
  const auto& entries = *draw->recruitHeroList;
  constexpr int32_t kIndra = 10275, kBjarnisPieces = 1002300, kOthersPieces = 1001500;
  entries[0]->heroId = kIndra;
  entries[0]->isNew = 0;
  // Places count from 0 and cards from 1: the pieces at place 1 are "card 2", and the egg at place
  // 3 is "card 4".
  for (const auto& [place, kind, id] : {std::tuple(1, EmRecruitItem::Fragment, kBjarnisPieces),
                                        {2, EmRecruitItem::HeroToFragment, kOthersPieces},
                                        {3, EmRecruitItem::Egg, 0}}) {
    entries[place]->isFragment = static_cast<int32_t>(kind);
    entries[place]->heroId = id;
    entries[place]->count = 12;
  }
  Open(panels::RecruitResultPanel, {draw, true});
  // The egg in the draw opens its own panel, which has to be gone before the cards can be looked
  // at.
  Close(panels::UIRecruitEggOpenPanel);
  Frames(25);
  LeavePicture("cards");
  EXPECT_THAT(Texts("card 2"), Contains("12"));
  for (const auto& [card, name] : {std::pair("card 1", "Indra"), {"card 2", "Bjarni"}}) {
    Tap(card);
    EXPECT_THAT(Texts("HeroAttributePanel"), Contains(name));
    Close(panels::HeroAttributePanel);
  }
  Tap("card 4");
  EXPECT_THAT(Texts(), Contains(TextOf("hero_egg_about")));
}

TEST_F(RecruitPartsTest, TheCampsCountAgainstTheirOwnLimit) {
  // std::exchange puts in 30 and returns the old limit, which the last line restores so that the
  // change stays within this test.
  const int32_t before = std::exchange(EditConstants().recruitmentRestrictions2, 30);
  Open(panels::RecruitPanel);
  Tap("turners/arrows/ahead");
  Frames(45);
  EXPECT_THAT(Texts(), Contains(TextOf("recruitmentRestrictions3", 0, 30)));
  EditConstants().recruitmentRestrictions2 = before;
}

TEST_F(RecruitPartsTest, DraggingTheStripBringsTheOtherPool) {
  Open(panels::RecruitPanel);
  Input::Current().Down(0, {1000, 330});
  // The finger goes from 1000 to 400 in steps with a frame between them, so the strip gets a drag
  // to follow and not one jump.
  for (const float x : {950, 800, 600, 400}) {
    Frames(1);
    Input::Current().Move(0, {x, 330});
  }
  Frames(1);
  Input::Current().Up(0, {400, 330});
  Frames(45);
  LeavePicture("strip");
  // The strip has moved by the opposite of where directionalRecruit lies on it, so the two cancel
  // out and that pool stands in view, give or take 2 units.
  EXPECT_NEAR(Find("childCtrl").Parent()->Position().x, -Find("directionalRecruit").Position().x, 2);
}

}  // namespace
}  // namespace game::recruit
