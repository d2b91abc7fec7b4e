/*
 * Lays out strings of three lamps down the tree from copies of one sample, the first ones lit in
 * colours and the rest grey and half transparent.
 */
#include "features/wishes/tree_lights.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

// The strings of lights on the wishing tree.
namespace game::wishes {
namespace {

const ComponentClass<UIChristmasLampArray> kLightsClass;

constexpr size_t kLamps = 3;  // on a string
constexpr std::string_view kBulbs[] = {"marks/dot_gold", "marks/dot_red", "marks/dot_green"};

}  // namespace

void UIChristmasLampArray::Show(size_t strings, size_t lit) {
  constexpr float kTop = 62, kHeight = 104, kSag = 5;
  for (size_t string = 0; string < strings; ++string) {
    // The middle of the string's share of the height. With 4 strings, string 0 has down 0.125, so
    // its outer lamps hang 13.75 to each side at height 49 and the middle one sags to 44.
    const float down = (static_cast<float>(string) + 0.5f) / static_cast<float>(strings);
    const float half = 8 + 46 * down;  // the tree widens
    for (size_t lamp = 0; lamp < kLamps; ++lamp) {
      const float side = static_cast<float>(lamp) - 1;
      UISprite& bulb = lamps_.At(string * kLamps + lamp, sample);
      bulb.node().SetActive(true);
      bulb.node().SetPosition({half * side, kTop - kHeight * down - (side == 0 ? kSag : 0), 0});
      const bool burns = string < lit;
      bulb.SetSprite(burns ? kBulbs[(string + lamp) % std::size(kBulbs)] : "marks/dot_grey");
      bulb.SetAlpha(burns ? 1 : 0.5f);
    }
  }
  // Lamps left from an earlier call with more strings would otherwise stay visible.
  lamps_.HideFrom(strings * kLamps);
}

}  // namespace game::wishes
