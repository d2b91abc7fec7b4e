/*
 * Lists the statue skills of one side of a fight and opens a tip for the one that is tapped. The
 * panel is opened with a flag that picks the player's list or the opponent's from the shared fight
 * state, and it hands that list to the grid. Each cell looks up its skill from the statue's id and
 * level, and a tap passes the same two numbers on to the tip.
 */
#include "data/heroes/hero_texts.h"
#include "data/pvp/pvp_data_center.h"
#include "features/pantheon/rules.h"
#include "features/pantheon/tips.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIPantheonBattelSkillPanel.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/skills.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::pantheon {
namespace {

// A statue and the skill that it gives to its team.
class PantheonStatueSkillInfoItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<StatueSimpleInfoNData>();
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(entry->statueId, false);
    const auto skill = SkillAt(entry->statueId, entry->statueLv);
    // The texts and the plate are written before the return below, so an entry without a skill
    // shows its level, empty texts and no type plate. Past the return both rows are needed: the
    // icon takes its picture from the skill and its grade from the statue.
    statueLevel->SetText(TextOf("statueTips122", entry->statueLv));
    skillName->SetText(skill ? TextOf(skill->nameId) : "");
    effect->SetText(skill ? TextOf(skill->descId) : "");
    typePlate->SetActive(bool(skill));
    if (!statue || !skill) return;
    skillIcon->SetInfo({.imageID = skill->iconId, .grade = statue->quality});
    skillTypeLbl->SetText(MUtils::GetSkillTypeDesc(skill->skillType));
  }

 private:
  Field<Node> typePlate{"typePlate"};
  Field<UILabel> skillTypeLbl{"skillTypeLbl"};
  Field<UILabel> skillName{"skillName"};
  Field<UILabel> effect{"effect"};
  Field<UILabel> statueLevel{"statueLevel"};
  Field<UIIconCtrl> skillIcon{"skillIcon"};
};

// The statues' skills of one side of a fight: true for the player's own.
class PantheonStatueSkillInfoPanel : public PanelOf<panels::UIPantheonBattelSkillPanel> {
 public:
  void OnOpen(bool own) override {
    Keep(PauseFight());
    const PvpState& fight = PvpDataCenter::State();
    // The list is read once, at opening; nothing here listens for later changes of the fight.
    grid->SetInfoList(own ? fight.myStatueInfo : fight.otherStatueInfo, item);
    grid->SetItemCallbackAction([](UISuperGridItemCtrl& cell) {
      const auto entry = cell.Data<StatueSimpleInfoNData>();
      ShowBattleSkillTip(entry->statueId, entry->statueLv);
    });
  }

 private:
  Field<UISuperGrid> grid{"grid"};
  Field<PantheonStatueSkillInfoItem> item{"item"};
};

const ComponentClass<PantheonStatueSkillInfoItem> kSkillItemClass;
const PanelClass<PantheonStatueSkillInfoPanel> kSkillsPanel(panels::UIPantheonBattelSkillPanel);

Args SampleFight() {
  auto& own = PvpDataCenter::State().myStatueInfo;
  // Cleared first, so that opening the sample again does not add a second set. The levels follow
  // from the ids: statues 1, 3, 4, 5, 2 get levels 3, 5, 6, 7, 4.
  own.clear();
  for (const int32_t id : {1, 3, 4, 5, 2}) {
    const auto statue = own.emplace_back(MakeShared<StatueSimpleInfoNData>());
    statue->statueId = id;
    statue->statueLv = id + 2;
  }
  return {true};
}
const PanelSample kSkillsSample(panels::UIPantheonBattelSkillPanel,
                                {.player = "veteran", .args = SampleFight});

}  // namespace
}  // namespace game::pantheon
