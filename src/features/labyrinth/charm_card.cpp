/*
 * Fills a charm's card from the table row of its id, either for an item of a list, through
 * SetInfo, or directly, through ShowCharm.
 */
#include "features/labyrinth/charm_card.h"

#include "data/labyrinth/elite_transcript_data_center.h"
#include "engine/scene/component_class.h"
#include "shell/texts.h"
#include "tables/rows/battle.h"
#include "tables/rules/modifiers.h"

namespace game::labyrinth {
namespace {

constexpr std::string_view kCharmFrames[] = {"ui/quality_white", "ui/quality_blue", "ui/quality_purple",
                                             "ui/quality_orange"};  // by colour

const ComponentClass<UIEquipmentHouseItem> kCharmClass;

}  // namespace

void UIEquipmentHouseItem::SetInfo() {
  ShowCharm(Data<BuffData>()->id);
  SetSelectedState(info->bSelectedState);
}
void UIEquipmentHouseItem::SetSelectedState(bool selected) { selectObj->SetActive(selected); }

void UIEquipmentHouseItem::ShowCharm(int32_t id) {
  const auto box = BuffBoxTemplateVODataCenter::GetTemplateVO(id, true);
  // Without a row or effects the card keeps what it showed before.
  if (!box || box->BuffGroup.empty()) return;
  // A single effect lends its name and text; picture and frame come from the box either way.
  const auto single = OnlyEffectOf(box->BuffGroup);
  title->SetText(TextOf(single ? single->buffName : box->buffName));
  content->SetText(TextOf(single ? single->descId : box->descId));
  icon->SetImage(box->icon);
  // Colour 2 gives purple, and a colour outside 1 to 3 gives white.
  bg->SetSprite(kCharmFrames[box->color >= 1 && box->color <= 3 ? box->color : 0]);
}

}  // namespace game::labyrinth
