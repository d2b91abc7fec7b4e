/*
 * Lists the player's fort fights and the other gains and losses of his supplies, and confirms the
 * recall of a fort's defenders. The report panel has two modes: handed a list, it shows that list
 * with the tabs hidden; handed none, it asks the server for the page of the chosen tab and redraws
 * when the matching data event arrives. Both modes build their lines in Show, and each replay
 * carries a way back that fits the mode. The recall panel sends its request only if the price can
 * be paid, and closes once that request ends as Done.
 */
#include "core/durations.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data_types/CrossAllianceRefreshWarRecord.h"
#include "data_types/CrossAllianceRefreshWarReport.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "enums/battle.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceBattleRecallPanel.h"
#include "panels/UICrossAllianceFortInfoPopupPanel.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "panels/UICrossAllianceWarReportPanel.h"
#include "protocol/common.h"
#include "protocol/send.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/players/report_list.h"

namespace game::cross_alliance {
namespace {

// What the player has gained and lost without a fight of his own.
class RecordItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto record = Data<CrossMineRecordData>();
    age_->SetText(MUtils::GetTimeDescription(ServerNow() - record->recordTime));
    // By the type of the record. The even ones tell of losses.
    constexpr int32_t kCollected = 1;
    // Indexed by the record's type, so type 1 gives crossAlliance54 and type 4 gives
    // crossAlliance57. The empty first entry keeps index and type equal, and makes type 0 end as a
    // blank text.
    constexpr std::string_view kTexts[] = {"", "crossAlliance54", "crossAlliance55", "crossAlliance56",
                                           "crossAlliance57"};
    // The row may be missing. That matters only to a collected record, whose text names the city;
    // the other types use the record's own name.
    const auto territory = crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(record->manorId, false);
    const std::string_view key = EntryAt(kTexts, record->type);
    const bool is_collected = record->type == kCollected;
    // Sets an empty text instead of just returning, so that a cell filled a second time does not
    // keep the words of its former record.
    if (key.empty() || (is_collected && !territory)) return text_->SetText("");
    // Types 1 and 3 are gains, 2 and 4 losses. A new type has to keep to this parity, or its
    // reward gets the wrong colour.
    const bool lost = record->type % 2 == 0;
    // Still a pattern at this point: {0} and {1:N0} are left in for PackageWarRecordRewardDesc.
    // The colour goes round {0} alone, so the count after it keeps the label's colour.
    const std::string reward =
        Join(MUtils::Colored(lost ? palette::kLack : palette::kGain, "{0}"), " ×{1:N0}");
    // The city name is a text key and is looked up, while the record's name is shown as it came
    // and is escaped, so that markup signs in it cannot style the line.
    text_->SetText(TextOf(key, is_collected ? TextOf(territory->cityName) : EscapeMarkup(record->name),
                          War::PackageWarRecordRewardDesc(reward, ItemsOf(record->rewardDataList))));
  }

 private:
  Field<UILabel> age_{"age"}, text_{"recordText"};
};

// The player's fights, and what else has moved his supplies; or only the reports it is given.
class UICrossAllianceWarReportPanel : public PanelOf<panels::UICrossAllianceWarReportPanel> {
 public:
  // Null and empty differ here: null opens the player's own pages, while an empty list still
  // counts as given and shows no tabs and no lines.
  void OnOpen(Shared<List<Shared<CrossMineReportData>>> reports) override {
    // The player's own fights come from the server, those of a row of attacks only from what opened this.
    const WayBack back =
        reports ? WayBack{.panel = panels::UICrossAllianceWarReportPanel}
                : WayBack{panels::UICrossAllianceMainPanel, {static_cast<int32_t>(MapOpens::Reports)}};
    // The way back is captured by value, because the callback is used long after OnOpen and its
    // local variables are gone.
    reports_->onReplay = [back](const ReportLine& line) { Replay(line, back); };
    Listen(EmDataType::CrossAllianceRefreshWarReport, &UICrossAllianceWarReportPanel::ShowAll);
    Listen(EmDataType::CrossAllianceRefreshWarRecord, &UICrossAllianceWarReportPanel::ShowRecords);
    tabs_->node().SetActive(!reports);
    about_->node().SetActive(!reports);
    // Cleared before tab 0 is selected, so that the selection cannot reach OnTab. Otherwise a
    // panel with given reports might ask the server for others, and one without might ask twice.
    // The callback is set again further down, for the player's own pages only, and the first page
    // is then asked for by hand.
    tabs_->OnTabSelected = {};
    tabs_->SelectTab(0);
    if (reports) return Show(*reports);
    tabs_->OnTabSelected = {this, &UICrossAllianceWarReportPanel::OnTab};
    OnTab(0);
  }

