/*
 * Plays the main city as a whole: its buttons, buildings, dots and pop-ups, the settings, and the
 * panel that tells where a thing can be found. Each fixture signs in a player with a different
 * past and enters the city; a test then taps, pans, sends server answers or lets time pass, and
 * looks at what is shown. Much of it turns on visits: covering the city with a panel and closing
 * that panel again is a return, and several notices are due only then. Single frames are used
 * where a test must act before the city has settled.
 */
#include "app/back_key.h"
#include "battle/view/input/background_drag.h"
#include "battle/view/input/input_manager.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/campaign/map_position.h"
#include "data/dots/dots.h"
#include "data/go_to.h"
#include "data/guide/dialogue_logic.h"
#include "data/heroes/hero_card.h"
#include "data/items/item_tips.h"
#include "data/login/game_servers.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/shop/shop_dots.h"
#include "engine/draw/camera.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"
#include "engine/ui/panel.h"
#include "engine/ui/port.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"
#include "enums/activities.h"
#include "enums/battle.h"
#include "enums/buildings.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/city/city_level.h"
#include "features/city/function_buttons.h"
#include "features/city/pop_ups.h"
#include "features/city/public/functions.h"
#include "framework/panels/panel_manager.h"
#include "framework/ui_context.h"
#include "panels/BagPanel.h"
#include "panels/CDKpanel.h"
#include "panels/CrossServerAllStarPreheatingEndTipsPanel.h"
#include "panels/DailyTaskPanel.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/LevelUpNotepanel.h"
#include "panels/MailPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/NewRecruitRankingPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RenamePanel.h"
#include "panels/StatueFrameUPPanel.h"
#include "panels/UIGameSetting.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "platform/login/level_manager_login.h"
#include "platform/platform_manager.h"
#include "platform/set_up_info.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "support/allocations.h"
#include "support/game_test.h"
#include "support/lit_dots.h"
#include "tables/rows/charge.h"
#include "tables/rows/functions.h"
#include "widgets/buttons/tabs.h"
#include "widgets/players/vip_privilege_tip.h"
#include "widgets/stage/model.h"

namespace game::city {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

class CityTest : public GameTest {
 protected:
  // GameTest signs the player in before the body runs, so the city is entered with that player's
  // data. The derived fixtures only choose who it is.
  explicit CityTest(std::string_view player = "keeper") : GameTest(player) { EnterCity(); }

  void EnterCity() {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
  // Buildings answer a tap with a delay, so half a second has to pass before their panel even
  // starts to open.
  void TapAndWait(std::string_view name) {
    Tap(name);
    Pass(0.5);
    Settle();
  }
  // Drags the view sideways. A negative amount brings in the buildings on the right, such as the
  // post, and a positive one those on the left, such as the den. CityLevel::Current() must exist,
  // so the city has to be entered first.
  static void Pan(float by) { CityLevel::Current()->drag->OnDragEvent({by, 0}); }
};

class VeteranCityTest : public CityTest {
 protected:
  VeteranCityTest() : CityTest("veteran") {}
};

class RevellerCityTest : public CityTest {  // for whom every event is on
 protected:
  RevellerCityTest() : CityTest("reveller") {}

  // The panel must be open in the local manager, as the result is dereferenced without a check.
  static int DepthOf(std::string_view panel) {
    return UIPanelManagerLocal::Instance().TryGetPanel(std::string(panel))->panel()->Depth();
  }
};

// Answers name functions by their ids: 3 is the playhouse, 4 the tasks, 6 the first purchase, 131 the ladder.
class NewcomerCityTest : public CityTest {
 protected:
  NewcomerCityTest() : CityTest("newcomer") {}
};

TEST_F(RevellerCityTest, PopUpsLieAboveTheCity) {
  EXPECT_TRUE(IsOpen(panels::StatueFrameUPPanel));
  EXPECT_FALSE(IsOpen(panels::UIHeroRecruitUpPopPanel));
  // Opening the city's panel a second time must not lift it above the pop-up that already lies on
  // it.
  game::Open(panels::MainCityPanel);  // once more
  Settle();
  EXPECT_LT(DepthOf(panels::MainCityPanel), DepthOf(panels::StatueFrameUPPanel));
}

TEST_F(RevellerCityTest, OnePopUpComesAVisit) {
  Close(panels::StatueFrameUPPanel);
  // The next pop-up is ready, but closing the first one does not count as a new visit. Only the
  // way through the mail does.
  Pass(1);
  EXPECT_FALSE(IsOpen(panels::UIHeroRecruitUpPopPanel));
  Open(panels::MailPanel);
  Close(panels::MailPanel);
  Pass(1);
  EXPECT_THAT(Texts(), Contains("Rajah"));
}

TEST_F(RevellerCityTest, AnAnnouncementWaitsForADialogThatOutlivesTheCityAndOpensWhole) {
  // This dialog belongs to the global manager, so it stays open when a new visit begins and must
  // still hold the announcement back.
  game::Open(panels::GuestBindNoticeInGame);
  Settle();
  Close(panels::StatueFrameUPPanel);
  BeginVisit();
  Pass(2);
  EXPECT_FALSE(IsOpen(panels::UIHeroRecruitUpPopPanel));
  Close(panels::GuestBindNoticeInGame);
  // From here on the server answers nothing. The panel must therefore fill itself from data that
  // was there before it opened.
  Serve(Serving::Silent);
  Pass(2);
  EXPECT_THAT(Texts(), Contains("Rajah"));
}

TEST_F(RevellerCityTest, ARecruitingRaceHasAButtonUnderItsOwnNameWhileItRuns) {
  Close(panels::StatueFrameUPPanel);
  EXPECT_THAT(Texts("recruitRace"), Contains("Recruiting Race"));
  EXPECT_THAT(Texts("newRecruitRace"), Contains("Camp Race"));
  Tap("newRecruitRace");
  ASSERT_TRUE(IsOpen(panels::NewRecruitRankingPanel));
  Close(panels::NewRecruitRankingPanel);
  // Only this race leaves the list. Its button has to go without taking that of the other race
  // with it, as the two are different activities.
  ListedActivities::RemoveActivityFromList(
      ListedActivities::GetActivityByTYpe(ActivityType::CrossRecruitRankNew));
  Settle();
  EXPECT_FALSE(IsShown("newRecruitRace"));
  EXPECT_TRUE(IsShown("recruitRace"));
}

TEST_F(RevellerCityTest, EventsThatFindNoPlaceComeWithATapOnTheArrow) {
  Close(panels::StatueFrameUPPanel);
  // The group has twenty places. Club war fills the last one; with the all-star event there is one
  // button too many, and the camp race at the end drops out of sight.
  const auto top = Find("topGroup").GetComponent<FunctionBtnGroupCtrl>();
  top->EnableBtn(static_cast<int32_t>(EmFunctionID::ClubWar), true, true);
  EXPECT_TRUE(IsShown("topGroup/newRecruitRace")) << "the last of twenty";
  top->EnableBtn(static_cast<int32_t>(EmFunctionID::AllStar), true, true);
  EXPECT_TRUE(IsShown("topGroup/recruitRace"));
  EXPECT_FALSE(IsShown("topGroup/newRecruitRace"));
  // The arrow's dot is brought up to date in the next frame, not in the call that pushed the
  // button out.
  Frames(1);
  EXPECT_TRUE(IsShown("topFoldBtn/foldedDot")) << "for what can be collected there";

  // The arrow turns to the events that found no place, and those of the first batch make way.
  // Opening and closing a panel from there turns back to the first batch.
  Tap("topFoldBtn");
  Frames(15);
  EXPECT_FALSE(IsShown("topGroup/recruitRace"));
  Tap("topGroup/newRecruitRace");
  ASSERT_TRUE(IsOpen(panels::NewRecruitRankingPanel));
  Close(panels::NewRecruitRankingPanel);
  EXPECT_TRUE(IsShown("topGroup/recruitRace")) << "the first ones are back";
}

TEST_F(CityTest, ANewBondOfTheTeamIsToldOnTheWayBack) {
  Open("City/HeroPanel");
  // The new hero completes the bond, and both answers arrive while the hero panel covers the city.
  // The news is kept until that panel closes.
  Answer("GC_HeroDetailedList_Show",
         R"({"isInit": 0, "showHeroDetailedList": [{"key": 1, "heroId": 10093, "lv": 1}]})");
  Answer("GC_Update_HeroFate_Info", R"({"updateHeroFateList": [{"key": 5001, "fateId": 101}]})");
  Close("City/HeroPanel");
  Settle();
  EXPECT_THAT(Texts("UIFateTriggerPanel"), IsSupersetOf({"Old Friends", "New"}));
}

TEST_F(CityTest, ANewBondWaitsUntilTheRewardsAreSeen) {
  Open("City/HeroPanel");
  Answer("GC_Update_HeroFate_Info", R"({"updateHeroFateList": [{"key": 5001, "fateId": 101}]})");
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 2, "rewardCount": 5}]})");
  Close("City/HeroPanel");
  Settle();
  // Two things are due after the panel closes. The rewards go first, and the bond follows only
  // once they are collected, so neither hides the other.
  EXPECT_FALSE(IsOpen("City/UIFateTriggerPanel"));
  Tap("CommonRewardPanel/collect");
  Settle();
  EXPECT_TRUE(IsOpen("City/UIFateTriggerPanel"));
}

