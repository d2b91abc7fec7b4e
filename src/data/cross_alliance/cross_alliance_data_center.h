#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/cross_alliance/fort_shield_data.h"
#include "data/cross_alliance/territory_data.h"
#include "data/items/item_entry.h"
#include "protocol/system.h"

namespace game {

struct CommonItemInfoBundle;
struct crossAllianceCityTemplateVO;
struct crossAllianceConstantTemplateVO;
struct crossAllianceOutput1TemplateVO;

enum class CrossAllianceActivityStatus {
  FUN_NOT_ENABLED,
  NOT_ACTIVITYDATA,
  PREPARE,
  FIGHTING,
  SETTLEMENT,
  SHOW,
  END
};

// An attack that waits for its team to be saved.
struct OccupationData {
  int64_t playerId = 0;  // who holds the fort
  int32_t manorId = 0;
  int32_t fortId = 0;
  int32_t count = 0;  // of fights
};

struct CrossAllianceState {
  int64_t activityStartTime = 0, activityEndTime = 0;  // as of the last GetActivityStatus()
  int64_t nextStartTime = 0;                           // likewise; 0 if no other war is known to follow
  Shared<GC_Show_CrossMine_Info_Msg> crossAllianceBaseData;
  std::vector<Shared<TerritorData>> allTerritoryData;  // in the table's order
  FortShieldData fortShieldData;
  Shared<GC_Show_CrossMine_Manor_Msg> allStrongholdData;
  std::vector<Shared<CrossMineFortData>> strongholdListData;  // of the territory on screen, by id
  std::vector<Shared<CrossMineChargeData>> crossAllianceChargeList;
  Shared<GC_CrossMine_Occupy_Fort_Msg> occupyStrongholdWarReports;
  std::vector<Shared<CrossMineReportData>> crossAllianceWarReportList;
  Shared<GC_Show_CrossMine_Rank_Msg> allRankInfo;
  Shared<GC_Show_CrossMine_Task_Msg> dailyTaskData;
  Shared<GC_CrossMine_Honor_Msg> honorData;
  bool isFirstActivity = false;             // no war has been fought before
  Shared<GC_Sys_Reward_Msg> getRewardData;  // until the territory screen has shown it

  // What the player has chosen.
  OccupationData occupationData;
  int32_t curTerritorId = 0;
  int32_t curCrossMineFortId = 0;  // -1: none
  bool isMapOpenedToday = false;
};

// The war of the clubs of several servers for the forts of one map. On the wire it is the cross mine, and a
// territory is a manor. Times are milliseconds on the server's clock.
class CrossAllianceDataCenter {
 public:
  static constexpr std::string_view MainCityCrossAllianceLostTip = "MainCityCrossAllianceLostTip";
  static constexpr int32_t DIAMOND_CHARGE_ID = 10000;
  static constexpr int64_t ONE_DAY_TIME = 86'400'000;
  static constexpr int32_t defaultMaskCount = 6;    // defenders hidden on a fort that has not been searched
  static constexpr int32_t strongholdMaxCount = 3;  // forts that one player may hold

  using Forts = std::vector<Shared<CrossMineFortData>>;

  static CrossAllianceState& State();
  static const crossAllianceConstantTemplateVO& Constants();  // all 0 without the row

  // The phases.
  static int64_t PREPARE_TIME();
  static int64_t FIGHTING_TIME();
  static int64_t SETTLEMENT_TIME();
  static int64_t ADVANCE_TIME();  // the end of the fighting phase, in which actions are refused
  static CrossAllianceActivityStatus GetActivityStatus();
  static bool CheckMayAct();  // tells the player if not
  // The territories in the middle open later than the others.
  static bool IsCentreOpen();
  static int64_t CentreTimeLeft();  // until they open, and then until the fighting ends
  // Hints that show once in each war.
  static bool IsHintDue(std::string_view key);
  static void NoteHintShown(std::string_view key);

  // The player's strength; 0 before the main answer.
  static int32_t CurrentPhysical();
  static int32_t CurrentBuyTime();
  static int64_t StrengthRefreshTime();

