/*
 * Fills the views of bag entries: a cell for selling, a tab for composing fragments and a cell for
 * a hero tied to equipment. GoodsOf reduces three kinds of record to a name, a quality and a
 * value, so the selling cell can treat them alike. The tab remembers the stack it shows for its
 * button, while the hero cell reads its record again on a click.
 */
#include "widgets/waiting/item_cells.h"

#include <algorithm>

#include "data/heroes/hero_card.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/open_panels.h"
#include "engine/scene/palette.h"
#include "enums/items.h"
#include "panels/OrnamentDetailPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "widgets/items/bag_item.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

namespace game {
namespace {

const ComponentClass<UIBagSellItemDetail, &UIBagSellItemDetail::OnClick> kSellItemClass;
const ComponentClass<FragmentDetailTab, &FragmentDetailTab::onSynthesisClick> kFragmentDetailClass;
const ComponentClass<EquipmentFatedHeroCtrl, &EquipmentFatedHeroCtrl::OnHeroPortraitCtrl> kFatedHeroClass;
const ComponentClass<UIOtherEquipCtrl> kOtherEquipClass;

struct Goods {
  std::string_view name_key = {};
  int32_t quality = 0;
  int64_t value = 0;
};

Goods GoodsOf(const Record& entry) {
  if (const auto* item = dynamic_cast<const ItemDataInfo*>(&entry)) {
    const ItemTemplateVO& row = *item->itemTemplateVO;
    // The price is widened before the multiplication, so a large stack cannot overflow 32 bits: 12
    // pieces at 50 give 600. Equipment has a price of its own and no count.
    return {row.nameID, row.trait, int64_t{row.recyclingPrice} * item->itemBagInfo->count};
  }
  if (const auto* equip = dynamic_cast<const EquipDataInfo*>(&entry)) {
    const EquipTemplateVO& row = *equip->equipTemplateVO;
    return {row.nameID, row.grade, equip->equipBagInfo->price};
  }
  // Whatever is neither item nor equipment must be a fragment; the cast of a reference throws
  // std::bad_cast on another type.
  const auto& fragment = dynamic_cast<const FragmentDataInfo&>(entry);
  const EquipTemplateVO& row = *fragment.fragmentTemplateVO;
  return {row.nameID, row.grade, int64_t{row.sell} * fragment.fragmentBagInfo->count};
}

}  // namespace

void UIBagSellItemDetail::SetInfo() {
  const auto entry = Data<Record>();
  // An entry that ShowBagEntry turns down stops here, before it can reach the casts in GoodsOf.
  if (!entry || !ShowBagEntry(*iconCtrl, *entry)) return;
  const Goods goods = GoodsOf(*entry);
  nameLabel->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(goods.quality), TextOf(goods.name_key)));
  money->SetText(MUtils::FormatNumber(goods.value));
  const auto* equip = dynamic_cast<const EquipDataInfo*>(entry.Get());
  part::ShowText(level, {equip ? TextOf("Level_Short", equip->equipBagInfo->lv) : std::string()});
}

void FragmentDetailTab::RefreshDetail(const Shared<FragmentDataInfo>& stack) {
  // Without a row the tab keeps showing the former stack, and stack_ still matches it.
  if (!stack || !stack->fragmentTemplateVO) return;
  stack_ = stack;
  const EquipTemplateVO& row = *stack->fragmentTemplateVO;
  ShowBagEntry(*icon, *stack);
  nameLabel->SetText(TextOf(row.nameID));
  description->SetText(TextOf(row.typeID));
  // The numbers are those of the attributes' names.
  const std::pair<int32_t, int32_t> values[] = {
      {1, row.attack}, {10, row.magicResistance}, {2, row.armor}, {3, row.hp}};
  // Only the first value that is not 0 is shown, in the order of the list: attack 0,
  // magicResistance 15 and armor 20 show 15 under "propertyName10".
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

void EquipmentFatedHeroCtrl::SetInfo() {
  const auto hero = Data<EuipmentsFatedHeroData>();
  heroIcon->SetPortrait(hero->heroID, 0, 0);
  const float light = hero->isOwned ? 1 : 0.6f;
  heroIcon->heroIcon->SetColor({light, light, light});
  // The background keeps its own alpha, so a hero not owned is darkened but not made more
  // transparent.
  heroIcon->bgImage->SetColor({light, light, light, heroIcon->bgImage->GetColor().a});
}

void EquipmentFatedHeroCtrl::OnHeroPortraitCtrl() {
  const auto hero = Data<EuipmentsFatedHeroData>();
  CloseGlobalPanel(panels::UIEquipDetailPanel);
  CloseGlobalPanel(panels::OrnamentDetailPanel);
  // A hero not owned has no card to open, so the click leads to its sources instead.
  if (!hero->isOwned) return MUtils::ShowItemSources(EItemType::Hero, hero->heroID);
  ShowHeroCard(HeroQueries::GetHeroDataByHeroId(hero->heroID));
}

}  // namespace game
