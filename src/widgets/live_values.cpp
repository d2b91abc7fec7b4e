#include "widgets/live_values.h"

#include <algorithm>

#include "shell/texts.h"

namespace game {
namespace {

// The format with its numbers, which stands until the next call. A longer one is put together from pieces so
// short that none needs memory of its own.
const std::string& FormatInPlace(std::string_view format, int64_t first, int64_t second) {
  static auto& text = *new std::string;
  text.clear();
  while (!format.empty()) {
    const size_t open = std::min(format.find('{'), format.size());
    const size_t end = std::min(format.find('}', open), format.size() - 1) + 1;
    text += format.substr(0, open);
    text += Format(format.substr(open, end - open), first, second);
    format.remove_prefix(end);
  }
  return text;
}

}  // namespace

float Ratio(double part, double whole) {
  return whole > 0 ? static_cast<float>(std::clamp(part / whole, 0.0, 1.0)) : 0;
}

bool NumberText::Show(UILabel& label, std::string_view format, int64_t first, int64_t second) {
  if (shown_ == std::pair(first, second)) return false;
  shown_ = {first, second};
  label.SetText(FormatInPlace(format, first, second));
  return true;
}

}  // namespace game
