/*
 * Lists the player's heroes by fight power and opens the info panel of the one that is tapped. The
 * grid is filled only by the handler that watches HERO_DATA_LIST, so the same code serves the
 * first showing and later changes.
 */
#include "data/heroes/hero_queries.h"
#include "data_types/HERO_DATA_LIST.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/ChooseHeroPanel.h"
#include "panels/HeroInfoPanel.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"

namespace game::formation {

// All heroes, the strongest first, of whom one may join a team fight.
class UIChooseHeroPanel : public PanelOf<panels::ChooseHeroPanel> {
 public:
  void OnOpen() override {
    heroListGrid->SetItemCallbackAction({this, &UIChooseHeroPanel::OnHeroListItemClicked});
    from_top_ = true;
    Watch(EmDataType::HERO_DATA_LIST, &UIChooseHeroPanel::RefreshHeroList);
  }

 private:
  void RefreshHeroList() {
    HeroList heroes = HeroQueries::GetHeroData();
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    // exchange hands over the flag and clears it, so only the first fill after opening goes back
    // to the top, and later ones leave the player's scroll position alone.
    heroListGrid->SetInfoList(heroes, item, {.bResetPos = std::exchange(from_top_, false)});
  }
  void OnHeroListItemClicked(UISuperGridItemCtrl& cell) {
    Open(panels::HeroInfoPanel, 0, cell.Data<HeroData>()->Key());
  }

  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<ChooseHeroItemCtrl> item{"item"};
  bool from_top_ = true;
};

static const PanelClass<UIChooseHeroPanel> kChooseHeroPanel(panels::ChooseHeroPanel);

}  // namespace game::formation
