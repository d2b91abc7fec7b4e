/*
 * Four dialogs, each a panel class bound to its panel by a constant at the end. The report and
 * other-player panels register a listener first and then ask through the mine data center; their
 * widgets are filled when the data arrives. The request form works the other way round: it sends
 * the player's text and waits for the end of that request before it closes. The help panel needs
 * no data, steps through its pages and leads to the map when it closes.
 */
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/profiles/other_player_data_center.h"
#include "data_types/MineralBattleReportData.h"
#include "data_types/OtherPlayerDetailData.h"
#include "engine/ui/input_field.h"
#include "features/mines/mine_rules.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MineralApplyConfirmPanel.h"
#include "panels/MineralBattleReportPanel.h"
#include "panels/MineralHelpPanel.h"
#include "panels/MineralOtherHeroPanel.h"
#include "panels/MineralPanel.h"
#include "protocol/role.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/players/report_list.h"

// The dialogs around the map: asking for a place, reports of attacks, another player's team and the help.
namespace game::mines {
namespace {

using Mines = MineralDataCenter;

// Asks the owner of a mine for a place beside him.
class MineralApplyConfirmPanel : public PanelOf<panels::MineralApplyConfirmPanel> {
 public:
  void OnOpen(int32_t mine) override {
    // Kept because OnSend needs the mine long after opening. The page is not kept: it is read from
    // the shared state at the moment of sending.
    mine_ = mine;
    content_->characterLimit = kMostLetters;
    content_->SetValue(TextOf("MineralRequestDefaultContent"));
  }
  void OnSend() {
    if (!CheckMayApply()) return;
    MineralCGMessage::CG_Mineral_Operate(Mines::State().curPage, mine_, content_->Value(), Mines::RT_Request,
                                         {}, true, RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                           // Any end but Done leaves the dialog open with the
                                           // typed text in it, so the player can send again.
                                           if (end != RequestEnd::Done) return;
                                           Toast("MineralRequestSuccess");
                                           ClosePanel();
                                         }));
  }

 private:
  static constexpr int32_t kMostLetters = 60;
  int32_t mine_ = 0;
  Field<UIInput> content_{"content"};
};

// The latest attacks on the player's mines.
class MineralBattleReportPanel : public PanelOf<panels::MineralBattleReportPanel> {
 public:
  void OnOpen() override {
    reports_->onReplay = [](const ReportLine& line) {
      Mines::WatchBattleReport(line.entry.As<RoleFightBean>()->battlefieId, line.won == true);
    };
    // This handler works on the panel itself, so it is bound to `this`; the replay and tap
    // handlers capture nothing.
    reports_->onRevenge = {this, [this](const ReportLine& line) {
                             Mines::Revenge(line.entry.As<RoleFightBean>()->roleId);
                             ClosePanel();
                           }};
    reports_->onTap = [](const ReportLine& line) {
      profiles::Open(line.entry.As<RoleFightBean>()->roleId, OtherPlayerInfoType::Mineral);
    };
    // The listener goes in before the request, so that the answer finds it.
    Listen(EmDataType::MineralBattleReportData, &MineralBattleReportPanel::ShowReports);
    AskWith(&MineralBattleReportPanel::Ask);
  }

 private:
  void Ask() { Mines::RequestBattleReport(); }
  void ShowReports(const Shared<List<Shared<RoleFightBean>>>& reports) {
    constexpr std::string_view kWhat[] = {"MineralReport_SeizeSuc", "MineralReport_SeizeFail",
                                          "MineralReport_GrabSuc", "MineralReport_GrabFail"};
    // The lines are built anew from the whole list each time reports arrive, so nothing of an
    // earlier list remains.
    std::vector<ReportLine> lines;
    for (const auto& report : ItemsOf(reports)) {
      // The status is the index into kWhat. Status 1 gives "MineralReport_SeizeFail" and, being
      // odd, counts as won for the player who was attacked; status 2 gives "MineralReport_GrabSuc"
      // and counts as lost. Without a matching text the outcome stays blank.
      const std::string_view what = EntryAt(kWhat, report->status);
      lines.push_back({.entry = report,
                       .won = report->status % 2 == 1,  // whatever the attacker has failed to do
                       .outcome = what.empty() ? "" : TextOf(what, report->lootResource),
                       .age = report->createTime,
                       .revenge = Cost()});
    }
    reports_->Show(std::move(lines));
  }

