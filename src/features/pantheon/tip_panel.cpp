/*
 * Shows tips about the whole pantheon, one statue or a statue's skill, all on one shared sheet.
 * The `Show...Tip` functions at the end open the first panel with a type, and its `OnOpen` turns
 * this into one of the sheet's three views; the second panel does the same from a bare id and a
 * flag. The panels find the statue and choose the effect keys, while the sheet only lays them out
 * through `ShowHead` and `ShowBlocks`. A battle tip draws on the tables alone; other tips about a
 * statue need it in the player's data.
 */
#include <algorithm>

#include "data/heroes/hero_texts.h"
#include "features/pantheon/common.h"
#include "features/pantheon/tips.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PantheonStatueTips.h"
#include "panels/UIPantheonTipsPanel.h"
#include "tables/rows/skills.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"

namespace game::pantheon {
namespace {

// Tells what the pantheon, a statue or its skill does. The piece is `StatueSheet`.
class StatueSheet : public Component {
 public:
  // The whole pantheon has no name or icon to head the sheet, but it is the one view that passes
  // appended attributes.
  void ShowAll() {
    head->SetActive(false);
    attrsTip->SetText(TextOf("Pantheon_GrantedByAll"));
    ShowBlocks(PantheonDataCenter::TotalAttribute(), "", PantheonDataCenter::GetAllAppendAttrs());
  }

  // Expects a statue whose table row is there; both panels test that before they call.
  void ShowStatue(const PantheonStatue& statue, const std::vector<std::string>& effects) {
    const int32_t level = statue.servStatueData()->statueLv;
    // The mark is left empty at level 1 and shows the level from 2 on.
    ShowHead(statue.statueTmpl->icon, *statue.statueTmpl, TextOf(statue.statueTmpl->nameKey),
             Format("{0:N0}", statue.Fight()), level > 1 ? TextOf("Level_Short", level) : "");
    // Has to follow `ShowHead`, which switches the mark off for the views that show no power.
    powerMark->SetActive(true);
    attrsTip->SetText(TextOf("Pantheon_Granted"));
    ShowBlocks(statue.combineAttrBlocks(), EffectLines(effects, *statue.statueTmpl), "");
  }

  // Takes an id instead of a statue, so that it also works for one that the player doesn't have. A
  // level without a skill hides the head but still lists the effects.
  void ShowSkill(int32_t statueId, int32_t level, const std::vector<std::string>& effects) {
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(statueId, false);
    if (!statue) return;
    const auto skill = SkillAt(statueId, level);
    head->SetActive(bool(skill));
    if (skill)
      ShowHead(skill->iconId, *statue, TextOf(skill->nameId), TextOf(statue->nameKey),
               MUtils::GetSkillTypeDesc(skill->skillType));
    ShowBlocks({}, EffectLines(effects, *statue), "");
  }

 private:
  void ShowHead(int32_t image, const statueTemplateVO& statue, std::string_view name, std::string_view about,
                std::string_view mark) {
    head->SetActive(true);
    icon->SetInfo({.imageID = image, .grade = statue.quality});
    nameLbl->SetText(name);
    detail->SetText(about);
    // Switched off each time, so that nothing is left over from a statue shown on the same sheet
    // before.
    powerMark->SetActive(false);
    part::ShowText(markLbl, {mark});
  }
  void ShowBlocks(const std::vector<AttrBlock>& attributes, const std::string& skills,
                  const std::string& appended) {
    // An empty list hides the whole block, which is how the skill view goes without attributes.
    attributeBlock->SetActive(!attributes.empty());
    for (size_t i = 0; i < attributes.size(); ++i) {
      const AttrBlock& block = attributes[i];
      AttributeLine& line = attributes_.At(i, attribute);
      // A line that an earlier, shorter list had hidden is used again, so it has to be switched
      // on.
      line.node().SetActive(true);
      line.Show(block.Name(), Join('+', block.ValueText(block.propertyValue)), "",
                MUtils::GetAttrIconID(EmHeroAttributes{block.propertyType}));
    }
    // Hides what a longer list has left: after five blocks, a list of three hides the lines at 3
    // and 4.
    attributes_.HideFrom(attributes.size());
    part::ShowText(skillEffects, {skills});
    part::ShowText(showAppendAttrs, {appended});
  }

