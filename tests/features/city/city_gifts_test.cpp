/*
 * Follows gifts and timed events of the city from the player's side: a test opens a panel, taps,
 * and compares texts, dots and resources before and after. Waits are played out with
 * LetHoursPass() for hours and Pass() for seconds, and HoursToNoon() keeps a long wait from
 * running into a new day. Answers put server data in place at a chosen moment, often while a panel
 * is already open. The patron's tests leave out the start of the city and open the list of events
 * directly, since they are about its order and its dots.
 */
#include "data/chat/chat_data_center.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/login/game_servers.h"
#include "data/role/role_data_center.h"
#include "data/system/stamina.h"
#include "engine/platform_bridge.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/city/button_rules.h"
#include "features/city/public/timed_event.h"
#include "panels/FbActivityOpenPopupPanel.h"
#include "panels/LevelUpNotepanel.h"
#include "panels/ShareFundPanel.h"
#include "panels/StrengthRaise.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "panels/UIRedPacketOpenPanel.h"
#include "panels/UIRedPacketOpenPanel_cash.h"
#include "panels/UIRedPacketOpenPanel_spokesperson.h"
#include "panels/UIRedPacketResultPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "panels/z_BlueDiamondRenewalPanel.h"
#include "protocol/system.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "support/noon.h"
#include "tables/rows/city.h"
#include "widgets/buttons/button3.h"

namespace game::city {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

class CityGiftsTest : public GameTest {
 protected:
  // The scene must have settled before a test taps, or the dots and buttons it looks for are not
  // there yet.
  CityGiftsTest() {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  }
  static int64_t Gold() { return RoleDataCenter::Resources().gold; }
};

TEST_F(CityGiftsTest, ANeighboursRedPacketIsOpenedOnceAndThankedFor) {
  SystemCGMessage::CG_Sys_GetTime(true);
  Settle();
  const int64_t gold = Gold();
  Open(panels::UIRedPacketOpenPanel);
  Tap("open");
  EXPECT_FALSE(IsOpen(panels::UIRedPacketOpenPanel));
  EXPECT_GT(Gold(), gold);
  EXPECT_THAT(Texts("UIRedPacketResultPanel"),
              IsSupersetOf({"Your share", "4 of 6 shares have been taken."}));

  // Taken after the packet but before the thanks. The last comparison therefore shows both that
  // thanking pays nothing and that a new login neither loses the share nor pays it twice.
  const int64_t richer = Gold();
  Tap("objThanks");
  EXPECT_THAT(Texts("UIRedPacketResultPanel"), Contains("Thanked"));
  Close(panels::UIRedPacketResultPanel);
  SignInAgain();
  EXPECT_EQ(Gold(), richer);
}

TEST_F(CityGiftsTest, ACodeArrivesWhileItsPacketIsOpen) {
  Open(panels::UIRedPacketOpenPanel_spokesperson, {0, Value()});
  EXPECT_THAT(Texts(), Contains("Your code is not here yet."));
  // The panel is open already, so it has to take up the code by itself. The sum is in cents: 1234
  // becomes $12.34.
  Answer("GC_FeeLv_Info", R"({"isOpen": 1, "feeCode": "LAMP-7", "feeRoleNum": 12,
      "roleFeeLvList": [{"feeRoleName": "Tallow", "feeRoleCast": 1234}]})");
  EXPECT_THAT(Texts(), IsSupersetOf({"LAMP-7", "$12.34 received"}));

  // Takes the place of the world's platform bridge for the rest of the test and answers 1 to each
  // call.
  struct Phone : PlatformBridge {
    using PlatformBridge::PlatformBridge;
    Value Call(std::string_view, std::string_view method, const Args&) override {
      // With |= one matching call is enough, and later calls of other methods cannot clear the
      // flag again.
      partner_opened |= method == "Openquelt";
      return 1;
    }
    bool partner_opened = false;
  } phone(World::Current());
  Tap("copy");
  EXPECT_TRUE(phone.partner_opened);
}

TEST_F(CityGiftsTest, APostedLinkIsRewardedOnce) {
  Open(panels::ShareFundPanel);
  EXPECT_THAT(Texts("grid/1/shareRewards"), Contains("80"));  // gems, which each link has its own number of
  const int32_t diamonds = RoleDataCenter::Resources().diamond;
  Tap("rewardObj");
  // The row read above promises 80 and the tapped one pays 50, so a panel with one number for all
  // links would fail.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, diamonds + 50);
  EXPECT_FALSE(IsShown("rewardObj"));
}

