/*
 * Fills the cells of the hunt's teams and runs the screen that gives the player one of them. The
 * server's answer names the team; the screen plays a spin over the grid that ends on it, then
 * swaps the choosing part for the result. The confirm button zooms into the cave and hands over to
 * the hunt's main screen. Both routines hold a touch block while they run. The settlement state in
 * the hunt's shared data decides whether a draw may start.
 */
#include "data/lists.h"
#include "data_types/WipeOutThierSettlement.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/thief_hunt/hunt_rules.h"
#include "features/thief_hunt/team_cell.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WipeOutThierInletPanel.h"
#include "panels/WipeOutThierPanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/thief_hunt.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::thief_hunt {

using Hunt = WipeOutThierDataCenter;

void TeamCell::SetInfo() {
  const auto team = Data<WipeOutThierTeamData>();
  emblem->SetImage(team->teamTemplate->picture);
  teamName->SetText(team->GetTeamName());
  // A rank of 0 or less leaves the line empty, so a cell filled again does not keep the rank of
  // its former team.
  part::ShowText(
      teamRank,
      {team->GetTeamRank() > 0 ? TextOf("TumblingTips21", team->GetTeamName(), team->GetTeamRank()) : ""});
  own->SetActive(team->GetTeamID() == Hunt::State().MyTeamID);
  // The selection is kept in the cell's data and not in the node, so it has to be applied again
  // with each filling.
  SetSelectedState(info->bSelectedState);
}

namespace {

// Draws the team for which the player will hunt.
class UIWipeOutThierSelectTeamPanel : public PanelOf<panels::WipeOutThierInletPanel> {
 public:
  void OnOpen() override {
    teams->SetInfoList(AllTeams(), teamCell);
    selection->SetActive(true);
    result->SetActive(false);
    // Enter() leaves the cave at twenty times its size, so an opening starts again from 1.
    cave->SetScale(1);
    Watch(EmDataType::WipeOutThierSettlement, &UIWipeOutThierSelectTeamPanel::ShowSettlement);
    activities::CloseWithEvent(*this, ActivityType::WipeOutThier);
  }

  void OnClickSelectTeam() { StartRoutine(DrawTeam(), "draw"); }
  void OnClickSure() { StartRoutine(Enter(), "enter"); }

 private:
  // While the last day's hunt is settled there is no draw. It begins by itself once that is over.
  void ShowSettlement() {
    const WipeOutThierState& hunt = Hunt::State();
    const bool settles = hunt.SettlementStatus > 0;
    selectTeam->SetIsEnabled(!settles);
    settlement->node().SetActive(settles);
    // The end of the countdown calls the same method as the button. The status may still be above
    // 0 then, which is why DrawTeam() also looks at the end time.
    if (settles)
      settlement->AskAtEnd(hunt.SettlementEndTime, {this, &UIWipeOutThierSelectTeamPanel::OnClickSelectTeam});
  }

  Routine DrawTeam() {
    const WipeOutThierState& hunt = Hunt::State();
    if (hunt.SettlementStatus > 0 && !hunt.SettlementEndTime.Passed()) co_return Toast("Hunt_Counting");
    // Held by the routine itself, so it is given back on each way out, also when no answer comes
    // or the team is unknown.
    const BlockToken busy = BlockTouches();
    const auto drawing =
        Send<GC_Tumbling_Choose_Team_ILR_Msg>(TumblingCGMessage::CG_Tumbling_Choose_Team_ILR);
    const auto drawn = co_await drawing;
    if (!drawn) co_return;
    const auto rows = TumblingTeamTemplateVODataCenter::All();
    // This index into the table's rows also selects the cell, so the grid has to list the teams in
    // the table's order.
    const int32_t place = IndexWhere(rows, [&](const auto& row) { return row.id == drawn->teamId; });
    if (place < 0) co_return LogError("The hunt has no team ", drawn->teamId);
    const auto count = static_cast<int32_t>(rows.size());
    // Two full rounds and then on to the team. With 4 teams and place 2 there are 10 steps, and
    // the last selects 10 % 4 = 2. As the team was found, count is at least 1 and steps at least
    // 2, so neither division below meets a zero.
    const int32_t steps = 2 * count + place;
    for (int32_t step = 0; step <= steps; ++step) {  // slower and slower
      teams->SelectItem(step % count, {.reposition = false});
      // The pause grows evenly from 0.06 to 0.26 seconds. With 10 steps the whole spin takes about
      // 1.8 seconds.
      co_await Seconds(0.06 + 0.2 * step / steps);
    }
    const TumblingTeamTemplateVO& team = rows[static_cast<size_t>(place)];
    selection->SetActive(false);
    result->SetActive(true);
    emblem->SetImage(team.picture);
    drawnTeam->SetText(TextOf("TumblingTips67", TextOf(team.nameId)));
    drawnEffect->Play();
  }

  // Into the thieves' cave, until only their eyes are to be seen.
  Routine Enter() {
    constexpr float kWay = 0.9f, kNear = 20;
    const BlockToken busy = BlockTouches();
    // The zoom and the wait share kWay, so the screen closes just as the cave has reached its full
    // size.
    TweenScale::Start(*cave, kWay, {kNear, kNear, 1}).easing = Easing::EaseIn;
    co_await Seconds(kWay);
    OpenWhenClose(panels::WipeOutThierPanel);
    ClosePanel();
  }

  Field<Node> selection{"selection"};
  Field<UISuperGrid> teams{"teams"};
  Field<TeamCell> teamCell{"teamCell"};
  Field<UIButton3> selectTeam{"selectTeam"};
  Field<UICountDownTimer> settlement{"settlement"};
  Field<Node> result{"result"};
  Field<UIImageCtrl> emblem{"drawnEmblem"};
  Field<UILabel> drawnTeam{"drawnTeam"};
  Field<UIParticleEffect> drawnEffect{"drawnEffect"};
  Field<Node> cave{"cave"};
};

const ComponentClass<TeamCell> kTeamCell;
const PanelClass<UIWipeOutThierSelectTeamPanel, &UIWipeOutThierSelectTeamPanel::OnClickSelectTeam,
                 &UIWipeOutThierSelectTeamPanel::OnClickSure>
    kTeamPanel(panels::WipeOutThierInletPanel);
const PanelSample kTeamSample(panels::WipeOutThierInletPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::thief_hunt
