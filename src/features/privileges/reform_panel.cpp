/*
 * Shows cards, funds and battle passes behind tabs. The tabs come from a table: one is listed if
 * either of its functions is open, the activity it may need is there and the layout has a frame
 * for it. Choosing a tab activates its frame and hides the others. News of functions or activities
 * refreshes the tabs, and the panel closes when none is left. IsPrivilegeOpen is shared with the
 * panel that shows the privileges page by page.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/privileges/funds.h"
#include "data/privileges/month_cards.h"
#include "data/role/role_data_center.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/privileges/public/privilege_ctrl.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RechargeCompilationPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/privileges.h"
#include "widgets/grid/refill_tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::privileges {
namespace {

using Tab = activitiesprivilegeTemplateVO;

// A tab is for one of two functions. Its `functionId` is no third one, but the activity that it needs.
bool IsAvailable(const Tab& tab) {
  // An unused id of 0 never counts as open, so a tab with a single function depends on that one
  // alone. A functionId of 0 means that no activity is needed.
  if (!IsPrivilegeOpen(tab.functionId1) && !IsPrivilegeOpen(tab.functionId2)) return false;
  return tab.functionId == 0 || ListedActivities::HasData(ActivityType{tab.functionId});
}

std::string_view DotsOf(const Tab& tab) {
  // Funds are told apart by function and battle passes by activity, so both ids are tried in turn.
  // A tab that matches neither gets an empty name.
  switch (EmFunctionID{tab.functionId1}) {
    case EmFunctionID::GrowthFund: return "GrowthFundCanAward";
    case EmFunctionID::ClimbTowerFund: return "TOWERGROWTHFUND";
    case EmFunctionID::NewClimbTowerFund: return "NEWTOWERGROWTHFUND";
    case EmFunctionID::DoubleClimbTowerFund: return "DoubleTowerGrowthFund";
    default: break;
  }
  switch (ActivityType{tab.functionId}) {
    case ActivityType::BATTLEPASS_ACTIVITY: return "BattlePassI";
    case ActivityType::NEWBATTLEPASSACTIVITY: return "BattlePassII";
    case ActivityType::NEWCOPYBATTLEPASSACTIVITY: return "BattlePassIII";
    default: return "";
  }
}

// A tab, with the dot of what it pays.
class UIPrivileReformTabItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto tab = Data<Tab>();
    caption->SetText(TextOf(tab->functionKey));
    FollowDots(node(), DotsOf(*tab));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UILabel> caption{"caption"};
  Field<Node> chosen{"chosen"};
};
const ComponentClass<UIPrivileReformTabItem> kTabClass;

// Cards, funds and battle passes. It begins with the tab of a function, or the first one.
class PrivileReformPanel : public PanelOf<panels::RechargeCompilationPanel> {
 public:
  void OnOpen(int32_t function) override {
    tabGrids->SetItemCallbackAction({this, &PrivileReformPanel::OnTabSelected});
    const TabList tabs = AvailableTabs();
    tabGrids->SetInfoList(tabs, tabItem, {.bResetPos = true});
    // Leaves before Show, which needs a tab at its index, and before Watch.
    if (tabs.empty()) {
      Toast("vowTips27");  // nothing is open yet
      return ClosePanel();
    }
    // With functionId1 of 10, 20 and 30, a wanted 20 opens the second tab. A function that no tab
    // has opens the first; functionId2 is not searched.
    const auto wanted = std::ranges::find(tabs, function, [](const auto& tab) { return tab->functionId1; });
    Show(wanted == tabs.end() ? 0 : static_cast<int>(wanted - tabs.begin()));
    Watch({EmDataType::NEW_FUNCTION_OPEN, EmDataType::OperationActivityShowList},
          &PrivileReformPanel::ShowTabs);
  }
  void OnClose() override { CheckMainCityPricilegeCloseRP(); }  // their dot is out once they were seen

 private:
  using TabList = std::vector<Ptr<const Tab>>;

  TabList AvailableTabs() const {
    TabList tabs;
    // The list keeps pointers to the table's own rows, so the rows must outlive it.
    for (const Tab& tab : activitiesprivilegeTemplateVODataCenter::All()) {
      if (IsAvailable(tab) && FrameOf(tab)) tabs.emplace_back(&tab);
    }
    return tabs;
  }
  // A pass whose season has ended leaves with its tab until the next one is known.
  void ShowTabs() {
    const TabList tabs = AvailableTabs();
    if (tabs.empty()) return ClosePanel();
    if (RefillTabs(*tabGrids, tabs, tabItem)) return;
    tabGrids->SetInfoList(tabs, tabItem);
    Show(0);
  }

  std::vector<PrivilegeCtrlBase*> Frames() const {
    // Hidden frames must be included, because Show leaves at most one active and the rest could
    // not be found again.
    return node().GetComponentsInChildren<PrivilegeCtrlBase>(Inactive::Include);
  }
  PrivilegeCtrlBase* FrameOf(const Tab& tab) const {
    const auto frames = Frames();
    const auto frame = std::ranges::find_if(frames, [&](const PrivilegeCtrlBase* each) {
      // One frame can serve two tabs, one through function and the other through secondFunction.
      return each->function == tab.functionId1 || each->secondFunction == tab.functionId1;
    });
    return frame == frames.end() ? nullptr : *frame;
  }

  void OnTabSelected(UISuperGridItemCtrl& cell) {
    // A tap on the chosen tab changes nothing, so its frame is not switched again.
    if (cell.nDataIndex != tabGrids->selectedIndex()) Show(cell.nDataIndex);
  }
  void Show(int index) {
    const Tab& tab = *tabGrids->GetBaseData<Tab>(index);
    tabGrids->SelectItem(index);
    // Not null here, since AvailableTabs only lists tabs that have a frame.
    const PrivilegeCtrlBase* shown = FrameOf(tab);
    for (PrivilegeCtrlBase* frame : Frames()) frame->node().SetActive(frame == shown);
    rebate->SetActive(tab.functionId == 0);  // battle passes have none
  }

  Field<UISuperGrid> tabGrids{"tabGrids"};
  Field<UIPrivileReformTabItem> tabItem{"tabItem"};
  Field<Node> rebate{"RechargeRebateEnter"};
};
const PanelClass<PrivileReformPanel> kPrivilegesPanel(panels::RechargeCompilationPanel);

}  // namespace

bool IsPrivilegeOpen(int32_t function) {
  // Zero stands for no function and is never open, which lets IsAvailable pass unused ids. For
  // NewClimbTowerFund both the function and NewTowerFundIsOpen must agree; other functions skip
  // that second test.
  return function != 0 && RoleDataCenter::IsFunctionOpened(function) &&
         (EmFunctionID{function} != EmFunctionID::NewClimbTowerFund ||
          NewTowerUpFundControl::NewTowerFundIsOpen());
}

}  // namespace game::privileges
