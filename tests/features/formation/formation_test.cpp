/*
 * Checks the editors in which a team is put together, for the campaign, the arena and modes with
 * several teams, as well as the rules behind them. Panel tests open an editor, tap or drag
 * portraits, and then compare the messages sent with the formation kept in CommonFormation. Many
 * sign in again at the end, so that what they read has come back from the server. The rules are
 * asked without a panel: TeamDraft holds the keys being edited, SlotPlan says which slots are
 * open, and WhyNot gives the objection to a team or an empty text. The line-up for duels and the
 * campaign's team are linked, which the last tests follow in both directions.
 */
#include "features/formation/public/formation.h"
#include "data/formation/main_line_up.h"
#include "data/heroes/hero_queries.h"

#include "app/back_key.h"
#include "data/arena/arena_data_center.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/base/callback_argument.h"
#include "engine/input.h"
#include "engine/ui/dump.h"
#include "engine/ui/sprite.h"
#include "features/formation/halo_panel.h"
#include "features/formation/team_draft.h"
#include "panels/AirshipHeroChoosePanel.h"
#include "panels/ArenaLineUpPanel.h"
#include "panels/BattleFormationPanel.h"
#include "panels/CrossArenaBattlePanel.h"
#include "panels/DoubleTowerMineralFomationPanel.h"
#include "panels/FormationPanel.h"
#include "panels/MineralFormationPanel.h"
#include "panels/RecruitPanel.h"
#include "shell/screen_slot.h"
#include "support/game_test.h"
#include "support/toasts.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::formation {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

constexpr int64_t kNone = CommonFormation::kEmptySlot;
constexpr auto kCampaign = CommonFormation::BattleFormationTag;

// The keeper's heroes have the keys from 5001; six of them fill the slots of the campaign.
class FormationTest : public GameTest {
 protected:
  // Opens the campaign's team before wave 10107 and counts each call of onSaved as a fight. The
  // frames let the panel come to rest, and the final Sent() leaves tests with only their own
  // messages.
  void OpenForFight() {
    formation::Open({.tag = std::string(kCampaign), .onSaved = [this] { ++fights; }, .wave = 10107});
    Settle();
    Frames(15);
    Sent();
  }
  // A locked slot has no portrait to tap, so its lock button is used instead. If that cannot be
  // tapped either, value() throws and the test fails.
  Vec2 PointOf(int slot) {
    const std::string portrait = Join("item ", slot, "/portrait");
    const auto open = PointToTap(portrait);
    return open ? *open : PointToTap(portrait + "/lockObj/lockButton").value();
  }
  // Slots count from 0. Both ends are looked up before the press, while the portraits are still in
  // their places.
  void Drag(int from, int to) {
    const Vec2 start = PointOf(from);
    const Vec2 end = PointOf(to);
    Input::Current().Down(0, start);
    Frames(1);
    // Stops halfway with a frame for each point, so the gesture is seen as a movement and not as a
    // jump.
    for (const Vec2 point : {(start + end) / 2, end}) {
      Input::Current().Move(0, point);
      Frames(1);
    }
    Input::Current().Up(0, end);
    Settle();
  }
  // The six places for duels in order, with kNone where nobody stands. Entries count from 1, so
  // index 5 lands in keys[4], and those beyond 6 are left out because they only fight in stages.
  static std::vector<int64_t> LineUp() {
    std::vector<int64_t> keys(6, kNone);
    for (const auto& entry : ArenaDataCenter::GetMyFormation()) {
      if (entry->index <= 6) keys[entry->index - 1] = entry->heroKey;
    }
    return keys;
  }
  int fights = 0;
};

