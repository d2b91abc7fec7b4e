/*
 * Fills the bag's cells for selling and for fragments, and runs its row of filters. The sell cell
 * draws any of three kinds of entry through ShowBagEntry and takes name, quality and value from
 * GoodsOf. The filters keep one current place and report each choice to a node by a method's name.
 * The fragment view keeps the stack it last showed, which the compose button then uses.
 */
#include "widgets/items/bag_cells.h"

#include <algorithm>

#include "data/items/quality.h"
#include "engine/scene/palette.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

namespace game {
namespace {

const ComponentClass<UIBagSellItemDetail, &UIBagSellItemDetail::OnClick> kSellItemClass;
const ComponentClass<UIBagBottomTabCtr, &UIBagBottomTabCtr::OnCellClicked> kFiltersClass;
const ComponentClass<FragmentDetailTab, &FragmentDetailTab::onSynthesisClick> kFragmentDetailClass;

struct Goods {
  std::string_view name_key = {};
  int32_t quality = 0;
  int64_t value = 0;
};

// Expects an item, equipment or fragments with its row present; the last cast throws std::bad_cast
// on another kind. Items and fragments are valued as a stack, widened to 64 bits before
// multiplying, as 50,000 times 100,000 no longer fits in 32. Equipment has a price of its own.
Goods GoodsOf(const Record& entry) {
  if (const auto* item = dynamic_cast<const ItemDataInfo*>(&entry)) {
    const ItemTemplateVO& row = *item->itemTemplateVO;
    return {row.nameID, row.trait, int64_t{row.recyclingPrice} * item->itemBagInfo->count};
  }
  if (const auto* equip = dynamic_cast<const EquipDataInfo*>(&entry)) {
    const EquipTemplateVO& row = *equip->equipTemplateVO;
    return {row.nameID, row.grade, equip->equipBagInfo->price};
  }
  const auto& fragment = dynamic_cast<const FragmentDataInfo&>(entry);
  const EquipTemplateVO& row = *fragment.fragmentTemplateVO;
  return {row.nameID, row.grade, int64_t{row.sell} * fragment.fragmentBagInfo->count};
}

}  // namespace

void UIBagSellItemDetail::SetInfo() {
  const auto entry = Data<Record>();
  // Also makes sure that the entry has its row, which GoodsOf dereferences unchecked.
  if (!entry || !ShowBagEntry(*iconCtrl, *entry)) return;
  const Goods goods = GoodsOf(*entry);
  nameLabel->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(goods.quality), TextOf(goods.name_key)));
  money->SetText(MUtils::FormatNumber(goods.value));
  const auto* equip = dynamic_cast<const EquipDataInfo*>(entry.Get());
  // Other kinds get an empty text, so a reused cell does not keep the level of an earlier piece.
  part::ShowText(level, {equip ? TextOf("Level_Short", equip->equipBagInfo->lv) : std::string()});
}

void UIBagBottomTabCtr::ShowBottom(bool show) {
  node().SetActive(show);
  if (show) Select(0);
}

void UIBagBottomTabCtr::OnCellClicked(int32_t index) { Select(index == current_ && AllCheckOff ? 0 : index); }

// Places count from 1, so 0 matches no mark and turns them all off. current_ is set before the
// call, so a handler that asks currentTab() gets the new place.
void UIBagBottomTabCtr::Select(int32_t index) {
  current_ = index;
  for (int32_t place = 1; const Ref<Node>& mark : bottomTabs) mark->SetActive(place++ == index);
  if (handleObject) handleObject->Send(handleFunction, {index});
}

void FragmentDetailTab::RefreshDetail(const Shared<FragmentDataInfo>& stack) {
  if (!stack || !stack->fragmentTemplateVO) return;
  stack_ = stack;
  const EquipTemplateVO& row = *stack->fragmentTemplateVO;
  ShowBagEntry(*icon, *stack);
  nameLabel->SetText(TextOf(row.nameID));
  description->SetText(TextOf(row.typeID));
  // The numbers are those of the attributes' names.
  const std::pair<int32_t, int32_t> values[] = {
      {1, row.attack}, {10, row.magicResistance}, {2, row.armor}, {3, row.hp}};
  // Takes the first value that is not zero, in the order of the list. With attack and magic
  // resistance 0 and armor 30 it finds {2, 30} and the text key propertyName2.
  const auto* first = std::ranges::find_if(values, [](const auto& value) { return value.second != 0; });
  part::Show(property, first != std::end(values));
  if (first != std::end(values))
    property->Show(TextOf(Join("propertyName", first->first)), MUtils::FormatNumber(first->second));
  part::ShowCount(synthesisLabel, stack->fragmentBagInfo->count, row.stack);
  synthesisLabel->SetColor(stack->CanCompose() ? palette::kGain : palette::kLack);
  button->SetIsEnabled(stack->CanCompose());
}

void FragmentDetailTab::onSynthesisClick() {
  if (stack_) BagInfoCGMessage::CG_Compose_BagInfo(stack_->Key(), true);
}

}  // namespace game
