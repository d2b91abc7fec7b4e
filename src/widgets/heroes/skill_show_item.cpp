/*
 * Builds the description of a skill from its table row and shows it in cells, singly or as a
 * hero's set of six. The cell's SetData variants end in the one that takes a finished
 * HeroSkillInfo, which stores it for later taps and writes the pieces. The set picks a skill for
 * each slot by the hero's level and hides the slots that get none.
 */
#include "widgets/heroes/skill_show_item.h"

#include "data/heroes/hero_skills.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/play_sound.h"
#include "panels/HeroSkillBook.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<UIHeroSkillShowItem> kSkillShowItemClass;
static const ComponentClass<HeroSkillCells> kSkillCellsClass;

std::string WithoutBrackets(std::string_view text) {
  std::string plain;
  while (true) {
    // Without an opening bracket `close` is npos too, so one test ends the loop; an unclosed
    // bracket stays in the text. "[ff0000]20[-] damage" becomes "20 damage" in two rounds and a
    // final append.
    const size_t open = text.find('['), close = text.find(']', open);
    if (close == text.npos) return plain.append(text);
    plain.append(text.substr(0, open));
    text.remove_prefix(close + 1);
  }
}

Shared<HeroSkillInfo> MUtils::makeHeroSkillInfo(int32_t heroId, int32_t heroLv, int32_t skillId,
                                                int32_t skillIndex, bool isOpen) {
  const auto row = SkillTemplateVODataCenter::GetTemplateVO(skillId, false);
  if (!row) return nullptr;
  auto info = MakeShared<HeroSkillInfo>();
  info->heroId = heroId;
  info->heroLv = heroLv;
  info->skillId = skillId;
  info->skillIndex = skillIndex;
  info->isOpen = isOpen;
  info->skillLv = row->skillLv;
  // Slots 1 to 3 count as battle skills, and so does the index 0 of a skill shown without a hero.
  info->isPVESkill = skillIndex <= kSkillsOfFamily;
  info->iconID = row->iconId;
  info->skillName = TextOf(row->nameId);
  info->skillDesc = TextOf(row->descId);
  // An open skill skips the lookup and leaves the condition empty, which lets a caller put another
  // text there.
  const int32_t opens_at = isOpen ? 0 : HeroSkills::GetSkillOpenLv(heroId, skillIndex);
  if (opens_at > 0) info->openCondition = TextOf("Id_General_Skill_Unlock", opens_at);
  return info;
}

void UIHeroSkillShowItem::SetData(const Shared<HeroAttributeBean>& hero, int32_t skillId, int32_t skillIndex,
                                  int32_t addHeroLv) {
  // Both the lock and the unlock text are judged at the raised level: a hero of level 40 with 10
  // added is treated as level 50.
  const int32_t level = hero->lv + addHeroLv;
  const bool open = HeroSkills::IsHeroSkillOpen(hero->heroId, level, skillIndex);
  const auto info = MUtils::makeHeroSkillInfo(hero->heroId, level, skillId, skillIndex, open);
  if (info && open) info->openCondition = TextOf("Id_General_Skill_Lv", info->skillLv);
  SetData(info);
}

void UIHeroSkillShowItem::SetData(int32_t skillId) {
  // Passing the skill as open keeps the unlock level from being looked up for hero 0.
  const auto info = MUtils::makeHeroSkillInfo(0, 0, skillId, 0, true);
  if (info) info->IsHideSkillLevel = true;
  SetData(info);
}

void UIHeroSkillShowItem::SetDataWithoutNumLabel(const Shared<HeroSkillInfo>& info) {
  SetData(info);
  // Must come after SetData, which sets the visibility of both pieces itself.
  part::Show(skillLvText, false);
  part::Show(lockObg, false);
}

void UIHeroSkillShowItem::SetData(const Shared<HeroSkillInfo>& skill) {
  if (!skill) return;
  shown_ = skill;
  part::ShowImage(iconImage, skill->iconID);
  LockSkill(!skill->isOpen);
  part::Write(skillLvText, {skill->skillLv});
  part::Show(skillLvText, skill->skillLv > 1);
  part::Write(skillNameText, {skill->skillName});
  if (skillDesText) {
    skillDesText->SetColor(skill->isOpen ? palette::kText : palette::kQuiet);
    // A locked skill's description loses its colour tags, so the quiet colour set above applies to
    // the whole text.
    skillDesText->SetText(skill->isOpen ? skill->skillDesc : WithoutBrackets(skill->skillDesc));
  }
  part::ShowText(skillOpenConditionsText, {skill->openCondition});
  node().SetActive(true);
}

void UIHeroSkillShowItem::LockSkill(bool isLock) {
  part::Show(lockObg, isLock);
  if (iconImage && isShowGray) iconImage->SetGray(isLock);
}

void UIHeroSkillShowItem::OnClick() {
  // Nothing opens until a skill has been set.
  if (!canShowSkillInfo || !shown_) return;
  SoundClick(node(), kTapSound);
  Open(panels::HeroSkillBook, shown_);
}

void HeroSkillCells::Show(int32_t heroId, int32_t heroLv) {
  // Static, because `row` is a reference and needs an object that lives on when the hero has no
  // row.
  static constexpr HeroSkillTemplateVO kNoSkills;
  const auto found = HeroSkillTemplateVODataCenter::GetTemplateVO(heroId, false);
  const HeroSkillTemplateVO& row = found ? *found : kNoSkills;
  int32_t slot = 0;
  // This order is the slot numbering: battle skills take 1 to 3 and arena skills 4 to 6, so the
  // layout must hold six cells in that order.
  for (const int32_t first :
       {row.skill1, row.skill2, row.skill3, row.skillPVP1, row.skillPVP2, row.skillPVP3}) {
    const Ref<UIHeroSkillShowItem> cell = Cell(++slot);
    Shared<HeroSkillInfo> info;
    if (first != 0) {
      const int32_t reached = HeroSkills::GetSkillIDByHeroLv(first, heroLv);
      // When no skill is found for the level, the slot shows the first one of its line.
      info = MUtils::makeHeroSkillInfo(heroId, heroLv, reached != 0 ? reached : first, slot,
                                       HeroSkills::IsHeroSkillOpen(heroId, heroLv, slot));
    }
    // Hiding has to happen here, since SetData returns at once on null.
    cell->node().SetActive(static_cast<bool>(info));
    cell->SetData(info);
  }
  arenaSkills->SetActive(row.skillPVP1 != 0 || row.skillPVP2 != 0 || row.skillPVP3 != 0);
}

Ref<UIHeroSkillShowItem> HeroSkillCells::Cell(int32_t slot) const {
  // Hidden cells must be counted, as Show hides empty slots: if slot 2 were left out, slot 3 would
  // be found in its place and every later cell would shift.
  const auto cells = node().GetComponentsInChildren<UIHeroSkillShowItem>(Inactive::Include);
  return slot >= 1 && slot <= std::ssize(cells) ? cells[slot - 1] : nullptr;
}

}  // namespace game
