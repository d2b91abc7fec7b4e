#include "panels/text_faults.h"

#include <algorithm>
#include <cctype>
#include <regex>

#include "engine/draw/screen.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"

namespace game {
namespace {

constexpr float kMinShrunkShare = 0.6f;
constexpr float kMaxOverhang = 10;  // a line is higher than its letters, and a badge may stand on an edge

bool LooksLikeKey(std::string_view text) {
  const auto of_key = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
  return (text.find('_') != text.npos && std::ranges::all_of(text, of_key)) || text.find("{0") != text.npos;
}

// The day on which clocks begin, in any time zone, or a number of a billion. No count is that high, but
// every moment is.
bool ShowsWrongMoment(const std::string& text) {
  static const std::regex wrong(R"((^|[^\d,])(1969|1970)([^\d,]|$)|\d(,?\d){9})");
  return std::regex_search(text, wrong);
}

// Only along the axes on which the label grows with its text; on the others its own box holds it.
bool Leaves(const UILabel& label, const Rect& text, const Rect& box) {
  const auto leaves = [](float start, float length, float box_start, float box_length) {
    return std::max(box_start - start, start + length - box_start - box_length) > kMaxOverhang;
  };
  return (label.GivenSize().x == 0 && leaves(text.x, text.width, box.x, box.width)) ||
         (label.GivenSize().y == 0 && leaves(text.y, text.height, box.y, box.height));
}

// The nearest sprite above the label on which it stands, else the screen. In a list that scrolls, only a
// sprite.
std::optional<Rect> GroundOf(const UILabel& label, const Rect& text) {
  for (const Node* node = label.node().Parent(); node; node = node->Parent()) {
    if (const auto panel = node->GetComponent<UIPanel>(); panel && panel->Clips()) return std::nullopt;
    const auto sprite = node->GetComponent<UIBasicSprite>();
    const auto rect = sprite && sprite->IsVisible() ? UISystem::RectOnScreen(*sprite) : std::nullopt;
    const Vec2 middle = text.Centre();
    const float inset = std::min(text.width / 2, 2 * kMaxOverhang);
    for (const float x : {text.x + inset, middle.x, text.x + text.width - inset}) {
      if (rect && rect->Contains(Vec2{x, middle.y})) return rect;
    }
  }
  return Rect{0, 0, MainScreen().Size().x, MainScreen().Size().y};
}

std::string_view FaultOf(const UILabel& label, const VisibleWidget& shown) {
  if (LooksLikeKey(shown.text)) return "is a key or a format";
  if (ShowsWrongMoment(shown.text)) return "tells a moment that never was, or one as a count";
  if (!label.Layout().Complete()) return "is cut off";
  if (label.Layout().FontSize() < label.FontSize() * kMinShrunkShare)
    return "shrinks too much to fit its box";
  const auto ground = GroundOf(label, shown.rect);
  return ground && Leaves(label, shown.rect, *ground) ? "leaves its box" : "";
}

}  // namespace

std::vector<std::string> TextFaults(const Node& root) {
  std::vector<std::string> faults;
  for (const VisibleWidget& shown : VisibleWidgets()) {
    const auto label = shown.node->GetComponent<UILabel>();
    if (!label || shown.type != label->Class().Name() || shown.text.empty() || !shown.node->IsUnder(&root))
      continue;
    const std::string_view fault = FaultOf(*label, shown);
    if (fault.empty()) continue;
    faults.push_back(Join("the text \"", shown.text, "\" of ", shown.node->Parent()->Name(), "/",
                          shown.node->Name(), " ", fault));
  }
  return faults;
}

}  // namespace game
