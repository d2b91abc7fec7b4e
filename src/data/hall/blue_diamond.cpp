/*
 * Holds the server's latest answer on the membership and builds the gift bags from it and the
 * privilege table. Requests only send; the state is rebuilt when the answer arrives, and a notice
 * is then published. The getters read the stored answer, so the bags' states can be worked out
 * only after it is in place. The red point comes separately, from the server's list of dots.
 */
#include "data/hall/blue_diamond.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/BlueDiamondDataUpdate.h"
#include "data_types/BlueDiamondGiftIconChange.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "protocol/redpoint.h"
#include "tables/rows/hall.h"

namespace game {
namespace {

using BlueGifts = BlueDiamondPrivileDataCenter;
using BlueInfo = GC_Show_Blue_Diamond_Info_Msg;

constexpr int32_t kBlueYearIcon = 9095256;

struct BlueIcons {
  BLUE_DIAMOND_TYPE type;
  int32_t level_zero;  // the levels' images follow it
};
// A yearly type has the same level images as its plain counterpart; the year is shown by a second
// icon.
constexpr BlueIcons kBlueIcons[] = {
    {BLUE_DIAMOND_TYPE::NORMAL_OVERDUE, 9095209}, {BLUE_DIAMOND_TYPE::LUXURY_OVERDUE, 9095227},
    {BLUE_DIAMOND_TYPE::SUPER_OVERDUE, 9095245},  {BLUE_DIAMOND_TYPE::NORMAL, 9095200},
    {BLUE_DIAMOND_TYPE::LUXURY, 9095218},         {BLUE_DIAMOND_TYPE::SUPER, 9095236},
    {BLUE_DIAMOND_TYPE::NORMAL_YEAR, 9095200},    {BLUE_DIAMOND_TYPE::LUXURY_YEAR, 9095218},
    {BLUE_DIAMOND_TYPE::SUPER_YEAR, 9095236}};

PerLogin<BlueGifts::Gifts> blue_gifts;

// Null for a value that isn't listed, which includes NONE and the 0 that stands in before the
// first answer.
Ptr<const BlueIcons> BlueIconsOf(int32_t type) {
  const auto icons = std::ranges::find(kBlueIcons, BLUE_DIAMOND_TYPE{type}, &BlueIcons::type);
  return icons == std::end(kBlueIcons) ? nullptr : icons;
}

// Taking the field as a member pointer lets the getters share one null check. The fallback 0 also
// reads as MISS when cast to a bag status.
int32_t BlueField(int32_t BlueInfo::*field) {
  return blue_gifts->blueDiamondData ? (*blue_gifts->blueDiamondData).*field : 0;
}

BD_GIFTBAG_STATUS BlueBagStatus(const qqPrivilegeTemplateVO& row) {
  switch (BD_GIFTBAG_TYPE{row.rewardType}) {
    case BD_GIFTBAG_TYPE::GUIDE: return BlueGifts::GetGuideGiftbagStatus();
    // The answer has one daily state for the player's own level. At level 3, the row with lvl 3
    // takes that state and the row with lvl 4 is MISS.
    case BD_GIFTBAG_TYPE::DAILY:
      return row.lvl == BlueGifts::GetBlueLevel() ? BlueGifts::GetDailyGiftbagStatus()
                                                  : BD_GIFTBAG_STATUS::MISS;
    case BD_GIFTBAG_TYPE::LUXURYDAILY: return BlueGifts::GetLuxuryDailyGiftbagStatus();
    case BD_GIFTBAG_TYPE::ANNUITYDAILY: return BlueGifts::GetAnnuityDailyGiftbagStatus();
    // The caller lets only types 1 to 5 through, so this is GROWTH, where each row has a state of
    // its own.
    default: return BlueGifts::GetGrowthGiftbagStatus(row.id);
  }
}

const AnswerHandlers kBlueDiamondHandlers{BlueGifts::ReceiveShowBlueDiamondInfo};

}  // namespace

Rewards BlueDiamondGiftData::GetRewards() const {
  return bag_TempData ? Rewards(bag_TempData->rewards()) : Rewards();
}

int32_t BlueDiamondGiftData::GetReceiveLv() const { return bag_TempData ? bag_TempData->lvl : -1; }

const BlueGifts::Gifts& BlueGifts::State() { return *blue_gifts; }

void BlueGifts::RequestShowBlueDiamondInfo() { MicrotipsCGMessage::CG_Show_Blue_Diamond_Info(true); }

void BlueGifts::RequestFetchBlueDiamondReward(int32_t type, int32_t giftId) {
  MicrotipsCGMessage::CG_Fetch_Blue_Diamond_Reward(type, giftId, true);
}

void BlueGifts::RequestOneKeyFetchReward() { MicrotipsCGMessage::CG_OneKey_Fetch_Reward(true); }

void BlueGifts::ReceiveShowBlueDiamondInfo(const Shared<BlueInfo>& msg) {
  // Starts from an empty state, or a second answer would add its bags and its count to the old
  // ones. This also clears isHaveRedpoint.
  Gifts& gifts = *blue_gifts = {};
  // Must come before the loop, since BlueBagStatus reads the answer through blue_gifts.
  gifts.blueDiamondData = msg;
  for (const qqPrivilegeTemplateVO& row : qqPrivilegeTemplateVODataCenter::All()) {
    // Type 1 goes to index 0 and type 5 to index 4. Type 0 wraps round to a huge unsigned number,
    // so the single check below skips values on both sides of the range.
    const auto kind = static_cast<size_t>(row.rewardType) - 1;
    if (kind >= gifts.bags.size()) continue;
    BlueDiamondGiftData& bag = *gifts.bags[kind].emplace_back(MakeShared<BlueDiamondGiftData>());
    bag.bag_TempData = &row;
    bag.bag_State = BlueBagStatus(row);
    gifts.giftbagCount += bag.bag_State == BD_GIFTBAG_STATUS::RECEIVE;
  }
  // Rows with an equal sort value stay in table order.
  for (Bags& bags : gifts.bags)
    std::ranges::stable_sort(bags, {}, [](const auto& bag) { return bag->bag_TempData->sort; });
  // Comes last, so that the bags are complete and sorted by the time of the notice.
  Publish(EmDataType::BlueDiamondDataUpdate);
}

BlueDiamondShowData BlueGifts::SelfBlueDiamondInfo() {
  return GetBlueDiamondShowIconIds(BlueField(&BlueInfo::showBuleVipState), GetBlueLevel());
}

int32_t BlueGifts::GetBlueLevel() { return BlueField(&BlueInfo::showBuleVipLevel); }

// The number is cast unchecked, here and in the three getters below, so the server's values have
// to match the enum: 0 MISS, 1 RECEIVE, 2 RECEIVED.
BD_GIFTBAG_STATUS BlueGifts::GetGuideGiftbagStatus() {
  return BD_GIFTBAG_STATUS{BlueField(&BlueInfo::guideGift)};
}

BD_GIFTBAG_STATUS BlueGifts::GetDailyGiftbagStatus() {
  return BD_GIFTBAG_STATUS{BlueField(&BlueInfo::dailyGift)};
}

BD_GIFTBAG_STATUS BlueGifts::GetLuxuryDailyGiftbagStatus() {
  return BD_GIFTBAG_STATUS{BlueField(&BlueInfo::luxuryDailyGift)};
}

BD_GIFTBAG_STATUS BlueGifts::GetAnnuityDailyGiftbagStatus() {
  return BD_GIFTBAG_STATUS{BlueField(&BlueInfo::annuityDailyGift)};
}

const List<Shared<GrowthGiftNData>>& BlueGifts::GetGrowthGiftBag() {
  return ItemsOf(State().blueDiamondData ? State().blueDiamondData->growthGiftList : nullptr);
}

// The table row's id is matched with the giftId in the answer; a gift that the answer doesn't list
// is MISS.
BD_GIFTBAG_STATUS BlueGifts::GetGrowthGiftbagStatus(int32_t id) {
  const auto gift = FirstWhere(GetGrowthGiftBag(), [=](const auto& each) { return each->giftId == id; });
  return gift ? BD_GIFTBAG_STATUS{gift->rewardState} : BD_GIFTBAG_STATUS::MISS;
}

BLUE_DIAMOND_TYPE BlueGifts::GetBlueType(int32_t blueDiamondType) {
  return BlueIconsOf(blueDiamondType) ? BLUE_DIAMOND_TYPE{blueDiamondType} : BLUE_DIAMOND_TYPE::NONE;
}

BlueDiamondShowData BlueGifts::GetBlueDiamondShowIconIds(int32_t blueDiamondType, int32_t blueDiamondLv) {
  const auto icons = BlueIconsOf(blueDiamondType);
  if (!icons) return {};
  // The year is one bit on top of the plain type: 144 is 128 + 16. At level 3 it gives the icon
  // 9095200 + 3 = 9095203 and the year icon, while 16 gives the same level icon and 0.
  const bool is_yearly = blueDiamondType & static_cast<int32_t>(BLUE_DIAMOND_YEAR::OPEN);
  return {icons->level_zero + blueDiamondLv, is_yearly ? kBlueYearIcon : 0};
}

void CheckBlueDiamondGiftbagRedpoint(const RedPointList& entries) {
  const auto entry = FirstWhere(
      entries, [](const auto& each) { return EmRedPointType{each->type} == EmRedPointType::MICROTIPS; });
  // A list without this type leaves the flag and the dot as they were, but the notice below still
  // goes out.
  if (entry) {
    blue_gifts->isHaveRedpoint = entry->isLight == 1;
    SetDot(EmRedPointType::MICROTIPS, entry->isLight);
  }
  Publish(EmDataType::BlueDiamondGiftIconChange);
}

}  // namespace game
