/*
 * Holds what tells the battle passes apart as rows of one table, and the rules for tiers that the
 * view and the panels share. A row names the role fields, constants, texts, places and functions
 * of its pass, so callers fetch it with PassOf and need no branches of their own. Tiers and
 * settings come from different table types, which templates bring into one form. The functions
 * after the table turn the server's rewardState into marks, ways on and places in a list.
 */
#include "features/battle_passes/passes.h"

#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "protocol/activity.h"
#include "tables/rows/base.h"
#include "tables/rows/battle_passes.h"
#include "tables/static_data_center.h"
#include "widgets/live_values.h"

namespace game::battle_passes {
namespace {

// The free reward and the paid ones can be taken at different times. In state 3 only the free one
// is gone and the pass is still to be bought; in state 4 the paid ones wait for an owner.
enum TierState { kAhead, kReached, kFreeTaken = 3, kPaidLeft = 4 };  // a rewardState; all others: taken

// Serves the tier tables of the three passes, whose rows share these field names. An id without a
// row gives an empty optional, and the callers skip such items.
template <class Row>
std::optional<Tier> TierFrom(int32_t id) {
  const auto row = DataCenter<Row>::GetTemplateVO(id, true);
  if (!row) return std::nullopt;
  Tier tier{.id = id,
            .points = row->integral,
            .rewards = {{{row->itemType1, row->itemID1, row->itemNum1},
                         {row->itemType2, row->itemID2, row->itemNum2},
                         {row->itemType3, row->itemID3, row->itemNum3}}},
            .goTo = row->gotoPanel,
            .great = row->prominent == 1};
  // Decided at compile time: row types without a fourth reward still build, and that place keeps
  // its default, an empty amount.
  if constexpr (requires { row->itemType4; }) tier.rewards[3] = {row->itemType4, row->itemID4, row->itemNum4};
  return tier;
}

// The row's id is the activity type. As a template parameter it yields a function without
// arguments for each pass, which is what the pointer in Pass takes.
template <class Row, ActivityType type>
std::optional<Settings> SettingsFrom() {
  const auto row = DataCenter<Row>::GetTemplateVO(static_cast<int32_t>(type), true);
  if (!row) return std::nullopt;
  // A list with fewer than four entries gives empty places instead of reading past its end. The
  // views point into the row's own strings, so they rely on the row staying in its table.
  const auto place = [&](size_t index) {
    return index < row->dataTemplate.size() ? std::string_view(row->dataTemplate[index]) : std::string_view();
  };
  Settings settings{.help = place(0),
                    .earn = place(1),
                    .buyPoints = place(2),
                    .buyPass = place(3),
                    .points = {row->buyItemType, row->buyItemID, 1},
                    .price = row->buyItemCost,
                    .gifts = 1};
  // Row types without this field keep the single gift set above.
  if constexpr (requires { row->packNumber; }) settings.gifts = row->packNumber;
  return settings;
}

using Role = RoleInfoBean;
using Constants = constantTemplateVO;
using Request = ActivityCGMessage;

// The pointers to members let one expression read another field for each pass. The first row also
// answers for unknown types in PassOf, so its place matters. It has no gifts, shop or gift panel:
// its null gifts pointer makes HasGiftsLeft false, and its empty shop makes PassView hide the
// button.
const Pass kPasses[] = {
    {.type = ActivityType::BATTLEPASS_ACTIVITY,
     .offer = {},
     .points = &Role::battlepassPoint,
     .owned = &Role::isBattlePassVip,
     .gifts = nullptr,
     .product = &Constants::battlePass_statusID,
     .pointSale = &Constants::battlePass_buyIntegralRemainTime,
     .points_text = "BattlePass_CurrentIntegral",
     .unlock_text = "BattlePass_Buybtn",
     .gifts_text = "battlepass_Alreadybuy",
     .done_text = "battlepass_Alreadybuy",
     .shop = {},
     .gift_panel = {},
     .tier = TierFrom<BattlePassTemplateVO>,
     .settings = SettingsFrom<BattlePassEvenTemplateVO, ActivityType::BATTLEPASS_ACTIVITY>,
     .earning = EmFunctionID::DailyTask,
     .order = [](int32_t count,
                 const RequestEnded& ended) { Request::CG_Buy_Battlepass_Point(count, true, ended); }},
    {.type = ActivityType::NEWBATTLEPASSACTIVITY,
     .offer = ActivityType::NewEliteGift,
     .points = &Role::battlepass2Point,
     .owned = &Role::isBattlePass2Vip,
     .gifts = &Role::isBattlePass2Buy,
     .product = &Constants::artBattlePass_statusID,
     .pointSale = &Constants::artBattlePass_buyIntegralRemainTime,
     .points_text = "battlepass9",
     .unlock_text = "battlepass2",
     .gifts_text = "battlepass3",
     .done_text = "battlepass4",
     .shop = "City/NewBattlePassShopPanel",
     .gift_panel = "City/NewBattlePassActivityPanelItem",
     .tier = TierFrom<ArtBattlePassTemplateVO>,
     .settings = SettingsFrom<artBattlePassEvenTemplateVO, ActivityType::NEWBATTLEPASSACTIVITY>,
     .earning = EmFunctionID::DailyTask,
     .order = [](int32_t count,
                 const RequestEnded& ended) { Request::CG_Buy_Battlepass2_Point(count, true, ended); }},
    {.type = ActivityType::NEWCOPYBATTLEPASSACTIVITY,
     .offer = ActivityType::NewCopyEliteGift,
     .points = &Role::battlepass3Point,
     .owned = &Role::isBattlePass3Vip,
     .gifts = &Role::isBattlePass3Buy,
     .product = &Constants::lampGodBattlePass_statusID,
     .pointSale = &Constants::lampGodBattlePass_buyIntegralRemainTime,
     .points_text = "lampgodbattlepass9",
     .unlock_text = "lampgodbattlepass2",
     .gifts_text = "lampgodbattlepass3",
     .done_text = "lampgodbattlepass4",
     .shop = "City/NewCopyBattlePassShopPanel",
     .gift_panel = "City/NewCopyBattlePassActivityPanelItem",
     .tier = TierFrom<LampGodBattlePassTemplateVO>,
     .settings = SettingsFrom<LampGodBattlePassEvenTemplateVO, ActivityType::NEWCOPYBATTLEPASSACTIVITY>,
     .earning = EmFunctionID::EliteTranscript,
     .order = [](int32_t count, const RequestEnded& ended) {
       Request::CG_Buy_Battlepass3_Point(count, true, ended);
     }}};

}  // namespace

const Pass& PassOf(int32_t type) {
  // The rows are static, so the reference that is returned stays valid as long as the program
  // runs.
  const auto pass = std::ranges::find(kPasses, ActivityType{type}, &Pass::type);
  return pass == std::end(kPasses) ? kPasses[0] : *pass;
}

int32_t Pass::Points() const { return RoleDataCenter::Info().*points; }
bool Pass::IsOwned() const { return RoleDataCenter::Info().*owned == 1; }

bool Pass::HasGiftsLeft() const {
  const auto rules = settings();
  const auto sale = ListedActivities::GetActivityByTYpe(offer);
  // The test of gifts must come first, as a null member pointer may not be applied to the role.
  // With two of three gifts bought the answer is yes, with three it is no. A sale without its
  // detail still counts as open, one whose detail lists no items does not. Ownership is not tested
  // here.
  return gifts && rules && RoleDataCenter::Info().*gifts < rules->gifts && sale && !sale->HasEnded() &&
         !(sale->activityItemDetail && sale->Items().empty());
}

int32_t Pass::MissingPoints() const {
  // Takes the maximum over the tiers, so their order does not matter. If the highest needs 1000, a
  // player with 940 points lacks 60, and one with 1020 lacks 0 rather than -20. Without a listed
  // season the result is 0 as well.
  const auto season = ListedActivities::GetActivityByTYpe(type);
  int32_t highest = 0;
  for (const auto& item : season ? season->Items() : List<Shared<ActivityItemBean>>()) {
    if (const auto one = tier(item->activityItemId)) highest = std::max(highest, one->points);
  }
  return std::max(highest - Points(), 0);
}

// The free place is settled before ownership is looked at. In state 1 without the pass, place 0 is
// ready and the others are locked. In state 4 with the pass, place 0 is taken and the others are
// ready.
Mark MarkOf(int32_t rewardState, bool owned, size_t place) {
  if (rewardState == kAhead) return Mark::Locked;
  if (place == 0) return rewardState == kReached ? Mark::Ready : Mark::Taken;
  if (!owned) return Mark::Locked;
  return CanCollect(rewardState) ? Mark::Ready : Mark::Taken;
}

bool CanCollect(int32_t rewardState) { return rewardState == kReached || rewardState == kPaidLeft; }

WayOn WayOnFrom(int32_t rewardState) {
  if (CanCollect(rewardState)) return WayOn::Collect;
  return rewardState == kAhead ? WayOn::Earn : rewardState == kFreeTaken ? WayOn::BuyPass : WayOn::GoTo;
}

// The states 5, 1, 0 give place 1, which can be collected; 5, 5, 0, 0 give place 1 too, as the
// last one not ahead. An empty list also gives 0, which is then no valid index.
size_t PlaceToShow(const std::vector<int32_t>& rewardStates) {
  const auto ready = std::ranges::find_if(rewardStates, CanCollect);
  if (ready != rewardStates.end()) return static_cast<size_t>(ready - rewardStates.begin());
  // Counts from the size down to 1 and subtracts inside, because an unsigned index would wrap
  // around below 0.
  for (size_t place = rewardStates.size(); place > 0; --place) {
    if (rewardStates[place - 1] != kAhead) return place - 1;
  }
  return 0;
}

// With great tiers at places 4 and 9, a start at 5 finds 9, and a start at 10 falls back to 9. The
// result points into the vector, so it holds only while that stays unchanged.
Ptr<const Tier> GreatTierFrom(size_t place, const std::vector<Tier>& tiers) {
  Ptr<const Tier> last;
  for (size_t i = 0; i < tiers.size(); ++i) {
    if (!tiers[i].great) continue;
    last = &tiers[i];
    if (i >= place) break;
  }
  return last;
}

float WayTo(int32_t points, int32_t tier, int32_t before) {
  // Between tiers at 100 and 250 points, 175 points are 75 of 150, or half the way. With 60 points
  // the difference is negative and is raised to 0.
  return points >= tier ? 1 : Ratio(std::max(points - before, 0), tier - before);
}

}  // namespace game::battle_passes
