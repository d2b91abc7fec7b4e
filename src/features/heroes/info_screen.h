#pragma once

#include <cstdint>

namespace game::heroes {

// The open hero information panel, through its ScreenSlot.
class ShownHeroScreen {
 public:
  virtual ~ShownHeroScreen() = default;
  virtual void SetDataByHeroKey(int64_t heroKey) = 0;
};

}  // namespace game::heroes
