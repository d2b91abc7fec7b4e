#pragma once

#include "data/items/rewards.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel.h"
#include "protocol/common.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/reward_list.h"
#include "widgets/players/ranking.h"
#include "widgets/texts/count_down_timer.h"

// Events in which players race for the places of a ranking.
namespace game::event_rankings {

// What some places of a ranking bring.
struct Prize {
  int64_t first = 0, last = 0;
  Rewards rewards;
};
using Prizes = std::vector<Prize>;
Prizes PrizesOf(const std::vector<Shared<CrossRecruitRankAwardBean>>& awards);
// Of the items whose `progress` is "first#last". Others are for something else.
Prizes PrizesOf(const List<Shared<ActivityItemBean>>& items);
const Rewards& PrizeFor(int64_t place, const Prizes& prizes);  // empty where there is none

// A race for places, each of which brings a prize. The piece is `RaceScreen`.
class RacePanel : public UIPanelCtrlBase {
 public:
  void OnWake() override;
  void OnClose() override { ClosePrizes(); }
  const Prizes& prizes() const { return prizes_; }

 protected:
  void ShowPrizes(Prizes prizes) { prizes_ = std::move(prizes); }  // before the ranking, whose rows tell them
  // "Over" instead of a time once it has passed.
  void ShowTime(Deadline end, Callback<> ended = {});

  Field<UILabel> title{"title"};
  Field<UILabel> about{"about"};
  Field<Ranking> ranking{"ranking"};
  Field<UICountDownTimer> countDown{"countDown"};

 private:
  void OpenPrizes();
  void ClosePrizes() { prizeDialog->Show(false); }

  Field<UIButton3> prizesBtn{"prizesBtn"};
  Field<UIButton3> closePrizes{"closePrizes"};
  Field<InnerDialog> prizeDialog{"prizeDialog"};
  Field<RewardList> prizeList{"prizeList"};
  Prizes prizes_;
};

}  // namespace game::event_rankings
