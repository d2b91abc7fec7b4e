#pragma once

namespace game {

struct MonsterTemplateVO;

// A monster on the stage of the screen, as large as its row says. Also while the game pauses.
void ShowMonster(const MonsterTemplateVO& row);

}  // namespace game
