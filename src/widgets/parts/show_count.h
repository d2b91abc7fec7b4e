#pragma once

#include "engine/ui/label.h"

// Like Write(), these skip a label that the layout lacks, and allocate nothing.
namespace game::part {

// "3/5". The second form counts what something needs: large numbers are shortened, and too few are red.
void ShowCount(const Ref<UILabel>& label, int64_t have, int64_t of);
void ShowOwned(const Ref<UILabel>& label, int64_t owned, int64_t needed);

}  // namespace game::part
