/*
 * Lets the player choose another prize for one of two places on the board, and shows the old and
 * new prize after the exchange. The tabs set place_ and camp_, which decide the list in the grid;
 * a tap on a cell sets chosen_, and OnClickReplace sends it. When the board is filled anew, the
 * choice goes back to what stands on it.
 */
#include "data/lists.h"
#include "data/recruit/horoscope_data_center.h"
#include "data_types/HoroscopeInit.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HoroscopeBagPanel.h"
#include "panels/HoroscopeSuccessPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/parts/touch.h"

namespace game::wish_draws {
namespace {

using Vow = HoroscopeDataCenter;
using Choice = HoroscopeReplaceAwardData;

// A prize that may be put on the board instead.
class UIHoroscopeReplaceAwardItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    award->SetRewardData(Data<Choice>()->data, {.isshowitemname = true});
    award->node().GetComponent<BoxCollider>()->SetEnabled(false);  // a tap on it is one on the cell
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { mark->SetActive(selected); }
  // The touch is ended without a click before the award's own click runs, so that letting go does
  // not also choose the cell.
  void OnLongPress() override {
    UISuperGridItemCtrl::OnLongPress();
    part::EndTouchWithoutClick();
    award->OnClick();
  }

 private:
  Field<AwardCtrl> award{"award"};
  Field<Node> mark{"mark"};
};

// Puts another hero or artifact on the board.
class UIHoroscopeReplaceAwardPanel : public PanelOf<panels::HoroscopeBagPanel> {
 public:
  void OnOpen() override {
    awardGrid->SetItemCallbackAction({this, &UIHoroscopeReplaceAwardPanel::OnClickReplaceItem});
    tabCtrl->OnTabSelected = {this, &UIHoroscopeReplaceAwardPanel::OnRightTabClick};
    campTabCtrl->OnTabSelected = {this, &UIHoroscopeReplaceAwardPanel::OnCampTabSelected};
    Listen(EmDataType::HoroscopeInit, &UIHoroscopeReplaceAwardPanel::ChooseCurrent);
    // Comes last, since the callbacks above must be in place when the first tab is selected.
    tabCtrl->SelectTab(0);
  }

  void OnClickReplace() {
    const auto current = Vow::GetRewardDataByPosition(place_);
    if (!current || !chosen_) return;
    // The same prize again is answered with a message and not sent.
    if (chosen_->data->rewardId == current->rewardId) return Toast("vowTips25");
    // The list counts from 0 and the request from 1, so the first choice is sent as 1.
    VowCGMessage::CG_Vow_Switch_AwardData(place_, Vow::GetDataIndex(place_, *chosen_) + 1, true);
  }

 private:
  const std::vector<Shared<Choice>>& Choices() const {
    const HoroscopeState& board = Vow::State();
    return place_ == Vow::HERO_POSITION ? board.heroReplaceAwardList : board.artifactReplaceAwardList;
  }

  void OnRightTabClick(int tab) {
    // One row for each tab, a title and a description, so `tab` must be 0 or 1. Tab 0 stands for
    // place 1 and tab 1 for place 2.
    constexpr std::string_view kTexts[][2] = {{"vowTips12", "vowTips13"}, {"vowTips16", "vowTips17"}};
    place_ = tab + 1;
    titleLabel->SetText(TextOf(kTexts[tab][0]));
    description->SetText(TextOf(kTexts[tab][1]));
    // Must follow the change of place_, from which both the current prize and the list of choices
    // are taken.
    ChooseCurrent();
    campTabCtrl->SelectTab(0);
  }
  void OnCampTabSelected(int camp) {
    camp_ = camp;
    ShowChoices();
  }
  // Also when the board was filled anew.
  void ChooseCurrent() {
    const auto current = Vow::GetRewardDataByPosition(place_);
    // Matches by reward id, as the board's reward and the choice are different objects. With
    // nothing on the place, no choice matches.
    chosen_ = FirstWhere(Choices(), [&](const auto& choice) {
      return current && choice->data->rewardId == current->rewardId;
    });
    ShowChoices();
  }
  void OnClickReplaceItem(UISuperGridItemCtrl& cell) {
    // Takes the very object from the list, which ShowChoices needs to find it again.
    chosen_ = cell.Data<Choice>();
    ShowChosen(cell.nDataIndex);
  }

