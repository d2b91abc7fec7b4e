#pragma once

#include "engine/scene/component.h"

namespace game::talents {

// A tab of the workshop for the talents' materials.
class WorkshopPage : public Component {
 public:
  virtual void Begin() = 0;  // with each selection of its tab
};

}  // namespace game::talents
