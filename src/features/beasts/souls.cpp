/*
 * Turns a soul's table row into its name, effect text and icon, and draws the positions of the
 * great beast from them. On the player's own beast, SetData remembers the soul and its position
 * and draws them through the shared SetInfo; OnClick later hands the remembered pair to the panel
 * for choosing a soul.
 */
#include "features/beasts/souls.h"

#include "data/heroes/hero_texts.h"
#include "data/items/quality.h"
#include "engine/scene/component_class.h"
#include "panels/ChooseBeastSoulPanel.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/beasts.h"
#include "widgets/parts/show_text.h"

namespace game::beasts {

static const ComponentClass<BeastSoulIconCtrl> kSoulClass;
static const ComponentClass<GodBeastEquipSoulCtrl, &GodBeastEquipSoulCtrl::OnClick> kOwnSoulClass;

std::string SoulName(const FlagTemplateVO& soul) {
  return MUtils::Colored(MUtils::GetItemQualityColor(soul.grade), TextOf(soul.flagNameID));
}

std::string SoulEffect(const FlagTemplateVO& soul) {
  return TextOf("Beast_SoulEffect", BonusAttributeName(soul.effectType), PercentText(soul.effectValue));
}

void ShowSoul(UIIconCtrl& icon, const FlagTemplateVO& soul, int64_t count, std::string_view name) {
  icon.SetInfo({.name = name, .number = count, .imageID = soul.picture, .grade = soul.grade});
  icon.SetHerolv(soul.flagLv);
}

void BeastSoulIconCtrl::SetInfo(int32_t soulID) {
  const auto row = FlagTemplateVODataCenter::GetTemplateVO(soulID, soulID > 0);
  // Icon and mark are opposites, and both are set on each call, so a position that loses its soul
  // doesn't keep the old icon.
  iconCtrl->node().SetActive(bool(row));
  unequipMark->SetActive(!row);
  if (row) ShowSoul(*iconCtrl, *row);
  part::ShowText(attributeLabel, {row ? SoulEffect(*row) : ""});
}

void GodBeastEquipSoulCtrl::SetData(int32_t id, int32_t pos, bool has_better) {
  // SetInfo alone doesn't change these, so a new soul must come through SetData, or a tap would
  // pass the old one.
  equipedSoulId_ = id;
  position_ = pos;
  SetInfo(id);
  dot->SetActive(has_better);
}

void GodBeastEquipSoulCtrl::OnClick() { Open(panels::ChooseBeastSoulPanel, equipedSoulId_, position_); }

}  // namespace game::beasts
