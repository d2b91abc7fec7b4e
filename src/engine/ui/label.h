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

// What becomes of text that is too long for a box of fixed width and height.
enum class Overflow { ShrinkContent, ClampContent };
template <>
struct EnumNames<Overflow> {
  static constexpr std::pair<std::string_view, Overflow> kAll[] = {{"shrink", Overflow::ShrinkContent},
                                                                   {"clamp", Overflow::ClampContent}};
};

enum class FontStyle { Normal, Bold };
template <>
struct EnumNames<FontStyle> {
  static constexpr std::pair<std::string_view, FontStyle> kAll[] = {{"normal", FontStyle::Normal},
                                                                    {"bold", FontStyle::Bold}};
};

enum class LabelEffect { None, Shadow, Outline, Outline8 };
template <>
struct EnumNames<LabelEffect> {
  static constexpr std::pair<std::string_view, LabelEffect> kAll[] = {{"none", LabelEffect::None},
                                                                      {"shadow", LabelEffect::Shadow},
                                                                      {"outline", LabelEffect::Outline},
                                                                      {"outline8", LabelEffect::Outline8}};
};

// Text with markup (see markup.h). Without a width it grows with its text; with a width alone it wraps and
// grows downwards. Its sizes are right as soon as the text is set.
class UILabel : public UIWidget {
 public:
  using Effect = LabelEffect;

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);
  // Of the text itself, which may be smaller than the box.
  Vec2 PrintedSize() const { return Layout().Size(); }
  // What the text needs in a width, or without any limit at 0. One line becomes two if it must.
  Vec2 SizeWithin(float width) const;
  // What an automatic alignment means in a UIBox, unless the pivot lies on a side.
  void SetPlacedAlign(LabelAlign align) { Change(placed_align_, align, kLook); }

  // Without one, the default.
  Ref<Font> GetFont() const { return font_ ? Ref<Font>(font_) : default_font_; }
  void SetFont(Ref<Font> font) { Change(font_, font, kLook); }
  static void SetDefaultFont(Ref<Font> font) { default_font_ = font; }
  float FontSize() const { return font_size_; }
  void SetFontSize(float size) { Change(font_size_, size, kLook); }
  void SetFontStyle(FontStyle style) { Change(style_, style, kLook); }
  Vec2 Spacing() const { return spacing_; }  // added between letters and between lines
  void SetSpacing(Vec2 spacing) { Change(spacing_, spacing, kLook); }
  void SetMarkup(bool on) { Change(markup_, on, kLook); }  // off: brackets are text

  void SetEffect(Effect effect) { Change(effect_, effect, kLook); }
  void SetEffectColor(Color color) { Change(effect_color_, color, kLook); }
  void SetEffectDistance(Vec2 distance) { Change(effect_distance_, distance, kLook); }
  // Multiplied with the colour, from the upper to the lower end of each letter.
  void SetGradient(bool apply, Color top = {}, Color bottom = {});

  // Half as bright, as what is disabled. Switched off it has its colour back.
  bool Gray() const { return !(GetColor() == origin_color_); }
  void SetGray(bool gray);

  // Characters are counted as in markup.h. Precise: -1 beside the letters; otherwise the nearest one.
  int CharacterAt(Vec3 world_point, bool precise = true) const;
  Rect CharacterBox(int index) const;  // in the space of the node
  float CursorBefore(int index) const;
  std::string GetUrlAtPosition(Vec3 world_point) const;
  std::string GetGotoAtPosition(Vec3 world_point) const;
  std::string GetGotoAtCharacterIndex(int index) const;

  // Shows the first characters only, the last `fading` of them growing out of nothing. All keep their places.
  // A negative number shows everything.
  void ShowLetters(float characters, float fading = 0);

  const TextLayout& Layout() const;
  Vec2 NaturalSize() const override { return Layout().Size(); }

  void OnWake() override;

 protected:
  void Fill(Quads& quads, const Matrix& to) const override;
  Ref<Texture> PictureTexture() const override { return Layout().GetTexture(); }
  bool Outdated() const override;

 private:
  struct Measurement {
    std::string text;
    TextStyle style;
    Vec2 size;
  };

  TextStyle Style() const;
  Vec2 Measure(Measurement& last, float width) const;
  void HideRest() const;
  Vec2 Corner() const;  // upper left of the text, in the space of the node

  static inline Ref<Font> default_font_;

  Field<std::string> text_{"text"};
  Field<Font> font_{"font"};
  Field<float> font_size_{"fontSize", 20};
  Field<FontStyle> style_{"fontStyle", FontStyle::Normal};
  Field<bool> bold_default_{"boldDefault", false};
  Field<Vec2> spacing_{"spacing"};
  Field<LabelAlign> align_{"align", LabelAlign::Automatic};
  Field<Overflow> overflow_{"overflow", Overflow::ShrinkContent};
  Field<int> max_lines_{"maxLines", 0};
  Field<bool> markup_{"markup", true};
  Field<Effect> effect_{"effect", Effect::None};
  Field<Color> effect_color_{"effectColor", Color::Hex(0x33233F)};
  Field<Vec2> effect_distance_{"effectDistance", Vec2{2, 2}};
  Field<float> effect_blur_{"effectBlur", 0};
  Field<bool> apply_gradient_{"applyGradient", false};
  Field<Color> gradient_top_{"gradientTop"};
  Field<Color> gradient_bottom_{"gradientBottom"};

  Color origin_color_;
  LabelAlign placed_align_ = LabelAlign::Automatic;
  bool is_gray_ = false;
  float shown_ = -1;
  float fading_ = 0;

  mutable std::vector<Measurement> measured_;  // without a limit, and in the last width
  mutable TextLayout layout_;
  mutable std::vector<TextRun> runs_;
  mutable uint32_t set_for_ = 0;     // the version of the looks that layout_ shows
  mutable uint32_t glyphs_for_ = 0;  // the letters' places, and the size of the screen's pixels, when drawn
  mutable float pixels_for_ = 0;
};

// Opens the link of the label beside it that a click hits: an address or a panel.
class OpenURLOnClick : public Component, public PointerTarget {
 public:
  void OnClick() override;
};

}  // namespace game