TEST_F(CityTest, ButtonsLeadToTheirScreensAndTheSceneRestsBehindThem) {
  const std::pair<std::string_view, std::string_view> ways[] = {{"bottomGroup/mail", panels::MailPanel},
                                                                {"daily", panels::DailyTaskPanel}};
  for (const auto& [button, panel] : ways) {
    Tap(button);
    EXPECT_TRUE(IsOpen(panel)) << button;
    // The main camera is gone while a full screen covers the city, so the scene behind is not
    // drawn; closing the screen must bring it back.
    EXPECT_FALSE(Camera::Main());
    Close(panel);
    EXPECT_TRUE(Camera::Main());
  }
}

TEST_F(NewcomerCityTest, AButtonAppearsWhenItsFunctionOpensAndGoesWhenTheServerSwitchesItOff) {
  EXPECT_FALSE(IsShown("bottomGroup/tasks"));
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 4}]})");
  EXPECT_TRUE(IsShown("bottomGroup/tasks"));
  EXPECT_FALSE(IsDotLit(EmRedPointType::NewFunctionOpen));  // it is in sight

  // The server's switch is stronger than the open function: even enabling the button by hand does
  // not bring it back while the flag is 0. Note that GC_Offon carries a list under offOnDataList,
  // while GC_Update_Offon carries a single object under the same key.
  Answer("GC_Offon", R"({"offOnDataList": [{"offOnId": 4, "offOnFlag": 0}]})");
  EXPECT_FALSE(IsShown("bottomGroup/tasks"));
  Find("bottomGroup").GetComponent<FunctionBtnGroupCtrl>()->EnableBtn(4, true, true);
  EXPECT_FALSE(IsShown("bottomGroup/tasks"));
  Answer("GC_Update_Offon", R"({"offOnDataList": {"offOnId": 4, "offOnFlag": 1}})");
  EXPECT_TRUE(IsShown("bottomGroup/tasks"));
}

TEST_F(NewcomerCityTest, WhatWaitsInALockedModeLightsNoBuilding) {
  // Function 173 opens the building, but a lit dot of type 95 counts for it only when the mode
  // behind that dot, function 264, is open as well. The arrow to the left shows whether the
  // building's dot is lit.
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 173}]})");  // the challenges
  Answer("GC_Red_Point",
         R"({"redPointsList": [{"type": 95, "isLight": 1}]})");  // targets of the double tower
  Frames(1);
  EXPECT_FALSE(IsShown("moreLeft/leftDot"));
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 264}]})");
  Frames(1);
  EXPECT_TRUE(IsShown("moreLeft/leftDot"));
}

TEST_F(NewcomerCityTest, ABuildingLightsItsDotOnceItIsOpen) {
  constexpr std::string_view kDot = "playhouse/dot";
  EXPECT_FALSE(IsShown(kDot));
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 3}]})");
  // No answer about dots has come in between. What the dot tells of was already there, and only
  // the closed building kept it dark.
  EXPECT_TRUE(IsShown(kDot));
}

TEST_F(CityTest, TheLastLevelLeadsToNoOther) {
  // Level 120 is the last one, so there is no next level whose experience the 50 could be measured
  // against. The bars must then be full and say so.
  RoleDataCenter::Info().lv = 120;
  RoleDataCenter::Info().curExp = 50;
  const std::pair<std::string_view, std::string_view> bars[] = {{panels::MainCityPanel, "sliderExp"},
                                                                {"City/SetUpPanel", "sliderExp"},
                                                                {"City/FbIdleRewardPanel", "playerExpBar"}};
  for (const auto& [panel, bar] : bars) {
    SCOPED_TRACE(panel);
    Open(panel);
    Pass(1);
    EXPECT_THAT(Texts(bar), ElementsAre("Top level"));
    EXPECT_EQ(Find(bar).GetComponent<UIProgressBar>()->Value(), 1);
  }
}

