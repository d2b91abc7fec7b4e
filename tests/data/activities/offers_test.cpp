/*
 * Tests how offers are listed, pop up, count down, light their marks and vanish at a log-out. The
 * fixture loads small tables, announces an empty list and adds the resident type 9. The tests then
 * feed server answers through Receive and read back the listed items, opened screens, dots and
 * published types. TakeOpened and server.Take hand over what has gathered since their last call,
 * so the order of those reads is part of each test.
 */
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_screens.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/activitydata_center.h"
#include "data/activities/coustom_gift_bag.h"
#include "data/activities/gift_offers.h"
#include "data/activities/level_offers.h"
#include "data/activities/limit_activity_data.h"
#include "data/activities/limited_offers.h"
#include "data/activities/operator_gifts.h"
#include "data/activities/resident_activities.h"
#include "data/activities/unlocked_gifts.h"
#include "data/sharing/share_data_center.h"
#include "data_types/OperationNewActivity.h"
#include "data_types/OperationShowStageGift.h"
#include "data_types/VadiPowerActivityAward.h"
#include "data_types/ZiriGiftReward.h"
#include "enums/functions.h"
#include "protocol/chargefee.h"
#include "shell/screen_slot.h"
#include "support/events_test.h"
#include "tables/rows/activities.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The resident activities are the VIP gifts (type 9, named 55 by the server) and the weekly ones (151, 2). Of
// the types that are announced, 440 is a limited offer, 363 and 490 favour some heroes in recruiting, and 461
// is the bag that the player fills himself.
struct ActivityOffersTest : EventsTest {
  // The defaults describe an unbought gift that ends 9000 after kNow, so a test names just the
  // values it depends on.
  struct Gift {
    int32_t id, status = 0, bought = 0;
    int64_t end = kNow + 9000;
  };
  // Keeps the outcome of every request.
  struct Pending : Server {
    void SendPackage(int16_t id, ByteView body, bool wait, RequestEnded ended) override {
      // The copy has to be made first, because the next line moves ended into the base call.
      outcomes.push_back(ended);
      Server::SendPackage(id, body, wait, std::move(ended));
    }
    void EndAll() {
      // The list is swapped out before the walk. A callback that sends another request then adds
      // to a fresh list and not to the one being iterated, and a later EndAll does not repeat
      // these outcomes.
      for (const RequestEnded& ended : std::exchange(outcomes, {})) ended({RequestEnd::Done});
    }
    std::vector<RequestEnded> outcomes;
  };

  ActivityOffersTest() {
    // Gifts 1 and 2 belong to type 9 with conditions 3 and 4, gifts 3 and 4 to type 2. The
    // statusID 8 of gift 3 also stands in the charge table, while the 99 of gift 4 has no row
    // there. The three boxes share boxID 5 but differ in order and vipOpen.
    LoadTables(
        {{"FunctionTemplateVO", "FunctionID,TypeID,statusID,pictureID\n9,55,5,vip\n151,2,6,week\n"},
         {"GiftsTemplateVO",
          "ID,TypeID,statusID,openCondition,Limit,vipExp,itemType1,itemNum1,itemType3,itemNum3\n"
          "1,9,7,3,1,60,1,10,2,5\n2,9,7,4,1,0,0,0,0,0\n3,2,8,0,2,30,0,0,0,0\n4,2,99,0,1,0,0,0,0,0\n"},
         {"ChargeTemplateVO", "ID,chargeRmb,statusID,getVIPExp\n1,6,8,60\n"},
         {"ChargeStatusTemplateVO", "ID\n8\n"},
         {"GiftBagBoxTemplateVO",
          "ID,boxID,itemType,itemId,item,order,vipOpen,openCondition\n1,5,3,30,1,2,0,1\n2,5,3,31,2,1,0,1\n"
          "3,5,3,32,1,0,6,1\n"}});
    StandInFor({kLimitPanel});
    Announce({});
    // SendGifts needs this activity to be listed before it can give it items. A log-out removes
    // it, so a test that loads another role has to repeat the call.
    ResidentActivities::UpdateResidentOperationActivityData(9, 0);
  }

