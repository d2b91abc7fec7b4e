/*
 * Lists the player's own fights of the qualifying and replays the one he picks. The panel asks for
 * the log, turns the entries of the answer into report lines and hands them to the list, which
 * gives a line back when its replay is wanted.
 */
#include "data/mirror.h"
#include "data_types/CrossServAllStarBattleRecord.h"
#include "engine/scene/field.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarPrebattleRecordPanel.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "shell/texts.h"
#include "widgets/players/report_list.h"

namespace game::all_star {
namespace {

// The player's fights of the qualifying; those of the arena, in which he trains for it, fill the other page.
class CrossServAllStarPrebattleRecordPanel : public PanelOf<panels::CrossServAllStarPrebattleRecordPanel> {
 public:
  void OnOpen() override {
    reports_->onReplay = [](const ReportLine& line) {
      // The cast holds because ShowReports puts nothing but CrossAllStarArenaLogBean into the
      // entries; another kind of line would need its own way to the report's id. The replay is
      // told to lead back to the ladder, with the entrance below it.
      Replay(EmBattleResultStatus::CROSS_ALLSTAR_ARENA_SUCC,
             line.entry.As<CrossAllStarArenaLogBean>()->battleReportId,
             {.panel = panels::CrossServerAllStarQualifyingPanel,
              .below = panels::CrossServerAllStarEntranceUIpanel},
             line.won);
    };
    // Set up before the request, so that the answer finds its listener.
    Listen(EmDataType::CrossServAllStarBattleRecord, &CrossServAllStarPrebattleRecordPanel::ShowReports);
    AskWith(&CrossServAllStarPrebattleRecordPanel::Ask);
  }

 private:
  void Ask() { CrossallstarCGMessage::CG_Cross_AllStar_Request_Arena_log(true); }
  void ShowReports(const Shared<GC_Cross_AllStar_Request_Arena_log_Msg>& msg) {
    std::vector<ReportLine> lines;
    for (const auto& report : ItemsOf(msg->crossAllStarArenaLogBean)) {
      // The report's rank is used as a number of places gained, not as a place: 0 gives the text
      // for an unchanged place, and 3 the text for three gained.
      lines.push_back({.entry = report,
                       .won = report->reportResult != 0,
                       .outcome = report->rank == 0 ? TextOf("WorldStar_SamePlace")
                                                    : TextOf("WorldStar_PlacesGained", report->rank),
                       .age = report->lastBattleTime});
    }
    // The answer replaces the whole list; an empty log therefore clears it.
    reports_->Show(std::move(lines));
  }

  Field<ReportList> reports_{"ownReports"};
};

const PanelClass<CrossServAllStarPrebattleRecordPanel> kRecordsPanel(
    panels::CrossServAllStarPrebattleRecordPanel);
const PanelSample kRecordsSample(panels::CrossServAllStarPrebattleRecordPanel, {.player = "star2"});

}  // namespace
}  // namespace game::all_star
