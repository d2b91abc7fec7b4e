/*
 * Reads the tags in a text and turns them into runs for drawing, plain text, or the target of a
 * link. One scanner finds the tags for both ParseMarkup and WithoutMarkup, and a Look decides what
 * counts as a tag while it tracks colour, underline and strike. Links are searched separately in
 * the UTF-16 form of the text, because their callers count characters in those units. Escaping and
 * inserting links work on the UTF-8 bytes.
 */
#include "engine/ui/markup.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/text.h"

namespace game {
namespace {

constexpr std::string_view kGoto = "[goto=";
constexpr std::string_view kEscape = "\u200B";  // takes no place, and turns "[u]" into plain text

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
bool SameText(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return Lower(x) == Lower(y); });
}

std::optional<Color> ReadColor(std::string_view hex) {
  uint32_t number = 0;
  const auto [end, error] = std::from_chars(hex.data(), hex.data() + hex.size(), number, 16);
  // from_chars stops at the first character that is no hex digit and still reports success, so
  // "ff00zz" is only refused because end falls short of the sixth character.
  if ((hex.size() != 6 && hex.size() != 8) || error != std::errc() || end != hex.data() + hex.size()) {
    return std::nullopt;
  }
  // With eight digits the last two are the alpha: ff000080 gives 128 / 255, about 0.5.
  return hex.size() == 6 ? Color::Hex(number)
                         : Color::Hex(number >> 8, static_cast<float>(number & 255) / 255);
}

// What the tags read so far have switched on.
class Look {
 public:
  explicit Look(Color color) : color_(color), first_(around_.size()) {}
  Look(const Look&) = delete;
  Look& operator=(const Look&) = delete;
  // Drops the colours of tags that were left open. This cuts everything above first_, so Looks
  // that overlap on a thread have to end in reverse order of their creation.
  ~Look() { around_.erase(around_.begin() + static_cast<ptrdiff_t>(first_), around_.end()); }

  // Takes a tag without its brackets; false if it is none.
  bool Take(std::string_view tag) {
    if (const auto color = ReadColor(tag)) {
      around_.push_back(std::exchange(color_, *color));
    } else if (tag == "-") {
      // Nothing of this text is open, so the colour stays, but the tag is still a tag and doesn't
      // show.
      if (around_.size() == first_) return true;
      color_ = around_.back();
      around_.pop_back();
    } else if (SameText(tag, "u") || SameText(tag, "/u")) {
      underline_ = tag.size() == 1;
    } else if (SameText(tag, "s") || SameText(tag, "/s")) {
      strike_ = tag.size() == 1;
    } else {
      // Link tags are recognised so that they vanish from the text, but they don't change the
      // look.
      return tag.starts_with("url=") || tag.starts_with("goto=") || SameText(tag, "/url") ||
             SameText(tag, "/goto");
    }
    return true;
  }
  TextRun Run(int start) const { return {start, color_, underline_, strike_, false}; }

 private:
  Color color_;
  // The colours around the tags that are still open: one list for all texts of a thread, so that reading one
  // allocates nothing. Each keeps to what lies above its first_.
  static inline thread_local std::vector<Color> around_;
  size_t first_;
  bool underline_ = false;
  bool strike_ = false;
};

// Calls `tag(from, behind)` with the bytes of each tag.
template <class F>
void ForEachTag(std::string_view text, Look& look, F&& tag) {
  for (size_t at = text.find('['); at != text.npos; at = text.find('[', at)) {
    const size_t end = text.find(']', at);
    if (end == text.npos) return;
    if (look.Take(text.substr(at + 1, end - at - 1))) {
      tag(at, end + 1);
      at = end + 1;
    } else {
      // Moves on by one character only, so that in "[[u]" the second bracket still gets its chance
      // to open a tag.
      ++at;
    }
  }
}

