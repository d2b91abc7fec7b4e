#pragma once

#include <string_view>

#include "engine/scene/node.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// The game's look for what code lays out itself. Places are those of upper left corners, measured from the
// parent's own and downwards.
namespace paper {

inline constexpr Color kText = Color::Hex(0x3B2A33);
inline constexpr Color kQuietText = Color::Hex(0x6E5648);
inline constexpr Color kTextOnDark = Color::Hex(0xFFF8E8);

struct Place {
  float x = 0, y = 0, width = 0, height = 0;
};

// The letters of titles and buttons, of what matters, and of the rest.
enum class Type { Display, Strong, Text };
// Where type comes from; without one, labels have the toolkit's.
void SetFont(Type type, Ref<Font> font);

Node& Box(Node& parent, std::string_view name, Place place);
UISprite& Sheet(Node& parent, std::string_view name, std::string_view sprite, Place place);
// On this side of its place. Text that does not fit shrinks.
UILabel& Text(Node& parent, std::string_view name, Place place, std::string_view text, Type type, float size,
              Color color = kText, Pivot side = Pivot::Left);
void Set(UILabel& label, Type type, float size, Color color);

enum class Paint { Red, Teal, Paper, Plum };
// A ticket with a caption.
UIButton& Button(Node& parent, std::string_view name, Place place, std::string_view caption, Paint paint,
                 const ClassInfo& type = ClassOf<UIButton>());
// A round one with a mark, such as the way back.
UIButton& RoundButton(Node& parent, std::string_view name, Place place, std::string_view mark);

}  // namespace paper
}  // namespace game