TEST_F(FormationTest, TheOpponentsPowerIsColouredByTheOdds) {
  const std::pair<int64_t, std::string_view> cases[] = {{1'000'000'000, "ui/plate_red"},
                                                        {1, "ui/plate_teal"}};
  // A team of one hero, whose power lies between the two rivals' powers of a billion and 1.
  CommonFormation::SaveFormation(CommonFormation::PVPFormationTag_ArenaNew, CommonFormation::Keys{5001},
                                 CommonFormation::SentBy::ItsMode);
  for (const auto& [power, plate] : cases) {
    const auto rival = MakeShared<MineralMaster>();
    rival->roleId = 1;
    rival->fight = power;
    formation::Open({.tag = std::string(CommonFormation::PVPFormationTag_ArenaNew), .opponent = rival});
    Settle();
    EXPECT_EQ(Find("enemyPowerfulBg").GetComponent<UISprite>()->SpriteName(), plate);
    Close(panels::MineralFormationPanel);
  }
}

TEST_F(FormationTest, AllOpponentsAreShown) {
  // Seven is one more than the usual six. The opponents share one model, so portraits must not be
  // merged by it either.
  for (const int32_t count : {6, 7}) {
    const auto rival = MakeShared<MineralMaster>();
    rival->roleId = 1;
    for (int32_t i = 0; i < count; ++i)
      rival->heroBeanList->emplace_back(MakeShared<OtherHeroBean>())->heroModelId = 10134;
    formation::Open({.tag = std::string(CommonFormation::PVPFormationTag_ArenaNew), .opponent = rival});
    Settle();
    EXPECT_EQ(std::ssize(Find("opponentFormationGrid").GetComponentsInChildren<HeroPortraitCtrl>()), count);
    Close(panels::MineralFormationPanel);
  }
}

TEST_F(FormationTest, AnEditedTeamIsSavedOnceAndKept) {
  OpenForFight();
  // Sends 5002 away. Dragging 5001 from slot 0 into the gap leaves slot 0 empty, and the drag to
  // the locked slot 6 changes nothing, which gives the order expected at the end.
  Tap("item 1/portrait");
  Drag(0, 1);
  Drag(2, 6);  // locked
  Tap("fightFomationBtn");
  // The second tap must neither save again nor start another fight.
  Tap("fightFomationBtn");
  Pass(3);
  EXPECT_EQ(fights, 1);
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Change_Battle_Array")).Times(1));
  EXPECT_FALSE(IsOpen(panels::BattleFormationPanel));
  SignInAgain();
  EXPECT_THAT(CommonFormation::GetFormation(kCampaign), ElementsAre(kNone, 5001, 5003, 5004, 5005, 5006));
}

TEST_F(FormationTest, WhoeverLeavesBeforeThePlayersEyesIsReplacedThereToo) {
  OpenForFight();
  Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5001}]})");
  EXPECT_THAT(Texts("heroCount"), ElementsAre("5/6"));
  // The server fills the freed place with 5007, and the open editor takes the new hero over.
  Answer("GC_Init_Battle_Array", R"({"battleType": 2, "heroKeys": [5007, 5002, 5003, 5004, 5005, 5006]})");
  Answer("GC_HeroDetailedList_Show");
  EXPECT_THAT(Texts("heroCount"), ElementsAre("6/6"));
  Tap("CommonFormationPanel/closeButton");
  // Both changes came from the server and none from the player, so closing has nothing to save.
  EXPECT_THAT(Sent(), testing::Not(Contains(StartsWith("CG_Change_Battle_Array"))));
}

TEST_F(FormationTest, NoEditorTakesAStandInForAChangeOfThePlayers) {
  constexpr int64_t kStandIn = 5030;
  // Each editor with a team it edits and, where the team is not shown at first, the button that
  // leads to it.
  const std::tuple<std::string_view, CommonFormation::Tag, std::string_view> editors[] = {
      {panels::AirshipHeroChoosePanel, CommonFormation::PlaneWarFightFormationTag, ""},
      {panels::DoubleTowerMineralFomationPanel, CommonFormation::DoubleTowerFirstTeamTag, ""},
      {panels::CrossArenaBattlePanel, CommonFormation::CrossArenaDefenceFormationTag_1, "defence"}};
  for (const auto& [panel, tag, button] : editors) {
    // A new sign-in for each editor, so that the hero removed in one round is there again in the
    // next.
    SignIn("veteran");
    CommonFormation::SaveFormation(tag, CommonFormation::Keys{5001, 5004}, CommonFormation::SentBy::ItsMode);
    Open(panel);
    if (!button.empty()) Tap(button);
    Answer("GC_Init_Battle_Array", Join(R"({"battleType": )", CommonFormation::ConvertTag(tag),
                                        R"(, "heroKeys": [)", kStandIn, ", 5004]}"));
    Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5001}]})");
    Sent();
    Tap("closeButton");
    // Closing must neither ask the player anything nor send a team.
    EXPECT_FALSE(IsShown("OKBtn")) << panel;
    EXPECT_THAT(Sent(), testing::Not(Contains(testing::HasSubstr("heroKeys")))) << panel;
  }
}

