/*
 * Shows the mine in which the player has a place together with his waits, and lets him pay to end
 * the wait before another seizure. The list is rebuilt from the shared state whenever the mineral
 * data changes. The clearing panel opens from a line of that list or, with a callback, from an
 * attempt to take a mine; once the state shows the wait as over, it closes and lets that attempt
 * go on.
 */
#include "data/mirror.h"
#include "data_types/MineralData.h"
#include "data_types/MineralInfo.h"
#include "engine/base/callback_argument.h"
#include "enums/items.h"
#include "features/mines/mine_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MineralClearCDPanel.h"
#include "panels/MineralInfoPanel.h"
#include "panels/MineralMyInfoPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::mines {
namespace {

using Mines = MineralDataCenter;

// Of the next clearing today; null if there is none.
Ptr<const MineralOccupyResfreshTemplateVO> NextClearing() {
  // Rows are numbered from 1, so with no clearing done today row 1 gives the price.
  return MineralOccupyResfreshTemplateVODataCenter::GetTemplateVO(Mines::State().todayClearCDTimes + 1,
                                                                  false);
}

// Something that the player waits for, or how often he may still do something.
struct MineTimer {
  std::string name;
  Deadline end = {};
  // Shown in place of `end` unless it is empty.
  std::string count = {};
  bool may_clear = false;
};

// A time that runs, or a count. Some waits can be ended for gems.
class MineralMyInfoItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto line = Data<MineTimer>();
    name_->SetText(line->name);
    // Lines are reused, and a countdown left running from an earlier one could write over the
    // count.
    time_->SetCounting(false);
    if (line->count.empty()) {
      time_->AskAtEnd(line->end, {});
    } else {
      time_->SetText(line->count);
    }
    clear_->SetActive(line->may_clear);
  }
  void OnFuncBtnClick() {
    // may_clear says only that the player owns his mine; whether a clearing is left today is found
    // out here.
    NextClearing() ? Open(panels::MineralClearCDPanel) : Toast("Mineral_Cannot_ClearCD");
  }

 private:
  Field<UILabel> name_{"name"};
  Field<UICountDownTimer> time_{"time"};
  Field<Node> clear_{"clear"};
};

// The mine in which the player works, and all that he waits for.
class MineralMyInfoPanel : public PanelOf<panels::MineralMyInfoPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::MineralData, &MineralMyInfoPanel::Redraw);
    AskWith(&MineralMyInfoPanel::Ask);
  }
  void OnClickMyMineral() {
    const auto mine = Mines::State().myMineral;
    if (!mine || mine->ID < 1) return ClosePanel();  // to the map, where there are free ones
    Open(panels::MineralInfoPanel, mine);
  }

 private:
  void Ask() { AskForPage(); }
  void Redraw() {
    const MineralState& state = Mines::State();
    const auto mine = state.myMineral;
    // myMineral can be set without the player having a place there; then no mine is named and no
    // waits are listed.
    const bool works = mine && TakesPart(*mine);
    const auto kind = works ? KindOf(*mine) : nullptr;
    mine_->SetText(kind ? TextOf("MineralMyCityPanel_info", TextOf(kind->mineralName))
                        : TextOf("MineralMyCityPanel_default"));
    show_->label->SetText(TextOf(works ? "Mineral_GoToMine" : "Mineral_ChooseMine"));
    std::vector<MineTimer> lines;
    const auto add = [&](std::string_view key, Deadline end, bool may_clear = false) {
      if (works && !end.Passed()) lines.push_back({.name = TextOf(key), .end = end, .may_clear = may_clear});
    };
    add("Mineral_SeizeFailedTime", state.seizeFailedTime);
    add("Mineral_GrabFailedTime", state.grabFailedTime);
    // The button is for the owner, as in Seize; a helper sees the wait without it.
    add("Mineral_SeizeSuccessTime", state.seizeSuccessTime, works && IsOwn(mine->mainMineralMaster));
    add("Mineral_RequestCD", state.requestCD);
    add("Mineral_InvincibleTimes", Mines::GetProtectLeftTime());
    add("Mineral_OutTimes", Mines::LeftTimeToOff());
    // This line is added even if the player has no mine. With 5 raids allowed and 2 done it reads
    // 3/5; with 7 done it would still read 0/5.
    const int32_t raids = StaticDataCenter::GetConstVO()->mineralRobTimes;
    lines.push_back({.name = TextOf("Mineral_LootTimes"),
                     .count = Format("{0}/{1}", std::max(raids - state.lootTimes, 0), raids)});
    lines_->SetInfoList(lines, line_);
  }

  Field<UILabel> mine_{"mine"};
  Field<UIButton3> show_{"show"};
  Field<UISuperGrid> lines_{"lines"};
  Field<MineralMyInfoItemCtrl> line_{"line"};
};

