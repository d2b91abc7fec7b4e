#pragma once

#include <optional>

#include "engine/ui/label.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

enum class EmHeroAttributes : int32_t;

// An attribute with its value, and what the next level makes of it. The piece is `AttributeLine`.
//
//   attack->Show(EmHeroAttributes::KXAttack, now, next);
class AttributeLine : public Component {
 public:
  static constexpr int32_t kPowerImage = 4056, kLevelImage = 4057;  // beside what is no attribute

  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> caption{"caption"};
  Field<UILabel> value{"value"};
  Field<UIWidget> arrow{"arrow"};
  Field<UILabel> nextValue{"nextValue"};
  Field<bool> keepsIconRoom{"keepsIconRoom"};  // without an icon the name stands where the others' names do

  // A next value that is missing or the same is left out.
  void Show(EmHeroAttributes attribute, int64_t now, std::optional<int64_t> next = {});
  // For values with a format of their own, such as percentages. Image 0 is no icon.
  void Show(std::string_view name, std::string_view now, std::string_view next = "", int32_t imageID = 0);
};

}  // namespace game