TEST_F(FormationTest, WhoeverIsInTheOtherTeamBearsItsNumber) {
  SignIn("veteran");
  OpenTeams({.teams = {{.tag = std::string(CommonFormation::DoubleTowerFirstTeamTag), .slots = 4},
                       {.tag = std::string(CommonFormation::DoubleTowerSecondTeamTag), .slots = 3}}});
  Settle();
  // Fills both teams, as the marks of the second one below show.
  Tap("fillUp");
  // Counts the sprites with this name among the heroes to choose from, which tells how many bear
  // the mark.
  const auto count = [this](std::string_view mark) {
    return std::ranges::count(Find("downFormationGrid").GetComponentsInChildren<UISprite>(), mark,
                              [](const auto& sprite) { return sprite->SpriteName(); });
  };
  // The first team is being edited, so the three heroes of the second bear its number. After the
  // switch it is the four of the first, and those of the team in hand bear none.
  EXPECT_EQ(count("marks/medal_2"), 3);
  Tap("team 2");
  EXPECT_EQ(count("marks/medal_1"), 4);
  EXPECT_EQ(count("marks/medal_2"), 0);
}

TEST_F(FormationTest, ATeamThatIsOnlySavedClosesAtOnce) {
  formation::Open({.tag = std::string(CommonFormation::PVPFormationTag_ArenaNewDefense), .onSaved = [] {}});
  Tap("saveFomationBtn");
  // A few frames have to do here, whereas a team that goes into a fight is given Pass(3).
  Frames(15);
  EXPECT_FALSE(IsOpen(panels::MineralFormationPanel));
}

TEST_F(FormationTest, AScriptThatOpensThePanelStartsItsOwnFight) {
  // The same tag, callback and wave as in OpenForFight(), but passed by position as panel
  // arguments, with the callback wrapped so that it fits among them.
  Open(panels::BattleFormationPanel,
       {kCampaign, MakeShared<CallbackArgument>(Callback<>([this] { ++fights; })), 10107});
  Tap("fightFomationBtn");
  Pass(3);
  EXPECT_EQ(fights, 1);
}

TEST_F(FormationTest, AStageTellsIfItsFieldTakesFewerThanTheTeam) {
  OpenForFight();
  EXPECT_THAT(Texts("heroCount"), ElementsAre("6/6"));
  EXPECT_THAT(Texts("note"), ElementsAre(StartsWith("4 can be on the field at once.")));
  // The field takes 4 of the 6, so two would have to wait. With two sent away, 6 - 2 = 4 fit and
  // the note goes.
  for (const int slot : {0, 1}) Tap(Join("item ", slot, "/portrait"));
  EXPECT_THAT(Texts("note"), testing::IsEmpty()) << "nobody has to wait";
}

TEST_F(FormationTest, AHaloIsPromisedOnlyWhereItCounts) {
  OpenForFight();
  // The team is opened for a wave here, where the halo does not count. Without a wave the same tag
  // shows it.
  EXPECT_FALSE(IsShown("halo"));
  Close(panels::BattleFormationPanel);
  formation::Open({.tag = std::string(kCampaign)});  // also the arena's
  Settle();
  EXPECT_TRUE(IsShown("halo"));
}

TEST_F(FormationTest, AnEmptyTeamIsRefusedAndAnyOtherIsKeptByWhoeverLeaves) {
  OpenForFight();
  for (int slot = 0; slot < 6; ++slot) Tap(Join("item ", slot, "/portrait"));
  for (const char* button : {"fightFomationBtn", "closeButton"}) {
    Tap(button);
    EXPECT_THAT(Texts(), Contains("Pick at least one hero.")) << button;
    // Lets the first message disappear, so that the second button cannot pass on the strength of
    // it.
    Pass(5);
  }
  // The emptied team was never saved, so the next opening starts from six again.
  EXPECT_EQ(CommonFormation::GetFormationNum(kCampaign), 6);

  OpenForFight();
  Tap("item 0/portrait");
  Tap("closeButton");
  // Leaving keeps the smaller team but does not start the fight.
  EXPECT_EQ(fights, 0);
  EXPECT_EQ(CommonFormation::GetFormationNum(kCampaign), 5);
}

