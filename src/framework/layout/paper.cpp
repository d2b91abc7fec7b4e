/*
 * Builds widgets for code that lays out its own interface. Widget turns a place, whose y runs
 * downwards, into a node's position and size; Box, Sheet and Text put their kind of widget on it,
 * and both buttons are sheets with a child for the caption or mark. A font set through SetFont
 * reaches only the labels that are set up afterwards.
 */
#include "framework/layout/paper.h"

#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"

namespace game::paper {
namespace {

// Paint is the index here and in the letter colours below, so both tables must keep the order of
// its enumerators, and a new paint needs a row in each.
constexpr std::string_view kTickets[] = {"ui/button_red", "ui/button_teal", "ui/button_paper",
                                         "ui/button_plum"};
constexpr Color kLetters[] = {kTextOnDark, kTextOnDark, kText, kTextOnDark};

Ref<Font> fonts[3];

template <class T>
T& Widget(Node& parent, std::string_view name, Place place, Pivot pivot = Pivot::TopLeft) {
  Node& node = parent.world().NewNode(name, &parent);
  node.SetLayer(parent.Layer());
  const Vec2 part = PartOf(pivot);
  // The pivot's share of the size is added and y is negated: part (0.5, 0.5) of place {20, 0, 160,
  // 55} gives (100, -27.5), the middle of that place.
  node.SetPosition({place.x + part.x * place.width, (part.y - 1) * place.height - place.y});
  T& widget = node.AddComponent<T>();
  widget.SetPivot(pivot);
  widget.SetSize({place.width, place.height});
  return widget;
}

UIButton& MakeButton(UISprite& sheet, const ClassInfo& type = ClassOf<UIButton>()) {
  Node& node = sheet.node();
  node.AddComponent<BoxCollider>();
  node.AddComponent<UIPlaySound>();
  // A type that does not derive from UIButton makes this cast throw std::bad_cast.
  return dynamic_cast<UIButton&>(node.AddComponent(type));
}

}  // namespace

void SetFont(Type type, Ref<Font> font) { fonts[static_cast<int>(type)] = font; }

Node& Box(Node& parent, std::string_view name, Place place) {
  return Widget<UIWidget>(parent, name, place).node();
}

UISprite& Sheet(Node& parent, std::string_view name, std::string_view sprite, Place place) {
  auto& sheet = Widget<UISprite>(parent, name, place);
  sheet.SetSprite(sprite);
  return sheet;
}

UILabel& Text(Node& parent, std::string_view name, Place place, std::string_view text, Type type, float size,
              Color color, Pivot side) {
  auto& label = Widget<UILabel>(parent, name, place, side);
  Set(label, type, size, color);
  label.SetText(text);
  return label;
}

void Set(UILabel& label, Type type, float size, Color color) {
  if (const auto font = fonts[static_cast<int>(type)]) label.SetFont(font);
  label.SetFontSize(size);
  label.SetColor(color);
}

UIButton& Button(Node& parent, std::string_view name, Place place, std::string_view caption, Paint paint,
                 const ClassInfo& type) {
  const auto kind = static_cast<size_t>(paint);
  UISprite& sheet = Sheet(parent, name, kTickets[kind], place);
  constexpr float kMargin = 20;
  Text(sheet.node(), "caption", {kMargin, 0, place.width - 2 * kMargin, place.height - 5}, caption,
       Type::Display, 24, kLetters[kind], Pivot::Center);
  return MakeButton(sheet, type);
}

UIButton& RoundButton(Node& parent, std::string_view name, Place place, std::string_view mark) {
  UISprite& sheet = Sheet(parent, name, "ui/round_paper", place);
  const float size = place.width * 0.5f;
  // The mark is half as wide as the place and sits 2 above the middle: on 80 by 80 it is 40 wide
  // at (20, 18).
  Sheet(sheet.node(), "mark", mark, {(place.width - size) / 2, (place.height - size) / 2 - 2, size, size})
      .SetColor(kText);
  return MakeButton(sheet);
}

}  // namespace game::paper