TEST_F(CityGiftsTest, AFreeMealIsEatenAndTheNextOneAwaited) {
  LetHoursPass(HoursToNoon());  // no new day begins while the player waits
  SignInAgain();
  Open(panels::StrengthRaise);
  const int32_t before = StrengthRaiseDataCenter::Stamina();
  Tap("btnEat");
  // The prompt must name what was really gained, so the number is worked out from the stamina
  // before and after the meal.
  EXPECT_THAT(Texts(), Contains(TextOf("strengthRaisePrompt", StrengthRaiseDataCenter::Stamina() - before)));
  EXPECT_FALSE(IsOpen(panels::StrengthRaise));
  Open(panels::StrengthRaise);
  EXPECT_FALSE(IsShown("btnEat"));

  LetHoursPass(6);
  // The hours only move the clock. The open panel needs some seconds of running time to notice
  // that the next meal is due.
  Pass(6);
  EXPECT_TRUE(IsShown("btnEat"));
}

TEST_F(CityGiftsTest, FreeGoldLightsThePurseAgainAtTheEndOfItsWait) {
  constexpr std::string_view kDot = "silverCtrl/freeDot/dot";
  // Coming back is a new login, so the city has to be started again before its dots can be looked
  // at.
  ComeBackAfter(HoursToNoon());  // no new day begins while the player waits
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  EXPECT_TRUE(IsShown(kDot));
  Open(panels::SystemGoldMetallurgyPanel);
  Tap("free/take");
  EXPECT_FALSE(IsShown(kDot));
  Close(panels::SystemGoldMetallurgyPanel);
  // The panel is closed by now, so the purse must light from the clock alone, without anybody
  // opening the panel again.
  LetHoursPass(8);
  EXPECT_TRUE(IsShown(kDot));
}

TEST_F(CityGiftsTest, AWaitThatEndsInTheCityIsFollowedByItsDot) {
  // Both answers start a wait of 60000 milliseconds. After 50 seconds nothing may have been asked;
  // 11 seconds later, at 61, the dots must be.
  for (const auto& [answer, json] : {std::pair("GC_Show_Goldmetallurgy", R"({"surplusTime": 60000})"),
                                     {"GC_Tower_RewardReceive", R"({"rewardBoxStatus": 60000})"}}) {
    Open(panels::SystemGoldMetallurgyPanel);
    Answer(answer, json);
    // Closing the panel before the wait ends shows that the countdown does not depend on it.
    // Sent() is then read once to empty the record.
    Close(panels::SystemGoldMetallurgyPanel);
    Sent();
    Pass(50);
    EXPECT_THAT(Sent(), Not(Contains("CG_Red_Point"))) << answer;
    Pass(11);
    EXPECT_THAT(Sent(), Contains("CG_Red_Point")) << answer;
  }
}

TEST_F(CityGiftsTest, ARenewalIsAnnouncedWithItsGiftButNotSoldHere) {
  Open(panels::z_BlueDiamondRenewalPanel);
  EXPECT_THAT(Texts("z_BlueDiamondRenewalPanel"),
              IsSupersetOf({HasSubstr(RoleDataCenter::Info().name), HasSubstr("100"), HasSubstr("3")}));
  EXPECT_FALSE(Find("btnRenewal").GetComponent<UIButton3>()->isEnabled());
}

TEST_F(CityGiftsTest, AReviewedServerHidesSomeThingsAndShowsOthers) {
  // Tells whether a node is still active one frame after it was given the component. The name must
  // be known to ClassInfo, as the result is dereferenced at once. The node is destroyed so that
  // each question starts with a fresh one.
  const auto stays = [this](std::string_view component) {
    Node& node = World::Current().NewNode("sign");
    node.AddComponent(*ClassInfo::Find(component));
    Frames(1);
    const bool active = node.IsActive();
    node.Destroy();
    return active;
  };
  for (const auto& [server, reviewed] : {std::pair(1, false), {9999, true}}) {
    auto chosen = MakeShared<GameServerVO>();
    chosen->serverID = server;
    GameServers::Current().SetSelectedServer(chosen);
    EXPECT_EQ(stays("HideInReview"), !reviewed) << server;
    // In spite of its name this component does the opposite of HideInReview: its node stays on
    // server 9999 and goes on server 1.
    EXPECT_EQ(stays("MainCityHideInReview"), reviewed) << server;
  }
}