TEST_F(CityTest, ThePlayhousesDotIsLitWhileADrawIsFree) {
  // The free draw is an hour away, 3600000 milliseconds, so the dot is dark. The second answer
  // replaces the wait with 0 and lights it.
  Answer("GC_Show_Recruit", R"({"recruitList": [{"recruitId": 2, "freeCdTime": 3600000}]})");
  EXPECT_FALSE(IsShown("playhouse/dot"));
  Answer("GC_Show_Recruit", R"({"recruitList": [{"recruitId": 2, "freeCdTime": 0}]})");
  EXPECT_TRUE(IsShown("playhouse/dot"));
}

TEST_F(CityTest, TheLineUpsDotIsLitUntilItsHeroesWearTheBest) {
  EXPECT_TRUE(IsDotLit(EmRedPointType::FormationHeroHasBetterEquip));
  Tap("bottomGroup/lineUp");
  // The dot speaks for the whole line-up, so each of the five places has to be dressed before it
  // goes out.
  for (int place = 0; place < 5; ++place) {
    Tap(Join("lineUpCtrl/item ", place));
    Tap("putOn");
  }
  Close("City/FormationPanel");
  EXPECT_FALSE(IsDotLit(EmRedPointType::FormationHeroHasBetterEquip));
}

TEST_F(CityTest, NewPortraitsAndFramesAreToldOfUntilBothWereSeen) {
  constexpr std::string_view kDot = "role/portraitDot/dot", kLooks = "City/ChangeIconPanel";
  EXPECT_TRUE(IsShown(kDot));
  // The panel opens on the portraits, and looking at these settles only half of the dot. The
  // frames have to be seen on their own tab in a later visit.
  Open(kLooks);
  Close(kLooks);
  EXPECT_TRUE(IsShown(kDot));
  Open(kLooks);
  Tap("framesTab");
  Close(kLooks);
  EXPECT_FALSE(IsShown(kDot));
}

TEST_F(VeteranCityTest, NoDotTellsOfWhatCouldBeBettered) {
  // Something can be improved, as this shows, yet these doors stay dark. Without this check the
  // test would also pass for a player who has nothing to better.
  EXPECT_TRUE(IsDotLit(EmRedPointType::EquipmentCanComposite));
  for (const std::string_view place : {"smithy", "quietRoom", "bottomGroup/lineUp", "bottomGroup/pets"})
    EXPECT_FALSE(IsShown(Join(place, "/dot"))) << place;
  EXPECT_TRUE(IsShown("mill/dot"));
}

TEST_F(CityTest, TheFirstPurchaseIsOfferedUntilItsTimeIsUp) {
  Answer("GC_Charge_First_By_Day", R"({"chargeFirst": 0, "surplusTime": "now+1m"})");
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 6}]})");
  EXPECT_TRUE(IsShown("topGroup/firstPurchase/timer"));
  // The offer ends after 60 seconds. The button must leave by its own countdown, as the server
  // sends nothing more.
  Pass(70);
  EXPECT_FALSE(IsShown("topGroup/firstPurchase"));
}

TEST_F(CityTest, TheVipTipNamesTheFirstLevelThatAllowsMore) {
  // The rows are used by level, with level 0 at the front. The level before the one named still
  // allows what level 0 does, and the one named allows exactly the increase more.
  const auto rows = VipPrivilegeTemplateVODataCenter::All();
  const auto gain = NextVipGain(EmVipPriVilege::StrengthEnergyBuyTimes, 0);
  ASSERT_TRUE(gain);
  EXPECT_EQ(rows[gain->level - 1].buyPhysical, rows[0].buyPhysical);
  EXPECT_EQ(rows[gain->level].buyPhysical, rows[0].buyPhysical + gain->increase);
  // Above the last level nothing can be gained, and None is no privilege at all: both give an
  // empty result and no level.
  EXPECT_FALSE(NextVipGain(EmVipPriVilege::StrengthEnergyBuyTimes, rows.back().vipLv));
  EXPECT_FALSE(NextVipGain(EmVipPriVilege::None, 0));
  EXPECT_EQ(NextVipGain(EmVipPriVilege::ArmyBossRestTimes, 0).value().level, 2);
}

TEST_F(VeteranCityTest, FoldedEventsStayFoldedUntilATapOrAVisitElsewhere) {
  constexpr std::string_view kFold = "topFoldBtn", kEvents = "topGroup/limited";
  Tap(kFold);
  // Gives the folding 15 frames to run out before anything is looked at.
  Frames(15);
  EXPECT_FALSE(IsShown(kEvents));
  // An answer about events refreshes the group of buttons, which must not unfold what the player
  // has folded. A visit to the bag does unfold it.
  Answer("GC_Show_Activity");
  Frames(15);
  EXPECT_FALSE(IsShown(kEvents)) << "the server has told of events";
  Tap(kFold);
  Frames(15);
  EXPECT_TRUE(IsShown(kEvents));
  Tap(kFold);
  Open("City/UIBagPanel");
  Close("City/UIBagPanel");
  EXPECT_TRUE(IsShown(kEvents));
}

TEST_F(VeteranCityTest, TheBackKeyClosesWhatLiesAboveAllElse) {
  // Presses the back key once and tells whether it closed this very panel. It is false if the
  // panel was not open before, so a wrong name or a wrong order of closing shows up.
  const auto goes_back_from = [this](std::string_view panel) {
    const bool was_open = IsOpen(panel);
    ReturnUtil::AndroidEscapeForReturn();
    Settle();
    return was_open && !IsOpen(panel);
  };
  Tap("bottomGroup/btnBag");
  // The card comes from the global manager and lies above the bag, so it has to be the first to
  // close although the two belong to different managers.
  ShowHeroCard(1003);
  Settle();
  EXPECT_TRUE(goes_back_from("Global/HeroAttributePanel"));
  EXPECT_TRUE(goes_back_from("City/UIBagPanel"));
  Tap("topGroup/limited");
  EXPECT_TRUE(goes_back_from("City/WorldBossEntencePanel"));
  for (const std::string_view panel : {"City/AirshipMainPanel", "City/CrossArenaBattlePopupPanel"}) {
    Open(panel);
    EXPECT_TRUE(goes_back_from(panel)) << panel;
  }
  // Had a key press found nothing to close, it would have asked whether to leave the game.
  EXPECT_FALSE(IsOpen("Global/GameExitPanel"));
}

TEST_F(VeteranCityTest, ALimitedEventWithADotLightsTheWayThere) {
  EXPECT_TRUE(IsShown("topGroup/limited/dot"));
  Tap("topGroup/limited");
  EXPECT_TRUE(IsShown("WorldBossEntencePanel/goBtn/dot"));
}

