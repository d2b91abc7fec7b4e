/*
 * Draws pieces, heroes and items for the equipment screens, and holds the list box that opens a
 * piece's description. ShowProp turns a prop of any kind into the RewardData that the icon control
 * takes, and the list box goes through it too. The helpers that fill rows of lines or stars use
 * what the scene already has: they hide the surplus and create nothing.
 */
#include "features/equipment/pieces.h"

#include "data/equipment/equipment_data_center.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/text.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/shown_skin.h"
#include "shell/texts.h"
#include "tables/rows/equipment.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/texts/attribute_line.h"

namespace game::equipment {

static const ComponentClass<UIItemBox, &UIItemBox::OnClick> kItemBoxClass;

void ShowProp(UIIconCtrl& icon, const PropInfo& prop, int64_t count) {
  RewardData thing;
  thing.rewardId = prop.Conf.confID;
  thing.rewardCount = static_cast<int32_t>(count);
  thing.rewardKind = static_cast<int32_t>(EItemType::NormalItem);
  // The real type of the prop decides the kind; anything that is neither piece nor hero stays a
  // normal item without a param. A piece of camp 3 at level 12 gets the param "3|12".
  if (const auto* piece = dynamic_cast<const EquipmentInfo*>(&prop)) {
    thing.rewardKind = static_cast<int32_t>(EItemType::EquipmentType);
    thing.param = Join(piece->GetData().equipCamp, "|", piece->GetLevel());
  } else if (const auto* hero = dynamic_cast<const PropHeroInfo*>(&prop)) {
    thing.rewardKind = static_cast<int32_t>(EItemType::Hero);
    thing.param = Join(ShownSkin(*hero->GetData().heroServerData));
  }
  icon.SetReward(thing);
  part::Show(icon.QualityPlus, prop.GetQualityInfo().IsPlus);
}

std::string NameOf(const PropInfo& prop) {
  return MUtils::Colored(MUtils::GetItemQualityColor(prop.Conf.quality), TextOf(prop.Conf.name));
}

void ShowProperties(const Node& lines, std::span<const PropertyValue> now,
                    std::span<const PropertyValue> next) {
  size_t i = 0;
  for (AttributeLine* line : lines.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    line->node().SetActive(i < now.size());
    // Goes on instead of stopping, so that the remaining lines are hidden too.
    if (i == now.size()) continue;
    // A second value shows just where it differs: 100 and 120 show both, 100 and 100 one. A
    // shorter or empty next counts as no change.
    const bool grows = i < next.size() && next[i].Value != now[i].Value;
    line->Show(now[i].Name, Format("{0:N0}", now[i].Value), grows ? Format("{0:N0}", next[i].Value) : "",
               MUtils::GetAttrIconID(now[i].attribute));
    ++i;
  }
}

void ShowChestSources(int32_t grade) {
  const auto chest = CrestChestTemplateVODataCenter::GetTemplateVO(grade, false);
  // A grade without a row takes the last chest, so the table must not be empty.
  MUtils::ShowItemSources(EItemType::NormalItem,
                          (chest ? *chest : CrestChestTemplateVODataCenter::All().back()).itemID);
}

void ShowStars(const Node& row, int32_t lit, int32_t all) {
  int32_t place = 0;
  for (UISprite* star : row.GetComponentsInChildren<UISprite>(Inactive::Include)) {
    star->node().SetActive(place < all);
    // With 3 lit of 5, places 0 to 2 are lit, 3 and 4 are dark and later sprites are hidden.
    part::ShowStar(*star, place++ < lit);
  }
}

void UIItemBox::SetInfo() {
  const auto prop = Data<PropInfo>();
  // A single thing passes 0, which leaves the number out.
  ShowProp(*boxItem, *prop, prop->Count > 1 ? prop->Count : 0);
}

void UIItemBox::OnClick() {
  UISuperGridItemCtrl::OnClick();
  const auto piece = Data<EquipmentInfo>();
  // Props of other kinds get just the base class's handling of the tap.
  if (!piece) return;
  SoundClick(node(), kTapSound);
  Open(panels::UIEquipmentTips, piece);
}

Shared<EquipmentInfo> SamplePiece(bool (EquipmentInfo::*test)() const) {
  // Takes the first match in the data center's order, or null if no unworn piece passes the test.
  for (const auto& piece : EquipmentDataCenter::GetNoWearEquipments()) {
    if ((*piece.*test)()) return piece;
  }
  return nullptr;
}

}  // namespace game::equipment
