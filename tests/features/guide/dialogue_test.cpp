/*
 * Checks how dialogues, announcements of new functions and guide steps take turns on the screen,
 * and whether the content they rely on fits together. Dialogue tests start talks through
 * DialogueLogic, go on by tap or back key, and read the order of the finished callbacks from the
 * fixture. Announcement tests raise an event first and then uncover the city, because a card must
 * neither appear too early nor get lost. The remaining tests walk the content tables or call the
 * pointer and text helpers directly.
 */
#include <filesystem>
#include <regex>
#include <set>

#include "app/back_key.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/map_position.h"
#include "data/campaign/nightmare_copy.h"
#include "data/go_to.h"
#include "data/guide/dialogue_logic.h"
#include "engine/files.h"
#include "engine/scene/world.h"
#include "engine/ui/markup.h"
#include "enums/guide.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/dialogue_views.h"
#include "features/guide/pointer_motion.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel_class.h"
#include "panels/FbAllStarAwardPanel.h"
#include "panels/FormationPanel.h"
#include "panels/HardBattleFieldChooseDifficultyPanel.h"
#include "panels/HeroPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UIGameSetting.h"
#include "panels/UITaskNewPanel.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "support/folders.h"
#include "support/game_test.h"

namespace game::guide {
namespace {

using testing::Contains;
using testing::ElementsAre;

// Dialogues of the content.
constexpr int32_t kTalk = 102, kSecondTalk = 103, kThirdTalk = 201, kTalkWithAChoice = 1021;
constexpr int32_t kUnknownTalk = 77777;
// Functions that the game opens to the player one by one.
constexpr int32_t kRecruiting = 3, kTasks = 4;

class DialogueTest : public GameTest {
 protected:
  // The callback writes into the fixture, so the order of the ids in ended is the order in which
  // dialogues were finished. A dialogue that was replaced while waiting leaves no id.
  Callback<> Noting(int id) {
    return [this, id] { ended.push_back(id); };
  }
  std::vector<int> ended;
};

// Dialogue 0 is refused without a callback, while the unknown one is refused but still reports its
// end, which gives the 1. Talk 2 then plays, 3 waits, and 4 takes the place of 3, so the full
// order is 1, 2, 4.
TEST_F(DialogueTest, OnlyTheLastWaitingOneFollowsAndNoneLeavesAPause) {
  EXPECT_FALSE(DialogueLogic::PlayDialog(0, true, Noting(0)));
  EXPECT_FALSE(DialogueLogic::PlayDialog(kUnknownTalk, true, Noting(1)));
  EXPECT_TRUE(DialogueLogic::PlayDialog(kTalk, true, Noting(2)));
  DialogueLogic::PlayDialog(kSecondTalk, true, Noting(3));
  DialogueLogic::PlayDialog(kThirdTalk, true, Noting(4));
  Settle();
  EXPECT_TRUE(World::Current().pauses.Held());
  Tap("dialogueShowCtrl");
  EXPECT_THAT(ended, ElementsAre(1)) << "the first tap only completes the line";
  Tap("dialogueShowCtrl");
  EXPECT_EQ(DialogueLogic::curDialogue()->dialogueID, kThirdTalk);
  Close("Global/DialoguePanel");
  EXPECT_THAT(ended, ElementsAre(1, 2, 4));
  // The pause has to end with the last dialogue, although the replaced request was never played
  // and so never finished.
  EXPECT_FALSE(World::Current().pauses.Held());
}

TEST_F(DialogueTest, ATapEndsADialogueThatNobodyHoldsAnyMore) {
  DialogueLogic::PlayDialog(kTalk, false, Noting(1));
  Settle();
  // The panel is still open but its dialogue is gone. One tap completes the line and the next must
  // close the panel, or the player would be stuck in front of it.
  DialogueLogic::RemoveCurrentData();
  Tap("dialogueShowCtrl");
  Tap("dialogueShowCtrl");
  EXPECT_FALSE(IsOpen("Global/DialoguePanel"));
}

TEST_F(DialogueTest, TheBackKeyGoesOnLikeATap) {
  DialogueLogic::PlayDialog(kTalk, false, Noting(1));
  Settle();
  ReturnUtil::AndroidEscapeForReturn();
  EXPECT_TRUE(IsOpen("Global/DialoguePanel")) << "the first one only completes the line";
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_THAT(ended, ElementsAre(1));

  DialogueLogic::PlayDialog(kTalkWithAChoice, false, Noting(2));
  Settle();
  // Far more presses than a line needs, to show that the key stops at the buttons however often it
  // is pressed.
  for (int times = 0; times < 9; ++times) ReturnUtil::AndroidEscapeForReturn();
  EXPECT_TRUE(IsShown("choices")) << "only the player can choose";
}

// The third talk takes over callback 1 from the talk it continues, while the second keeps waiting
// with callback 2. Finishing therefore reports 1 and brings up the second talk, so 2 is still
// missing from ended.
TEST_F(DialogueTest, AChoiceHandsOnItsOwnCallbackAndKeepsTheWaitingOne) {
  DialogueLogic::PlayDialog(kTalk, false, Noting(1));
  DialogueLogic::PlayDialog(kSecondTalk, false, Noting(2));
  DialogueLogic::GoOnWith(kThirdTalk, false);
  DialogueLogic::FinishDialogImmediatly(true);
  Settle();
  EXPECT_THAT(ended, ElementsAre(1));
  EXPECT_THAT(Texts("DialoguePanel"), Contains("Sylvie"));
}

// The flag doubles as the callback's id. In the first round choice A ends the dialogue and notes
// 0. In the second, choice B leads to another line, so the panel stays open and ended still holds
// only 0 until the two taps after the loop add 1.
TEST_F(DialogueTest, ALineWithChoicesWaitsForAButton) {
  for (const bool asks_on : {false, true}) {
    DialogueLogic::PlayDialog(kTalkWithAChoice, false, Noting(asks_on));
    Settle();
    // Neither the area around the buttons nor the dialogue itself may count as an answer.
    for (int i = 0; i < 2; ++i) Tap("dialogueShowType3/wall");
    for (int i = 0; i < 3; ++i) Tap("dialogueShowCtrl");
    EXPECT_THAT(Texts("choices"), testing::UnorderedElementsAre("Curtain up!", "What rustles?"));
    Tap(asks_on ? "choiceB" : "choiceA");
    EXPECT_EQ(IsOpen("Global/DialoguePanel"), asks_on);
    EXPECT_THAT(ended, ElementsAre(0));
  }
  for (int i = 0; i < 2; ++i) Tap("dialogueShowCtrl");
  EXPECT_THAT(ended, ElementsAre(0, 1));
}

// A button that does nothing would leave the player in the dialogue. The numbers of stages have a digit more
// than a choice can hold.
TEST_F(DialogueTest, EveryChoiceLeadsOn) {
  for (const DialogueTemplateVO& line : DialogueTemplateVODataCenter::All()) {
    for (const int32_t choice : {line.choiceA, line.choiceB, line.choiceC}) {
      // A choice packs its kind and its target into one number: 20103 splits into kind 2 and
      // dialogue 103. Zero means that the line has no such choice.
      const EmDialogueChoiceType kind{choice / 10000};
      const bool leads_on =
          kind == EmDialogueChoiceType::finishCurDlg ||
          (kind == EmDialogueChoiceType::otherDlg && DialogueLogic::GetDialogueGroupByID(choice % 10000));
      EXPECT_TRUE(choice == 0 || leads_on) << "line " << line.ID;
    }
  }
}

// Cards of new functions wait for the city.
class AnnouncementTest : public DialogueTest {
 protected:
  AnnouncementTest() {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
};

// Both events come before a card is shown, so the second has to be kept until the first card is
// closed.
TEST_F(AnnouncementTest, FunctionsAreAnnouncedOneAfterTheOther) {
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kRecruiting);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kTasks);
  Settle();
  for (const char* name : {"Recruiting", "Tasks"}) {
    EXPECT_THAT(Texts("OpenFunctionShinePanel"), Contains(name));
    Tap("close (1)");
  }
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
}

TEST_F(AnnouncementTest, AnAnnouncementWaitsForTheDialogue) {
  DialogueLogic::PlayDialog(kTalk, false);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kRecruiting);
  Settle();
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
  DialogueLogic::FinishDialogImmediatly(true);
  Frames(2);
  Settle();
  EXPECT_TRUE(IsOpen("City/OpenFunctionShinePanel"));
}

