#include "data/heroes/hero_data_center.h"
#include "features/formation/team_cells.h"
#include "framework/panels/open_panel.h"
#include "framework/panels/panel_class.h"
#include "panels/ChooseHeroPanel.h"
#include "panels/HeroInfoPanel.h"
#include "widgets/grid/super_grid.h"

namespace game::formation {

// All heroes, the strongest first.
class UIChooseHeroPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args&) override {
    heroListGrid->SetItemCallbackAction({this, &UIChooseHeroPanel::OnHeroListItemClicked});
    Watch(EmDataType::HERO_DATA_LIST, &UIChooseHeroPanel::RefreshHeroList);
  }

 private:
  void RefreshHeroList() {
    HeroList heroes = HeroDataCenter::GetHeroData();
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    heroListGrid->SetInfoList(ChoicesOf(heroes), item, {.bResetPos = true});
  }
  void OnHeroListItemClicked(UISuperGridItemCtrl& cell) {
    MUtils::OpenPanel(UIPanelDefine::HeroInfoPanel, {0, cell.Data<HeroChoice>()->hero->Key()});
  }

  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<HeroChoiceCell> item{"item"};
};

static const PanelClass<UIChooseHeroPanel> kChooseHeroPanel(UIPanelDefine::ChooseHeroPanel);

}  // namespace game::formation