TEST_F(FormationTest, WhoeverLeavesATeamThatIsSetByNowHearsItOnce) {
  bool is_set = false;
  // The refusal is asked again when the player leaves, so is_set can change while the editor is
  // open. An empty text means that nothing stands in the way, and a key is shown as its text.
  formation::Open({.tag = std::string(kCampaign), .refusal = [&] { return is_set ? "Club_Closed" : ""; }});
  Settle();
  Tap("item 0/portrait");
  is_set = true;
  // Created only now, so it holds just what closing says. ElementsAre makes sure that it is said
  // once.
  CaughtToasts toasts;
  Tap("closeButton");
  EXPECT_THAT(toasts.texts, ElementsAre("Closed"));
  // The player's change is dropped, and the team keeps its six heroes.
  EXPECT_EQ(CommonFormation::GetFormationNum(kCampaign), 6);
}

TEST_F(FormationTest, WhoeverLeavesAnEmptyLineUpHearsThatItIsNotSaved) {
  Open(panels::ArenaLineUpPanel);
  Tap("removeAll");
  Sent();
  Tap("closeButton");
  // Unlike the campaign's editor, this panel does close on an empty team. It only says that
  // nothing was saved.
  EXPECT_THAT(Texts(), Contains(testing::StartsWith("Somebody has to fight.")));
  EXPECT_THAT(Sent(), testing::IsEmpty());
  EXPECT_FALSE(IsOpen(panels::ArenaLineUpPanel));
}

TEST_F(FormationTest, AChosenHeroFliesToHisPlace) {
  Open(panels::ArenaLineUpPanel);
  Tap("removeAll");
  Tap("heroes/0/portrait");
  EXPECT_TRUE(IsShown("flyingPortrait"));
  // The place stays empty while the portrait is in the air, so the hero is not seen twice.
  EXPECT_FALSE(IsShown("lineUp/item 0/portrait"));
  Frames(30);
  EXPECT_FALSE(IsShown("flyingPortrait"));
  EXPECT_TRUE(IsShown("lineUp/item 0/portrait"));
}

TEST_F(FormationTest, AHeroWhoIsGoneMeanwhileIsNotSentIntoTheFight) {
  OpenForFight();
  const int64_t gone = CommonFormation::GetFormation(kCampaign).front();
  Answer("GC_HeroDecomposeList", Join(R"({"heroDecomposeList": [{"key": )", gone, "}]}"));
  Tap("fightFomationBtn");
  // His slot is sent as empty, and 5002 stays second instead of moving up.
  EXPECT_THAT(Sent(), Contains(testing::HasSubstr(Join("heroKeys=[", kNone, ", 5002"))));
}

TEST_F(FormationTest, WhoeverLeavesItToRecruitComesBackToTheSameTeam) {
  OpenForFight();
  // The texts of the grid stand for the team: they change when a hero leaves it and can be
  // compared after the return.
  const std::vector<std::string> team = Texts("upFormationGrid");
  Tap("item 0/portrait");
  const std::vector<std::string> smaller = Texts("upFormationGrid");
  ASSERT_NE(smaller, team);
  Tap("gotoChoukaBtn");
  EXPECT_TRUE(IsOpen(panels::RecruitPanel));
  EXPECT_FALSE(IsOpen(panels::BattleFormationPanel));
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsOpen(panels::BattleFormationPanel));
  // The change had not been saved, so it must have been kept for the way back.
  EXPECT_EQ(Texts("upFormationGrid"), smaller);

  // Slot 0 is empty already, so this removes the last five. An empty team would be objected to on
  // closing, but not on the way to recruiting.
  for (int slot = 1; slot < 6; ++slot) Tap(Join("item ", slot, "/portrait"));
  CaughtToasts toasts;
  Tap("gotoChoukaBtn");
  EXPECT_THAT(toasts.texts, testing::IsEmpty()) << "he is about to fill it";
  EXPECT_TRUE(IsOpen(panels::RecruitPanel));
}

TEST_F(FormationTest, ADraftFillsItsFirstGapAndNoMore) {
  // Nobody has the key 77, so its slot becomes a gap, and 5003 is cut off by the size of 3. 5004
  // then fills the gap, which leaves no room for 5005.
  TeamDraft team({5001, 77, 5002, 5003}, 3);
  EXPECT_THAT(team.keys(), ElementsAre(5001, kNone, 5002));
  EXPECT_TRUE(team.Toggle(5004));
  EXPECT_FALSE(team.Toggle(5005));
  // Moves 5002 from the last slot to the first. 5001 drops out, and the slot 5002 came from stays
  // empty.
  team.Put(0, 5002);
  EXPECT_THAT(team.keys(), ElementsAre(5002, 5004, kNone));
}

