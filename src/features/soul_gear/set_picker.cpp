/*
 * Fills a grid with the sets to choose from and passes the chosen id to onPick. Toggle shows or
 * hides the picker and rebuilds the list each time, and a tap on a cell ends in OnSelect. Names
 * and icons come from the set's table row, with a fallback for ids that have none.
 */
#include "features/soul_gear/public/set_picker.h"

#include "engine/scene/component_class.h"
#include "features/soul_gear/cells.h"
#include "shell/texts.h"
#include "tables/rows/soul_gear.h"
#include "widgets/parts/show.h"

// Lets the player choose a set of soul stones.
namespace game::soul_gear {

void SetChoiceItem::SetInfo() {
  const int32_t id = *Data<int32_t>();
  part::ShowImage(icon, IconOfSet(id));
  caption->SetText(NameOfSet(id));
}

std::string NameOfSet(int32_t set) {
  const auto row = SecStoneTypeTemplateVODataCenter::GetTemplateVO(set, false);
  return TextOf(row ? row->typeName : "elegyAutoTips18");
}

int32_t IconOfSet(int32_t set) {
  const auto row = SecStoneTypeTemplateVODataCenter::GetTemplateVO(set, false);
  return row ? row->icon : 0;
}

void SoulSetPicker::Toggle() {
  constexpr int32_t kFirstNew = 11, kLastNew = 14;
  std::vector<int32_t> sets;
  for (const auto* set : SetsOfStones()) {
    // Both ends count: with the filter on, 11 and 14 are left out, while 10 and 15 stay.
    const bool is_new = set->ID >= kFirstNew && set->ID <= kLastNew;
    if (!is_new || !FilterNewAddSecretStone) sets.push_back(set->ID);
  }
  sets.push_back(kEverySet);
  node().SetActive(!node().IsActive());
  typesGrid->SetItemCallbackAction({this, &SoulSetPicker::OnSelect});
  typesGrid->SetInfoList(sets, typesItem, {.bResetPos = true});
}

void SoulSetPicker::OnSelect(UISuperGridItemCtrl& cell) {
  // Closed first, so the picker is already hidden when onPick runs.
  Close();
  onPick(*cell.Data<int32_t>());
}

static const ComponentClass<SetChoiceItem> kSetChoiceClass;
static const ComponentClass<SoulSetPicker, &SoulSetPicker::Toggle> kSetPickerClass;

}  // namespace game::soul_gear