  // The player's forts.
  static bool IsSelf(int64_t uid);
  static bool HoldsFortIn(int32_t territorId);
  static bool HoldsFort(int32_t manorId, int32_t fortId);
  static int32_t FindFortIdFromTerr(int32_t terrId);  // among those on screen, or -1
  static bool IsCanRobFort();
  // Charging a fort is collecting its output, which takes a while after the last time.
  static bool IsCanbeCharged(int64_t lastTime);
  static List<Shared<CrossMineFetchNData>> CanbeChargedFortList();
  // Whether using up these heroes would leave a defending team empty. With `removeMainMat` the first slot,
  // whose hero stays, does not count.
  static bool IsLostStronghold(const std::map<int32_t, std::vector<int64_t>>& data, bool removeMainMat);
  static bool IsLostStronghold(std::span<const Shared<ItemInfo>> data);

  // Territories and their output. A stronghold id is a fort's, whose hundreds are its tier.
  static Shared<TerritorData> GetTerritoryById(int32_t territoryId);
  static TerritoryInfoData CreateTerritoryData(int32_t territoryId);
  static Ptr<const crossAllianceCityTemplateVO> GetStronghoDataById(int32_t terrId, int32_t strongholdId);
  // Of what a fort yields beside supplies, in ten-thousandths.
  static int32_t BoxChance(int32_t territoryId, int32_t strongholdId);
  static std::span<const crossAllianceOutput1TemplateVO* const> SpecialRewardsOf(int32_t id);
  static int64_t StrongholdOutputSpeed(int32_t territoryId, int32_t strongholdId);  // a day
  static int64_t StrongholdCanrobRes(int32_t terrId, int32_t strongholdId, int64_t pebbleNum);
  static int32_t FightLowerPercent(int32_t moraleValue);

  // For the screens.
  // Pads `others` to a whole team. Each entry's `comParam` is "Show" or "Mask"; `hidden` masks the last ones.
  static std::vector<Shared<ItemInfo>> DefendersToShow(List<Shared<OtherHeroBean>>& others, bool hidden);
  // The format takes name and count, and ends with a separator.
  static std::string PackageWarRecordRewardDesc(std::string_view formatStr,
                                                std::span<const Shared<RewardData>> rewards);
  static std::string GetClubAbbreviation(std::string_view clubAbbStr, std::string_view clubNameStr);
  static int64_t GetMilitaryItemNumber();
  static CommonItemInfoBundle GetItemInfo(int32_t itemType, int32_t itemId);

  static void ChooseFort(int32_t territory, int32_t fort);
  static void ChooseAttack(const OccupationData& attack);
  static void NoteMapOpened();                       // puts the dot of a new day out
  static Shared<GC_Sys_Reward_Msg> TakeCollected();  // what no screen has shown yet, or null

  static void RequestMainPanelData();  // also for the city, which tells of a lost fort
  static void RequestCurrentFort();    // the one on screen, if any
  static void SendAttack();
  static void UpdateLostFortRedPoint();
  static void ForgetLostFort();
  static void CheckFirstLoginDot();

  static void CreateAllTerritorData(const Shared<GC_Show_CrossMine_Info_Msg>& msg);
  static void CreateAllStrongholdData(const Shared<GC_Show_CrossMine_Manor_Msg>& msg);
  static void GC_Update_CrossMine_Fort(const Shared<GC_Update_CrossMine_Fort_Msg>& msg);
  static void UpdateCrossAllianceStrength(const Shared<GC_CrossMine_BuyProp_Msg>& msg);
  static void GC_Update_CrossMine_physical(const Shared<GC_Update_CrossMine_physical_Msg>& msg);
  static void UpdateCrossAllianceChargeInfo(const Shared<GC_Show_CrossMine_Charge_Msg>& msg);
  static void GC_CrossMine_Occupy_Fort(const Shared<GC_CrossMine_Occupy_Fort_Msg>& msg);
  static void GC_Show_CrossMine_Reports(const Shared<GC_Show_CrossMine_Reports_Msg>& msg);
  static void GC_Show_CrossMine_Record(const Shared<GC_Show_CrossMine_Record_Msg>& msg);
  static void GC_Show_CrossMine_Rank(const Shared<GC_Show_CrossMine_Rank_Msg>& msg);
  static void GC_Show_CrossMine_Task(const Shared<GC_Show_CrossMine_Task_Msg>& msg);
  static void GC_Set_CrossMine_Rally(const Shared<GC_Set_CrossMine_Rally_Msg>& msg);
  static void GC_CrossMine_Honor(const Shared<GC_CrossMine_Honor_Msg>& msg);
  static void GC_Open_CrossMine_Stick(const Shared<GC_Open_CrossMine_Stick_Msg>& msg);
};

}  // namespace game