// The screens are opened in the order settings, heroes, tasks, and the back key takes the topmost
// away, so the loop names them in reverse. The card may come only after the last of them has gone.
TEST_F(AnnouncementTest, AnAnnouncementWaitsUntilTheCityIsInSight) {
  Open(panels::UIGameSetting);
  Open(panels::HeroPanel);
  Open(panels::UITaskNewPanel);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kRecruiting);
  Settle();
  for (const char* screen : {"Tasks", "Heroes", "Settings"}) {
    EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel")) << "above " << screen;
    ReturnUtil::AndroidEscapeForReturn();
    Settle();
  }
  EXPECT_TRUE(IsOpen("City/OpenFunctionShinePanel"));
}

// The hero screen lies below the settings. Closing it uncovers the city in one go, without the
// settings being closed by themselves, and the waiting card must notice that too.
TEST_F(AnnouncementTest, AnAnnouncementIsNotLostWithAScreenThatClosesOthers) {
  Open(panels::HeroPanel);
  Open(panels::UIGameSetting);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kRecruiting);
  Settle();
  Close(panels::HeroPanel);
  EXPECT_TRUE(IsOpen("City/OpenFunctionShinePanel"));
}

// The stage screen hides the city, so the card for tasks is still waiting when the player opens
// the tasks himself. That visit has to withdraw it, otherwise it would show up once both screens
// are closed.
TEST_F(AnnouncementTest, WhatThePlayerHasFoundByHimselfIsNotAnnounced) {
  Open(panels::UIFbLevelPanel);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, kTasks);
  Settle();
  Tap("taskBtn");
  for (const std::string_view panel :
       {std::string_view(panels::UITaskNewPanel), std::string_view(panels::UIFbLevelPanel)}) {
    EXPECT_TRUE(IsOpen(panel));
    ReturnUtil::AndroidEscapeForReturn();
    Settle();
  }
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
}

