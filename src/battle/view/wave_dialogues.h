#pragma once

#include "battle/view/battle_ports.h"

namespace game::battle {

// The id of the wave's dialogue of that kind, or 0. `battlingDlg` belongs to a monster.
int32_t WaveDialogueOf(int32_t waveId, EmDialogueType type, int32_t monsterId = 0);

}  // namespace game::battle