  void ShowChoices() {
    // Camp 0 lets every choice through; other values ask the choice itself.
    const auto shown =
        Where(Choices(), [this](const auto& choice) { return camp_ == 0 || choice->MatchCondition(camp_); });
    awardGrid->SetInfoList(shown, item, {.bResetPos = true});
    // Compares pointers. A choice that the camp filter hides has no cell to mark, yet it stays
    // chosen: the preview still shows it, and OnClickReplace would send it.
    ShowChosen(IndexWhere(shown, [this](const auto& choice) { return choice == chosen_; }));
  }
  void ShowChosen(int index) {
    // Clears the old mark first, so that none is left when the index is negative.
    awardGrid->ClearSelectState();
    if (index >= 0) awardGrid->SelectItem(index);
    awardCtrl->node().SetActive(bool(chosen_));
    if (chosen_) awardCtrl->SetRewardData(chosen_->data, {.isshowitemname = true});
  }

  Field<UITabCtrl> tabCtrl{"tabs"};
  Field<UITabCtrl> campTabCtrl{"camps"};
  Field<UILabel> titleLabel{"placeName"};
  Field<UILabel> description{"description"};
  Field<AwardCtrl> awardCtrl{"chosen"};
  Field<UISuperGrid> awardGrid{"awardGrid"};
  Field<UIHoroscopeReplaceAwardItem> item{"choice"};
  // Points into the list of the current place, or is null. A refilled list may hold new objects,
  // which is why HoroscopeInit leads to ChooseCurrent.
  Shared<Choice> chosen_;
  int32_t place_ = Vow::HERO_POSITION;
  int32_t camp_ = 0;
};

// What has left the board, and what stands there now.
class UIHoroscopeReplaceSuccessPanel : public PanelOf<panels::HoroscopeSuccessPanel> {
 public:
  void OnOpen(Shared<GC_Vow_Switch_AwardData_Msg> exchange) override {
    oldCtrl->SetRewardData(exchange->oldRewardData, {.isshowitemname = true});
    newCtrl->SetRewardData(exchange->newRewardData, {.isshowitemname = true});
  }

 private:
  Field<AwardCtrl> oldCtrl{"old"};
  Field<AwardCtrl> newCtrl{"new"};
};

void AskForBoard() { VowCGMessage::CG_Show_VowDetail(/*refreshStatus=*/1); }

const ComponentClass<UIHoroscopeReplaceAwardItem> kChoiceClass;
const PanelClass<UIHoroscopeReplaceAwardPanel, &UIHoroscopeReplaceAwardPanel::OnClickReplace> kExchangePanel(
    panels::HoroscopeBagPanel);
const PanelClass<UIHoroscopeReplaceSuccessPanel> kSuccessPanel(panels::HoroscopeSuccessPanel);
const PanelSample kExchangeSample(panels::HoroscopeBagPanel, {.player = "reveller", .before = AskForBoard});
const PanelSample kSuccessSample(panels::HoroscopeSuccessPanel,
                                 {.player = "reveller", .before = AskForBoard, .args = [] {
                                    const auto exchange = MakeShared<GC_Vow_Switch_AwardData_Msg>();
                                    const auto& heroes = Vow::State().heroReplaceAwardList;
                                    // With fewer than two heroes the sample has no pair to show
                                    // and goes without rewards; otherwise it takes the first and
                                    // the last, which are then different entries.
                                    if (heroes.size() < 2) return Args{exchange};
                                    exchange->oldRewardData = FirstOf(heroes)->data;
                                    exchange->newRewardData = heroes.back()->data;
                                    return Args{exchange};
                                  }});

}  // namespace
}  // namespace game::wish_draws
