/*
 * Finds a wave's rows in the dialogue table and reads the column that belongs to the asked type.
 */
#include "battle/view/wave_dialogues.h"

#include "engine/text.h"
#include "tables/rows/guide.h"

namespace game::battle {
namespace {

// `waring` is "monster,dialogue".
int32_t MonsterDialogueOf(std::string_view waring, int32_t monsterId) {
  const size_t comma = waring.find(',');
  // "12,305" gives 305 for monster 12 and 0 for others. A first part that is no number matches no
  // monster.
  if (comma == waring.npos || ParseNumber<int32_t>(waring.substr(0, comma)) != monsterId) return 0;
  waring.remove_prefix(comma + 1);
  return ParseNumber<int32_t>(waring.substr(0, waring.find(','))).value_or(0);
}

}  // namespace

// Of several rows the last one counts; for a monster, the first that names it.
int32_t WaveDialogueOf(int32_t waveId, EmDialogueType type, int32_t monsterId) {
  using enum EmDialogueType;
  int32_t id = 0;
  for (const WaveDialogueTemplateVO& row : WaveDialogueTemplateVODataCenter::All()) {
    if (row.wave != waveId) continue;
    switch (type) {
      case startBattleDlg: id = row.warBegan; break;
      case battleWinDlg: id = row.warEnd; break;
      case enterBattleDlg: id = row.enterWar; break;
      case animEndDlg: id = row.animEnd; break;
      // An id already found is kept here, whereas in the other cases a later row overwrites it
      // even with 0.
      case battlingDlg: id = id != 0 ? id : MonsterDialogueOf(row.waring, monsterId); break;
      default: break;
    }
  }
  return id;
}

}  // namespace game::battle
