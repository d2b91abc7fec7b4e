#include "widgets/heroes/skill_cells.h"

#include "engine/scene/palette.h"
#include "shell/texts.h"
#include "tables/rows/hero_growth.h"
#include "tables/rows/skills.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<HeroSkillDesCtrl> kSkillTextClass;
static const ComponentClass<HeroUpgradeInstructionCtrl> kStarUpTextClass;

void HeroSkillDesCtrl::SetInfo() {
  const Shared<Record> item = info->mDataBase.IsRecord() ? Data<Record>() : nullptr;
  if (!item.Is<HeroSkillInfo>()) LogError("heroskillinfo is null");
  SetData(item.Is<HeroSkillInfo>() ? *item.As<HeroSkillInfo>() : HeroSkillInfo());
}

void HeroSkillDesCtrl::SetData(const HeroSkillInfo& skillInfo) {
  nameLabel->SetText(skillInfo.skillName);
  descLabel->SetText(skillInfo.skillDesc);
}

int32_t HeroUpgradeInstructionCtrl::GetSkillId(const HeroTemplateVO& heroTemp, int32_t skillOpenSign) {
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(heroTemp.heroID, true);
  if (!row) return 0;
  const std::pair<int32_t, int32_t> skills[] = {
      {1, row->skill1}, {2, row->skill2},     {3, row->skill3},     {4, row->skill4},
      {5, row->skill5}, {11, row->skillPVP1}, {12, row->skillPVP2}, {13, row->skillPVP3}};
  for (const auto& [sign, skill] : skills) {
    if (sign == skillOpenSign) return skill;
  }
  return 0;
}

void HeroUpgradeInstructionCtrl::SetInfo() {
  constexpr int32_t kFirstPvpSign = 11;
  const auto step = Data<HeroUpgradeInstruction>();
  if (!step->heroTmpl || !step->growupTmpl) {
    for (const Ref<UILabel>& label : {Ref(labelTitle1), Ref(labelTitle2), Ref(labelDesc)})
      part::Write(label, {});
    return LogError("heroTemlate or growupTemlate is null");
  }
  const GrowupStarTemplateVO& row = *step->growupTmpl;
  const bool is_next = step->status == HeroUpgradeInstruction::kNext;
  const bool unlocked = step->status == HeroUpgradeInstruction::kUnlocked;
  part::Show(lockedGrup, !is_next && !unlocked);
  part::Show(unlockingGrup, is_next);
  part::Show(unlockedGroup, unlocked);
  std::string description;
  if (row.unlockSkill < 1) {
    labelTitle1->SetText(
        TextOf(is_next ? "Id_HeroSystem_SelectUpgradeAttrGrow" : "Id_HeroSystem_UpgradeAttrGrow"));
    labelTitle2->SetText("");
    description = TextOf(row.prompt);
  } else {
    const auto skill =
        SkillTemplateVODataCenter::GetTemplateVO(GetSkillId(*step->heroTmpl, row.unlockSkill), false);
    const std::string name = skill ? TextOf(skill->nameId) : "";
    labelTitle1->SetText(is_next ? TextOf("Id_HeroSystem_UnlockingSkill", name) : Join("[", name, "]"));
    labelTitle2->SetText(TextOf(row.unlockSkill < kFirstPvpSign ? "HeroSkillPve" : "HeroSkillPvp"));
    description = skill ? TextOf(skill->descId) : "";
  }
  labelDesc->SetText(unlocked ? description : Join(TextOf(row.risingStar), "\n", description));
  labelDesc->SetColor(is_next || unlocked ? palette::kText : palette::kQuiet);
}

}  // namespace game