  Field<Node> head{"head"};
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> nameLbl{"nameLbl"};
  Field<UILabel> detail{"detail"};
  Field<Node> powerMark{"powerMark"};
  Field<UILabel> markLbl{"markLbl"};
  Field<Node> attributeBlock{"attributeBlock"};
  Field<UILabel> attrsTip{"attrsTip"};
  Field<AttributeLine> attribute{"attribute"};
  Copies<AttributeLine> attributes_;
  Field<UILabel> skillEffects{"skillEffects"};
  Field<UILabel> showAppendAttrs{"showAppendAttrs"};
};

// The skill as it is now, and the further effects that are in force.
std::vector<std::string> EffectsInForce(const PantheonStatue& statue) {
  auto keys = statue.wholeSkillEffs();
  // Needed before the erase, which starts at the second key and would begin past the end of an
  // empty list.
  if (keys.empty()) return keys;
  // The first key is the skill itself and stays whatever it starts with. Of a skill, a locked
  // effect and an open one, the skill and the open effect remain, in their order.
  keys.erase(
      std::remove_if(keys.begin() + 1, keys.end(),
                     [](const std::string& key) { return key.starts_with(PantheonStatue::kLockedSkill); }),
      keys.end());
  return keys;
}

// Shows the sheet over another screen.
class PantheonStatueTipPanel : public PanelOf<panels::UIPantheonTipsPanel> {
 public:
  void OnOpen(STATUE_TIP_TYPE type, int32_t id, SKILLSHOWTYPE at, int32_t level) override {
    if (type == STATUE_TIP_TYPE::ALL) return sheet->ShowAll();
    // Stands before the lookup of the player's statue, since in battle the statue may be someone
    // else's. The level comes from the caller, and the effects from the tables for that level.
    if (type == STATUE_TIP_TYPE::SKILL && at == SKILLSHOWTYPE::FIGHT_PANEL) {
      const auto row = statueTemplateVODataCenter::GetTemplateVO(id, false);
      if (row) sheet->ShowSkill(id, level, SkillEffectsAt(*row, level));
      return;
    }
    const auto statue = PantheonDataCenter::GetStatue(id);
    if (!statue || !statue->statueTmpl) return;
    // A statue's tip lists its locked effects too, whereas the skill's tip below drops them.
    if (type == STATUE_TIP_TYPE::STATUE) return sheet->ShowStatue(*statue, statue->wholeSkillEffs());
    // What is left is the skill on the pantheon's own screen; the level that was passed is not
    // read, the statue's own counts.
    sheet->ShowSkill(id, statue->servStatueData()->statueLv, EffectsInForce(*statue));
  }

 private:
  Field<StatueSheet> sheet{"sheet"};
};

// The same for layouts and scripts that name it; without a statue, for the whole pantheon.
class PantheonStatueTips : public PanelOf<panels::PantheonStatueTips> {
 public:
  void OnOpen(int32_t id, bool ofSkill, int32_t level) override {
    if (id == 0) return sheet->ShowAll();
    const auto statue = PantheonDataCenter::GetStatue(id);
    if (!statue || !statue->statueTmpl) return;
    if (!ofSkill) return sheet->ShowStatue(*statue, statue->affectSkillEffs());
    // A level of 0 or less stands for the statue's own: 5 shows the skill of level 5, 0 that of
    // the present level.
    sheet->ShowSkill(statue->Id(), level > 0 ? level : statue->servStatueData()->statueLv,
                     statue->wholeSkillEffs());
  }

 private:
  Field<StatueSheet> sheet{"sheet"};
};

const ComponentClass<StatueSheet> kSheetClass;
const PanelClass<PantheonStatueTipPanel> kTipPanel(panels::UIPantheonTipsPanel);
const PanelClass<PantheonStatueTips> kTipsPanel(panels::PantheonStatueTips);
const PanelSample kTipSample(panels::UIPantheonTipsPanel, {.player = "veteran", .args = [] {
                                                             return Args{STATUE_TIP_TYPE::STATUE, 1};
                                                           }});
const PanelSample kTipsSample(panels::PantheonStatueTips, {.player = "veteran"});

}  // namespace

void ShowPantheonTip() { Open(panels::UIPantheonTipsPanel, STATUE_TIP_TYPE::ALL); }

// The last two arguments are left out, as `OnOpen` doesn't read them for a statue.
void ShowStatueTip(int32_t statueId) { Open(panels::UIPantheonTipsPanel, STATUE_TIP_TYPE::STATUE, statueId); }

void ShowStatueSkillTip(int32_t statueId) {
  // No level goes along, because this kind of tip takes it from the statue.
  Open(panels::UIPantheonTipsPanel, STATUE_TIP_TYPE::SKILL, statueId, SKILLSHOWTYPE::PANTHEON_MAIN);
}

void ShowBattleSkillTip(int32_t statueId, int32_t level) {
  // The one way in that has to pass a level, which picks both the skill and the effects.
  Open(panels::UIPantheonTipsPanel, STATUE_TIP_TYPE::SKILL, statueId, SKILLSHOWTYPE::FIGHT_PANEL, level);
}

}  // namespace game::pantheon
