/*
 * Shows past matches in two panels: a list, with the player's own matches on one tab and those of
 * others on the second, and a closer look at one match, ground by ground. A match is a list of
 * grounds, and what concerns the whole match, such as names and points, is read from the first.
 * The outcome is worked out from all of them. Choosing a match in either list hands it whole to
 * the second panel, where each ground can be watched.
 */
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/pvp/fight.h"
#include "data_types/CrossArenaUpdateFightReportPanel.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/cross_arena/arena_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaPanel.h"
#include "panels/CrossArenaWarReportLookPanel.h"
#include "panels/CrossArenaWarReportPanel.h"
#include "protocol/common.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/report_list.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;
using Match = FightReportBaseData;

// In the player's own reports, he is on the left.
enum class Side { Left, Right };

// One of the two players of a report, as lists show players.
Shared<RankInfo> PlayerOn(Side side, const CrossArenaRankReportBean& fight) {
  const bool left = side == Side::Left;
  // A new record for each call, so a line can keep it without touching the report.
  const auto player = MakeShared<RankInfo>();
  player->name = left ? fight.myName : fight.enemyName;
  player->lv = left ? fight.myLv : fight.enemyLv;
  player->image = left ? fight.myImage : fight.enemyImage;
  player->headFrameId = left ? fight.myHeadframeId : fight.enemyHeadframeId;
  player->fightPower = left ? fight.myBattleValue : fight.enemyBattleValue;
  return player;
}

// These players come from everywhere: their server stands in place of their level.
void ShowSide(Side side, PlayerTag& tag, UILabel& points, const CrossArenaRankReportBean& fight) {
  const bool left = side == Side::Left;
  tag.Show(PlayerLook::Of(*PlayerOn(side, fight)));
  points.SetText(TextOf("ArenaNew_Points", left ? fight.myPoint : fight.enemyPoint));
  const std::string& server = left ? fight.myServerName : fight.enemyServerName;
  // Has to follow Show, which would otherwise write over the label. Without a server name the
  // label is left as Show made it.
  if (!server.empty()) part::ShowText(tag.labelLevel, {server});
}

// Counts over all the grounds, and is seen from the left side.
bool IsWon(const Match& match) { return Arena::ResultOf(match.reportBaseList).is_won; }

ReportLine LineOf(const Shared<Match>& match) {
  // A match needs at least one ground, here and wherever else its first one is read.
  const CrossArenaRankReportBean& first = *match->reportBaseList.front();
  const bool won = IsWon(*match);
  // The sign follows the outcome and not the report: a change of 15 is shown as a loss of 15 if
  // the match was lost, whichever sign it came with.
  const int32_t change = std::abs(first.changePoint);
  return {.entry = match->reportBaseList.front(),
          .rival = PlayerOn(Side::Right, first),
          .won = won,
          .outcome = ReportLine::PointsText(won ? change : -change),
          .age = first.lastBattleTime};
}

// A match between two others.
class UICrossArenaWarReportOtherItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto match = Data<Match>();
    // The row has room for one pair of teams and shows that of the first ground, while the marks
    // below tell the outcome of the whole match.
    const CrossArenaRankReportBean& first = *match->reportBaseList.front();
    ShowSide(Side::Left, *left_, *left_points_, first);
    ShowSide(Side::Right, *right_, *right_points_, first);
    left_team_->Show(first.myHeroBeanList);
    right_team_->Show(first.enemyHeroBeanList);
    const bool won = IsWon(*match);
    // Exactly one side is marked; what isn't won by the left counts for the right.
    left_won_->SetActive(won);
    right_won_->SetActive(!won);
    age_->SetText(MUtils::GetTimePass(first.lastBattleTime));
  }
  void OnClickCheckFightReportBtn() { Open(panels::CrossArenaWarReportLookPanel, Data<Match>()); }

 private:
  Field<PlayerTag> left_{"left"}, right_{"right"};
  Field<Node> left_won_{"leftWon"}, right_won_{"rightWon"};
  Field<UILabel> age_{"age"}, left_points_{"leftPoints"}, right_points_{"rightPoints"};
  Field<HeroRow> left_team_{"leftTeam"}, right_team_{"rightTeam"};
};

