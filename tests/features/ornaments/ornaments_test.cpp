/*
 * Plays the ornament screens: composing from pieces, strengthening with materials, refining,
 * raiding other players for pieces, the truce, and a developer's run. Taps go to named parts of
 * the layouts, and results are read from the data centers and the sent messages, often once more
 * after a new sign-in. Where a step changes the scene, the tests wait with Until for the new game
 * state before they touch anything in it. Server refusals and silence are switched on around
 * single taps to see what is left behind.
 */
#include "app/back_key.h"
#include "data/heroes/hero_queries.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_rules.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "data/system/stamina.h"
#include "enums/game_flow.h"
#include "enums/heroes.h"
#include "panels/FormationOthersPanel.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "panels/OrnamentBagPanel.h"
#include "panels/OrnamentQiangDuoResultpanel.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/StrengthEnergyBuyPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "shell/game_state.h"
#include "support/scene_test.h"

namespace game::ornaments {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Matches;
using testing::Not;
using testing::StartsWith;

// The names that layouts know are partly Chinese: hecheng composes, qianghua strengthens, qiangduo raids,
// qiangwuci raids five times; suipian are pieces, and MZ is the truce.
class OrnamentsTest : public SceneTest {
 protected:
  static constexpr int32_t kCharm = 14101, kNightmareNet = 14301, kPearl = 14900;  // the last is a material
  static constexpr int32_t kCharmPiece = 1410101;
  static constexpr int64_t kWornCharm = 8301;

  OrnamentsTest() : SceneTest("veteran") {}