TEST_F(VeteranCityTest, TheButtonsAboveFoldAgainAfterAVisitElsewhere) {
  // The second round begins with the same checks as the first, which shows that the visit to the
  // mail has put everything back.
  for (int visit = 0; visit < 2; ++visit) {
    EXPECT_TRUE(IsShown("topGroup/limited"));
    EXPECT_FALSE(IsShown("topFoldBtn/foldedDot"));
    Tap("topFoldBtn");
    Frames(15);
    EXPECT_FALSE(IsShown("topGroup/limited"));
    EXPECT_TRUE(IsShown("topFoldBtn/foldedDot")) << "for what can be collected there";
    Open(panels::MailPanel);
    Close(panels::MailPanel);
  }
}

TEST_F(CityTest, TheGiftTellsHowMuchItBringsAndOnceReadyLightsTheFoldedButtons) {
  Answer("GC_Online_TimeReward", R"({"timeRewardId": 1, "remainingTime": 60000})");
  Tap("topGroup/timeGift");
  EXPECT_THAT(Texts("ItemDetailTipsPanel"), Contains(HasSubstr("×2,000")));
  Close(panels::ITEMPOPTIPS);

  // With the other dots out, only the gift can light the arrow.
  for (const std::string& lit : LitDots()) SetDot(lit, 0);
  Tap("topFoldBtn");
  Frames(15);
  EXPECT_FALSE(IsShown("topFoldBtn/foldedDot"));
  // The gift is ready after 60000 milliseconds. It lies among the folded buttons, so the arrow has
  // to speak for it.
  Pass(70);
  EXPECT_TRUE(IsShown("topFoldBtn/foldedDot"));
}

TEST_F(VeteranCityTest, WhateverCanBeCollectedInsideLightsTheDoor) {
  const std::pair<std::string_view, std::vector<std::string>> kDoors[] = {
      {"tasks/dot", {"TaskCanFinish", "WeeklyTaskCanDo", "AchievementTaskCanDo"}},
      {"daily/dot", {"DailyTaskCanDo", "WeeklyTaskCanDo"}},
      {"shows/dot", {"SignInCanSign"}},
      {"clubs/ClubRedPoint/dot", {"CLUB_BOSS", "CrossAlliance_DailyReward", "ClubRedPackets"}},
      {"friends/dot", {"InviteActive", "ShareRedPont"}},
      {"events/dot", {"ActivityDailyGift"}},
      {"privileges/dot", {"TOWERGROWTHFUND", "NEWTOWERGROWTHFUND", "DoubleTowerGrowthFund"}},
      {"limited/dot", {"WorldBossCanFight", "CrossPlane_Talent"}},
      {"moreLeft/leftDot",
       {"LostBattleHymn", "EliteInstanceHasPhysical", "DoubleTowerOnHook", "PaperChess"}}};
  // Starts from darkness, since a dot left over from the login would light a door before its key
  // is tried.
  for (const std::string& lit : LitDots()) SetDot(lit, 0);
  SetDot("ActivityDailyGift", 0);
  for (const auto& [door, keys] : kDoors) {
    for (const std::string& key : keys) {
      Frames(1);
      EXPECT_FALSE(IsShown(door)) << door;
      SetDot(key, 1);
      Frames(1);
      EXPECT_TRUE(IsShown(door)) << key;
      // Put out again at once, because the next key of the same door must find it dark. A door
      // also follows its keys only in the next frame, hence the waits.
      SetDot(key, 0);
    }
  }
}

TEST_F(CityTest, TheMailDotFollowsTheServer) {
  EXPECT_TRUE(IsShown("bottomGroup/mail/MailHaveNew/dot"));
  // Type 5 is the dot of the mail. The answer alone puts it out, without the mail being opened.
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 5, "isLight": 0}]})");
  EXPECT_FALSE(IsShown("bottomGroup/mail/MailHaveNew/dot"));
}

TEST_F(CityTest, LastWeeksLadderPlaceAndTheChampionAreShown) {
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 131}]})");
  // Opening the function is celebrated with a panel of its own, which has to be closed before the
  // city can be tapped.
  Tap("OpenFunctionShinePanel/close (1)");
  Pass(2);
  Tap("moreRight");  // from the gate back to the arena
  Pass(2);
  // The frame is for the first three. With two ahead the player is third and has it; with three
  // ahead he is fourth and has not.
  for (const auto& [ahead, shown] : {std::pair("-1, -2", true), {"-1, -2, -3", false}}) {
    Answer("GC_LastWeek_Rank_Data", Join(R"({"uid": [)", ahead, ", ", RoleDataCenter::Info().roleKey, "]}"));
    EXPECT_EQ(IsShown("face/headFrameCtrl/headIconFrame"), shown) << ahead;
  }

  EXPECT_FALSE(IsShown("arena/competition_top1_title"));
  Answer("GC_TopOne_Info", R"({"topOne": "Wick"})");
  // The champion's name arrived while the city was open. It is looked for after a return, so the
  // way through the mail comes first.
  Tap("bottomGroup/mail");
  Close(panels::MailPanel);
  EXPECT_THAT(Texts("arena/competition_top1_title"), Contains("Wick"));
}

// At the end of its qualifying round.
class ChampionshipCityTest : public CityTest {
 protected:
  ChampionshipCityTest() : CityTest("star3") {}
};

TEST_F(ChampionshipCityTest, ItsNewsWaitsUntilNothingCoversTheCity) {
  Close(panels::CrossServerAllStarPreheatingEndTipsPanel);
  // Marks the stage as news once more, since the panel closed above has already told of it.
  CrossServAllStarDataCenter::State().stage_is_new = true;
  Open(panels::BagPanel);
  // The city's panel is closed and opened under the bag, so it starts afresh while still covered.
  // That alone must not release the news; entering the city with nothing above it does.
  Close(panels::MainCityPanel);
  UIPanelManagerLocal::Instance().OpenPanel(
      std::string(panels::MainCityPanel));  // as upon a return to the bag
  Pass(1);
  EXPECT_FALSE(IsOpen(panels::CrossServerAllStarPreheatingEndTipsPanel));
  EnterCity();
  EXPECT_TRUE(IsOpen(panels::CrossServerAllStarPreheatingEndTipsPanel));
}

TEST_F(VeteranCityTest, RaidsForOrnamentsBeginAtTheDen) {
  // The den lies outside the first view and has to be brought into sight before it can be tapped.
  Pan(1000);
  TapAndWait("SceneUIPanelCity/den");
  EXPECT_TRUE(IsOpen(panels::UIOrnamentPickPanel));
  Tap("OrnamentPickPanel/closeButton");
  EXPECT_TRUE(Camera::Main());
}

