/*
 * Drives the plane war store with server answers and checks its entrance, fight conditions, parts,
 * talents, shop, ranking, matching and crew. The fixture lists an open activity and a single plane
 * whose rows supply the limits used below. Main brings the base record and Ship the parts and
 * talent that build on it, so tests that need both call them in that order. Requests and tips are
 * collected on the way, and Take empties them, so each check sees just what happened since the
 * last one.
 */
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/items/item_entry.h"
#include "data/items/owned.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/pvp/fight.h"
#include "data/role/functions.h"
#include "data_types/PlaneWarMatchReceiveMsg.h"
#include "data_types/PlaneWarMatchResult.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A feedback that ends the wait for a match without telling the main screen anything.
constexpr int32_t kNoPilotYet = -2261;
constexpr int32_t kGun = static_cast<int32_t>(PlaneEquipmentType::MAIN_GUN);

struct PlaneWarTest : ClubStores {
  using War = PlaneWarDataCenter;
  using Part = PlaneEquipmentData;
  static constexpr int64_t kNobody = CommonFormation::kEmptySlot;

  PlaneWarTest() {
    Tables(
        {{"airShipConsTemplateVO",
          "id,physicalMax,physicalTime,coolingTime,heroNum,mainGunTypeId\n1,10,600,50,3,\"5,6,5\"\n"},
         {"airShipLvlTemplateVO", "id,mainGunNum\n1,2\n2,3\n"},
         {"airShipArmsTemplateVO", "id,armsType,armsSubtype\n11,1,5\n12,1,5\n13,1,5\n14,1,6\n"},
         {"airShipTalentLvlTemplateVO", "id,pro1,value1,show1,pro2,value2\n1,1,1250,1,2,7\n2,1,1500,1,2,9\n"},
         {"airShipshopTemplateVO",
          "id,shopType,limitedQuantity,commodityId,priceityType,priceityNum\n1,33,5,14,75,30\n2,34,5,11,75,"
          "1\n"}});
    OpenFunction(EmFunctionID::PlaneWar);
    Activity("0|3600|5000", 1'000'000);
  }
  static void Activity(std::string param, int64_t end) {
    auto& entry = ListActivity(ActivityType::PlaneWarActivity, 0);
    entry.param = param;
    entry.endTime = end;
  }
  // The plane id is set before fill runs, so a test adds only the fields that it is about.
  void Main(const std::function<void(GC_Show_CrossPlane_Info_Msg&)>& fill = [](auto&) {}) {
    Receive<GC_Show_CrossPlane_Info_Msg>([&](auto& answer) {
      answer.planeId = 1;
      fill(answer);
    });
  }
  // Part 13 is fitted in the first slot and part 12 is spare.
  void Ship(int32_t planeId = 1) {
    Receive<GC_CrossPlane_Host_Msg>([=](auto& answer) {
      answer.planeId = planeId;
      for (const int32_t id : {12, 13}) Add(answer.rewardDataList).rewardId = id;
      auto& part = Add(answer.crossPlanePartList);
      part.partId = 13;
      part.partSeat = 1;
      part.type = kGun;
      part.sonType = 5;
      Add(answer.crossPlaneTalentList).talentId = 1;
    });
  }
  static std::vector<int64_t> Crew(FormationEditType edit, int64_t key = 0) {
    return Column(War::UpdateFormations(edit, key), &ItemInfo::heroKey);
  }
};

