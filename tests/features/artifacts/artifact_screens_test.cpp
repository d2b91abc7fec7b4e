/*
 * Plays the artifact screens as a player would, with taps and frames, against a test server whose
 * manner of answering is set by Serve. A test opens a panel on an artifact looked up by key, taps,
 * and then compares texts, open panels, owned items or the requests sent. Signing in again before
 * a check shows that a change has outlasted the session and was not just drawn. Sent hands over
 * the requests since its last call, so a bare call to it discards the earlier ones before the step
 * that is to be watched.
 */
#include "data/artifacts/artifact_card.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/role/role_screens.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/artifacts/public/artifacts.h"
#include "protocol/broadcast.h"
#include "protocol/crystal2.h"
#include "shell/screen_slot.h"
#include "support/game_test.h"
#include "widgets/stage/model.h"

namespace game::artifacts {
namespace {

using testing::AllOf;
using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

constexpr std::string_view kDetails = "City/ArtifactDetailsPanel";
// Keys of the player's artifacts: one that a hero wears, a copy of it, and two others; and of that hero.
constexpr int64_t kWorn = 8101, kSpare = 8105, kBlade = 8104, kMirror = 8103, kAldous = 5001;
constexpr int64_t kOfAnotherHero = 8102;
constexpr int32_t kFoil = 15000, kPrisms = 107;  // the items that strengthening and refining cost

class ArtifactScreensTest : public GameTest {
 protected:
  ArtifactScreensTest() : GameTest("veteran") {}

  // Looks the artifact up anew at each call, so a check after SignInAgain reads the data as it is
  // then. The result is null for an artifact that is gone, as the test of the advance expects of
  // the copy it uses up.
  static Shared<ArtifactDataInfo> Piece(int64_t key) { return ArtifactDataCenter::GetArtifactByKey(key); }
  static int32_t Levels(int64_t key) { return ArtifactDataCenter::GetTotalLevel(Piece(key)); }
  // Gives one propKind per slot in the order of the slots, so two results can be compared as a
  // whole and index 0 is the first slot. The artifact must exist and have its artifactBagInfo.
  static std::vector<int32_t> Refined(int64_t key) {
    std::vector<int32_t> ids;
    for (const auto& slot : ItemsOf(Piece(key)->artifactBagInfo->succinctPropList))
      ids.push_back(slot->propKind);
    return ids;
  }
  static int64_t Items(int32_t id) { return OwnedCount(EItemType::NormalItem, id); }
  static int64_t Diamonds() { return OwnedCount(EItemType::Diamond); }
  // Compares just the start of a request, so what follows its name does not matter. Counting also
  // empties the list, so a second count covers the time since the first.
  int CountSent(std::string_view request) {
    return static_cast<int>(std::ranges::count_if(
        Sent(), [=](const std::string& sent) { return std::string_view(sent).starts_with(request); }));
  }

