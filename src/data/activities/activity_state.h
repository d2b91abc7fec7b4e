#pragma once

#include <cstdint>
#include <vector>

#include "core/deadline.h"
#include "data/activities/activity_store.h"
#include "framework/dots/event_dispatcher.h"

namespace game {

struct CoustomGiftBagData;
struct GC_Comeback_Role_Msg;
struct GC_FeeLv_Info_Msg;
struct GC_Gift_Chain_Msg;
struct GC_RoyalTreasure_Show_ILR_Msg;
struct GC_Show_SeckillGift_Detail_Msg;
struct GC_Show_Thunder_GodDetail_Msg;
struct LimitActivityDataByGm;
struct LvPreferential;

// What all parts of the store of activities keep, as ActivityStore::State().
struct OperationActivityState {
  OperationActivityState();
  ~OperationActivityState();

  std::vector<Shared<OperationActiviyData>> activityList;
  std::vector<int32_t> LimitActivityID;  // the types that are shown as limited offers
  // Under the name of its type: [the entry] when it is added or updated, nothing when it is removed.
  EventDispatcher eventDispatcher;
  // How many times the rewards of stages, elite stages, the tower and the daily trials come while the event
  // with this id runs; 0: as usual.
  int32_t doubleEvent = 0;
  int32_t doubleWar = 0, doubleEliteWar = 0, doubleClimb = 0, doubleTrial = 0;

  // Limited offers.
  std::vector<Shared<LimitActivityDataByGm>> giftBagDataByGM;
  int32_t offerToSelect = 0;        // by its product, when their panel next opens; 0 for none
  bool hasNewOffer = false;         // the city's button shows it, and clears it
  bool _OpenActivityPanel = false;  // when the resident info comes

  // Offers that the server pushes beside the list.
  int32_t showLvRecommend = 0, showLvPreferential = 0;  // the states in LevelOffers
  Deadline preferentialTime;
  int32_t preferentialLv = 0;                            // up to which there are offers
  std::vector<Shared<LvPreferential>> preferentialList;  // the levels bought
  bool hasGetDailyGift = false, isOpenLvRedPacket = false;
  Shared<GC_FeeLv_Info_Msg> lvRedPacketMsg;
  Shared<GC_Show_SeckillGift_Detail_Msg> stageGift;
  Shared<GC_Comeback_Role_Msg> comebackRoleMsg;
  Shared<GC_Gift_Chain_Msg> activityGiftChain;
  Shared<GC_Show_Thunder_GodDetail_Msg> vadiPowerActivity;
  Shared<GC_RoyalTreasure_Show_ILR_Msg> ziriGiftData;
  std::vector<Shared<CoustomGiftBagData>> CoustomGiftBagList;
  std::vector<int32_t> GiftPopList;  // kinds of gifts that are to pop up

  // Dots that light once a login, and the flag of a new day for the centre's tabs.
  bool CoustomGiftBagRedPointEveryDay = true, ZiriGiftRedPointEveryDay = true;
  bool newDayRedpoint = false;

  int32_t CacheCoustomGiftItemID = 0;  // the custom bag that stays in front
};

}  // namespace game
