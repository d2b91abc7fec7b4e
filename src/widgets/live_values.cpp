#include "widgets/live_values.h"

#include <algorithm>

#include "shell/texts.h"

namespace game {

float Ratio(double part, double whole) {
  return whole > 0 ? static_cast<float>(std::clamp(part / whole, 0.0, 1.0)) : 0;
}

bool NumberText::Show(UILabel& label, std::string_view format, int64_t first, int64_t second) {
  if (shown_ == std::pair(first, second)) return false;
  shown_ = {first, second};
  label.SetText(Format(format, first, second));
  return true;
}

}  // namespace game
