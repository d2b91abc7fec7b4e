#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/sprite.h"
#include "widgets/live_values.h"

namespace game::wishes {

// Strings of lights on the wishing tree, from its top downwards. All lamps of a string burn together.
class UIChristmasLampArray : public Component {
 public:
  void Show(size_t strings, size_t lit);

 private:
  Field<UISprite> sample{"lamp"};
  Copies<UISprite> lamps_;
};

}  // namespace game::wishes