TEST_F(CityTest, TheWayToTheOtherBuildingsTellsOfTheDotsBeyondTheEdge) {
  // Each arrow lights for dots in its own direction that are out of sight, and needs a moment
  // after a pan to be worked out again. The pair holds left and right.
  const auto Dots = [this] {
    Pass(0.1);
    return std::pair(IsShown("moreLeft/leftDot"), IsShown("moreRight/rightDot"));
  };
  EXPECT_EQ(Dots(), std::pair(false, true)) << "letters wait at the air mail";
  Pan(-1000);
  EXPECT_EQ(Dots(), std::pair(true, false)) << "the mill is out of sight";
}

TEST_F(CityTest, ABuildingIsEnteredByItsWallsOrItsLabel) {
  Pan(-1000);
  TapAndWait("SceneUIPanelCity/post");
  EXPECT_TRUE(IsOpen(panels::MailPanel));
  Close(panels::MailPanel);

  const Node& post = CityLevel::Current()->GetBuildingByBuildingName(EmBuildingName::CityMailOffice)->node();
  // A point 80 units above the building's foot, turned into screen coordinates after the pan, so
  // the click lands on the wall and not on the label.
  const Vec2 wall = Camera::Main()->WorldToScreen(post.WorldPosition() + Vec3(0, 80, 0)).Xy();
  // Plays the finger step by step. A click opens the building only if a press on it came before
  // and did not become a drag; a lone click and a click after OnDragStart() must do nothing.
  InputManager input;
  input.OnClick(wall);
  Pass(0.5);
  EXPECT_FALSE(IsOpen(panels::MailPanel)) << "no press came before";
  input.OnPress(wall, true);
  input.OnDragStart();
  input.OnClick(wall);
  Pass(0.5);
  EXPECT_FALSE(IsOpen(panels::MailPanel)) << "the press became a drag";

  const Node& picture = *post.GetComponent<IrregularObject>()->buildingObject;
  input.OnPress(wall, true);
  // The picture grows while it is pressed. It has to shrink back even if the finger is lifted
  // elsewhere, or it would stay large with no click to follow.
  EXPECT_GT(picture.Scale().x, 1);
  input.OnPress({}, false);
  Pass(0.2);
  EXPECT_EQ(picture.Scale().x, 1) << "the finger lifts beside it";
  input.OnPress(wall, true);
  input.OnPress(wall, false);
  input.OnClick(wall);
  Pass(0.5);
  Settle();
  EXPECT_TRUE(IsOpen(panels::MailPanel));
}

TEST_F(CityTest, ALinkInATextOpensItsPanelOnTheRightManager) {
  const std::string id(panels::GuestBindNoticeInGame);
  UIPort::Get().OpenPanel(id);
  Settle();
  // The link names only the panel. This one belongs to the global manager, so it must be found
  // there.
  EXPECT_TRUE(UIPanelManagerGlobal::Instance().TryGetPanel(id));
}

TEST_F(CityTest, AfterAFightTheCameraIsWhereItWas) {
  // A place that the player could have panned to. The fight replaces the scene, so x = 200 can
  // only come back if it was kept outside the level.
  CityLevel::Current()->drag->SetCameraPos(200, 0, -500);
  GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, 10101);
  Settle();
  EXPECT_FALSE(IsOpen(panels::MainCityPanel));
  EnterCity();
  EXPECT_TRUE(IsOpen(panels::MainCityPanel));
  EXPECT_EQ(Camera::Main()->node().Position().x, 200);
}

TEST_F(CityTest, CitizensKeepWalkingAndNothingIsAllocated) {
  const Node& fox = *CityLevel::Current()->node().Find("stage/citizens/fox");
  // Lets each walk and animation come round once, so that whatever is made on first use exists
  // before the counting starts.
  Frames(1200);  // more than one round
  const Node& airship = *CityLevel::Current()->node().Find("stage/far airship");
  const Vec3 before = fox.Position(), airship_before = airship.Position();
  int allocating = 0;
  for (int frame = 0; frame < 30; ++frame) {
    const size_t allocations = Allocations();
    Frames(1);
    // Counts frames that allocate rather than allocations, each compared with the count just
    // before it.
    allocating += Allocations() != allocations;
  }
  EXPECT_EQ(allocating, 0);
  // The scene must really have moved, for a city that stands still would allocate nothing either.
  // In 30 frames the fox goes between 10 and 22 units.
  EXPECT_NEAR(Distance(before, fox.Position()), 16, 6);
  EXPECT_NE(airship_before, airship.Position());
}

TEST_F(VeteranCityTest, AnIdleCityAllocatesNothing) {
  StopLoginTimer("WebRoomPoll");  // asks for the club's chat every two seconds
  Frames(1200);                   // by now it looks for something to point at
  const size_t allocations = Allocations();
  // Ninety frames take in full seconds of the countdown, so the clock's text changes during the
  // measurement and has to be rewritten in place.
  Frames(90);
  EXPECT_EQ(Allocations() - allocations, 0) << "though a clock counts down";
}

TEST_F(CityTest, NewLevelsAreNotedOnTheWayBack) {
  Tap("bottomGroup/mail");
  // The level rises while the mail covers the city. The note has to wait for the return, and
  // showing it clears the flag that asked for it.
  Answer("GC_Update_Role", R"({"roleInfoBean": {"lv": 14}})");
  Close(panels::MailPanel);
  Pass(1);
  Settle();
  EXPECT_THAT(Texts("LevelUpNotepanel"), AllOf(Contains(HasSubstr("level 14")), Contains("20")));
  EXPECT_FALSE(RoleDataCenter::State().isShowLevelUpPanel);
}

TEST_F(CityTest, ALevelThatTheGameWasLeftWithIsNotedAfterTheNextLogin) {
  // The last level that was noted is stored for each server and role. Lowering it by one makes the
  // present level look like one reached just before the game was left.
  const std::string seen =
      Join(RolePort::Get().ServerId(), "_", RoleDataCenter::Info().roleKey, "_SeenLevel");
  EXPECT_EQ(Preferences::Current().GetInt(seen), RoleDataCenter::GetLevel());
  Preferences::Current().SetInt(seen, RoleDataCenter::GetLevel() - 1);
  SignInAgain();
  Pass(2);
  ASSERT_TRUE(IsOpen(panels::LevelUpNotepanel));
  Close(panels::LevelUpNotepanel);
  // The first note must have stored the level again, or each login would repeat it.
  SignInAgain();
  Pass(2);
  EXPECT_FALSE(IsOpen(panels::LevelUpNotepanel)) << "again";
}

