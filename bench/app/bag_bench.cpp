/*
 * Times the bag's panel with 5,000 stacks in it: a frame that opens it and a frame that changes
 * its tab. LargeBag signs in, hands the stacks to the data center as one message and opens the
 * panel once, so the loops begin with a panel that has been open before.
 */
#include <benchmark/benchmark.h>

#include "data/bag/bag_data_center.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"
#include "support/running_game.h"

namespace game {
namespace {

struct LargeBag {
  LargeBag() {
    game.SignIn("veteran");
    const auto kinds = ItemTemplateVODataCenter::All();
    GC_Show_ItemBagInfo_List_Msg stacks;
    stacks.bagType = BagDataCenter::Item;
    stacks.showItemBagList = MakeShared<List<Shared<ItemBagInfo>>>();
    for (size_t i = 0; i < 5000; ++i) {
      auto& stack = *stacks.showItemBagList->emplace_back(MakeShared<ItemBagInfo>());
      stack.key = static_cast<int64_t>(i + 1);
      // Keys are unique, from 1 to 5000, while the kinds repeat: with 300 kinds, stack 300 is of
      // the first kind again.
      stack.itemId = kinds[i % kinds.size()].itmeID;
      stack.count = static_cast<int32_t>(i);
    }
    BagDataCenter::ReceiveItemOrFragmentInBag(stacks);
    game.Open("City/UIBagPanel");
  }

  RunningGame game;
};

void OpenBag(benchmark::State& state) {
  LargeBag bag;
  for (auto _ : state) {
    state.PauseTiming();
    bag.game.Close("City/UIBagPanel");
    state.ResumeTiming();
    ManagerOf("City/UIBagPanel").OpenPanel("City/UIBagPanel");
    bag.game.Frames(1);
  }
}
BENCHMARK(OpenBag)->Name("the frame in which a bag of 5,000 stacks opens")->Iterations(30);

void ChangeTab(benchmark::State& state) {
  LargeBag bag;
  bool items = true;
  for (auto _ : state) {
    // The flag flips before it is read, so the first click goes to fragmentTab, the second to
    // itemTab, and no iteration clicks the same tab twice running.
    bag.game.Find((items = !items) ? "itemTab" : "fragmentTab").Send("OnClick");
    bag.game.Frames(1);
  }
}
BENCHMARK(ChangeTab)->Name("a frame that changes its tab");

}  // namespace
}  // namespace game