  // Looks for one of the rarest, which doesn't come so soon.
  void RefineForever() {
    Open(kDetails, {Piece(kWorn)});
    Tap("refineTab");
    Tap("autoBaptizeBtn");
    Tap("listGrid/1/toggle_6");
    // Drops what opening and choosing have sent, so that a test counts from the start of the
    // refining.
    Sent();
    Tap("start");
  }
};

TEST_F(ArtifactScreensTest, AnArtifactIsStrengthenedAndRefinedAndStaysSo) {
  constexpr int64_t kFoilATime = 5, kPrismsToRefine = 10, kGemsToRefine = 20;
  const int64_t foil = Items(kFoil), prisms = Items(kPrisms), diamonds = Diamonds();
  const auto refined_before = Refined(kWorn);
  // A function rather than a value, as the health has to be read again after the strengthening.
  const auto health = [] { return HeroQueries::GetHeroDataByHeroKey(kAldous)->heroServerData->hp; };
  const auto health_before = health();
  Open("City/ArtifactBagPanel");
  Tap("listGrid/0/strengthen");
  Tap("advBtn1");
  EXPECT_EQ(Items(kFoil), foil - kFoilATime);
  Tap("advBtn10");
  const int32_t levels = Levels(kWorn);
  EXPECT_GT(levels, 30);
  // One step and then ten make 11 steps at 5 foil, so 55 are gone.
  EXPECT_EQ(Items(kFoil), foil - 11 * kFoilATime);
  EXPECT_GT(health(), health_before);

  Tap("refineTab");
  Tap("refine");
  const auto refined = Refined(kWorn);
  EXPECT_EQ(refined[0], refined_before[0]);  // it is kept
  EXPECT_EQ(Items(kPrisms), prisms - kPrismsToRefine);
  EXPECT_EQ(Diamonds(), diamonds - kGemsToRefine);

  SignInAgain();
  EXPECT_EQ(Levels(kWorn), levels);
  EXPECT_EQ(Refined(kWorn), refined);
  EXPECT_EQ(Items(kFoil), foil - 11 * kFoilATime);
  EXPECT_EQ(Diamonds(), diamonds - kGemsToRefine);
}

TEST_F(ArtifactScreensTest, StrengtheningEndsAtTheGradesLimitAndLeadsOn) {
  Open(kDetails, {Piece(kWorn)});
  Tap("strengthenTab");
  Tap("advBtn100");  // for which the foil does not suffice
  // The tap opens this panel instead of strengthening, and not even a part of the hundred steps is
  // taken: the level is still 30.
  Close("City/MaterialOriginPanel");
  EXPECT_EQ(Levels(kWorn), 30);
  EXPECT_THAT(Texts("element1"), AllOf(Contains("54"), Contains("60")));  // now, and at the next level
  Tap("advBtn10");
  // The gain is shown before it is added: after 10 frames the old 54 still stands beside + 6, and
  // 90 frames later there is the sum of 60.
  Frames(10);
  EXPECT_THAT(Texts("element1"), AllOf(Contains("+ 6"), Contains("54")));
  Frames(30 * 3);
  EXPECT_THAT(Texts("element1"), Contains("60"));
  EXPECT_FALSE(IsShown("element1/next"));
  // This asks for more steps than are left. The level stops at 36, the limit of this grade, and
  // the button for strengthening gives way to one that leads to the advance.
  for (int i = 0; i < 2; ++i) Tap("advBtn10");
  EXPECT_EQ(Levels(kWorn), 36);
  EXPECT_FALSE(IsShown("advBtn1"));
  Tap("stepBtn");
  EXPECT_TRUE(IsShown("advance"));
}

TEST_F(ArtifactScreensTest, AnAdvanceUsesUpACopyAndIsCelebrated) {
  Open(kDetails, {Piece(kWorn)});
  Tap("advanceTab");
  Tap("advanceCostSelfCtrl");
  EXPECT_TRUE(IsOpen("Global/ArtifactShowDetailPanel"));  // what it uses up
  Close("Global/ArtifactShowDetailPanel");
  Tap("advance");
  EXPECT_THAT(Texts("UILogPanel"), Contains(HasSubstr("strengthened")));  // a little
  Tap("OKBtn");
  // The success panel waits for the effect. Neither the reward that arrives meanwhile nor closing
  // the details may lose it.
  EXPECT_FALSE(IsOpen("City/ArtifactAdvanceSuccessPanel"));
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 1, "rewardCount": 50}]})");  // of the copy
  Close(kDetails);  // before the effect is over
  Settle();
  EXPECT_THAT(Texts("ArtifactAdvanceSuccessPanel"), AllOf(Contains("Grade 4"), Contains("Grade 5")));
  // The reward is held back until the success panel is closed, so the two do not cover each other.
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  Close("City/ArtifactAdvanceSuccessPanel");
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
  Close("Global/CommonRewardPanel");
  Open(kDetails, {Piece(kWorn)});
  Tap("advanceTab");
  Tap("advance");  // there is no other copy
  EXPECT_TRUE(IsOpen("City/MaterialOriginPanel"));
  SignInAgain();
  EXPECT_EQ(Piece(kWorn)->artifactBagInfo->artifactGrade, 5);
  EXPECT_THAT(Refined(kWorn), SizeIs(4));
  EXPECT_FALSE(Piece(kSpare));
}

