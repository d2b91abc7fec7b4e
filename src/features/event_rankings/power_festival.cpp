/*
 * Runs the panel of a strength ranking that also pays a reward for reaching a set strength.
 * Opening registers two watches and then asks for the activity's detail. RefreshPanel redraws
 * prizes, ranking, countdown and reward, while news of the reward alone goes to SetAwardData. Both
 * read the festival from ActivityStore at each call, so the panel keeps no copy of it. The
 * constants at the end register the panel, a sample of it and its timed event.
 */
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data_types/VadiPowerActivity.h"
#include "data_types/VadiPowerActivityAward.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/event_rankings/race.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/VadiPowerPanel.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"

namespace game::event_rankings {
namespace {

using Festival = GC_Show_Thunder_GodDetail_Msg;

// A race for the strongest team, with a reward for everybody who reaches a certain strength.
class UIVadiPowerPanel : public PanelOf<panels::VadiPowerPanel, RacePanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::THORPOWERACTIVITY)) return;
    rankings::NameArena(*ranking);
    // Stays hidden until SetAwardData has an item to fill it with.
    award->SetActive(false);
    claimBtn->AddClickAction({this, &UIVadiPowerPanel::OnClickAwardButton});
    Watch(EmDataType::VadiPowerActivity, &UIVadiPowerPanel::RefreshPanel);
    Watch(EmDataType::VadiPowerActivityAward, &UIVadiPowerPanel::SetAwardData);
    AskWith(&UIVadiPowerPanel::Ask);
  }

 private:
  void Ask() {
    if (const auto activity = Activity()) activities::RequestDetail(*activity, true);
  }
  void OnClickAwardButton() {
    const auto activity = Activity();
    // A tap can come before the data. The request needs both: the activity for its id and the
    // festival for the id of the item.
    if (activity && Data()) {
      ActivityCGMessage::CG_Get_ActivityReward(activity->activityListData->activityId,
                                               Data()->reachStandardActivityItem->activityItemId, 0, true);
    }
  }
  static Shared<OperationActiviyData> Activity() {
    return ListedActivities::GetActivityByTYpe(ActivityType::THORPOWERACTIVITY);
  }
  static const Shared<Festival>& Data() { return ActivityStore::State().vadiPowerActivity; }

  void RefreshPanel() {
    if (!Data()) return;
    ShowPrizes(PrizesOf(*Data()->rankActivityItemList));
    ShowRanking(*Data());
    activities::CloseAtEnd(*countDown, Data()->endTime.End());
    SetAwardData();
  }
  // Whoever is too weak does not see how strong the others are.
  void ShowRanking(const Festival& event) {
    // With a condition of 50000, an own strength of 49999 hides the numbers and 50000 shows them.
    const bool hidden = event.myRank->fightPower < event.fightPowerCondition;
    auto entries = MakeShared<List<Shared<ThunderGodRank>>>();
    for (const auto& entry : *event.rankList) {
      // A copy, since zeroing the strength in the shared entry would change the store, and a later
      // refresh would read the zeros.
      const auto& shown = entries->emplace_back(MakeShared<ThunderGodRank>(*entry));
      if (hidden) shown->fightPower = 0;
    }
    ranking->Show(entries, [=](const ThunderGodRank& entry) {
      return hidden ? TextOf("Race_Secret") : Format("{0:N0}", entry.fightPower);
    });
    ranking->ShowOwn(event.myRank->rankIndex, event.myRank->fightPower);
  }
  void SetAwardData() {
    if (!Data()) return;
    const ActivityItemBean& item = *Data()->reachStandardActivityItem;
    const ActivityRewardState state{item.rewardState};
    // The first of at least two parts is the strength needed.
    const ProgressParts progress(item.progress);
    award->SetActive(true);
    awards->ShowAwards(item.itemRewardList);
    // The rewards are on show by now. With fewer than two parts the threshold text and the button
    // stay as they were.
    if (progress.size() < 2) return;
    needPower->SetText(TextOf("vadiPower_NeedPower", Format("{0:N0}", progress.Long(0))));
    const bool taken = state == ActivityRewardState::Gained;
    claimBtn->label->SetText(TextOf(taken ? "vadiPower_GetBtngot" : "vadiPower_GetBtnget"));
    // Just Finish can be claimed. Gained disables the button under its "got" text, and other
    // states disable it under the "get" text.
    claimBtn->SetIsEnabled(state == ActivityRewardState::Finish);
  }

  Field<Node> award{"award"};
  Field<UILabel> needPower{"awardText"};
  Field<AwardGridCtrl> awards{"dailyAwards"};
  Field<UIButton3> claimBtn{"claimBtn"};
};

const PanelClass<UIVadiPowerPanel> kFestivalPanel(panels::VadiPowerPanel);
const PanelSample kFestivalSample(panels::VadiPowerPanel, {.player = "reveller"});

constexpr city::TimedEvent kPowerFestivalEvents[] = {
    {.activity = ActivityType::THORPOWERACTIVITY, .served = "VadiActivity"}};
const city::TimedEvents kPowerFestivalListed(kPowerFestivalEvents);

}  // namespace
}  // namespace game::event_rankings