  // Both answer types used here have the same fields, so one body serves them. The activity is the
  // server's own number, 55 for type 9 and 2 for type 151, and not the type that ProgressOf takes.
  template <class Answer = GC_Resident_Activity_Msg>
  void SendGifts(int32_t activity, const std::vector<Gift>& gifts) {
    Receive<Answer>([&](auto& answer) {
      answer.activityId = activity;
      for (const Gift& gift : gifts) {
        ActivityGiftbean& sent = Append(answer.activityGiftBeanList);
        sent.id = gift.id;
        sent.status = gift.status;
        sent.getBugTimes = gift.bought;
        sent.surplusTime = gift.end;
      }
    });
  }
  // The type must be listed already, since the result of the lookup is dereferenced directly.
  static Texts ProgressOf(int32_t type) {
    Texts texts;
    for (const auto& item : ListedActivities::GetActivityByTYpe(type)->Items())
      texts.push_back(item->progress);
    return texts;
  }
  // The key is 12 and the limit 3 in each call, so a bought count of 3 means sold out.
  void SendOperatorGift(int32_t bought, int64_t end) {
    Receive<GC_Show_Activity_Gift_Msg>([=](auto& gift) {
      gift.giftKey = 12;
      gift.limitNum = 3;
      gift.buyNum = bought;
      gift.endTime = end;
      // A background that cannot be read as a number must not keep the gift from being stored.
      gift.giftBgd = "no number";
    });
  }

  static inline const std::string kLimitPanel = "City/LimitActivityPanel";
  Pending server;
};

TEST_F(ActivityOffersTest, TheResidentInfoListsFunctionsOpensTheCentreAndAsksForGifts) {
  StandInFor({"City/OperationActivity"});
  // This gift is stored before the resident info arrives. The info names its key 12 again, and the
  // test ends with the stored gift gone and a new request for it sent.
  SendOperatorGift(0, 1);
  ResidentActivities::RequestOperationActivityStaticData();
  ResidentActivities::OpenActivityPanel();
  // Drops the requests of the two calls above, so that the later check sees just those which the
  // info answer causes.
  server.Take();
  Receive<GC_Resident_Info_Msg>([](auto& answer) {
    *answer.functionIdList = {9, 777, 151};
    *answer.endTime = {500, 600};
    *answer.giftKeyList = {12};
  });
  while (context.data.HasDeliveries()) context.data.Update();
  // Three functions meet two end times: 777 has no row in the function table and 151 has no end
  // time at its place. Neither is listed, and 9 keeps the first time, 500.
  EXPECT_THAT(ListedActivities::GetAllActivityType(), ElementsAre(9));
  EXPECT_EQ(ListedActivities::GetActivityByTYpe(9)->activityListData->endTime, 500);
  EXPECT_THAT(TakeOpened(), ElementsAre("City/OperationActivity"));
  EXPECT_THAT(server.Take(), ElementsAre("CG_Resident_Activity", "CG_Show_Activity_Gift"));
  EXPECT_THAT(ActivityStore::State().giftBagDataByGM, IsEmpty());
}