 private:
  void OnTab(int tab) {
    about_->SetText(TextOf(tab == 0 ? "crossAlliance52" : "crossAlliance58"));
    // Set before the request goes out, so that the answer finds it and starts the new page from
    // its top.
    turned_ = true;
    AskWith(&UICrossAllianceWarReportPanel::Ask);
  }
  // Reads the tab from the control when it runs, so it asks for whichever page is selected at that
  // moment.
  void Ask() {
    if (tabs_->curSelect() == 0) return CrossmineCGMessage::CG_Show_CrossMine_Reports();
    CrossmineCGMessage::CG_Show_CrossMine_Record();
  }

  static void Replay(const ReportLine& line, const WayBack& back) {
    // The cast holds because Show puts a CrossMineReportData into each line. Lines of another kind
    // would need their own replay.
    const std::string& key = line.entry.As<CrossMineReportData>()->combatBackKey;
    CrossmineCGMessage::CG_CrossMine_PlayReport(key, true,
                                                BeginFight({.type = BattleType::CROSSALLIANCE,
                                                            .pvpType = EmPVPType::CrossAlliance,
                                                            .back = back,
                                                            .report = key}));
  }

  // With loot, the first line says whether the fort was taken or lost and the loot follows.
  // Without it the fort stands, and the second line gives the morale lost and left: a loss of 30
  // with 45 left means it fell from 75.
  static std::string OutcomeOf(const CrossMineReportData& report) {
    if (const auto loot = LootOf(report))
      return Join(TextOf(loot->taken ? "Alliance_FortTaken" : "Alliance_FortLost", report.lossMorale), "\n",
                  loot->Text());
    // These are the keys that the result panel's OutcomeKey picks for a fight without loot, so a
    // change to one place belongs in the other too.
    return Join(TextOf(report.reportType == kDefence ? "crossAlliance45" : "crossAlliance42"), "\n",
                TextOf("Alliance_FortStands", report.lossMorale, report.nowMorale));
  }

  // With the club for which he fights, and his server.
  static Shared<RankInfo> RivalOf(const CrossMineReportData& report) {
    const auto rival = MakeShared<RankInfo>();
    // "Linden Drum" of server "S3" becomes "Linden Drum (S3)". Without a server the name stands
    // alone, with no empty brackets.
    rival->name = report.enemyServerName.empty() ? report.enemyName
                                                 : Join(report.enemyName, " (", report.enemyServerName, ')');
    rival->clubFlag = War::GetClubAbbreviation(report.enemyClubAbbreviation, report.enemyClubName);
    rival->lv = report.enemyLv;
    rival->image = report.enemyImage;
    rival->headFrameId = report.enemyHeadframeId;
    return rival;
  }

  // Takes the reports from the war state and not from the event, so they must be stored there
  // before the event is sent. ShowRecords gets its list as an argument instead.
  void ShowAll() { Show(War::State().crossAllianceWarReportList); }
  // Keeps the order of the list it is given. The ages are worked out here once, against the
  // server's time.
  void Show(const std::vector<Shared<CrossMineReportData>>& reports) {
    std::vector<ReportLine> lines;
    for (const auto& report : reports) {
      lines.push_back({.entry = report,
                       .rival = RivalOf(*report),
                       .won = report->isWin == 1,
                       .outcome = OutcomeOf(*report),
                       .age = ServerNow() - report->battleTime});
    }
    reports_->Show(std::move(lines));
  }
  void ShowRecords(const Shared<List<Shared<CrossMineRecordData>>>& records) {
    // A vector of its own, so that sorting leaves the shared list in the order in which it came.
    std::vector<Shared<CrossMineRecordData>> latest_first = ItemsOf(records);
    // Newest first: times 100, 300, 200 become 300, 200, 100. Being stable, the sort keeps records
    // of the same moment in the order they came in.
    std::ranges::stable_sort(latest_first, std::greater(), [](const auto& one) { return one->recordTime; });
    // The exchange reads the flag and clears it in one step. The first list after a turn of the
    // tab starts at the top, and later refreshes leave the scroll position alone.
    records_->SetInfoList(latest_first, record_, {.bResetPos = std::exchange(turned_, false)});
  }

