/*
 * Lets the player pick a team during sign-up and enter the tournament in it. A tap on a cell goes
 * through Choose, which stores the team in CompetitionDataCenter and redraws the grid. The cells
 * and the final request both ask Chosen, so the marked team is the one that is joined. The panel
 * closes itself once the status is no longer sign-up.
 */
#include <algorithm>

#include "data/competition/competition_data_center.h"
#include "data/mirror.h"
#include "data_types/Competition_SignState.h"
#include "data_types/Competition_Status.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/global/public/dialogs.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/CompetitionSignUpPanel.h"
#include "panels/FormationPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;

// The emptiest team, the first of equals.
int32_t Recommended(const std::vector<Shared<ContestTeamGroup>>& teams) {
  // min_element keeps the first of equals: counts of 12, 9 and 9 pick the second team.
  const auto least =
      std::ranges::min_element(teams, {}, [](const auto& team) { return team->teamGroupCount; });
  // Returns the team's own number, not its position, and 0 for an empty list.
  return least == teams.end() ? 0 : (*least)->teamGroup;
}

// Without a choice among today's teams, the recommended one is joined.
int32_t Chosen() {
  const int32_t chosen = Competition::State().signupIndex;
  const auto& teams = ItemsOf(Competition::State().mainMsg->teamGroupList);
  // The stored choice may name a team that is not in the present list, so it counts only if it is
  // found there. A choice of 7 among teams 1 to 6 falls back to the recommendation.
  const bool is_there =
      std::ranges::any_of(teams, [=](const auto& team) { return team->teamGroup == chosen; });
  return is_there ? chosen : Recommended(teams);
}

// One of the teams, which is known by the face of its captain.
class CompetitionTeamItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    constexpr int32_t kCaptains[] = {1004, 1001, 1003, 1002, 1007, 1010};
    const auto team = Data<ContestTeamGroup>();
    // Team 1 gets 1004, team 6 gets 1010, and team 7 starts over with 1004. The max keeps a team
    // number of 0 from becoming a negative index.
    captain_->SetImage(kCaptains[std::max(team->teamGroup - 1, 0) % std::size(kCaptains)]);
    name_->SetText(TextOf("Competition_signup_teamnum", team->teamGroup));
    count_->SetText(TextOf("Competition_signup_numofSignUp", team->teamGroupCount));
    recommended_->SetActive(team->teamGroup ==
                            Recommended(ItemsOf(Competition::State().mainMsg->teamGroupList)));
    // Until the player chooses, this mark and the recommendation fall on the same cell.
    chosen_->SetActive(team->teamGroup == Chosen());
  }

 private:
  Field<UIImageCtrl> captain_{"captain"};
  Field<UILabel> name_{"name"}, count_{"count"};
  Field<Node> recommended_{"recommended"}, chosen_{"chosen"};
};

// Chooses one of the teams that play the auditions, and enters the tournament in it.
class CompetitionSignupPanel : public PanelOf<panels::CompetitionSignUpPanel> {
 public:
  void OnOpen() override {
    teams_->SetItemCallbackAction({this, &CompetitionSignupPanel::Choose});
    Watch(EmDataType::Competition_SignState, &CompetitionSignupPanel::Redraw);
    Listen(EmDataType::Competition_Status, &CompetitionSignupPanel::CloseInTime);
  }
  // The question may still be open, and its answer is bound to this panel, so it is withdrawn by
  // the same callback it was offered with.
  void OnClose() override { global::WithdrawNotice(Ready()); }

  // The click sends nothing yet: confirming runs SignUp, and the other answer opens the formation
  // instead.
  void OnSignUpClick() {
    global::OfferChoice({.text = TextOf("Competition_ConfirmFormation"),
                         .ok = Ready(),
                         .cancel = {&Scope(), [] { Open(panels::FormationPanel); }},
                         .okText = TextOf("Competition_SignUp_buttonLabel_sureSignUp"),
                         .cancelText = TextOf("Competition_SignUp_buttonLabel_changformation")});
  }

 private:
  Callback<> Ready() { return {this, &CompetitionSignupPanel::SignUp}; }
  // The team is worked out when the player confirms, not when the question appears, so a list that
  // changed meanwhile is respected.
  void SignUp() { ContestCGMessage::CG_ContestSignup(Chosen(), true); }
  void CloseInTime() {
    if (Competition::Status() == EmCompetitionStatus::CONTEST_STATUS_SIGNUP) return;
    Toast("Competition_Missed");
    ClosePanel();
  }
  void Choose(UISuperGridItemCtrl& cell) {
    Competition::ChooseTeam(cell.Data<ContestTeamGroup>()->teamGroup);
    // The marks are set cell by cell in SetInfo, so the old and the new choice both need drawing
    // again.
    Redraw();
  }
  void Redraw() {
    // The cells read mainMsg without a test, so the list is filled only once the data is there.
    if (Competition::HasDataInfo()) teams_->SetInfoList(Competition::State().mainMsg->teamGroupList, team_);
  }

  Field<UISuperGrid> teams_{"teams"};
  Field<CompetitionTeamItem> team_{"team"};
};

const ComponentClass<CompetitionTeamItem> kTeamClass;
const PanelClass<CompetitionSignupPanel, &CompetitionSignupPanel::OnSignUpClick> kSignUpPanel(
    panels::CompetitionSignUpPanel);

}  // namespace
}  // namespace game::competition