TEST_F(ActivityOffersTest, GiftsBecomeItems) {
  // Five gifts go in and three items come out: 88 has no row, and gift 4 is left out too. The
  // items do not keep the order of the answer, where gift 2 came first and gift 1 last.
  SendGifts(55, {{2, 0, 0, 20}, {3, 1, 2, 30}, {88}, {4, 2}, {1, 0, 0, 10}});
  // First how many were bought, the limit, the VIP points and the end; last the gift's id and its condition.
  EXPECT_THAT(ProgressOf(9), ElementsAre("0#1#60#10#0#0#1#3", "2#2#30#30#0#0#3#0", "0#1#0#20#0#0#2#4"));
  const ActivityItemBean& first = *ListedActivities::GetActivityByTYpe(9)->Items().front();
  // The jump target is the statusID of the gift's row, written as text. The row fills reward
  // columns 1 and 3 and has no column 2, and the gap must not end the reading of rewards.
  EXPECT_EQ(first.jumpTo, "7");
  EXPECT_EQ(first.itemRewardList->size(), 2u);
  EXPECT_EQ(TakeDot("OperationActivity9"), 0) << "one is sold out, which is nothing to collect";

  ResidentActivities::UpdateResidentOperationActivityData(151, 0);
  SendGifts<GC_ResetCopy_ActivityInfo_Msg>(2, {{4}, {88}, {3, 2, 1}});
  // One of two is bought, for 30 VIP points, and the id is 3. At the end stand the 60 points of
  // the charge row that shares statusID 8 and the picture of function 151.
  EXPECT_THAT(ProgressOf(151), ElementsAre(testing::MatchesRegex("1#2#30#3#2#.+#60#week")));
  EXPECT_EQ(ListedActivities::GetActivityByTYpe(151)->activityListData->param, "0##0#0#0#0");
  EXPECT_EQ(TakeDot("OperationActivity151"), kUnpublished);
}

TEST_F(ActivityOffersTest, AGiftPopsUpOnceForEachHigherCondition) {
  // This panel does not hold a pop-up back, whereas HeroComposeUIPanel further down does until it
  // closes.
  Open("City/FbWaveDetailPanel");
  // The same gift comes twice. The first time its condition 3 is new and the panel opens; the
  // second time that condition has been met already and nothing opens.
  for (const Texts& expected : {Texts{kLimitPanel}, Texts{}}) {
    SendGifts(55, {{1}});
    EXPECT_EQ(TakeOpened(), expected);
  }
  Open("City/HeroComposeUIPanel");
  // Gift 2 has condition 4, above the 3 met so far, so it is due to pop up. It waits for the open
  // panel to close and is not lost.
  SendGifts(55, {{1}, {2}});
  EXPECT_THAT(TakeOpened(), IsEmpty());
  Close("City/HeroComposeUIPanel");
  EXPECT_THAT(TakeOpened(), ElementsAre(kLimitPanel));
}

TEST_F(ActivityOffersTest, APendingGiftOpensAfterRecruitingOrWhereThereIsRoom) {
  Open("City/RecruitUIpanel");
  SendGifts(55, {{1}});
  EXPECT_THAT(TakeOpened(), IsEmpty());
  Close("City/RecruitUIpanel");
  EXPECT_THAT(TakeOpened(), ElementsAre(kLimitPanel));
  // The pop-up also leaves behind which offer the panel shall select, here statusID 7 from the row
  // of gift 1.
  EXPECT_EQ(LimitedOffers::TakeSelected(), 7);

  SendGifts(55, {{2}});
  SendGifts(55, {{1}});  // known, so the other one still waits
  EXPECT_THAT(TakeOpened(), IsEmpty());
  Receive<GC_Update_Role_Msg>([](auto& answer) { answer.roleInfoBean->vipLv = 4; });
  EXPECT_THAT(TakeOpened(), IsEmpty()) << "nobody who has just bought something is offered more";
  // Besides the closing of a screen, this call is the other way to release a waiting gift. It uses
  // the gift up, so the second call below opens nothing.
  PopUpWaitingGift();
  EXPECT_THAT(TakeOpened(), ElementsAre(kLimitPanel));
  PopUpWaitingGift();
  EXPECT_THAT(TakeOpened(), IsEmpty()) << "it has popped up";
}