class VeteransAnnouncementTest : public GameTest {
 protected:
  VeteransAnnouncementTest() : GameTest("veteran") {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
};

TEST_F(VeteransAnnouncementTest, WhoeverHasSeenAScreenIsNotToldOfIt) {
  // Each pair holds a function and the way to its screen. A way may carry an argument after a
  // comma, which GoTo needs but which is no part of the panel's name.
  constexpr std::pair<int32_t, std::string_view> kScreens[] = {
      {27, "City/CombineShopPanel,1"}, {150, "City/DirectionalRecruitEntranceUIpanel"},
      {184, "City/FriendPanel"},       {188, "City/ArenaPanel_new"},
      {192, "City/ClimbEntercePanel"}, {244, "City/ResonanceCrystalPanel"}};
  for (const auto& [function, way] : kScreens) {
    // Without a comma find returns npos, and substr then takes the whole way.
    // "City/CombineShopPanel,1" becomes "City/CombineShopPanel".
    const std::string_view screen = way.substr(0, way.find(','));
    // The settings cover the city and hold the announcement back until the screen has been
    // visited.
    Open(panels::UIGameSetting);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, function);
    Settle();
    GoTo(way);
    Settle();
    EXPECT_TRUE(IsOpen(screen)) << screen;
    Close(screen);
    Close(panels::UIGameSetting);
    Settle();
    ASSERT_FALSE(IsOpen("City/OpenFunctionShinePanel")) << screen;
  }
}

// The new level arrives before the two functions, and its note has to be confirmed before their
// cards may follow.
TEST_F(AnnouncementTest, ANewLevelIsToldBeforeWhatItOpens) {
  Answer("GC_Update_Role", R"({"roleInfoBean": {"lv": 14}})");
  for (const int32_t function : {kRecruiting, kTasks})
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, function);
  Settle();
  EXPECT_FALSE(IsOpen("City/OpenFunctionShinePanel"));
  Tap("LevelUpNotepanel/ok");
  EXPECT_TRUE(IsOpen("City/OpenFunctionShinePanel"));
}

