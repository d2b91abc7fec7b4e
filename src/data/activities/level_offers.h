#pragma once

#include <cstdint>

#include "data/activities/activity_store.h"

namespace game {

struct GC_Comeback_Role_Msg;
struct GC_FeeLv_Info_Msg;
struct GC_Reward_Level_Preferential_Msg;
struct GC_Show_Activity_Box_Msg;
struct GC_Show_Level_Preferential_Msg;
struct GC_Show_Recommend_Preferential_Msg;
struct GC_Show_SeckillGift_Detail_Msg;
struct SeckillGiftInfo;

// Four offers, which names call by words of their own. Recommend: what a purchase of enough gems brings along
// at the player's level. Preferential: things for the points that come with purchases, more with each level.
// Stage gifts: one after the other for money; messages call them Seckill. Comeback: for whoever was away for
// long.
class LevelOffers : public ActivityStore {
 public:
  // The gift for reaching a level: none, to be had by a payment, earned, or taken.
  enum : int32_t { LvRecommend_None, LvRecommend_Cannot, LvRecommend_Can, LvRecommend_Already };
  enum : int32_t { LvPreferential_None, LvPreferential_Show };

  static void ShowRecommendPreferential(const Shared<GC_Show_Recommend_Preferential_Msg>& msg);
  static void UpdateLevelRecommend(int32_t lvRecommend);
  static void ShowLevelPreferential(const Shared<GC_Show_Level_Preferential_Msg>& msg);
  static bool IsPreferentialOpen();  // until its end, which is known once the player has looked at it
  static void UpdateLevelPreferential(const Shared<GC_Reward_Level_Preferential_Msg>& msg);
  static bool IsLevelPreferentialItemAvaliable(int32_t level);
  static void ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>& msg);
  static void OnDailyGiftReceived(const Shared<GC_Show_Activity_Box_Msg>& msg);
  static void ReceiveStageGift(const Shared<GC_Show_SeckillGift_Detail_Msg>& msg);  // sorts by id
  static bool IsStageGiftFinished();
  static Shared<SeckillGiftInfo> FindStageGift(int32_t tempId);
  static int32_t PlaceOfStageGift(int32_t tempId);  // -1 for another
  static void ReceiveComebackRole(const Shared<GC_Comeback_Role_Msg>& msg);
  static bool IsComebackOffered();
};

}  // namespace game
