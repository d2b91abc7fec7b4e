#pragma once

#include "data/items/cost.h"
#include "engine/task.h"
#include "protocol/lottery.h"

namespace game {
struct LotteryTemplateVO;
}

// A search in one of the places of the treasure hunt.
namespace game::treasure_hunt {

enum class Times : int32_t { Once = 1, Ten = 10 };

// Some searches of each day are free there, and none is waited for now.
bool IsCountedFree(const LotteryTemplateVO& place, const LotteryInfo& state);
bool IsFreeNow(const LotteryTemplateVO& place, const LotteryInfo& state);
// What so many searches cost: the place's own item, or gems where there are too few of it and gems will do.
Cost CostOf(const LotteryTemplateVO& place, Times times);
int64_t CostOfTenSingle(const LotteryTemplateVO& place);  // in what ten at once cost

// Asks whatever has to be asked and paid for; then the search can be sent. Who goes on from the last finds
// has agreed to ten searches before.
KXTask<bool> MaySearch(Ptr<const LotteryTemplateVO> place, Times times, bool goes_on = false);
void SendSearch(const LotteryTemplateVO& place, Times times);

}  // namespace game::treasure_hunt
