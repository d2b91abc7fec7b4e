/*
 * When its node wakes, looks up the configured scenery name in a fixed table and, on a match,
 * swaps the node's fan sprite for a paper one tinted with that scenery's colour. It runs on waking
 * only, so a later change of the name has no effect.
 */
#include <algorithm>
#include <iterator>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

struct PlaceColour {
  std::string_view scenery;
  Color colour;
};
constexpr PlaceColour kPlaceColours[] = {
    {"AboveTheClouds", Color::Hex(0x8CC3E6)}, {"AutumnHills", Color::Hex(0xE88A3E)},
    {"Coast", Color::Hex(0x4E9BCB)},          {"Desert", Color::Hex(0xC98A58)},
    {"GreatHall", Color::Hex(0xB0587E)},      {"NightValley", Color::Hex(0x6B78C4)},
    {"Nightfall", Color::Hex(0x9A6FB8)},      {"Orchard", Color::Hex(0xE59AB4)},
    {"Quarry", Color::Hex(0xA39C9E)},         {"SnowyPass", Color::Hex(0x9CC0D6)}};

// Gives the fan behind a dialog the colour of its topic's landscape, unless the layout has chosen another
// fan.
class FanOfPlace : public Component {
 public:
  void OnWake() override {
    const auto fan = node().GetComponent<UISprite>();
    // The match is exact, including case; a name without an entry leaves the sprite and its colour
    // as laid out.
    const auto place = std::ranges::find(kPlaceColours, std::string_view(scenery_), &PlaceColour::scenery);
    if (fan->SpriteName() != kUsual || place == std::end(kPlaceColours)) return;
    fan->SetSprite("ui/fan_paper");
    fan->SetColor(place->colour);
  }

 private:
  static constexpr std::string_view kUsual = "ui/fan_teal";
  Field<std::string> scenery_{"scenery"};
};
const ComponentClass<FanOfPlace> kFanOfPlaceClass;

}  // namespace
}  // namespace game
