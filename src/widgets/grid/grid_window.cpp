#include "widgets/grid/grid_window.h"

#include <algorithm>

#include "engine/base/math.h"

namespace game {

constexpr float kKeptLines = 0.5f;  // how far a line must be out of sight before its cells move on

int GridWindow::Cells() const {
  const auto lines = TruncTo<int32_t>((view + pitch - 1) / pitch + 2);
  return static_cast<int>(std::min<int64_t>(items, int64_t{lines} * perLine));
}

float GridWindow::End() const {
  const float length = pitch * static_cast<float>(items + perLine - 1) / static_cast<float>(perLine);
  return std::max(0.0f, length - view);
}

int GridWindow::FirstAfter(int first, float offset, bool forward) const {
  const int cells = Cells();
  if (forward) {
    const int line = TruncTo<int>(std::floor(offset / pitch - kKeptLines));
    return std::min(std::max(first, line * perLine), items - cells);
  }
  const int line = TruncTo<int>(std::ceil((offset + view) / pitch - kKeptLines));  // the last one with cells
  const int last = (line + 1) * perLine;
  return std::max(0, std::min(first, last - cells));
}

int GridWindow::FirstAmong(int first, float offset) const {
  const int last = items - Cells();
  if (first >= last) return std::max(0, last);
  // At the end of a shorter list the window may have begun within a line.
  return FirstAfter(first / perLine * perLine, offset, true);
}

float WayIntoView(float start, float length, float offset, float view, float margin) {
  const float end = start + length, view_end = offset + view;
  if (start < offset) return start - offset;
  if (end > view_end) return end - view_end;
  return std::max(0.0f, end + margin - view_end);
}

}  // namespace game
