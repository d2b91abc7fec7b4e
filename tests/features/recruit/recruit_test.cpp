/*
 * Plays whole recruiting sessions: a draw is started from a panel or by a request, the ceremony of
 * movie, new heroes and cards runs its course, and the player's items, heroes and requests are
 * compared with those from before. RecruitTest supplies the means, with Items and Heroes for the
 * stock, Draws for the requests and WatchUntil for the ceremony. The fixtures derived from it only
 * change the account. Serve() switches between a server that answers, refuses or stays silent, and
 * a new login shows what was really kept.
 */
#include <algorithm>
#include <map>

#include "app/back_key.h"
#include "data/heroes/hero_queries.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/recruit/recruit_data_center.h"
#include "engine/tapped_spot.h"
#include "engine/ui/input_field.h"
#include "enums/items.h"
#include "features/guide/public/mount_point.h"
#include "features/recruit/public/recruit_controls.h"
#include "features/recruit/public/recruit_movie.h"
#include "framework/ui_context.h"
#include "panels/CommonRewardPanel.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/ItemRecruitPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitPreviewPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/SubstitutionRecruitPanel.h"
#include "panels/UIRecruitEggOpenPanel.h"
#include "panels/UITenRecruitHeroPanel.h"
#include "panels/UITenRecruitHeroPopPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/recruit.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_show.h"

namespace game {
namespace {

using recruit::EmRecruitType;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// What the main pool, the camp pools and a substitution are paid with.
constexpr int32_t kTicket = 202, kCampTicket = 1005, kMask = 1006;  // items

// The request that draws from this pool.
auto DrawOf(EmRecruitType pool) { return HasSubstr(Join("recruitId=", static_cast<int32_t>(pool))); }

class RecruitTest : public GameTest {
 protected:
  explicit RecruitTest(const char* player = "veteran") : GameTest(player) {}
  // The cost of 0 is made only to ask how many of this item the player owns.
  static int64_t Items(int32_t id) { return Cost(EItemType::NormalItem, id, 0).Owned(); }
  static int32_t Heroes() { return HeroQueries::GetHeroDataCount(); }

  // Keeps the drawing requests in the order they were sent. Reading them also uses them up, so a
  // test can call this without looking at the result to start counting afresh.
  std::vector<std::string> Draws() {
    auto sent = Sent();
    std::erase_if(sent, [](const std::string& request) { return !request.starts_with("CG_Hero_Recruit"); });
    return sent;
  }
  // Lets the ceremony run, and taps past each new hero, until this node is in sight.
  void WatchUntil(std::string_view node) {
    // The limit of 60 rounds ends the wait when the node never comes.
    for (int i = 0; i < 60 && !IsShown(node); ++i) {
      Pass(0.5);
      Settle();
      if (IsShown("clickToSkipTip")) {
        Pass(0.5);
        Tap("showHeroCtrl");
      }
    }
    // A failed ASSERT leaves only this helper. The test that called it goes on with its next line.
    ASSERT_TRUE(IsShown(node)) << node;
  }
};

TEST_F(RecruitTest, TenArePaidOnceAndStillOwnedAfterTheNextLogin) {
  const int64_t tickets = Items(kTicket), heroes = Heroes();
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/tenBtn");
  // Ten draws need a confirmation, so the tap alone must not send anything.
  EXPECT_THAT(Draws(), IsEmpty());
  Tap("OKBtn");
  // Asks for a single draw while the ten are under way. The one request found below, and the 10
  // tickets and 10 heroes after the login, show that it was ignored.
  Find("advanceRecruit").Send("OnPlayOnceBtnClicked");
  EXPECT_TRUE(IsShown("moviePanel"));
  WatchUntil("againTenBtn");
  EXPECT_TRUE(IsShown("card 10"));
  // Remembers where the button for leaving stands after ten draws. After a single draw it must be
  // at the same point, so that a tap meant for leaving cannot hit the button that draws again.
  const Vec2 done = guide::ScreenBoxOf(Find("okBtn"))->Centre();
  EXPECT_THAT(Texts("againConsumeItem"), ElementsAre("Free")) << "of a single one";
  EXPECT_THAT(Draws(), ElementsAre(DrawOf(EmRecruitType::Senior10)));

  SignInAgain();
  EXPECT_EQ(Items(kTicket), tickets - 10);
  EXPECT_EQ(Heroes(), heroes + 10);
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  WatchUntil("againBtn");
  EXPECT_EQ(guide::ScreenBoxOf(Find("okBtn"))->Centre(), done) << "whoever wants to leave draws nothing";
}

TEST_F(RecruitTest, WhatTheDrawBringsBesidesComesAfterItsHeroes) {
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  // The reward arrives while the ceremony still has to run, and must be held back until the
  // buttons are there.
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 2, "rewardId": 0, "rewardCount": 10}]})");
  // The same wait as in WatchUntil, written out because the reward panel has to be found closed in
  // each round.
  for (int i = 0; i < 60 && !IsShown("againBtn"); ++i) {
    EXPECT_FALSE(IsOpen(panels::CommonRewardPanel));
    Pass(0.5);
    Settle();
    if (IsShown("clickToSkipTip")) Tap("showHeroCtrl");
  }
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
}

