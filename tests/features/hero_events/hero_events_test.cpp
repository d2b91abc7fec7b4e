/*
 * Covers three hero events: gathering, where heroes and things are handed in for a reward, the
 * contract that lends a guest hero, and the paid gifts with their running light. Rules such as
 * CostOf, WhyNot and CountOf are called directly, the rest goes through panels. Results that must
 * last are read after SignInAgain, and clock helpers move the account towards an event's end.
 * Choices for gathering live in shared state, indexed by the place of the cost, and Chosen() shows
 * them.
 */
#include "core/deadline.h"
#include "core/durations.h"
#include "data/activities/activitydata_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/open_panels.h"
#include "enums/items.h"
#include "features/hero_events/gathering.h"
#include "support/game_test.h"
#include "widgets/grid/super_grid_item.h"

namespace game::hero_events {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

TEST(HeroGathering, TheServersKindsOfCostsAreTranslatedOnce) {
  // The enumerators count up from 1, and these numbers are what arrives as rewardKind; they differ
  // in meaning from EItemType, into which CostOf turns them.
  enum SentKind { kSentAnyHero = 1, kSentHero, kSentArtifact, kSentItem, kSentCostume };
  const auto translated = [](SentKind kind, int32_t quality) {
    RewardData sent;
    sent.rewardKind = kind;
    sent.quality = quality;
    const auto cost = CostOf(sent);
    return std::pair(EItemType{cost->rewardKind}, cost->quality);
  };
  EXPECT_EQ(translated(kSentAnyHero, 30000), std::pair(kAnyHero, 30000));
  EXPECT_EQ(translated(kSentHero, 0), std::pair(EItemType::Hero, 0));
  EXPECT_EQ(translated(kSentArtifact, 0), std::pair(EItemType::Artifact, 0));
  // The quality of an item is its kind.
  EXPECT_EQ(translated(kSentItem, 8), std::pair(EItemType::NormalItem, 0));
  // For an item the sent quality selects the type, 8 giving NormalItem and 1 giving Silver, and
  // the translated cost then carries quality 0. For any hero the quality of 30000 is kept.
  EXPECT_EQ(translated(kSentItem, 1), std::pair(EItemType::Silver, 0));
  EXPECT_EQ(translated(kSentCostume, 0), std::pair(EItemType::Skin, 0));
}

// Heroes and items of the content.
constexpr int32_t kMorgan = 10045, kNefra = 10126;
constexpr int32_t kStageNotes = 1001, kStardust = 103;

class HeroEventsTest : public GameTest {
 protected:
  HeroEventsTest() : GameTest("host") {}

  // Opens the list of one cost, taps its first entries from 0 to count - 1 and submits. The reward
  // panel must already be open, because the cost is looked up there.
  void Choose(std::string_view cost, int count) {
    Tap(cost);
    for (int i = 0; i < count; ++i) Tap(Join("heroList/listGrid/", i, "/portrait"));
    Tap("HeroGetheringAwardChoosePanel/submitBtn");
  }
  void SignContract() {
    Open("City/HeroContractMainPanel");
    Tap("contractBtn");
    Tap("heroGrid/listGrid/0/portrait");
    Tap("signBtn");
    // The confirmation is tapped only after 1.6 seconds and a Settle, since the popup is not there
    // at once.
    Pass(1.6);
    Settle();
    Tap("HeroContractSignPopupPanel/confirmBtn");
    Settle();
  }
  static int32_t CountOfHero(int32_t id) { return HeroQueries::GetHeroCountByHeroId(id); }
};

TEST_F(HeroEventsTest, AHeroIsHiredForOthersAndStaysHired) {
  const int32_t owned = HeroQueries::GetHeroDataCount();
  Open("City/HeroGetheringPanel");
  Tap("entry2/heroPortraitCtrl");
  Tap("HeroGetheringAwardPanel/submitBtn");
  // With no heroes chosen yet, submitting must not send an exchange request.
  EXPECT_THAT(Sent(), Not(Contains(testing::StartsWith("CG_Hero_Exchange_Reward"))));
  Choose("materialSuperGrid/listGrid/0/anyHero", 2);
  Tap("HeroGetheringAwardPanel/submitBtn");
  // The first submit only asks; the hero arrives after OKBtn. Until then the count stays 0.
  EXPECT_EQ(CountOfHero(kMorgan), 0);  // who was trained is not given unasked
  Tap("OKBtn");
  Settle();
  EXPECT_FALSE(IsOpen("City/HeroGetheringAwardPanel"));
  SignInAgain();
  EXPECT_EQ(CountOfHero(kMorgan), 1);
  // Two heroes are handed in and one is gained, so the total falls by one.
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), owned - 1);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kStardust), 700);
}

