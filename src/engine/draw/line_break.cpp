#include "engine/draw/line_break.h"

#include <string_view>

namespace game {
namespace {

constexpr std::u32string_view kNeverFirst = U"、。，．・：；？！）」』】〉》〕］｝”’ー々…—～％℃!),.:;?]}%";
constexpr std::u32string_view kNeverLast = U"（「『【〈《〔［｛“‘￥＄([{$";

// Written without blanks between words. Korean has them.
bool StandsAlone(char32_t c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
         (c >= 0x20000 && c < 0x40000);
}

bool IsLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c >= 0xC0; }

}  // namespace

bool CanBreakBetween(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;  // blanks stay at the end of the line
  if (IsBlank(before)) return true;
  if (before == '-') return IsLetter(after);
  return (StandsAlone(before) || StandsAlone(after)) && kNeverLast.find(before) == kNeverLast.npos &&
         kNeverFirst.find(after) == kNeverFirst.npos;
}

}  // namespace game
