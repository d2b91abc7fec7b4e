#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// What a hero can do, and what the next level adds to it.
class StatRow : public Component {
 public:
  struct Stat {
    std::string_view mark;
    std::string_view caption;
    std::string value;
    std::string gain;  // empty: it does not grow
  };
  void Show(const Stat& stat);

 private:
  Field<UISprite> icon{"icon"};
  Field<UILabel> caption{"caption"};
  Field<UILabel> value{"value"};
  Field<UILabel> gain{"gain"};
};

}  // namespace game
