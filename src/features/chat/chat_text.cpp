/*
 * Takes share captions, colour tags and doubled blanks out of chat text, for the row to show or to
 * have translated.
 */
#include "features/chat/chat_text.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/text.h"
#include "widgets/texts/written_text.h"

namespace game::chat {

std::optional<std::string> WithoutShareCaption(std::string_view content) {
  // A missing '[' gives npos, the largest value, so open > close catches it as well as brackets in
  // the wrong order.
  const size_t open = content.find('['), close = content.find(']');
  if (close == content.npos || open > close) return std::nullopt;
  return OneLine(Join(content.substr(0, open), content.substr(close + 1)));
}

std::string TextToTranslate(std::string_view text) {
  std::string plain(TrimBlanks(text));
  for (const std::string_view tag : {"[fedf2a]", "[-]"}) {
    // The search goes on from the same place, because erasing moves the rest up; "[-][-]" goes in
    // full.
    for (size_t at = plain.find(tag); at != plain.npos; at = plain.find(tag, at)) plain.erase(at, tag.size());
  }
  // Comes after the tags, which can leave two blanks together: "a [-] b" ends as "a b".
  const auto both_blank = [](char a, char b) { return a == ' ' && b == ' '; };
  plain.erase(std::unique(plain.begin(), plain.end(), both_blank), plain.end());
  return plain;
}

}  // namespace game::chat
