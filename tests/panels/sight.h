#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace game {

class UILabel;

bool IsInSight(const Node& node);                  // however far a list is scrolled
int Distance(const Node& one, const Node& other);  // how far above the one they meet

// The node's path below `panel`. Cells of a list are one place, so that their order doesn't matter.
std::string PlaceOf(const Node& node, const Node& panel);

// What a label says and the colours in which it says it, as "3/5 #B02A1E #3B2A33".
std::string TextInColors(const UILabel& label);

// What a player reads of one button, one cell or one line by itself. Times stand apart, since they go on.
struct SeenLine {
  std::string place, text;
  std::vector<int64_t> seconds;
};
SeenLine LineOf(std::string place, std::string_view text);
// Some minutes lie between two looks at the same clock, but only one that has ended shows 0.
bool SameLine(const SeenLine& a, const SeenLine& b);
std::string Told(const SeenLine& line);

using Sight = std::vector<SeenLine>;
// Cells are read in full, also those at the edge of their list, with the dots on them.
Sight LookAt(std::string_view name, const Node& panel);
// The lines of `these` that `those` lack.
Sight Without(const Sight& these, Sight those);

}  // namespace game
