/*
 * Fills a list cell with the icon, name and description of its skill.
 */
#include "widgets/heroes/skill_cells.h"

namespace game {

static const ComponentClass<HeroSkillDesCtrl> kSkillTextClass;

void HeroSkillDesCtrl::SetInfo() {
  const Shared<Record> item = info->mDataBase.IsRecord() ? Data<Record>() : nullptr;
  if (!item.Is<HeroSkillInfo>()) LogError("heroskillinfo is null");
  // Any other item is logged and shown as a default skill, so the cell doesn't keep an earlier
  // one's texts.
  SetData(item.Is<HeroSkillInfo>() ? *item.As<HeroSkillInfo>() : HeroSkillInfo());
}

void HeroSkillDesCtrl::SetData(const HeroSkillInfo& skillInfo) {
  iconImage->SetImage(skillInfo.iconID);
  nameLabel->SetText(skillInfo.skillName);
  descLabel->SetText(skillInfo.skillDesc);
}

}  // namespace game
