/*
 * Tests the bag: using, opening, composing, combining and selling what is in it. Many tests tap
 * through the bag's panel as a well-stocked player and compare owned counts before and after,
 * often after signing in again so that the change is known to last. Cells are addressed by their
 * position, so helpers turn an item's id or a hero's name into a cell. The last test needs neither
 * player nor screen and checks how an item's row and the circumstances decide what its use button
 * does.
 */
#include "app/back_key.h"
#include "data/bag/bag_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/shop/shop_data_center.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/bag/use_rules.h"
#include "framework/panels/panel_class.h"
#include "panels/BagPanel.h"
#include "panels/CombineShopPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/HeroPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/RecruitResultPanel.h"
#include "panels/UseHornPanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "widgets/items/bag_item.h"

namespace game {
namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int32_t kPouchOfGold = 401, kIngot = 112, kTicketStub = 410, kTicket = 201, kCastingCall = 405,
                  kHorn = 301, kBlankScraps = 2900;
constexpr int32_t kWizardPieces = 1001500;

class BagTest : public GameTest {
 protected:
  BagTest() : GameTest("veteran") {}

  // The first cells hold the items of the lowest order, in front of the material heroes.
  static std::string CellOf(int32_t id) {
    // The place in this list is the place in the grid, as long as no filter is on. An id that is
    // not in the bag gives the index just past the items, which is not a cell of that item, so
    // callers have to know that it is there.
    const auto& items = BagDataCenter::GetItemsInBag();
    const auto found =
        std::ranges::find(items, id, [](const auto& item) { return item->itemBagInfo->itemId; });
    return Join("bagItemGrid/", found - items.begin(), "/iconCtrl");
  }
  void TapItem(int32_t id) { Tap(CellOf(id)); }
  void TapPiecesOf(const char* hero) {
    Open(panels::BagPanel);
    Tap("fragmentTab");
    // Cells are tapped in turn until the details name the hero, so the test does not depend on the
    // order of the fragments. The loop has no other end, so the hero must be among them.
    int cell = 0;
    do {
      Tap(Join("bagItemGrid/", cell++, "/iconCtrl"));
    } while (!testing::Value(Texts("leftDetail"), Contains(testing::HasSubstr(hero))));
  }
  static int64_t Items(int32_t id) { return OwnedCount(EItemType::NormalItem, id); }
};

TEST_F(BagTest, TheCitysDotStaysWhileOneInsideIsLit) {
  const auto enter_city = [&] {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
  };
  enter_city();
  Tap("btnBag");
  EXPECT_TRUE(IsShown("fragmentDot"));
  // Looking into the bag does not put the city's dot out while a dot inside is still lit, and the
  // dot is there again after a new sign-in.
  Close(panels::BagPanel);
  EXPECT_TRUE(IsShown("btnBag/dot"));
  SignInAgain();
  enter_city();
  EXPECT_TRUE(IsShown("btnBag/dot"));
}

TEST_F(BagTest, GiftBoxesAreOpenedTogetherAndNoMoreThanThereAre) {
  const int64_t gold = OwnedCount(EItemType::Silver), pouches = Items(kPouchOfGold);
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Tap("btnBag");
  TapItem(kPouchOfGold);
  Tap("useButton");
  // This is more than 32 bits can hold, and it has to be cut down to the number of pouches owned.
  // At the other end, 0 becomes 1.
  Type("inputs", "99999999999");
  EXPECT_THAT(Texts("inputs"), Contains(Join(pouches)));
  Type("inputs", "0");
  EXPECT_THAT(Texts("inputs"), Contains("1"));
  Type("inputs", "3");
  Tap("BagBatchUse/confirm");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));

  SignInAgain();
  EXPECT_EQ(Items(kPouchOfGold), pouches - 3);
  // Three pouches at 5000 each add 15000.
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold + 3 * 5000);
}

TEST_F(BagTest, ACrestChestFromTheArenasShopHoldsAPieceToWear) {
  constexpr int32_t kSquiresChest = 2112, kChestsPlace = 6;
  const size_t pieces = EquipmentDataCenter::GetDataList().size();
  Open(panels::CombineShopPanel, {0, 0});
  // The chest is found by its place in the grid, so a change in the shop's order needs a new
  // kChestsPlace.
  Tap(Join("goodsGrid/", kChestsPlace, "/buy"));
  Tap("OKBtn");
  ASSERT_EQ(Items(kSquiresChest), 1);

  Open(panels::BagPanel);
  EXPECT_TRUE(IsShown(Join(CellOf(kSquiresChest), "/redPointObj")));
  TapItem(kSquiresChest);
  Tap("useButton");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  SignInAgain();
  EXPECT_EQ(Items(kSquiresChest), 0);
  EXPECT_EQ(EquipmentDataCenter::GetDataList().size(), pieces + 1);
}

