/*
 * Shows two rankings of the server, by level and by strength, with prizes while the matching
 * activity is listed. ServerRace sends separate requests for the list, the own place and the
 * activity's detail; each answer triggers the same Redraw, which draws what the stores hold by
 * then. The derived panels choose the activity and the ranking type and say which number of an
 * entry counts. The one for strength also fills a bar of rewards that the player collects step by
 * step.
 */
#include "data/activities/activity_list.h"
#include "data/help.h"
#include "data/rankings/ranking_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/RANKING_SELF.h"
#include "data_types/RANKING_SHOW.h"
#include "engine/scene/field.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/event_rankings/race.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/LevelRankPanel.h"
#include "panels/PowerRankPanel.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::event_rankings {
namespace {

// A ranking of the server, which for some days brings prizes.
class ServerRace : public RacePanel {
 public:
  ServerRace(ActivityType activity, ERankingType ranking) : activity_(activity), type_(ranking) {}

  void OnOpen(const Args&) override {
    // Redraw skips a list of another type, so without this the rows of an earlier opening could
    // stay on show until the right list comes.
    ranking->Clear();
    rankings::NameArena(*ranking);
    helpButton->AddClickAction({this, &ServerRace::OnHelpBtnClick});
    Watch(EmDataType::RANKING_SHOW, &ServerRace::Redraw);
    Watch(EmDataType::RANKING_SELF, &ServerRace::Redraw);
    Watch(EmDataType::OperationActivityShowItemDetail, &ServerRace::Redraw);
    AskWith(&ServerRace::Ask);
  }

 protected:
  virtual int64_t ValueOf(const RankInfo& entry) const = 0;
  // Called from Redraw, and just while the activity is listed.
  virtual void ShowOwnRewards(OperationActiviyData&) {}

  int32_t activityId() const { return ListedActivities::GetActivityIdByType(activity_); }

 private:
  // The rankings are asked for in any case, the detail only for a listed activity. The panel thus
  // works as a plain ranking when no prizes are on offer.
  void Ask() {
    RankCGMessage::CG_Show_Rank(static_cast<int32_t>(type_), true);
    RankCGMessage::CG_Self_Rank(static_cast<int32_t>(type_), true);
    if (const auto activity = Activity()) activities::RequestDetail(*activity, true);
  }
  Shared<OperationActiviyData> Activity() const { return ListedActivities::GetActivityByTYpe(activity_); }
  void OnHelpBtnClick() {
    if (const auto activity = Activity()) ShowHelp(activity->activityListData->activityNotice);
  }

  void Redraw() {
    // Without the activity, picture, countdown and prizes stay as they are, and the rankings below
    // are still drawn.
    if (const auto activity = Activity()) {
      picture->SetTexture(activities::PictureOf(*activity, activities::ActivityPicture::Banner));
      activities::CloseAtEnd(*countDown, activity->activityListData->endTime);
      ShowPrizes(PrizesOf(activity->Items()));
      ShowOwnRewards(*activity);
    }
    // The last rankings that came may be others.
    const auto& own = RankingDataCenter::State().rankingSelfData;
    const auto& list = RankingDataCenter::State().rankingList;
    // The store has one slot for the list, whatever its type. If a strength list arrived last, the
    // level panel leaves its rows alone.
    if (list && ERankingType{list->rankType} == type_)
      ranking->Show(list->rankInfoList, [this](const RankInfo& entry) { return ValueOf(entry); });
    // Place and value come straight from the own message and do not pass through ValueOf. The type
    // is checked again, as this message arrives apart from the list.
    if (own && ERankingType{own->rankType} == type_) ranking->ShowOwn(own->rank, own->rankValue);
  }

  ActivityType activity_;
  ERankingType type_;
  Field<UITextureCtrl> picture{"picture"};
  Field<UIButton3> helpButton{"helpButton"};
};

class LevelRankPanel : public ServerRace {
 public:
  LevelRankPanel() : ServerRace(ActivityType::RANK_LEVEL, ERankingType::LevelRanking) {}

 private:
  int64_t ValueOf(const RankInfo& entry) const override { return entry.lv; }
};

// Here the player's own strength brings rewards, too.
class PowerRankPanel : public ServerRace {
 public:
  PowerRankPanel() : ServerRace(ActivityType::RANK_POWER, ERankingType::PowerRanking) {}

 private:
  int64_t ValueOf(const RankInfo& entry) const override { return entry.fightPower; }

  void ShowOwnRewards(OperationActiviyData& activity) override {
    const auto ladder = activity.MyRewardData();
    // Without a ladder the bar keeps what it showed.
    if (!ladder) return;
    steps->onCollect = {this, &PowerRankPanel::Collect};
    std::vector<RewardLine> lines;
    // The two lists run in parallel: step i pays selfRewardData[i] at the value
    // selfRewardValue[i]. The second must be at least as long as the first, as just the first
    // bounds the loop.
    for (size_t i = 0; i < ladder->selfRewardData.size(); ++i) {
      const ActivityItemBean& item = *ladder->selfRewardData[i];
      lines.push_back({.id = item.activityItemId,
                       .rewards = item.itemRewardList,
                       .state = activities::StateOf(item.rewardState),
                       .need = ladder->selfRewardValue[i]});
    }
    steps->Show(ladder->current, lines);
  }
  // `line.id` is the activityItemId put into the line above, which tells the server the step. The
  // activity's id is looked up at the tap.
  void Collect(const RewardLine& line) {
    ActivityCGMessage::CG_Get_ActivityReward(activityId(), line.id, /*count=*/0, true);
  }

  Field<RewardBar> steps{"steps"};
};

const PanelClass<LevelRankPanel> kLevelPanel(panels::LevelRankPanel);
const PanelClass<PowerRankPanel> kPowerPanel(panels::PowerRankPanel);
const PanelSample kLevelSample(panels::LevelRankPanel, {.player = "reveller"});
const PanelSample kPowerSample(panels::PowerRankPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::event_rankings
