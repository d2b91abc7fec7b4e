/*
 * Lists the player's past fights in the season arena and lets each be replayed, avenged or
 * followed to the rival's profile. ArenaReports does the work: once enabled it asks the server for
 * the reports, turns each into a ReportLine and gives them to the ReportList on its own node. The
 * list calls back with a line, whose `entry` still holds the report it was made from, so the
 * handlers need no lookup. The panel class itself adds nothing to this.
 */
#include "data/arena/arena_new_data_center.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data_types/ArenaNew_CG_ReportAll_Arenanew.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "features/arena/season.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ArenaPanel_new_CombatRecord.h"
#include "protocol/pvp.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/players/report_list.h"

namespace game::arena {
namespace {

ReportLine LineOfReport(const Shared<ArenanewReportInfo>& report) {
  const ArenanewBattleInfo& fight = *report->arenanewBattleInfo;
  const std::string kind = TextOf(fight.isMe == 1 ? "ArenaNew_OwnAttack" : "ArenaNew_OwnDefence");
  // The handlers cast `entry` back with As<ArenanewReportInfo>(), so its type here and there must
  // stay the same. The points shown are the change and not the total: 1200 before and 1185 after
  // give -15.
  ReportLine line{.entry = report,
                  .rival = report->arenanewRankInfo,
                  .won = report->status == 1,
                  .outcome = Join(kind, "\n", ReportLine::PointsText(fight.myAfterPoint - fight.myBefoPoint)),
                  .age = ServerNow() - report->createTime};
  // A price is set just where isRevenge is 0. Otherwise `revenge` keeps its default.
  if (report->isRevenge == 0) line.revenge = ArenaNewDataCenter::GetChallengeCost();
  return line;
}

// Fills the `ReportList` beside it with the player's fights in the season arena.
class ArenaReports : public ScreenPart {
 public:
  void OnEnable() override {
    ReportList& reports = List();
    // The handlers are in place before the first lines can arrive.
    reports.onReplay = Replay;
    reports.onRevenge = Revenge;
    reports.onTap = [](const ReportLine& line) {
      profiles::Open(line.entry.As<ArenanewReportInfo>()->arenanewRankInfo->roleKey,
                     OtherPlayerInfoType::ArenaNew);
    };
    // Listening starts before the request, so that the answer can't be missed.
    Listen(EmDataType::ArenaNew_CG_ReportAll_Arenanew, &ArenaReports::ShowReports);
    AskWith(&ArenaReports::Ask);
  }

 private:
  void Ask() { ArenanewCGMessage::CG_ReportAll_Arenanew(true); }
  // The result is dereferenced at once: this part has to sit on a node that also carries a
  // ReportList.
  ReportList& List() const { return *node().GetComponent<ReportList>(); }
  void ShowReports(const Shared<GC_ReportAll_Arenanew_Msg>& msg) {
    std::vector<ReportLine> lines;
    for (const auto& report : ItemsOf(msg->arenanewReportInfoList)) lines.push_back(LineOfReport(report));
    List().Show(std::move(lines));
  }

  static void Replay(const ReportLine& line) {
    const auto report = line.entry.As<ArenanewReportInfo>();
    // Gives the data center this fight's details before the replay is requested.
    ArenaNewDataCenter::SyncChallengMsg(report->arenanewBattleInfo);
    // The success code is sent for lost fights too. The real outcome travels in isWon, and `back`
    // names the panels to return to, the records on top of the season arena.
    PvpCGMessage::CG_PVP_Battle_Report(
        static_cast<int32_t>(EmBattleResultStatus::ARENANEW_SUCCESS), report->videoId, true,
        BeginFight({.type = BattleType::ARENANEW_BATTLE,
                    .back = {.panel = panels::ArenaPanel_new_CombatRecord, .below = panels::ArenaPanel_new},
                    .report = Join(report->videoId),
                    .isWon = line.won}));
  }
  static void Revenge(const ReportLine& line) {
    const auto report = line.entry.As<ArenanewReportInfo>();
    // Whole seconds, rounded down: 1500 ms left give 1 and a refusal, 900 ms give 0 and let the
    // challenge through.
    const int64_t seconds = Deadline::At(report->revengeCD).Left() / 1000;
    if (seconds > 0) return Toast("Arena_revenge_time", seconds);
    // With ChallengeOf::Report the key is that of the report, not the rival's role key.
    Challenge(report->videoId, ChallengeOf::Report, report->arenanewRankInfo->otherMaster);
  }
};

// Shows those fights, which its layout does by itself.
class ArenaPanel_new_CombatRecord : public PanelOf<panels::ArenaPanel_new_CombatRecord> {
 public:
  void OnOpen() override {}
};

const ComponentClass<ArenaReports> kReportsClass;
const PanelClass<ArenaPanel_new_CombatRecord> kRecordsPanel(panels::ArenaPanel_new_CombatRecord);
const PanelSample kRecordsSample(panels::ArenaPanel_new_CombatRecord,
                                 {.player = "veteran",
                                  .before = [] { ArenanewCGMessage::CG_Show_Arenanew(); }});

}  // namespace
}  // namespace game::arena