TEST_F(HeroEventsTest, ACostumeIsHandedIn) {
  constexpr int32_t kCrusader = 10215, kHarvestCostume = 66001;
  Open("City/HeroGetheringPanel");
  Tap("rightBtn");
  Tap("entry3/heroPortraitCtrl");
  Tap("materialSuperGrid/listGrid/0/anyHero");
  // Three heroes are picked and entry 2 is passed over.
  for (const int free : {0, 1, 3}) Tap(Join("heroList/listGrid/", free, "/portrait"));
  Tap("HeroGetheringAwardChoosePanel/submitBtn");
  Tap("materialSuperGrid/listGrid/1/awardCtrl");
  Tap("thingList/listGrid/0/qualityBg");
  Tap("HeroGetheringAwardChoosePanel/submitBtn");
  Tap("HeroGetheringAwardPanel/submitBtn");
  Tap("OKBtn");
  Settle();
  EXPECT_EQ(CountOfHero(kCrusader), 1);
  EXPECT_EQ(OwnedCount(EItemType::Skin, kHarvestCostume), 0);
}

TEST_F(HeroEventsTest, AThingIsHandedInForOneCostOnly) {
  constexpr int32_t kAirshipTeam = 121;
  const auto cost = MakeShared<RewardData>();
  cost->rewardKind = static_cast<int32_t>(kAnyHero);
  cost->quality = 30000;
  cost->rewardCount = 1;
  const auto heroes = CandidatesFor(*cost);
  ASSERT_GE(heroes.size(), 7u);
  const Refusal enough{"heroGethering14"}, locked{"HeroSystem_HeroLocked"}, meant_for_another{"newVIPtips6"},
      last_of_a_team{"airShip49"};
  EXPECT_EQ(WhyNot(*heroes[0], {}, 0, *cost), Refusal{});
  // The cost asks for one hero, and heroes[0] already fills it, so a second one is refused as more
  // than enough.
  EXPECT_EQ(WhyNot(*heroes[1], std::array{heroes[0]}, 0, *cost), enough);
  EXPECT_EQ(WhyNot(*heroes[2], {}, 0, *cost), locked);
  // heroes[0] is now reserved for cost 1. Asking for cost 0 is therefore refused, while asking for
  // cost 1 itself is allowed.
  ActivitydataCenter::SetGatheringChoice(1, {heroes[0]});
  EXPECT_EQ(WhyNot(*heroes[0], {}, 0, *cost), meant_for_another);
  EXPECT_EQ(WhyNot(*heroes[0], {}, 1, *cost), Refusal{});
  // The team consists of heroes[0] and heroes[1]. As heroes[0] is already promised to cost 1,
  // giving heroes[1] to cost 0 would leave the team empty. For cost 1 the same hero passes, with
  // no other hero chosen there.
  CommonFormation::Receive(kAirshipTeam, std::array{heroes[0]->key, heroes[1]->key});
  EXPECT_EQ(WhyNot(*heroes[1], {}, 0, *cost), last_of_a_team);  // the other one goes, too
  EXPECT_EQ(WhyNot(*heroes[1], {}, 1, *cost), Refusal{});
  // Takes heroes[0] away while it is still chosen for cost 1; DropLostChoices then has to remove
  // it from that list.
  Answer("GC_HeroDecomposeList", Join(R"({"heroDecomposeList": [{"key": )", heroes[0]->key, "}]}"));
  DropLostChoices();
  EXPECT_THAT(Chosen()[1], IsEmpty());
}

