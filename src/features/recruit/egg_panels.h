#pragma once

#include "engine/scene/node.h"
#include "protocol/recruit.h"

namespace game::recruit {

// Shows the opening of this egg. `finished` is called when that panel closes.
void OpenEgg(const Shared<RecruitHeroInfo>& egg, Node& opener, Callback<> finished);

}  // namespace game::recruit
