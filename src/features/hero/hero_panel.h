/*
 * Declares the hero screen and the state that its handlers share. The filter and the sorting order
 * determine heroes_, and FillList makes sure that the chosen hero is one of them.
 */
#pragma once

#include <optional>

#include "engine/ui/button.h"
#include "features/hero/hero_cell.h"
#include "features/hero/hero_sheet.h"
#include "features/hero/hero_stage.h"
#include "ui/framework/panels/panel.h"
#include "ui/widgets/buttons/tabs.h"
#include "ui/widgets/grid/super_grid.h"

namespace game {

// All heroes of the player, and one of them on its stage.
class HeroPanel : public UIPanelCtrlBase {
 public:
  HeroPanel() { isFullscreen = true; }
  void OnWake() override;
  void OnOpen(const Args& args) override;

  void OnSortListClick();
  void OnSortClick(int32_t sorting);
  void OnUpgradeClick() { Upgrade(1); }
  void OnUpgradeTenClick() { Upgrade(10); }

 private:
  // Leaves GridUpdate at its defaults, whereas a new class or sorting order sets bResetPos.
  void ShowList() { FillList({}); }
  void FillList(GridUpdate how);
  void ShowHero();
  void OnClassTab(int index);
  void OnPageTab(int index);
  void OnHeroClick(UISuperGridItemCtrl& cell);
  void Upgrade(int levels);

  Field<UITabCtrl> classes{"classes"};
  Field<UITabCtrl> pages{"pages"};
  Field<Node> pageNews{"pageNews"};
  Field<UILabel> sortName{"sortName"};
  Field<Node> sortList{"sortList"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIHeroCell> heroItem{"heroItem"};
  Field<UILabel> count{"count"};
  Field<HeroStage> stage{"stage"};
  Field<HeroSheet> sheet{"sheet"};
  Field<UIButton> upgrade{"upgrade"};
  Field<UIButton> upgradeTen{"upgradeTen"};
  Field<UILabel> gold{"gold"};
  Field<UILabel> gems{"gems"};
  Field<UILabel> books{"books"};

  std::vector<Shared<HeroCard>> heroes_;  // in the order of the list
  // Shared with the player's own list, so changes made through it are lasting. Null when the list
  // is empty.
  Shared<HeroCard> chosen_;
  // No value means heroes of every class.
  std::optional<HeroClass> class_;
  // An index into kSortings, which OnSortClick keeps in range.
  int32_t sorting_ = 0;
};

}  // namespace game