// The player's matches, and those of the best.
class UICrossArenaWarReportPanel : public PanelOf<panels::CrossArenaWarReportPanel> {
 public:
  void OnOpen() override {
    // Tapping a line and asking for its replay do the same. A line carries only the first ground,
    // so the whole match is found again by its groupId among the reports loaded at that moment. If
    // none fits, nothing opens.
    own_->onReplay = own_->onTap = [](const ReportLine& line) {
      const int32_t group = line.entry.As<CrossArenaRankReportBean>()->groupId;
      for (const auto& match : Arena::State().fightReportData->reportList) {
        if (match->reportBaseList.front()->groupId == group)
          return Open(panels::CrossArenaWarReportLookPanel, match);
      }
    };
    tabs_->OnTabSelected = [this](int tab) {
      about_->SetText(TextOf(tab == 0 ? "crossArena36" : "crossArena38"));
      AskWith(&UICrossArenaWarReportPanel::Ask);
    };
    Listen(EmDataType::CrossArenaUpdateFightReportPanel, &UICrossArenaWarReportPanel::ShowReports);
    // Comes last, because the choice of the tab is what asks for the first reports: the tab's
    // handler and the listener must both stand by then.
    tabs_->SelectTab(0);
  }

 private:
  // The index of the tab is the type of report: 0 for the player's own, 1 for the others.
  // ShowReports tells them apart by the same number.
  void Ask() { CrossArenaCGMessage::CG_Get_Report(tabs_->curSelect(), true); }
  void ShowReports(const Shared<FightReportData>& reports) {
    // The type is taken from the answer and not from the tab, so an answer that comes after a
    // change of tab still goes into its own list.
    if (reports->reportType != 0) return others_->SetInfoList(reports->reportList, other_);
    std::vector<ReportLine> lines;
    for (const auto& match : reports->reportList) lines.push_back(LineOf(match));
    own_->Show(std::move(lines));
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<UILabel> about_{"about"};
  Field<ReportList> own_{"own"};
  Field<UISuperGrid> others_{"others"};
  Field<UICrossArenaWarReportOtherItem> other_{"other"};
};

// One ground of a match, with both teams.
class UICrossArenaWarReportLookItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto fight = Data<CrossArenaRankReportBean>();
    // The index starts at 0, the shown number at 1.
    ground_->SetText(TextOf("crossArena39", nDataIndex + 1));
    left_->Show(fight->myHeroBeanList);
    right_->Show(fight->enemyHeroBeanList);
    // Any value but 1 counts as a win for the right side, so one mark is always shown.
    left_won_->SetActive(fight->isWin == 1);
    right_won_->SetActive(fight->isWin != 1);
  }
  void OnClickSeeReport() {
    const auto fight = Data<CrossArenaRankReportBean>();
    Arena::WatchGround(*fight);
  }

 private:
  Field<UILabel> ground_{"ground"};
  Field<HeroRow> left_{"leftTeam"}, right_{"rightTeam"};
  Field<Node> left_won_{"leftWon"}, right_won_{"rightWon"};
};

// One match with its grounds, each of which can be watched.
class UICrossArenaWarReportLookPanel : public PanelOf<panels::CrossArenaWarReportLookPanel> {
 public:
  // Takes the match as it was handed over and asks for nothing, so it doesn't change when the list
  // behind it loads other reports.
  void OnOpen(Shared<Match> match) override {
    const auto& grounds = match->reportBaseList;
    ShowSide(Side::Left, *left_, *left_points_, *grounds.front());
    ShowSide(Side::Right, *right_, *right_points_, *grounds.front());
    const int32_t wins = Arena::ResultOf(grounds).grounds_won;
    // With three grounds of which the left side won two, the score gets 2 and 1.
    score_->SetText(TextOf("Duel_Score", wins, static_cast<int32_t>(grounds.size()) - wins));
    grounds_->SetInfoList(grounds, ground_);
  }

 private:
  Field<PlayerTag> left_{"leftPlayer"}, right_{"rightPlayer"};
  Field<UILabel> score_{"score"}, left_points_{"leftPoints"}, right_points_{"rightPoints"};
  Field<UISuperGrid> grounds_{"grounds"};
  Field<UICrossArenaWarReportLookItem> ground_{"groundItem"};
};

// The click methods of both rows are called nowhere in their classes, so they are named here as
// template arguments.
const ComponentClass<UICrossArenaWarReportOtherItem,
                     &UICrossArenaWarReportOtherItem::OnClickCheckFightReportBtn>
    kOtherClass;
const ComponentClass<UICrossArenaWarReportLookItem, &UICrossArenaWarReportLookItem::OnClickSeeReport>
    kGroundClass;
const PanelClass<UICrossArenaWarReportPanel> kReports(panels::CrossArenaWarReportPanel);
const PanelClass<UICrossArenaWarReportLookPanel> kReport(panels::CrossArenaWarReportLookPanel);
const PanelSample kReportsSample(panels::CrossArenaWarReportPanel, {.player = "veteran"});
// The player's own reports, type 0, are asked for first, and the first of them is the match shown.
const PanelSample kReportSample(
    panels::CrossArenaWarReportLookPanel,
    {.player = "veteran",
     .before = [] { CrossArenaCGMessage::CG_Get_Report(0); },
     .args = [] { return Args{FirstOf(Arena::State().fightReportData->reportList)}; }});

}  // namespace
}  // namespace game::cross_arena