TEST_F(HeroEventsTest, ScrapsOfCostumesCountAsAPrice) {
  RewardData cost;
  cost.rewardKind = static_cast<int32_t>(EItemType::SkinFragment);
  cost.rewardId = 65002;
  Answer("GC_Update_SkinFragment_Info",
         R"({"skinFragmentDataList": [{"key": 8701, "skinFragmentId": 65002, "count": 12}]})");
  EXPECT_EQ(CountOf(cost, 0), 12);
}

TEST_F(HeroEventsTest, ACostumeIsChosenByATapOnItsPicture) {
  Answer("GC_Update_Skin_Info", R"({"skinDataList": [{"skinKey": 8601, "skinId": 66001, "skinType": 1}]})");
  const auto cost = MakeShared<RewardData>();
  cost->rewardKind = static_cast<int32_t>(EItemType::Skin);
  cost->rewardId = 66001;
  cost->rewardCount = 1;
  // The second argument is the place of the cost, under which the choice is found in Chosen()[2]
  // below.
  Open("City/HeroGetheringAwardChoosePanel", {cost, 2});
  Tap("thingList/listGrid/0/qualityBg");
  Tap("HeroGetheringAwardChoosePanel/submitBtn");
  // Stops the test if nothing was chosen, as front() on an empty list would be undefined.
  ASSERT_EQ(Chosen()[2].size(), 1u);
  EXPECT_EQ(Chosen()[2].front()->key, 8601);
}

TEST_F(HeroEventsTest, AContractBringsTheGuestToTheLevelOfTheChosenHero) {
  SignContract();
  EXPECT_FALSE(IsOpen("City/HeroContractSignPanel"));
  EXPECT_FALSE(IsOpen("City/HeroContractChoosePanel"));
  SignInAgain();
  const auto guest = HeroQueries::GetHeroDataByHeroId(kNefra);
  ASSERT_TRUE(guest);
  EXPECT_EQ(guest->heroServerData->lv, 62);
  Open("City/HeroContractMainPanel");
  EXPECT_THAT(Texts("contractBtn"), Contains("Signed"));
}

TEST_F(HeroEventsTest, TheFarewellIsAnnouncedOnceInEachEdition) {
  SignIn("veteran");
  for (const int edition : {1, 2}) {
    SignContract();
    const int64_t left = HeroQueries::GetContractHeroData()->heroServerData->trialTime - ServerNow();
    // Comes back with 20 to 21 hours left. With 100.5 hours to go, the division gives 100, the
    // wait is 80 hours and 20.5 remain.
    ComeBackAfter(static_cast<int>(left / kHour) - 20);
    // The announcement shows at the first opening of the panel and must be absent at the second.
    for (const bool first_look : {true, false}) {
      Open("City/HeroPanel");
      EXPECT_EQ(IsShown("OKBtn"), first_look) << edition;
      if (first_look) Tap("OKBtn");
      Close("City/HeroPanel");
    }
    // Another 24 hours take the clock past the end of this contract, so the next round signs a new
    // one.
    ComeBackAfter(24);
  }
}

