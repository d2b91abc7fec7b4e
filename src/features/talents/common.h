#pragma once

#include <string>

#include "data/talents/equip_gifts_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/progress_bar.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/texts/count_down_timer.h"

// What the screens of the equipment's talents share. Each kind of equipment has a tree of them. The player
// studies one after the other, which takes time. Names call them equip gifts.
namespace game::talents {

using TalentData = EquipGiftsDataCenter;
using Talent = Shared<EquipGiftsNodeData>;

// Whether the tree is that of another player.
inline bool ShowsOthers() { return TalentData::State().ShowType != 0; }
bool IsStudied(const Talent& talent);                     // false for null
std::string BonusText(int32_t displayKind, float value);  // "+12.5%" or "+150"

// Counts a study down. It hides itself for a talent that is not studied. The piece is `StudyClock`.
class StudyClock : public Component {
 public:
  void Show(const Talent& talent);
  void PlayEnd() { learnOverEffect->Play(); }
  void OnUpdate() override;

 private:
  void End();

  Field<UICountDownTimer> countdown{"countdown"};
  Field<UIProgressBar> slider{"slider"};
  Field<UIParticleEffect> learnOverEffect{"learnOverEffect"};
  Talent talent_;
};

// Fills the cells below the node, in order, and hides those that are left over.
template <class Cell, class Entries>
void FillCells(const Node& root, const Entries& entries) {
  size_t place = 0;
  for (Cell* cell : root.GetComponentsInChildren<Cell>(Inactive::Include)) {
    const bool used = place < entries.size();
    cell->node().SetActive(used);
    if (used) cell->SetData(entries[place]);
    ++place;
  }
}

}  // namespace game::talents
