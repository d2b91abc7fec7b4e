#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/text_layout.h"

namespace game {

// Texts may hold tags: [rrggbb] opens a colour, [-] goes back to the one before; [u] underlines and [s]
// strikes through until [/u] and [/s]; [url=ADDRESS] and [goto=PANEL] begin a link until [/url] and [/goto].
// A tag may stay open. Brackets that are no tag are text. Characters are counted with their tags, in UTF-16
// units.

// The looks of a text of this colour, tag by tag.
void ParseMarkup(std::string_view text, Color color, std::vector<TextRun>& runs);
std::string WithoutMarkup(std::string_view text);
// For what players wrote: it shows as they wrote it and links to nothing.
std::string EscapeMarkup(std::string_view text);

// The target of the link around a character; empty outside of links.
std::string UrlAt(std::string_view text, int character);
std::string GotoAt(std::string_view text, int character);

class UITextMarkup {
 public:
  // Wraps the first `keyword` at or after `index`, whatever its case, in a link to a panel; `index` moves
  // behind the link. False if there is none. The index counts bytes.
  static bool InsertGotolink(std::string& text, int& index, std::string_view keyword, std::string_view link);
};

}  // namespace game
