/*
 * Times the bag's data without a screen: the arrival of 5,000 stacks, the change of a single one,
 * and the look-up of an item's icon and name. FullBag installs its own table and texts, then the
 * role, and only then sends the stacks. Where stacks arrive, FlushDots runs inside the measured
 * work, so the dots count too.
 */
#include <benchmark/benchmark.h>

#include "data/bag/bag_data_center.h"
#include "data/dots/dots.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "protocol/bag_info.h"
#include "shell/texts.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

constexpr int kOwnedItems = 5000;

Shared<ItemBagInfo> ItemStack(int64_t key, int32_t status = 0) {
  auto stack = MakeShared<ItemBagInfo>();
  stack->key = key;
  // As 7919 shares no factor with 5000, keys 1 to 5000 meet each item exactly once, in a scattered
  // order: key 1 has item 2920 and key 2 has 839.
  stack->itemId = static_cast<int32_t>(key * 7919 % kOwnedItems + 1);
  stack->count = 10;
  stack->statusType = status;
  return stack;
}

struct FullBag : Stores {
  FullBag() {
    std::string rows = "itmeID,nameID,type,piture,sort\n", texts;
    for (int id = 1; id <= kOwnedItems; ++id) {
      // Just 40 sort values for 5,000 items, so many items tie.
      rows += Join(id, ",item_name_", id, ",8,", id, ",", id % 40, "\n");
      // A name of this length does not fit inside a std::string itself, so copying one costs an
      // allocation that shows in the time.
      texts += Join("item_name_", id, " = A name too long for a short string\n");
    }
    LoadTables({{"ItemTemplateVO", rows}});
    Localization::Install(texts);
    LoadRole();
    for (int key = 1; key <= kOwnedItems; ++key) stacks->push_back(ItemStack(key));
    Load();
  }
  void Load() {
    Receive<GC_Show_ItemBagInfo_List_Msg>([&](auto& answer) {
      answer.bagType = BagDataCenter::Item;
      answer.showItemBagList = stacks;
    });
    FlushDots();
  }

  // Built once and kept, so that repeated calls of Load do not spend time on making stacks.
  Shared<List<Shared<ItemBagInfo>>> stacks = MakeShared<List<Shared<ItemBagInfo>>>();
};

// With the writing of the answer, which is the server's share. Goal: well within a frame of 33 ms.
void FiveThousandItemsArrive(benchmark::State& state) {
  FullBag bag;
  for (auto _ : state) bag.Load();
}
BENCHMARK(FiveThousandItemsArrive)->Unit(benchmark::kMillisecond);

// An item is added, changed and removed in turn. Goal: under 1 ms with its dots.
void OneItemChanges(benchmark::State& state) {
  FullBag bag;
  int32_t step = 0;
  for (auto _ : state) {
    bag.Receive<GC_UpDate_ItemBagInfo_List_Msg>([&](auto& answer) {
      answer.bagType = BagDataCenter::Item;
      // The key is 5001 each time, one past those of the full bag, and the status runs 1, 2, 0.
      answer.updateItemBagList->push_back(ItemStack(kOwnedItems + 1, ++step % 3));
    });
    FlushDots();
    benchmark::DoNotOptimize(OwnedCount(EItemType::NormalItem, 1001));
  }
}
BENCHMARK(OneItemChanges)->Unit(benchmark::kMicrosecond);

// Goal: under 1 µs.
void AnItemsIconAndName(benchmark::State& state) {
  FullBag bag;
  int32_t step = 0;
  for (auto _ : state) {
    // Steps of 7 visit items 8, 15, 22 and so on, and reach all 5,000 before one repeats.
    const ItemAppearance item = AppearanceOf(EItemType::NormalItem, (step += 7) % kOwnedItems + 1);
    // Uses both the icon and the name, so that neither look-up can be optimized away.
    benchmark::DoNotOptimize(item.iconID + item.Name().size());
  }
}
BENCHMARK(AnItemsIconAndName);

}  // namespace
}  // namespace game