TEST_F(PlaneWarTest, TheActivitysParameterDecidesTheEntrance) {
  // The first two rows differ by one in their end time: 13,600 still meets the 3600 of the
  // parameter and 13,599 does not, which closes the activity. Entrance and usability are separate
  // answers: a parameter with too few fields gives NONE and is still usable, while "3|0|0" gives
  // NONE and is not.
  const std::tuple<const char*, int64_t, EnterType, bool> cases[] = {
      {"0|3600|0", 13'600, EnterType::TIME_SPACE, true}, {"0|3600|0", 13'599, EnterType::END, false},
      {"1|x|0", 10'000, EnterType::ANNIVERSARY, true},   {"2|0|0", 20'000, EnterType::NONE, true},
      {"3|0|0", 20'000, EnterType::NONE, false},         {"1|0", 0, EnterType::NONE, true}};
  for (const auto& [param, end, entrance, usable] : cases) {
    Activity(param, end);
    EXPECT_EQ(War::GetActivityShowEnter(), entrance) << param;
    // The constructor has opened the function, so a false here comes from the entrance alone.
    EXPECT_EQ(MUtils::HasData(EmFunctionID::PlaneWar), entrance == EnterType::TIME_SPACE) << param;
    EXPECT_EQ(War::CheckActivityOpen(), usable) << param;
    EXPECT_EQ(messages.Take(), usable ? Names{} : Names{"tip airShip62"}) << param;
  }
  ActivityStore::State().activityList.clear();
  EXPECT_FALSE(War::CheckActivityOpen());
}

TEST_F(PlaneWarTest, FightsWaitForTheSettlementAndTheCoolDown) {
  // The last fight at 9950 plus a coolingTime of 50 allows the next at exactly 10,000. From a
  // midnight of 20,000 the settlement refuses both 20,000 and 320,000, ends included. With
  // midnight at 5000 no settlement holds, although 10,000 is just as close to it.
  const std::tuple<int64_t, int64_t, Names> cases[] = {{5000, 10'000, {}},
                                                       {5000, 9999, {"tip airShip126"}},
                                                       {20'000, 20'000, {"tip cross_plane_settlement"}},
                                                       {20'000, 320'000, {"tip cross_plane_settlement"}},
                                                       {20'000, 320'001, {}}};
  for (const auto& [midnight, now, told] : cases) {
    Main([midnight = midnight](auto& answer) {
      answer.curZeroTime = midnight;
      answer.lastFightTime = 9950;
    });
    SetServerNow(now);
    EXPECT_EQ(War::IsCanFight(), told.empty()) << now;
    EXPECT_EQ(messages.Take(), told) << now;
  }
}

TEST_F(PlaneWarTest, PatchesNeedTheirBaseRecord) {
  const auto patch = [&] {
    Receive<GC_Buy_physical_Msg>([](auto& answer) { answer.physical = 10; });
    Receive<GC_CrossPlane_UpStar_Msg>([](auto& answer) {
      answer.planeId = 2;
      answer.planeStarNum = 8;
    });
    return std::pair(War::State().physicalResetTime, War::State().planeData.planeId);
  };
  EXPECT_EQ(patch(), (std::pair<int64_t, int32_t>(0, 0)));
  Main([](auto& answer) { answer.lastPhysicalTime = 100; });
  // The last point of stamina at 100 plus a physicalTime of 600. Once physical reaches
  // physicalMax, 10, nothing is left to wait for and the time becomes -1.
  EXPECT_EQ(War::State().physicalResetTime, 700);
  Ship(2);
  // Ship(2) describes another plane than the one Main named, so it is no base for the star patch
  // and the id stays 1.
  EXPECT_EQ(patch(), (std::pair<int64_t, int32_t>(-1, 1)));
  Ship();
  EXPECT_EQ(patch(), (std::pair<int64_t, int32_t>(-1, 2)));
  EXPECT_EQ(OwnedCount(EItemType::PlaneWarUpstarMat, 0), 8);
  LogOut();
  EXPECT_EQ(patch(), (std::pair<int64_t, int32_t>(0, 0)));
}

TEST_F(PlaneWarTest, SlotsAndCatalogueTellFittedSpareAndMissingParts) {
  Main();
  Ship();
  const auto slots = War::State().planeData.GetEquipmentByType(kGun, 4);
  // Level 1 opens two gun slots, so the second is empty and the third locked. The fourth lies
  // beyond the three entries of mainGunTypeId, which is why its group is 0.
  EXPECT_THAT(Column(slots, &Part::equipmentId),
              ElementsAre(13, Part::kEmptySlot, Part::kLockedSlot, Part::kLockedSlot));
  EXPECT_THAT(Column(slots, &Part::equipmentGroup), ElementsAre(5, 6, 5, 0));
  // Fitted comes first, then spare, then missing. Part 14 is left out because its subtype is 6 and
  // the first slot takes 5.
  EXPECT_THAT(Column(War::GetEquipmentByType(kGun, 0), &Part::equipmentId), ElementsAre(13, 12, 11));
  EXPECT_TRUE(War::HasSparePart(kGun, 5));
  EXPECT_FALSE(War::HasSparePart(kGun, 6));
  // Positions count from 1 within "5,6,5"; a type without such a list gives 1.
  EXPECT_EQ(War::GetEquipmentGroupIndex(kGun, 6), 2);
  EXPECT_EQ(War::GetEquipmentGroupIndex(2, 6), 1);
  // The answer lists no fitted parts, so part 13 leaves its slot and reads as spare like part 12.
  Receive<GC_CrossPlane_Equip_Part_Msg>([](auto& answer) { answer.type = 2; });
  EXPECT_THAT(Column(War::State().allEquipment, &Part::equipmentStatus),
              ElementsAre(Part::kNotOwned, Part::kSpare, Part::kSpare, Part::kNotOwned));
  EXPECT_THAT(messages.Take(), ElementsAre("tip airShip56"));
}

TEST_F(PlaneWarTest, ATalentReadsAsItIsOrWithAHigherLevel) {
  Main();
  Ship();
  const PlaneTalentData& talent = *War::State().planeData.talentDatas.at(0);
  EXPECT_THAT(talent.TalentDataToString(1), ElementsAre("propertyName1 12.5%", "propertyName2 7"));
  // The gain is the difference between the rows, 1500 - 1250, and levels without a row give empty
  // texts instead of failing.
  EXPECT_EQ(talent.TalentDataToString(2)[0], "propertyName1 12.5% [6cfaff]+2.5%[-]");
  for (const int32_t level : {0, 3}) EXPECT_THAT(talent.TalentDataToString(level), ElementsAre("", ""));
}

TEST_F(PlaneWarTest, GoodsAreBoughtByTheirShopIdAndABoughtPartIsSpare) {
  Main();
  Ship();
  Receive<GC_Show_CrossPlane_Shop_Msg>([](auto& answer) {
    answer.planeCoin = 40;
    for (const auto& values : {std::pair(1, 1), {9, 0}, {2, 7}}) {
      auto& entry = Add(answer.crossPlaneShopList);
      std::tie(entry.shopId, entry.buyNum) = values;
    }
  });
  // Shop id 9 has no row and is dropped. What remains is limitedQuantity less buyNum, not below
  // zero: 5 - 1 is 4, and 5 - 7 becomes 0.
  EXPECT_THAT(Column(War::State().shopDatas, &ShopData::num), ElementsAre(4, 0));
  const auto goods = War::GetShopDataByType(33).at(0);
  goods->Buy(1);
  ASSERT_THAT(requests.Take(), ElementsAre("CG_CrossPlane_Buy_Item"));
  EXPECT_THAT(LastRequest<int32_t>(), ElementsAre(1));
  // The plain item goes first, since once part 14 is owned it stays spare. Both carry the id 14,
  // so only the kind can tell them apart.
  for (const auto& [kind, is_part] :
       {std::pair(EItemType::NormalItem, false), {EItemType::PlaneWarEquipment, true}}) {
    Receive<GC_CrossPlane_Buy_Item_Msg>([kind = static_cast<int32_t>(kind)](auto& answer) {
      answer.planeCoin = 10;
      answer.rewardData->rewardKind = kind;
      answer.rewardData->rewardId = 14;
      answer.crossPlaneShopList->shopId = 1;
      answer.crossPlaneShopList->buyNum = 2;
    });
    EXPECT_EQ(War::HasSparePart(kGun, 6), is_part);
  }
  // The pointer was taken before the purchase, so the store has to change the entry in place.
  EXPECT_EQ(goods->num, 3);
  War::BuildPartList();
  EXPECT_TRUE(War::HasSparePart(kGun, 6));
  // 10 coins do not cover the price of 30, so no request goes out.
  goods->Buy(1);
  EXPECT_THAT(requests.Take(), IsEmpty());
}

TEST_F(PlaneWarTest, TheLastOfTheHighestBandsIsOpenEnded) {
  const auto ranking = MakeShared<GC_Show_CrossPlane_Rank_Msg>();
  for (const int32_t end : {100, 300, 300, 200}) Add(ranking->dailyRewardList).endScore = end;
  War::UpdateRewardRankInfo(ranking);
  // Two bands end at the top score, 300; only the later one turns into -1, wherever it stands in
  // the list.
  EXPECT_THAT(Column(*ranking->dailyRewardList, &CrossPlaneRewardNData::endScore),
              ElementsAre(100, 300, -1, 200));
}

TEST_F(PlaneWarTest, AMatchTellsTheMainScreenHowItEnded) {
  // The payloads are numbers of PlaneWarMatch; "-" stands for none.
  for (const auto& [feedback, waiting, payload] : {std::tuple(kSuccess, true, "0"),
                                                   {kSuccess, false, "-"},
                                                   {kNoPilotYet, true, "-"},
                                                   {-1, false, "3"}}) {
    // Success is published only while a match is being waited for, but the failure -1 is published
    // without it.
    War::State().IsClickMatch = waiting;
    const auto receive = [&, feedback = feedback] {
      Receive<GC_CrossPlane_Fight_Msg>([=](auto& answer) { answer.feedback = feedback; });
    };
    EXPECT_EQ(PublishedBy(EmDataType::PlaneWarMatchResult, receive), payload) << feedback;
  }
  War::State().IsClickMatch = true;
  PrepareFight({.pvpType = EmPVPType::Airfight});
  EXPECT_EQ(PublishedBy(EmDataType::PlaneWarMatchReceiveMsg, [&] { Receive<GC_PVP_Battle_Msg>(); }), "1");
  EXPECT_TRUE(War::State().AirfightPVPMsg);
}

TEST_F(PlaneWarTest, TheLineUpIsStoredOnlyOnceTheServerHasTakenIt) {
  using enum FormationEditType;
  const Bean on_trial = Hero(3, 30);
  on_trial->isTrial = 1;
  ReceiveHeroes({Hero(1, 10), Hero(2, 20), on_trial, Hero(4, 10)});
  // Key 99 belongs to no hero and key 2 stands in a fourth place, past the heroNum of 3, so INIT
  // keeps hero 1 alone.
  CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::PlaneWarFightFormationTag),
                           std::vector<int64_t>{1, 99, kNobody, 2});
  Receive<GC_CrossPlane_Battle_Msg>();  // that nobody asked for
  requests.Take();

  EXPECT_THAT(Crew(INIT), ElementsAre(1, 0, 0));
  EXPECT_THAT(Crew(DELETE, 1), ElementsAre(0, 0, 0));
  War::SaveFormationToServer();
  Crew(ADD, 3);
  War::SaveFormationToServer();
  Crew(ADD, 1);
  Crew(ADD, 2);
  EXPECT_THAT(Crew(ADD, 4), ElementsAre(3, 1, 2));
  // An empty crew, a crew with only the hero on trial, and adding hero 4 to three filled seats
  // each give their own tip.
  EXPECT_THAT(messages.Take(), ElementsAre("tip airShip48", "tip airShip47", "tip airShip45"));
  Crew(DELETE, 1);
  // Heroes in the crew are sorted to the front; by key the marks would read 0, 1, 1, 0.
  EXPECT_THAT(Column(War::State().selfHeroDatas, &ItemInfo::isOnFormation), ElementsAre(1, 1, 0, 0));
  War::SaveFormationToServer();
  // The seat that hero 1 left is sent as kNobody, not as the 0 that Crew shows, and the others
  // keep their places.
  EXPECT_THAT((LastRequest<int32_t, int32_t, int64_t, int64_t, int64_t>()), ElementsAre(0, 3, 3, kNobody, 2));
  // Until the answer arrives the guard still sees the stored line-up, in which hero 1 would remain
  // without hero 2.
  EXPECT_EQ(WhyLineUpsNeed(std::vector<int64_t>{2}), "");

  Receive<GC_CrossPlane_Battle_Msg>();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_CrossPlane_Battle", "CG_Show_CrossPlane_Info"));
  EXPECT_TRUE(War::IsCanFightForFormation());
  // Now heroes 3 and 2 are stored, and without 2 only the one on trial would be left.
  EXPECT_EQ(WhyLineUpsNeed(std::vector<int64_t>{2}), "airShip49");
}

}  // namespace
}  // namespace game
