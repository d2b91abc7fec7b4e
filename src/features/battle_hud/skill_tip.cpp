/*
 * Fills the tip of a hero's skills and the line that tells whether the active one can be cast.
 * SetInfo writes the heading from the active skill's row, then lays out one copied row for each
 * tip that has an icon. ShowState is independent of it and touches only the state line, when the
 * refusal changes.
 */
#include "features/battle_hud/skill_tip.h"

#include "battle/sim/actors/hero.h"
#include "battle/sim/skills/skill_holder.h"
#include "data/resonance/resonance_crystal.h"
#include "engine/scene/palette.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"

namespace game::battle_hud {

static const ComponentClass<SkillTipRow> kSkillTipRowClass;
static const ComponentClass<SkillTipCtrl> kSkillTipClass;

void SkillTipCtrl::SetInfo(const battle::HeroAI& hero) {
  const SkillTemplateVO& skill = *hero.skillAI->skill1->skillTemp;
  const std::string level =
      ResonanceCrystalDataCenter::LevelTextChangeColor(TextOf("Level_Short", hero.heroLevel), hero.heroKey);
  name_->SetText(TextOf("BattleHud_SkillOf", TextOf(skill.nameId), TextOf(hero.actorInfo.name), level));
  cooldown_->SetText(TextOf("BattleHud_Seconds", skill.cooldown / 1000));
  // The tips tell the skills as they begin; a raised one is stronger.
  const battle::SkillAIBase& skills = *hero.skillAI;
  const Shared<battle::SkillManager> held[] = {skills.skill1, skills.passiveSkill1, skills.passiveSkill2};
  size_t count = 0, place = 0;
  if (const auto tips = SkillPveTipsTemplateVODataCenter::GetTemplateVO(hero.heroTemp->baseheroID, true)) {
    for (const SkillPveTipsTemplateVO::Tip tip : tips->tips()) {
      // Tips and skills are paired by position, so place moves on even for a tip that is skipped,
      // while count moves only for a row that shows. If the second of three has no icon, the third
      // still takes passiveSkill2 and lands in row 1.
      const Shared<battle::SkillManager>& skill = held[place++];
      if (tip.icon < 1) continue;
      SkillTipRow& row = rows_.At(count, sample_);
      row.node().SetActive(true);
      row.icon->SetImage(tip.icon);
      row.text->SetText(
          TextOf(skill && !skill->skillTemp->descId.empty() ? skill->skillTemp->descId : tip.skillDesc));
      ++count;
    }
  }
  rows_.HideFrom(count);
}

void SkillTipCtrl::ShowState(Refusal refusal) {
  // Before the first call shown_ is empty and equals no refusal, so that call does write the line.
  if (std::exchange(shown_, refusal) == refusal) return;
  state_->SetText(TextOf(refusal == Refusal::None ? "BattleHud_DragToCast" : battle::TextKeyOf(refusal)));
  state_->SetColor(refusal == Refusal::None ? palette::kGain : palette::kLack);
}

}  // namespace game::battle_hud