TEST_F(FormationTest, AClosedPlaceSaysWhatOpensItOrWhoHasMore) {
  // How far the player has come decides which stage the caption names for the next slot.
  RoleDataCenter::War().maxWave = 10210;
  EXPECT_EQ(SlotPlan::Of(ModeRule::Of(kCampaign)).lock_caption, "At First Snow");
  EXPECT_EQ(SlotPlan::Of(ModeRule::Of(CommonFormation::DailyInstanceTag)).lock_tip, "6 heroes fight here.");
  EXPECT_THAT(SlotPlan::OfLineUp(60).lock_tip, StartsWith("6 heroes fight duels."));
}

TEST_F(FormationTest, ANightmareTakesSlotsAwayAndLimitsACamp) {
  // Nothing hands this object on, yet the plans below follow it. It therefore has to stay alive
  // for as long as they are asked.
  struct : TeamRulesPort {
    int32_t TrialTeamSize(int32_t, int32_t) override { return 3; }
    std::optional<TeamCondition> TrialCondition(int32_t) override {
      // At most 0 heroes of a camp means that none may take part. The camp is that of 5001, so a
      // team with this hero must be refused.
      return TeamCondition{.kind = TeamCondition::kCamp, .value = camp, .max = 0};
    }
    int32_t camp = HeroQueries::GetHeroDataByHeroKey(5001)->heroTmpl->campType;
  } rules;
  constexpr int32_t kNightmare = 101011;
  const ModeRule mode = ModeRule::Of(kCampaign);
  // The same team without the nightmare wave meets no objection, so the refusal below comes from
  // the wave.
  EXPECT_EQ(WhyNot(mode, SlotPlan::Of(mode), TeamDraft({5001}, 1)), "");
  EXPECT_EQ(SlotPlan::Of(mode, kNightmare).usable, 3);
  EXPECT_THAT(WhyNot(mode, SlotPlan::Of(mode, kNightmare), TeamDraft({5001}, 1)), StartsWith("At most 0"));
}

TEST_F(FormationTest, TheEliteCopyHasItsOwnDebuffs) {
  struct : TeamRulesPort {
    int32_t EliteTeamSize(int32_t) override { return 2; }
    std::optional<TeamCondition> EliteCondition() override {
      return TeamCondition{.kind = TeamCondition::kCamp, .value = 3, .max = 0};
    }
  } rules;
  const ModeRule mode = ModeRule::Of(CommonFormation::EliteCopyFormationTarget);
  // The elite copy needs no wave to find its rules, as the mode itself leads to them.
  EXPECT_EQ(SlotPlan::Of(mode).usable, 2);
  EXPECT_THAT(WhyNot(mode, SlotPlan::Of(mode), TeamDraft({5001}, 1)), StartsWith("At most 0 Tide"));
  // The condition belongs to the elite copy alone, even while the port offers it.
  EXPECT_FALSE(SlotPlan::Of(ModeRule::Of(kCampaign)).condition);
}

TEST_F(FormationTest, HeroesOnTrialDoNotFightAlone) {
  HeroQueries::GetHeroDataByHeroKey(5001)->heroServerData->isTrial = 1;
  // An empty plan brings no condition of its own, so only the trial counts. One companion who is
  // not on trial is enough, and PVPClimbTowerTag lets the hero go alone.
  EXPECT_NE(WhyNot(ModeRule::Of(kCampaign), {}, TeamDraft({5001}, 2)), "");
  EXPECT_EQ(WhyNot(ModeRule::Of(kCampaign), {}, TeamDraft({5001, 5002}, 2)), "");
  EXPECT_EQ(WhyNot(ModeRule::Of(CommonFormation::PVPClimbTowerTag), {}, TeamDraft({5001}, 2)), "");
}

TEST_F(FormationTest, HaloBonusesRoundToEven) {
  constexpr int32_t kShare = 1, kPlainValue = 2;
  // Shares are in hundredths of a percent and are added up first: 500 + 300 = 800 gives 8%.
  EXPECT_EQ(HaloBonusText(kShare, 500, 300), "8%");
  // 12.5 lies exactly between two numbers and goes to the even 12, not to 13.
  EXPECT_EQ(HaloBonusText(kShare, 1250, 0), "12%");
  // A plain value is shown as it is, without the second number.
  EXPECT_EQ(HaloBonusText(kPlainValue, 40, 300), "40");
}

