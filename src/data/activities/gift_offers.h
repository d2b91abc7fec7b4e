#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/activities/activity_store.h"
#include "data/items/item_entry.h"

namespace game {

struct GC_CustomizedGiftDetail_Msg;
struct GC_Gift_Chain_Msg;
struct GC_RoyalTreasure_GetReward_ILR_Msg;
struct GC_RoyalTreasure_Show_ILR_Msg;
struct GC_Send_Dialog_Msg;
struct GC_Show_Thunder_GodDetail_Msg;
struct GC_ThunderGod_Update_Item_Msg;
struct RewardData;

// Gifts and raised chances that are offered for a while.
class GiftOffers : public ActivityStore {
 public:
  static void OnReceiveGiftChainMsg(const Shared<GC_Gift_Chain_Msg>& msg);
  static void OnThunderGodData(const Shared<GC_Show_Thunder_GodDetail_Msg>& msg);
  static void OnThunderGodReward(const Shared<GC_ThunderGod_Update_Item_Msg>& msg);
  static void OnReceiveCoustomGiftBagMessage(const Shared<GC_CustomizedGiftDetail_Msg>& msg);
  static void ReceiveCoustomGiftBags(const GC_CustomizedGiftDetail_Msg& msg);
  static void ReleaseBoughtFrontBag();     // undoes KeepInFront() once that bag is bought
  static void ClearCoustomGiftBagCache();  // the picks saved on this device
  static void KeepInFront(int32_t bag);    // the bag that was just filled, until it is bought
  static void ReceiveGiftPopList(const Shared<GC_Send_Dialog_Msg>& msg);
  static bool IsContainGift(int32_t giftId);
  static void RemoveGiftID(int32_t giftId);
  static void OnRoyalTreasureData(const Shared<GC_RoyalTreasure_Show_ILR_Msg>& msg);
  static void OnRoyalTreasureReward(const Shared<GC_RoyalTreasure_GetReward_ILR_Msg>& msg);

  // Raised chances in recruiting; no value while the activity is not open.
  struct PantheonUp {
    Shared<List<Shared<RewardData>>> showInfo;
    int64_t startTime = 0, endTime = 0;
  };
  static std::optional<std::vector<Shared<ItemInfo>>> OpenRecruitUp();
  static std::optional<PantheonUp> OpenPantheonRecruitUp();
  // True once for each running activity.
  static bool TakeHeroRecruitUpFrame();
  static bool TakePantheonRecruitUpFrame();
};

}  // namespace game
