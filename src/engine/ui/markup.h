#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/text_layout.h"

namespace game {

// The runs of a text with tags: [rrggbb] and [rrggbbaa] open a colour, [-] goes back to the one before, [u],
// [s], [url=ADDRESS], [goto=PANEL] with their closing tags. A tag may stay open; brackets that are no tag are
// text. Tags keep their place in the counting of characters, but are not seen.
void ParseMarkup(std::string_view text, std::vector<TextRun>& runs);

// The text with its brackets made harmless: for what players wrote.
std::string EscapeMarkup(std::string_view text);
// The text without its tags.
std::string StripMarkup(std::string_view text);

// The target of the link around a character: none outside of links.
std::string UrlAt(std::string_view text, int character);
std::string GotoAt(std::string_view text, int character);

// Writes links into texts.
class UITextMarkup {
 public:
  // Wraps the first `keyword` at or after `index`, whatever its case, in a link to a panel. `index` moves
  // behind it. False if there is none.
  static bool InsertGotolink(std::string& text, int& index, std::string_view keyword, std::string_view link);
};

}  // namespace game