TEST_F(CityTest, AGuestIsOfferedAnAccountOnceHisNewLevelIsSeen) {
  Pass(1);  // the first visit's chance is over
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  login.isGuest = true;
  login.everOpendBindAccountPanel = false;
  Tap("bottomGroup/mail");
  Answer("GC_Update_Role", R"({"roleInfoBean": {"lv": 14}})");
  EnterCity();
  // Both notices are now due. The level goes first, and the offer of an account may not even lie
  // beneath it.
  Pass(2);
  ASSERT_TRUE(IsOpen(panels::LevelUpNotepanel));
  EXPECT_FALSE(IsOpen(panels::GuestBindNoticeInGame));
  Close(panels::LevelUpNotepanel);
  GameStateManager::Instance().Start(SceneStart::City);
  // Stops at the first frame in which the city can be used, so that the mail is open before the
  // notice gets its chance.
  do Frames(1);
  while (!IsShown("bottomGroup/mail"));
  Open(panels::MailPanel);
  Pass(2);
  EXPECT_FALSE(IsOpen(panels::GuestBindNoticeInGame)) << "over what he reads";
  EnterCity();
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen(panels::GuestBindNoticeInGame));

  Close(panels::GuestBindNoticeInGame);
  // The flag holds for one run of the game. With it cleared, only the stored day can keep the
  // notice from coming twice.
  login.everOpendBindAccountPanel = false;  // as after a restart
  EnterCity();
  Pass(2);
  EXPECT_FALSE(IsOpen(panels::GuestBindNoticeInGame)) << "twice on one day";
  // The login object is shared by the whole program, so a guest left here would also be one for
  // later tests.
  login.isGuest = false;
}

TEST_F(CityTest, AGuestWhoHasPutAnAccountOffThriceIsAskedOnceAWeek) {
  std::vector<int> asked;
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  for (int day = 1; day <= 17; ++day) {
    ComeBackAfter(24);
    // Set again on each day, since the player has signed in anew in between.
    login.isGuest = true;
    login.everOpendBindAccountPanel = false;
    EnterCity();
    Pass(2);
    Settle();
    if (!IsOpen(panels::GuestBindNoticeInGame)) continue;
    asked.push_back(day);
    Tap("GuestBindNoticeInGame/later");
  }
  // Put off on days 1, 2 and 3, the question then rests for seven days: 3 + 7 = 10 and 10 + 7 =
  // 17. The 17 days of the loop just reach the second of these.
  EXPECT_THAT(asked, testing::ElementsAre(1, 2, 3, 10, 17));
}

TEST_F(CityTest, TheSettingsSwitchTheMusicAndOpeningThemChangesNothing) {
  // Empties the record of messages, so that the next reading holds only what opening the settings
  // has sent.
  Sent();
  Tap("settings");
  EXPECT_THAT(Sent(), testing::IsEmpty());
  Tap("gameTab");
  Tap("buttonMusic");
  EXPECT_FALSE(AudioMgr::IsMusicOn());
  Tap("buttonMusic");
  EXPECT_TRUE(AudioMgr::IsMusicOn());

  // The server tab may show the servers in an order of its own, but must not sort the shared list:
  // its last entry has to stay the newest.
  const auto newest = GameServers::Current().gameServersDataAll.back();
  Tap("serverTab");
  ASSERT_TRUE(IsShown("servGrid/1"));
  EXPECT_EQ(GameServers::Current().gameServersDataAll.back(), newest) << "where new accounts begin";
}

TEST_F(VeteranCityTest, ARefusedSwitchShowsWhatTheServerHas) {
  Tap("MainCityUIPanel/role");
  const auto hides_vip = [this] { return Find("HideVipToggle").GetComponent<UIToggle>()->Value(); };
  // The server turns down the change, so the toggle has to fall back to the value the server holds
  // instead of keeping the tap.
  Serve(Serving::Refusing);
  Tap("HideVipToggle");
  EXPECT_FALSE(hides_vip());
  Serve(Serving::Usual);
  Tap("HideVipToggle");
  EXPECT_TRUE(hides_vip());
}

TEST_F(CityTest, WithFewerAnimationsAScreenStandsAtOnce) {
  for (const bool fewer : {false, true}) {
    SetUpInfoManager::SetAnimationsHidden(fewer);
    // Opened through the manager and followed frame by frame up to the first one in which the
    // panel is open. By then a panel that fades in is not yet opaque; with fewer animations its
    // alpha is 1 at once.
    UIPanelManagerLocal::Instance().OpenPanel(panels::UIGameSetting, {});
    while (!IsOpen(panels::UIGameSetting)) Frames(1);
    const auto panel = UIPanelManagerLocal::Instance().TryGetPanel(std::string(panels::UIGameSetting));
    EXPECT_EQ(panel->panel()->Alpha() == 1, fewer);
    Close(panels::UIGameSetting);
  }
  // The setting is static and would otherwise speed up the panels of later tests.
  SetUpInfoManager::SetAnimationsHidden(false);
}

TEST_F(CityTest, AStoneThatIsOnlyPromisedTellsWhatItIs) {
  constexpr int32_t kStone = 51011;
  // The player does not own the stone, so the tip has to be filled from its kind and id alone.
  MUtils::ShowItemPoptips(static_cast<int32_t>(EItemType::Yuhun), kStone, {});
  Settle();
  EXPECT_TRUE(IsOpen(panels::ITEMPOPTIPS));
}

TEST_F(CityTest, ThePortraitOpensThePlayersOwnPage) {
  Tap("settings");
  EXPECT_TRUE(IsShown("buttonMusic"));
  // Leaves the settings on another tab than the player's page. The portrait must not reopen them
  // where they were last used.
  Tap("helpTab");
  Close(panels::UIGameSetting);
  Tap("MainCityUIPanel/role");
  EXPECT_TRUE(IsShown("charactorGo"));
}

TEST_F(CityTest, TheSettingsShowTheHeroOfThePortrait) {
  Tap("MainCityUIPanel/role");
  // Looks the doll up at each call, so the second answer is right even if the panel has built a
  // new one.
  const auto figure = [this] { return Find("SetUpPanel/doll").GetComponent<UIModel>()->AssetName(); };
  EXPECT_EQ(figure(), "heroes/knight");
  Tap("iconBtn");
  Tap("heroListGrid/1");
  EXPECT_EQ(figure(), "heroes/elf");
}

