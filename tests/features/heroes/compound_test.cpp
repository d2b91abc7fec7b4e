/*
 * Plays the panel in which a hero gains a star by using up other heroes, from the taps on its list
 * to the requests that go out and the state after a new sign-in. The fixture signs a player in and
 * finds heroes in the grid by their key, since their place in it depends on the player's data. A
 * usual run opens the panel, taps the hero who is to grow, taps the materials, answers the
 * question about higher levels if one comes, and confirms in the show panel. Served answers and
 * refusals are slipped in between these steps to see that a choice neither goes out stale nor gets
 * lost.
 */
#include "data/heroes/hero_queries.h"
#include "features/heroes/compound_choice.h"

#include "data/heroes/hero_fates.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "engine/ui/system.h"
#include "enums/items.h"
#include "panels/BagPanel.h"
#include "protocol/heronew.h"
#include "support/game_test.h"
#include "widgets/grid/super_grid_item.h"

namespace game::heroes {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr std::string_view kPanel = "City/HeroCompoundPanel";
constexpr int64_t kGerwin = 5029, kBarnaby = 5028;  // three stars, of Tide; the other one is level 10
constexpr int64_t kSpareBjarni = 5032, kSpareMarlow = 5034, kSpareGerwin = 5030;
// A hero has another id with each star.
constexpr int32_t kGerwinOfThreeStars = 10093, kGerwinOfFourStars = 10094, kBarnabyOfThreeStars = 10263;
constexpr int32_t kStageNotes = 1001;  // an item that raises levels

// An entry with one number is sent as that number, one with two as its second: {1, 41} gives 41,
// while the hero {1} gives 1. Units of one material collapse into a single 41 only if nothing else
// is in the slot. With a hero or another material beside them each entry is sent in the order of
// choice, so 41, 41, 43 keeps its double.
TEST(CompoundChoice, ASlotNamesHeroesByKeyAndUnitsByTheirMaterial) {
  const CompoundMaterial hero = {5001}, twin = {1}, unit = {1, 41}, unit2 = {2, 41}, other = {3, 43};
  EXPECT_THAT(SentKeys({hero, twin}), ElementsAre(5001, 1));
  EXPECT_THAT(SentKeys({unit, unit2}), ElementsAre(41));  // alone they stand for the whole slot
  EXPECT_THAT(SentKeys({hero, unit}), ElementsAre(5001, 41));
  EXPECT_THAT(SentKeys({unit, hero}), ElementsAre(41, 5001));
  EXPECT_THAT(SentKeys({unit, unit2, other}), ElementsAre(41, 41, 43));
  EXPECT_THAT(SentKeys({}), IsEmpty());
}

class HeroCompoundTest : public GameTest {
 protected:
  explicit HeroCompoundTest(std::string_view player = "veteran") : GameTest(player) {}

