#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game::happy_go {

// A dice that tumbles and comes to rest with a number up. The piece is `Dice`.
//
//   dice->Roll(5);
//   co_await Seconds(DiceCtrl::kSeconds);
class DiceCtrl : public Component {
 public:
  static constexpr double kSeconds = 1.2;
  static constexpr int32_t kSides = 6;

  void Show(int32_t number);  // 1 to 6
  void Roll(int32_t number);

 private:
  Routine Tumble(int32_t number);

  Field<std::vector<Ref<Node>>> pips{"pips"};  // by columns: three, the middle one, three
};

}  // namespace game::happy_go