TEST_F(CityTest, TheCampaignsButtonNamesTheNextStageAsLongAsOneFollows) {
  EXPECT_THAT(Texts("campaign"), Contains(HasSubstr(", stage ")));
  // The highest stage counts as won as long as nothing is known of its stars, and none follows it.
  // Zero stars in the later answer mean that it is still to be won, so the button names a stage
  // again.
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10101}})");  // which has been won
  Frames(1);
  EXPECT_THAT(Texts("campaign"), Contains("All stages cleared"));

  // After a login, the level's stars come later than the player.
  Answer("GC_War_Info", R"({"LevelId": 101, "WaveInfoList": [{"waveId": 10101, "star": 0}]})");
  Frames(1);
  EXPECT_THAT(Texts("campaign"), Contains(HasSubstr(", stage ")));
}

TEST_F(CityTest, AnAggregatorsSdkLooksAfterTheAccount) {
  struct Aggregator : BasePlatform {
    bool IsAllInOneSDK() const override { return true; }
  };
  for (const bool aggregator : {false, true}) {
    // Changed before the settings open, because their buttons are looked at as they stand on
    // opening. Such an SDK manages the account itself, so switching and logging out are not
    // offered, and support takes the place of the bug report.
    if (aggregator) PlatformManager::Current().SetPlatform(std::make_unique<Aggregator>());
    Tap("settings");
    Tap("gameTab");
    EXPECT_THAT(Texts("SetUpPanel"), Contains(aggregator ? "Support" : "Report a bug"));
    for (const char* button : {"SwitchUserButton", "LogoutButton"})
      EXPECT_EQ(IsShown(button), !aggregator) << button;
    Close(panels::UIGameSetting);
  }
}

TEST_F(CityTest, TheLanguageChangesWhileTheCityIsOpen) {
  // Each tap needs the screen that the one before it has opened. Afterwards both the settings on
  // top and the city below must speak the new language without being reopened.
  for (const char* name : {"settings", "gameTab", "language", "MultilanguagePanel/grid/1", "confirm"})
    Tap(name);
  EXPECT_THAT(Texts("SetUpPanel"), Contains("语言"));
  EXPECT_THAT(Texts("MainCityUIPanel"), IsSupersetOf({"邮件", "灯笼草地 第7关"}));
}

TEST_F(CityTest, RenamingCostsDiamondsAndIsKept) {
  const auto rename = [this](std::string_view name) {
    Tap("role");
    Tap("rename");
    Type("inputName", name);
    Tap("btnRenameOK");
    Close(panels::UIGameSetting);  // where the player began
  };
  rename("First");
  // Read after the first renaming, since the price of the next one rises with the count: 100
  // diamonds for each renaming so far. With a count of 1 the second costs 100.
  const int32_t diamonds = RoleDataCenter::Resources().diamond;
  const int32_t count = RoleDataCenter::Info().renamecount;
  rename("Second");
  EXPECT_THAT(Texts("MainCityUIPanel"), Contains("Second"));
  EXPECT_EQ(RoleDataCenter::Resources().diamond, diamonds - 100 * count);

  // Without diamonds the game must not even ask the server. It shows where diamonds can be found,
  // and the name from before is still there after a new login.
  RoleDataCenter::Resources().diamond = 0;
  Sent();
  rename("Third");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Rename"))));
  EXPECT_TRUE(IsOpen(panels::MaterialOriginPanel));
  SignInAgain();
  EXPECT_EQ(RoleDataCenter::Info().name, "Second");
}

TEST_F(CityTest, ADialogueMayComeBeforeTheRenaming) {
  constexpr int32_t kDialogue = 202;
  // The second argument names a dialogue to be played first. The panel is open behind it, but its
  // button appears only when the dialogue has ended.
  Open(panels::RenamePanel, {"Anna", kDialogue});
  EXPECT_FALSE(IsShown("btnRenameOK"));
  DialogueLogic::FinishDialogImmediatly(true);
  Settle();
  EXPECT_TRUE(IsShown("btnRenameOK"));
}

TEST_F(CityTest, AGiftCodeMayHaveBlanksAroundItButIsNeverSentEmpty) {
  Open(panels::CDKpanel);
  Sent();
  // The field is still empty, so the tap may send nothing. With blanks around it the code must be
  // cut to "lantern" to bring its 100 diamonds.
  Tap("redeem");
  EXPECT_THAT(Sent(), testing::IsEmpty());
  const int32_t diamonds = RoleDataCenter::Resources().diamond;
  Type("inputExchange", " lantern ");
  Tap("redeem");
  EXPECT_EQ(RoleDataCenter::Resources().diamond, diamonds + 100);
  EXPECT_THAT(Texts("inputExchange"), testing::IsEmpty());  // a used one would only be refused
}

TEST_F(CityTest, ASourceLeadsToItsScreen) {
  Open(panels::MaterialOriginPanel, {0, EItemType::Diamond});
  Tap("grid/1");
  EXPECT_TRUE(IsOpen("City/UITaskNewPanel"));
  EXPECT_FALSE(IsOpen(panels::MaterialOriginPanel));

  constexpr int32_t kWhetstone = 104;
  Open(panels::MaterialOriginPanel, {kWhetstone, EItemType::NormalItem});
  Tap("grid/0/goToBtn");
  // Going to a stage does more than open the map: it also makes that stage the current one.
  EXPECT_EQ(MapPosition::Current().curWaveID, 10102);

  constexpr int32_t kDwarf = 10023;
  Open(panels::MaterialOriginPanel, {kDwarf, EItemType::Hero});
  Tap("grid/0/goToBtn");
  EXPECT_TRUE(IsOpen(panels::RecruitPanel));
}

TEST_F(VeteranCityTest, ASourceOpensOnTheTabItSpeaksOf) {
  // A thing, the row of its sources to follow, and the tab on which the screen must open. Rows are
  // counted from 0, and so are tabs.
  struct Way {
    int32_t id;
    EItemType kind;
    std::string_view row, tabs;
    int tab;
  };
  Open(panels::DailyTaskPanel);
  Tap("claimAll");  // without a way, the tasks open where something can be collected
  // The same number can mean different things: 1003 as equipment leads to another screen than 1003
  // as an item. The two rows of 202 lead to the same screen but to different tabs, so the tab must
  // come from the row and not from the thing.
  for (const Way& way : {Way{35001, EItemType::Artifact, "grid/0", "UIBagPanel/tabCtrl", 1},
                         Way{1003, EItemType::EquipmentAndDebris, "grid/1", "EquipListPanel/tabCtrl", 1},
                         Way{1003, EItemType::NormalItem, "grid/0", "RetrievePanel/tabCtrl", 1},
                         Way{1005, EItemType::NormalItem, "grid/0", "UITaskNewPanel/periods", 1},
                         Way{202, EItemType::NormalItem, "grid/0", "UITaskNewPanel/periods", 0},
                         Way{202, EItemType::NormalItem, "grid/1", "UITaskNewPanel/periods", 2},
                         Way{2114, EItemType::NormalItem, "grid/0", "CombineShopPanel/shelfTabs", 2},
                         Way{213, EItemType::NormalItem, "grid/1", "CombineShopPanel/marketTabs", 1}}) {
    Open(panels::MaterialOriginPanel, {way.id, way.kind});
    Tap(Join(way.row, "/goToBtn"));
    // The named node may hold several tab controls among its children; the first one is the one
    // that the source sets.
    EXPECT_EQ(Find(way.tabs).GetComponentsInChildren<UITabCtrl>().front()->curSelect(), way.tab)
        << way.tabs << ' ' << way.id;
  }
}

