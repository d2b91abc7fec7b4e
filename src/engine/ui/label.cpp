/*
 * Lays out, measures and draws text, and finds the letter at a point. Setters only mark the look
 * as changed; the next call of Layout parses the markup, hides letters that are not due yet and
 * sets the text with the style gathered from the fields. Drawing and hit tests both start from
 * Corner, so they agree on where the letters stand. Measuring for a width keeps results of its own
 * and leaves the drawn layout alone.
 */
#include "engine/ui/label.h"

#include <algorithm>
#include <cmath>

#include "engine/device.h"
#include "engine/draw/line_break.h"
#include "engine/draw/screen.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/palette.h"
#include "engine/text.h"
#include "engine/ui/markup.h"
#include "engine/ui/port.h"
#include "engine/ui/system.h"

namespace game {
namespace {

constexpr float kFoldedHeight = 1.5f;  // lines, for two of smaller letters

// Colour tags become inks that suit the ground, which the label's own colour tells.
void InkTags(Color own, bool outlined, std::vector<TextRun>& runs) {
  // An outline hides the ground, so only a label without effect counts as on paper, and only if
  // its brightest channel is at most 0.5: (0.4, 0.3, 0.2) does, (0.6, 0.1, 0.1) does not.
  const bool on_paper = !outlined && std::max({own.r, own.g, own.b}) <= 0.5f;
  for (TextRun& run : runs) {
    if (run.color != own) run.color = palette::Ink(run.color, on_paper);
  }
}

// Layouts write sides for those who read from the left.
LabelAlign Turned(LabelAlign align) {
  return align == LabelAlign::Left    ? LabelAlign::Right
         : align == LabelAlign::Right ? LabelAlign::Left
                                      : align;
}

const ComponentClass<UILabel> kLabel;
const ComponentClass<OpenURLOnClick> kOpenUrl;

}  // namespace

void UILabel::OnWake() {
  if (bold_default_) SetFontStyle(FontStyle::Bold);
  // A label that is gray already shows the halved colour; taking that as the original would lose
  // the real one.
  if (!is_gray_) origin_color_ = GetColor();
}

void UILabel::SetText(std::string_view text) {
  if (text_ == text) return;
  text_.assign(text);
  Touch(kLook);
}

void UILabel::SetGradient(bool apply, Color top, Color bottom) {
  Change(apply_gradient_, apply, kLook);
  Change(gradient_top_, top, kLook);
  Change(gradient_bottom_, bottom, kLook);
}

void UILabel::SetGray(bool gray) {
  if (gray == is_gray_) return;
  is_gray_ = gray;
  if (gray) {
    // The colour is kept before it is halved, as SetGray(false) puts back just this value. The
    // gray one is always opaque.
    const Color color = origin_color_ = GetColor();
    SetColor({color.r / 2, color.g / 2, color.b / 2, 1});
  } else {
    SetColor(origin_color_);
  }
}

void UILabel::ShowLetters(float characters, float fading) {
  if (characters == shown_ && fading == fading_) return;
  shown_ = characters;
  fading_ = fading;
  Touch(kLook);
}

TextStyle UILabel::Style() const {
  TextStyle style;
  style.font = GetFont();
  if (style_ == FontStyle::Bold && style.font && style.font->bold) style.font = style.font->bold;
  style.size = font_size_;
  style.spacing = spacing_;
  style.box = GivenSize();
  style.max_lines = max_lines_;
  // Shrinking or clamping needs both sides of the box; with a side open, the text grows there
  // instead.
  if (style.box.x > 0 && style.box.y > 0) {
    style.overflow = overflow_ == Overflow::ShrinkContent ? TextOverflow::Shrink : TextOverflow::Clamp;
  } else {
    style.overflow = style.box.x > 0 ? TextOverflow::ResizeHeight : TextOverflow::ResizeFreely;
  }
  constexpr TextAlign kAligns[] = {TextAlign::Left, TextAlign::Center, TextAlign::Right,
                                   TextAlign::Justified};
  // The remainder is the column of the pivot, so pivots are expected in rows of three from left to
  // right.
  const int side = static_cast<int>(GetPivot()) % 3;  // left, middle, right
  const bool in_box = placed_align_ != LabelAlign::Automatic;
  // Sides are mirrored only for a label that was placed in a box; elsewhere they stay as written.
  const LabelAlign written = in_box && ReadsFromRight() ? Turned(align_) : align_;
  const LabelAlign align = written == LabelAlign::Automatic && side == 1 ? placed_align_ : written;
  // The table leaves out Automatic, hence the minus one: LabelAlign::Right is 3 and finds entry 2.
  // Both enums must keep this order. What is still automatic follows the pivot's column.
  style.align = kAligns[align == LabelAlign::Automatic ? side : static_cast<int>(align) - 1];
  if (apply_gradient_) {
    style.top = gradient_top_;
    style.bottom = gradient_bottom_;
  }
  if (effect_ != Effect::None) {
    TextLayer& layer = style.layers[0];
    layer.color = effect_color_;
    layer.blur = effect_blur_;
    if (effect_ == Effect::Shadow) {
      layer.offset = {effect_distance_.x, -effect_distance_.y};
    } else {
      // Both kinds of outline grow by the x distance alone; y counts only for a shadow.
      layer.grow = effect_distance_.x;
    }
  }
  return style;
}

const TextLayout& UILabel::Layout() const {
  // The layout is kept until the look version moves, so a change to anything that Style or the
  // runs depend on has to touch kLook, or old text stays.
  if (set_for_ == LookVersion()) return layout_;
  set_for_ = LookVersion();
  const Color color = GetColor().WithAlpha(1);
  if (markup_) {
    ParseMarkup(text_, color, runs_);
    InkTags(color, effect_ != Effect::None, runs_);
  } else {
    runs_.assign(1, {0, color});
  }
  if (shown_ >= 0) HideRest();
  TextStyle style = Style();
  // A single line that would shrink below the readable share of its free width may fold into two.
  // SizeWithin tests the same share, so the height it reports leaves room for the fold.
  if (style.overflow == TextOverflow::Shrink && style.max_lines == 1 &&
      style.box.x < SizeWithin(0).x * kReadableShare)
    style.max_lines = 2;
  layout_.Set(text_, style, runs_);
  return layout_;
}

Vec2 UILabel::SizeWithin(float width) const {
  // Both places are made before a reference to one is handed out, since growing the vector later
  // would invalidate it.
  measured_.resize(2);
  const Vec2 free = Measure(measured_[0], 0);
  const bool shrinks = max_lines_ == 1 && overflow_ == Overflow::ShrinkContent;
  if (width > 0 && width < free.x * kReadableShare && shrinks) return {width, free.y * kFoldedHeight};
  // The small tolerance keeps rounding from wrapping a text in the very width that was measured
  // for it.
  const bool wraps = width > 0 && width + 0.005f < free.x && max_lines_ != 1;
  return wraps ? Measure(measured_[1], width) : free;
}

Vec2 UILabel::Measure(Measurement& last, float width) const {
  TextStyle style = Style();
  style.box = {width, 0};
  // The alignment is fixed so that a change of it alone does not force a new measurement.
  style.align = TextAlign::Left;
  style.overflow = width > 0 ? TextOverflow::ResizeHeight : TextOverflow::ResizeFreely;
  if (last.text == text_ && last.style == style) return last.size;
  // Shared by all labels, so that measuring a running timer allocates nothing.
  static auto& layout = *new TextLayout;
  static auto& runs = *new std::vector<TextRun>;
  ParseMarkup(markup_ ? std::string_view(text_) : "", {}, runs);
  layout.Set(text_, style, runs);
  last.text = text_;
  last.style = style;
  return last.size = layout.Size();
}

// Cuts the runs where the text begins to fade and takes away the colour of what comes later.
void UILabel::HideRest() const {
  std::vector<TextRun> cut;
  const int length = static_cast<int>(LengthOf(text_));
  int seen = 0;  // characters without markup
  for (size_t i = 0; i < runs_.size(); ++i) {
    const TextRun& run = runs_[i];
    const int end = i + 1 < runs_.size() ? runs_[i + 1].start : length;
    cut.push_back(run);
    if (run.hidden) continue;
    for (int at = run.start; at < end; ++at, ++seen) {
      const float rest = shown_ - static_cast<float>(seen);
      // With 3 letters shown and a fading of 2, the first two are full, the third has half its
      // alpha and the fourth none. Without fading, 2.5 shows two whole letters.
      const float alpha = std::clamp(fading_ > 0 ? rest / fading_ : std::floor(rest), 0.0f, 1.0f);
      if (cut.back().color.a == run.color.a * alpha) continue;
      // A new piece begins only where the alpha changes inside a run; at its first letter the copy
      // pushed above is recoloured instead.
      if (at > run.start) cut.push_back(run);
      cut.back().start = at;
      cut.back().color.a = run.color.a * alpha;
    }
  }
  runs_ = std::move(cut);
}

Vec2 UILabel::Corner() const {
  const Rect box = Box();
  // The height left over is split by the pivot: with 100 for a text of 40, a part of 1 puts the
  // text at the top, 0.5 puts it 30 lower and 0 puts it 60 lower.
  return {box.x, box.Top() - (box.height - Layout().Size().y) * (1 - PartOf(GetPivot()).y)};
}

void UILabel::Fill(Quads& quads, const Matrix& to) const {
  const Vec2 corner = Corner();
  Matrix way = to;
  const Vec3 place = to.Point(Vec3(corner));
  // Turn and scale stay as they are; only the origin moves to the text's corner, given in the
  // target space.
  way.m[12] = place.x;
  way.m[13] = place.y;
  way.m[14] = place.z;
  Layout().AddQuads(quads, way);
  glyphs_for_ = TextLayout::GlyphVersion();
  pixels_for_ = MainScreen().PixelsPerUnit();
}

bool UILabel::Outdated() const {
  // Quads hold the letters' places as of the last Fill, so they are stale once those places or the
  // pixel size change. An empty text has nothing to redraw.
  return !text_.empty() &&
         (glyphs_for_ != TextLayout::GlyphVersion() || pixels_for_ != MainScreen().PixelsPerUnit());
}

int UILabel::CharacterAt(Vec3 world_point, bool precise) const {
  // The layout counts from the text's corner, so it is subtracted here and added back in
  // CharacterBox and CursorBefore.
  return Layout().CharacterAt(node().FromWorld(world_point).Xy() - Corner(), precise);
}

Rect UILabel::CharacterBox(int index) const {
  const Vec2 corner = Corner();
  const Rect box = Layout().CharacterBox(index);
  return {box.x + corner.x, box.y + corner.y, box.width, box.height};
}

float UILabel::CursorBefore(int index) const { return Layout().CursorBefore(index) + Corner().x; }

std::string UILabel::GetUrlAtPosition(Vec3 world_point) const {
  return markup_ ? UrlAt(text_, CharacterAt(world_point)) : "";
}

std::string UILabel::GetGotoAtPosition(Vec3 world_point) const {
  return GetGotoAtCharacterIndex(CharacterAt(world_point));
}

std::string UILabel::GetGotoAtCharacterIndex(int index) const { return markup_ ? GotoAt(text_, index) : ""; }

void OpenURLOnClick::OnClick() {
  const Ref<UILabel> label = node().GetComponent<UILabel>();
  const std::optional<Vec3> point = UISystem::TouchedPoint(node());
  if (!label || !point) return;
  // An address goes first; the panel is looked up only where the letter carries none.
  if (const std::string address = label->GetUrlAtPosition(*point); !address.empty()) {
    if (Device::Exists()) Device::Current().OpenAddress(address);
  } else if (const std::string panel = label->GetGotoAtPosition(*point); !panel.empty()) {
    UIPort::Get().OpenPanel(panel);
  }
}

}  // namespace game