  Field<ReportList> reports_{"reports"};
};

// Another player with the team that holds his mine.
class MineralOtherHeroPanel : public PanelOf<panels::MineralOtherHeroPanel> {
 public:
  void OnOpen(int64_t player) override {
    // Must be set before the request, since both Ask and the check in ShowPlayer read it.
    wanted_ = player;
    Listen(EmDataType::OtherPlayerDetailData, &MineralOtherHeroPanel::ShowPlayer);
    AskWith(&MineralOtherHeroPanel::Ask);
  }

 private:
  void Ask() {
    constexpr int32_t kInMines = 1;  // which of his teams
    Mines::RequestMasterDetail(wanted_, kInMines);
  }
  void ShowPlayer(const Shared<GC_Other_Role_Data_Msg>& msg) {
    // The data type is not tied to this request, so details of somebody else are dropped here.
    if (msg->roleId != wanted_) return;
    player_->Show(PlayerLook::Of(*msg));
    team_->Show(msg->heroBeanList);
  }

  int64_t wanted_ = 0;
  Field<PlayerTag> player_{"player"};
  Field<HeroRow> team_{"team"};
};

// The rules in pictures. Each tap shows the next one, and after the last the map is open.
class MineralHelpPanel : public PanelOf<panels::MineralHelpPanel> {
 public:
  void OnOpen() override {
    // OnNext does the showing. With three pages, opening shows page 0 and leaves next_ at 1, two
    // taps show pages 1 and 2, and the third tap finds next_ at 3 and closes. With no pages the
    // panel closes at once.
    next_ = 0;
    OnNext();
  }
  void OnClose() override {
    // The help can be opened from the map itself, so the map is opened here if it is not there
    // yet.
    if (!IsLocalPanelOpen(panels::MineralPanel)) Open(panels::MineralPanel);
  }
  void OnNext() {
    if (next_ == pages_.size()) return ClosePanel();
    for (size_t i = 0; i < pages_.size(); ++i) pages_[i]->SetActive(i == next_);
    ++next_;
  }
  void ShowSkip() { ClosePanel(); }  // the button that skips the rest

 private:
  // Index of the page that the next tap shows, one past the visible page.
  size_t next_ = 0;
  Field<std::vector<Ref<Node>>> pages_{"pages"};
};

const PanelClass<MineralApplyConfirmPanel, &MineralApplyConfirmPanel::OnSend> kApplyPanel(
    panels::MineralApplyConfirmPanel);
const PanelClass<MineralBattleReportPanel> kReportPanel(panels::MineralBattleReportPanel);
const PanelClass<MineralOtherHeroPanel> kOtherPanel(panels::MineralOtherHeroPanel);
const PanelClass<MineralHelpPanel, &MineralHelpPanel::OnNext, &MineralHelpPanel::ShowSkip> kHelpPanel(
    panels::MineralHelpPanel);
const PanelSample kApplySample(panels::MineralApplyConfirmPanel,
                               {.player = "veteran", .args = [] { return Args{1}; }});
const PanelSample kReportSample(panels::MineralBattleReportPanel, {.player = "reveller"});
// The argument is spelled as int64_t to match OnOpen; a bare literal of this size would be an int.
const PanelSample kOtherSample(panels::MineralOtherHeroPanel,
                               {.player = "veteran", .args = [] { return Args{int64_t{30'010'001}}; }});

}  // namespace
}  // namespace game::mines
