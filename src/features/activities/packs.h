#pragma once

#include "data/activities/activity_record.h"
#include "widgets/items/pack_list.h"

// What activities sell in packs.
namespace game::activities {

using Items = List<Shared<ActivityItemBean>>;

constexpr int32_t kForItem = 2;  // a GiftsTemplateVO::mode: sold for the game's own things, not for money

// Packs for money, each as often as its `progress` allows, "bought#limit". Its `jumpTo` is the product.
std::vector<Pack> MoneyPacks(const OperationActiviyData& activity);
// The packs of a day, week or month. Those for gems come first, the cheapest on top; sold-out ones last.
std::vector<Pack> PeriodPacks(const OperationActiviyData& activity);
// The pack of a chain that can be bought now, or else the last one that was; alone in its list, as the others
// are lists, too.
std::vector<Pack> CurrentPack(const OperationActiviyData& activity);
Shared<ActivityItemBean> CurrentOf(const Items& chain);  // null without any

}  // namespace game::activities
