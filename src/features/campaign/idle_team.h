#pragma once

#include "data/heroes/hero_data.h"

namespace game::campaign {

// The heroes of the idle formation; while it has none, those of the campaign's.
HeroList IdleTeam();

}  // namespace game::campaign