TEST_F(RecruitTest, TheFreeDrawComesFirstAndOneMoreCostsATicket) {
  const int64_t tickets = Items(kTicket);
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  WatchUntil("againBtn");
  EXPECT_EQ(Items(kTicket), tickets);
  Tap("againBtn");
  WatchUntil("againBtn");
  EXPECT_EQ(Items(kTicket), tickets - 1);
  Tap("okBtn");
  EXPECT_TRUE(IsShown("advanceRecruit/countdownGroup"));
}

TEST_F(RecruitTest, APoolThatOpensMeanwhileJoinsTheOthers) {
  SignIn("newcomer");
  Open(panels::RecruitPanel);
  EXPECT_FALSE(IsShown("leftBtn"));
  // The pool is opened by an answer that comes while the panel is on screen, and the panel has to
  // show it without being opened again.
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 185}]})");
  EXPECT_TRUE(IsShown("advanceRecruit/onceBtn"));
  Tap("leftBtn");
  Pass(2);
  EXPECT_TRUE(IsShown("friendRecruit/onceBtn"));
}

TEST_F(RecruitTest, WhoTapsOnThroughTheShowDrawsNothingMore) {
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  WatchUntil("againBtn");
  const Vec2 place = guide::ScreenBoxOf(Find("againBtn"))->Centre();
  Pass(1);
  // Forgets the first draw, so that the count below begins with the repeat.
  Draws();
  TappedSpot::minds_haste = true;
  Tap("againBtn");
  Pass(0.2);
  ASSERT_FALSE(IsShown("againBtn"));
  // Touches the remembered point directly instead of using Tap(), because the button is out of
  // sight during the show. This is a player who goes on tapping at one spot.
  const auto tap_on = [this, place] {
    Input::Current().Down(0, place);
    Frames(2);
    Input::Current().Up(0, place);
    Frames(15);
  };
  for (int i = 0; i < 60 && !IsShown("againBtn"); ++i) tap_on();
  // These two taps land where the button has just come back. They must not draw, so the repeat
  // from above stays the only request.
  tap_on();
  tap_on();
  Pass(1);
  ASSERT_TRUE(IsShown("againBtn"));
  EXPECT_THAT(Draws(), testing::SizeIs(1));
  // After the pause the same button has to work again, so the protection does not last.
  Tap("againBtn");
  Pass(0.2);
  EXPECT_FALSE(IsShown("againBtn"));
}

TEST_F(RecruitTest, TheCardOfANewHeroShowsHisOwnPower) {
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  WatchUntil("againBtn");
  Tap("card 1");
  const HeroList& heroes = HeroQueries::GetAllHero();
  // The hero just drawn is taken to be the one with the highest key. The empty braces stand for
  // the usual comparison, and Key is what gets compared. The first star follows the iterator, the
  // second the pointer it leads to.
  const HeroData& newest = **std::ranges::max_element(heroes, {}, &HeroData::Key);
  EXPECT_THAT(Texts("HeroAttributePanel"), Contains(Format("{0:N0}", newest.heroServerData->fightPower)));
}

