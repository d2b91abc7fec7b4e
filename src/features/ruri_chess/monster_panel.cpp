/*
 * Fills a panel about one monster from its template row: name, special text, the figure and the
 * skills. All of it happens once in OnOpen, and an id without a row closes the panel before
 * anything is written.
 */
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RuriChessMonsterTutorialPanel.h"
#include "shell/texts.h"
#include "tables/rows/waves.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/stage/monster.h"

namespace game::ruri_chess {
namespace {

// A monster that stands on the board, and what it can do.
class RuriChessMonsterTutorialPanel : public PanelOf<panels::RuriChessMonsterTutorialPanel> {
 public:
  void OnOpen(int32_t monster) override {
    const auto row = MonsterTemplateVODataCenter::GetTemplateVO(monster, true);
    if (!row) return ClosePanel();
    monsterNameLab->SetText(TextOf(row->nameID));
    monsterDesLab->SetText(row->special.empty() ? "" : TextOf(row->special));
    ShowMonster(*row);
    size_t shown = 0;
    for (const int32_t skill : row->skills()) {
      // Ids of 0 or less take no slot, so the shown skills stay packed at the front, and ids
      // beyond the last slot are dropped. With three slots and the skills 5, 0, 7, the first two
      // slots get 5 and 7.
      if (skill > 0 && shown < skills.size()) skills[shown++]->SetData(skill);
    }
    // Slots from `shown` on are hidden, since SetData has not filled them.
    for (size_t i = 0; i < skills.size(); ++i) skills[i]->node().SetActive(i < shown);
  }

 private:
  Field<UILabel> monsterNameLab{"title"}, monsterDesLab{"about"};
  Field<std::vector<Ref<UIHeroSkillShowItem>>> skills{"skills"};
};

const PanelClass<RuriChessMonsterTutorialPanel> kMonsterPanel(panels::RuriChessMonsterTutorialPanel);
const PanelSample kMonsterSample(panels::RuriChessMonsterTutorialPanel, {.args = [] { return Args{2104}; }});

}  // namespace
}  // namespace game::ruri_chess
