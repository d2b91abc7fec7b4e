#include "data/heroes/hero_texts.h"
#include "data/pvp/pvp_data_center.h"
#include "features/pantheon/rules.h"
#include "features/pantheon/tips.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIPantheonBattelSkillPanel.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::pantheon {
namespace {

class PantheonStatueSkillInfoItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<BattleStatue>();
    itemObj->SetActive(bool(entry));
    typePlate->SetActive(entry && entry->heads);
    if (!entry) return;
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(entry->id, false);
    const auto skill = SkillAt(entry->id, entry->level);
    statueLevel->SetText(TextOf("statueTips122", entry->level));
    skillName->SetText(skill ? TextOf(skill->nameId) : "");
    if (!statue || !skill) return;
    skillIcon->SetInfo({.imageID = skill->iconId, .grade = statue->quality});
    skillTypeLbl->SetText(MUtils::GetSkillTypeDesc(skill->skillType));
  }

 private:
  Field<Node> itemObj{"itemObj"};
  Field<Node> typePlate{"typePlate"};
  Field<UILabel> skillTypeLbl{"skillTypeLbl"};
  Field<UILabel> skillName{"skillName"};
  Field<UILabel> statueLevel{"statueLevel"};
  Field<UIIconCtrl> skillIcon{"skillIcon"};
};

// The statues' skills of one side of a fight: true for the player's own.
class PantheonStatueSkillInfoPanel : public PanelOf<panels::UIPantheonBattelSkillPanel> {
 public:
  void OnOpen(bool own) override {
    const PvpState& fight = PvpDataCenter::State();
    std::vector<TypedStatue> statues;
    for (const auto& entry : own ? fight.myStatueInfo : fight.otherStatueInfo) {
      const auto skill = SkillAt(entry->statueId, entry->statueLv);
      statues.push_back({entry->statueId, entry->statueLv, skill ? skill->skillType : 0});
    }
    grid->SetInfoList(InLines(statues, grid->maxPerLine), item);
    grid->SetItemCallbackAction([](UISuperGridItemCtrl& cell) {
      if (const auto entry = cell.Data<BattleStatue>()) ShowBattleSkillTip(entry->id, entry->level);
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
  own.clear();
  for (const int32_t id : {1, 3, 4, 5, 2}) {
    const auto statue = own.emplace_back(MakeShared<StatueSimpleInfoNData>());
    statue->statueId = id;
    statue->statueLv = id + 1;
  }
  return {true};
}
const PanelSample kSkillsSample(panels::UIPantheonBattelSkillPanel,
                                {.player = "veteran", .args = SampleFight});

}  // namespace
}  // namespace game::pantheon
