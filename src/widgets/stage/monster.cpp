/*
 * Sets how a monster stands from its row, then has the stage show its model.
 */
#include "widgets/stage/monster.h"

#include "tables/rows/waves.h"
#include "widgets/stage/display_model_manager.h"

namespace game {

void ShowMonster(const MonsterTemplateVO& row) {
  // The scale is in percent: 150 gives 1.5, and 0 counts as 1.
  ModelDisplayInfo::SetMonsterInfo(row.showY, row.showDirection,
                                   row.showScale == 0 ? 1 : row.showScale / 100.f);
  DisplayModelManager::ShowModel(row.model, false, EmModelDisplayType::MonsterModelDisplayInfo,
                                 {.ignoreTimeScale = true});
}

}  // namespace game
