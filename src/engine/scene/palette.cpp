/*
 * Looks up colours by name and fits colours from elsewhere to the game's own tones. Find() splits
 * an optional percentage off the name and searches kNamedColors from the top. Ink() returns near
 * greys and colours that already read well early; the rest goes through HueOf() to a row of kInks,
 * which has one tone for paper and one for the dark ground. Both work on constant tables alone and
 * keep no state.
 */
#include "engine/scene/palette.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace game::palette {
namespace {

// Layouts write these strings, so renaming one breaks those that use it. The name "gold" and the
// constant kGold are two different tones, E3B420 and EFAE3C.
constexpr std::pair<std::string_view, Color> kNamedColors[] = {{"text", kText},
                                                               {"quiet", kQuiet},
                                                               {"gain", kGain},
                                                               {"lack", kLack},
                                                               {"onDark", kOnDark},
                                                               {"quietOnDark", kQuietOnDark},
                                                               {"gainOnDark", kGainOnDark},
                                                               {"lackOnDark", kLackOnDark},
                                                               {"outline", Color::Hex(0x33233F)},
                                                               {"card", Color::Hex(0xF8EBD1)},
                                                               {"edge", Color::Hex(0xBF9E68)},
                                                               {"line", Color::Hex(0xC9A971)},
                                                               {"inset", Color::Hex(0xE6D2AA)},
                                                               {"kraft", Color::Hex(0xCDB088)},
                                                               {"dark", Color::Hex(0x3F2E4B)},
                                                               {"slot", Color::Hex(0x2E2138)},
                                                               {"main", Color::Hex(0xCB4630)},
                                                               {"teal", Color::Hex(0x2F7F7A)},
                                                               {"plum", Color::Hex(0x5D4270)},
                                                               {"lamp", Color::Hex(0xFFC978)},
                                                               {"shadow", Color::Hex(0x1D1226)},
                                                               {"plain", Color::Hex(0xFFFFFF)},
                                                               {"white", Color::Hex(0xCFC6B4)},
                                                               {"green", Color::Hex(0x5B9A4C)},
                                                               {"blue", Color::Hex(0x3E7FBF)},
                                                               {"purple", Color::Hex(0x8757B3)},
                                                               {"red", Color::Hex(0xC93A36)},
                                                               {"gold", Color::Hex(0xE3B420)},
                                                               {"orange", Color::Hex(0xE4842B)}};

// By hue, in degrees.
struct InkTone {
  float below;
  Color on_paper, on_dark;
};
// A row reaches from the bound before it up to its own, itself excluded, so the rows must stay
// sorted. Red lies at both ends of the circle and has two rows. The last bound is 361 because
// HueOf() may round up to 360 itself, and Ink() needs a row for that too.
constexpr InkTone kInks[] = {{15, kLack, kLackOnDark},
                             {32, Color::Hex(0xA34E14), Color::Hex(0xF5A866)},
                             {68, Color::Hex(0x86590C), kGold},
                             {170, kGain, kGainOnDark},
                             {255, Color::Hex(0x285E96), Color::Hex(0x95C6EF)},
                             {330, Color::Hex(0x70409B), Color::Hex(0xD3ACF1)},
                             {361, kLack, kLackOnDark}};

// Needs high > low, which Ink() ensures by returning greys early. The leading channel picks a
// third of the circle and the other two the place in it: (1, 0.5, 0) gives sector 0.5, so 30
// degrees. Only a leading red can fall below zero.
float HueOf(Color c, float low, float high) {
  const float sector = high == c.r   ? (c.g - c.b) / (high - low)
                       : high == c.g ? (c.b - c.r) / (high - low) + 2
                                     : (c.r - c.g) / (high - low) + 4;
  return sector < 0 ? sector * 60 + 360 : sector * 60;
}

}  // namespace

Color Ink(Color color, bool on_paper) {
  const auto [low, high] = std::minmax({color.r, color.g, color.b});
  // A near grey has too little hue to go by. On paper a light one would be lost and becomes kText,
  // so white turns dark there but stays white on the dark ground.
  if (high - low < 0.2f) return on_paper && high > 0.6f ? kText.WithAlpha(color.a) : color;
  // Dark enough for paper, or pale enough for the dark ground: (1, 0.5, 0) fails both tests and
  // becomes A34E14 or F5A866.
  const bool legible = on_paper ? high < 0.75f : low > 0.45f * high;
  if (legible) return color;
  const InkTone& ink =
      *std::ranges::find_if(kInks, [hue = HueOf(color, low, high)](auto& each) { return hue < each.below; });
  return (on_paper ? ink.on_paper : ink.on_dark).WithAlpha(color.a);
}

std::optional<Color> Find(std::string_view name) {
  unsigned percent = 100;
  if (const size_t blank = name.find(' '); blank != name.npos) {
    // Only digits may stand between the first blank and the closing %: "shadow 60%" gives alpha
    // 0.6, while "shadow 60", "shadow %" and "shadow 101%" are no colours at all.
    const char* end = name.data() + name.size() - 1;
    if (*end != '%') return std::nullopt;
    const auto [stop, error] = std::from_chars(name.data() + blank + 1, end, percent);
    if (error != std::errc() || stop != end || percent > 100) return std::nullopt;
    name = name.substr(0, blank);
  }
  for (const auto& [known, color] : kNamedColors) {
    if (known == name) return color.WithAlpha(static_cast<float>(percent) / 100);
  }
  return std::nullopt;
}

}  // namespace game::palette
