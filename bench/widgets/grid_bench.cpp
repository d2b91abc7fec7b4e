/*
 * Measures a grid of hero cells in two ways: scrolling a long list against a short one, and
 * showing a list in a new order against merely copying and reversing it. HeroList builds the view,
 * a sample cell and the heroes, hands them to the grid and runs one frame, so the timed loops
 * begin with a list that is set up.
 */
#include "engine/draw/font.h"
#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/root.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "ratio.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

struct Hero : Record {
  std::string level = "47";
  Color color;
};

class HeroCell : public UISuperGridItemCtrl {
 public:
  // Sets both the text and the colour, so a cell that is given another hero keeps nothing of the
  // one before.
  void SetInfo() override {
    const auto hero = Data<Hero>();
    level->SetText(hero->level);
    frame->SetColor(hero->color);
  }

  Field<UILabel> level{"level"};
  Field<UITexture> frame{"frame"};
};
const ComponentClass<HeroCell> kCell("BenchCell");

// Rows of four heroes each in a view of 640 x 560.
struct HeroList {
  explicit HeroList(int count) {
    UILabel::SetDefaultFont(&font);
    Node& node = world.NewNode("view", &root.node());
    node.AddComponent<UIPanel>().clipSize = Vec2{640, 560};
    view = &node.AddComponent<UIScrollView>();
    Node& sample = world.NewNode("cell", &root.node());
    auto& frame = sample.AddComponent<UITexture>();
    frame.SetTexture(&sheet);
    // Scroll counts with this height of 170 for a row; change both together.
    frame.SetSize({150, 170});
    cell = &sample.AddComponent<HeroCell>();
    cell->frame = &frame;
    cell->level = &world.NewNode("level", &sample).AddComponent<UILabel>();

    for (int i = 0; i < count; ++i) {
      heroes.push_back(MakeShared<Hero>());
      heroes.back()->level = std::to_string(i % 100);
    }
    Node& at = world.NewNode("grid", &node);
    at.SetPosition({-240, 190});
    grid = &at.AddComponent<UISuperGrid>();
    grid->maxPerLine = 4;
    grid->SetInfoList(heroes, cell);
    world.Frame(0.03);
  }

  // The font points to the sheet and the root is made from the world, so each must be declared
  // after what it uses.
  Texture sheet{Image(8, 8, {255, 255, 255})};
  Font font{&sheet, {{U"", {0, 0, 8, 8}, {}, 10}}, 20, 20};
  World world;
  UISystem ui{world};
  UIRoot& root = UIRoot::Make(world);
  Ref<UIScrollView> view;
  Ref<UISuperGrid> grid;
  Ref<HeroCell> cell;
  std::vector<Shared<Hero>> heroes;
};

// A frame in which a list of `count` heroes moves by half a row, to and fro between its ends.
template <int count>
void Scroll(benchmark::State& state) {
  HeroList list(count);
  // The end is the height of all rows less the view's 560: 3690 for 100 heroes, 424440 for 10,000.
  constexpr float kStep = 85, kEnd = static_cast<float>(count / 4) * 170 - 560;
  float way = kStep;
  for (auto _ : state) {
    const float offset = list.grid->GetCurrentOffset();
    // Turns before a step would cross an end, so with 100 heroes the last stop is 43 steps of 85,
    // at 3655.
    if (offset + way < 0 || offset + way > kEnd) way = -way;
    list.view->MoveRelative({0, way});
    list.world.Frame(0.03);
  }
}
const Ratio kScroll("scrolling 10,000 heroes, against 100", Scroll<10000>, Scroll<100>, 1.2);

// A new order of all heroes, as after a tap on "sort".
void ShowAgain(benchmark::State& state) {
  HeroList list(10000);
  for (auto _ : state) {
    // Reversed in place, so each pass gives the grid another order than the last one.
    std::ranges::reverse(list.heroes);
    list.grid->SetInfoList(list.heroes, list.cell);
  }
}
void Reverse(benchmark::State& state) {
  HeroList list(10000);
  for (auto _ : state) {
    // Copies the shared pointers, not the heroes.
    std::vector<Shared<Hero>> copy = list.heroes;
    std::ranges::reverse(copy);
    benchmark::DoNotOptimize(copy.data());
  }
}
const Ratio kShow("showing 10,000 heroes anew, against copying their list", ShowAgain, Reverse, 20);

}  // namespace
}  // namespace game
