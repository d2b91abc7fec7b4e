/*
 * Turns what a panel shows into lines of text that can be compared between two looks, although
 * clocks have gone on and cells have been renumbered. LookAt gathers texts, colours, dots and
 * disabled buttons by the button or cell they belong to, and LineOf takes the times out of each
 * gathered text and keeps them as seconds. Without then subtracts one look from another by means
 * of SameLine, and Told puts the times back for a message. PlaceOf and IsInSight also serve other
 * checks of panels.
 */
#include "panels/sight.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <regex>

#include "core/durations.h"
#include "engine/ui/button.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/city/function_buttons.h"
#include "framework/dots/dot_widgets.h"
#include "shell/format_time.h"
#include "widgets/grid/super_grid_item.h"

namespace game {
namespace {

// The furthest that two readings of one clock may lie apart and still count as the same.
constexpr int64_t kBetweenLooks = 600;  // seconds
constexpr std::string_view kTimePlace = "<t>";

// "2 days 03:15:00", "12:30", "5 h 20 min", "3 days".
const std::regex& TimePattern() {
  // The clock form comes first, so "2 days 03:15:00" is one time and not "2 days" followed by a
  // clock. The word boundary after a unit keeps "5 more" from being read as five minutes.
  static const std::regex pattern(
      R"((?:(\d+) ?d(?:ays?)?,? ?)?(\d{1,3}):(\d\d)(?::(\d\d))?)"
      R"(|(\d+) ?(days?|hours?|minutes?|seconds?|min|[dhms])\b(?: (\d+) ?([hms])\b)?)");
  return pattern;
}

// Groups 1 to 4 belong to the clock form, 5 to 8 to numbers with units. A group that did not match
// counts as 0.
int64_t SecondsOf(const std::smatch& found) {
  const auto number = [&](size_t group) -> int64_t {
    return found[group].matched ? int64_t{std::stoll(found[group])} : 0;
  };
  const auto counted = [&](size_t group) -> int64_t {
    if (!found[group].matched) return 0;
    // The first letter is enough, since "min" and "minutes" both begin with m.
    const char unit = found[group + 1].str()[0];
    return number(group) * (unit == 'd' ? 86400 : unit == 'h' ? 3600 : unit == 'm' ? 60 : 1);
  };
  // "5 h 20 m" gives 18000 + 1200 = 19200.
  if (found[5].matched) return counted(5) + counted(7);
  // Of two numbers the first are hours, next to days and to seconds, and minutes otherwise.
  const bool has_hours = found[1].matched || found[4].matched;
  // "12:30" gives 750, but "1 day 12:30" gives 86400 + 45000 = 131400.
  return number(1) * 86400 +
         (has_hours ? number(2) * 3600 + number(3) * 60 + number(4) : number(2) * 60 + number(3));
}

// The button or cell to which something belongs, or itself.
const Node& OwnerOf(const Node& node, const Node& panel) {
  // The nearest owner wins, and the panel itself is never one.
  for (const Node* above = &node; above && above != &panel; above = above->Parent()) {
    if (above->GetComponent<UISuperGridItemCtrl>() || above->GetComponent<city::FunctionBtnCtrl>())
      return *above;
  }
  return node;
}

bool IsSeen(const Node& node) { return node.IsActiveInScene() && !node.UiHidden(); }

std::vector<std::string> TextsBelow(const Node& owner) {
  std::vector<std::string> texts;
  for (const UILabel* label : owner.GetComponentsInChildren<UILabel>()) {
    if (IsSeen(label->node()) && !label->Text().empty()) texts.push_back(TextInColors(*label));
  }
  return texts;
}

}  // namespace

// A hidden ancestor hides the node as well, so the whole way up is asked.
bool IsInSight(const Node& node) {
  if (!node.IsActiveInScene()) return false;
  for (const Node* above = &node; above; above = above->Parent()) {
    if (above->UiHidden()) return false;
  }
  return true;
}

// Counts the steps from the first node up to an ancestor that also holds the other. Only the first
// node's side counts, so swapping the two may change the result.
int Distance(const Node& one, const Node& other) {
  int steps = 0;
  for (const Node* above = &one; above && !other.IsUnder(above); above = above->Parent()) ++steps;
  return steps;
}

std::string PlaceOf(const Node& node, const Node& panel) {
  std::string place;
  for (const Node* above = &node; above && above != &panel; above = above->Parent()) {
    const std::string& name = above->Name();
    // Names made of digits alone become "#", so "list/12/name" and "list/3/name" are one place and
    // a cell may move without seeming new.
    const bool is_cell = name.find_first_not_of("0123456789") == name.npos;
    place = Join(is_cell ? "#" : name, place.empty() ? "" : "/", place);
  }
  return place;
}

std::string TextInColors(const UILabel& label) {
  std::string text = WithoutMarkup(label.Text()), last;
  std::vector<TextRun> runs;
  ParseMarkup(label.Text(), label.GetColor(), runs);
  for (const TextRun& run : runs) {
    const auto part = [](float share) { return static_cast<int>(std::lround(share * 255)); };
    char color[16];
    std::snprintf(color, sizeof color, " #%02X%02X%02X", part(run.color.r), part(run.color.g),
                  part(run.color.b));
    // A colour is added only where it changes: red, red, white gives two codes, and red, white,
    // red gives three.
    if (run.hidden || last == color) continue;
    text += color;
    last = color;
  }
  return text;
}

SeenLine LineOf(std::string place, std::string_view text) {
  SeenLine line{std::move(place), {}, {}};
  std::string rest(text);
  // The match points into rest, so the seconds and the prefix must be taken before rest is
  // replaced. "Ends in 12:30" becomes "Ends in <t>" with 750 seconds.
  for (std::smatch found; std::regex_search(rest, found, TimePattern());) {
    line.seconds.push_back(SecondsOf(found));
    line.text += Join(found.prefix().str(), kTimePlace);
    rest = found.suffix();
  }
  line.text += rest;
  return line;
}

bool SameLine(const SeenLine& a, const SeenLine& b) {
  const auto same_time = [](int64_t x, int64_t y) {
    // A clock that has run out differs from one still running: 900 and 300 are the same, 30 and 0
    // are not.
    return (x == 0) == (y == 0) && std::abs(x - y) <= kBetweenLooks;
  };
  return a.place == b.place && a.text == b.text && std::ranges::equal(a.seconds, b.seconds, same_time);
}

std::string Told(const SeenLine& line) {
  std::string text = line.text;
  // Each replacement uses up the first mark left, so the times return in the order in which LineOf
  // took them.
  for (const int64_t each : line.seconds)
    text.replace(text.find(kTimePlace), kTimePlace.size(), MUtils::ClockText(each));
  return Join(line.place, " \"", text, "\"");
}

Sight LookAt(std::string_view name, const Node& panel) {
  std::map<const Node*, std::vector<std::string>> texts;  // by owner
  for (const VisibleWidget& widget : VisibleWidgets()) {
    if (!widget.node->IsUnder(&panel) || widget.type != "UILabel" || widget.text.empty()) continue;
    const Node& owner = OwnerOf(*widget.node, panel);
    // The first visible label of an owner brings in all its texts, and later ones change nothing.
    texts.try_emplace(&owner, TextsBelow(owner));
  }
  for (const DotMark* dot : panel.GetComponentsInChildren<DotMark>()) {
    const Node& owner = OwnerOf(dot->node(), panel);
    // A dot counts beside an owner that shows text, or alone if it has no owner.
    const bool has_owner = texts.contains(&owner) || &owner == &dot->node();
    if (dot->Running() && !dot->node().UiHidden() && has_owner) texts[&owner].push_back("(dot)");
  }
  for (const UIButton* button : panel.GetComponentsInChildren<UIButton>()) {
    const auto lines = texts.find(&OwnerOf(button->node(), panel));
    if (lines != texts.end() && IsSeen(button->node()) && !button->Enabled())
      lines->second.push_back("(off)");
  }
  Sight sight;
  // The map is ordered by address, so the order of lines means nothing and looks must be compared
  // through Without.
  for (const auto& [owner, lines] : texts) {
    std::string all;
    for (const std::string& line : lines) all += Join(all.empty() ? "" : " | ", line);
    sight.push_back(LineOf(Join(name, ":", PlaceOf(*owner, panel)), all));
  }
  return sight;
}

Sight Without(const Sight& these, Sight those) {
  Sight left;
  for (const SeenLine& line : these) {
    const auto twin =
        std::ranges::find_if(those, [&](const SeenLine& other) { return SameLine(line, other); });
    if (twin == those.end()) {
      left.push_back(line);
    } else {
      // Each line is used up by one twin, so three equal lines against two leave one.
      those.erase(twin);
    }
  }
  return left;
}

}  // namespace game
