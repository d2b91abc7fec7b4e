/*
 * Shows one skill with its model and a line for each later level, or a notice if there is no skill
 * to show. OnOpen first clears the widgets, then fills the skill widget from a copy of the record,
 * and takes that widget's visibility as the sign that there is a skill. The lines come from
 * SkillLevelLines, and this code only picks their rows, colours and labels.
 */
#include "data/heroes/hero_skills.h"
#include "data/items/quality.h"
#include "features/heroes/common.h"
#include "features/heroes/rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroSkillBook.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/stage/model.h"

namespace game::heroes {
namespace {

std::string LevelLineText(const SkillLevelLine& line) {
  const std::string text =
      TextOf("Text_Pair", TextOf("UIHeroSkillBookPanel_skillLv", line.level), TextOf(line.key));
  if (line.reached) return MUtils::Colored(palette::kGain, text);
  // The hint is joined on afterwards, so it stays outside the quiet colour.
  const std::string later = MUtils::Colored(palette::kQuiet, WithoutBrackets(text));
  if (line.hint_level <= 0) return later;
  return TextOf("Text_Pair", later, TextOf("UnlockLevelDescribe", line.hint_level));
}

// One skill with its later levels, or a word on one that is still to come.
class UIHeroSkillBookPanel : public PanelOf<panels::HeroSkillBook> {
 public:
  void OnOpen(Value skill) override {
    // Hidden first, because ShowRecord leaves the widget alone without a record and its visibility
    // is read below.
    showSkillObj->node().SetActive(false);
    ShowLevelLines({});
    // An argument that holds no record becomes a null one, which leads to the notice and the
    // default model.
    const auto record = skill.Or(Shared<HeroSkillInfo>());
    ShowRecord(record);
    const auto hero = record ? HeroTemplateVODataCenter::GetTemplateVO(record->heroId, false) : nullptr;
    guest->Load(hero ? ModelAssetOf(hero->model, /*niceModel=*/true) : "heroes/monk");
    const bool has_skill = showSkillObj->node().IsActive();
    skillToCome->SetActive(!has_skill);
    if (has_skill) ShowLevelLines(LinesOf(*showSkillObj->heroSkillInfo()));
  }

 private:
  void ShowRecord(const Shared<HeroSkillInfo>& record) {
    if (!record) return;
    // A copy, so that the texts changed for this panel do not show up in the caller's record.
    const auto shown = MakeShared<HeroSkillInfo>(*record);
    if (shown->isOpen) shown->openCondition = TextOf("Id_General_Skill_Lv", shown->skillLv);
    // Comes after the level text, so a skill that hides its level shows neither that nor its
    // condition.
    if (shown->IsHideSkillLevel) shown->openCondition.clear();
    showSkillObj->SetData(shown);
  }
  static std::vector<SkillLevelLine> LinesOf(const HeroSkillInfo& skill) {
    if (skill.heroId == 0) return {};
    // The level texts are stored under the skill as it was before any upgrade, so the shown id is
    // traced back first. That skill's own level is the base from which the lines count.
    const int32_t base = HeroSkills::GetSkillIDBeforLvUp(skill.heroId, skill.skillId);
    const auto levels = SkillUpTemplateVODataCenter::GetTemplateVO(base, false);
    if (!levels) return {};
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(base, true);
    return row ? SkillLevelLines(*levels, row->skillLv, skill.isOpen, skill.heroLv)
               : std::vector<SkillLevelLine>();
  }
  void ShowLevelLines(const std::vector<SkillLevelLine>& lines) {
    skillDesBottom->SetActive(!lines.empty());
    size_t i = 0;
    // Hidden labels are filled too, and those without a line are emptied, so nothing stays from
    // before. With 3 lines and 4 labels the last one is blank; lines beyond the last label are not
    // shown.
    for (UILabel* label : skillDesBottom->GetComponentsInChildren<UILabel>(Inactive::Include))
      label->SetText(i < lines.size() ? LevelLineText(lines[i++]) : "");
  }

  Field<UIHeroSkillShowItem> showSkillObj{"showSkillObj"};
  Field<UIModel> guest{"guest"};  // whose skill it is
  Field<Node> skillToCome{"skillToCome"};
  Field<Node> skillDesBottom{"skillDesBottom"};
};
const PanelClass<UIHeroSkillBookPanel> kSkillBookPanel(panels::HeroSkillBook);
const PanelSample kSkillBookSample(panels::HeroSkillBook, {.args = [] {
                                     return Args{MUtils::makeHeroSkillInfo(10015, 40, 100112, 1, true)};
                                   }});

}  // namespace
}  // namespace game::heroes