TEST_F(CityGiftsTest, WhatComesNextIsShownBesideWhatThePlayerHas) {
  Open(panels::FbActivityOpenPopupPanel);
  EXPECT_THAT(Texts("itemGrid"), Contains(HasSubstr("Opens at level")));
  // The button changes the grid from what is still closed to what is open, so the entry tapped
  // next can lead somewhere.
  Tap("freshBtn");
  EXPECT_THAT(Texts("itemGrid"), Not(Contains(HasSubstr("Opens at level"))));
  Tap("itemGrid/0");
  EXPECT_FALSE(IsOpen(panels::FbActivityOpenPopupPanel)) << "it makes way for the tour";
}

class PatronCityTest : public GameTest {
 protected:
  PatronCityTest() : GameTest("patron") {}
};

TEST_F(PatronCityTest, AReusedEntryFollowsOnlyItsOwnDots) {
  Answer("GC_Show_Activity", R"({"activityList": [
      {"operType": 1, "activityId": 474, "type": 474, "endTime": "now+1h"},
      {"operType": 1, "activityId": 473, "type": 473, "endTime": "now+2d"}]})");
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 171, "isLight": 0}]})");
  Open(panels::WorldBossEntencePanel);
  constexpr int32_t kGuestContract = 474;  // leads the list only while its dot is lit
  // The flag alone moves the entry: with true 474 comes first, with false it comes last, though no
  // answer arrives between the two calls.
  EXPECT_EQ(TimedEntries(true).front()->functionId, kGuestContract);
  EXPECT_EQ(TimedEntries(false).back()->functionId, kGuestContract);
}

TEST_F(PatronCityTest, AnEventLeavesTheListAtItsEnd) {
  Answer("GC_Show_Activity",
         R"({"activityList": [{"operType": 1, "activityId": 381, "type": 381, "endTime": "now+5s"}]})");
  Open(panels::WorldBossEntencePanel);
  EXPECT_THAT(Texts("grid"), Contains("Gear Exchange"));
  // The event ends after 5 seconds. No answer reports it, so the open panel must drop the row by
  // its own clock.
  Pass(7);
  EXPECT_THAT(Texts("grid"), Not(Contains("Gear Exchange")));
}

TEST_F(PatronCityTest, AnEventBringsItsDotsIntoTheList) {
  static constexpr TimedEvent kEvents[] = {
      {.activity = ActivityType::EQUIP_EXCHANGE, .visited = "HarvestIsNew", .served = "Harvest"}};
  // Nothing below uses this object by name: making it is what ties the two dots to the event. It
  // and its table are static, so both outlast the test.
  static const TimedEvents kHarvest(kEvents);
  Answer("GC_Show_Activity", R"({"activityList": [
      {"operType": 1, "activityId": 362, "type": 362, "endTime": "now+1h"},
      {"operType": 1, "activityId": 381, "type": 381, "endTime": "now+1h"}]})");
  Open(panels::WorldBossEntencePanel);
  const auto place_of = [](int32_t function) {
    return IndexWhere(TimedEntries(false), [=](const auto& row) { return row->functionId == function; });
  };
  const auto place = [=] { return place_of(381); };
  // Worked out anew at each call, because the row's path changes with its place. The copy in
  // in_dark keeps the path of the first order.
  const auto dot = [&] { return Join("grid/", place(), "/goBtn/dot"); };
  const int32_t dark = place();
  const std::string in_dark = dot();
  EXPECT_FALSE(IsShown(in_dark));
  SetDot("Harvest", 1);
  EXPECT_TRUE(IsShown(in_dark));

  SetDot("HarvestIsNew", 1);
  // Either dot is enough to light the row: the one for collecting goes out here, and the one for
  // news keeps it lit. The old path still fits, since the list is sorted again only when the panel
  // opens.
  SetDot("Harvest", 0);
  EXPECT_TRUE(IsShown(in_dark));
  Open(panels::WorldBossEntencePanel);
  EXPECT_LT(place(), dark) << "what waits comes first";
  constexpr auto kWorldBoss = static_cast<int32_t>(EmFunctionID::WorldBoss);
  // The smaller index is nearer the top. The world boss stays below even the place that the event
  // had while it was dark.
  EXPECT_LT(dark, place_of(kWorldBoss)) << "though that waits, too: it always comes back";
  // A visit puts out the dot for news. The path is then asked for again, as the row may have moved
  // back.
  Tap(Join("grid/", place()));
  Open(panels::WorldBossEntencePanel);
  EXPECT_FALSE(IsShown(dot())) << "after a visit";
}

}  // namespace
}  // namespace game::city
