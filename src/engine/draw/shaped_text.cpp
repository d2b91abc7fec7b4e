#include "engine/draw/shaped_text.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>
#include <span>
#include <string_view>

#include "engine/draw/font_face.h"
#include "engine/draw/line_break.h"
#include "engine/draw/text_direction.h"

namespace game {
namespace {

bool reads_from_right = false;

// Keeps signs with their numbers, as in "+5%", which would stand on both sides of them in Arabic, and a date
// before its time.
void JoinSigns(std::span<const uint32_t> codes, std::span<FriBidiCharType> types) {
  constexpr std::u32string_view kSigns = U"+-−×%$";
  const auto is_digit = [&](size_t at) { return at < codes.size() && codes[at] >= '0' && codes[at] <= '9'; };
  for (size_t i = 0; i < codes.size(); ++i) {
    const bool is_sign = kSigns.find(codes[i]) != kSigns.npos;
    const bool joins = codes[i] == ' ' && is_digit(i - 1) && is_digit(i + 1);
    const bool is_mark = codes[i] == '#' || codes[i] == '@';  // of a name, as in "#lanterns"
    if (is_mark && i + 1 < types.size()) types[i] = types[i + 1];
    if (joins || (is_sign && (is_digit(i - 1) || is_digit(i + 1)))) types[i] = FRIBIDI_TYPE_EN;
  }
}

// Where the game's language is read from the right, one letter of such a script turns a paragraph; elsewhere
// most must be of one.
FriBidiParType DirectionOf(std::span<const FriBidiCharType> types) {
  const auto is_letter = [](FriBidiCharType type) { return FRIBIDI_IS_LETTER(type); };
  const auto is_from_right = [](FriBidiCharType type) {
    return FRIBIDI_IS_LETTER(type) && FRIBIDI_IS_RTL(type);
  };
  const auto letters = std::ranges::count_if(types, is_letter);
  const auto turned = std::ranges::count_if(types, is_from_right);
  return (reads_from_right ? turned > 0 : turned * 2 > letters) ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

bool IsDigit(std::span<const uint32_t> codes, size_t at) {
  return at < codes.size() && codes[at] >= '0' && codes[at] <= '9';
}

// Blanks and marks that only steer their neighbours aren't worth a further face.
bool IsSeen(uint32_t code) {
  return !IsBlank(code) && hb_unicode_general_category(hb_unicode_funcs_get_default(), code) !=
                               HB_UNICODE_GENERAL_CATEGORY_FORMAT;
}

bool IsColon(std::span<const uint32_t> codes, size_t at) { return at < codes.size() && codes[at] == ':'; }

// Digits and colons of a clock that runs, as in 12:05:33 or 0:27, so that it stands still. A time of day, as
// 11:23, has one colon between two digits and two, and is set like any other text.
bool IsOfClock(std::span<const uint32_t> codes, size_t at) {
  const auto is_part = [&](size_t place) {
    return IsDigit(codes, place) ||
           (IsColon(codes, place) && IsDigit(codes, place - 1) && IsDigit(codes, place + 1));
  };
  if (!is_part(at)) return false;
  size_t first = at, end = at;
  while (is_part(first - 1)) --first;
  while (is_part(end)) ++end;
  const auto colons = std::ranges::count(codes.subspan(first, end - first), uint32_t{':'});
  return colons > 1 || (colons == 1 && codes[first + 1] == ':');
}

hb_position_t AdvanceOf(hb_font_t* font, uint32_t code) {
  hb_codepoint_t glyph = 0;
  hb_font_get_nominal_glyph(font, code, &glyph);
  return hb_font_get_glyph_h_advance(font, glyph);
}

// What the last number of a clock has behind its digits, which keep their widths and stand together: all
// numbers of as many digits take the same place there. Those before it change seldom, and are as wide as
// their digits, so that no gap is beside a colon.
hb_position_t RoomBehind(hb_font_t* font, std::span<const uint32_t> codes, size_t digit) {
  if (IsOfClock(codes, digit + 1)) return 0;
  const hb_position_t place = (AdvanceOf(font, '0') + AdvanceOf(font, '8')) / 2;
  hb_position_t room = 0;
  for (; IsDigit(codes, digit); --digit) room += place - AdvanceOf(font, codes[digit]);
  return room;
}

}  // namespace

void SetReadsFromRight(bool from_right) { reads_from_right = from_right; }
bool ReadsFromRight() { return reads_from_right; }

void ShapedText::Shape(const Font& font) {
  glyphs.clear();
  pieces.clear();
  right_to_left = false;
  if (font.IsBitmap()) {
    ShapeSymbols(font);
    return;
  }
  codes_.clear();
  for (const Character& character : characters) codes_.push_back(character.code);
  const int count = static_cast<int>(characters.size());
  for (int first = 0, end = 0; first < count; first = end + 1) {
    for (end = first; end < count && codes_[static_cast<size_t>(end)] != '\n';) ++end;
    FindLevels(first, end);
    ShapeFaces(font, first, end);
  }
}

// The direction of each character, paragraph by paragraph.
void ShapedText::FindLevels(int first, int end) {
  const auto from = codes_.begin() + first;
  const auto to = codes_.begin() + end;
  if (std::none_of(from, to, [](uint32_t code) { return code >= 0x590; })) return;
  const int count = end - first;
  const auto size = static_cast<size_t>(count);
  std::vector<FriBidiCharType> types(size);
  std::vector<FriBidiBracketType> brackets(size);
  std::vector<FriBidiLevel> levels(size);
  fribidi_get_bidi_types(&*from, count, types.data());
  JoinSigns({&*from, size}, types);
  fribidi_get_bracket_types(&*from, count, types.data(), brackets.data());
  FriBidiParType direction = DirectionOf(types);
  if (first == 0) right_to_left = direction == FRIBIDI_PAR_RTL;
  const FriBidiLevel highest =
      fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data());
  if (highest == 0) return;  // no memory
  for (int i = 0; i < count; ++i) {
    characters[static_cast<size_t>(first + i)].level = static_cast<uint8_t>(levels[static_cast<size_t>(i)]);
  }
}

void ShapedText::ShapeSymbols(const Font& font) {
  const float part = 1 / font.Size();
  const int count = static_cast<int>(characters.size());
  for (int at = 0; at < count;) {
    const auto from = characters.begin() + at;
    const auto found = std::find_if(font.Symbols().begin(), font.Symbols().end(), [&](const auto& symbol) {
      const auto same = [](char32_t code, const Character& character) { return code == character.code; };
      return static_cast<int>(symbol.text.size()) <= count - at &&
             std::equal(symbol.text.begin(), symbol.text.end(), from, same);
    });
    int end = at + 1;
    if (found != font.Symbols().end() &&
        !(found->text.empty() && (IsBlank(from->code) || from->code == '\n'))) {
      end = at + std::max(1, static_cast<int>(found->text.size()));
      const auto number = static_cast<uint32_t>(found - font.Symbols().begin());
      glyphs.push_back({number, 0, at, found->advance * part, {}});
      from->width = found->advance * part;
    } else if (IsBlank(from->code)) {
      glyphs.push_back({0, 0, at, 0.25f, {}});
      from->width = 0.25f;
    }
    ShareWidths(at, end);
    at = end;
  }
  pieces.push_back({0, count, 0, static_cast<int>(glyphs.size()), 0});
}

void ShapedText::ShapeFaces(const Font& font, int first, int end) {
  const auto& faces = font.Faces();
  const auto has = [&](size_t face, char32_t code) { return faces[face].face->Has(code); };
  constexpr char32_t kJoiner = 0x200D, kSmile = 0x1F600;
  size_t face = 0;
  size_t letters = 0;  // the last face that isn't the one of emoji, whose own blanks are three times as wide
  int from = first;
  for (int i = first; i < end; ++i) {
    const Character& character = characters[static_cast<size_t>(i)];
    // Marks that every face has stay with the letters before them, and a joiner with what it joins.
    const bool joins = i > first && character.code == kJoiner;
    const bool common = i > first && character.code < 'A' && (character.code < '0' || character.code > '9');
    size_t wanted = joins ? face : letters;
    if (!((joins || common) && has(wanted, character.code))) {
      wanted = 0;
      while (wanted < faces.size() && !has(wanted, character.code)) {
        if (++wanted == faces.size() && IsSeen(character.code)) font.ReadRareFace();
      }
      if (wanted == faces.size()) wanted = IsBlank(character.code) ? face : 0;
    }
    if (i > from && (wanted != face || character.level != characters[static_cast<size_t>(from)].level)) {
      ShapePiece(faces[face], static_cast<uint16_t>(face), from, i);
      from = i;
    }
    face = wanted;
    if (!has(face, kSmile)) letters = face;
  }
  if (from < end) ShapePiece(faces[face], static_cast<uint16_t>(face), from, end);
}

void ShapedText::ShapePiece(const Font::Face& face, uint16_t number, int first, int end) {
  static hb_buffer_t* const buffer = hb_buffer_create();
  const uint8_t level = characters[static_cast<size_t>(first)].level;
  hb_buffer_clear_contents(buffer);
  // With the whole text around it, letters join as they should.
  hb_buffer_add_utf32(buffer, codes_.data(), static_cast<int>(codes_.size()), static_cast<unsigned>(first),
                      end - first);
  hb_buffer_set_direction(buffer, level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(face.face->Shaper(), buffer, nullptr, 0);

  Piece piece = {first, end, static_cast<int>(glyphs.size()), 0, level};
  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
  const float part = face.face->PerUnit() * face.scale;
  for (unsigned i = 0; i < count; ++i) {
    const auto character = static_cast<int>(infos[i].cluster);
    float advance = static_cast<float>(positions[i].x_advance) * part;
    Vec2 offset = {static_cast<float>(positions[i].x_offset) * part,
                   static_cast<float>(positions[i].y_offset) * part};
    if (const size_t at = infos[i].cluster; IsOfClock(codes_, at)) {
      hb_font_t* const shaper = face.face->Shaper();
      offset.x = 0;
      advance = static_cast<float>(AdvanceOf(shaper, codes_[at]) + RoomBehind(shaper, codes_, at)) * part;
    }
    glyphs.push_back({infos[i].codepoint, number, character, advance, offset});
    characters[static_cast<size_t>(character)].width += advance;
    characters[static_cast<size_t>(character)].count = 1;
  }
  piece.end_glyph = static_cast<int>(glyphs.size());
  ShareWidths(first, end);
  pieces.push_back(piece);
}

// Characters that became one glyph share its width.
void ShapedText::ShareWidths(int first, int end) {
  while (first < end) {
    int next = first + 1;
    while (next < end && characters[static_cast<size_t>(next)].count == 0) ++next;
    Character& leader = characters[static_cast<size_t>(first)];
    leader.count = next - first;
    const float each = leader.width / static_cast<float>(next - first);
    for (; first < next; ++first) characters[static_cast<size_t>(first)].width = each;
  }
}

}  // namespace game
