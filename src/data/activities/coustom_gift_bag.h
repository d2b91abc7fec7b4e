#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "protocol/activity.h"

namespace game {

struct ChangeGiftBagTemplateVO;
struct ChargeTemplateVO;
struct GiftBagBoxTemplateVO;

enum class CoustomGiftBagAwardState : int32_t { NotReach, AlreadyCoustom, Completed };

// One slot of a custom gift bag: fixed by the server, or picked by the player from a box of choices.
struct CoustomGiftBagOneAwardData : Record {
  explicit CoustomGiftBagOneAwardData(const Shared<CustomizedGiftPosBean>& bean);

  int32_t SlotKey(int32_t activityItemId) const;  // under which its pick is saved
  void SetRewardData(int32_t activityItemId);     // applies the saved pick
  void Pick(int32_t choice_id);
  int32_t GetGiftBagBoxTemplateID() const;  // 0 without a pick
  bool IsHaveReward() const;

  int32_t PosIndex = 0;
  bool IsFixedBonus = false;
  bool HaveAwardData = false;
  int32_t BoxID = 0;
  Shared<RewardData> rewardData = MakeShared<RewardData>();
  Ptr<const GiftBagBoxTemplateVO> giftBagBoxTemplate;              // the pick, or null
  std::vector<Ptr<const GiftBagBoxTemplateVO>> allGiftBagBoxList;  // open to the player when the bag came
  Shared<CustomizedGiftPosBean> coustomGiftBagOneBean;
};

struct CoustomGiftBagData : Record {
  explicit CoustomGiftBagData(const Shared<CustomizedGiftItemBean>& bean);

  bool HasAllRewards() const;  // every slot holds a reward
  // On the screen, smallest first: customised bags, open ones, completed ones.
  std::pair<int32_t, int32_t> Order() const;

  int32_t ActivityItemID = 0;
  std::string TitleKey;
  int32_t ChargeStatusID = 0;
  int32_t RemainBuyCount = 0;
  CoustomGiftBagAwardState RewardStatus = CoustomGiftBagAwardState::NotReach;
  bool IsFreeGift = false;
  bool AlreadyCoustomComplete = false;         // as the server sent it, before the saved picks
  Ptr<const ChargeTemplateVO> chargeTemplate;  // null for a free bag
  Ptr<const ChangeGiftBagTemplateVO> coustomGiftBagTemplate;
  std::vector<Shared<CoustomGiftBagOneAwardData>> GiftBagAwardList;
  Shared<CustomizedGiftItemBean> coustomGiftBagItemBean;
};

}  // namespace game
