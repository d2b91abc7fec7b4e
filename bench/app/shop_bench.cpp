/*
 * Times a shop of 200 goods, as it opens and as it scrolls. LargeShop adds to the data center's
 * own list before the panel opens for the first time, so the panel is built with the full number.
 */
#include <benchmark/benchmark.h>

#include "data/shop/shop_data_center.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"
#include "panels/TotalShop.h"
#include "support/running_game.h"
#include "tables/rows/shop.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

// The market with 200 goods.
struct LargeShop {
  LargeShop() {
    game.SignIn("veteran");
    // Extends the list in place. New goods reuse the templates of the first 16, which must be
    // there already: the good at index 20 takes that of index 4.
    auto& goods = const_cast<ShopDataCenter::Offers&>(ShopDataCenter::ShopList(ShopDataCenter::GOLD_SHOP));
    while (goods.size() < 200) goods.push_back(MakeShared<ShopData>(*goods[goods.size() % 16]->tmpl));
    game.Open(panels::TotalShop);
  }

  RunningGame game;
};

void OpenShop(benchmark::State& state) {
  LargeShop shop;
  for (auto _ : state) {
    state.PauseTiming();
    shop.game.Pass(1);
    shop.game.Close(panels::TotalShop);
    state.ResumeTiming();
    ManagerOf(panels::TotalShop).OpenPanel(panels::TotalShop);
    shop.game.Frames(1);
    state.PauseTiming();
    // Without a first cell after one frame, the time would be that of an empty shop.
    if (!shop.game.IsShown("goodsGrid/0")) state.SkipWithError("the goods come later");
    state.ResumeTiming();
  }
}
BENCHMARK(OpenShop)->Name("the frame in which a shop of 200 goods opens")->Iterations(30);

void ScrollShop(benchmark::State& state) {
  LargeShop shop;
  const Ref<UISuperGrid> grid = shop.game.Find("goodsGrid").GetComponent<UISuperGrid>();
  int frame = 0;
  for (auto _ : state) {
    // Turns round every 40 frames: 40 to 79 move back, 80 to 119 forward again.
    grid->scrollview()->MoveRelative({0, ++frame % 80 < 40 ? 90.0f : -90.0f});
    shop.game.Frames(1);
  }
}
BENCHMARK(ScrollShop)->Name("a frame that scrolls it")->Iterations(400);

}  // namespace
}  // namespace game
