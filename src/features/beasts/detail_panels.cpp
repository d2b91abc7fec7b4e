/*
 * Fills two detail windows from the tables: one for a single soul, looked up by its id, and one
 * for a whole great beast. The beast window takes either of two kinds of value. A `Pet` brings
 * bonuses and worn souls, which ShowBeast fills in, while a `RolePet` gives no more than an icon.
 * Each class is registered by a constant below it, next to a sample that supplies arguments for
 * OnOpen.
 */
#include "features/beasts/souls.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BeastSoulDetailPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "protocol/common.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/beasts.h"
#include "widgets/players/beast_icon.h"

namespace game::beasts {
namespace {

// One kind of soul.
class BeastSoulDetailPanel : public PanelOf<panels::BeastSoulDetailPanel> {
 public:
  void OnOpen(int32_t soul) override {
    const auto row = FlagTemplateVODataCenter::GetTemplateVO(soul, true);
    // An id without a row leaves the widgets as they were; nothing is cleared.
    if (!row) return;
    ShowSoul(*iconCtrl, *row);
    soulName->SetText(SoulName(*row));
    levelLabel->SetText(TextOf("Level_Short", row->flagLv));
    attributeLabel->SetText(SoulEffect(*row));
    descLabel->SetText(TextOf(row->flagInfoID));
  }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> soulName{"soulName"};
  Field<UILabel> levelLabel{"levelLabel"};
  Field<UILabel> attributeLabel{"attributeLabel"};
  Field<UILabel> descLabel{"descLabel"};
};
const PanelClass<BeastSoulDetailPanel> kSoulPanel(panels::BeastSoulDetailPanel);
const PanelSample kSoulSample(panels::BeastSoulDetailPanel, {.args = [] { return Args{204}; }});

// A great beast with what it adds and the souls that it wears. Lists of players know only which beast it is.
class RoleGodBeastDetailPanel : public PanelOf<panels::RoleGodBeastDetailPanel> {
 public:
  void OnOpen(Value beast) override {
    const auto own = beast.Or(Shared<Pet>());
    const auto known = beast.Or(Shared<RolePet>());
    bonuses->SetActive(bool(own));
    souls->SetActive(bool(own));
    // Emptied first, because a `RolePet` with a petId of 0 and a `Pet` without a table row set no
    // icon afterwards.
    beastIcon->SetEmpty();
    if (known && known->petId > 0) beastIcon->SetIcon(*known);
    if (own) ShowBeast(*own);
  }

 private:
  void ShowBeast(const Pet& beast) {
    const auto row = SacredTemplateVODataCenter::GetTemplateVO(beast.petid, true);
    bonuses->SetActive(bool(row));
    if (row) {
      beastIcon->SetIcon(row->headIcon, row->grade, TextOf(row->sacredNameID), row->sacredLevel);
      attribute1Label->SetText(Join("+", PercentText(row->propertyValue1)));
      attribute2Label->SetText(Join("+", PercentText(row->propertyValue2)));
    }
    const auto worn = GodBeastDataCenter::WornSouls(beast);
    size_t place = 0;
    // Souls are matched to icons by order alone: the first icon found takes worn[0], the next
    // worn[1]. Hidden icons count too, since leaving one out would shift the later souls by a
    // place. `worn` needs an entry for each icon.
    for (BeastSoulIconCtrl* soul : souls->GetComponentsInChildren<BeastSoulIconCtrl>(Inactive::Include))
      soul->SetInfo(worn[place++]);
  }

  Field<BeastIconCtrl> beastIcon{"beastIcon"};
  Field<Node> bonuses{"bonuses"};
  Field<UILabel> attribute1Label{"attribute1Label"};
  Field<UILabel> attribute2Label{"attribute2Label"};
  Field<Node> souls{"souls"};
};
const PanelClass<RoleGodBeastDetailPanel> kBeastPanel(panels::RoleGodBeastDetailPanel);
const PanelSample kBeastSample(panels::RoleGodBeastDetailPanel, {.player = "veteran", .args = [] {
                                                                   return Args{GodBeastDataCenter::Beast()};
                                                                 }});

}  // namespace
}  // namespace game::beasts
