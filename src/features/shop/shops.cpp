/*
 * Holds the tables that describe the shops and collects them into one list sorted by tab. Constant
 * arrays of GoodsShelf are tied by kShops to a name, a picture and a test for being open, and
 * kTabs enters these rows when the program starts; other ShopTabs objects add theirs through the
 * same constructor. Shops hands out the collected list, while ShopScreens gives the separate table
 * of panels that show shelves on their own. The list holds pointers to the rows, so an array
 * passed to ShopTabs must live as long as the program.
 */
#include "features/shop/shops.h"

#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/arena/arena_data_center.h"
#include "data/club/club_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/dots/function_switches.h"
#include "panels/GoldenLeafShopPanel.h"
#include "panels/GrabMineShopPanel.h"
#include "panels/NewBattlePassShopPanel.h"
#include "panels/NewCopyBattlePassShopPanel.h"
#include "tables/rows/base.h"

// The tabs of the combined shop, and what each sells.
namespace game::shop {
namespace {

using Types = ShopDataCenter;
using Constants = constantTemplateVO;

// The function number is a template argument because is_open is a plain function pointer: it takes
// no parameter and could not carry the number.
template <EmFunctionID kFunction>
bool IsOpen() {
  return RoleDataCenter::IsFunctionOpened(kFunction);
}
template <EmClubFunctionID kFunction>
bool IsOpenInClub() {
  return ClubDataCenter::IsClubFunctionOpened(kFunction);
}
// An opened function is not enough for the wheel; its activity must be in the list as well.
bool IsWheelOpen() {
  return IsOpen<EmFunctionID::Roulette>() &&
         ListedActivities::IsActivityOpen(ActivityType::ROULETTE_ACTIVITY);
}
bool IsWorldArenaOpen() { return IsOpen<EmFunctionID::CrossArena>() && ShopDataCenter::crossArenaShopShow(); }
// The club's function and the player's must both be open, and a switch-off found by
// CheckFunctionOffByGM closes the shop even then.
bool IsClubWarOpen() {
  return IsOpenInClub<EmClubFunctionID::WuExploit>() && IsOpen<EmFunctionID::ClubWar>() &&
         !FunctionOpenMgr::Current().CheckFunctionOffByGM(static_cast<int>(EmFunctionID::ClubWar));
}

// An arena's shop has the number of the arena level that opens it.
template <int32_t kShop>
std::string_view ArenaNote() {
  // A level equal to the shop's number already suffices. Below it the senior shop gets its own
  // text, and any other number the one for the top shop.
  if (ArenaDataCenter::State().arenaLv >= kShop) return {};
  return kShop == Types::ARENA_SENIOR_SHOP ? "Arena_UnlockSeniorShopTip" : "Arena_UnlockTopShopTip";
}

using enum EItemType;
constexpr GoodsShelf kArena[] = {
    {.type = Types::ARENA_JUNIOR_SHOP, .name = "Shop_ArenaJunior", .currency = Honor},
    {.type = Types::ARENA_SENIOR_SHOP,
     .name = "Shop_ArenaSenior",
     .currency = MiddleHonor,
     .note = ArenaNote<Types::ARENA_SENIOR_SHOP>},
    {.type = Types::ARENA_TOP_SHOP,
     .name = "Shop_ArenaTop",
     .currency = AdvanceHonor,
     .note = ArenaNote<Types::ARENA_TOP_SHOP>}};
constexpr GoodsShelf kTournament[] = {{.type = Types::COMPETITION_SHOP,
                                       .name = "Shop_Tournament",
                                       .currency = CompetitionJiFen,
                                       .drops_bought_up = true}};
constexpr GoodsShelf kDice[] = {
    {.type = Types::SHAKE_DICE_SHOP, .name = "Shop_Dice", .currency = ShakeDice, .drops_bought_up = true}};
constexpr GoodsShelf kWheel[] = {
    {.type = Types::PLAYTURN_SHOP, .name = "Shop_Wheel", .currency = RouletteScore, .drops_bought_up = true}};
constexpr GoodsShelf kMines[] = {
    {.type = Types::GRABMINE_SHOP, .name = "Shop_Mines", .currency = Mineral, .drops_bought_up = true}};
constexpr GoodsShelf kClubWar[] = {
    {.type = Types::WUEXPLOIT_SHOP, .name = "Shop_ClubWar", .currency = WuExploit, .drops_bought_up = true}};
constexpr GoodsShelf kLadder[] = {{.type = Types::LADDERMEDAL_SHOP,
                                   .name = "Shop_Ladder",
                                   .currency = LadderMatchMedal,
                                   .drops_bought_up = true}};
// The item is a pointer to a member of the constants row, so its id is read from the table at run
// time while the array itself stays constexpr.
constexpr GoodsShelf kAltar[] = {{.type = Types::ALTAR_SHOP,
                                  .name = "Shop_Altar",
                                  .currency = NormalItem,
                                  .item = &Constants::altarSellID}};
constexpr GoodsShelf kNewArena[] = {{.type = Types::ARENANEW_SHOP,
                                     .name = "Shop_NewArena",
                                     .currency = NormalItem,
                                     .item = &Constants::arenaNew_CurrencyItemId,
                                     .order = GoodsOrder::Table}};
constexpr GoodsShelf kAllStar[] = {
    {.type = Types::ALLSTAR_SHOP, .name = "Shop_AllStar", .currency = AllStarIntegral}};
constexpr GoodsShelf kWorldAllStar[] = {
    {.type = Types::CROSSSERVALLSTAR_SHOP, .name = "Shop_WorldAllStar", .currency = CrossServAllStar}};
// Builds the shelves for both leaf arrays, which share types and names and differ in the order of
// goods alone.
constexpr GoodsShelf LeafShelf(int32_t type, std::string_view name, GoodsOrder order) {
  return {.type = type,
          .name = name,
          .currency = NormalItem,
          .item = &Constants::goldenLeafItemID,
          .order = order};
}
constexpr GoodsShelf kGoldenLeaves[] = {
    LeafShelf(Types::GOLDFOIL_SHOP1, "Shop_LeafHeroes", GoodsOrder::Usual),
    LeafShelf(Types::GOLDFOIL_SHOP2, "Shop_LeafGear", GoodsOrder::Usual),
    LeafShelf(Types::GOLDFOIL_SHOP3, "Shop_LeafArtifacts", GoodsOrder::Usual)};
constexpr GoodsShelf kLeafScreen[] = {
    LeafShelf(Types::GOLDFOIL_SHOP1, "Shop_LeafHeroes", GoodsOrder::SoldOutLast),
    LeafShelf(Types::GOLDFOIL_SHOP2, "Shop_LeafGear", GoodsOrder::SoldOutLast),
    LeafShelf(Types::GOLDFOIL_SHOP3, "Shop_LeafArtifacts", GoodsOrder::SoldOutLast)};
// These ids are fixed here and go into item_id, unlike the item currencies above, which name a
// member of the constants row.
constexpr int32_t kArtifactToken = 1017, kLampToken = 1018;
constexpr GoodsShelf kArtifactPass[] = {{.type = Types::NEWBATTLEPASS_SHOP,
                                         .name = "Shop_ArtifactPass",
                                         .currency = NormalItem,
                                         .item_id = kArtifactToken,
                                         .order = GoodsOrder::SoldOutLast}};
constexpr GoodsShelf kLampPass[] = {{.type = Types::NEWCOPYBATTLEPASS_SHOP,
                                     .name = "Shop_LampPass",
                                     .currency = NormalItem,
                                     .item_id = kLampToken,
                                     .order = GoodsOrder::SoldOutLast}};
constexpr GoodsShelf kLamp[] = {
    {.type = Types::ELITETRANSCRIPT_SHOP, .name = "Shop_Lamp", .currency = LAMP_SCORE}};
constexpr GoodsShelf kWorldArena[] = {
    {.type = Types::CROSSARENA_SHOP, .name = "Shop_WorldArena", .currency = CrossArenaCoin}};
constexpr GoodsShelf kPantheon[] = {
    {.type = Types::PANTHEON_SHOP, .name = "Shop_Pantheon", .currency = PantheonCurrency}};

// Each with its name, the picture of its tab, what opens it, and its shelves.
constexpr Shop kShops[] = {
    {Tab::Arena, "Shop_Arena", 0, IsOpen<EmFunctionID::Arena>, kArena},
    {Tab::Mystery, "Shop_Mystery", 2042, IsOpen<EmFunctionID::MysteriousShop>},
    {Tab::Club, "Shop_Club", 4051, IsOpenInClub<EmClubFunctionID::NormalShop>},
    {Tab::Tournament, "Shop_Tournament", 0, IsOpen<EmFunctionID::LeiTaiSai>, kTournament},
    {Tab::Dice, "Shop_Dice", 0, IsOpenInClub<EmClubFunctionID::ShakeDice>, kDice},
    {Tab::Wheel, "Shop_Wheel", 0, IsWheelOpen, kWheel},
    {Tab::Mines, "Shop_Mines", 0, IsOpen<EmFunctionID::GrabMineral>, kMines},
    {Tab::ClubWar, "Shop_ClubWar", 0, IsClubWarOpen, kClubWar},
    {Tab::Ladder, "Shop_Ladder", 0, IsOpen<EmFunctionID::LadderMatch>, kLadder},
    {Tab::Altar, "Shop_Altar", 0, IsOpen<EmFunctionID::AltarShop>, kAltar},
    {Tab::VipGifts, "Shop_VipGifts", 5035, IsOpen<EmFunctionID::VIPShop>},
    {Tab::NewArena, "Shop_NewArena", 0, IsOpen<EmFunctionID::ArenaNew>, kNewArena},
    {Tab::AllStar, "Shop_AllStar", 0, IsOpen<EmFunctionID::AllStar>, kAllStar},
    {Tab::SoulGear, "Shop_SoulGear", 2002, IsOpen<EmFunctionID::YuHunShop>},
    {Tab::WorldAllStar, "Shop_WorldAllStar", 0, IsOpen<EmFunctionID::CrossServAllStar>, kWorldAllStar},
    {Tab::GoldenLeaves, "Shop_GoldenLeaves", 0, nullptr, kGoldenLeaves},
    {Tab::Lamp, "Shop_Lamp", 0, IsOpen<EmFunctionID::EliteTranscript>, kLamp},
    {Tab::WorldArena, "Shop_WorldArena", 0, IsWorldArenaOpen, kWorldArena},
    {Tab::Pantheon, "Shop_Pantheon", 0, IsOpen<EmFunctionID::Pantheon>, kPantheon}};

// The four rows of kShops without shelves, Mystery, Club, VipGifts and SoulGear, rely on a page
// with their tab number and bring a picture, as they have no shelf currency to show. Being
// constexpr, the rows are ready before this object is constructed, whatever the order of the
// files.
const ShopTabs kTabs(kShops);

// kMines stands here and in kShops, so a change to that shelf shows in both places; the shelves of
// the two passes are used here only.
constexpr ShopScreenRow kScreens[] = {{panels::GoldenLeafShopPanel, kLeafScreen},
                                      {panels::NewBattlePassShopPanel, kArtifactPass},
                                      {panels::NewCopyBattlePassShopPanel, kLampPass},
                                      {panels::GrabMineShopPanel, kMines}};

// Outlives the login: what there is to buy does not depend on the player.
auto& Tabs() {
  // Made on the first call, because a ShopTabs object in another file may be constructed before
  // anything in this one. It is never deleted, so the list stays usable while the program ends.
  static auto* tabs = new std::vector<Ptr<const Shop>>;
  return *tabs;
}

}  // namespace

ShopTabs::ShopTabs(std::span<const Shop> shops) {
  for (const Shop& shop : shops) {
    // Finds the first entry whose tab is not smaller, which keeps the list sorted whatever the
    // order of registration: with 0, 1 and 3 present, 2 goes in before 3.
    const auto place =
        std::ranges::lower_bound(Tabs(), shop.tab, {}, [](const auto& one) { return one->tab; });
    // A clash is only logged; both shops stay, the later one in front of the earlier.
    if (place != Tabs().end() && (*place)->tab == shop.tab)
      LogError("the shops ", (*place)->name, " and ", shop.name, " have the same tab");
    Tabs().insert(place, &shop);
  }
}
// Returns a copy, so a list in a caller's hands does not change when a further shop is added.
std::vector<Ptr<const Shop>> Shops() { return Tabs(); }
std::span<const ShopScreenRow> ShopScreens() { return kScreens; }

}  // namespace game::shop
