/*
 * Follows the player's role from login to logout: its values, the functions open to it, its room
 * for heroes, its heads, broadcasts and red dots. Server answers go in through the fixture, while
 * requests, tips and notices are collected and compared as text. Much of the work is put off to
 * the next frame or to a deadline, so tests move the server clock or run frames before they look.
 * State is static and is expected to end with the login.
 */
#include <gmock/gmock.h>

#include "core/deadline.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/role/broadcasts.h"
#include "data/role/first_requests.h"
#include "data/role/hero_room.h"
#include "data/role/role_data_center.h"
#include "data/role/role_looks.h"
#include "data/role/role_screens.h"
#include "data/shop/shop_dots.h"
#include "data_types/ARENA_DATA.h"
#include "data_types/HERO_BAG_DILATATION.h"
#include "data_types/HERO_GETNEWHERO_DATA.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/broadcast.h"
#include "protocol/heronew.h"
#include "protocol/newguide.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

struct RoleTest : testing::Test, Stores {
  using Role = RoleDataCenter;
  using Texts = std::vector<std::string>;
  // The role is not loaded here, because some tests need the time before it. The tables list
  // functions with their tip, prompt flag and level, then heads, then the prices for five more
  // places.
  RoleTest() {
    LoadTables({{"NewFunctionTemplateVO",
                 "ID,clickTips,isPrompt,openLv\n5,sign_later,1,0\n12,arena_later,0,0\n7,at_level_5,0,5\n"},
                {"PlayerHeadPortraitTemplateVO", "imageID,isLimit,display\n1,0,1\n2,1,1\n3,1,0\n"},
                {"HeroBagNumTemplateVO", "ID,itemNum,addBagNum\n1,10,5\n2,20,5\n"}});
    // A fixed start, from which the tests move the clock forward by known amounts.
    SetServerNow(1'000'000'000);
  }
  // Functions, as EmFunctionID.
  static constexpr int32_t kSignIn = 5, kRecharge = 7, kArena = 12, kMysteryShop = 27, kVipNoticeClosed = 246;
  // By default the ids arrive as the list loaded at login. With the update message as Answer they
  // arrive as newly opened functions, which also fetches their data and lights dots.
  template <class Answer = GC_Load_OpenFunction_Msg>
  void Open(std::vector<int32_t> ids) {
    Receive<Answer>([&](auto& answer) {
      for (const int32_t id : ids)
        answer.openFunctionList->emplace_back(MakeShared<OpenFunctionBean>())->openFunctionId = id;
    });
  }
  // The time is counted from now in milliseconds, and a negative one gives a head that has already
  // run out. The creation time is the same for each head, so records of seen heads can be compared
  // with 500.
  void GainHead(int32_t id, int64_t lasts) {
    Receive<GC_Update_Head_Msg>([=](auto& answer) {
      constexpr int32_t kAdded = 2;
      answer.status = kAdded;
      auto& head = *answer.headBeanList->emplace_back(MakeShared<HeadBean>());
      head.headId = id;
      head.createTime = 500;
      head.endTime = ServerNow() + lasts;
    });
    // The dot for heads is worked out in a frame, so one is run without letting time pass.
    Frame(0);
  }
  void ServerDots(std::vector<std::tuple<EmRedPointType, int64_t, int32_t>> entries) {
    Receive<GC_Red_Point_Msg>([&](auto& answer) {
      for (const auto& [type, param, lit] : entries) {
        auto& entry = *answer.redPointsList->emplace_back(MakeShared<RedPointInfo>());
        entry.type = static_cast<int32_t>(type);
        entry.param1 = param;
        entry.isLight = lit;
      }
    });
  }
};

TEST_F(RoleTest, NothingIsPatchedOrEnteredBeforeTheRole) {
  // The object is handed to nobody, so deriving from the port is what gets it called. It has to
  // outlive the answers below.
  struct : ScenePort {
    void EnterGame() override { ++entered; }
    int entered = 0;
  } scenes;
  // The same three answers are received twice. The first round has no role and must change
  // nothing. The role is loaded at the end of that round, so the second takes the values and
  // enters the game exactly once.
  for (const int64_t expected : {0, 9}) {
    Receive<GC_Update_FightPower_Msg>([](auto& answer) { answer.fightPower = 9; });
    Receive<GC_Update_RoleRes_Msg>([](auto& answer) { answer.roleResBean->gold = 9; });
    Receive<GC_Enter_Game_Msg>([](auto&) {});
    EXPECT_EQ(Role::Info().fightpower, expected);
    EXPECT_EQ(Role::Resources().gold, expected);
    EXPECT_EQ(scenes.entered, expected > 0);
    LoadRole();
  }
}

TEST_F(RoleTest, FunctionsOpenByListSwitchAndFixedRules) {
  // Two of these three functions are switched off again by the next answer, so being listed and
  // being switched off can be told apart.
  Open({kArena, kVipNoticeClosed, kSignIn});
  Receive<GC_Offon_Msg>([](auto& answer) {
    for (const int id : {kArena, kVipNoticeClosed})
      answer.offOnDataList->emplace_back(MakeShared<OffOnBean>())->offOnId = id;
  });
  using enum EmFunctionID;
  constexpr EmFunctionID kNone{0}, kInvalid{-5};
  // The ids 0 and -5 count as open. SignIn is open by the list, the recharge is closed for not
  // being listed, and the arena is listed but switched off. The rest follow fixed rules: Artifact
  // is open without being listed, and the last one stays open despite its switch.
  const std::pair<EmFunctionID, bool> cases[] = {{kNone, true},
                                                 {kInvalid, true},
                                                 {Artifact, true},
                                                 {SignIn, true},
                                                 {FisrtRecharge, false},
                                                 {Arena, false},
                                                 {CompetiveEntrance2, true},
                                                 {CompetiveEntrance1, false},
                                                 {VIPAnnouncementClose, true}};
  for (const auto& [function, open] : cases)
    EXPECT_EQ(Role::IsFunctionOpened(function), open) << static_cast<int>(function);
}

TEST_F(RoleTest, AClosedFunctionTellsWhyAndAsksForNothing) {
  EXPECT_FALSE(Role::IsFunctionOpenedAndShowTips(kSignIn));
  // With the second argument the same text appears as a notice instead of a tip. The arena's row
  // has no prompt flag, so the call after this one shows nothing.
  EXPECT_FALSE(Role::IsFunctionOpenedAndShowTips(kSignIn, true));
  EXPECT_FALSE(Role::IsFunctionOpenedAndShowTips(kArena, true));
  EXPECT_EQ(messages.Take(), (Texts{"tip sign_later", "notice sign_later"}));
  // A request for the data of a closed function is swallowed. The same call goes out once the
  // function is open.
  RequestDataOf(EmDataType::ARENA_DATA);
  EXPECT_EQ(requests.Take(), Texts{});
  Open({kArena});
  RequestDataOf(EmDataType::ARENA_DATA);
  EXPECT_EQ(requests.Take(), Texts{"CG_Show_Arenanew"});
}

TEST_F(RoleTest, ALevelThatIsReachedIsNoReason) {
  LoadRole();
  // Function 7 needs level 5 and is never opened here. At level 4 the tip names the level, but at
  // 5 that would mislead, so the general text is used.
  for (const int32_t level : {4, 5}) {
    Role::Info().lv = level;
    EXPECT_FALSE(Role::IsFunctionOpenedAndShowTips(kRecharge));
  }
  EXPECT_EQ(messages.Take(), (Texts{"tip at_level_5", "tip function_closed"}));
}

TEST_F(RoleTest, ANewFunctionFetchesItsDataAndItsDotReturnsTheNextDay) {
  LoadRole();
  Open<GC_Update_OpenFunction_Msg>({kMysteryShop, kSignIn});
  EXPECT_EQ(requests.Take(), (Texts{"CG_Show_MysteryShop", "CG_Show_SignIn"}));
  EXPECT_TRUE(IsDotLit(EmRedPointType::NewFunctionOpen));
  EXPECT_TRUE(IsDotLit(EmRedPointType::MysteryShop));
  // Closing the shop puts its dot out for the day. The check right after it must not light it
  // again, but one made a full day later must.
  CheckMainCityShopCloseRP();
  CheckMainCityShopRP();
  EXPECT_FALSE(IsDotLit(EmRedPointType::MysteryShop));
  SetServerNow(ServerNow() + 86'400'000);
  CheckMainCityShopRP();
  EXPECT_TRUE(IsDotLit(EmRedPointType::MysteryShop));
}

TEST_F(RoleTest, ProtectionRunsFromTheAnswerThatBroughtIt) {
  LoadRole();
  SetServerNow(ServerNow() + 60'000);
  Receive<GC_Update_Role_Msg>([](auto& answer) { answer.roleInfoBean->nowarTime = Deadline::In(50'000); });
  SetServerNow(ServerNow() + 20'100);
  // This answer brings no time of its own and must not restart the old one. Of 50 s, 20.1 have
  // passed, which leaves 29.9 s, and 30 more seconds end it.
  Receive<GC_Update_RoleWar_Msg>([](auto&) {});
  EXPECT_NEAR(static_cast<double>(Role::Info().nowarTime.Left()), 29'900, 100);
  SetServerNow(ServerNow() + 30'000);
  EXPECT_TRUE(Role::Info().nowarTime.Passed());
}

TEST_F(RoleTest, RoomForHeroesIsBoughtOnlyWithEnoughDiamonds) {
  LoadRole();
  // The price is 20, so the notice's button sends nothing with 19 diamonds and one request with
  // 20.
  for (const int diamonds : {19, 20}) {
    Role::Resources().diamond = diamonds;
    Role::ShowHeroBagBuy(/*isNotEnough=*/false);
    messages.notices.back().ok();
    EXPECT_EQ(requests.Take().size(), diamonds == 20);
  }
  // The count lies beyond the last row of prices, so the notice says that there is no more room to
  // buy.
  Role::Info().heroBagDilatationCount = 99;
  Role::ShowHeroBagBuy(/*isNotEnough=*/true);
  EXPECT_EQ(messages.Take().back(), "notice hero_bag_not_enough");
}

// Two have come as gifts, for whom there was no room. Each purchase costs 20.
TEST_F(RoleTest, RoomForAllHeroesWhoComeIsBoughtAtOnce) {
  LoadRole();
  Role::Resources().diamond = 40;
  HeroStore::State().heroDataList = {MakeShared<HeroData>(), MakeShared<HeroData>()};
  // 40 diamonds buy two lots of five places, ten in all. Two heroes are there already, so nine
  // more would make eleven and cannot be housed, while eight just fit.
  EXPECT_FALSE(CheckHeroRoom(9));
  EXPECT_EQ(messages.Take(), Texts{"notice hero_bag_not_enough"});
  EXPECT_FALSE(CheckHeroRoom(8));
  EXPECT_EQ(messages.notices.back().cost, Amount(EItemType::Diamond, 0, 40));
  messages.notices.back().ok();
  // One request is sent for each lot, not one for the whole.
  EXPECT_EQ(requests.Take().size(), 2);
}

TEST_F(RoleTest, ScreensHearOfNewHeroesAndOfMoreRoomForThem) {
  LoadRole();
  Receive<GC_Show_Obtain_HeroIds_Msg>([](auto&) {});
  EXPECT_TRUE(context.data.HasReceived(EmDataType::HERO_GETNEWHERO_DATA));
  Receive<GC_Hero_Bag_Dilatation_Msg>([](auto&) {});
  EXPECT_TRUE(context.data.HasReceived(EmDataType::HERO_BAG_DILATATION));
}

TEST_F(RoleTest, TheFirstLimitedHeadToEndIsAskedForOnce) {
  LoadRole();
  GainHead(1, -1);  // has run out, but the server still lists it
  GainHead(2, 90'000);
  GainHead(3, 30'000);
  // At 30 s nothing has been sent, not even for head 1, whose end lies in the past. Asking for it
  // would repeat for as long as the server lists it.
  Frame(30);
  EXPECT_EQ(requests.Take(), Texts{});
  // These frames pass the ends of both remaining heads, yet one request is sent, as no answer has
  // come to change the list.
  Frames(5, 30);
  EXPECT_EQ(requests.Take(), Texts{"CG_Update_Head"});
}

TEST_F(RoleTest, AHeadIsNewUntilItIsSeen) {
  LoadRole();
  // Each step holds the record of seen heads, the head gained and the dot. Heads pile up from step
  // to step. Head 3 is not displayed and does not light the dot by itself, as the third step
  // shows. In the fourth, head 1 was recorded at 499 but created at 500, so it is new again. In
  // the last, the stray 7 is skipped and head 2 is unseen.
  const std::tuple<std::string, int, bool> steps[] = {{"", 1, false},
                                                      {"", 3, true},
                                                      {R"([{"id":1,"getTime":500}])", 3, false},
                                                      {R"([{"id":1,"getTime":499}])", 3, true},
                                                      {R"([{"id":1,"getTime":500},7])", 2, true}};
  for (const auto& [seen, head, lit] : steps) {
    PlayerPreferEntries::AlreadyHadHeadIcon.Set(seen);
    GainHead(head, 0);
    EXPECT_EQ(IsDotLit(EmRedPointType::HeadIcon), lit) << seen << head;
  }
  // Head 2 was the only unseen one, so taking it away puts the dot out. The record of the last
  // step still covers head 1.
  Receive<GC_Update_Head_Msg>([](auto& answer) {
    answer.status = 3;  // removed
    answer.headBeanList->emplace_back(MakeShared<HeadBean>())->headId = 2;
  });
  Frame(0);
  EXPECT_FALSE(IsDotLit(EmRedPointType::HeadIcon));
}

TEST_F(RoleTest, EachBroadcastGoesToItsOwnHornAndAnEmptyPoolIsFilledAgain) {
  struct : HornScreen {
    void AddTVNoticeToPool(Horn horn, const Shared<Broadcast>&) override { heard.push_back(horn); }
    std::vector<Horn> heard;
  } horns;
  // Keeps the screen in its slot until the end of the test, so that broadcasts have somewhere to
  // go.
  const auto filled = ScreenSlot<HornScreen>::Fill(horns);
  RequestLouder();
  Receive<GC_Get_SystemBroadcastList_Msg>([](auto& answer) {
    for (const int type : {1, 2, 3})
      answer.systemBroadcastList->emplace_back(MakeShared<Broadcast>())->type = type;
  });
  // One broadcast is passed on at once, and the rest wait in the pool for later frames.
  EXPECT_EQ(horns.heard.size(), 1u);
  Frames(3, 1000);
  // Three types came but two horns are expected, so one broadcast reaches no horn here. The empty
  // pool then causes a single request.
  EXPECT_EQ(horns.heard, (std::vector{HornScreen::Horn::Player, HornScreen::Horn::System}));
  EXPECT_EQ(requests.Take(), Texts{"CG_Get_SystemBroadcastList"});
}

TEST_F(RoleTest, TheServersEntriesLightTheDotsThatTheyStandFor) {
  using Type = EmRedPointType;
  // Each entry is a type, a parameter and whether it is lit. One type can stand for several dots,
  // chosen by the parameter, so an entry with 0 must not put out what another has lit.
  ServerDots({{Type::RESIDENT_FREE, 1, 1},
              {Type::RESIDENT_FREE, 7, 0},
              {Type::NewDailyRecharge, 1, 1},
              {Type::NewDailyRecharge, 5, 1},
              {Type::HeroSendGift, 1, 0},
              {Type::HeroSendGift, 2, 1},
              {Type::WipeOutThierShop, 3, 1},
              {Type::WipeOutThierShop, 8, 1},
              {Type::ACTIVITY_RESET, 5, 1},
              {Type::MailHaveNew, 0, 1}});
  for (const Type lit : {Type::WEEK_GIFT_FREE, Type::RESIDENT_FREE, Type::MailHaveNew})
    EXPECT_TRUE(IsDotLit(lit)) << DotKey(lit);
  // These stay dark although some entries of their types are lit, because the parameters match no
  // dot here or the type lights none.
  for (const Type off :
       {Type::DAILY_GIFT_FREE, Type::NewDailyRechargeBuy, Type::HeroSendGift, Type::ACTIVITY_RESET}) {
    EXPECT_FALSE(IsDotLit(off)) << DotKey(off);
  }
  // Dots of this type are kept per shop under the name with the parameter appended. Shop 3 is
  // known and 8 is not.
  EXPECT_TRUE(context.redPoints.eventDispatcher.HasData("WipeOutThierShop3"));
  EXPECT_FALSE(context.redPoints.eventDispatcher.HasData("WipeOutThierShop8"));

  ServerDots({{Type::RESIDENT_FREE, 7, 0}});  // says nothing of the week's gift
  EXPECT_TRUE(IsDotLit(Type::RESIDENT_FREE));
  ServerDots({{Type::RESIDENT_FREE, 1, 0}});
  EXPECT_FALSE(IsDotLit(Type::RESIDENT_FREE));
}

TEST_F(RoleTest, ACheckRunsOnceAFrameAndNothingOutlivesTheLogin) {
  // Static, so that the lambda can count without capturing anything. It is reset because a static
  // outlives a single run of the test.
  static int runs;
  runs = 0;
  const DotCheck check = [] { ++runs; };
  // Three touches before a frame are merged into one run, and the second frame adds none.
  for (int i = 0; i < 3; ++i) TouchDots(check);
  Frames(2);
  EXPECT_EQ(runs, 1);

  // Leaves one of each kind of pending work behind: an open function, a head, a broadcast request,
  // a price update, a timed dot and a touched check.
  LoadRole();
  Open({kSignIn});
  GainHead(2, 5000);
  RequestLouder();
  PriceShopUpdate(Deadline::In(5000));
  LightDotAt(EmRedPointType::CanStrengthRaise, Deadline::In(5000));
  TouchDots(check);
  LogOut();
  // These frames go far beyond the deadlines of 5 s, so whatever had survived the logout would
  // show itself now.
  Frames(3, 1000);
  EXPECT_EQ(runs, 1);
  EXPECT_EQ(requests.Take(), Texts{});
  EXPECT_FALSE(IsDotLit(EmRedPointType::CanStrengthRaise));
  EXPECT_FALSE(Role::IsFunctionOpened(kSignIn));
  EXPECT_FALSE(RoleLooks::Get().GetHeadBeadData(2));
}

}  // namespace
}  // namespace game