TEST_F(BagTest, WhoTravelsInATrunkIsShownLikeARecruit) {
  constexpr int32_t kTrunk = 408, kTrunkForLeaves = 23011;
  const auto heroes = HeroQueries::GetHeroData().size();
  ShopDataCenter::Find(kTrunkForLeaves)->Buy(1);
  Settle();
  // Buying brings a reward panel of its own, which is closed before the bag is opened.
  Close(panels::CommonRewardPanel);
  Open(panels::BagPanel);
  TapItem(kTrunk);
  Tap("useButton");
  EXPECT_TRUE(IsOpen(panels::RecruitResultPanel));
  SignInAgain();
  EXPECT_EQ(Items(kTrunk), 0);
  EXPECT_EQ(HeroQueries::GetHeroData().size(), heroes + 1);
}

TEST_F(BagTest, OneThingIsTakenFromABoxThatLeavesTheChoice) {
  const int64_t boxes = Items(kCastingCall);
  Open(panels::BagPanel);
  TapItem(kCastingCall);
  Tap("useButton");
  // One thing is marked before the choice is confirmed, and one box is used up for it.
  Tap("awardGridCtrl/0/selectBox");
  Tap("sure");
  EXPECT_EQ(Items(kCastingCall), boxes - 1);
}

TEST_F(BagTest, AHeroIsComposedFromItsPieces) {
  const auto heroes = HeroQueries::GetHeroData().size();
  const int32_t pieces = HeroFragments::GetHeroDebrisCountByID(kWizardPieces);
  TapPiecesOf("Aldous");
  Tap("useButton");
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("Aldous"));

  SignInAgain();
  EXPECT_EQ(HeroQueries::GetHeroData().size(), heroes + 1);
  // The hero costs 50 pieces, and what is left over stays with the player.
  EXPECT_EQ(HeroFragments::GetHeroDebrisCountByID(kWizardPieces), pieces - 50);
}

TEST_F(BagTest, BlankScrapsBecomeThoseOfTheShownHero) {
  const int32_t pieces = HeroFragments::GetHeroDebrisCountByID(kWizardPieces);
  const int64_t blank = Items(kBlankScraps);
  TapPiecesOf("Aldous");
  Tap("blankScrapsButton");
  Tap("UICommonlyFragmentPanel/exchangeOnce");
  EXPECT_EQ(HeroFragments::GetHeroDebrisCountByID(kWizardPieces), pieces + 1);
  EXPECT_EQ(Items(kBlankScraps), blank - 1);
}

TEST_F(BagTest, SpareGearIsListedByItsGrade) {
  const auto cells = [this] { return Find("bagItemGrid").GetComponentsInChildren<UIBagItemDetail>().size(); };
  const auto spare = BagDataCenter::GetEquipsNotInHero();
  const auto second =
      std::ranges::count(spare, 2, [](const auto& piece) { return piece->equipTemplateVO->grade; });
  // Without a piece of grade 2 the filter's check would pass on an empty grid, and there would be
  // no cell to tap below.
  ASSERT_GT(second, 0);
  Open(panels::BagPanel);
  Tap("gearFilters/gear");
  EXPECT_EQ(cells(), spare.size());
  Tap("gearFilters/grade2");
  EXPECT_EQ(cells(), static_cast<size_t>(second));
  Tap("bagItemGrid/0/iconCtrl");
  EXPECT_FALSE(Texts("leftDetail").empty());
  Tap("gearFilters/grade2");  // the items again
  EXPECT_GT(cells(), spare.size());
  Tap("sellSeveral");
  Tap("gearFilters/grade2");
  EXPECT_FALSE(IsShown("sellPicked")) << "nobody buys gear";
}

