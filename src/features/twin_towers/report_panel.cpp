/*
 * Shows who passed the present level first and who did so with the weakest teams, and lets the
 * player watch their fights. The panel asks for the current level's players; the answer fills two
 * Passer parts, which hand each fight to a PassedTeam. The ids of player and report are kept from
 * Show for the clicks that come later. Watching starts a fight whose way back leads to this panel,
 * with the main one below it.
 */
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DoubleClimbTowerFastestTas.h"
#include "enums/modes.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/DoubleTowerWarReportPanel.h"
#include "protocol/send.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/players/player_tag.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

// One of the two teams with which a player has passed the level. Its fight can be watched.
class PassedTeam : public Component {
 public:
  void Show(int64_t player, const TeamClimbFightDData& fight) {
    player_ = player;
    report_ = fight.reportId;
    const auto& heroes = ItemsOf(fight.otherHeroList);
    constexpr size_t kInFullSize = 5;  // on the last ascents more of them stand there
    // Five heroes are drawn at 0.52, six or more at 0.4, so that a larger team still fits.
    const float zoom = heroes.size() > kInFullSize ? 0.4f : 0.52f;
    for (size_t i = 0; i < heroes.size(); ++i) {
      HeroPortraitCtrl& portrait = portraits_.At(i, heroSample);
      portrait.node().SetActive(true);
      portrait.node().GetComponent<UIWidget>()->zoom = zoom;
      if (const auto row = StaticDataCenter::GetHeroTemplate(heroes[i]->heroModelId))
        portrait.SetPortraitWithoutName(heroes[i]->skinCode, *row, 0, heroes[i]->level);
    }
    // Portraits are used again, so a smaller team must hide those left over from a larger one.
    portraits_.HideFrom(heroes.size());
  }
  void OnWatch() {
    // The result panel of the fight reads its entries from this list, so the old ones are dropped
    // before the report is asked for.
    Tower::ResetFightMsgList();
    // The report's id goes out twice: as a number in the request, and as text in the fight's
    // description, which marks it as a report and not the player's own attempt.
    PvpCGMessage::CG_PVP_Battle_Report_Other(
        player_, static_cast<int32_t>(EmBattleResultStatus::DOUBLETOWER_SUCCESS), report_, true,
        BeginFight(
            {.pvpType = EmPVPType::DoubleTower,
             .back = {.panel = panels::DoubleTowerWarReportPanel, .below = panels::DoubleTowerMainPanel},
             .report = Join(report_)}));
  }

 private:
  Field<HeroPortraitCtrl> heroSample{"heroSample"};
  Copies<HeroPortraitCtrl> portraits_;
  int64_t player_ = 0, report_ = 0;
};
const ComponentClass<PassedTeam, &PassedTeam::OnWatch> kPassedTeamClass;

// Somebody who has passed the level.
class Passer : public Component {
 public:
  // The achievement comes as finished text, because the two passers are praised for different
  // things: a date and a power.
  void Show(const TeamClimbPlayerNData& player, std::string_view achievement) {
    player_ = player.humanId;
    tag->Show({.name = player.name, .image = player.image, .headFrameId = player.headFrameId});
    detail->SetText(achievement);
    const auto& fights = ItemsOf(player.teamClimbFightList);
    size_t place = 0;
    for (const Ref<PassedTeam>& team : teams) {
      // The parts for teams are fixed in the panel, while the number of fights may vary. With two
      // parts and one fight, the second lookup gives null and that part is hidden.
      const auto fight = EntryAt(fights, static_cast<int32_t>(place++));
      team->node().SetActive(fight != nullptr);
      if (fight) team->Show(player_, *fight);
    }
  }
  void OnHead() { profiles::Open(player_); }

 private:
  Field<PlayerTag> tag{"tag"};
  Field<UILabel> detail{"detail"};
  Field<std::vector<Ref<PassedTeam>>> teams{"teams"};
  int64_t player_ = 0;
};
const ComponentClass<Passer, &Passer::OnHead> kPasserClass;

// Who passed the present level first, and who did so with the weakest teams.
class DoubleTowerFastestTasPanel : public PanelOf<panels::DoubleTowerWarReportPanel> {
 public:
  void OnOpen() override {
    // Hidden until OnPlayers has both passers, so that no empty tags are seen while the answer is
    // on its way.
    contents->SetActive(false);
    Listen(EmDataType::DoubleClimbTowerFastestTas, &DoubleTowerFastestTasPanel::OnPlayers);
    AskWith(&DoubleTowerFastestTasPanel::Ask);
  }

 private:
  void Ask() { TeamclimbCGMessage::CG_Show_TeamClimb_Player(Tower::GetCurrentLevelID()); }
  void OnPlayers(const Shared<GC_Show_TeamClimb_Player_Msg>& passers) {
    // Both players are needed to fill the panel; if either is missing, the contents are not shown.
    if (!passers->firstTeamClimbPlayer || !passers->lowestTeamClimbPlayer) return;
    contents->SetActive(true);
    const auto& first = *passers->firstTeamClimbPlayer;
    const auto& lowest = *passers->lowestTeamClimbPlayer;
    fastest->Show(first, TextOf("TwinTowers_On", DateText(first.fightPower)));  // the time is there
    // Here the same field does hold the power, written with grouped digits: 12345 becomes 12,345.
    weakest->Show(lowest, TextOf("TwinTowers_Power", Format("{0:N0}", lowest.fightPower)));
  }

  Field<Node> contents{"contents"};
  Field<Passer> fastest{"fastest"}, weakest{"weakest"};
};
const PanelClass<DoubleTowerFastestTasPanel> kReportPanel(panels::DoubleTowerWarReportPanel);
// The question names the current level, which is known only once the climb's status has been
// fetched.
const PanelSample kReportSample(panels::DoubleTowerWarReportPanel,
                                {.player = "veteran",
                                 .before = [] { TeamclimbCGMessage::CG_Show_TeamClimb_Info(); }});

}  // namespace
}  // namespace game::twin_towers