TEST_F(ArtifactScreensTest, ARefusalChangesAndBlocksNothing) {
  Open(kDetails, {Piece(kWorn)});
  Serve(Serving::Refusing);
  for (const auto& [tab, button] :
       {std::pair("strengthenTab", "advBtn1"), {"advanceTab", "advance"}, {"refineTab", "refine"}}) {
    Tap(tab);
    Sent();
    // The second tap is the one that matters: if the refusal had left the page waiting for an
    // answer, this tap would send nothing. A button that asks for confirmation first gets it, so
    // that each tap comes to a request.
    for (int i = 0; i < 2; ++i) {
      Tap(button);
      if (IsShown("OKBtn")) Tap("OKBtn");
      EXPECT_THAT(Sent(), SizeIs(1)) << button;
    }
  }
  EXPECT_EQ(Levels(kWorn), 30);
  EXPECT_FALSE(ArtifactDataCenter::State().advingPlaying);
}

TEST_F(ArtifactScreensTest, HighAttributesAreNotRefinedAwayUnasked) {
  Open(kDetails, {Piece(kWorn)});
  Tap("refineTab");
  // The first slot starts out locked, so this tap frees it and puts its high attribute at stake.
  // The request then has to wait for the player's answer to the warning.
  Tap("succientAtt1/lockToggle");
  Sent();
  Tap("refine");
  EXPECT_THAT(Texts("UILogPanel"), Contains(HasSubstr("Aldous's Attack")));
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(ArtifactScreensTest, OneSlotAlwaysStaysFree) {
  Open(kDetails, {Piece(kWorn)});
  Tap("refineTab");
  // With the first slot locked from the start, the second can still be locked. The third is then
  // the last free one, so its toggle falls back to off.
  for (const auto& [toggle, locks] :
       {std::pair("succientAtt2/lockToggle", true), {"succientAtt3/lockToggle", false}}) {
    Tap(toggle);
    EXPECT_EQ(Find(toggle).GetComponent<UIToggle>()->Value(), locks);
  }
}

TEST_F(ArtifactScreensTest, AutomaticRefiningHasOneRequestUnderWay) {
  RefineForever();
  Frames(30 * 3);
  const int refines = CountSent("CG_Succinct_Artifact");
  EXPECT_GT(refines, 2);
  // Ninety frames are three seconds at 30 a second. With half a second between them, six requests
  // can follow the first, which makes 7.
  EXPECT_LE(refines, 7);  // half a second lies between them
  // Without an answer the next request must not go out. One may be sent after the change to
  // silence, or none if one was already on its way, so both 0 and 1 are right.
  Serve(Serving::Silent);
  Frames(30 * 3);
  EXPECT_LE(CountSent("CG_Succinct_Artifact"), 1);
}

TEST_F(ArtifactScreensTest, AutomaticRefiningEndsWithItsPageOrScreen) {
  // Both ways of leaving are tried from a fresh sign-in, so the second starts with no refining
  // under way.
  for (const bool closes : {false, true}) {
    SignIn("veteran");
    RefineForever();
    EXPECT_THAT(Texts("autoBaptizeBtn"), ElementsAre("Stop"));
    closes ? Close(kDetails) : Tap("mainTab");
    // This shows that refining had begun, and it empties the list for the check after the next
    // three seconds.
    EXPECT_THAT(Sent(), Contains(StartsWith("CG_Succinct_Artifact")));
    Frames(30 * 3);
    EXPECT_THAT(Sent(), IsEmpty());
  }
}

TEST_F(ArtifactScreensTest, WhatGoesOnByItselfEndsOnceItIsCovered) {
  // Opens a panel over the page and discards what was sent up to then. Other requests are allowed
  // while it is up, as the panel may send its own; refining and strengthening have to rest.
  const auto cover = [this](std::string_view panel) {
    Open(panel);
    Sent();
    Frames(30 * 3);
    EXPECT_THAT(Sent(), Not(Contains(AnyOf(StartsWith("CG_Succinct"), StartsWith("CG_Streng"))))) << panel;
    Close(panel);
  };
  for (const std::string_view panel : {"City/RechargePanel", "Global/UIHelpPanel"}) {
    SignIn("veteran");
    RefineForever();
    EXPECT_THAT(Sent(), Contains(StartsWith("CG_Succinct_Artifact")));
    cover(panel);
    // The button is back at its first text, so closing the panel does not set the refining going
    // again.
    EXPECT_THAT(Texts("autoBaptizeBtn"), ElementsAre("Refine until …"));
    Tap("strengthenTab");
    Tap("autoStrengthen");
    Frames(30);
    EXPECT_THAT(Sent(), Contains(StartsWith("CG_Streng_Artifact")));
    cover(panel);
    EXPECT_THAT(Texts("autoStrengthen"), ElementsAre("Keep going"));
  }
}

TEST_F(ArtifactScreensTest, NewsThatPassByDisturbNoRefining) {
  RefineForever();
  const auto news = MakeShared<Broadcast>();
  news->type = 1;
  news->triggerid = "Broadcast_Horn";
  news->paramList = MakeShared<List<Shared<BroadcastParam>>>();
  for (const char* param : {"Ann", "hello"})
    news->paramList->emplace_back(MakeShared<BroadcastParam>())->param = param;
  ScreenSlot<HornScreen>::Call(&HornScreen::AddTVNoticeToPool, HornScreen::Horn::Player, news);
  Frames(30);
  // Unless the horn is on the screen the rest proves nothing, hence ASSERT. What was sent before
  // is dropped next, so the request found at the end went out after the horn had appeared.
  ASSERT_TRUE(IsShown("UIPlayerHornPanel/label"));
  Sent();
  Frames(30 * 2);
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Succinct_Artifact")));
}

TEST_F(ArtifactScreensTest, StrengtheningOnAndOnEndsWithARefusal) {
  Open(kDetails, {Piece(kWorn)});
  Tap("strengthenTab");
  // Refusals are set before the start, so the very first request fails, and in three seconds no
  // second one may follow.
  Serve(Serving::Refusing);
  Tap("autoStrengthen");
  Frames(30 * 3);
  EXPECT_EQ(CountSent("CG_Streng_Artifact"), 1);
}

TEST_F(ArtifactScreensTest, AnArtifactWithLentLevelsStaysAsItIs) {
  constexpr int32_t kPutIn = 1;
  Crystal2CGMessage::CG_Artifact_Hero_Operate(kPutIn, 0, 1, kSpare);
  Settle();
  Open(kDetails, {Piece(kSpare)});
  for (const std::string_view button : {"inherit", "split"}) {
    Tap(button);
    EXPECT_THAT(Texts(), Contains(StartsWith("The crystal lends this artifact its level."))) << button;
    // Gives the message time to go, so that the second button has to bring its own.
    Frames(30 * 4);
  }
  // Builds a level beyond the limit of grade 2 in the client's data: first ten levels for each
  // element, then the lower grade. ASSERT makes sure that the limit is really passed, as the tap
  // below is about just that state.
  for (auto& element : *Piece(kSpare)->artifactBagInfo->StrengPropList) element->propLevel = 10;
  ASSERT_GT(Levels(kSpare), ArtifactDataCenter::GetArtifactMaxLvByGrade(2));
  Piece(kSpare)->artifactBagInfo->artifactGrade = 2;
  Tap("strengthenTab");
  Sent();
  Tap("advBtn1");  // at this level it has no price
  EXPECT_THAT(Texts(), Contains(StartsWith("The crystal lends this artifact its level.")));
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(ArtifactScreensTest, CopiesDifferByTheirLevelAndTheirWearer) {
  Open("City/EquipmentBagPanel");
  Tap("artifactTab");
  EXPECT_THAT(Texts("bagItemGrid"), AllOf(Contains("30"), Contains("Carried by Aldous")));
}

TEST_F(ArtifactScreensTest, TheHeroOfAnArtifactStandsBesideItsDialogs) {
  const auto mirror = Piece(kMirror);
  // The dialogs take the artifact in different forms: the piece itself, its artifactId, or the
  // second of a pair. All four have to find the same hero's model.
  const std::pair<std::string_view, Args> dialogs[] = {
      {"City/ArtifactPreviewNextArtifactPanel", {mirror}},
      {"City/ArtifactSplitResultPanel", {mirror}},
      {"City/ArtifactRefinePreviewPanel", {mirror->artifactBagInfo->artifactId}},
      {"City/ArtifactInheritanceInfoPanel", {Piece(kBlade), mirror}}};
  for (const auto& [dialog, args] : dialogs) {
    Open(dialog, args);
    EXPECT_EQ(Find("guestPlace/guest").GetComponent<UIModel>()->AssetName(), "heroes/queen") << dialog;
    Close(dialog);
  }
}

TEST_F(ArtifactScreensTest, AFirstArtifactIsNoInvitationToALockedStage) {
  SignIn("newcomer");
  Open("City/ArtifactBagPanel");
  EXPECT_FALSE(IsShown("find"));
  EXPECT_THAT(Texts("first"), Contains(HasSubstr("from player level 29")));
  EXPECT_THAT(Texts("keeper"), Not(Contains(HasSubstr("Tap a picture"))));

  // Level 20 is still below the 29 named above, so the button does not appear because that level
  // was reached; the opened function and the progress in the waves come with it. The panel is
  // opened again to show the new state.
  Answer("GC_Update_Role", R"({"roleInfoBean": {"lv": 20}})");
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 42}]})");
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10310, "maxWaveEssence": 10251}})");
  Open("City/ArtifactBagPanel");
  Tap("find");  // an Elite stage brings some, too
  EXPECT_TRUE(IsOpen("City/MaterialOriginPanel"));
}

