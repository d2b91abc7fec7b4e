/*
 * Shows the club's log, one row for each entry with its time and text. The page watches the log's
 * data type and refills its grid from the club state; it sends no request itself. The dialog adds
 * no behaviour of its own and merely gives the page a panel to appear in.
 */
#include <algorithm>

#include "data_types/CLUB_LOG_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/club/log_line.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubAnnouncementPanel.h"
#include "shell/format_time.h"
#include "widgets/grid/super_grid.h"

namespace game::club {
namespace {

// An entry of the log with its time.
class UIClubLogItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<LogInfoBean>();
    lblTime->SetText(MUtils::GetTime(entry->logTime));
    lblLog->SetText(LogText(*entry));
  }

 private:
  Field<UILabel> lblTime{"lblTime"};
  Field<UILabel> lblLog{"lblLog"};
};

// What has happened in the club, the latest first. The piece is `ClubLogPage`.
class ClubLogUIPanel : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CLUB_LOG_INFO, &ClubLogUIPanel::UpdateClubLogInfo); }

 private:
  void UpdateClubLogInfo() {
    // A copy, since sorting the list in place would reorder the shared state for its other
    // readers.
    auto entries = ClubDataCenter::State().logInfo;
    // The sort is stable, so entries with the same logTime keep the order in which the state holds
    // them.
    std::ranges::stable_sort(entries, std::greater(), [](const auto& entry) { return entry->logTime; });
    logGrid->SetInfoList(entries, logItem, {.varyH = true});
  }

  Field<UISuperGrid> logGrid{"logGrid"};
  Field<UIClubLogItem> logItem{"logItem"};
};

// That page as a dialog.
class ClubLogDialog : public PanelOf<panels::ClubAnnouncementPanel> {
  // Nothing to fill here, as ClubLogUIPanel looks after its own content when it is enabled.
  void OnOpen() override {}
};

const ComponentClass<UIClubLogItem> kLogItemClass;
const ComponentClass<ClubLogUIPanel> kLogPageClass;
const PanelClass<ClubLogDialog> kLogDialog(panels::ClubAnnouncementPanel);
const PanelSample kLogSample(panels::ClubAnnouncementPanel, {.player = "member"});

}  // namespace
}  // namespace game::club