// The target of the link around a character; empty outside of links. `open` ends where the target begins.
std::string LinkAt(const std::u16string& text, int character, std::u16string_view open,
                   std::u16string_view close) {
  const auto i = static_cast<size_t>(character);
  if (character < 0 || i >= text.size()) return {};
  // Finds the last opening that starts at or before the character, so the characters of the
  // opening tag belong to the link too.
  const size_t start = text.rfind(open, i);
  if (start == text.npos) return {};
  const size_t target = start + open.size();
  const size_t end = text.find(u']', target);
  if (end == text.npos) return {};
  const auto closes = [&](auto from, auto to) {
    return std::equal(from, to, close.begin(), close.end(), [](char16_t a, char16_t b) {
      // Without the check for 128 the cast would cut U+0155 down to 0x55 and take it for a U.
      return a == b || (a < 128 && Lower(static_cast<char>(a)) == Lower(static_cast<char>(b)));
    });
  };
  // The first closing tag behind the target ends the link, and a character beyond its bracket is
  // outside. If none follows, the link reaches to the end of the text.
  for (size_t at = end; at + close.size() <= text.size(); ++at) {
    const auto from = text.begin() + static_cast<ptrdiff_t>(at);
    if (closes(from, from + static_cast<ptrdiff_t>(close.size()))) {
      if (i > at) return {};
      break;
    }
  }
  return ToUtf8(std::u16string_view(text).substr(target, end - target));
}

}  // namespace

void ParseMarkup(std::string_view text, Color color, std::vector<TextRun>& runs) {
  Look look(color);
  runs.assign(1, look.Run(0));
  size_t counted = 0;  // bytes
  int place = 0;       // the same in UTF-16 units
  // Counts only the bytes since the last call, so it must be asked in rising order. In "é[u]" the
  // tag starts at byte 2 but at place 1.
  const auto place_of = [&](size_t byte) {
    place += static_cast<int>(LengthOf(text.substr(counted, byte - counted)));
    counted = byte;
    return place;
  };
  ForEachTag(text, look, [&](size_t from, size_t behind) {
    // Each tag gives two runs: one for the tag's own characters, flagged by the last field, and
    // one for the text behind it with the new look.
    runs.push_back({place_of(from), color, false, false, true});
    runs.push_back(look.Run(place_of(behind)));
  });
}

std::string WithoutMarkup(std::string_view text) {
  std::string plain;
  size_t copied = 0;
  Look look({});
  ForEachTag(text, look, [&](size_t from, size_t behind) {
    plain += text.substr(copied, from - copied);
    copied = behind;
  });
  return plain += text.substr(copied);
}

std::string EscapeMarkup(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    escaped += c;
    // Behind the bracket the escape becomes part of the would-be tag, so Look::Take matches none
    // of its forms.
    if (c == '[') escaped += kEscape;
  }
  return escaped;
}

std::string UrlAt(std::string_view text, int character) {
  return LinkAt(ToUtf16(text), character, u"[url=", u"[/url]");
}

std::string GotoAt(std::string_view text, int character) {
  return LinkAt(ToUtf16(text), character, u"[goto=", u"[/goto]");
}

bool UITextMarkup::InsertGotolink(std::string& text, int& index, std::string_view keyword,
                                  std::string_view link) {
  const auto from = text.begin() + std::clamp<ptrdiff_t>(index, 0, static_cast<ptrdiff_t>(text.size()));
  const auto found = std::search(from, text.end(), keyword.begin(), keyword.end(),
                                 [](char a, char b) { return Lower(a) == Lower(b); });
  // An empty keyword would be found at once and wrap nothing, so it is refused. On failure text
  // and index stay as they were.
  if (keyword.empty() || found == text.end()) return false;
  const auto at = static_cast<size_t>(found - text.begin());
  const std::string wrapped =
      Join(kGoto, link, "][u]", std::string_view(text).substr(at, keyword.size()), "[/u][/goto]");
  text.replace(at, keyword.size(), wrapped);
  // For "go Shop" with keyword "shop" and link "A", at is 3 and the wrapped text has 26 bytes, so
  // index becomes 29. A repeated call therefore can't wrap the same word again.
  index = static_cast<int>(at + wrapped.size());
  return true;
}

}  // namespace game