TEST_F(RecruitTest, EachPoolListsItsOwnCast) {
  Open(panels::RecruitPanel);
  Tap("previewBtn");
  EXPECT_THAT(Texts("tabCtrl"), Contains("Three stars: 76%"));
  Close(panels::RecruitPreviewPanel);
  Tap("leftBtn");
  Pass(2);
  Tap("previewBtn");
  EXPECT_THAT(Texts("tabCtrl"), AllOf(Contains("One star: 45%"), Contains("Clover")));
  Tap("senior");
  // The Not() is what shows that the tab replaces the cast. Had it only added its heroes to those
  // of the tab before, Sorrel would be found as well.
  EXPECT_THAT(Texts("tabCtrl"), AllOf(Contains("Sorrel"), Not(Contains("Clover"))));
}

TEST_F(RecruitTest, GemsAreSpentOnlyAfterAQuestion) {
  Open(panels::RecruitPanel);
  // Uses up the free draw, so that the next one has a price.
  Tap("advanceRecruit/onceBtn");
  WatchUntil("againBtn");
  Tap("okBtn");
  Draws();
  // Goes to the pool's controller directly, since this account still has tickets and its buttons
  // would spend those.
  const auto pool = Find("advanceRecruit").GetComponent<recruit::OnceAndTenCtrl>();
  pool->MakeSureRecruitOne(1);
  Settle();
  EXPECT_THAT(Draws(), IsEmpty());
  // Silences the question and then agrees to it. That covers the price of a single draw only: the
  // ten cost more and have to ask again, which is why no request goes out below.
  Tap("tipBtn");
  Tap("OKBtn");
  EXPECT_THAT(Draws(), ElementsAre(DrawOf(EmRecruitType::Senior)));
  WatchUntil("againBtn");
  Tap("okBtn");
  pool->MakeSureRecruitTen(1);
  Settle();
  EXPECT_THAT(Draws(), IsEmpty()) << "the player has silenced a smaller price";
}

TEST_F(RecruitTest, NeitherARefusalNorAClosedPanelBlocksTheNextDraw) {
  Open(panels::RecruitPanel);
  Serve(Serving::Refusing);
  Find("advanceRecruit").Send("OnPlayOnceBtnClicked");
  Settle();
  EXPECT_FALSE(IsShown("moviePanel"));
  Serve(Serving::Usual);
  Find("advanceRecruit").Send("OnPlayOnceBtnClicked");
  Settle();
  EXPECT_TRUE(IsShown("moviePanel"));

  Close(panels::RecruitPanel);
  // Enough time for the movie to have ended. The result of a draw whose panel was closed must not
  // open by itself afterwards.
  Pass(5);
  EXPECT_FALSE(IsOpen(panels::RecruitResultPanel));
  Open(panels::RecruitPanel);
  EXPECT_FALSE(IsShown("moviePanel"));
  Find("advanceRecruit").Send("OnPlayOnceBtnClicked");
  // One draw was refused, one lost its panel during the movie and one came after both. Three
  // requests mean that neither mishap kept the pool locked.
  EXPECT_EQ(Draws().size(), 3u);
}

TEST_F(RecruitTest, TheBackKeyHidesNothingThatWasDrawn) {
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/tenBtn");
  Tap("OKBtn");
  // The key is pressed in each round, whatever the ceremony is showing. It may shorten the way to
  // the cards but not close them: that is left to the one press after all ten are in sight.
  for (int i = 0; i < 20 && !IsShown("card 10"); ++i) {
    ReturnUtil::AndroidEscapeForReturn();
    Pass(0.5);
    Settle();
  }
  EXPECT_TRUE(IsShown("card 10"));
  ReturnUtil::AndroidEscapeForReturn();
  EXPECT_FALSE(IsOpen(panels::RecruitResultPanel));
  EXPECT_TRUE(IsOpen(panels::RecruitPanel));
}