  bool turned_ = false;  // to a page whose list has not come yet
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UILabel> about_{"about"};
  Field<ReportList> reports_{"reports"};
  Field<UISuperGrid> records_{"records"};
  Field<RecordItem> record_{"record"};
};

// Calls the defenders of a fort back, which gives it up.
class UICrossAllianceBattleRecallPanel : public PanelOf<panels::UICrossAllianceBattleRecallPanel> {
 public:
  void OnOpen(Shared<CrossMineFortData> fort) override {
    fort_ = fort;
    const auto& constants = War::Constants();
    text_->SetText(TextOf("crossAlliance93", constants.withdrawNumber));
    price_->Show({EItemType::NormalItem, constants.specialProps, constants.withdrawNumber});
  }
  void OnSure() {
    // Nothing is sent and the panel stays open when the player has too few of the item.
    if (!price_->cost().Enough()) return Toast("crossAlliance94");
    // The callback uses this panel, so the panel's Scope is handed over with it to tie the two
    // together.
    CrossmineCGMessage::CG_CrossMine_Recall_Fort(fort_->manorId, fort_->fortId, true,
                                                 RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                                   // Any other end keeps both panels open, and the
                                                   // player can try again.
                                                   if (end != RequestEnd::Done) return;
                                                   CloseLocalPanel(panels::UICrossAllianceFortInfoPopupPanel);
                                                   ClosePanel();
                                                 }));
  }
  void OnCancel() { ClosePanel(); }

 private:
  // Kept from OnOpen for OnSure, which reads both ids without a check, so the panel must be opened
  // with a fort.
  Shared<CrossMineFortData> fort_;
  Field<UILabel> text_{"message"};
  Field<PriceCtrl> price_{"price"};
};

const ComponentClass<RecordItem> kRecordClass;
const PanelClass<UICrossAllianceWarReportPanel> kReportPanel(panels::UICrossAllianceWarReportPanel);
// Nothing in the class calls OnSure or OnCancel; they are handed over here as the panel's
// handlers.
const PanelClass<UICrossAllianceBattleRecallPanel, &UICrossAllianceBattleRecallPanel::OnSure,
                 &UICrossAllianceBattleRecallPanel::OnCancel>
    kRecallPanel(panels::UICrossAllianceBattleRecallPanel);

Args SampleReports() {
  const auto reports = MakeShared<List<Shared<CrossMineReportData>>>();
  for (const std::string_view name : {"Hazel Quill", "Ginger Moth", "Fern Kettle", "Linden Drum"}) {
    const auto report = MakeShared<CrossMineReportData>();
    // Counted before the report is added, so it runs from 1 to 4 and gives levels 61 to 64 and
    // fights one to four hours old.
    const auto hours = static_cast<int32_t>(reports->size()) + 1;
    report->enemyName = name;
    report->enemyClubAbbreviation = "LONG";
    report->enemyServerName = "S3";
    report->enemyImage = 1010 + hours;
    report->enemyLv = 60 + hours;
    report->battleTime = ServerNow() - hours * kHour;
    // Only the third report is a defeat, so the sample shows both outcomes.
    report->isWin = report->isHold = hours == 3 ? 0 : 1;
    report->lootBoxNum = hours;
    report->nowMorale = 45;
    report->lossMorale = 30;
    reports->push_back(report);
  }
  return {reports};
}
const PanelSample kReportSample(panels::UICrossAllianceWarReportPanel, {.args = SampleReports});
const PanelSample kRecallSample(panels::UICrossAllianceBattleRecallPanel,
                                {.player = "leader",
                                 .args = [] { return Args{MakeShared<CrossMineFortData>()}; }});

}  // namespace
}  // namespace game::cross_alliance
