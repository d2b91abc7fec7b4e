/*
 * Lets the player pick a soul for one position of the great beast and installs it there. The panel
 * opens with the worn soul and the position; taps in the grid only move the choice, and the
 * request goes out when it is confirmed. Each update of the souls fills the grid afresh and finds
 * the choice again by its id, since places in the list can shift.
 */
#include <algorithm>

#include "data/beasts/soul_rules.h"
#include "data_types/BeasSoulData.h"
#include "features/beasts/souls.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseBeastSoulPanel.h"
#include "tables/rows/beasts.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"

namespace game::beasts {
namespace {

// A soul with what it adds.
class ChooseBeastSoulItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto soul = Data<BeastSoulData>();
    ShowSoul(*iconCtrl, *soul->tmpl);
    soulName->SetText(SoulName(*soul->tmpl));
    attributeLabel->SetText(SoulEffect(*soul->tmpl));
    equipedMark->SetActive(GodBeastDataCenter::IsBeastSoulEquiped(soul->Id()));
    // A cell that is filled again may carry the mark of its former soul, so the state is applied
    // with the data too.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { choosedMark->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> soulName{"soulName"};
  Field<UILabel> attributeLabel{"attributeLabel"};
  Field<Node> equipedMark{"equipedMark"};
  Field<Node> choosedMark{"choosedMark"};
};
const ComponentClass<ChooseBeastSoulItemCtrl> kChoiceClass;

// The best soul of each kind for a position of the great beast.
class ChooseBeastSoulPanel : public PanelOf<panels::ChooseBeastSoulPanel> {
 public:
  void OnOpen(int32_t worn, int32_t position) override {
    worn_ = worn;
    position_ = position;
    // The worn soul is the first choice, so confirming at once changes nothing.
    choosedSoulID_ = worn_;
    listGrid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      // The id is what counts later on; the index is good only for the present list.
      choosedSoulID_ = cell.Data<BeastSoulData>()->Id();
      listGrid->NotifySelect(cell.info->mDataIndex);
    });
    listGrid->ResetPosition();
    Watch(EmDataType::BeasSoulData, &ChooseBeastSoulPanel::Redraw);
  }

  void OnOkBtnClicked() {
    // With an unchanged choice, no soul or no position there is nothing to install, and the panel
    // closes without a request.
    if (choosedSoulID_ == worn_ || choosedSoulID_ == 0 || position_ == 0) return ClosePanel();
    FlagCGMessage::CG_Install_Flag(choosedSoulID_, position_, true, CloseWhenDone(*this));
  }

 private:
  void Redraw() {
    constexpr int32_t kFirstSoulMountPoint = 21001;
    const SoulList souls = SoulsToChoose(GodBeastDataCenter::Souls(), worn_);
    listGrid->SetInfoList(souls, soulItem);
    okBtn->SetIsEnabled(!souls.empty());
    // When the chosen soul is not in the new list, no cell is marked.
    const auto chosen = std::ranges::find(souls, choosedSoulID_, [](const auto& soul) { return soul->Id(); });
    if (chosen != souls.end()) listGrid->NotifySelect(static_cast<int>(chosen - souls.begin()));
    // Bound after the list is set, as the first cell may not exist before; an empty list has none.
    if (const auto first = listGrid->GetItemObjectByDataIndex(0))
      guide::BindUIObject(first->node(), kFirstSoulMountPoint);
  }

  Field<UISuperGrid> listGrid{"listGrid"};
  Field<ChooseBeastSoulItemCtrl> soulItem{"soulItem"};
  Field<UIButton3> okBtn{"ok"};
  int32_t worn_ = 0, position_ = 0, choosedSoulID_ = 0;
};
const PanelClass<ChooseBeastSoulPanel, &ChooseBeastSoulPanel::OnOkBtnClicked> kChoicePanel(
    panels::ChooseBeastSoulPanel);
// The arguments follow OnOpen: soul 205 is worn, at position 2.
const PanelSample kChoiceSample(panels::ChooseBeastSoulPanel, {.player = "veteran", .args = [] {
                                                                 return Args{205, 2};
                                                               }});

}  // namespace
}  // namespace game::beasts