TEST_F(RecruitTest, ATapSkipsTheMovieOfACampDraw) {
  Open(panels::DirectionalRecruitPanel, {0});
  Tap("onceBtn");
  // The movie does not have to be there right after the tap on the button, so it is awaited in
  // short steps.
  for (int i = 0; i < 20 && !IsShown("moviePanel"); ++i) {
    Pass(0.2);
    Settle();
  }
  // The result has to be open directly after this tap, with no Pass() in between.
  Tap("zheZhao");
  EXPECT_TRUE(IsOpen(panels::RecruitResultPanel));
}

TEST_F(RecruitTest, TheMovieStaysUntilItsResultCoversIt) {
  Open(panels::RecruitPanel);
  Tap("advanceRecruit/onceBtn");
  int frames = 0;
  // Goes frame by frame, so that even a single frame with neither movie nor result is noticed. If
  // no result comes within 1000 frames, the check after the loop fails.
  for (; frames < 1000 && !IsOpen(panels::RecruitResultPanel); ++frames) {
    ASSERT_TRUE(IsShown("moviePanel")) << frames;
    Frames(1);
  }
  EXPECT_TRUE(IsOpen(panels::RecruitResultPanel));
  EXPECT_FALSE(IsShown("moviePanel"));
}

// The guide itself introduces the hero of the first draw.
TEST_F(RecruitTest, EveryNewHeroOfTheMainPoolIsIntroduced) {
  constexpr int32_t kFriendshipHeroes = 4, kHeroOfTheGuide = 10153;
  // Works on the preview table instead of drawing: each entry is made up as a whole hero who is
  // new, and the failure message names the hero who would be passed over.
  for (const auto& entry : RecruityPreviewTemplateVODataCenter::All()) {
    if (entry.recruitType == kFriendshipHeroes || entry.heroId == kHeroOfTheGuide) continue;
    RecruitHeroInfo drawn;
    drawn.isFragment = static_cast<int32_t>(EmRecruitItem::Hero);
    drawn.heroId = entry.heroId;
    drawn.isNew = 1;
    EXPECT_TRUE(UIRecruitResultShowHeroCtrl::IsWorthShowing(drawn)) << entry.heroId;
  }
}

TEST_F(RecruitTest, AnEmptyAnswerHasNoMovieAndStillEndsAtTheButtons) {
  const auto nothing = MakeShared<GC_Hero_Recruit_Msg>();
  Open(panels::RecruitPanel);
  const auto host = Find("RecruitUIpanel").GetComponent<recruit::RecruitHost>();
  // Runs the movie's routine by hand with an answer that holds no heroes. It has to finish within
  // three frames instead of waiting for something to show.
  const auto movie = host->StartRoutine(host->ShowRecruitMovie(nothing));
  Frames(3);
  EXPECT_TRUE(movie->Done());
  Open(panels::RecruitResultPanel, {nothing});
  EXPECT_TRUE(IsShown("btnGroupOnlyOk")) << "there is no draw to repeat";
  EXPECT_FALSE(IsShown("card 1"));
}

TEST_F(RecruitTest, AnEggLeadsToTheCardsHoweverItIsClosed) {
  const auto draw = MakeShared<GC_Hero_Recruit_Msg>();
  // The reference stays valid because the draw holds the entry, and the same draw serves all three
  // rounds below.
  RecruitHeroInfo& egg = *draw->recruitHeroList->emplace_back(MakeShared<RecruitHeroInfo>());
  egg.isFragment = static_cast<int32_t>(EmRecruitItem::Egg);
  egg.heroGiftList->push_back(MakeRewardData({EItemType::NormalItem, kTicket, 1}));
  // The egg is opened by a tap, opened by the back key, or not opened at all. The first two lead
  // to the reward panel, which is closed next; in the third the egg's own panel is closed. Each
  // way must end at the ok button.
  for (const std::string_view way : {"tap", "back key", "none"}) {
    const bool cracked = way != "none";
    Open(panels::RecruitResultPanel, {draw, true});
    // The buttons wait for as long as the egg is still to be dealt with.
    EXPECT_FALSE(IsShown("btnGroupOnlyOk"));
    if (cracked) {
      WatchUntil("AnniversaryHeroEggOpenPanel/tips");
      way == "tap" ? Tap("AnniversaryHeroEggOpenPanel/background") : ReturnUtil::AndroidEscapeForReturn();
      WatchUntil("CommonRewardPanel");
    }
    cracked ? Close(panels::CommonRewardPanel) : Close(panels::UIRecruitEggOpenPanel);
    Tap("btnGroupOnlyOk");
    EXPECT_FALSE(IsOpen(panels::RecruitResultPanel));
  }
}