TEST_F(ArtifactScreensTest, AWornArtifactExchangesNothingAndSaysSoAtOnce) {
  Open(kDetails, {Piece(kWorn)});
  Tap("inherit");
  EXPECT_FALSE(IsOpen("City/ArtifactInheritancePanel"));
  EXPECT_THAT(Texts(), Contains("A hero carries this artifact. Take it off first."));
}

TEST_F(ArtifactScreensTest, AutomaticRefiningEndsWithARefusal) {
  RefineForever();
  // The refusal meets a run that is already going. Requests are half a second apart, so 30 frames
  // are enough for one to be refused.
  Serve(Serving::Refusing);
  Frames(30);
  EXPECT_THAT(Texts("autoBaptizeBtn"), ElementsAre("Refine until …"));
}

TEST_F(ArtifactScreensTest, TwoArtifactsExchangeTheirGrowth) {
  const int64_t diamonds = Diamonds();
  Open(kDetails, {Piece(kSpare)});
  Tap("inherit");
  Tap("preview");
  EXPECT_FALSE(IsOpen("City/ArtifactInheritanceInfoPanel"));  // with none yet
  Tap("listGrid/0");                                          // which is worn
  Tap("preview");
  EXPECT_FALSE(IsOpen("City/ArtifactInheritanceInfoPanel"));
  Tap("listGrid/1");
  EXPECT_THAT(Texts("lblSkill"), SizeIs(1));
  Tap("preview");
  EXPECT_NE(Texts("from/lblSkill"), Texts("to/lblSkill"));
  Tap("exchange");
  EXPECT_FALSE(IsOpen("City/ArtifactInheritancePanel"));
  EXPECT_THAT(Texts("lblLeftArtifactName"), Contains(HasSubstr("Ember Fang")));
  SignInAgain();
  // The grades have changed places: the spare had 4 and the blade 2.
  EXPECT_EQ(Piece(kBlade)->artifactBagInfo->artifactGrade, 4);
  EXPECT_EQ(Piece(kSpare)->artifactBagInfo->artifactGrade, 2);
  EXPECT_EQ(Diamonds(), diamonds - 10);

  Open(kDetails, {Piece(kSpare)});
  Tap("strengthenTab");
  Tap("advBtn1");
  // The panel is opened directly, with the spare first. This time grade 4 goes back to the spare,
  // so the blade is not named as the one that gained.
  Open("City/ArtifactInheritanceInfoPanel", {Piece(kSpare), Piece(kBlade)});
  Tap("exchange");
  EXPECT_EQ(Piece(kSpare)->artifactBagInfo->artifactGrade, 4);
  EXPECT_THAT(Texts("lblLeftArtifactName"), Not(Contains(HasSubstr("Ember Fang"))));  // it has gained nothing
}

