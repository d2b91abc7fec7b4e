#include "core/arabic.h"

#include <fribidi.h>

#include "core/kx_debug.h"
#include "engine/text.h"

namespace game::MUtils {
namespace {

// Empties the pairs of brackets whose contents `takes` accepts, and returns those in order.
std::vector<std::string> TakeBracketed(std::string& text, char open, char close,
                                       bool (*takes)(std::string_view)) {
  std::vector<std::string> taken;
  for (size_t begin = text.find(open); begin != text.npos; begin = text.find(open, begin)) {
    const size_t end = text.find(close, ++begin);
    if (end == text.npos) break;
    std::string contents = text.substr(begin, end - begin);
    if (!takes(contents)) continue;
    text.erase(begin, contents.size());
    taken.push_back(std::move(contents));
  }
  return taken;
}

std::string TakeLast(std::vector<std::string>& list, std::string_view otherwise) {
  if (list.empty()) return std::string(otherwise);
  std::string last = std::move(list.back());
  list.pop_back();
  return last;
}

std::string InVisualOrder(std::string_view text) {
  std::vector<FriBidiChar> logical;
  while (!text.empty()) logical.push_back(NextCharacter(text));
  std::vector<FriBidiChar> visual(logical.size());
  FriBidiParType direction = FRIBIDI_PAR_RTL;
  if (!fribidi_log2vis(logical.data(), static_cast<int>(logical.size()), &direction, visual.data(), nullptr,
                       nullptr, nullptr))
    visual = logical;
  std::string shaped;
  for (const FriBidiChar character : visual) {
    if (character != FRIBIDI_CHAR_FILL) AppendCharacter(shaped, character);  // what a ligature leaves behind
  }
  return shaped;
}

}  // namespace

std::string ArabicTransfer(std::string_view sentence) {
  std::string text(sentence);
  if (!KXDebug::ArabicSupporting()) return text;
  // A colour begins with "[ff0000]" and ends with "[-]"; "{0}" is a placeholder. Only their empty brackets
  // are turned around with the letters.
  auto colours =
      TakeBracketed(text, '[', ']', [](std::string_view tag) { return tag == "-" || tag.size() == 6; });
  std::erase(colours, "-");
  auto placeholders = TakeBracketed(text, '{', '}', [](std::string_view) { return true; });
  text = InVisualOrder(text);
  // What stood last is first now. Of each two colour tags the first one opens.
  bool opens = true;
  for (size_t at = 0; (at = text.find("[]", at)) != text.npos; opens = !opens)
    text.insert(++at, opens ? TakeLast(colours, "-") : "-");
  for (size_t at = 0; (at = text.find("{}", at)) != text.npos;) text.insert(++at, TakeLast(placeholders, ""));
  return text;
}

void TransferNewlineForArabic(std::string& text) {
  if (!KXDebug::ArabicSupporting()) return;
  std::vector<size_t> gaps;
  for (size_t at = 0; (at = text.find_first_of(" \n", at)) != text.npos; ++at) gaps.push_back(at);
  for (size_t i = 0; i < gaps.size() / 2; ++i) std::swap(text[gaps[i]], text[gaps[gaps.size() - 1 - i]]);
}

}  // namespace game::MUtils