TEST_F(RecruitTest, AnEggAmongOthersIsOpenedInItsTurn) {
  constexpr int32_t kIndra = 10275;
  const auto draw = MakeShared<GC_Hero_Recruit_Msg>();
  // The egg stands between two new heroes, so the show has to stop for it and go on afterwards.
  // Only the heroes get an id and count as new.
  for (const EmRecruitItem kind : {EmRecruitItem::Hero, EmRecruitItem::Egg, EmRecruitItem::Hero}) {
    RecruitHeroInfo& entry = *draw->recruitHeroList->emplace_back(MakeShared<RecruitHeroInfo>());
    entry.isFragment = static_cast<int32_t>(kind);
    entry.heroId = kind == EmRecruitItem::Hero ? kIndra : 0;
    entry.isNew = kind == EmRecruitItem::Hero;
  }
  Open(panels::RecruitResultPanel, {draw, true});
  EXPECT_TRUE(IsShown("clickToSkipTip"));
  // Ends the show of the first hero. The next stop has to be the egg, not the cards.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsOpen(panels::UIRecruitEggOpenPanel)) << "no key skips what is in it";
  Close(panels::UIRecruitEggOpenPanel);
  EXPECT_TRUE(IsShown("clickToSkipTip"));
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsShown("btnGroupOnlyOk"));
}

TEST_F(RecruitTest, ACampDrawBringsHeroesOfThatCamp) {
  const int64_t tickets = Items(kCampTicket), heroes = Heroes();
  // Counts the player's heroes by the camp in their template. The lambda picks the value that is
  // compared with kGrove.
  const auto of_grove = [] {
    constexpr int32_t kGrove = 2;
    return std::ranges::count(HeroQueries::GetHeroData(), kGrove,
                              [](const auto& hero) { return hero->heroTmpl->campType; });
  };
  const auto grove = of_grove();
  Open(panels::DirectionalRecruitPanel, {0});
  Tap("faction 2/choose");
  Tap("tenBtn");
  // A second click while the ten are being drawn. If it counted, there would be two requests and
  // 20 tickets gone.
  Find("recruitGo").Send("OnTenBtnClick");
  WatchUntil("againTenBtn");
  EXPECT_THAT(Draws(), ElementsAre(DrawOf(EmRecruitType::DirectionRecruitB10)));
  EXPECT_EQ(Items(kCampTicket), tickets - 10);
  EXPECT_EQ(Heroes(), heroes + 10);
  EXPECT_EQ(of_grove(), grove + 10);
}

TEST_F(RecruitTest, ATicketOfTheBagRecruitsFromTheChosenCamp) {
  const int64_t tickets = Items(kCampTicket);
  Open(panels::ItemRecruitPanel);
  // No camp is chosen yet, so the button must not send anything, and the panel has to stay for the
  // choice.
  Tap("sure");
  EXPECT_THAT(Draws(), IsEmpty());
  Tap("camp2");
  EXPECT_TRUE(IsShown("camp2/mark"));
  Tap("sure");
  EXPECT_FALSE(IsOpen(panels::ItemRecruitPanel));
  EXPECT_THAT(Draws(), ElementsAre(DrawOf(EmRecruitType::DirectionRecruitB)));
  // Announces a new hero from the server and tells whether the panel that introduces him opens. It
  // is called once during a draw and once after it, with different keys, so that he is a new hero
  // both times.
  const auto gain = [this](int key) {
    Answer("GC_HeroDetailedList_Show", Join(R"({"isInit": 0, "showHeroDetailedList": [{"key": )", key,
                                            R"(, "heroId": 10283, "lv": 1, "isNew": 1}]})"));
    Settle();
    return IsOpen(panels::HeroComposeUIPanel);
  };
  EXPECT_FALSE(gain(1)) << "the result introduces him";
  WatchUntil("btnGroupOnlyOk");
  EXPECT_EQ(Items(kCampTicket), tickets - 1);
  Tap("btnGroupOnlyOk");
  EXPECT_TRUE(gain(2)) << "he comes from elsewhere";
}

