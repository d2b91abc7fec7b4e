#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/deadline.h"
#include "data/lists.h"
#include "protocol/common.h"
#include "tables/groups.h"
#include "tables/table.h"

// What the crystals of heroes and of artifacts have in common.
namespace game {

enum class ResonanceCrystalOperateType { PutIn = 1, TakeOut, ClearCooling };

// How a locked slot is paid for.
struct CrystalUnlockWay {
  int32_t number = 1;  // sent as consumeType
  Reward price;
  std::string description;  // empty if there is no way
};
// Prices are "kind|id|count". An item price holds while the player has enough; otherwise the second does.
CrystalUnlockWay ChooseUnlockWay(std::string_view first, std::string_view second,
                                 std::span<const std::string_view> keys);
Reward ReadCrystalPrice(std::string_view text);  // all 0 for fewer than three numbers

// The server's record of a slot.
class CrystalSlot {
 public:
  Shared<CrystalPos> serverData;

  bool SlotHaveHero() const { return GetHeroKey() > 0 && serverData->heroCode > 0; }
  int64_t GetHeroKey() const { return serverData ? serverData->heroKey : 0; }
  bool SlotInTheCooling() const { return !Cooled().Passed(); }
  Deadline Cooled() const { return serverData ? serverData->limitEndTime : Deadline(); }
};

// A slot with its row of the position table.
template <class Row>
struct CrystalSlotAt : Record, CrystalSlot {
  using Position = Row;
  Ptr<const Row> posTemplate;

  int32_t GetPosID() const { return posTemplate->id; }
  // By what the player has now.
  CrystalUnlockWay UnlockWay() const {
    return ChooseUnlockWay(posTemplate->parameter1, posTemplate->parameter2, posTemplate->key);
  }
};

// Rules over the slots of one crystal.
namespace crystal {

template <class Slot>
using Slots = std::vector<Shared<Slot>>;

constexpr std::string_view kLentLevelColor = "[88C7E7]";

// They are unlocked in their order.
constexpr bool CanUnlock(int32_t posId, int32_t unlocked) { return posId < 2 || unlocked >= posId - 1; }

inline Shared<CrystalPos> RecordAt(const std::vector<Shared<CrystalPos>>& records, int32_t posId) {
  return FirstWhere(records, [=](const auto& pos) { return pos->crystalPos == posId; });
}

// One slot for each of the table's first `count` rows.
template <class Slot>
void Build(Slots<Slot>& slots, int32_t count, const std::vector<Shared<CrystalPos>>& records) {
  slots.clear();
  for (const auto& row : DataCenter<typename Slot::Position>::All()) {
    if (std::ssize(slots) >= count) break;
    slots.push_back(MakeShared<Slot>());
    slots.back()->posTemplate = &row;
    slots.back()->serverData = RecordAt(records, row.id);
  }
}

template <class Slot>
void Update(const Slots<Slot>& slots, const Shared<CrystalPos>& pos) {
  const auto slot = FirstWhere(slots, [&](const auto& each) { return each->GetPosID() == pos->crystalPos; });
  if (slot) slot->serverData = pos;
}

template <class Slot>
int32_t CountFilled(const Slots<Slot>& slots) {
  return static_cast<int32_t>(std::ranges::count_if(
      slots, [](const auto& slot) { return slot->SlotIsUnlock() && slot->SlotHaveHero(); }));
}

template <class Slot>
bool HasFreeSlot(const Slots<Slot>& slots) {
  return std::ranges::any_of(slots, [](const auto& slot) {
    return slot->SlotIsUnlock() && !slot->SlotHaveHero() && !slot->SlotInTheCooling();
  });
}

template <class Slot>
bool Holds(const Slots<Slot>& slots, int64_t key) {
  return std::ranges::any_of(slots, [=](const auto& slot) { return slot->GetHeroKey() == key; });
}

template <class Slot>
std::string LevelText(const Slots<Slot>& slots, std::string_view level, int64_t key) {
  return key > 0 && Holds(slots, key) ? Join(kLentLevelColor, level, "[-]") : std::string(level);
}

// Highest level first, then by key.
template <class Entry>
void SortBaseline(std::vector<Shared<Entry>>& baseline, int32_t (Entry::*level)() const,
                  int64_t (Entry::*key)() const) {
  std::stable_sort(baseline.begin(), baseline.end(), [=](const auto& a, const auto& b) {
    return std::pair(std::invoke(level, *b), std::invoke(key, *a)) <
           std::pair(std::invoke(level, *a), std::invoke(key, *b));
  });
}

}  // namespace crystal
}  // namespace game
