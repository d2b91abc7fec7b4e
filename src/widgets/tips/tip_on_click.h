#pragma once

#include <string>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Says something when its node is clicked, such as why there is nothing behind a button yet.
class TipOnClick : public Component, public PointerTarget {
 public:
  Field<std::string> text{"text"};

  void OnClick() override;
};

}  // namespace game
