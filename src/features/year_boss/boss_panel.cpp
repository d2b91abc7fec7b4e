/*
 * Shows the year's boss, his health, the hours in which he can be fought and the ranking of
 * damage. Opening asks the server for the data, and each HITPLANNNER_INFO runs Redraw, which draws
 * from HitPlannnerDataCenter. Beside it FollowHealth redraws the health at a fixed interval
 * without asking the server. When the event is gone or has ended, or its end comes up on the
 * timer, the panel hands over to LeaveEnded.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "data_types/HITPLANNNER_INFO.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/year_boss/window.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationHitPlannnerPanel.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"
#include "tables/rows/year_boss.h"
#include "tables/static_data_center.h"
#include "widgets/items/place_rewards.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/count_down_timer.h"

namespace game::year_boss {
namespace {

using YearBoss = HitPlannnerDataCenter;

constexpr int32_t kEvent = 387;  // its type in the list of events

// The boss of the year's end, whom everybody strikes between two hours of the day.
class UIHitPlannnerPanel : public PanelOf<panels::OperationHitPlannnerPanel> {
 public:
  void OnOpen() override {
    shown_ = 0;
    // The contents stay hidden until Redraw has data, so no empty labels show while the answer is
    // under way.
    contents->SetActive(false);
    YearBoss::InitSpeakData();
    rewards->Show(
        PlaceRewards<&anniversaryRewardTemplateVO::topLimit, &anniversaryRewardTemplateVO::lowerLimit>());
    Watch(EmDataType::HITPLANNNER_INFO, &UIHitPlannnerPanel::Redraw);
    StartRoutine(FollowHealth());
    AskWith(&UIHitPlannnerPanel::Ask);
  }

 private:
  void Ask() { ActivityCGMessage::CG_Show_Year_World_Boss_Data(true); }

  void Redraw() {
    const auto event = ListedActivities::GetActivityByTYpe(kEvent);
    // Tested before the info, so that the panel also closes when the event ends and no info is
    // there.
    if (!event || event->HasEnded()) return EndEvent();  // while he was fought
    const auto info = YearBoss::GetPlannnerInfo();
    if (!info) return;
    contents->SetActive(true);
    if (const auto boss = YearBoss::GetCurPlannnerVO()) ShowBoss(*boss);
    ShowHealth();
    // From 0 to 24 he is awake all day, so no hours are shown. For 10 and 22 the text is 10:00 -
    // 22:00.
    const bool all_day = info->beginHour == 0 && info->endHour == 24;
    hours->SetText(all_day ? "" : Format("{0}:00 - {1}:00", info->beginHour, info->endHour));
    constexpr int32_t kListed = 100;
    // Place 100 still shows as a number, while 0 and 101 get the text for players outside the
    // list.
    const bool is_listed = info->myRank > 0 && info->myRank <= kListed;
    myRank->SetText(
        TextOf("YearBoss_Place", is_listed ? Join(info->myRank) : TextOf("WorldBoss_Rank_Up100")));
    ranking->Show(info->bossRankList, &BossRole::hurt);
    ranking->ShowOwn(info->myRank, info->myHurt);

    // Before he awakes the timer counts to his awakening, and while he is awake to his falling
    // asleep. Once that has passed, the timer is hidden and the note about tomorrow takes its
    // place.
    const bool is_awake = IsAwake(), is_over = TimeOf(Moment::FallsAsleep).Passed();
    timer->node().SetActive(!is_over);
    timer->ShowAs(is_awake ? "YearBoss_SleepsIn" : "YearBoss_OpensIn");
    const Deadline next = TimeOf(is_awake ? Moment::FallsAsleep : Moment::Awakes),
                   end = Deadline::At(event->activityListData->endTime);
    Callback<> ended;
    // The event may end before the boss's next change. If it ends at 20:00 and he falls asleep at
    // 22:00, the timer runs to 20:00 and then calls EndEvent. Otherwise the callback stays empty.
    if (end < next) ended = {this, &UIHitPlannnerPanel::EndEvent};
    timer->StartCountDown(std::min(next, end), std::move(ended));
    tomorrow->SetActive(is_over);
  }

  void EndEvent() { activities::LeaveEnded(*this); }

  void ShowBoss(const anniversaryBossTemplateVO& boss) {
    // Stores the new id and compares the old one in a single step, so the same boss is not set up
    // on the stage again.
    if (std::exchange(shown_, boss.ID) == boss.ID) return;
    bossName->SetText(Join(TextOf(boss.bossNameId), " ", TextOf("Level_Short", boss.bossLv)));
    bossType->SetImage(boss.bosstype);
    stage->Show(boss.uiModel, true, EmModelDisplayType::HitPlannner);
    const auto skill = SkillTemplateVODataCenter::GetTemplateVO(boss.skill1, true);
    skillName->SetText(skill ? TextOf(skill->nameId) : "");
    skillAbout->SetText(skill ? TextOf(skill->descId) : "");
  }

  // It shrinks by the clock alone.
  void ShowHealth() {
    const auto boss = YearBoss::GetCurPlannnerVO();
    if (!boss) return;
    // The health is a fraction: 0.5 fills half the bar and reads as 50 percent.
    const float health = YearBoss::GetCurBossHp(boss->stage);
    healthBar->SetValue(health);
    healthLabel->SetText(Format("{0:F}%", health * 100));
  }
  Routine FollowHealth() {
    // At least one second, since a table value of 0 would let the loop below run without a pause.
    const auto seconds =
        static_cast<float>(std::max(StaticDataCenter::GetConstVO()->anniversaryBossHPTime, 1));
    // The loop has no exit of its own. It starts before the first answer, which does no harm
    // because ShowHealth returns when there is no boss.
    for (;;) {
      co_await Seconds(seconds);
      ShowHealth();
    }
  }

  Field<Node> contents{"contents"}, tomorrow{"tomorrow"};
  Field<UILabel> bossName{"bossName"}, skillName{"skillName"}, skillAbout{"skillAbout"}, hours{"hours"};
  Field<UILabel> healthLabel{"healthLabel"}, myRank{"myRank"};
  Field<UIImageCtrl> bossType{"bossType"};
  Field<UIProgressBar> healthBar{"healthBar"};
  Field<UICountDownTimer> timer{"timer"};
  Field<DisplayModelManager> stage{"stage"};
  Field<Ranking> ranking{"ranking"};
  Field<RewardList> rewards{"rewards"};
  // Id of the boss on the stage; OnOpen sets it to 0 so that he is drawn anew.
  int32_t shown_ = 0;
};

const PanelClass<UIHitPlannnerPanel> kBossPanel(panels::OperationHitPlannnerPanel);
const PanelSample kBossSample(panels::OperationHitPlannnerPanel, {.player = "reveller"});

constexpr city::TimedEvent kYearBossEvents[] = {
    {.activity = ActivityType::HITPLANNNER_YEARBOSS, .served = "PropSmash"}};
const city::TimedEvents kYearBossListed(kYearBossEvents);

}  // namespace
}  // namespace game::year_boss
