#pragma once

#include "engine/ui/sprite.h"
#include "widgets/live_values.h"

namespace game {

// A dot for each page, of which the one in sight is lit. The piece is `PageDots`.
class PageDots : public Component {
 public:
  void Show(int32_t pages, int32_t shown);

 private:
  Field<UISprite> sample_{"pageDot"};
  Copies<UISprite> dots_;
};

}  // namespace game
