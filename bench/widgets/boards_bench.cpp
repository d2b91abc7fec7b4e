/*
 * Measures what a frame costs while a map's view follows a moving marker, once with 200 places and
 * once with 20. Board builds the whole scene and runs a first frame in its constructor, so the
 * timed loop holds only the marker's step and the frame it causes.
 */
#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/root.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "ratio.h"
#include "widgets/boards/walked_map.h"

namespace game {
namespace {

// A map with so many places, each of a plate, an icon and a mark.
struct Board {
  explicit Board(int places) {
    std::vector<std::string> errors;
    board = Template::Parse(R"({"components": [{"type": "UIWidget", "width": 1200, "height": 600},
        {"type": "WalkedMap", "view": "view", "map": "view/map"}], "children": [
      {"name": "view", "components": [{"type": "UIPanel", "clipFrame": ".."},
          {"type": "UIScrollView", "movement": "unrestricted", "contentPivot": "center"}], "children": [
        {"name": "map", "components": [{"type": "UIWidget", "width": 4000, "height": 2000}], "children": [
          {"name": "land"}, {"name": "marker", "children": [{"name": "figure"}]}]}]}]})",
                            "board", {}, errors);
    Node& shown = board->Instantiate(&root.node());
    map = shown.GetComponent<WalkedMap>();
    Node& land = *shown.FindInTree("land");
    for (int i = 0; i < places; ++i) {
      Node& place = world.NewNode("place", &land);
      // Twenty places to a row, 180 apart: place 0 lies at (-1800, -900), place 199 at (1620,
      // 720). The run with 20 places fills just the first row.
      place.SetPosition({static_cast<float>(i % 20) * 180 - 1800, static_cast<float>(i / 20) * 180 - 900, 0});
      for (int part = 0; part < 3; ++part) {
        auto& picture = world.NewNode("part", &place).AddComponent<UITexture>();
        picture.SetTexture(&sheet);
        picture.SetSize({100, 100});
      }
    }
    world.Frame(0.03);
  }

  // The order matters: the pictures point to the sheet, which therefore goes last, and the
  // interface and its root are made from the world.
  Texture sheet{Image(8, 8, {255, 255, 255})};
  World world;
  UISystem ui{world};
  UIRoot& root = UIRoot::Make(world);
  std::unique_ptr<Template> board;
  Ref<WalkedMap> map;
};

// A frame in which the view follows the marker.
template <int places>
void Follow(benchmark::State& state) {
  Board board(places);
  float x = 0, way = 12;
  for (auto _ : state) {
    // The marker turns after it has passed the limit: 109 steps of 12 reach 1308, and the next one
    // leads back to 1296.
    if (std::abs(x += way) > 1300) way = -way;
    board.map->StandAt({x, 0});
    board.world.Frame(0.016);
  }
}
const Ratio kFollow("walking among 200 places, against 20", Follow<200>, Follow<20>, 12);

}  // namespace
}  // namespace game
