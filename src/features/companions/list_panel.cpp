/*
 * Lists the companions and sums up what they add to the player's attributes. Opening the panel
 * ties one redraw to three kinds of data and then asks for them; the redraw rewrites the totals
 * and hands the whole list to the grid, whose cells each read their own record. A tap goes by the
 * record's isUnlock: a companion who is won opens his own panel, while one still locked brings a
 * toast and fills the slip. That slip is one shared node, hidden on opening and refilled at each
 * such tap.
 */
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "data_types/Harem_Award.h"
#include "data_types/Harem_Interact.h"
#include "data_types/Show_Harem_Info.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "features/companions/companion_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HaremPanel.h"
#include "panels/HaremSinglePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::companions {
namespace {

// A companion in the list; grey until the player has won him.
class HaremItemData : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto companion = Data<SingleHaremData>();
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(companion->haremdata->heroID, true);
    // Everything below reads the template row, so a cell without one is left as it was.
    if (!hero) return;
    portrait->SetPortrait(*hero);
    portrait->SetGrey(!companion->isUnlock);
    heroName->SetText(TextOf(hero->nameType));
    favourLine->SetActive(companion->isUnlock);
    unknown->SetActive(!companion->isUnlock);
    favour->SetText(Format("{0:N0}", companion->fitNum));
  }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> heroName{"companionName"};
  Field<UILabel> favour{"favour"};
  Field<Node> favourLine{"favourLine"};
  Field<Node> unknown{"unknown"};
};

// What somebody would give at his best, on a slip that folds out. What needs a higher level is grey.
class SingleTabPanel : public Component {
 public:
  void SetAttributesList(const SingleHaremData& companion) {
    companionName->SetText(TextOf("Companions_AtBest", NameOf(companion.haremdata->heroID)));
    std::string lines;
    for (const Skill& skill : companion.haremdata->skills()) {
      // Reaching the level is enough: with an unlockLevel of 30, a player at 30 sees the line in
      // the gain colour and one at 29 sees it quiet.
      const bool is_open = RoleDataCenter::GetLevel() >= skill.unlockLevel;
      constexpr int32_t kBest = 10;
      // The break goes before each line but the first, so the text neither begins nor ends with an
      // empty line.
      lines += Join(lines.empty() ? "" : "\n",
                    MUtils::Colored(is_open ? palette::kGain : palette::kQuiet, SkillText(skill, kBest)));
    }
    attributes->SetText(lines);
    node().SetActive(true);
    // Full width and no height, so the tween unfolds it in one direction. Set at each tap, it
    // makes an open slip unfold again for the next companion.
    node().SetScale({1, 0, 1});
    TweenScale::Start(node(), 0.22f, {1, 1, 1});
  }

 private:
  Field<UILabel> companionName{"promisedBy"};
  Field<UILabel> attributes{"attributes"};
};

// The heroes behind the scenes. Whoever likes the player makes all heroes stronger.
class UIHaremPanel : public PanelOf<panels::HaremPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::Show_Harem_Info, &UIHaremPanel::Redraw);
    Watch(EmDataType::Harem_Interact, &UIHaremPanel::Redraw);
    Watch(EmDataType::Harem_Award, &UIHaremPanel::Redraw);
    promise->node().SetActive(false);
    companions->SetItemCallbackAction({this, &UIHaremPanel::OnCompanion});
    AskWith(&UIHaremPanel::Ask);
  }

 private:
  void Ask() { AskForCompanions(); }

  void OnCompanion(UISuperGridItemCtrl& cell) {
    const auto companion = cell.Data<SingleHaremData>();
    if (companion->isUnlock) return Open(panels::HaremSinglePanel, companion->haremdata->heroID);
    Toast("Harem_unHaveHaremTips");
    promise->SetAttributesList(*companion);
  }

  void Redraw() {
    visits->SetText(TextOf("Companions_Visits", VisitsLeft(), Rules().interactionTimes));
    constexpr int32_t kAttack = 1, kArmour = 2, kHealth = 3, kResistance = 10;
    const auto show = [](UILabel& label, int32_t attribute) {
      // PercentageOf names the attribute that holds the percentage for this one, so TotalBonus is
      // asked twice. A flat bonus of 500 with a percentage of 0 reads just +500; the second part
      // is joined on only above 0.
      const int32_t share = HaremDataCenter::PercentageOf(attribute), percent = TotalBonus(share);
      label.SetText(Join(Format("+{0:N0}", TotalBonus(attribute)),
                         percent > 0 ? Join("  +", HaremDataCenter::BonusValue(share, percent)) : ""));
    };
    show(*attack, kAttack);
    show(*armour, kArmour);
    show(*health, kHealth);
    show(*resistance, kResistance);
    companions->SetInfoList(Companions(), sample);
  }

  Field<UILabel> visits{"visits"};
  Field<UILabel> attack{"attack"};
  Field<UILabel> armour{"armour"};
  Field<UILabel> health{"health"};
  Field<UILabel> resistance{"resistance"};
  Field<UISuperGrid> companions{"companions"};
  Field<HaremItemData> sample{"companion"};
  Field<SingleTabPanel> promise{"promise"};
};

const ComponentClass<HaremItemData> kItemClass;
const ComponentClass<SingleTabPanel> kSlipClass;
const PanelClass<UIHaremPanel> kListPanel(panels::HaremPanel);
const PanelSample kListSample(panels::HaremPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::companions
