#pragma once

namespace game::results {

// The running advert game, through its ScreenSlot.
class AdGameScene {
 public:
  virtual ~AdGameScene() = default;
  virtual void Clear() = 0;  // takes away the figures of the round that has ended
};

}  // namespace game::results