  // Reads the item behind each cell, from the first on, and taps the portrait of the first one
  // that the predicate accepts. Thus a wrong key ends in an exception and not in a tap on somebody
  // else.
  template <class Is>
  void TapFirst(Is is) {
    for (int i = 0;; ++i) {  // running out of cells throws
      const std::string cell = Join("heroSuperGrid/listGrid/", i);
      if (is(*Find(cell).GetComponent<UISuperGridItemCtrl>()->Data<ItemInfo>()))
        return Tap(cell + "/portrait");
    }
  }
  void TapHero(int64_t key) {
    TapFirst([=](const ItemInfo& entry) { return entry.heroKey == key; });
  }
  // The order counts: the first tap names the hero who gains the star, and the three after it fill
  // the slots. Barnaby's level is what brings up the question in the panel, so callers have to
  // press OKBtn before the show panel opens.
  void ChooseForGerwin() {
    for (const int64_t key : {kGerwin, kBarnaby, kSpareMarlow, kSpareGerwin}) TapHero(key);
  }
  // Gives 0 for a hero who is no longer owned, so that a used-up hero can be compared like the
  // others.
  static int32_t IdOf(int64_t key) {
    const auto hero = HeroQueries::GetHeroDataByKey(key);
    return hero ? hero->heroTmpl->heroID : 0;
  }
};

// The second argument is the key of the hero to begin with. Without it nobody is chosen yet, and
// the row of slots stays hidden.
TEST_F(HeroCompoundTest, TheWorkshopBeginsWithWhoeverOneComesFor) {
  Open(kPanel, {0});
  EXPECT_FALSE(IsShown("slotRow"));
  Close(kPanel);
  Open(kPanel, {0, kGerwin});
  EXPECT_TRUE(IsShown("slotRow"));
}

TEST_F(HeroCompoundTest, AHeroGainsAStarByTapsAndKeepsIt) {
  const int32_t owned = HeroQueries::GetHeroDataCount();
  const int64_t notes = OwnedCount(EItemType::NormalItem, kStageNotes);
  Open("City/HeroPanel");
  Tap("BookBtn");
  Tap("workshopTab");
  Tap("camp3");
  ChooseForGerwin();
  // Sent() hands over the requests gathered so far and empties the store, so the check further
  // down sees only what the confirmation sends.
  Sent();
  Tap("HeroCompoundPanel/sureBtn");
  EXPECT_THAT(
      Texts(),
      Contains("One of these heroes has a higher level than the one who gains the star. Use it up anyway?"));
  Tap("UILogPanel/OKBtn");
  EXPECT_THAT(Texts("HeroCompoundShowPanel"), Contains(testing::HasSubstr("Bonds that end: Shipmates")));
  Tap("HeroCompoundShowPanel/sureBtn");
  EXPECT_THAT(Sent(), Contains(testing::StartsWith("CG_Hero_Up_Star heroType=1")));
  // The new star itself can be read right after the tap, as other tests here do; the time is for
  // the reward panels that follow.
  Pass(2.5);
  Settle();
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfFourStars);
  // The two rewards come one after the other, so the second panel can be seen only once the first
  // is collected. ASSERT ends the test early, as the taps would find nothing without the panel.
  for (int shown = 0; shown < 2; ++shown) {  // the hero, then the notes that Barnaby had used
    ASSERT_TRUE(IsOpen("Global/CommonRewardPanel"));
    Pass(2);
    Tap("CommonRewardPanel/collect");
    Settle();
  }
  EXPECT_FALSE(IsOpen("Global/CommonRewardPanel"));
  EXPECT_THAT(Texts("bench"), Contains("Choose the hero who is to gain a star."));

  // Signing in anew shows that the star and the losses were kept and were not just drawn on the
  // screen.
  SignInAgain();
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfFourStars);
  EXPECT_TRUE(RoleDataCenter::CheckHeroIsOwend(kGerwinOfFourStars));  // as the handbook shows it
  EXPECT_EQ(IdOf(kBarnaby), 0);
  // The hero who grows keeps his key and still counts, so only the three materials are missing
  // from the total.
  EXPECT_EQ(HeroQueries::GetHeroDataCount(), owned - 3);
  EXPECT_GT(OwnedCount(EItemType::NormalItem, kStageNotes), notes);
}

// Buys an item, opens it in the bag and picks the unit for one camp out of it. That unit then
// fills the place in which the other tests put Barnaby.
TEST_F(HeroCompoundTest, AnUnderstudyFromTheShrineStandsInForAHero) {
  constexpr int32_t kShrineShop = 9, kOfTide = 33;
  Open("City/CombineShopPanel", {kShrineShop});
  Tap("goodsGrid/5/buy");
  Tap("ShopMulBuy/confirm");
  Tap("CommonRewardPanel/collect");
  Close("City/CombineShopPanel");
  Open(panels::BagPanel);
  int cell = 0;
  // The place of the new item in the bag is not fixed, so cell after cell is tapped until the
  // detail beside the grid names it.
  do {
    Tap(Join("bagItemGrid/", cell++, "/iconCtrl"));
  } while (!testing::Value(Texts("leftDetail"), Contains("Three-Star Understudy")));
  Tap("useButton");
  Tap("awardGridCtrl/2/selectBox");
  Tap("GiftpackageChoosePanel/sure");
  Tap("CommonRewardPanel/collect");
  EXPECT_EQ(OwnedCount(EItemType::MaterialHero, kOfTide), 1);
  Close(panels::BagPanel);

  Open(kPanel, {0, kGerwin});
  // A unit is looked up by its item id, not by a hero key. The two spare heroes then fill what is
  // left of the slots.
  TapFirst([](const ItemInfo& entry) { return entry.itemId == kOfTide; });
  for (const int64_t key : {kSpareMarlow, kSpareGerwin}) TapHero(key);
  // No question about levels comes between the two taps, since the understudy spares Barnaby, the
  // one with the higher level.
  Tap("HeroCompoundPanel/sureBtn");
  Tap("HeroCompoundShowPanel/sureBtn");
  SignInAgain();
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfFourStars);
  EXPECT_EQ(IdOf(kBarnaby), kBarnabyOfThreeStars);
  EXPECT_EQ(OwnedCount(EItemType::MaterialHero, kOfTide), 0);
}