TEST_F(ArtifactScreensTest, ADissolvedArtifactGivesItsMaterialsBack) {
  const int64_t foil = Items(kFoil), prisms = Items(kPrisms);
  Open(kDetails, {Piece(kWorn)});
  Tap("split");
  Tap("UILogPanel/OKBtn");  // the crystal rests on it
  Tap("confirm");
  EXPECT_FALSE(IsOpen("City/ArtifactSplitResultPanel"));
  SignInAgain();
  EXPECT_EQ(Items(kFoil), foil + 96);
  EXPECT_EQ(Items(kPrisms), prisms + 36);
  // The artifact itself stays, back at a total level of 6.
  EXPECT_EQ(Levels(kWorn), 6);
}

TEST_F(ArtifactScreensTest, TheCardOffersWhatAHeroCanDoWithAnArtifact) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(kAldous);
  // Without a hero the card is about the artifact alone and offers to strengthen it. With a hero
  // the choice depends on who wears the piece: that hero can take it off, a piece nobody wears can
  // be put on, and one of another hero allows neither.
  struct {
    int64_t artifact;
    Shared<HeroData> hero;
    bool strengthens, puts_on, takes_off, leads_to_heroes;
  } const cases[] = {{kWorn, nullptr, true, false, false, false},
                     {kSpare, nullptr, true, false, false, true},
                     {kWorn, hero, false, false, true, false},
                     {kSpare, hero, false, true, false, false},
                     {kOfAnotherHero, hero, false, false, false, false}};
  for (const auto& each : cases) {
    Open("Global/ArtifactShowDetailPanel", {ArtifactCard::OfArtifact, Piece(each.artifact), each.hero});
    EXPECT_EQ(IsShown("strengthenBtn"), each.strengthens);
    EXPECT_EQ(IsShown("putOnBtn"), each.puts_on);
    EXPECT_EQ(IsShown("takeOffBtn"), each.takes_off);
    EXPECT_EQ(IsShown("heroListBtn"), each.leads_to_heroes);
  }
  Open("Global/ArtifactShowDetailPanel", {ArtifactCard::OfArtifact, Piece(kSpare), hero});
  Tap("putOnBtn");
  // The hero wore the other copy until now, so the spare has taken its place.
  EXPECT_EQ(ArtifactDataCenter::GetArtifactOnHero(kAldous), Piece(kSpare));
}