TEST_F(HeroEventsTest, TheGuestIsNotTrainedAndLeavesWithTheEvent) {
  WillAnswer("GC_Show_ItemBagInfo_List",
             R"({"showItemBagList": [{"key": 1, "itemId": 1001, "count": 9000}]})");
  // The prepared bag is handed out only when the account signs in again. Its 9000 notes are
  // counted at the end to show that the refused training cost nothing.
  SignInAgain();
  SignContract();
  const auto guest = HeroQueries::GetHeroDataByHeroId(kNefra);
  ASSERT_TRUE(guest);
  Open("City/HeroInfoPanel", {0, guest->Key()});
  EXPECT_TRUE(IsShown("trialHeroTime"));
  Tap("lvupBtnObj");
  EXPECT_THAT(Texts(), Contains("A guest hero can't do that."));

  ComeBackAfter(24 * 6 - 1);
  Open("City/MainCityUIPanel");
  EXPECT_EQ(CountOfHero(kNefra), 1);
  // The account came back after 143 hours; two more make 145, one past the six days, while the
  // city panel is open.
  LetHoursPass(2);
  Pass(6);
  EXPECT_TRUE(IsOpen("City/HeroContractSignEndingPanel"));
  EXPECT_EQ(CountOfHero(kNefra), 0);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kStageNotes), 9000);
}

TEST_F(HeroEventsTest, EveryPaidGiftOpensABoxAndTheFourthTheLargeOne) {
  Open("City/HeroGiftUIPanel");
  for (int gift = 3; gift <= 4; ++gift) {
    Tap("btnBuy");
    Pass(1);
    // Together with the second above this waits 5.5 seconds in small steps, until the light has
    // stopped and the reward can be collected.
    for (int i = 0; i < 15; ++i) Pass(0.3);
    Settle();
    Tap("CommonRewardPanel/collect");
  }
  Tap("btnBuy");
  // Fetches and drops what was sent so far, so that the next call lists only the request caused by
  // largeGift.
  Sent();
  Tap("largeGift");
  EXPECT_THAT(Sent(), ElementsAre("CG_Get_Hero_Gift_Award"));
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("Nefra"));
  SignInAgain();
  EXPECT_EQ(CountOfHero(kNefra), 1);
}

TEST_F(HeroEventsTest, AGiftCanBeBoughtAfterTheScreenWasLeftInAHurry) {
  Open("City/HeroGiftUIPanel");
  Tap("btnBuy");
  // Leaves while the purchase is still under way. If the panel kept its busy state, the second
  // btnBuy below would send nothing.
  CloseLocalPanel("City/HeroGiftUIPanel");
  Settle();
  Tap("CommonRewardPanel/collect");  // the light had not stopped yet
  Open("City/HeroGiftUIPanel");
  Sent();
  Tap("btnBuy");
  EXPECT_THAT(Sent(), Not(IsEmpty()));
}

TEST_F(HeroEventsTest, TheNextEditionStaysOpenThoughTheEndOfTheLastOneWasMissed) {
  Open("City/HeroGiftUIPanel");
  Answer("GC_Show_Hero_Gift_Data", R"({"lastTime": 3000})");
  Close("City/HeroGiftUIPanel");
  // The end passes while the panel is closed and cannot react to it. Opening it later must not
  // make it act on that old end.
  Pass(5);
  Open("City/HeroGiftUIPanel");
  EXPECT_TRUE(IsOpen("City/HeroGiftUIPanel"));
}

TEST_F(HeroEventsTest, OnlyAFreshAwardSetsTheLightGoing) {
  const std::string award =
      R"({"id": 2, "type": 1, "rewardList": [{"rewardKind": 8, "rewardId": 103, "rewardCount": 1}]})";
  // This award arrives with the gift panel closed, so its reward is shown at once. Opening the
  // panel and waiting four seconds must not play it again.
  Answer("GC_Get_Hero_Gift_Award", award);
  Tap("CommonRewardPanel/collect");  // it came late
  Open("City/HeroGiftUIPanel");
  Pass(4);
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  Answer("GC_Get_Hero_Gift_Award", award);
  Pass(1);
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  // Ten steps of 0.3 seconds follow the first second, so the reward appears within about four
  // seconds, but not after only one.
  for (int i = 0; i < 10; ++i) Pass(0.3);
  Settle();
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
}

}  // namespace
}  // namespace game::hero_events
