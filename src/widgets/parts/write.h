#pragma once

#include <initializer_list>

#include "engine/ui/label.h"

namespace game::part {

// Sets the joined text of a label that the layout may lack, and allocates nothing.
void Write(const Ref<UILabel>& label, std::initializer_list<JoinPart> text);

}  // namespace game::part