TEST_F(RecruitTest, AnUnderstudyTakesTheHerosPlace) {
  // The template ids of all heroes, sorted so that two casts can be compared whatever order the
  // heroes are held in.
  const auto cast = [] {
    std::vector<int32_t> ids;
    for (const auto& hero : HeroQueries::GetHeroData()) ids.push_back(hero->heroTmpl->heroID);
    std::ranges::sort(ids);
    return ids;
  };
  const auto before = cast();
  const int64_t masks = Items(kMask);
  Open(panels::SubstitutionRecruitPanel);
  Tap("chooseBtn");
  Tap("listGrid/0/portrait");
  Tap("substitutionBtn");
  // The masks are paid at once, but the cast stays as it is until the player confirms.
  EXPECT_LT(Items(kMask), masks);
  EXPECT_EQ(cast(), before);
  // The offer that was paid for has to survive this login, or there would be no button to confirm
  // it.
  SignInAgain();  // the connection was lost
  Open(panels::SubstitutionRecruitPanel);
  Tap("confirmBtn");
  EXPECT_FALSE(IsShown("confirmBtn"));
  EXPECT_TRUE(IsOpen("City/HeroComposeUIPanel"));
  // The power of each hero by his key. The values known after the swap must equal those after the
  // next login, so that the player was told what the server has kept.
  const auto powers = [] {
    std::map<int64_t, int64_t> by_key;
    for (const auto& hero : HeroQueries::GetHeroData())
      by_key[hero->Key()] = hero->heroServerData->fightPower;
    return by_key;
  };
  const auto told = powers();
  SignInAgain();
  EXPECT_EQ(powers(), told);
  // One hero has been exchanged: there are as many as before, but the ids differ.
  EXPECT_EQ(cast().size(), before.size());
  EXPECT_NE(cast(), before);
}

TEST_F(RecruitTest, ATypedCountStaysWithinWhatThePlayerCanPay) {
  Open(panels::UITenRecruitHeroPopPanel);
  const auto input = Find("inputs").GetComponent<UIInput>();
  // The player can pay two rounds of ten, so 99 becomes 2. Ten times the long number is
  // 18446744073709551620, which is 4 more than 64 bits can count; a wrapped product of 4 would
  // look cheap, yet the count must still fall to 2. A negative count becomes 0 and disables the
  // button.
  for (const auto& [typed, kept] :
       {std::pair{"1", "1"}, {"99", "2"}, {"1844674407370955162", "2"}, {"-3", "0"}}) {
    input->SetValue(typed);
    EXPECT_EQ(input->Value(), kept) << typed;
    EXPECT_EQ(Find("sureBtn").GetComponent<UIButton3>()->Enabled(), input->Value() != "0") << typed;
  }
  Tap("max");
  EXPECT_THAT(Texts("ownCount"), ElementsAre("×20"));
}

TEST_F(RecruitTest, ARunDrawsItsRoundsAndStops) {
  const int64_t tickets = Items(kTicket);
  Open(panels::UITenRecruitHeroPopPanel);
  // The most this player can pay is two rounds, hence the two requests and 20 tickets below.
  Tap("max");
  Tap("sureBtn");
  WatchUntil("finishBtn");
  EXPECT_THAT(Texts("recruitTimes"), ElementsAre("Round: 2/2"));
  EXPECT_EQ(Draws().size(), 2u);
  EXPECT_EQ(Items(kTicket), tickets - 20);
}

