/*
 * Holds two panels that inform before recruiting. The preview lists the heroes of a pool by tabs:
 * ShowPool asks HeroesOn which pool and stars belong to the tab, and HeroesOfPool collects and
 * sorts the rows. The flag given to OnOpen decides how tabs map to pools. The grade panel fills
 * its pictures with example heroes from the constants, and reports its closing to the beginners'
 * guide.
 */
#include <algorithm>

#include "data/heroes/hero_card.h"
#include "engine/ui/label.h"
#include "enums/guide.h"
#include "features/recruit/recruit_rules.h"
#include "features/recruit/recruit_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/RecruitHeroGradePanel.h"
#include "panels/RecruitPreviewPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::recruit {
namespace {

// By their stars, or all of them with 0.
std::vector<Ptr<const HeroTemplateVO>> HeroesOfPool(int32_t recruitType, int32_t star) {
  std::vector<Ptr<const HeroTemplateVO>> heroes;
  for (const auto& entry : RecruityPreviewTemplateVODataCenter::All()) {
    if (entry.recruitType != recruitType) continue;
    // An entry whose hero has no row is skipped, so the list holds no null pointers, and the sort
    // and the grid can rely on that.
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(entry.heroId, true);
    if (row && (star == 0 || row->star == star)) heroes.push_back(row);
  }
  std::ranges::sort(heroes, [](const auto& a, const auto& b) { return ComesFirstInPreview(*a, *b); });
  return heroes;
}

// Which heroes may come, a tab for each number of stars. Friends bring common ones.
class UIRecruitPreviewPanel : public PanelOf<panels::RecruitPreviewPanel> {
 public:
  void OnOpen(bool hasCommonHeroes) override {
    has_common_heroes_ = hasCommonHeroes;
    // The labels are rewritten for friends only; otherwise they keep the text that they already
    // have.
    greenRankGo->SetActive(hasCommonHeroes);
    if (hasCommonHeroes) {
      juniorOdds->SetText(TextOf("Recruit_FriendsOdds1"));
      seniorOdds->SetText(TextOf("Recruit_FriendsOdds2"));
      topOdds->SetText(TextOf("Recruit_FriendsOdds3"));
    }
    // Set before the first tab is selected, so that this selection can already fill the grid.
    tabCtrl->OnTabSelected = {this, &UIRecruitPreviewPanel::ShowPool};
    tabCtrl->SelectTab(0);
  }

 private:
  void ShowPool(int tab) {
    // Another tab brings another list, so the grid goes back to its start.
    heroItemGrid->SetInfoList(HeroesOn(tab), heroItemPerfab, {.bResetPos = true});
    heroItemGrid->SetItemCallbackAction(
        [](UISuperGridItemCtrl& cell) { ShowHeroCard(cell.Data<HeroTemplateVO>()->heroID); });
  }

  std::vector<Ptr<const HeroTemplateVO>> HeroesOn(int tab) const {
    constexpr int32_t kThreeStarPool = 1, kCommonPool = 4, kOneStar = 10000;
    // Without common heroes, tabs and pools run side by side: tab 0 shows pool 1, tab 1 pool 2,
    // each with all its stars.
    if (!has_common_heroes_) return HeroesOfPool(tab + 1, 0);
    // For friends, tab 0 takes stars 10000 and tab 1 stars 20000, both from the common pool, while
    // tab 2 shows the whole of pool 1.
    return tab == 2 ? HeroesOfPool(kThreeStarPool, 0) : HeroesOfPool(kCommonPool, (tab + 1) * kOneStar);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UILabel> juniorOdds{"juniorOdds"};
  Field<UILabel> seniorOdds{"seniorOdds"};
  Field<UILabel> topOdds{"topOdds"};
  Field<UISuperGrid> heroItemGrid{"heroItemGrid"};
  Field<UIRecruitResultItem> heroItemPerfab{"heroItemPerfab"};
  Field<Node> greenRankGo{"greenRankGo"};
  bool has_common_heroes_ = false;
};

// Explains the grades of heroes by an example of each. A tap anywhere closes it.
class UIRecruitHeroGradePanel : public PanelOf<panels::RecruitHeroGradePanel> {
 public:
  void OnOpen() override {
    const auto constants = StaticDataCenter::GetConstVO();
    // The order matters: the first picture found below the panel gets the first id, and so on.
    const int32_t ids[] = {constants->greenHeroID, constants->blueHeroID, constants->purpleHeroID1,
                           constants->purpleHeroID2};
    const auto heroList = node().GetComponentsInChildren<UIRecruitResultHero>(Inactive::Include);
    // Stops at the shorter of the two lists, so extra pictures stay as they are and extra ids are
    // left out.
    for (size_t i = 0; i < std::min(heroList.size(), std::size(ids)); ++i) {
      heroList[i]->SetData(HeroTemplateVODataCenter::GetTemplateVO(ids[i], true));
    }
  }
  void CloseClick() override {
    // The panel is closed first, and the guide hears of it afterwards.
    ClosePanel();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
  }
  // Takes the way of the close button, so the guide gets its event for a tap too.
  void OnClick() { CloseClick(); }
};

const PanelClass<UIRecruitPreviewPanel> kPreviewPanel(panels::RecruitPreviewPanel);
const PanelClass<UIRecruitHeroGradePanel, &UIRecruitHeroGradePanel::OnClick> kGradePanel(
    panels::RecruitHeroGradePanel);

}  // namespace
}  // namespace game::recruit
