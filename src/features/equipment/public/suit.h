#pragma once

#include "engine/scene/component.h"

namespace game::equipment {

// The suit that a piece belongs to, and how much of it the hero wears. Fragments show it whole; for a piece
// without a suit it hides itself. The piece is `EquipSuit`.
class EquipSuit : public Component {
 public:
  virtual void OpenEquipSuitPanel(int32_t equip, bool fragment, int64_t hero) = 0;
};

}  // namespace game::equipment
