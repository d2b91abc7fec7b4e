/*
 * Times whole frames of a screen with 1,000 widgets, at rest and while scrolling, against adding
 * the quads of 1,000 sprites anew. The goal for both is half of that baseline. Screen1000 builds
 * the grid and runs it in before a benchmark's loop begins.
 */
#include <memory>

#include "engine/draw/sprite_shape.h"
#include "engine/draw/texture.h"
#include "engine/input.h"
#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/root.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "ratio.h"

namespace game {
namespace {

constexpr int kWidgets = 1000;

// A scrolled grid of 100 cells with ten widgets each, one of them anchored.
struct Screen1000 {
  Screen1000() {
    auto& grid = world.NewNode("grid", &view.node()).AddComponent<UIGrid>();
    grid.maxPerLine = 10;
    // Each of the 100 cells is a widget itself and holds nine parts, which makes 1,000.
    for (int i = 0; i < kWidgets / 10; ++i) {
      auto& cell = world.NewNode("cell", &grid.node()).AddComponent<UITexture>();
      cell.SetSize({100, 100});
      for (int k = 1; k < 10; ++k) {
        auto& part = world.NewNode("part", &cell.node()).AddComponent<UITexture>();
        part.SetTexture(&Texture::White());
        part.SetSize({20, 20});
        if (k == 1) part.left = Edge{0, 4, true};
      }
    }
    view.Panel().clipSize = Vec2{1000, 600};
    // Untimed frames give the grid and the anchored parts time to settle.
    for (int i = 0; i < 3; ++i) world.Frame(0.03);
  }
  // The order matters: the members below take the world, the input or the root in their
  // initialisers. The constructor's body runs after them and can use the view.
  World world;
  Input input{world};
  PointerEvents pointer{world, input};
  UISystem ui{world};
  UIRoot& root = UIRoot::Make(world);
  UIScrollView& view = world.NewNode("view", &root.node()).AddComponent<UIScrollView>();
};

// What drawing anew in each frame would cost without any order, places or fading.
void QuadsAnew(benchmark::State& state) {
  AtlasSprite picture;
  picture.size = {8, 8};
  SpriteShape shape;
  shape.box = {0, 0, 20, 20};
  shape.type = SpriteType::Sliced;
  Quads quads;
  for (auto _ : state) {
    quads.clear();
    for (int i = 0; i < kWidgets; ++i) AddSprite(quads, picture, shape);
    benchmark::DoNotOptimize(quads.data());
  }
}

void SteadyPanel(benchmark::State& state) {
  Screen1000 screen;
  for (auto _ : state) screen.world.Frame(0.03);
}

void ScrolledPanel(benchmark::State& state) {
  Screen1000 screen;
  float way = 1;
  for (auto _ : state) {
    // The sign flips in every pass, so the view moves by -1, then by 1, and stays near its start
    // however long the run is.
    screen.view.MoveRelative({0, way = -way, 0});
    screen.world.Frame(0.03);
  }
}

const Ratio kSteady("frame of a steady panel of 1,000 widgets", SteadyPanel, QuadsAnew, 0.5);
const Ratio kScrolled("the same while it scrolls", ScrolledPanel, QuadsAnew, 0.5);

}  // namespace
}  // namespace game