// Once both points are alive the first holds id 77, and registering the second explicitly hands
// the id over. Switching the first off must then leave the second's entry alone. When the second
// registers as 78, its old entry under 77 has to vanish, or a lesson would point at the wrong
// place.
TEST_F(DialogueTest, AMountPointTakesOnlyItsOwnEntryAway) {
  const auto make = []() -> GuideMountPointCtrl& {
    auto& point = World::Current().NewNode().AddComponent<GuideMountPointCtrl>();
    point.id = 77;
    return point;
  };
  GuideMountPointCtrl &first = make(), &second = make();
  Frames(3);
  EXPECT_EQ(GetMountPoint(77).Get(), &first);
  second.RegistMountPoint();
  first.node().SetActive(false);
  EXPECT_EQ(GetMountPoint(77).Get(), &second);
  second.id = 78;
  second.RegistMountPoint();
  EXPECT_FALSE(GetMountPoint(77));
}

// Cells get their mount points while their screen is being filled, so each panel is opened with
// its data before the ids are looked up.
TEST_F(DialogueTest, ALessonFindsTheCellsOfItsScreen) {
  SignIn("veteran");
  Answer("GC_Load_Newguide", R"({"step": 240, "detailedStep": 1})");  // no cell is marked after the guide
  WarCGMessage::CG_War_Info(101);
  WarCGMessage::CG_WaveNightmare_Challenge_info();
  Settle();
  MapPosition::Current().GoToWave(BattleFieldDataCenter::kFirstWave);
  Answer("GC_Show_War_Star_Reward", R"({"ids": []})");
  Open(panels::FbAllStarAwardPanel);
  for (const int32_t reward : {10014, 10099}) EXPECT_TRUE(GetMountPoint(reward)) << reward;
  Open(panels::FormationPanel);
  for (const int32_t place : {70080101, 70080106}) EXPECT_TRUE(GetMountPoint(place)) << place;
  Open(panels::HardBattleFieldChooseDifficultyPanel, {NightmareCopy::GetNightmareWaveData(10101), 101011});
  Pass(2);
  EXPECT_TRUE(GetMountPoint(2139003)) << "the first curse";
}

// Those of the layouts, and those that code gives to cards, skills and cells.
std::set<int32_t> KnownMountPoints() {
  std::set<int32_t> ids = {5011, 5012, 5013, 5010015, 5010034, 9011, 9012, 9013};
  // Relies on the layouts writing the id directly after the component's name, with exactly this
  // spacing. A point written in another way is not found, and the steps that need it fail below.
  const std::regex mount_point(R"("GuideMountPointCtrl", "id": (\d+))");
  for (const auto& file : std::filesystem::recursive_directory_iterator(SourceFolder() + "/content/panels")) {
    const std::string text = file.is_regular_file() ? *ReadFile(file.path().string()) : "";
    // A plain search is much cheaper than the expression, and it also skips folders, whose text is
    // empty.
    if (text.find("GuideMountPointCtrl") == text.npos) continue;
    for (std::sregex_iterator match(text.begin(), text.end(), mount_point), end; match != end; ++match)
      ids.insert(std::stoi((*match)[1]));
  }
  return ids;
}

// Walks the whole guide table without playing it. Each step must name panels that exist, point at
// a mount point or a tip that exists, and lead on to a group and a step that exist.
TEST_F(DialogueTest, EveryStepOfTheGuideCanBePlayed) {
  const GuideTable& table = Machine()->Table();
  const std::set<int32_t> mount_points = KnownMountPoints();
  for (const GuideStep& step : BeginnersGuideTemplateVODataCenter::All()) {
    SCOPED_TRACE(step.ID);
    for (const std::string_view call : {step.triggerToOpen, step.panelToOpen, step.panelToClose})
      EXPECT_TRUE(call.empty() || PanelClasses::Find(GuidePanelCall(call).id)) << call;
    if (PresentationOf(step) == EmGuidePresentation::Tip) {
      const auto tip = DialogueLogic::GetDialogueGroupByID(step.tipDialogID);
      ASSERT_TRUE(tip);
      EXPECT_EQ(FinishEventOf(step), EmGuideEvent::DialogueFinishAWord);
      // The tip ends with its last line, counted from 1. A tip 103 whose lines have the indices 5
      // to 7 needs 103 * 100 + 7 - 5 + 1 = 10303.
      EXPECT_EQ(step.finishArgument,
                step.tipDialogID * 100 + tip->lastContentIndex - tip->firstContentIndex + 1);
    } else if (PresentationOf(step) != EmGuidePresentation::Empty) {
      EXPECT_THAT(mount_points, Contains(step.finishArgument));
    }
    // A spoken line would hide its own step.
    for (const DialogueTemplateVO& line : DialogueTemplateVODataCenter::All()) {
      if (line.dialogueID != step.GuideText) continue;
      EXPECT_THAT(DialogueKind{line.dialogueType},
                  testing::AnyOf(DialogueKind::SideTip, DialogueKind::EliteCopy));
    }
    // A step with neither id simply runs on within its group. As soon as one of the two is set,
    // both have to be found.
    if (step.stopGuideID == 0 && step.goOnID == 0) continue;
    // 20006 stands for group 200 and place 6 in it.
    const auto next = table.Find(step.goOnID / 100);
    EXPECT_TRUE(table.Find(step.stopGuideID) && next && table.StepOf(*next, step.goOnID % 100));
  }
}

