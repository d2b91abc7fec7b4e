#pragma once

#include <cstdint>

// Tips that tell what the pantheon, a statue or its skill does.
namespace game::pantheon {

enum class STATUE_TIP_TYPE { ALL, STATUE, SKILL };
enum class SKILLSHOWTYPE { PANTHEON_MAIN, FIGHT_PANEL };  // at the statue's own level, or at a given one

void ShowPantheonTip();
void ShowStatueTip(int32_t statueId);
void ShowStatueSkillTip(int32_t statueId);
void ShowBattleSkillTip(int32_t statueId, int32_t level);  // the player need not have the statue

}  // namespace game::pantheon
