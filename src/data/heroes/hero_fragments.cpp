/*
 * Keeps the player's stacks of hero fragments in the shared state and applies the server's
 * messages to them. A full list rebuilds the stacks, while an update removes, adds or recounts
 * single ones. Added and recounted stacks pass through Evaluate, which settles couldCompound
 * before the sort value because the second is computed from the first. The messages don't sort the
 * list, so its order, and with it each index, holds only until the next change or call of
 * SortHeroDebrisList.
 */
#include "data/heroes/hero_fragments.h"

#include <algorithm>

#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "enums/items.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

// Matched against statusType of the server's records, so the order of the names is fixed.
enum FragmentChange { kFragmentRemoved, kFragmentAdded, kFragmentCounted };
constexpr int64_t kSortValuePerFragment = 100000000;
// Equals 100000 fragments. A stack that can be compounded therefore ranks above the incomplete
// ones as long as their counts stay below that.
constexpr int64_t kSortValueOfCompoundable = 10000000000000;

void Evaluate(HeroDebrisData& stack) {
  HeroFragments::UpdateCanCompound(stack);
  HeroFragments::CalculateHeroDebrisSortValue(stack);
}

void AddFragments(const Shared<HeroFragmentMsgBean>& record) {
  auto stack = MakeShared<HeroDebrisData>();
  stack->heroDebrisServerData = record;
  stack->heroDebrisTmpl = HeroFragmentTemplateVODataCenter::GetTemplateVO(record->heroFragmentId, false);
  // The stack is kept all the same. It can't be compounded, and its sort value stays 0, which puts
  // it behind the others after a sort.
  if (!stack->heroDebrisTmpl) {
    LogError("hero debris template id = ", record->heroFragmentId, " could not found");
  }
  Evaluate(*stack);
  HeroStore::State().heroDebrisDataList.push_back(std::move(stack));
}

bool RecountFragments(const HeroFragmentMsgBean& record) {
  // Matches by the key of the stack, whereas removal goes by heroFragmentId.
  const auto stack = FirstWhere(HeroFragments::GetHeroDebrisData(), [&](const auto& held) {
    return held->heroDebrisServerData->key == record.key;
  });
  if (!stack) return false;
  stack->heroDebrisServerData->count = record.count;
  Evaluate(*stack);
  return true;
}

// Returns whether to publish. An unknown status or a recount of a stack that isn't held gives
// false; a removal gives true even if nothing matched.
bool ApplyFragmentChange(const Shared<HeroFragmentMsgBean>& record) {
  switch (record->statusType) {
    case kFragmentRemoved: HeroFragments::RemoveHeroDebris(record->heroFragmentId); return true;
    case kFragmentAdded: AddFragments(record); return true;
    case kFragmentCounted: return RecountFragments(*record);
    default: return false;
  }
}

int32_t IndexOfFragments(int32_t id) {
  return IndexWhere(HeroFragments::GetHeroDebrisData(),
                    [&](const auto& stack) { return stack->heroDebrisServerData->heroFragmentId == id; });
}

}  // namespace

void HeroFragments::OnHeroDebrisListReceived(std::span<const Shared<HeroFragmentMsgBean>> beanList) {
  // The message stands for everything the player has, so stacks it doesn't list are gone.
  State().heroDebrisDataList.clear();
  for (const auto& record : beanList) AddFragments(record);
  TouchDots(HeroDots::FormationHeroCouldStrength);
  TouchDots(HeroDots::FormationHeroCouldUpGrade);
  TouchDots(HeroDots::FormationHeroCouldAwaken);
}

void HeroFragments::OnUpdateDebrisList(const GC_Update_HeroFragment_Info_Msg& msg) {
  for (const auto& record : *msg.updateHeroFragmentList) {
    // Publishes once per applied record, so listeners can run while later records of the same
    // message are still to come.
    if (ApplyFragmentChange(record)) Publish(EmDataType::FRAGMENT_IN_SLOT);
  }
}