// The copy of Gerwin is tapped first and while slot1 is picked, yet it has to end in slot2. Had it
// taken a place in slot1, Barnaby and Marlow would not both fit there, and the counts 2/2 and 1/1
// could not be reached with these three.
TEST_F(HeroCompoundTest, ACopyGoesWhereNobodyElseFits) {
  Open(kPanel, {0});
  Tap("camp3");
  TapHero(kGerwin);
  Tap("slot1");
  EXPECT_THAT(Texts(), Contains("Tap the heroes with a green arrow."));
  for (const int64_t key : {kSpareGerwin, kBarnaby, kSpareMarlow}) TapHero(key);
  EXPECT_THAT(Texts("slot1"), Contains("2/2"));
  EXPECT_THAT(Texts("slot2"), Contains("1/1"));
}

TEST_F(HeroCompoundTest, OneHeroMoreThanNeededHearsThatAllAreChosen) {
  Open(kPanel);
  constexpr int kNeeded = 4;  // with the one who gains the star
  // Runs from 0 to 4, which makes five taps: the hero who grows, three materials and one too many,
  // which brings the message.
  for (int i = 0; i <= kNeeded; ++i) Tap(Join("heroSuperGrid/listGrid/", i, "/portrait"));
  EXPECT_THAT(Texts(), Contains("All the heroes for this star are chosen."));
}

// The tick lies over the portrait of the chosen hero. A pointer at its centre must still reach the
// portrait, or a second tap there would be swallowed.
TEST_F(HeroCompoundTest, TheTickTakesNoTapsFromItsHero) {
  Open(kPanel);
  TapHero(kGerwin);
  const auto tick = UISystem::RectOnScreen(*Find("heroSuperGrid/tick").GetComponent<UIWidget>());
  EXPECT_EQ(PointerEvents::Current().HitAt(tick->Centre()).node->Name(), "portrait");
}

TEST_F(HeroCompoundTest, ARefusalKeepsTheChoiceAndBlocksNothing) {
  Open(kPanel);
  Tap("camp3");
  ChooseForGerwin();
  Tap("HeroCompoundPanel/sureBtn");
  Tap("UILogPanel/OKBtn");
  // Refusing begins only after the question is answered, so that it meets the confirmation in the
  // show panel.
  Serve(Serving::Refusing);
  Tap("HeroCompoundShowPanel/sureBtn");
  Settle();
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfThreeStars);
  EXPECT_EQ(IdOf(kBarnaby), kBarnabyOfThreeStars);
  Serve(Serving::Usual);
  // Nobody is chosen anew here: the second try works only if the refused choice is still in the
  // slots and the panel takes taps again.
  Tap("HeroCompoundPanel/sureBtn");
  Tap("UILogPanel/OKBtn");
  Tap("HeroCompoundShowPanel/sureBtn");
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfFourStars);
}

TEST_F(HeroCompoundTest, AChoiceThatChangesUnderAQuestionIsNotSent) {
  Open(kPanel);
  Tap("camp3");
  ChooseForGerwin();
  Tap("HeroCompoundPanel/sureBtn");
  // Takes Barnaby away, whose key is 5028, while the question about him is still open. The answer
  // to it then belongs to a choice that no longer exists.
  Answer("GC_HeroDecomposeList", R"({"heroDecomposeList": [{"key": 5028, "heroId": 10263}]})");
  // Drops the earlier requests, so that the empty list below speaks only of the tap on OK.
  Sent();
  Tap("UILogPanel/OKBtn");
  EXPECT_THAT(Sent(), IsEmpty());
  EXPECT_FALSE(IsOpen("City/HeroCompoundShowPanel"));
}

// The lock is set before the panel opens. Of the two heroes meant for slot1 only Marlow gets in,
// hence 1/2.
TEST_F(HeroCompoundTest, ALockedHeroIsRefusedAtTheTap) {
  HeronewCGMessage::CG_Lock_Hero(1, kBarnaby);
  Open(kPanel);
  Tap("camp3");
  ChooseForGerwin();
  EXPECT_THAT(Texts(), Contains("This hero is locked."));
  EXPECT_THAT(Texts("slot1"), Contains("1/2"));
}

// Takes the tick off the first row and confirms the rest. Gerwin must have grown after the new
// sign-in, while the hero of the unticked row keeps his id.
TEST_F(HeroCompoundTest, AllAtOnceMakesWhatIsTicked) {
  Open(kPanel);
  Tap("oneKeyCompoundBtn");
  Tap("listTable/listGrid/0/mainMaterial");  // Bjarni stays as he is
  Tap("OneKeyCompoundPanel/upStarsBtn");
  Settle();
  EXPECT_TRUE(IsOpen("Global/CommonRewardPanel"));
  SignInAgain();
  EXPECT_EQ(IdOf(kGerwin), kGerwinOfFourStars);
  constexpr int32_t kBjarniOfThreeStars = 10023;
  EXPECT_EQ(IdOf(kSpareBjarni), kBjarniOfThreeStars);
}