// Ends the wait before the next mine may be seized.
class MineralClearCDPanel : public PanelOf<panels::MineralClearCDPanel> {
 public:
  void OnOpen(Shared<CallbackArgument> cleared) override {
    // Null when the panel was opened from the list, where nothing waits to go on.
    cleared_ = cleared;
    Watch(EmDataType::MineralInfo, &MineralClearCDPanel::Redraw);
  }

  void OnSure() {
    if (!NextClearing()) return Toast("MineralRefreshCDTimesMax");
    if (!price_->cost().Check()) return;
    MineralCGMessage::CG_Mineral_Operate(0, 0, "", Mines::RT_ClearSeizeCoolDown, {}, true,
                                         RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                           if (end == RequestEnd::Done) Cleared();
                                         }));
  }
  void OnCancel() { ClosePanel(); }

 private:
  void Cleared() {
    // The state decides, not the answer alone: if the wait still runs there, the panel stays open.
    if (!Mines::State().seizeSuccessTime.Passed()) return;
    // Taken out of the member first, so that the callback outlives the closing and runs only once.
    // The panel closes before the call, because the call may open the next screen, such as the
    // formation.
    const auto cleared = std::exchange(cleared_, nullptr);
    ClosePanel();
    if (cleared) cleared->Call();
  }

  void Redraw() {
    const MineralState& state = Mines::State();
    const auto next = NextClearing();
    sure_->SetIsEnabled(!state.seizeSuccessTime.Passed());
    timer_->StartCountDown(state.seizeSuccessTime);
    price_->node().SetActive(next != nullptr);
    if (next) price_->Show({EItemType::Diamond, 0, next->refreshCost});
    // Each row is one clearing, so the size of the table is the limit for a day: 3 rows and 1 done
    // leave 2.
    const auto all = static_cast<int32_t>(MineralOccupyResfreshTemplateVODataCenter::All().size());
    left_->SetText(TextOf("Mineral_ClearingsLeft", std::max(all - state.todayClearCDTimes, 0)));
  }

  Shared<CallbackArgument> cleared_;
  Field<UICountDownTimer> timer_{"timer"};
  Field<PriceCtrl> price_{"price"};
  Field<UILabel> left_{"left"};
  Field<UIButton3> sure_{"sure"};
};

// After which the next one has to wait.
Args TakeFreeMine() {
  for (const auto& mine : ItemsOf(Mines::State().mapData->MineralList)) {
    // Takes the first free mine of the page and stops, which brings about the wait that the sample
    // is to show. If a wait already runs, none is taken. The loop needs mapData, so the sample
    // asks for a page beforehand.
    if (IsHeld(*mine) || !Mines::State().seizeSuccessTime.Passed()) continue;
    MineralCGMessage::CG_Mineral_Operate(Mines::State().curPage, mine->ID, "0", Mines::RT_Seize, {}, true);
    break;
  }
  return {};
}

const ComponentClass<MineralMyInfoItemCtrl, &MineralMyInfoItemCtrl::OnFuncBtnClick> kLineClass;
const PanelClass<MineralMyInfoPanel, &MineralMyInfoPanel::OnClickMyMineral> kOwnPanel(
    panels::MineralMyInfoPanel);
const PanelClass<MineralClearCDPanel, &MineralClearCDPanel::OnSure, &MineralClearCDPanel::OnCancel>
    kClearPanel(panels::MineralClearCDPanel);
const PanelSample kOwnSample(panels::MineralMyInfoPanel,
                             {.player = "veteran", .before = [] { Mines::Refresh(0); }});
const PanelSample kClearSample(panels::MineralClearCDPanel, {.player = "veteran",
                                                             .before = [] { Mines::Refresh(0); },
                                                             .args = TakeFreeMine});

}  // namespace
}  // namespace game::mines
