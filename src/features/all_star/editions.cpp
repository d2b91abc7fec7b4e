/*
 * Shows past editions of the server's championship in a list, with tabs for their steps and a
 * ranking below. The choice is kept as the edition's number and looked up in the current data
 * whenever it is needed, so it survives a new answer. Choosing an edition fits the tabs to its
 * steps and returns to the first one, and the selected tab then decides which ranking is shown.
 */
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/ALLSTAR_RANKING.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/all_star/follow_step.h"
#include "features/all_star/rewards.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIAllStarRankingPanel.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/ranking.h"

namespace game::all_star {
namespace {

// One of the server's championships, which are held again and again.
class EditionItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    name_->SetText(TextOf("AllStarRankActivity", Data<AllStarGameBean>()->sortId));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen_->SetActive(selected); }
  void OnClick() override {
    rootGrid->SelectItem(nDataIndex);
    UISuperGridItemCtrl::OnClick();
  }

 private:
  Field<UILabel> name_{"editionName"};
  Field<Node> chosen_{"chosen"};
};

// How the steps of past editions ended.
class UIAllStarRankingPanel : public PanelOf<panels::UIAllStarRankingPanel> {
 public:
  void OnOpen() override {
    // Forgets the choice of an earlier opening, so that Redraw can start from the front of the
    // list.
    edition_ = 0;
    // The index is ignored, because ShowStep asks the tabs themselves and is also called without a
    // tap.
    steps_->OnTabSelected = [this](int) { ShowStep(); };
    editions_->SetItemCallbackAction(
        [this](UISuperGridItemCtrl& cell) { Choose(*cell.Data<AllStarGameBean>()); });
    AskWith(&UIAllStarRankingPanel::Ask);
    Watch(EmDataType::ALLSTAR_RANKING, &UIAllStarRankingPanel::Redraw);
  }

 private:
  void Ask() { AllstarCGMessage::CG_AllStar_Rank_List(true); }
  void Redraw() {
    const auto history = LocalStars::State().allStarRankData;
    // No data yet differs from an empty history: here nothing is touched, while an empty list
    // shows its own notice.
    if (!history) return;
    editions_->SetInfoList(history->allStarList, sample_);
    const bool has_any = !ItemsOf(history->allStarList).empty();
    for (Node* part : {history_.Get(), past_.Get()}) part->SetActive(has_any);
    none_->SetActive(!has_any);
    // Everything below reads the list directly and takes its front, which needs at least one
    // edition.
    if (!has_any) return;
    // An edition that is still in the list stays chosen. Otherwise the front one is taken, and
    // only then does the grid move to it, so an update doesn't disturb the player's scrolling.
    const bool keeps = Chosen() != nullptr;
    if (!keeps) Choose(*history->allStarList->front());
    const int32_t place =
        IndexWhere(*history->allStarList, [this](const auto& each) { return each->sortId == edition_; });
    editions_->SelectItem(place, {.reposition = !keeps});
    // Needed even if the choice was kept, since the new data may hold other ranks for the same
    // step.
    ShowStep();
  }
  Shared<AllStarGameBean> Chosen() const {
    const auto history = LocalStars::State().allStarRankData;
    return FirstWhere(ItemsOf(history ? history->allStarList : nullptr),
                      [this](const auto& edition) { return edition->sortId == edition_; });
  }
  void Choose(const AllStarGameBean& edition) {
    edition_ = edition.sortId;
    // Tabs beyond the number of steps are hidden: with 3 steps, tabs 0 to 2 remain. The first is
    // selected afterwards, because the tab chosen before may now be hidden.
    const auto steps = static_cast<size_t>(ItemsOf(edition.allStarLevelList).size());
    for (size_t tab = 0; tab < steps_->cellList.size(); ++tab)
      steps_->cellList[tab]->node().SetActive(tab < steps);
    steps_->SelectTab(0);
  }
  void ShowStep() {
    const auto edition = Chosen();
    if (!edition) return;
    // Tabs count from 0 and the types of steps from 1, so the third tab looks for type 3. Types
    // are searched for, so the order of the steps in the data doesn't matter.
    const int32_t type = steps_->curSelect() + 1;
    const auto step = FirstWhere(ItemsOf(edition->allStarLevelList),
                                 [&](const auto& level) { return level->rankType == type; });
    if (!step) return;
    // From the last sixteen on a place tells how far a player has come.
    const auto reached = [type](const AllStarRankBean& player) {
      return type >= kTop16 ? PlaceName(player.rank) : std::string();
    };
    ranking_->isOfKnockout = type >= kTop16;
    ranking_->Show(step->rankList, &AllStarRankBean::fightPower, reached);
  }

  int32_t edition_ = 0;  // its number
  Field<Node> history_{"history"}, past_{"past"}, none_{"none"};
  Field<UISuperGrid> editions_{"editions"};
  Field<EditionItem> sample_{"edition"};
  Field<UITabCtrl> steps_{"tabs"};
  Field<Ranking> ranking_{"ranking"};
};

const ComponentClass<EditionItem> kEditionClass;
const PanelClass<UIAllStarRankingPanel> kRankingPanel(panels::UIAllStarRankingPanel);
const PanelSample kRankingSample(panels::UIAllStarRankingPanel, {.player = "star9"});

}  // namespace
}  // namespace game::all_star
