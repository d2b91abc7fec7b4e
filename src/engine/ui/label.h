#pragma once

#include <string>
#include <vector>

#include "engine/draw/font.h"
#include "engine/draw/text_layout.h"
#include "engine/pointer.h"
#include "engine/ui/widget.h"

namespace game {

enum class LabelAlign { Automatic, Left, Center, Right, Justified };  // automatic: as the pivot
template <>
struct EnumNames<LabelAlign> {
  static constexpr std::pair<std::string_view, LabelAlign> kAll[] = {{"automatic", LabelAlign::Automatic},
                                                                     {"left", LabelAlign::Left},
                                                                     {"center", LabelAlign::Center},
                                                                     {"right", LabelAlign::Right},
                                                                     {"justified", LabelAlign::Justified}};
};

// What happens when box and text don't fit. Automatic: a label without a width grows with its text, one with
// a width wraps and grows downwards, one with both shrinks its letters.
enum class Overflow { Automatic, ShrinkContent, ClampContent, ResizeFreely, ResizeHeight };
template <>
struct EnumNames<Overflow> {
  static constexpr std::pair<std::string_view, Overflow> kAll[] = {{"automatic", Overflow::Automatic},
                                                                   {"shrink", Overflow::ShrinkContent},
                                                                   {"clamp", Overflow::ClampContent},
                                                                   {"resizeFreely", Overflow::ResizeFreely},
                                                                   {"resizeHeight", Overflow::ResizeHeight}};
};

enum class FontStyle { Normal, Bold };
template <>
struct EnumNames<FontStyle> {
  static constexpr std::pair<std::string_view, FontStyle> kAll[] = {{"normal", FontStyle::Normal},
                                                                    {"bold", FontStyle::Bold}};
};

// Text with markup (see markup.h). Sizes are right as soon as the text is set.
class UILabel : public UIWidget {
 public:
  enum class Effect { None, Shadow, Outline, Outline8 };

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);
  // What is shown, without tags.
  std::string PrintedText() const;
  // Of the text itself, which may be smaller than the box.
  Vec2 PrintedSize() const { return Layout().Size(); }

  // Outline letters or a bitmap font. Without one, the default.
  void SetFont(Ref<Font> font) { Change(font_, font, kLook); }
  Ref<Font> GetFont() const;
  static void SetDefaultFont(Ref<Font> font);
  float FontSize() const { return font_size_; }
  void SetFontSize(float size) { Change(font_size_, size, kLook); }
  void SetFontStyle(FontStyle style) { Change(style_, style, kLook); }
  Vec2 Spacing() const { return spacing_; }  // added between letters and lines
  void SetSpacing(Vec2 spacing) { Change(spacing_, spacing, kLook); }
  void SetAlign(LabelAlign align) { Change(align_, align, kLook); }
  void SetOverflow(Overflow overflow) { Change(overflow_, overflow, kLook); }
  void SetMaxLines(int lines) { Change(max_lines_, lines, kLook); }
  void SetMarkup(bool on) { Change(markup_, on, kLook); }  // off: brackets are text

  void SetEffect(Effect effect) { Change(effect_, effect, kLook); }
  void SetEffectColor(Color color) { Change(effect_color_, color, kLook); }
  void SetEffectDistance(Vec2 distance) { Change(effect_distance_, distance, kLook); }
  // Multiplied with the colour, from the upper to the lower end of each letter.
  void SetGradient(bool apply, Color top = {}, Color bottom = {});

  // Half as bright, as what is disabled. Switched off it has its colour back.
  bool Gray() const { return !(GetColor() == origin_color_); }
  void SetGray(bool gray);
  // Passes the wrapped text through the line-break step for Arabic.
  bool TransNewline() const { return trans_newline_; }
  void SetTransNewline(bool on) { Change(trans_newline_, on, kLook); }

  // Characters are counted in UTF-16 units of the text with its tags; -1 beside it.
  int CharacterAt(Vec3 world_point, bool precise = true) const;
  Rect CharacterBox(int index) const;  // in the space of the node
  std::string GetUrlAtPosition(Vec3 world_point) const;
  std::string GetGotoAtPosition(Vec3 world_point) const;
  std::string GetGotoAtCharacterIndex(int index) const;

  // Shows the first characters only, the last `fading` of them growing out of nothing; all keep their places.
  void SetShown(float characters, float fading = 0);
  void ShowAll() { SetShown(-1); }

  const TextLayout& Layout() const;
  Vec2 NaturalSize() const override;

  void OnWake() override;

 protected:
  void Fill(Quads& quads) const override;
  Ref<Texture> PictureTexture() const override;
  bool Outdated() const override;

 private:
  TextStyle Style() const;
  Vec2 TextCorner() const;  // upper left, in the space of the node

  Field<std::string> text_{"text"};
  Field<Font> font_{"font"};
  Field<float> font_size_{"fontSize", 20};
  Field<FontStyle> style_{"fontStyle", FontStyle::Normal};
  Field<bool> bold_default_{"boldDefault", false};
  Field<Vec2> spacing_{"spacing"};
  Field<LabelAlign> align_{"align", LabelAlign::Automatic};
  Field<Overflow> overflow_{"overflow", Overflow::Automatic};
  Field<int> max_lines_{"maxLines", 0};
  Field<bool> markup_{"markup", true};
  Field<Effect> effect_{"effect", Effect::None};
  Field<Color> effect_color_{"effectColor", Color::Hex(0x33233F)};
  Field<Vec2> effect_distance_{"effectDistance", Vec2{2, 2}};
  Field<bool> apply_gradient_{"applyGradient", false};
  Field<Color> gradient_top_{"gradientTop"};
  Field<Color> gradient_bottom_{"gradientBottom"};
  Field<bool> trans_newline_{"mTransNewline", true};

  Color origin_color_;
  bool is_gray_ = false;
  float shown_ = -1;
  float fading_ = 0;
  mutable TextLayout layout_;
  mutable std::vector<TextRun> runs_;
};
template <>
struct EnumNames<UILabel::Effect> {
  static constexpr std::pair<std::string_view, UILabel::Effect> kAll[] = {
      {"none", UILabel::Effect::None},
      {"shadow", UILabel::Effect::Shadow},
      {"outline", UILabel::Effect::Outline},
      {"outline8", UILabel::Effect::Outline8}};
};

// Opens the link of the label beside it that a click hits: an address, or a panel.
class OpenURLOnClick : public Component, public PointerTarget {
 public:
  void OnClick() override;
};

}  // namespace game