TEST_F(VeteranCityTest, AYoungClubsShopsAreSourcesOnceItHasThem) {
  constexpr int32_t kPaidWithDice = 1014;
  // Puts the player into a club of the given level and opens the sources afresh, since the rows
  // are judged when the panel opens.
  const auto see = [this](int club_level) {
    Answer("GC_Update_Role", Join(R"({"roleInfoBean": {"clubId": 5, "clubLv": )", club_level, "}}"));
    Open(panels::MaterialOriginPanel, {kPaidWithDice, EItemType::NormalItem});
  };
  see(1);
  EXPECT_THAT(Texts("grid/2"), Contains("Opens at club level 2"));
  // The direct way must be refused as well, not just the button in the list.
  EXPECT_FALSE(GoTo("City/CombineShopPanel,4"));
  see(2);
  Tap("grid/2/goToBtn");
  EXPECT_THAT(Texts("CombineShopPanel"), Contains("Club dice"));
}

TEST_F(VeteranCityTest, TheBlackMarketIsASourceOnlyWhileItIsInTown) {
  constexpr int32_t kIslandMap = 213;
  CloseBlackMarket();
  Open(panels::MaterialOriginPanel, {kIslandMap, EItemType::NormalItem});
  EXPECT_THAT(Texts("grid/1"), Contains("Closed for now"));
  EXPECT_FALSE(IsShown("grid/1/goToBtn"));
}

TEST_F(CityTest, AClosedFunctionTellsEachWayToOpenIt) {
  // A 0 means that there is no such condition. With both set, either one is enough, and the text
  // has to say so.
  const std::tuple<int32_t, int32_t, std::string_view> cases[] = {
      {13, 0, "Opens at level 13"}, {0, 3, "Opens at VIP 3"}, {13, 3, "Opens at level 13, or at VIP 3"}};
  for (const auto& [level, vip, text] : cases) {
    NewFunctionTemplateVO function;
    function.openLv = level;
    function.openVIP = vip;
    EXPECT_EQ(OpeningCondition(function), text);
  }
}

TEST_F(NewcomerCityTest, AClosedSourceTellsWhenItOpens) {
  Open(panels::MaterialOriginPanel, {0, EItemType::Diamond});
  // The same row leads to the tasks for a player who is further on. Here it stays in the list, but
  // with the condition in place of the button.
  EXPECT_THAT(Texts("grid/1"), Contains("Opens at level 3"));
  EXPECT_FALSE(IsShown("grid/1/goToBtn"));
}

TEST_F(CityTest, AnEliteStageIsNoSourceBeforeElitesAreOpen) {
  // The elite stage 10151 has been reached, but the player is below the level that elites need.
  // Progress alone must not make it a source.
  Answer("GC_Update_RoleWar",
         R"({"roleWarBean": {"maxWave": 10201, "maxTongguanWave": 10110, "maxWaveEssence": 10151}})");
  constexpr int32_t kStardust = 103;
  Open(panels::MaterialOriginPanel, {kStardust, EItemType::NormalItem});
  EXPECT_THAT(Texts("grid/0"), Contains("Opens at level 18"));
  EXPECT_FALSE(IsShown("grid/0/goToBtn"));
  MapPosition position;
  position.OpenAt(10151, {});
  // The map cannot open on the elite stage either and falls back to the highest normal one, 10201.
  EXPECT_EQ(position.curWaveID, 10201);
}

TEST_F(CityTest, TheNextStageIsNoSourceBeforeThePlayersLevelOpensIt) {
  // Stage 10206 is won and 10207 comes next, so the order of the stages would allow it. Only the
  // player's level still stands in the way.
  Answer("GC_Update_RoleWar", R"({"roleWarBean": {"maxWave": 10207, "maxTongguanWave": 10206}})");
  constexpr int32_t kFromStage10207 = 2104;
  Open(panels::MaterialOriginPanel, {kFromStage10207, EItemType::NormalItem});
  EXPECT_THAT(Texts("grid/0"), Contains("Opens at level 16"));
  EXPECT_FALSE(IsShown("grid/0/goToBtn"));
}

TEST_F(VeteranCityTest, ASourceTellsHowManyThePlayerHasOfAnyKind) {
  // Fragments lie in the bag under an id, while honour is a resource without one, so the count
  // comes from different places. Larger numbers are grouped: 5,200.
  for (const auto& [kind, id, owned] :
       {std::tuple(EItemType::SkinFragment, 65002, "20"), {EItemType::MiddleHonor, 0, "5,200"}}) {
    Open(panels::MaterialOriginPanel, {id, kind});
    EXPECT_THAT(Texts("materialOwnedCount"), Contains(HasSubstr(owned)));
    Close(panels::MaterialOriginPanel);
  }
}

TEST_F(NewcomerCityTest, ThereIsNoWayToScrapsThatTheBagLacks) {
  // These sources lead to the player's own scraps in the bag. With none there the row remains, but
  // the way would end at nothing and so has no button.
  for (const auto& [id, kind] : {std::pair(35001, EItemType::Artifact), {1001500, EItemType::HeroDebris}}) {
    Open(panels::MaterialOriginPanel, {id, kind});
    EXPECT_THAT(Texts("grid/0"), Contains("None yet"));
    EXPECT_FALSE(IsShown("grid/0/goToBtn"));
    Close(panels::MaterialOriginPanel);
  }
}

TEST_F(VeteranCityTest, ASourceThatRestsSaysSo) {
  // The score has no id of its own, so its kind alone finds the source. The event behind it is not
  // running, and the row says so instead of offering a way.
  Open(panels::MaterialOriginPanel, {0, EItemType::RouletteScore});
  EXPECT_THAT(Texts("grid/0"), Contains("Closed for now"));
  EXPECT_FALSE(IsShown("grid/0/goToBtn"));
}

}  // namespace
}  // namespace game::city
