/*
 * Tests the cross alliance war from its timetable to its loot. The fixture loads small tables,
 * opens the function and lists a war at 10'000, and each test then sets the server's clock and
 * sends answers. The main answer fills the territories and the player's own forts, while territory
 * answers fill or patch the list of strongholds. Much else depends on the phase derived from clock
 * and tables: whether the player may act, which dots are lit and whether requests are sent.
 */
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/role/functions.h"
#include "data_types/CrossAllianceMainPanelUpdate.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/redpoint.h"
#include "protocol/war.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A war that starts at 10000: prepared until 11000, fought until 13000, settled until 13500.
struct CrossAllianceTest : ClubStores {
  using War = CrossAllianceDataCenter;
  using Phase = CrossAllianceActivityStatus;
  using Forts = std::vector<std::tuple<int32_t, int32_t, int64_t>>;  // manor, fort, resources
  static constexpr int32_t kWholeList = 0, kChangedForts = 1;        // what an answer on a territory holds

  CrossAllianceTest() {
    // The columns add up to the war's timetable: 10'000 + 1000 of preparation, + 2000 of fighting,
    // + 500 of settlement. Changing one of these values shifts the expected phases of several
    // tests.
    Tables(
        {{"crossAllianceConstantTemplateVO",
          "id,preparationTime,openingTime,delayDisplay,advanceTime,remainingTime,timeInterval,resourcesTime,"
          "holdFastRemainingTime,holdFastCoolTime\n1,1000,2000,500,300,1500,100,3600000,2500,400\n"},
         {"crossAllianceCompetPTemplateVO",
          "id,cityName,territoryBonus,allianceBonus1,allianceBonus2,strongholdTpye1,specialOutput1,"
          "strongholdTpye3\n1,Marsh,2000,1000,500,7,4,8\n2,Fields,0,0,0,0,0,0\n"},
         {"crossAllianceCityTemplateVO", "id,outputNum,grabRatio\n7,10,3000\n8,1,0\n"},
         {"crossAllianceOutput1TemplateVO",
          "id,outputGroup,rewardNum,outputProbability\n1,4,2,35\n2,5,9,1\n"},
         {"crossAllianceMoraleTemplateVO",
          "id,moraleLower,moraleTop,reducedStrength\n1,0,50,30\n2,51,100,5\n"}});
    OpenFunction(EmFunctionID::CrossAlliance);
    ListActivity(ActivityType::CrossAllianceActivity, 10'000);
  }
  static void AddForts(const Shared<List<Shared<CrossMineFortData>>>& list, const Forts& forts) {
    for (const auto& values : forts) {
      auto& fort = Add(list);
      std::tie(fort.manorId, fort.fortId, fort.pebbleNum) = values;
      // Repeats the resources in a second field, so a test can see whether a patch copied that
      // field as well.
      fort.stickState = static_cast<int32_t>(fort.pebbleNum);
    }
  }
  // Lists both territories of the table, because an answer with fewer is dropped. The callback can
  // then add to the answer or shorten it.
  void Main(const std::function<void(GC_Show_CrossMine_Info_Msg&)>& fill = [](auto&) {}) {
    Receive<GC_Show_CrossMine_Info_Msg>([&](auto& answer) {
      for (const int32_t id : {1, 2}) Add(answer.crossMineManorList).manorId = id;
      fill(answer);
    });
  }
  void Territory(int32_t operation, const Forts& forts) {
    Receive<GC_Show_CrossMine_Manor_Msg>([&](auto& answer) {
      answer.operType = operation;
      AddForts(answer.crossMineFortList, forts);
    });
  }
};

TEST_F(CrossAllianceTest, ThePhaseDecidesWhetherThePlayerMayAct) {
  // The cases sit on the edges of the phases. A moment on an edge belongs to preparation at 11'000
  // but to settlement at 13'000 and still at 13'500. From 12'700 on, advanceTime (300) before the
  // end of the fight, the phase is still FIGHTING but acting is refused with a message of its own.
  const std::tuple<int64_t, Phase, Names> cases[] = {{9999, Phase::END, {"tip crossAlliance99"}},
                                                     {10'000, Phase::PREPARE, {"tip crossAlliance99"}},
                                                     {11'000, Phase::PREPARE, {"tip crossAlliance99"}},
                                                     {11'001, Phase::FIGHTING, {}},
                                                     {12'699, Phase::FIGHTING, {}},
                                                     {12'700, Phase::FIGHTING, {"tip crossAlliance104"}},
                                                     {13'000, Phase::SETTLEMENT, {"tip crossAlliance99"}},
                                                     {13'500, Phase::SETTLEMENT, {"tip crossAlliance99"}},
                                                     {13'501, Phase::END, {"tip crossAlliance99"}}};
  for (const auto& [now, phase, told] : cases) {
    SetServerNow(now);
    EXPECT_EQ(War::GetActivityStatus(), phase) << now;
    EXPECT_EQ(MUtils::HasData(EmFunctionID::CrossAlliance), phase == Phase::FIGHTING) << now;
    EXPECT_EQ(War::CheckMayAct(), told.empty()) << now;
    EXPECT_EQ(messages.Take(), told) << now;
  }
  // The centre opens at 11'500. Before that the time left counts down to the opening, afterwards
  // to the end of the fight at 13'000, hence 100 and then 1400.
  for (const auto& [now, open, left] : {std::tuple(11'400, false, 100), {11'600, true, 1400}}) {
    SetServerNow(now);
    EXPECT_EQ(War::IsCentreOpen(), open);
    EXPECT_EQ(War::CentreTimeLeft(), left);
  }
  LogOut();
  EXPECT_EQ(War::GetActivityStatus(), Phase::FUN_NOT_ENABLED);
  EXPECT_EQ(War::State().activityStartTime, 0);
}

TEST_F(CrossAllianceTest, TheShieldKnowsItsSeasonFromTheFirstAnswerOn) {
  using enum FortShieldStatus;
  // The time, whether it is raised, when it fell last, and what follows.
  const std::tuple<int64_t, int32_t, int64_t, FortShieldStatus> cases[] = {
      {12'000, 0, 0, Openable},
      {12'000, 1, 0, Opened},
      {11'399, 2, 11'000, ShieldCoolCD},
      {11'401, 2, 11'000, ShieldTimesNotenough},
      {12'200, 2, 12'101, ShieldTimesNotenough},  // cooled too late for this war
      {12'501, 1, 0, Opened},
      {12'501, 0, 0, ShieldIsClose}};
  for (const auto& [now, state, fell, status] : cases) {
    SetServerNow(now);
    Main([state = state, fell = fell](auto& answer) {
      answer.stickState = state;
      answer.lastStickEndTime = fell;
    });
    EXPECT_EQ(War::State().fortShieldData.GetShieldStatus(), status) << now;
  }
}

TEST_F(CrossAllianceTest, AShortMainAnswerOrAnEarlyPatchChangesNothing) {
  const auto rally = [&] { Receive<GC_Set_CrossMine_Rally_Msg>([](auto& answer) { answer.rallyId = 1; }); };
  // There is no main answer yet to patch, so the rally is neither published nor announced.
  EXPECT_EQ(PublishedBy(EmDataType::CrossAllianceMainPanelUpdate, rally), "-");
  EXPECT_THAT(requests.Take(), IsEmpty());
  Main([](auto& answer) { answer.physical = 7; });
  // Kept across the later answers to show that the territory is updated in place and that pointers
  // to it stay current.
  const auto first = War::GetTerritoryById(2);
  // One territory short, this answer is ignored as a whole, so the physical value remains the 7 of
  // the answer before.
  Main([](auto& answer) { answer.crossMineManorList->pop_back(); });
  EXPECT_EQ(War::CurrentPhysical(), 7);
  // A fort of the player's in territory 2 is what gives that territory its accreditation.
  Main([](auto& answer) { AddForts(answer.crossMineFortList, {{2, 101, 0}}); });
  EXPECT_TRUE(first->isHaveAccredit);
  EXPECT_EQ(PublishedBy(EmDataType::CrossAllianceMainPanelUpdate, rally), "TRUE");
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Send_WorldOut"));
}

TEST_F(CrossAllianceTest, ARefreshPatchesHeldFortsAndAddsNone) {
  Territory(kWholeList, {{1, 302, 1}, {1, 101, 2}, {1, 201, 3}, {1, 101, 4}});
  // Changes are matched by fort id alone, so the entry of manor 2 reaches the held fort 201 of
  // manor 1. The first change for a fort wins (8, not 9), and the unknown fort 555 is not added.
  Territory(kChangedForts, {{2, 201, 8}, {2, 201, 9}, {1, 555, 9}});
  const auto& forts = War::State().strongholdListData;
  // The list is sorted by fort id, and the two forts 101 keep the order in which they came.
  EXPECT_THAT(Column(forts, &CrossMineFortData::pebbleNum), ElementsAre(2, 4, 8, 1));
  // Only the resources were taken over; manor and stickState keep their old values.
  EXPECT_EQ(std::pair(forts[2]->manorId, forts[2]->stickState), std::pair(1, 3));
}

TEST_F(CrossAllianceTest, ACollectedFortIsNotOfferedAgain) {
  // The third fort holds nothing, so it is not offered for collection.
  const Forts own = {{1, 101, 50}, {2, 101, 60}, {2, 102, 0}};
  const auto offered = [] { return Column(War::CanbeChargedFortList(), &CrossMineFetchNData::manorId); };
  Main([&](auto& answer) { AddForts(answer.crossMineFortList, own); });
  Territory(kWholeList, {{1, 100, 5}, own[0]});
  EXPECT_THAT(offered(), ElementsAre(1, 2));
  EXPECT_EQ(War::FindFortIdFromTerr(1), 101);
  EXPECT_FALSE(War::IsCanRobFort());
  // The update has to reach both the player's own forts and the open stronghold list, or one of
  // them would still show the 50 already collected.
  Receive<GC_Update_CrossMine_Fort_Msg>([](auto& answer) { AddForts(answer.crossMineFort, {{1, 101, 0}}); });
  EXPECT_THAT(offered(), ElementsAre(2));
  EXPECT_THAT(Column(War::State().strongholdListData, &CrossMineFortData::pebbleNum), ElementsAre(5, 0));
}

TEST_F(CrossAllianceTest, TheLostFortDotGoesOutWhenTheWarIsNoLongerFought) {
  ClubDataCenter::State().isHaveClub = true;
  Main([](auto& answer) { answer.isDialog = 1; });
  for (const auto& [now, fighting] : {std::pair(12'000, true), {13'200, false}}) {
    SetServerNow(now);
    // During settlement no request is sent, yet the call still brings the dot up to date and puts
    // it out.
    War::RequestMainPanelData();
    EXPECT_EQ(requests.Take().size(), size_t{fighting});
    EXPECT_EQ(IsDotLit(EmRedPointType::CrossAlliance_LoseFortQipao), fighting);
  }
}

TEST_F(CrossAllianceTest, TheFirstLoginDotIsLitOnANewDayUntilTheMapIsOpened) {
  constexpr int64_t kFirstLogin = 1'700'000'000'000;
  Receive<GC_System_Time_Msg>([](auto& answer) { answer.time = kFirstLogin; });
  // Begun 2000 earlier, the war is past its preparation of 1000 and inside the fight, which lasts
  // until 3000.
  ListActivity(ActivityType::CrossAllianceActivity, kFirstLogin - 2000);
  ClubDataCenter::State().isHaveClub = true;
  for (const bool opened : {false, true}) {
    War::State().isMapOpenedToday = opened;
    // The dots are worked out anew when this message arrives, so the flag has to be set before it.
    Receive<GC_Red_Point_Msg>();
    EXPECT_EQ(IsDotLit(EmRedPointType::CrossAlliance_FirstLogin), !opened);
  }
}

TEST_F(CrossAllianceTest, AHintShowsAgainInTheNextWar) {
  War::GetActivityStatus();
  EXPECT_TRUE(War::IsHintDue("hint"));
  War::NoteHintShown("hint");
  EXPECT_FALSE(War::IsHintDue("hint"));
  ListActivity(ActivityType::CrossAllianceActivity, 50'000);
  // Asked again after the new listing, so that hints noted for the war at 10'000 no longer count
  // for the one at 50'000.
  War::GetActivityStatus();
  EXPECT_TRUE(War::IsHintDue("hint"));
}

TEST_F(CrossAllianceTest, TheAttackFollowsTheSaveOfItsTeam) {
  // The target is remembered before the team is saved. The answer to the save then sends the
  // attack with these very values.
  War::State().occupationData = {.playerId = 9, .manorId = 1, .fortId = 101, .count = 5};
  Receive<GC_Change_Battle_Array_Msg>([](auto& answer) {
    answer.optionalSize = 1;
    answer.optionalData = MakeShared<List<uint8_t>>(1, 'x');
  });
  EXPECT_THAT(requests.Take(), ElementsAre("CG_CrossMine_Occupy_Fort"));
  EXPECT_THAT((LastRequest<int32_t, int64_t, int32_t, int32_t, int32_t>()), ElementsAre(0, 9, 1, 101, 5));
}

TEST_F(CrossAllianceTest, OutputGrowsWithTheStageOfATerritoryThatTheClubHolds) {
  // Marsh has strongholds of the first and third kind but none of the second, so two tiers come
  // out and PRIMARY is the second of them.
  const auto tiers = War::CreateTerritoryData(1).strongholdDatas;
  ASSERT_EQ(tiers.size(), 2u);
  EXPECT_EQ(tiers[1].type, StrongholdType::PRIMARY);
  // The base output of 10 grows by the territory bonus of 2000 / 10'000 to 12, and 12 x 24 = 288.
  // The 2 comes from the output row whose group equals specialOutput1, and its probability becomes
  // the param "35".
  EXPECT_THAT(Column(tiers[0].rewards, &RewardData::rewardCount), ElementsAre(288, 2));
  EXPECT_EQ(tiers[0].rewards[1]->param, "35");
  // Before the main answer the territory has no server data, and the speed is 0.
  EXPECT_EQ(War::StrongholdOutputSpeed(1, 101), 0);
  Main();
  // The alliance bonuses are added to the territory's before multiplying: stage 1 gives 10 x 1.3 x
  // 24 = 312 and stage 2 gives 10 x 1.35 x 24 = 324. They count only while the club holds the
  // territory, so stage 2 without it stays at 288.
  for (const auto& [stage, own, speed] : {std::tuple(2, 1, 324), {1, 1, 312}, {0, 1, 288}, {2, 0, 288}}) {
    auto& manor = *War::GetTerritoryById(1)->serverData;
    manor.manorStage = stage;
    manor.isMyClub = own;
    EXPECT_EQ(War::StrongholdOutputSpeed(1, 199), speed);
  }
  // The hundreds of the fort id choose the tier. A grabRatio of 3000 takes 30% of 12'345, cut down
  // to 3703. Fort 700 fits no tier and is treated like the first, while 201 asks for the tier that
  // Marsh lacks and yields 0.
  for (const auto& [fort, loot] : {std::pair(101, 3703), {700, 3703}, {201, 0}})
    EXPECT_EQ(War::StrongholdCanrobRes(1, fort, 12345), loot) << fort;
  EXPECT_EQ(War::FightLowerPercent(51), 5);
  // A morale of 101 lies above every row and gets the 30 of the first one.
  EXPECT_EQ(War::FightLowerPercent(101), 30);
}

TEST_F(CrossAllianceTest, DivisorsOfZeroGiveNoOutput) {
  Tables({{"crossAllianceCompetPTemplateVO", "id,territoryBonus,strongholdTpye1\n1,5,7\n"},
          {"crossAllianceCityTemplateVO", "id,outputNum,grabRatio\n7,10,3000\n"}});
  // Bonuses and grabRatio are divided by this constant, so 0 has to be caught before the division.
  Constants().chance = 0;
  Main();
  EXPECT_EQ(War::StrongholdOutputSpeed(1, 101), 0);
  EXPECT_EQ(War::StrongholdCanrobRes(1, 101, 100), 0);
}

TEST_F(CrossAllianceTest, TheLastSixDefendersAreHiddenUntilTheFortIsSearched) {
  Constants().pvpBattleHeroSize = 6;
  // A short team is first filled up to six, in the list that was passed in, as the size check
  // shows. Of eight defenders the first two stay visible and the last six are hidden.
  for (const auto& [defenders, hidden, marks] :
       {std::tuple(3u, true, "MMMMMM"), {8u, true, "SSMMMMMM"}, {3u, false, "SSSSSS"}}) {
    List<Shared<OtherHeroBean>> team(defenders, MakeShared<OtherHeroBean>());
    std::string shown;
    for (const auto& item : War::DefendersToShow(team, hidden)) shown += item->comParam.front();
    EXPECT_EQ(shown, marks);
    EXPECT_EQ(team.size(), shown.size());
  }
}

TEST_F(CrossAllianceTest, MaterialsMayNotEmptyADefendingTeam) {
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::CrossAllianceDefenceFormationTag_2),
                           std::vector<int64_t>{5, CommonFormation::kEmptySlot, 6});
  // Neither material alone empties the team; 5 and 6 from two different slots do so together, as
  // the empty slot does not count as a defender. With the flag set, the same choice is not
  // reported.
  EXPECT_TRUE(War::IsLostStronghold({{0, {5}}, {1, {6}}}, false));
  EXPECT_FALSE(War::IsLostStronghold({{0, {5}}, {1, {6}}}, true));
}

TEST_F(CrossAllianceTest, LootIsListedAsTheLanguageListsThings) {
  // The language's pattern joins two things at a time, so three rewards need it applied twice.
  Localization::Install("Text_List = {0}, {1}");
  const auto loot = MakeShared<List<Shared<RewardData>>>();
  EXPECT_EQ(War::PackageWarRecordRewardDesc("×{1:N0}", *loot), "");
  for (const int32_t count : {3, 4000, 5}) Add(loot).rewardCount = count;
  // The count is argument 1 of the format, and N0 puts the separator into 4,000.
  EXPECT_EQ(War::PackageWarRecordRewardDesc("×{1:N0}", *loot), "×3, ×4,000, ×5");
}

}  // namespace
}  // namespace game
