#pragma once

#include "engine/ui/scroll_view.h"
#include "protocol/lottery.h"
#include "widgets/items/award_ctrl.h"

namespace game {

using AwardList = Shared<List<Shared<RewardData>>>;

struct AwardsUpdate {
  bool centerWhenOneRow = false;  // one row lies half a row lower
  bool withImportantEff = false;  // with the effects of important rewards
  float delayShowTime = 0;        // seconds from reward to reward
  bool noQuality = false;         // names stay uncoloured
};

// Rewards in rows, as nearly every screen shows them:
//
//   Field<AwardGridCtrl> awards{"awards"};
//   ...
//   awards->ShowAwards(answer->rewardList);
class AwardGridCtrl : public Component {
 public:
  Field<AwardCtrl> prefabAwardCtrl{"prefabAwardCtrl"};  // the sample of a cell; null: a plain one
  Field<bool> showNames{"showNames", false};
  Field<int> itemPerLine{"itemPerLine", 0};  // 0: all in one row
  Field<int> itemWidth{"itemWidth", 100};
  Field<int> itemHeight{"itemHeight", 100};
  Field<int> itemGap{"itemGap", 0};  // between cells, and between rows
  Field<int> lineGap{"lineGap", 0};
  Field<bool> alignCenter{"alignCenter", true};  // rows lie around the origin of what the grid is in
  // The view that holds these rewards alone: it goes back to its beginning with each list.
  Field<UIScrollView> scrollView{"scrollView"};
  Field<bool> dargScrollView{"dargScrollView", false};  // it is the nearest one above

  // No list leaves everything as it is.
  void ShowAwards(const AwardList& rewardList, AwardsUpdate how = {});
  void ShowAwards(const AwardList& rewardList, const AwardCtrl::ClickFunc& clickFunc);
  void ShowAwards(const Shared<List<Shared<LotteryRewardInfo>>>& rewardList, bool centerWhenOneRow = false);
  void ShowGiftItem(int giftID);  // what a gift pack holds

  static void AddReward(const AwardList& list, int id, int kind, int count);
  void PlayItemIntoBagAnimation();
  void SetDisableClick();  // of the cells that there are

  // In the order of the rewards; hidden ones may follow.
  const std::vector<Ref<AwardCtrl>>& listAwardCtrl() const { return listAwardCtrl_; }

 private:
  AwardCtrl& MakeCell();
  void FitCell(Node& cell) const;
  void ResetView(bool full_line);

  std::vector<Ref<AwardCtrl>> listAwardCtrl_;
};

}  // namespace game
