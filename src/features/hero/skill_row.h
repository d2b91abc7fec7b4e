#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// A skill with its level, or with what it still waits for.
class SkillRow : public Component {
 public:
  // The hero learns the skill at a level of its own.
  void Show(std::string_view picture, std::string_view name, int32_t learned_at, int32_t hero_level);

 private:
  Field<UISprite> icon{"icon"};
  Field<UILabel> caption{"caption"};
  Field<UILabel> state{"state"};
};

}  // namespace game
