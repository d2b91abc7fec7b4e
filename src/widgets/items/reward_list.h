#pragma once

#include "data/items/rewards.h"
#include "engine/ui/progress_bar.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/live_values.h"
#include "widgets/texts/rank_mark.h"

namespace game {

enum class RewardState {
  Shown,  // nobody collects it here, such as the reward of a place
  NotYet,
  Go,  // not yet, but a tap leads to where it is earned
  Collect,
  Collected,
  Missed  // its time has passed
};

// Rewards and what they are for: a task, a score, a place.
struct RewardLine {
  // A place, or several, of a ranking. 0 as the last one: all that follow.
  static RewardLine ForPlaces(int64_t first, int64_t last, Rewards rewards);
  // Which state follows from two answers.
  static RewardState StateOf(bool reached, bool collected);

  int32_t id = 0;  // what the request to collect it takes
  std::string title = {};
  Rewards rewards = {};
  RewardState state = RewardState::Shown;
  int64_t have = 0, need = 0;  // drawn as progress if something is needed
  int64_t place = 0;           // one of a ranking
  Shared<Record> entry = {};   // what the screen adds to the line, for `onRow`
};

// A line with its title, its progress, the rewards and a button. The piece is `RewardRow`.
class RewardRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnCollectClick();
  void OnGoClick();

 private:
  Field<RankMark> rank_{"rank"};
  Field<UILabel> title_{"title"};
  Field<UIProgressBar> progress_{"progress"};
  Field<UILabel> count_{"caption"};
  Field<AwardGridCtrl> awards_{"awards"};
  Field<Node> states_{"state"};
};

// Any list of rewards. The piece is `RewardList`.
//
//   rewards->onCollect = {this, &LadderRewardPanel::Collect};
//   rewards->Show(lines);
class RewardList : public Component {
 public:
  // Those that can be collected come first, those that have been come last. What is collected here stays
  // above what leads elsewhere: otherwise the next tap would follow that.
  void Show(std::vector<RewardLine> lines);
  bool HasPlaces() const { return has_places_; }  // beside all lines, so that their titles stand in a column
  bool HasStates() const { return has_states_; }  // beside all lines, so that their rewards stand in columns

  Callback<const RewardLine&> onCollect, onGo;
  Callback<const RewardLine&, Node&> onRow;  // fills what a layout has added to the row

  void OnEnable() override { ready_.clear(); }

 private:
  Field<UISuperGrid> list_{"listGrid"};
  Field<RewardRow> sample_{"rewardRow"};
  std::vector<int32_t> ready_;  // the ids of what could be collected since the player came
  bool has_places_ = false;
  bool has_states_ = false;
};

// A chest on the way of a bar, with what is needed for it. A tap collects it, or tells what is in it.
class RewardBox : public Component {
 public:
  void Show(const RewardLine& line, size_t place);
  void OnBoxClick();

 private:
  Field<UISprite> chest_{"chest"};
  Field<UILabel> need_{"need"};
  Field<Node> ready_{"ready"};
  Field<Node> collected_{"collected"};
  RewardLine line_;
};

// Chests at equal distances above a bar that fills from one to the next. The piece is `RewardBar`.
class RewardBar : public Component {
 public:
  // In the order of their needs.
  void Show(int64_t have, const std::vector<RewardLine>& boxes) { Show(have, boxes, Fill(have, boxes)); }
  void Show(int64_t have, const std::vector<RewardLine>& boxes, float fill);
  static float Fill(int64_t have, const std::vector<RewardLine>& boxes);  // 0 to 1

  Callback<const RewardLine&> onCollect;

 private:
  Field<UIProgressBar> bar_{"progress"};
  Field<RewardBox> sample_{"rewardBox"};
  Copies<RewardBox> boxes_;
};

}  // namespace game
