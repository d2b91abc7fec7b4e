/*
 * Measures what a grid of the game's cells costs as its list grows, and what it costs to fill one
 * cell. CellList builds a settled list of heroes or items inside a signed-in game. ScrollCells
 * moves such a list by a fixed step each frame and counts the cells filled; FillCells skips the
 * scrolling, refills a single cell by hand and counts allocations.
 */
#include "data/heroes/hero_queries.h"
#include "data/items/rewards.h"
#include "engine/scene/template.h"
#include "enums/items.h"
#include "framework/ui_context.h"
#include "ratio.h"
#include "shell/game_content.h"
#include "support/allocations.h"
#include "support/running_game.h"
#include "tables/rows/items.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"

namespace game {
namespace {

class BenchAwardCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { node().GetComponent<AwardCtrl>()->SetRewardData(Data<RewardData>(), {true}); }
};

// A list of the game's own cells, with the sample tables and pictures.
struct CellList {
  CellList(int count, bool of_heroes) {
    game.SignIn("veteran");
    Node& sheet = World::Current().NewNode("sheet", UIPanelManagerLocal::Instance().UiRoot().Get());
    sheet.AddComponent<UIPanel>();
    const auto pieces = game.Content().Keep<Template>({"List", of_heroes ? "HeroListItem" : "NamedAward"});
    grid = pieces[0]->Instantiate(&sheet).GetComponentInChildren<UISuperGrid>();
    grid->fitTo->SetSize({800, 560});
    const Ref<Node> sample = &pieces[1]->Instantiate(&sheet);
    // The hero sample is used as it comes. The item sample gets the component that passes an
    // entry's reward on to the AwardCtrl of the same node.
    if (!of_heroes) sample->AddComponent<BenchAwardCell>();
    const HeroList& heroes = HeroQueries::GetAllHero();
    const auto items = ItemTemplateVODataCenter::All();
    constexpr auto kItem = static_cast<int32_t>(EItemType::NormalItem);
    std::vector<Shared<Record>> entries;
    // Entries repeat, so the count may exceed what the sample data holds. Items take turns among
    // the first 20 kinds, which must exist: entry 123 has kind 3 and the amount 23.
    for (size_t i = 0; std::ssize(entries) < count; ++i) {
      entries.push_back(of_heroes
                            ? Shared<Record>(heroes[i % heroes.size()])
                            : MakeRewardData({kItem, items[i % 20].itmeID, static_cast<int64_t>(i % 100)}));
    }
    grid->SetInfoList(entries, sample);
    game.Settle();
  }

  RunningGame game;
  Ref<UISuperGrid> grid;
};

// A frame in which the list moves by half a row, to and fro around its middle. Near its ends a list refills
// no cells, so a run from end to end would give the short list less to do.
template <int count, bool of_heroes>
void ScrollCells(benchmark::State& state) {
  constexpr int kFramesEachWay = 10;
  constexpr float kStep = 90;
  CellList list(count, of_heroes);
  const Ref<UIScrollView> view = list.grid->scrollview();
  list.grid->SelectItem(count / 2);
  // Goes three steps, or 270, back from the selected entry. The first ten frames then move 900 the
  // other way, to 630 beyond it, and the next ten return.
  view->MoveRelative({0, -kStep * (kFramesEachWay / 2 - 2)});
  list.game.Settle();
  int frame = 0, fills = 0;
  // Set after the list has settled, so the fills that built it are not counted.
  list.grid->onShowItem = [&](int) { ++fills; };
  for (auto _ : state) {
    // Frames 0 to 9 move one way and 10 to 19 the other, since frame / 10 is even and then odd.
    view->MoveRelative({0, frame++ / kFramesEachWay % 2 == 0 ? kStep : -kStep});
    list.game.Frames(1);
  }
  state.counters["fills"] = benchmark::Counter(fills, benchmark::Counter::kAvgIterations);
}
const Ratio kHeroCells("scrolling 10,000 hero cells, against 100", ScrollCells<10000, true>,
                       ScrollCells<100, true>, 1.3);
const Ratio kItemCells("scrolling 10,000 item cells, against 100", ScrollCells<10000, false>,
                       ScrollCells<100, false>, 1.3);

template <bool of_heroes>
void FillCells(benchmark::State& state) {
  CellList list(100, of_heroes);
  const auto& cells = list.grid->itemObjList();
  size_t next = 0, allocations = 0;
  // Points the first cell at the next of the 100 entries and refills it. One round through them
  // runs before the timing, so work done only at an entry's first showing stays out of the
  // figures.
  const auto fill = [&] {
    cells[0]->info = &list.grid->itemInfoList()[next++ % 100];
    cells[0]->SetInfo();
  };
  while (next < 100) fill();
  for (auto _ : state) {
    const size_t before = Allocations();
    fill();
    allocations += Allocations() - before;
  }
  // A sum over the whole run, not an average, so that even a single rare allocation shows.
  state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(FillCells<true>)->Name("filling a hero cell");
BENCHMARK(FillCells<false>)->Name("filling an item cell");

}  // namespace
}  // namespace game
