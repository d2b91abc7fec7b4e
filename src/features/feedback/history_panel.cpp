/*
 * Lists the player's reports with their unread counts, and opens the conversation of the one that
 * is tapped. The panel asks the feedback store for the history and redraws the grid and the total
 * when the store reports a change. Each row hands its own shared record on to the conversation
 * panel, which takes the record id from it.
 */
#include "data_types/FeedBackHistory.h"
#include "engine/ui/play_sound.h"
#include "features/feedback/report_heading.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/FeedBackListPanel.h"
#include "panels/FeedBackListTalkPanel.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"

namespace game::feedback {
namespace {

class FeedBackHistoryItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto report = Data<TicklInfoNData>();
    heading->Show(*report, report->submitTime);
    unReadLbl->SetText(TextOf("Feedback_Unread", report->unread));
    // The text is set for a count of 0 too, but its badge is then hidden.
    unread->SetActive(report->unread > 0);
    // Rows alternate by index: 0, 2, 4 are more opaque than 1, 3, 5.
    bg->SetAlpha(nDataIndex % 2 == 0 ? 0.94f : 0.76f);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::FeedBackListTalkPanel, Data<TicklInfoNData>());
  }

 private:
  Field<ReportHeading> heading{"heading"};
  Field<UISprite> bg{"bg"};
  Field<Node> unread{"unread"};
  Field<UILabel> unReadLbl{"unReadLbl"};
};

// The player's reports to the support; each leads to its conversation.
class FeedBackListUIPanel : public PanelOf<panels::FeedBackListPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::FeedBackHistory, &FeedBackListUIPanel::UpdateData);
    AskWith(&FeedBackListUIPanel::Ask);
  }

 private:
  void Ask() { FeedbackDataCenter::RequestHistory(); }
  void UpdateData() {
    const auto& reports = FeedbackDataCenter::State().feedBackHistory;
    // Shows how many reports are kept against the number that may be stored.
    part::ShowCount(numText, reports.size(), StaticDataCenter::GetConstVO()->feedBackStorageLimit);
    grid->SetInfoList(reports, item);
  }

  Field<UISuperGrid> grid{"grid"};
  Field<FeedBackHistoryItem> item{"item"};
  Field<UILabel> numText{"numText"};
};

// ReportHeading lives in a header and is registered here for the conversation panel as well, which
// has no registration of its own for it.
const ComponentClass<ReportHeading> kHeading;
const ComponentClass<FeedBackHistoryItem> kHistoryItem;
const PanelClass<FeedBackListUIPanel> kHistoryPanel(panels::FeedBackListPanel);

}  // namespace
}  // namespace game::feedback
