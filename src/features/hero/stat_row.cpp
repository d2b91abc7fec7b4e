#include "features/hero/stat_row.h"

namespace game {

static const ComponentClass<StatRow> kStatRowClass("StatRow");

void StatRow::Show(const Stat& stat) {
  icon->SetSprite(stat.mark);
  caption->SetText(stat.caption);
  gain->SetText(stat.gain);
  value->SetText(stat.value);
  // Without a gain the value has the whole line.
  const float right = gain->node().Position().x;
  value->node().SetPosition({stat.gain.empty() ? right : right - 48, 0});
}

}  // namespace game
