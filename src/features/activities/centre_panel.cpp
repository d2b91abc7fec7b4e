/*
 * Shows the running events in two tabs, with the page of the selected one beside the list.
 * RefreshList picks a tab and hands its entries to ShowList, which finds the one to select; Select
 * then leads through ShowDetail to ShowView. A page's view is made on first use, by way of an
 * asset request that ends in MakeView, and stays in views_ to be shown again. selected_ is the
 * entry itself, while selected_type_ finds its successor when a new list arrives.
 */
#include <map>

#include "core/common_define.h"
#include "data/activities/activity_centre.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/new_reach.h"
#include "data/activities/resident_activities.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/role/store_review.h"
#include "data/under_way.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/template.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/centre_list.h"
#include "features/activities/public/activity_view.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_pages.h"
#include "framework/panels/panel_ports.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationActivityPanel.h"
#include "platform/analytics.h"
#include "shell/asset_provider.h"
#include "shell/audio_manager.h"
#include "shell/toast.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game::activities {
namespace {

using Activity = ActivityStore::Activity;

constexpr int32_t kOpeningSound = 210004;

// The events that run, and beside them the one that is selected.
class UIOperationActivityPanel : public PanelOf<panels::OperationActivityPanel> {
 public:
  void OnOpen(int32_t type) override {
    // Set before AskWith and Watch, since both Ask and RefreshList read it.
    selected_type_ = ActivityType{type};
    title->SetText(
        TextOf(IsIOSAuditServer() ? "OperationActivity_title_iOSPreview" : "OperationActivity_title"));
    tabCtrl->OnTabSelected = {this, &UIOperationActivityPanel::OnTabSelect};
    activityItemGrid->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      OnEntryClick(cell.Data<OperationActiviyData>(), cell.nDataIndex);
    });
    if (PanelPorts::Get().AreAnimationsOn()) AudioMgr::PlaySound(kOpeningSound);
    AskWith(&UIOperationActivityPanel::Ask);
    Watch(EmDataType::OperationActivityShowList, &UIOperationActivityPanel::RefreshList, WhileCovered::Rests);
    Watch(EmDataType::OperationActivityShowItemDetail, &UIOperationActivityPanel::RefreshDetail);
  }
  void OnClose() override {
    // An empty layout matches no name, so ShowView hides whatever has been made. Clearing
    // selected_ as well keeps a form that arrives after closing from being shown, because
    // ShowDetail then does nothing.
    ShowView({});
    selected_ = nullptr;
    // One dot stands for both tabs, so either of them being lit keeps it on.
    SetDot(EmRedPointType::OperationActivity, IsTabLit(0) || IsTabLit(1));
    CrossAllianceDataCenter::RequestMainPanelData();  // the city may have to tell of a lost fort
  }

  void OnFetchDailyGiftBtnClicked() {
    // A second tap while the request is still under way gets the same answer as a gift already
    // taken, and no second request goes out.
    if (ActivityStore::State().hasGetDailyGift || taking_gift_)
      return Toast("OperationActivity_DailyGiftGotTip");
    ActivityCGMessage::CG_Get_Activity_Box(true, taking_gift_.Begin());
    ActivityCGMessage::CG_Show_Activity_Box(false);
  }

 private:
  void Ask() {
    // Only its detail tells the end to which the arena ranking's entry counts down. Once it is selected, its
    // page asks for that.
    if (selected_type_ != ActivityType::ARENA_RANK)
      ActivityDetails::RequestActivityDetail(ActivityType::ARENA_RANK);
    ActivityCGMessage::CG_Show_Activity_Box(true);
  }
  void RefreshList() {
    // Without a type the list starts at tab 0. Tabs are numbered 0 and 1, so that 1 - tab_ below
    // is the other one: if tab 1 has nothing, 1 - 1 gives 0. With both empty, ShowList still runs,
    // to clear the grid and the page.
    tab_ = selected_type_ == ActivityType::NONE ? 0 : ActivityCentre::TabOfType(selected_type_);
    auto list = Listed(tab_);
    if (list.empty()) {
      tab_ = 1 - tab_;  // the other one
      list = Listed(tab_);
      if (list.empty()) Toast("limitedTimeActivities3");
    }
    ShowList(list);
    for (int32_t tab = 0; const auto& button : tabs) FollowDots(*button, DotsOfTab(tab++));
    if (tab_ == 0) NewReachActivityControl::SwitchOffNewDots();
  }
  void OnTabSelect(int index) {
    // ShowList calls SelectTab itself, with tab_ already set; should the control report that back,
    // it ends here.
    if (index == tab_) return;
    const auto list = Listed(index);
    if (list.empty()) {
      Toast("limitedTimeActivities3");
      // tab_ is still the old one, so this puts the control back on the tab whose list is being
      // shown.
      return tabCtrl->SelectTab(tab_);
    }
    tab_ = index;
    ShowList(list, {.bResetPos = true});
  }
  void ShowList(const ActivityStore::Activities& list, GridUpdate how = {}) {
    tabCtrl->SelectTab(tab_);
    activityItemGrid->SetInfoList(list, activityItemPerfab, how);
    const auto wanted = [this](const Activity& activity) { return activity->Type() == selected_type_; };
    // If no entry has the wanted type, as when its event has ended or the other tab was chosen,
    // the index is negative and max makes it 0, the first entry.
    const int32_t index = std::max(IndexWhere(list, wanted), 0);
    if (list.empty()) {
      selected_ = nullptr;
      return ShowView({});
    }
    Select(list[static_cast<size_t>(index)], index);
  }

  // The page of the selected one may have been refused.
  void OnEntryClick(const Activity& activity, int32_t index) {
    activity == selected_ ? Refresh() : Select(activity, index);
  }
  void Select(const Activity& activity, int32_t index) {
    // Marked before the early return, as the same entry can stand at another index in a new list.
    // The return then spares a second log event and a redraw of the page.
    activityItemGrid->SelectItem(index);
    if (activity == selected_) return;
    selected_ = activity;
    selected_type_ = activity->Type();
    if (const int32_t spot = CommonDefine::GetTalvikLogSpot(activity->activityListData->type))
      Analytics::Get().SendAnalyticsEvt(PublisherEvent{spot});
    ShowDetail();
  }
  void RefreshDetail() {
    for (const auto& entry : activityItemGrid->itemObjList())
      entry->SetInfo();  // one may end at another time now
    ShowDetail();
  }
  void ShowDetail() {
    if (selected_) ShowView(CentrePage::LayoutFor(*selected_));
  }

  // Shows what is selected in the view of this layout, once that is there, and no other one.
  void ShowView(std::string_view layout) {
    for (auto& [name, view] : views_) {
      if (name != layout && view.made) view.made->node().SetActive(false);
    }
    if (layout.empty()) return;
    // The map and the callback below keep the layout as a string_view, so its text must outlive
    // the panel. Entries of a std::map stay where they are when others are added, which keeps this
    // reference valid.
    LoadedView& view = views_.try_emplace(layout).first->second;
    if (!view.made)
      return view.form.Ask(Join(layout, ".prefab"),
                           [this, layout](const Ref<Asset>& form) { MakeView(layout, form); });
    view.made->node().SetActive(true);
    view.made->Show(selected_);
  }
  void MakeView(std::string_view layout, const Ref<Asset>& form) {
    LoadedView& view = views_.at(layout);
    // Without a form nothing is made, and the next ShowView asks again. ShowView may ask several
    // times before the view exists, so a later answer is dropped here and a layout gets one view.
    if (!form || view.made) return;
    Node& made = form.As<Template>()->Instantiate(viewPage.Get());
    made.SetLayerOfTree(viewPage->Layer());
    // Hidden at first, because another entry may have been selected during loading. ShowDetail
    // goes by the present selection: if that needs layout B when A arrives, A stays hidden.
    made.SetActive(false);
    view.made = made.GetComponent<ActivityView>();
    ShowDetail();
  }

  struct LoadedView {
    AssetUse form{ClassOf<Template>()};
    Ref<ActivityView> made;
  };

  Field<UILabel> title{"title"};
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<std::vector<Ref<Node>>> tabs{"tabs"};
  Field<UISuperGrid> activityItemGrid{"activityItemGrid"};
  Field<Node> activityItemPerfab{"activityItemPerfab"};
  Field<Node> viewPage{"viewPage"};
  std::map<std::string_view, LoadedView> views_;
  int32_t tab_ = 0;                                  // one of two, which activitiesTabTemplateVO fills
  ActivityType selected_type_ = ActivityType::NONE;  // selected again in each new list
  Activity selected_;
  UnderWay taking_gift_;
};
const PanelClass<UIOperationActivityPanel, &UIOperationActivityPanel::OnFetchDailyGiftBtnClicked> kCentre(
    panels::OperationActivityPanel);
const PanelSample kCentreSample(panels::OperationActivityPanel,
                                {.before = [] { ResidentActivities::RequestOperationActivityStaticData(); }});
const PanelPages kEventPages(panels::OperationActivityPanel, "reveller", [] {
  PanelPages::List pages;
  // Events of tab 0 come first, each given by its type, the number that OnOpen takes.
  for (const int32_t tab : {0, 1}) {
    for (const auto& activity : Listed(tab)) pages.push_back({activity->activityListData->type});
  }
  return pages;
});

}  // namespace
}  // namespace game::activities
