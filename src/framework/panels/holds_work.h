#pragma once

namespace game {

// A panel on which the player makes something besides what he writes, such as a choice of images. While it
// is there, a tap beside the panel doesn't close it.
struct HoldsWork {
  virtual bool HasWork() const = 0;

 protected:
  ~HoldsWork() = default;
};

}  // namespace game