// The index cuts off what lies before it: with 0 the group stays whole, with its last index one
// step is left, and one further on there is no group at all.
TEST_F(DialogueTest, AGroupIsFoundFromAnIndexOn) {
  const GuideTable& table = Machine()->Table();
  const GuideGroup& whole = *table.Find(200);
  EXPECT_EQ(table.GetGuideGroup(0, 200)->stepCount(), whole.stepCount());
  EXPECT_EQ(table.GetGuideGroup(whole.lastStepIndex, 200)->stepCount(), 1);
  EXPECT_FALSE(table.GetGuideGroup(whole.lastStepIndex + 1, 200));
}

TEST(GuidePointer, ASpeedTestFliesInsteadOfJumping) {
  GuidePointerMoveAnimation flight;
  flight.SpeedTest({0, 0});
  // Step tells whether the pointer has arrived. After 0.04 seconds it must still be under way, and
  // a full second has to be enough.
  EXPECT_FALSE(flight.Step({500, 0}, 0.04f));
  EXPECT_TRUE(flight.Step({500, 0}, 1));
}

TEST(GuideWords, ThePlayersNameIsShortOnlyAsASpeakers) {
  EXPECT_EQ(WithPlayerName("[n], [ab]", "Émilie", false), "[0eed00]Émilie[-], [ab]");
  // The name is cut after four characters, not four bytes. The first letter takes two bytes in
  // UTF-8, so a cut by bytes would leave only three letters. Other brackets in the text stay as
  // they are.
  EXPECT_EQ(WithPlayerName("[n]", "Émilie", true), "[0eed00]Émil...[-]");
}

TEST(GuideWords, BracketsInThePlayersNameAreNoMarkup) {
  // Taking the markup away must remove the colour around the name but keep the brackets within it,
  // which works only if the name was escaped before it was put in.
  EXPECT_EQ(WithoutMarkup(WithPlayerName("[n]!", "[u]Anna", false)), EscapeMarkup("[u]Anna") + "!");
}

TEST(GuidePointer, ArrowsAndWordsLieOnTheRightSide) {
  EXPECT_FLOAT_EQ(GuidePointerDragAnimation::ArrowAngle({0, 0}, {0, -10}), -180);
  // The offset moves the target from 500, 300 to 510, 280, where the arrow lies. The bubble's
  // middle is the gap of 30 and half its width of 100 further right, at 590.
  const TipPlace place =
      PlaceTip(EmGuideTipTextPos::Right, {500, 300, 0, 0}, {100, 40}, 30, {10, -20}, {1280, 720});
  EXPECT_EQ(place.bubble, Vec2(590, 280));
  EXPECT_EQ(place.arrow, Vec2(510, 280));
  // On the right the bubble would reach from 1280 to 1380 and leave the screen. It changes sides,
  // and the horizontal offset is mirrored with it: 1240 - 10 - 30 - 50 = 1150.
  const TipPlace at_the_edge =
      PlaceTip(EmGuideTipTextPos::Right, {1240, 300, 0, 0}, {100, 40}, 30, {10, -20}, {1280, 720});
  EXPECT_EQ(at_the_edge.bubble, Vec2(1150, 280));
  EXPECT_EQ(at_the_edge.arrowAngle, 90);
}

}  // namespace
}  // namespace game::guide