TEST_F(BagTest, PickedThingsAreSoldTogether) {
  const int64_t gold = OwnedCount(EItemType::Silver);
  Open(panels::BagPanel);
  TapItem(kTicket);  // to read about it
  Tap("sellSeveral");
  std::vector<int32_t> picked;
  int64_t price = 0;
  for (const auto& item : BagDataCenter::GetItemsInBag()) {
    const ItemTemplateVO& row = *item->itemTemplateVO;
    if (row.isSale == 0) continue;
    // While selling, the grid leaves out what cannot be sold, so the number picked so far is the
    // cell of the next one. The third saleable item, say, is in cell 2 wherever it lies in the
    // bag.
    Tap(Join("bagItemGrid/", picked.size(), "/iconCtrl"));
    picked.push_back(row.itmeID);
    // The price is widened before the multiplication, as price times count can exceed 32 bits.
    price += int64_t{row.recyclingPrice} * item->itemBagInfo->count;
  }
  ASSERT_THAT(picked, SizeIs(5));
  EXPECT_FALSE(IsShown("bagItemGrid/5")) << "what nobody buys";
  // Counts the cells whose mark is visible. It collects the cells anew at each call, so it sees
  // the grid as it is after the latest tap.
  const auto marked = [this] {
    const auto cells = Find("bagItemGrid").GetComponentsInChildren<UIBagItemDetail>();
    return std::ranges::count_if(cells, [](const auto& cell) { return cell->selectSpr->IsActive(); });
  };
  Tap("sellPicked");
  // Neither backing out here nor the refusal below may lose the marks, so the player can try again
  // without picking anew.
  Tap("UILogPanel/CancelBtn");
  EXPECT_EQ(marked(), std::ssize(picked));
  Serve(Serving::Refusing);
  Tap("sellPicked");
  Tap("UILogPanel/OKBtn");
  EXPECT_EQ(marked(), std::ssize(picked));
  Serve(Serving::Usual);
  Tap("sellPicked");
  Tap("UILogPanel/OKBtn");
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold + price);
  for (const int32_t id : picked) EXPECT_EQ(Items(id), 0) << id;
  // The ticket was tapped before the selling began, so it was being read about and does not count
  // as picked.
  EXPECT_GT(Items(kTicket), 0);
  EXPECT_TRUE(IsShown("bagItemGrid/3"));
  EXPECT_FALSE(IsShown("sellSeveral")) << "nothing is left for sale";
}

TEST_F(BagTest, ALargeStackIsWorthBillions) {
  // At 100 gold for an ingot this stack is worth 3,000,000,000, beyond the 2,147,483,647 that a
  // signed 32-bit number can hold.
  BagDataCenter::GetItemByID(kIngot)->itemBagInfo->count = 30'000'000;
  Open(panels::BagPanel);
  Tap("sellSeveral");
  Tap("bagItemGrid/3/iconCtrl");  // the ingots
  EXPECT_THAT(Texts(), Contains("Kinds: 1, for 3B gold"));
}

TEST_F(BagTest, TheBackKeyFirstLeavesTheChoiceOfWhatToSell) {
  Open(panels::BagPanel);
  Tap("sellSeveral");
  // The first press ends the choosing and leaves the bag open; it takes a second one to close the
  // bag.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_TRUE(IsOpen(panels::BagPanel));
  EXPECT_FALSE(IsShown("sellPicked"));
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_FALSE(IsOpen(panels::BagPanel));
}

TEST_F(BagTest, AHornIsSentFromTheBag) {
  Open(panels::BagPanel);
  TapItem(kHorn);
  Tap("useButton");
  EXPECT_TRUE(IsOpen(panels::UseHornPanel));
}

TEST_F(BagTest, WhatIsSpentElsewhereLeadsThere) {
  for (const ItemTemplateVO& row : ItemTemplateVODataCenter::All()) {
    // The text up to the first comma names the panel. Without a comma, find gives npos and substr
    // keeps the whole text.
    const std::string_view panel = std::string_view(row.usePanel).substr(0, row.usePanel.find(','));
    // A row that names no panel passes; a name that no panel class answers to would leave the use
    // button without a target.
    EXPECT_TRUE(panel.empty() || PanelClasses::Find(panel)) << row.itmeID << " leads to " << panel;
  }
  Open(panels::BagPanel);
  TapItem(kIngot);
  Tap("useButton");
  EXPECT_TRUE(IsOpen(panels::HeroPanel));
}

TEST_F(BagTest, MoreFragmentsAreFoundWhereTheyAreLacking) {
  TapPiecesOf("Aldous");
  // There are pieces enough to compose Aldous, so nothing points to their sources. For Sorrel they
  // fall short, and the use button leads to the sources instead.
  EXPECT_FALSE(IsShown("sourcesButton"));
  TapPiecesOf("Sorrel");
  Tap("useButton");  // which is off
  EXPECT_TRUE(IsOpen(panels::MaterialOriginPanel));
}