  // Refers to the object held by the data center, so ask again after a new sign-in instead of
  // keeping the reference.
  static const OrnamentsInfo& Ornament(int64_t key) {
    return *OrnamentDataCenter::GetOrnamentByKey(key)->OrnamentBagInfo;
  }
  // The part of the first cell that shows this name. Running out of cells throws.
  void TapCell(std::string_view page, std::string_view name, std::string_view part) {
    for (int i = 0;; ++i) {
      const std::string cell = Join(page, "/grid/listView/listGrid/", i);
      // Matches makes a plain yes or no of the matcher, so cells that are passed over do not count
      // as failures.
      if (Matches(Contains(HasSubstr(std::string(name))))(Texts(cell))) return Tap(Join(cell, "/", part));
    }
  }
  void Choose(std::string_view name) { TapCell("ornamentSuiPianPanel", name, "iconctrl"); }
  // Passes the time that an animation or a delay takes, then lets what it set off come to rest.
  void Wait(double seconds) {
    Pass(seconds);
    Settle();
  }
};

TEST_F(OrnamentsTest, AnOrnamentIsComposedOfItsPiecesAndStays) {
  const int32_t owned = OrnamentDataCenter::GetOrnamentCount(kCharm);
  Open(panels::UIOrnamentPickPanel);
  Choose("Lucky Charm");
  Tap("btnHeCheng");
  Wait(1.3);
  EXPECT_THAT(Texts("OrnamentDetailPanel"), Contains("New!"));
  EXPECT_EQ(OrnamentDataCenter::GetOrnamentCount(kCharm), owned + 1);
  Tap("OrnamentDetailPanel/closeButton");
  // Composing has used up pieces. Too few are left for another charm, as the count of 1 below
  // shows, so the button is gone.
  EXPECT_FALSE(IsShown("btnHeCheng"));
  SignInAgain();
  EXPECT_EQ(OrnamentDataCenter::GetOrnamentCount(kCharm), owned + 1);
  EXPECT_EQ(OrnamentDataCenter::GetOrnamentChipCount(kCharmPiece), 1);
}

TEST_F(OrnamentsTest, StrengtheningTakesWhatWasChosenAndItsPrice) {
  const int64_t gold = RoleDataCenter::Resources().gold;
  const int32_t level = Ornament(kWornCharm).lv;
  Open(panels::OrnamentStrengthAndRefiningPanel, {OrnamentDataCenter::GetOrnamentByKey(kWornCharm), 0});
  Tap("place0");
  Tap("ornamentListPanel/listGrid/0");
  Tap("ornamentListPanel/listGrid/1");
  Tap("ok");
  EXPECT_THAT(Texts("strengthPanel"), Contains("+1"));
  // Takes the second of the two chosen materials out again. The 500 gold and the one pearl left
  // over below are the outcome for the first material alone.
  Tap("place1/deleteSuiPianImg");
  Sent();
  Tap("btnQiangHua");
  Wait(2.1);
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Streng_Ornaments ornamentsKey=8301")));
  // Level and experience in one number, so that a whole level and a part of one both count as a
  // gain: from level 4, say, 4010 and 5000 are both above 4000.
  EXPECT_GT(Ornament(kWornCharm).lv * 1000 + Ornament(kWornCharm).exp, level * 1000);
  SignInAgain();
  EXPECT_EQ(RoleDataCenter::Resources().gold, gold - 500);
  EXPECT_EQ(OrnamentDataCenter::GetOrnamentCount(kPearl), 1);
}

TEST_F(OrnamentsTest, TheListOfMaterialsClosesFirstAndIsClosedNextTime) {
  // Opens the panel and brings up the list of materials by a tap on the first place.
  const auto open = [this] {
    Open(panels::OrnamentStrengthAndRefiningPanel, {OrnamentDataCenter::GetOrnamentByKey(kWornCharm), 0});
    Tap("place0");
    ASSERT_TRUE(IsShown("ornamentListPanel"));
  };
  open();
  // The back key takes away only the list; the page under it has to stay.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsShown("growthPage"));
  Tap("place0");
  Close(panels::OrnamentStrengthAndRefiningPanel);
  // This call is itself the check: the panel was closed with its list out, and the tap on place0
  // must bring the list up as it did the first time.
  open();
}

TEST_F(OrnamentsTest, ARefusalLeavesTheChoiceAndTheTouches) {
  Open(panels::OrnamentStrengthAndRefiningPanel, {OrnamentDataCenter::GetOrnamentByKey(kWornCharm), 0});
  Tap("btnOneKeyAddMaterial");
  Serve(Serving::Refusing);
  Tap("btnQiangHua");
  Wait(2.1);
  Serve(Serving::Usual);
  // Nothing is chosen anew. The second try works only if the refusal has left the materials in
  // their places and the buttons open to touch. The emptied place then shows that they were used.
  Tap("btnQiangHua");
  Wait(2.1);
  EXPECT_FALSE(IsShown("place0/suipianImg"));
}

TEST_F(OrnamentsTest, ARefinedOrnamentIsOnlyMeltedDownOnceThePlayerAgrees) {
  constexpr int64_t kPlain = 8305;
  // The condition is stored as 0 or 1: everything not worn counts as refined once, except ornament
  // 8305 and those that are mere experience. So the automatic choice has little to take, and must
  // still leave the precious ones alone.
  for (const auto& each : OrnamentDataCenter::GetUnwornOrnamentsExcept(kWornCharm))
    each->OrnamentBagInfo->refinelv = each->Key() != kPlain && !each->IsExperience();
  for (const auto& each : MaterialsFor(kWornCharm)) EXPECT_FALSE(IsPrecious(*each)) << each->Key();
  Open(panels::OrnamentStrengthAndRefiningPanel, {OrnamentDataCenter::GetOrnamentByKey(kWornCharm), 0});
  Tap("place0");
  // By hand the player may choose refined ones too. With four cells taken and only one plain
  // ornament among those that are not mere experience, the question has to come.
  for (int place = 0; place < 4; ++place) Tap(Join("ornamentListPanel/listGrid/", place));
  Tap("ok");
  Sent();
  Tap("btnQiangHua");
  Tap("CancelBtn");
  Wait(2.1);
  EXPECT_THAT(Sent(), Not(Contains(StartsWith("CG_Streng_Ornaments"))));
  // Cancelling has kept the choice, so the same button asks again, and only the OK sends the
  // request.
  Tap("btnQiangHua");
  Tap("OKBtn");
  Wait(2.1);
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Streng_Ornaments")));
}

TEST_F(OrnamentsTest, TheCommonestOnesLeadToNoOthersRefining) {
  Open(panels::HeroChooseEquimentPanel,
       {static_cast<int32_t>(EmEquipPosition::FABAO), nullptr, HeroQueries::GetHeroDataByHeroKey(5001)});
  TapCell("HeroChooseEquimentPanel", "Lucky Charm", "iconctrl");
  Tap("refine");
  // The refusal comes at the button: a notice is shown and the refining panel is not opened at
  // all.
  EXPECT_FALSE(IsOpen(panels::OrnamentStrengthAndRefiningPanel));
  EXPECT_THAT(Texts("UILogPanel"), Contains("Only gear of blue quality or better can be refined."));
}

TEST_F(OrnamentsTest, RefiningRaisesTheLevelAndTellsWhatItBrought) {
  GameStateManager::Instance().Start(SceneStart::City);
  Until(GameState::GS_CITY);
  Tap("gear");
  Tap("equipOrnamnetGroup/ornaments");
  TapCell("OrnamentBagPanel", "Worn by Aldous", "btnJinLian");
  Tap("btnRefining");
  EXPECT_THAT(Texts("refineSuccessDlg"), AllOf(Contains("Refined +2"), Contains("Refined +3")));
  Tap("refineSuccessDlg/continue");
  SignInAgain();
  EXPECT_EQ(Ornament(kWornCharm).refinelv, 3);
}

TEST_F(OrnamentsTest, WhoHasNoOrnamentsIsLedToTheRaids) {
  Open(panels::OrnamentBagPanel);
  // Empties the bag while its panel is open, which brings up the way to the raids.
  Answer("GC_Get_OrnamentsInfo_List", R"({"updateOrnamentsList": []})");
  Tap("OrnamentBagPanel/goTo");
  EXPECT_TRUE(IsOpen(panels::UIOrnamentPickPanel));
}

TEST_F(OrnamentsTest, AMissingPieceLeadsToItsOwnersAndIsWonFromOneOfThem) {
  Open(panels::UIOrnamentPickPanel);
  Choose("Nightmare Net");
  Tap("suipianItems/piece2");
  Sent();
  // Five raids at once are sent as type=2 and end in a result panel, with no battle scene to wait
  // for as after a single raid.
  Tap("pickChoosePlayerPanel/grid/listView/listGrid/2/btnQiangWuCi");
  EXPECT_THAT(Sent(), Contains(AllOf(StartsWith("CG_Grab_OrnamentsChip"), HasSubstr("type=2"))));
  EXPECT_THAT(Texts("OrnamentQiangDuoResultpanel"), Contains(HasSubstr("You won the")));
  Tap("OrnamentQiangDuoResultpanel/continue");
  EXPECT_TRUE(IsShown("suipianItems"));
}

TEST_F(OrnamentsTest, ATapOnARivalsHeroShowsHimAndOneOnThePetThePet) {
  Open(panels::UIOrnamentPickPanel);
  Tap("suipianItems/piece1");
  Tap("nextBatch");  // the first ones have no pet
  // Each row names what is tapped, the view that must appear and the one that must not. Both are
  // checked because the same panel holds them.
  for (const auto& [tapped, shown, other] : {std::tuple("Hero (2)", "heroAttributeCtrl", "petAttributeCtrl"),
                                             {"beastIcon", "petAttributeCtrl", "heroAttributeCtrl"}}) {
    Tap(Join("pickChoosePlayerPanel/grid/listView/listGrid/0/", tapped));
    EXPECT_TRUE(IsShown(Join("FormationOthersPanel/", shown))) << tapped;
    EXPECT_FALSE(IsShown(Join("FormationOthersPanel/", other))) << tapped;
    Close(panels::FormationOthersPanel);
  }
}

TEST_F(OrnamentsTest, ATruceOutlastsTheLoginUntilThePlayerRaidsAnother) {
  Open(panels::UIOrnamentPickPanel);
  Tap("shield");
  Tap("iconMZ1");
  Tap("buyMZPanel/use");
  // A lower bound, since the truce goes on running down while the test taps and signs in.
  EXPECT_GT(RoleDataCenter::Info().nowarTime.Left(), 3'500'000);
  SignInAgain();
  EXPECT_GT(RoleDataCenter::Info().nowarTime.Left(), 3'500'000);
  Open(panels::UIOrnamentPickPanel);
  Tap("piece1");
  Tap("pickChoosePlayerPanel/grid/listView/listGrid/0/btnQiangDuo");
  // Raiding during a truce has to be agreed to, and with that the player's own truce is over.
  Tap("OKBtn");
  EXPECT_TRUE(RoleDataCenter::Info().nowarTime.Passed());
}

TEST_F(OrnamentsTest, ASingleRaidIsFoughtAndLeadsBackToWhoStillHasThePiece) {
  Open(panels::UIOrnamentPickPanel);
  const int32_t energy = StrengthRaiseDataCenter::Energy();
  Choose("Nightmare Net");
  Tap("suipianItems/piece2");
  EXPECT_THAT(Texts("pickChoosePlayerPanel/grid"),
              Contains("Tin Sergeant"));  // who is named by a text's key
  Tap("pickChoosePlayerPanel/grid/listView/listGrid/2/Hero (1)");
  EXPECT_THAT(Texts("FormationOthersPanel/title"), Contains("Tin Sergeant"));
  Close(panels::FormationOthersPanel);
  Tap("pickChoosePlayerPanel/grid/listView/listGrid/2/btnQiangDuo");
  Until(GameState::GS_BATTLE_PVP);
  EXPECT_EQ(StrengthRaiseDataCenter::Energy(), energy - 2);
  // The battle is not played out: its result panel is opened directly, as for a win.
  Open(panels::PVPJiesuanUIPanel, {true});
  Pass(7);
  Tap("winPanel/okBtn");
  Until(GameState::GS_ORNAMENT);
  EXPECT_TRUE(IsShown("pickChoosePlayerPanel"));
  // The same button goes back one step at a time: from the owners to the pieces, and from there to
  // the city.
  Tap("OrnamentPickPanel/closeButton");
  EXPECT_TRUE(IsShown("ornamentSuiPianPanel"));
  Tap("OrnamentPickPanel/closeButton");
  Until(GameState::GS_CITY);
}

TEST_F(OrnamentsTest, WithoutEnergyARaidLeadsToRefreshments) {
  Open(panels::UIOrnamentPickPanel);
  Tap("suipianItems/piece1");
  // One less than the 2 a raid costs. The tap must then offer refreshments and send no raid.
  Answer("GC_Update_Physical", R"({"physicalInfo": {"energy": 1}})");
  Sent();
  Tap("pickChoosePlayerPanel/grid/listView/listGrid/2/btnQiangDuo");
  EXPECT_TRUE(IsOpen(panels::StrengthEnergyBuyPanel));
  EXPECT_THAT(Texts("energyLeft"), Contains(EndsWith(" 1")));
  EXPECT_THAT(Texts("lblConsumeJingLi"), Contains("2"));
  EXPECT_THAT(Sent(), Not(Contains(StartsWith("CG_Grab_OrnamentsChip"))));
}

// A developer's run goes on by itself until something ends it.
TEST_F(OrnamentsTest, ARunEndsWithItsMeansWithARefusalAndWithItsPanel) {
  // Flips a switch that lies outside the fixture; the call at the end of the test flips it back.
  DeveloperMode::Toggle();
  // Gives a run 40 rounds to go on by itself, throws away what was sent in them, and returns what
  // ten more frames send. An empty answer means that the run has ended.
  const auto run_on = [this] {
    for (int i = 0; i < 40; ++i) {
      Frames(2);
      Settle();
    }
    Sent();
    Frames(10);
    return Sent();
  };
  Open(panels::UIOrnamentPickPanel);
  Serve(Serving::Refusing);
  Tap("btnHeCheng");
  EXPECT_THAT(run_on(), IsEmpty());

  // The request stays unanswered while the panel is closed. Once the server answers again, nothing
  // may carry the run on.
  Serve(Serving::Silent);
  Tap("btnHeCheng");
  Close(panels::UIOrnamentPickPanel);
  Serve(Serving::Usual);
  EXPECT_THAT(run_on(), IsEmpty());

  Open(panels::UIOrnamentPickPanel);
  Choose("Moon Pendant");
  Tap("btnHeCheng");
  EXPECT_THAT(run_on(), IsEmpty());
  // The run has raided until the energy no longer pays for another raid, which costs 2.
  EXPECT_LT(StrengthRaiseDataCenter::Energy(), 2);
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("Moon Pendant Piece"));
  DeveloperMode::Toggle();
}

}  // namespace
}  // namespace game::ornaments
