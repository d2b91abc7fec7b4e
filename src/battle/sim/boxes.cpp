/*
 * Keeps a timer that puts a new box on a random free mark whenever an interval has passed, the
 * interval coming from the wave's settings and the battle time.
 */
#include "battle/sim/boxes.h"

#include "battle/sim/actors/box.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/rules/waves.h"

namespace game::battle {

BoxManager::BoxManager(BattleWorld& world)
    : world_(world),
      settings_(BattleBoxVODataCenter::GetTemplateVO(world.setup.waveId, true)),
      boxes_(world.setup.level.boxMarks.size()) {
  // A wave without a row of its own takes the first one; with an empty table no boxes come at all.
  if (!settings_ && !BattleBoxVODataCenter::All().empty()) settings_ = &BattleBoxVODataCenter::All().front();
}

void BoxManager::UpdateBoxGeneration(float battleTime) {
  if (!settings_) return;
  const float interval =
      static_cast<float>(BoxInterval(*settings_, TruncTo<int32_t>(battleTime * 1000))) / 1000;
  timer_ += kTickSeconds;
  if (timer_ < interval) return;
  timer_ -= interval;
  GenerateBox();
}

void BoxManager::GenerateBox() {
  // With 4 marks and a start at 3 the order is 3, 0, 1, 2, so a free mark is found if there is
  // one.
  const size_t first = world_.random.Int(0, static_cast<int32_t>(boxes_.size()));
  for (size_t tried = 0; tried < boxes_.size(); ++tried) {
    const size_t mark = (first + tried) % boxes_.size();
    if (boxes_[mark]) continue;
    const auto row = SceneBoxTemplateVODataCenter::GetTemplateVO(
        BoxKind(*settings_, world_.random.Int(0, kWholeShare)), true);
    if (!row) return;
    BoxAI& box = world_.CreateActor<BoxAI>(row->boxID);
    boxes_[mark] = box;
    return box.Init(*row, world_.setup.level.boxMarks[mark]);
  }
}

}  // namespace game::battle