TEST_F(FormationTest, TheLineUpChangesAtOnceUnlessTheServerRefuses) {
  Open(panels::FormationPanel, {9});  // beyond the last place, which is selected instead
  Frames(15);
  Drag(1, 2);
  // The server counts places from 1 and gets the goal first: slot 2 is index1=3, and slot 1 is
  // index2=2.
  EXPECT_THAT(Sent(), Contains("CG_Exchange_Hero_Index index1=3 index2=2"));
  // Puts 5001 into the selected last place. 5006 leaves the line-up, and the first place, where
  // 5001 stood, stays empty.
  ScreenSlot<LineUpScreen>::Call(&LineUpScreen::UpHero, HeroQueries::GetHeroDataByHeroKey(5001));
  Settle();
  const auto expected = ElementsAre(kNone, 5003, 5002, 5004, 5005, 5001);
  EXPECT_THAT(LineUp(), expected);

  Serve(Serving::Refusing);
  Drag(1, 2);
  // The exchange is undone when the server refuses, so the line-up is as before.
  EXPECT_THAT(LineUp(), expected);
  Serve(Serving::Usual);
  SignInAgain();
  EXPECT_THAT(LineUp(), expected);
  // The campaign's team follows the line-up, gap included.
  EXPECT_THAT(CommonFormation::GetFormation(kCampaign), expected);
}

TEST_F(FormationTest, ADuellistChangesPlacesWithWhoeverOnlyFightsInStages) {
  constexpr int64_t kFirst = 5002, kLast = 5008;  // of eight, of whom six fight duels
  SignIn("veteran");
  Open(panels::FormationPanel, {1});
  Frames(15);
  EXPECT_THAT(Texts("stageHeroes"), ElementsAre("8/8"));
  Tap("item 7/portrait");
  EXPECT_THAT(Texts(),
              Contains("6 heroes fight duels. The others only fight in stages, where you choose them."));
  // Exchanges the first duellist with the last of the eight, so 5008 now fights duels and 5002
  // only in stages.
  Drag(0, 7);
  EXPECT_EQ(LineUp()[0], kLast);
  Tap("FormationPanel/choose");
  // Brings 5002 back from the places for stages. 5008 has to return to slot 7 rather than drop
  // out, as the last check shows.
  ScreenSlot<LineUpScreen>::Call(&LineUpScreen::UpHero, HeroQueries::GetHeroDataByHeroKey(kFirst));
  Settle();
  EXPECT_EQ(LineUp()[0], kFirst);
  SignInAgain();
  EXPECT_EQ(LineUp()[0], kFirst);
  EXPECT_EQ(CommonFormation::GetFormation(kCampaign)[7], kLast);
}

TEST_F(FormationTest, TheBestTeamForDuelsLeavesNoHoleInTheOneForStages) {
  constexpr int64_t kLast = 5008;  // who so far only fights in stages
  SignIn("veteran");
  // Makes 5008 by far the strongest, so the automatic choice must put him first.
  HeroQueries::GetHeroDataByHeroKey(kLast)->heroServerData->fightPower = 1'000'000;
  Open(panels::ArenaLineUpPanel);
  Tap("automatic");
  Tap("save");
  SignInAgain();
  EXPECT_EQ(LineUp()[0], kLast);
  // He left a stage place for a duel place. Still counting 8 means that his old place was filled
  // again.
  EXPECT_EQ(CommonFormation::GetFormationNum(kCampaign), 8);
}

TEST_F(FormationTest, WhoeverIsAddedTakesNobodysPlaceWhileOneIsFree) {
  // Frees the fifth place, which is keys[4] in LineUp(), while the panel opens at the first.
  std::erase_if(MainLineUp::Get().slots, [](const auto& entry) { return entry->index == 5; });
  std::vector<int64_t> expected = LineUp();
  Open(panels::FormationPanel, {1});  // at the first place, which is taken
  Tap("FormationPanel/choose");
  Tap("chooseBtn");
  EXPECT_NE(LineUp()[4], kNone);
  // Which hero the chooser offers does not matter, so he is copied into the expected line-up. The
  // comparison then shows that the other five kept their places.
  expected[4] = LineUp()[4];
  EXPECT_EQ(LineUp(), expected);
  Tap("FormationPanel/choose");  // now that all are taken
  EXPECT_THAT(Texts("ChooseHeroToFormationPanel"), Contains(testing::StartsWith("Who replaces ")));
}

}  // namespace
}  // namespace game::formation
