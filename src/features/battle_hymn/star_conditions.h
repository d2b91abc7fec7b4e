#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/live_values.h"

namespace game::battle_hymn {

// A hero of so many stars whom a room asks for.
class StarCondition : public Component {
 public:
  void Show(int32_t star, bool met);

 private:
  Field<UILabel> number{"number"};
  Field<Node> tick{"tick"};
};

// All that it asks for. The piece is `StarConditions`.
class StarConditions : public Component {
 public:
  void Show(const std::vector<int32_t>& stars, const std::vector<bool>& met = {});

 private:
  Copies<StarCondition> copies_;
  Field<StarCondition> sample{"condition"};
};

}  // namespace game::battle_hymn
