#pragma once

#include <string>
#include <vector>

#include "engine/ui/sprite.h"

namespace game {

// Writes a number with sprites of digits.
class ImageNumCtrl : public Component {
 public:
  enum class ImageNumAnchor { Left, Center, Right };

  Field<Atlas> atlas{"atlas"};  // empty: the shared ones
  Field<ImageNumAnchor> anchor{"anchor", ImageNumAnchor::Center};
  // Sprites are named by this and the digit. Unless they count from zero, "num_0" leads to "num_01" for 0
  // and on to "num_10" for 9.
  Field<std::string> textPreContent{"textPreContent"};
  Field<bool> zeroStart{"zeroStart", false};
  Field<float> SpriteWidth{"SpriteWidth", 0};  // 0: as large as the sprite
  Field<float> SpriteHeight{"SpriteHeight", 0};
  Field<float> IntervalWidth{"IntervalWidth", 0};  // from digit to digit; 0: as wide as each is

  void ShowNum(int64_t number);

 private:
  std::string NameOf(char digit) const;

  std::vector<Ref<UISprite>> digits_;  // the last digit first
};
template <>
struct EnumNames<ImageNumCtrl::ImageNumAnchor> {
  using Anchor = ImageNumCtrl::ImageNumAnchor;
  static constexpr std::pair<std::string_view, Anchor> kAll[] = {
      {"left", Anchor::Left}, {"center", Anchor::Center}, {"right", Anchor::Right}};
};

}  // namespace game