TEST_F(RecruitTest, APausedRunFinishesItsRoundAndWaits) {
  UIPanelManagerLocal::Instance().OpenPanel(panels::UITenRecruitHeroPanel, {int64_t{2}, false});
  Frames(2);
  // Only two frames after opening, so the pause falls into the first round. That round still has
  // to finish and put its row into the list.
  Find("RecruitContinuityPanel").Send("OnClickPause");
  WatchUntil("recruitGrid/listGrid/0");
  Pass(3);
  Settle();
  EXPECT_EQ(Draws().size(), 1u);
  // Lets the run go on with its second round.
  Tap("pauseBtn");
  WatchUntil("finishBtn");
  // Draws() has used up the first request above, so this one belongs to the second round.
  EXPECT_EQ(Draws().size(), 1u);
}

TEST_F(RecruitTest, WhatARoundBringsBesidesComesOnceItStandsInTheList) {
  UIPanelManagerLocal::Instance().OpenPanel(panels::UITenRecruitHeroPanel, {int64_t{1}, false});
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 2, "rewardId": 0, "rewardCount": 10}]})");
  // Looks ten times a second, so that the reward panel is caught soon after it opens, when the
  // round's row must already be in the list.
  for (int i = 0; i < 60 && !IsOpen(panels::CommonRewardPanel); ++i) {
    if (IsShown("clickToSkipTip")) Tap("showHeroCtrl");
    Pass(0.1);
  }
  ASSERT_TRUE(IsOpen(panels::CommonRewardPanel));
  EXPECT_TRUE(IsShown("recruitGrid/listGrid/0"));
}

TEST_F(RecruitTest, TheBackKeyEndsTheShowOfAHeroAndNotTheRun) {
  // The server stays silent, so the answer written below is the one that this run gets.
  Serve(Serving::Silent);
  Open(panels::UITenRecruitHeroPanel, {int64_t{1}, false});
  Answer("GC_Hero_Recruit",
         R"({"showStatus": 1, "recruitHeroList": [{"isFragment": 1, "heroId": 10275, "isNew": 1}]})");
  for (int i = 0; i < 20 && !IsShown("clickToSkipTip"); ++i) Pass(0.2);
  EXPECT_FALSE(IsShown("finishBtn"));
  // The key must end only the hero's show. The run then comes to its end in the usual way, with
  // the button for finishing.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsShown("finishBtn"));
}

TEST_F(RecruitTest, ARefusedRunEnds) {
  Serve(Serving::Refusing);
  Open(panels::UITenRecruitHeroPanel);
  WatchUntil("finishBtn");
  // The refused request is the only one: the run does not try again.
  EXPECT_EQ(Draws().size(), 1u);
}

TEST_F(RecruitTest, TheAnswerToAClosedRunIsNoRowOfTheNext) {
  RecruitDataCenter::RequestTenHeroRecruit();
  // Cleared after the request but before Settle() lets its answer come in. The late answer finds
  // its run gone and must not leave a row for the next.
  RecruitDataCenter::ClearTenRecruitData();
  Settle();
  EXPECT_THAT(RecruitDataCenter::State().sequence.Drawn(), IsEmpty());
}

class KeeperRecruitTest : public RecruitTest {
 protected:
  KeeperRecruitTest() : RecruitTest("keeper") {}
};

TEST_F(KeeperRecruitTest, ACooldownThatEndsOnScreenMakesTheNextDrawFree) {
  Open(panels::RecruitPanel);
  // The bag is emptied and the cooldown set to 3000 milliseconds while the panel is open. After
  // four seconds the panel has to offer the free draw without being asked to refresh.
  Answer("GC_Show_ItemBagInfo_List", R"({"showItemBagList": []})");
  Answer("GC_Show_Recruit", R"({"recruitList": [{"recruitId": 2, "freeCdTime": 3000}, {"recruitId": 5}]})");
  EXPECT_FALSE(IsShown("onceConsumeFree"));
  Pass(4);
  EXPECT_TRUE(IsShown("onceConsumeFree"));
  Tap("advanceRecruit/onceBtn");
  // The request itself must say that the draw is free and that no gems are spent; the label on the
  // button alone would not prove it.
  EXPECT_THAT(Draws(), ElementsAre(HasSubstr("isFree=1 isDiamond=0")));
}

