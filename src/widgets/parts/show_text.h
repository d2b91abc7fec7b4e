#pragma once

#include <initializer_list>

#include "engine/ui/label.h"

namespace game::part {

// As Write(), but also shows the label, or hides it if the text is empty.
void ShowText(const Ref<UILabel>& label, std::initializer_list<JoinPart> text);

}  // namespace game::part
