/*
 * Reads caption, value and next value from the attribute lines in sight and checks later values
 * against them. Read belongs before each growth: it replaces lines_, the screen as it was, but
 * adds to promised_, which keeps earlier promises. BrokenIn compares the same screen afterwards,
 * ToldOtherwiseIn a window that shows both values itself, and both leave the verdict and its
 * wording to Differs.
 */
#include "panels/growth_promises.h"

#include <algorithm>

#include "engine/scene/node.h"
#include "engine/ui/markup.h"
#include "panels/sight.h"
#include "widgets/texts/attribute_line.h"

namespace game {

std::vector<GrowthPromises::Line> GrowthPromises::LinesIn(const Node& panel) {
  const auto text = [](const Field<UILabel>& label) {
    return label && IsInSight(label->node()) ? WithoutMarkup(label->Text()) : "";
  };
  std::vector<Line> lines;
  for (const AttributeLine* line : panel.GetComponentsInChildren<AttributeLine>()) {
    if (IsInSight(line->node()))
      lines.push_back({line->node().Path(), text(line->caption), text(line->value), text(line->nextValue)});
  }
  return lines;
}

void GrowthPromises::Read(const Node& panel) {
  lines_ = LinesIn(panel);
  for (const Line& line : lines_) {
    if (!line.next.empty()) promised_[{line.caption, line.now}] = line.next;
  }
}

std::string GrowthPromises::Differs(const Line& line, const std::string& before,
                                    const std::string& after) const {
  // If Attack 467 → 471 was promised, 471 passes, and so does 467, as nothing grew; 470 is
  // reported. A value without a promise passes too.
  const auto promise = promised_.find({line.caption, before});
  return promise == promised_.end() || after == before || after == promise->second
             ? ""
             : Join("promises ", line.caption, " ", before, " → ", promise->second, ", but brings ", after);
}

std::vector<std::string> GrowthPromises::BrokenIn(const Node& panel) const {
  std::vector<std::string> broken;
  for (const Line& line : LinesIn(panel)) {
    // The place tells apart lines with the same caption.
    const auto before = std::ranges::find_if(
        lines_, [&](const Line& each) { return each.place == line.place && each.caption == line.caption; });
    if (before != lines_.end()) broken.push_back(Differs(line, before->now, line.now));
  }
  std::erase(broken, "");
  return broken;
}

std::vector<std::string> GrowthPromises::ToldOtherwiseIn(const Node& pop_up) const {
  std::vector<std::string> other;
  for (const Line& line : LinesIn(pop_up)) {
    // No place is compared, as the window has nodes of its own.
    if (!line.next.empty()) other.push_back(Differs(line, line.now, line.next));
  }
  std::erase(other, "");
  return other;
}

}  // namespace game
