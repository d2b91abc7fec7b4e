/*
 * Lists the posts of a club with the reward of each, and lets the player collect the one he has
 * earned. Opening the panel asks for the data; its arrival leads to Redraw, which rebuilds the
 * lists in the data center and then selects a row. Select fills everything that depends on the
 * row: rewards, button and distance text. chosen_ carries the player's own choice across redraws.
 * Posts are compared by number, and a smaller number is a higher post.
 */
#include "data/club/club_data_center.h"
#include "data/club/club_job_award_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/ClubShowJobAward.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubOfficeAwardPanel.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/club.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::club {
namespace {

using Awards = ClubJobAwardDataCenter;

// A post, marked while its reward is shown.
class ClubJobAwardJobCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto tab = Data<ClubJobTab>();
    const auto& self = ClubDataCenter::State().myInfo;
    // While the player's own data is missing, no post is marked as his.
    const bool is_own = self && tab->jobType == self->title;
    jobName->SetText(is_own ? TextOf("Text_Pair", tab->jobName, TextOf("Club_Job_IsMine")) : tab->jobName);
    const auto post = FirstBy<&JobTemplateVO::jobID>(tab->jobType);
    part::ShowImage(jobIcon, post ? post->jobIcon : 0);
    // The mark is kept with the row's data, so a cell that is given another row must take it over
    // again.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { selectedTab->SetActive(selected); }

 private:
  Field<UILabel> jobName{"jobName"};
  Field<UIImageCtrl> jobIcon{"jobIcon"};
  Field<Node> selectedTab{"selectedTab"};
};

// How far the player is from a post above his own.
std::string DistanceText(int32_t job) {
  // The two top posts have fixed texts and need neither a table row nor the player's contribution.
  if (job == ClubDataCenter::JOB_LEADER) return TextOf("Club_Owner");
  if (job == ClubDataCenter::JOB_VICE_LEADER) return TextOf("Club_OwnerGift");
  const auto post = FirstBy<&JobTemplateVO::jobID>(job);
  const auto& self = ClubDataCenter::State().myInfo;
  if (!post || !self) return "";
  // With FeatsExp 5000 and a contribution of 3200 the text names 1800. At 5000 or more nothing is
  // lacking, and the other text is taken.
  const int32_t lacking = post->FeatsExp - self->totalContribute;
  return lacking > 0 ? TextOf("Club_Job_NeedContribute", TextOf(post->jobName), lacking)
                     : TextOf("Club_Job_NoPlace", TextOf(post->jobName));
}

// What each post earns. The player collects the reward of his own.
class ClubJobAwardMainUIPanel : public PanelOf<panels::ClubOfficeAwardPanel> {
 public:
  void OnOpen() override {
    clubJobGrid->SetItemCallbackAction({this, &ClubJobAwardMainUIPanel::OnJobTabClick});
    // Forgets a click from an earlier opening, so the panel starts at jobPosition again.
    chosen_ = kOwn;
    Watch({EmDataType::ClubShowJobAward, EmDataType::CLUB_PERSONAL_INFO}, &ClubJobAwardMainUIPanel::Redraw);
    AskWith(&ClubJobAwardMainUIPanel::Ask);
  }

  // The id comes from the state and not from the selected row. This fits because Select shows the
  // button just on the row of the player's rewardTitle.
  void OnGetClubJobAward() { ClubCGMessage::CG_Get_Job_Award(Awards::State().rewardId); }

 private:
  // Can't collide with a place in the list, as those start at 0.
  static constexpr int32_t kOwn = -1;

  void Ask() { ClubCGMessage::CG_Show_Job_Award(RoleDataCenter::Info().clubId); }
  void Redraw() {
    // Both updates come before the state is read, since the grid and Select work on the lists that
    // they refresh.
    Awards::UpdateClubJobList();
    Awards::UpdateClubJobAwardList();
    const ClubJobAwardState& state = Awards::State();
    clubJobGrid->SetInfoList(state.clubJobList, jobItem);
    // Until a row is clicked the selection follows jobPosition; afterwards it stays on the clicked
    // place.
    const int32_t place = chosen_ == kOwn ? state.jobPosition : chosen_;
    // An empty list must not get here: the upper bound would be -1, below the lower one, and
    // Select reads the list without a check. In a list of 5, place 7 becomes 4.
    if (!state.clubJobList.empty())
      Select(std::clamp(place, 0, static_cast<int32_t>(state.clubJobList.size()) - 1));
  }
  // Stores the place and selects it in one go. Redraw calls Select without storing, so chosen_
  // stays kOwn until a click.
  void OnJobTabClick(UISuperGridItemCtrl& cell) { Select(chosen_ = cell.nDataIndex); }

  void Select(int32_t place) {
    const ClubJobAwardState& state = Awards::State();
    const ClubJobTab& tab = state.clubJobList[static_cast<size_t>(place)];
    clubJobGrid->SelectItem(place);
    const auto rewards = state.rewardDic.find(tab.rewardId);
    if (rewards != state.rewardDic.end()) clubJobAwardGridCtrl->ShowAwards(rewards->second);

    const auto& self = ClubDataCenter::State().myInfo;
    // With 0 no post of a positive number counts as higher, so no distance is told before the
    // player's data is known.
    const int32_t earned = self ? self->rewardTitle : 0;
    // The reward that the player has collected this week; 0: none.
    const auto& known = state.jobShowAwardMsg;
    const int32_t taken = known ? known->myId : 0;
    // Hidden until the award message is there, because before that taken is 0 merely for want of
    // an answer.
    getAwardBtn->node().SetActive(known && tab.jobType == earned);
    getAwardBtn->SetIsEnabled(taken == 0);
    getAwardLabel->SetText(TextOf(taken == 0 ? "Club_JobAward_Get" : "Club_JobAward_Already_Get"));
    // If the player has earned post 4, row 3 tells the distance, while rows 4 and 5 get an empty
    // text.
    part::ShowText(distanceJobContribution, {tab.jobType < earned ? DistanceText(tab.jobType) : ""});
  }

  int32_t chosen_ = kOwn;  // place in the list
  Field<UISuperGrid> clubJobGrid{"clubJobGrid"};
  Field<ClubJobAwardJobCtrl> jobItem{"jobItem"};
  Field<AwardGridCtrl> clubJobAwardGridCtrl{"clubJobAwardGridCtrl"};
  Field<UIButton3> getAwardBtn{"getAwardBtn"};
  Field<UILabel> getAwardLabel{"getAwardLabel"};
  Field<UILabel> distanceJobContribution{"distanceJobContribution"};
};

const ComponentClass<ClubJobAwardJobCtrl> kAwardItemClass;
const PanelClass<ClubJobAwardMainUIPanel, &ClubJobAwardMainUIPanel::OnGetClubJobAward> kAwardPanel(
    panels::ClubOfficeAwardPanel);
const PanelSample kAwardSample(panels::ClubOfficeAwardPanel, {.player = "member"});

}  // namespace
}  // namespace game::club