// Requests without a panel name the pool, its system, whether the draw is free, and whether gems pay.
class PatronRecruitTest : public RecruitTest {
 protected:
  PatronRecruitTest() : RecruitTest("patron") {}
};

TEST_F(PatronRecruitTest, ARaisedRateCountsInTheDraw) {
  constexpr int32_t kHero = 10183;  // who comes in place of all others of three stars
  // Has to be prepared before the draw that is to take it into account. The number before the
  // underscore is the hero's id.
  WillAnswer("GC_Show_ActivityDetail", R"({"activityItemBeanList": [{"progress": "10183_10000"}]})");
  // Not free and paid with gems, so tickets play no part.
  RecruitCGMessage::CG_Hero_Recruit(static_cast<int32_t>(EmRecruitType::Senior10), 2, 0, 1, 0, true);
  Settle();
  EXPECT_TRUE(HeroQueries::GetHeroDataByHeroId(kHero));
}

class RevellerRecruitTest : public RecruitTest {
 protected:
  RevellerRecruitTest() : RecruitTest("reveller") {}
};

TEST_F(RevellerRecruitTest, TheOperatorsGiftFollowsADrawOnceAndIsGoneWhenItIsBought) {
  const std::string gift = TextOf("Limited_HouseGift");
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  // The gift has to come up after the result of the first draw is closed, and must not come up
  // again after the second.
  for (const bool is_new : {true, false}) {
    Open(panels::RecruitPanel);
    Tap("advanceRecruit/onceBtn");
    // Only a draw that has to be confirmed brings this button, so it is tapped only when it is
    // there.
    if (IsShown("OKBtn")) Tap("OKBtn");
    WatchUntil("againBtn");
    Close(panels::RecruitResultPanel);
    ASSERT_EQ(IsOpen(panels::OperationLimitActivityPanel), is_new);
    if (is_new) Close(panels::OperationLimitActivityPanel);
  }
  Open(panels::OperationLimitActivityPanel);
  // Goes down the gift list to the first row that is missing and returns the place of the row with
  // this gift, or -1. The place is looked up anew at each use, since buying changes the list.
  // Value() turns the matcher into a plain yes or no.
  const auto place = [&] {
    for (int at = 0; IsShown(Join("giftList/", at)); ++at) {
      if (testing::Value(Texts(Join("giftList/", at)), Contains(gift))) return at;
    }
    return -1;
  };
  ASSERT_GE(place(), 0);
  const int64_t tickets = Items(kTicket);
  Tap(Join("giftList/", place(), "/buyGift"));
  // The gift holds one ticket, and its row has to leave the list at once and stay away after the
  // next login.
  EXPECT_EQ(Items(kTicket), tickets + 1);
  EXPECT_EQ(place(), -1);
  SignInAgain();
  Open(panels::OperationLimitActivityPanel);
  EXPECT_EQ(place(), -1);
}

class NewcomerRecruitTest : public RecruitTest {
 protected:
  NewcomerRecruitTest() : RecruitTest("newcomer") {}
};

TEST_F(NewcomerRecruitTest, TheFirstDrawIsFreeAndBringsThePlannedHero) {
  constexpr int32_t kFirstHero = 10093, kSecondHero = 10153;  // as the local server plans them
  // Which hero is planned depends on whether the player has one already. This is read before the
  // draw, which itself changes the count.
  const int32_t planned = Heroes() == 0 ? kFirstHero : kSecondHero;
  RecruitCGMessage::CG_Hero_Recruit(static_cast<int32_t>(EmRecruitType::Senior), 2, 1, 0, 0, true);
  Settle();
  EXPECT_TRUE(HeroQueries::GetHeroDataByHeroId(planned));
}

}  // namespace
}  // namespace game