TEST_F(ActivityOffersTest, AnOperatorsGiftPopsUntilShownAndGoesWhenSoldOut) {
  SendOperatorGift(2, 500);
  // What has been shown is saved as a list of entries made of key and end time, here 12-500. A
  // text that breaks off after 12-5 does not count as that entry, and the stray 7 in the last case
  // does not hide the entry next to it.
  for (const auto& [shown, pops] : {std::pair("", true), {"[\"12-5", true}, {"[7,\"12-500\"]", false}}) {
    PlayerPreferEntries::SetString("GMGIFTPOP", shown);
    EXPECT_EQ(IsPopGmGift(), pops) << shown;
  }
  // The new end time makes the entry 12-600, which is not saved, so the gift pops again. It
  // replaces the stored gift with the same key, which is why the size stays 1.
  SendOperatorGift(2, 600);
  EXPECT_TRUE(IsPopGmGift());
  EXPECT_EQ(ActivityStore::State().giftBagDataByGM.size(), 1u);
  SendOperatorGift(3, 600);
  EXPECT_THAT(ActivityStore::State().giftBagDataByGM, IsEmpty());
}

TEST_F(ActivityOffersTest, ACycleEndsWhenEveryRequestHasEndedInAnyWay) {
  int calls = 0;
  const Callback<> caller = [&] { ++calls; };
  // One offer is resident and one announced, so each call below sends two requests, one of each
  // kind.
  Announce({{55, 440, 99}});  // the same number as the resident one
  LimitedOffers::RequestLimitActivityData(caller);
  LimitedOffers::RequestLimitActivityData(caller);
  ASSERT_THAT(server.Take(), ElementsAre("CG_Resident_Activity", "CG_Show_ActivityDetail",
                                         "CG_Resident_Activity", "CG_Show_ActivityDetail"));
  server.outcomes[0]({RequestEnd::Done});
  EXPECT_EQ(calls, 0);
  // A refusal counts as an end just as a success does; otherwise one refused request would keep
  // the caller waiting.
  server.outcomes[1]({RequestEnd::Refused});
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(TakePublished(EmDataType::OperationNewActivity));
  // This ends the first two requests a second time and the other two for the first time. The
  // caller has had its call and must not get another, although it asked twice.
  server.EndAll();
  EXPECT_EQ(calls, 1);

  LimitedOffers::RequestLimitActivityData(caller);
  // The log-out comes while both requests are pending. Their late ends must neither reach the
  // caller nor publish anything for a role that is gone.
  LogOut();
  server.EndAll();
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(TakePublished(EmDataType::OperationNewActivity));
  server.Take();
  LimitedOffers::RequestLimitActivityData(caller);
  EXPECT_EQ(calls, 2) << "without offers it ends at once";
  EXPECT_THAT(server.Take(), IsEmpty());
}

TEST_F(ActivityOffersTest, OnlyANewGiftOrKindBringsTheMarkBack) {
  // Plays one whole cycle: the mark is cleared, requests go out, answers arrive while these are
  // pending, and then the requests end. A result of -1 means that no mark came back; it cannot be
  // 0, because 0 is itself a possible target, as the first case shows.
  const auto target_after = [&](auto answers) {
    ActivityStore::State().hasNewOffer = false;
    LimitedOffers::RequestLimitActivityData();
    answers();
    server.EndAll();
    // Set after each cycle, so that just the first one runs as if the player had never looked.
    // From then on the mark depends on what is new.
    PlayerPreferEntries::FisrtLimitActivityNew.Set(true);
    return ActivityStore::State().hasNewOffer ? ActivityStore::State().offerToSelect : -1;
  };
  EXPECT_EQ(target_after([&] { SendGifts(55, {{1}}); }), 0) << "never looked at";
  EXPECT_EQ(target_after([&] { SendGifts(55, {{1}}); }), -1);
  // Gift 3 is new while gift 1 is known, so the target is the statusID of gift 3.
  EXPECT_EQ(target_after([&] { SendGifts(55, {{1}, {3}}); }), 8);
  Announce({{6, 440}});
  // Here the kind 440 is new. The target 41 comes from the last text of its detail.
  EXPECT_EQ(target_after([&] { SendDetail(6, {{"0#1", 0, "41"}}); }), 41);
  EXPECT_EQ(target_after([] {}), -1);
}