// With the spare Marlow gone, the only way to fill the slots costs a hero with a bond. The
// question must come before any request, and cancelling it must send nothing.
TEST_F(HeroCompoundTest, AllAtOnceAsksBeforeItEndsABond) {
  Answer("GC_HeroDecomposeList",
         R"({"heroDecomposeList": [{"key": 5034, "heroId": 10283}]})");  // needs Barnaby
  Open(kPanel);
  Tap("oneKeyCompoundBtn");
  Sent();
  Tap("OneKeyCompoundPanel/upStarsBtn");
  EXPECT_THAT(Texts(), Contains(testing::HasSubstr("Bonds that end:")));
  Tap("UILogPanel/CancelBtn");
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(HeroCompoundTest, WhomAllAtOnceLeavesOutIsTold) {
  // Writes the lock straight into the records, before the panel opens and without a request. It
  // sets the lock where the star value is 30000 and clears it elsewhere, and the message then
  // misses heroes of 3 stars.
  for (const auto& hero : HeroQueries::GetAllHero())
    hero->heroServerData->lockHero = hero->heroTmpl->star == 30000;
  Open(kPanel);
  Tap("oneKeyCompoundBtn");
  EXPECT_THAT(Texts(), Contains(testing::HasSubstr("unlocked heroes of 3 stars")));
}

// Runs the same helpers with another player, whose heroes have other keys; the constants for
// Gerwin and Barnaby at the top do not fit here.
class FirstHeroesTest : public HeroCompoundTest {
 protected:
  FirstHeroesTest() : HeroCompoundTest("keeper") {}
};

// Takes the keys of those to be used up and names the bonds that others lose by it. Pip alone ends
// none, so in the first case it is Odo who is missed. If all members go together there is nobody
// left to lose the bond, and the text is empty.
TEST_F(FirstHeroesTest, AreMissedByThoseWhoseBondTheyEnd) {
  constexpr int64_t kGerwinOfKeeper = 5001, kSorrel = 5002, kOdo = 5004, kPip = 5009;
  EXPECT_EQ(HeroFates::TellEndingFates(std::vector{kOdo, kPip}), "Bonds that end: Old Friends");
  EXPECT_EQ(HeroFates::TellEndingFates(std::vector{kPip}), "");
  EXPECT_EQ(HeroFates::TellEndingFates(std::vector{kGerwinOfKeeper, kSorrel, kOdo}), "") << "nobody is left";
}

// The slot for a copy is shown, but without a red point, because the only one who would fit is the
// hero already chosen to grow.
TEST_F(FirstHeroesTest, AreNoMaterialForThemselves) {
  constexpr int64_t kOnlyGerwin = 5001;
  Open(kPanel);
  TapHero(kOnlyGerwin);
  EXPECT_TRUE(IsShown("slot2"));
  EXPECT_FALSE(IsShown("slot2/redPointCtrl"));
}

TEST_F(FirstHeroesTest, AreMarkedWhereTheyCanGrow) {
  Open(kPanel);
  EXPECT_TRUE(IsShown("heroSuperGrid/listGrid/0/heroCompoundRedPointCtrl"));
}

TEST_F(FirstHeroesTest, GrowFromTheirFirstStarOn) {
  constexpr int64_t kSorrel = 5002, kClover = 5011, kPip = 5009, kOtherPip = 5010, kCato = 5012;
  constexpr int32_t kGrownSorrel = 10183, kGrownClover = 10112;
  // The first entry spells out std::tuple, from which the type of the whole list is deduced, so
  // the second one can do with braces. Sorrel needs two materials and Clover one.
  for (const auto& [main, materials, grown] :
       {std::tuple(kSorrel, std::vector{kPip, kOtherPip}, kGrownSorrel),
        {kClover, std::vector{kCato}, kGrownClover}}) {
    Open(kPanel);
    TapHero(main);
    for (const int64_t material : materials) TapHero(material);
    Tap("HeroCompoundPanel/sureBtn");
    Tap("HeroCompoundShowPanel/sureBtn");
    EXPECT_EQ(IdOf(main), grown);
    // Starts the next round from a new sign-in, without panels or choices of the last one.
    SignInAgain();
  }
}

}  // namespace
}  // namespace game::heroes