TEST_F(ArtifactScreensTest, TheCardDescribesWhatNobodyOwns) {
  // A copy, so that clearing artifactBagInfo below does not touch the player's own artifact.
  const auto row = MakeShared<ArtifactDataInfo>(*Piece(kMirror));
  row->artifactBagInfo = nullptr;
  for (const bool preview : {false, true}) {
    preview ? artifacts::ShowPreview(35003, 5, 8) : ShowArtifactCard(row);
    Settle();
    // The card shows the total over six elements, so level 8 in the preview becomes 6 * 8 = 48,
    // while the bare row stands at 6.
    const std::string_view level = preview ? "Lv.48" : "Lv.6";
    EXPECT_THAT(Texts("ArtifactShowDetailPanel"), AllOf(Contains(level), Contains("Made for Nefra")));
    EXPECT_FALSE(IsShown("advanceBtn"));
  }
}

TEST_F(ArtifactScreensTest, AHeroChoosesAndGrowsItsArtifact) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(kAldous);
  constexpr int32_t kArtifactPosition = 8;
  Open("City/HeroChooseEquimentPanel", {kArtifactPosition, nullptr, hero});
  EXPECT_THAT(Texts("artifactSummary"), Contains(HasSubstr("Duel Attack")));
  Tap("strengthen");
  EXPECT_TRUE(IsShown("advBtn1"));
  EXPECT_FALSE(IsOpen("City/HeroChooseEquimentPanel"));
}

TEST_F(ArtifactScreensTest, TheCityLeadsToTheArtifacts) {
  Open("City/MainCityUIPanel");
  Tap("gear");
  Tap("equipOrnamnetGroup/artifacts");
  EXPECT_TRUE(IsOpen("City/ArtifactBagPanel"));
}

TEST_F(ArtifactScreensTest, AnArtifactOfALowGradeCannotBeRefinedYet) {
  Open(kDetails, {Piece(kMirror)});
  // The tab itself brings the message, before a refine could be asked for.
  Tap("refineTab");
  EXPECT_THAT(Texts("UILogPanel"), Contains("An artifact can be refined from grade 4."));
}

}  // namespace
}  // namespace game::artifacts