void HeroFragments::UpdateCanCompound(HeroDebrisData& stack) {
  stack.couldCompound =
      stack.heroDebrisTmpl && stack.heroDebrisServerData->count >= stack.heroDebrisTmpl->synthesis;
}

void HeroFragments::CalculateHeroDebrisSortValue(HeroDebrisData& stack) {
  if (!stack.heroDebrisTmpl) return;
  const HeroFragmentMsgBean& record = *stack.heroDebrisServerData;
  // 25 fragments with id 1203, of which 20 are needed, give 2500000000 + 1203 + 10000000000000 =
  // 10002500001203. The count thus weighs more than the id, which only separates equal counts. The
  // int64_t factor keeps the product from overflowing 32 bits.
  stack.sortValue = record.count * kSortValuePerFragment + record.heroFragmentId +
                    (stack.couldCompound ? kSortValueOfCompoundable : 0);
}

void HeroFragments::RecalculateDebrisSortValue() {
  for (const auto& stack : GetHeroDebrisData()) Evaluate(*stack);
}

void HeroFragments::RemoveHeroDebris(int32_t debrisID) {
  HeroDebrisList& stacks = State().heroDebrisDataList;
  if (const int32_t index = IndexOfFragments(debrisID); index >= 0) stacks.erase(stacks.begin() + index);
}

void HeroFragments::SortHeroDebrisList() {
  HeroDebrisList& stacks = State().heroDebrisDataList;
  std::stable_sort(stacks.begin(), stacks.end(),
                   [](const auto& a, const auto& b) { return HeroDebrisSortFunc(a, b) < 0; });
}

int32_t HeroFragments::HeroDebrisSortFunc(const Shared<HeroDebrisData>& a, const Shared<HeroDebrisData>& b) {
  // Negative when a has the higher value, so the highest comes first: 500 against 300 gives 0 - 1
  // = -1.
  return (a->sortValue < b->sortValue) - (a->sortValue > b->sortValue);
}

Shared<HeroDebrisData> HeroFragments::GetHeroDebrisDataByIndex(int32_t index) {
  return EntryAt(GetHeroDebrisData(), index);
}

Shared<HeroDebrisData> HeroFragments::GetHeroDebrisDataByID(int32_t heroId) {
  return FirstWhere(GetHeroDebrisData(), [&](const auto& stack) {
    // Compares the heroID of the table row, while GetHeroDebrisCountByID expects the id of the
    // fragment itself.
    return stack->heroDebrisTmpl && stack->heroDebrisTmpl->heroID == heroId;
  });
}

int32_t HeroFragments::GetHeroDebrisCountByID(int32_t id) {
  // An id that isn't held gives a negative index, which has to come back as null here for the
  // count to be 0.
  const auto stack = GetHeroDebrisDataByIndex(IndexOfFragments(id));
  return stack ? stack->heroDebrisServerData->count : 0;
}

HeroDebrisList HeroFragments::GetCanComposeDebrisData() {
  // couldCompound is set only for stacks with a table row, so it must be tested before star is
  // read.
  return Where(GetHeroDebrisData(),
               [](const auto& stack) { return stack->couldCompound && stack->heroDebrisTmpl->star > 4; });
}

int32_t HeroFragments::GetFisrtCompoundableFramentIndex() {
  // First in the present order, so sorting the list can change the answer.
  return IndexWhere(GetHeroDebrisData(), [](const auto& stack) { return stack->couldCompound; });
}

const HeroDebrisList& HeroFragments::GetHeroDebrisData() { return State().heroDebrisDataList; }

bool HeroFragments::HasBlankScraps() {
  return std::ranges::any_of(UniversalFragmentTemplateVODataCenter::All(), [](const auto& row) {
    return OwnedCount(EItemType::NormalItem, row.universalFragmentID) > 0;
  });
}

}  // namespace game
