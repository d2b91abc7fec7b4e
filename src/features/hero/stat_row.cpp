/*
 * Puts a stat's picture and ready-made texts into the row, formatting nothing itself.
 */
#include "features/hero/stat_row.h"

namespace game {

static const ComponentClass<StatRow> kStatRowClass("StatRow");

void StatRow::Show(const Stat& stat) {
  icon->SetSprite(stat.mark);
  caption->SetText(stat.caption);
  gain->SetText(stat.gain);
  value->SetText(stat.value);
}

}  // namespace game