TEST_F(ActivityOffersTest, TheCountDownIsThatOfTheFirstBuyableOfferToEnd) {
  // One bought of a limit of one is sold out, so there is no offer to count down, although the end
  // time lies ahead.
  SendGifts(55, {{1, 0, 1}});
  EXPECT_EQ(LimitedOffers::GetLimitActivityLessTime(), 0);
  EXPECT_FALSE(LimitedOffers::HasLimitActivity());
  // Gift 1 has already ended and is passed over. Gift 3 has one bought of two, so it can still be
  // bought and ends first.
  SendGifts(55, {{1, 0, 0, kNow - 5}, {2, 0, 0, kNow + 9000}, {3, 0, 1, kNow + 4000}});
  Announce({{6, 440}});
  SendDetail(6, {{"0#1"}});
  // The ends lie 4000, 9000 and 60'000 after kNow. As each pass moves the clock to the end just
  // reached, the next values are 9000 - 4000 = 5000 and 60'000 - 9000 = 51'000.
  for (const int64_t left : {4000, 5000, 51'000}) {
    EXPECT_EQ(LimitedOffers::GetLimitActivityLessTime(), left);
    EXPECT_TRUE(LimitedOffers::HasLimitActivity());
    Pass(left);
  }
  EXPECT_FALSE(LimitedOffers::HasLimitActivity());
}

TEST_F(ActivityOffersTest, LevelOffersOpenTheirPanelsAndRunOut) {
  StandInFor({"City/OperationLevelRecommendedPanel", "City/OperationLevelPreferentialPanel"});
  // Three updates arrive, the last two alike, and yet the recommended panel opens once.
  for (const uint8_t state : {2, 3, 3})
    Receive<GC_Update_Level_Recommend_Msg>([=](auto& answer) { answer.lvRecommend = state; });
  Frames(1);
  const auto reach_level = [this] {
    Receive<GC_Show_Recommend_Preferential_Msg>([](auto& answer) { answer.lvPreferential = 1; });
  };
  reach_level();
  Receive<GC_Show_Level_Preferential_Msg>(
      [](auto& answer) { answer.preferentialTime = Deadline::In(60'000); });
  EXPECT_THAT(TakeOpened(),
              ElementsAre("City/OperationLevelRecommendedPanel", "City/OperationLevelPreferentialPanel"));
  Pass(10'000);
  EXPECT_EQ(ActivityStore::State().preferentialTime.Left(), 50'000);
  // A claimed level is closed by itself; level 40 of the same offer stays available.
  Receive<GC_Reward_Level_Preferential_Msg>([](auto& answer) { answer.lvPreferential->lv = 30; });
  EXPECT_FALSE(LevelOffers::IsLevelPreferentialItemAvaliable(30));
  EXPECT_TRUE(LevelOffers::IsLevelPreferentialItemAvaliable(40));
  // Just 50'000 were left, so this runs past the end and closes the whole offer. Reaching a level
  // opens it again.
  Pass(60'000);
  EXPECT_FALSE(LevelOffers::IsPreferentialOpen());
  reach_level();
  EXPECT_TRUE(LevelOffers::IsPreferentialOpen()) << "the next one has others";
}

TEST_F(ActivityOffersTest, TheLevelRedPacketGoesToItsOpenPanelOrLightsDots) {
  struct Screen : CashRedPacketScreen {
    void ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>&) override { ++shown; }
    int shown = 0;
  } screen;
  auto slot = ScreenSlot<CashRedPacketScreen>::Fill(screen);
  for (const int32_t dot : {kUnpublished, 1}) {
    Receive<GC_FeeLv_Info_Msg>([](auto& answer) { answer.isOpen = 1; });
    EXPECT_EQ(TakeDot("OperationActivity2605"), dot);
    // Emptied after the first pass, so the second answer finds no open panel and lights the dot
    // instead. The screen has therefore been shown the packet once at the end.
    slot = nullptr;
  }
  EXPECT_EQ(screen.shown, 1);
}

TEST_F(ActivityOffersTest, TheStageGiftIsFinishedWithItsHighestGift) {
  const auto finished = [&](std::vector<int32_t> ids, int32_t current) {
    Receive<GC_Show_SeckillGift_Detail_Msg>([&](auto& answer) {
      answer.activityItemId = current;
      answer.isGet = 1;
      for (const int32_t id : ids) Append(answer.seckillGifList).id = id;
    });
    return LevelOffers::IsStageGiftFinished();
  };
  EXPECT_FALSE(LevelOffers::FindStageGift(5));
  EXPECT_FALSE(finished({}, 0));
  // Highest means by id and not by place: 3 comes last in the answer but does not finish the stage
  // gift, while 9 from the middle does.
  EXPECT_FALSE(finished({5, 9, 3}, 3));
  EXPECT_TRUE(finished({5, 9, 3}, 9));
  // In the order of ids the gifts are 3, 5, 9, so 5 has index 1, although the answer put it first.
  EXPECT_EQ(LevelOffers::PlaceOfStageGift(5), 1);
  EXPECT_FALSE(TakePublished(EmDataType::OperationShowStageGift));
}

TEST_F(ActivityOffersTest, AnAwardWithoutItsOfferChangesAndPublishesNothing) {
  // Tells whether the award was published. It is refused before any list is stored and for an id
  // that the list lacks; the known id 4 goes through and has its rewardstate set.
  const auto claim = [&](int32_t id) {
    Receive<GC_RoyalTreasure_GetReward_ILR_Msg>([=](auto& answer) { answer.activityItemId = id; });
    return TakePublished(EmDataType::ZiriGiftReward);
  };
  Receive<GC_ThunderGod_Update_Item_Msg>([](auto&) {});
  EXPECT_FALSE(TakePublished(EmDataType::VadiPowerActivityAward));
  EXPECT_FALSE(claim(4));
  Receive<GC_RoyalTreasure_Show_ILR_Msg>(
      [](auto& answer) { Append(answer.royalTreasureDataList).activityItemId = 4; });
  EXPECT_FALSE(claim(5));
  EXPECT_TRUE(claim(4));
  EXPECT_EQ(ActivityStore::State().ziriGiftData->royalTreasureDataList->front()->rewardstate, 1);
}

TEST_F(ActivityOffersTest, ARecruitUpFrameShowsOnceForEachActivity) {
  Announce({{1, 363}, {2, 490}});
  EXPECT_FALSE(GiftOffers::OpenPantheonRecruitUp()) << "it has no detail";
  SendDetail(1, {{"1001_abc"}});
  const auto hero = GiftOffers::OpenRecruitUp()->front();
  // The text 1001_abc is cut at the underscore into the item's id and its extra parameter.
  EXPECT_EQ(std::tuple(hero->itemType, hero->itemId, hero->comParam), std::tuple(11, 1001, "abc"));
  std::vector<bool> shown;
  // The second 1 repeats an activity that is already on, so no frame is shown. The 0 shows none
  // either, but after it the next 1 counts as a new beginning.
  for (const int32_t operation : {1, 1, 0, 1}) {
    Announce({{1, 363, 0, operation}});
    shown.push_back(GiftOffers::TakeHeroRecruitUpFrame());
  }
  EXPECT_THAT(shown, ElementsAre(true, false, false, true));
}

TEST_F(ActivityOffersTest, CustomBagsTakeSavedPicksUntilANewActivityBegins) {
  OpenFunctions({EmFunctionID::Hero});
  const auto slots_of_bag = [&](int32_t state) {
    Receive<GC_CustomizedGiftDetail_Msg>([=](auto& answer) {
      CustomizedGiftItemBean& bag = Append(answer.giftItemList);
      bag.activityItemId = 7;
      bag.rewardState = state;
      Append(bag.giftPosList).pos = 1;
      CustomizedGiftPosBean& open = Append(bag.giftPosList);
      open.pos = 2;
      open.boxId = 5;
    });
    return ActivityStore::State().CoustomGiftBagList.front()->GiftBagAwardList;
  };
  // The key 702 is bag 7 times 100 plus position 2, and the value 1 is the ID of the picked box
  // row, whose itemId is the 30 expected below.
  PlayerPreferEntries::CoustomGiftBagAward.Set(702, 1);
  PlayerPreferEntries::CoustomGiftBagID.Set("701|702");
  ActivityStore::State().CacheCoustomGiftItemID = 7;
  const auto slots = slots_of_bag(1);
  EXPECT_TRUE(slots[0]->HaveAwardData);
  EXPECT_EQ(slots[1]->rewardData->rewardId, 30);
  // Row 3 asks for vipOpen 6 and is left out. The other two are sorted by their order column,
  // which puts row 2 with order 1 before row 1 with order 2.
  ASSERT_EQ(slots[1]->allGiftBagBoxList.size(), 2u);
  EXPECT_EQ(slots[1]->allGiftBagBoxList.front()->ID, 2);
  // No box has the ID 99, so the pick is ignored and the earlier one, row 1, stays.
  slots[1]->Pick(99);
  EXPECT_EQ(slots[1]->GetGiftBagBoxTemplateID(), 1);
  EXPECT_EQ(ActivityStore::State().CacheCoustomGiftItemID, 7);

  // Once this activity is announced, the saved pick no longer fills position 2 and the cached bag
  // is reset to 0.
  Announce({{3, 461}});
  EXPECT_FALSE(slots_of_bag(2)[1]->HaveAwardData);
  EXPECT_EQ(ActivityStore::State().CacheCoustomGiftItemID, 0);
}

TEST_F(ActivityOffersTest, ShareTasksThatAreFurthestOnComeFirstAndClaimedOnesLast) {
  Receive<GC_Get_ShareList_Msg>([](auto& answer) {
    for (const auto& [id, status] : {std::pair(4, 3), {3, 0}, {2, 2}, {1, 0}}) {
      Share& task = Append(answer.shareList);
      task.shareid = id;
      task.status = status;
    }
  });
  // Task 3 moves from status 0 to 1, and the list has to be sorted again after a single update.
  // The statuses then run 2, 1, 0 and at the end 3, which is the claimed one and not the furthest.
  Receive<GC_Update_Share_Msg>([](auto& answer) {
    answer.share->shareid = 3;
    answer.share->status = 1;
  });
  std::vector<int32_t> ids;
  for (const auto& task : ShareDataCenter::State().shareList) ids.push_back(task->shareid);
  EXPECT_THAT(ids, ElementsAre(2, 3, 1, 4));
  // The list gives up its task when it is read, so the same prompt is not returned by the second
  // call.
  EXPECT_EQ(ShareDataCenter::GetSharePromptList().size(), 1u);
  EXPECT_THAT(ShareDataCenter::GetSharePromptList(), IsEmpty());
}

TEST_F(ActivityOffersTest, TheNextRoleMeetsNoOfferAndNoPopUpOfTheLast) {
  Open("City/RecruitUIpanel");
  SendGifts(55, {{1}});
  SendOperatorGift(0, 1);
  // The gift still waits behind the recruiting screen at this moment. Closing that screen later,
  // under role 2, must not release it.
  LogOut();
  LoadRole(2);
  EXPECT_THAT(ListedActivities::GetAllActivityType(), IsEmpty());
  EXPECT_FALSE(IsPopGmGift());
  Close("City/RecruitUIpanel");
  EXPECT_THAT(TakeOpened(), IsEmpty());
  const auto pops_up_for = [&](int64_t role) {
    LogOut();
    LoadRole(role);
    ResidentActivities::UpdateResidentOperationActivityData(9, 0);
    SendGifts(55, {{1}});
    PopUpWaitingGift();
    return !TakeOpened().empty();
  };
  EXPECT_TRUE(pops_up_for(2)) << "the gift is new to this role";
  // The gift's panel never opened for role 1, as the log-out came first. It still counts as met,
  // because its condition is remembered for the role when the gift arrives and not when the panel
  // opens.
  EXPECT_FALSE(pops_up_for(1)) << "who has met it at an earlier login";
}

}  // namespace
}  // namespace game