TEST_F(BagTest, SomeThingsAreSoldAndOthersPutTogether) {
  const int64_t gold = OwnedCount(EItemType::Silver), ingots = Items(kIngot), stubs = Items(kTicketStub),
                tickets = Items(kTicket);
  Open(panels::BagPanel);
  TapItem(kTicketStub);
  Tap("useButton");
  Tap("UISynthesePanel/max");  // ten more than one, of which there are fewer
  Tap("UISynthesePanel/confirm");
  Close(panels::CommonRewardPanel);
  // Five stubs make a ticket: 13 of them, say, become 2 tickets and leave 3 stubs. Written this
  // way, the check holds for whatever number the player starts with.
  EXPECT_EQ(Items(kTicketStub), stubs % 5);
  EXPECT_EQ(Items(kTicket), tickets + stubs / 5);

  // If this sold something, the gold and the ingots compared at the end would be off.
  BagInfoCGMessage::CG_BatchSell_BagInfo({}, true);  // an empty list sells nothing
  Settle();
  const auto ingot = BagDataCenter::GetItemByID(kIngot);
  Open("City/BagMulSell", {ingot});
  Type("inputs", "2");
  EXPECT_THAT(Texts("BagMulSell"), Contains("200"));
  Tap("BagMulSell/confirm");
  SignInAgain();
  EXPECT_EQ(Items(kIngot), ingots - 2);
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold + 200);
}

TEST_F(BagTest, ARefusedHeroGiftLeavesNoMark) {
  const auto gift = MakeShared<ItemDataInfo>();
  ItemTemplateVO row;
  row.type = static_cast<int32_t>(EItemType::HeroGiftBag);
  gift->itemBagInfo = MakeShared<ItemBagInfo>();
  // The gift just points to the row, so the row has to live for as long as the gift is in use.
  gift->itemTemplateVO = &row;
  Serve(Serving::Refusing);
  bag::SendUse(*gift, 1);
  // The mark is set as the request goes out, before the answer is in. The refusal has to clear it,
  // or it would stand for a gift that was not used.
  EXPECT_TRUE(BagDataCenter::State().isHeroGiftBagUsed);
  Settle();
  EXPECT_FALSE(BagDataCenter::State().isHeroGiftBagUsed);
  Sent();
  // A count of zero ends before a request is made.
  bag::SendUse(*gift, 0);
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST(BagRules, AnItemsUseFollowsItsRow) {
  using bag::Use;
  // Starts from a default row and lets the caller change just the fields that its case is about.
  const auto item = [](EItemType type, auto change) {
    ItemTemplateVO row;
    row.type = static_cast<int32_t>(type);
    change(row);
    return row;
  };
  const auto gift = item(EItemType::GoodieBag, [](auto& row) { row.batchUse = 1; });
  const auto single = item(EItemType::GoodieBag, [](auto&) {});
  const auto late = item(EItemType::GoodieBag, [](auto& row) { row.uselevel = 20; });
  const auto door = item(EItemType::NormalItem, [](auto& row) { row.usePanel = "City/MailPanel"; });
  const auto horn = item(EItemType::NormalItem,
                         [](auto& row) { row.usePanelID = static_cast<int32_t>(EmFunctionID::UseHorn); });
  const auto stub = item(EItemType::SyntheseItem, [](auto& row) { row.synthetic = 5; });
  const auto broken = item(EItemType::SyntheseItem, [](auto&) {});
  // Limits are tried on both sides: level 19 is too low for a uselevel of 20, and 20 is enough; 4
  // stubs are too few where 5 are needed. The broken row names no number for synthetic and counts
  // as too few even with 5 owned.
  const struct {
    // A reference, so the rows above have to be named variables that live through the loop.
    const ItemTemplateVO& row;
    bag::UseConditions now;
    Use expected;
  } cases[] = {
      {gift, {.stack = 1}, Use::One},
      {gift, {.stack = 5}, Use::Several},
      {gift, {.chosen_gift = true, .stack = 5}, Use::ChosenGift},
      {single, {.stack = 5}, Use::One},
      {late, {.role_level = 19}, Use::LevelTooLow},
      {late, {.role_level = 20}, Use::One},
      {door, {}, Use::Panel},
      {door, {.function_open = false}, Use::FunctionClosed},
      {horn, {.may_use_horn = false}, Use::HornForbidden},
      {stub, {.owned = 4}, Use::TooFewToSynthesise},
      {stub, {.owned = 5}, Use::Synthesis},
      {broken, {.owned = 5}, Use::TooFewToSynthesise},
  };
  // The difference of the two addresses is the index of the case, which identifies it when it
  // fails.
  for (const auto& each : cases) EXPECT_EQ(bag::UseOf(each.row, each.now), each.expected) << &each - cases;

  // Here it matters how many times the need is covered: 5 owned cover a need of 3 once, and 6
  // cover it twice, hence Several. A need of 0 gives Nothing, even with 6 owned.
  EXPECT_EQ(bag::UseOf({.owned = 2, .needed = 3}), Use::Nothing);
  EXPECT_EQ(bag::UseOf({.owned = 5, .needed = 3}), Use::One);
  EXPECT_EQ(bag::UseOf({.owned = 6, .needed = 3}), Use::Several);
  EXPECT_EQ(bag::UseOf({.owned = 6, .needed = 0}), Use::Nothing);
}

}  // namespace
}  // namespace game
