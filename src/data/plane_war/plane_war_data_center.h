#pragma once

#include <map>
#include <span>
#include <string_view>
#include <vector>

#include "data/items/item_entry.h"
#include "data/plane_war/plane_data.h"
#include "data/pvp/match_search.h"
#include "data/shop/shop_data_center.h"
#include "protocol/crossplane.h"
#include "protocol/pvp.h"

namespace game {

struct HeroData;
struct airShipCodeTemplateVO;

// Where the mode has its entrance.
enum class EnterType : int32_t { NONE = -1, TIME_SPACE, ANNIVERSARY, END, NO_OPEN };
enum class FormationEditType : int32_t { ADD, DELETE, INIT };

struct PlaneWarState {
  Shared<GC_Show_CrossPlane_Info_Msg> mainNetData;
  Shared<GC_CrossPlane_Host_Msg> equipmentNetData;  // its rewards are the parts that the player owns
  PlaneData planeData;
  PlaneParts allEquipment;        // one for each row of the arms table
  int64_t physicalResetTime = 0;  // of the next stamina point; -1 while stamina is full
  int64_t lastFightTime = 0;
  int64_t startActivityTime = 0, endActivityTime = 0;  // as of the last GetActivityShowEnter()
  int64_t startActivityTimeZero = 0;                   // the midnight that began the first day
  ShopDataCenter::Offers shopDatas;
  int32_t shopCoinNum = 0;
  Shared<GC_CrossPlane_Fight_Msg> airfightMsg;
  Shared<GC_PVP_Battle_Msg> AirfightPVPMsg;

  std::vector<Shared<ItemInfo>>
      fightFormationData;  // the line-up being edited; an empty slot has `heroKey` 0
  std::vector<Shared<ItemInfo>> selfHeroDatas;

  MatchSearch search;
  bool IsClickMatch = false;  // the main screen waits for a match
  bool isMatchCancelled = false;
};

// The war of airships across servers. Times are milliseconds on the server's clock.
class PlaneWarDataCenter {
 public:
  // Published as plain numbers, which the server and the error table send too: the first with
  // PlaneWarMainBaseRefresh, the second with PlaneWarMatchResult and PlaneWarMatchReceiveMsg.
  enum MAIN_UPDATE_TYPE : int32_t { SELF_OPEN = 1, UPDATEDATA, FIGHT_BACK, UPSTAR = 10 };
  enum PlaneWarMatch : int32_t { Success, ReceiveMsg, Fail, Other };
  static constexpr int64_t kSettlementTime = 300'000;  // of each day, from midnight

  using Items = std::vector<Shared<ItemInfo>>;

  static PlaneWarState& State();
  static void KeepScore(const Shared<GC_CrossPlane_Fight_Msg>& score) { State().airfightMsg = score; }

  static EnterType GetActivityShowEnter();
  static bool IsSeasonOn();
  // These two are true if the player may go on; otherwise he is told why not.
  static bool CheckActivityOpen();
  static bool IsCanFight();
  static void BeginMatch();
  static void AskForMatch();
  static void EndMatch();
  static bool CancelMatch();  // false without one
  static void CommonShowTip(std::string_view key);
  static Ptr<const airShipCodeTemplateVO> GetShipCodeTemplate(int32_t score);  // null outside all bands
  static ShopDataCenter::Offers GetShopDataByType(int32_t type);

  static void BuildPartList();
  static bool HasSparePart(int32_t eType, int32_t group);
  // The parts for the slot at this index, from 0: fitted ones, spare ones, then those not owned.
  static PlaneParts GetEquipmentByType(int32_t eType, int32_t groupIndex);
  static int32_t GetEquipmentGroupIndex(int32_t eType, int32_t groupId);  // its first slot, from 1

  static Items SavedCrew();  // by place; an empty one has `heroKey` 0
  // The line-up. These two return it as edited, with `heroKey` in or out, and the heroes to choose from.
  static const Items& UpdateFormations(FormationEditType editType, int64_t heroKey = 0);
  static const Items& UpdateHeroDatas();
  static bool IsOnFormation(int64_t heroKey);
  static int32_t FirstEmptySlot();  // or -1
  // Without heroes who are gone, and as long as the line-up may be.
  static std::vector<int64_t> CorrectionFormation(std::span<const int64_t> formation);
  static Shared<ItemInfo> PackageItemInfoData(const Shared<HeroData>& data);  // null gives an empty slot
  static bool CheckFormationByContract();                                     // false for trial heroes alone
  static void SaveFormationToServer();
  static bool IsCanFightForFormation();

  static void InitMainPanelData(const Shared<GC_Show_CrossPlane_Info_Msg>& msg);
  static void InitEquipmentPanelData(const Shared<GC_CrossPlane_Host_Msg>& msg);
  static void UpdatePlaneEquipmentData(const Shared<GC_CrossPlane_Equip_Part_Msg>& msg);
  static void UpdatePlaneTalentData(const Shared<GC_Update_CrossPlane_talent_Msg>& msg);
  static void PlaneUpstarResult(const Shared<GC_CrossPlane_UpStar_Msg>& msg);
  static void UpdateFormationData(const Shared<GC_CrossPlane_Battle_Msg>& msg);
  static void UpdateRewardRankInfo(const Shared<GC_Show_CrossPlane_Rank_Msg>& msg);
  static void UpdataShopAllData(const Shared<GC_Show_CrossPlane_Shop_Msg>& msg);
  static void UpdataShopData(const Shared<GC_CrossPlane_Buy_Item_Msg>& msg);
  static void BuyPhysicalUpdate(const Shared<GC_Buy_physical_Msg>& msg);
  static void DailyRewardUpdate(const Shared<GC_Fetch_Daily_Reward_Msg>& msg);
};

}  // namespace game
