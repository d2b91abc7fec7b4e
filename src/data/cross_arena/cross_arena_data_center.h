#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/pvp/match_search.h"
#include "protocol/cross_arena.h"

namespace game {

class Node;
struct CrossArenaCodeTemplateVO;
struct CrossArenaExhibitioTemplateVO;
struct GC_PVP_Battle_Msg;
struct GC_Sys_Reward_Msg;
struct ItemInfo;

enum class ActivityStatus : int32_t { FUN_UNOPEN, PREPARE, FIGHTING, END };  // the season's phases
enum class MatchStatus : int32_t { StartMatch, MatchSuccess, CancelMatch };
enum class ArenaFormationType : int32_t { FIGHT, DEFENSE };

// The fights of one match.
struct FightReportBaseData : Record {
  std::vector<Shared<CrossArenaRankReportBean>> reportBaseList;
};
struct FightReportData : Record {
  int32_t reportType = 0;  // 0: the player's own matches; otherwise those of others
  std::vector<Shared<FightReportBaseData>> reportList;  // the latest first
};

struct RewardDataBean : Record {
  int32_t type = 0;
  Shared<CrossArenaRewardStatusBean> bean;
};
struct DayOrDanRankRewardData : Record {
  int32_t type = 0;  // 0: daily; 1: of the dans
  Deadline time;     // when the daily ones are reset
  std::vector<Shared<RewardDataBean>> beans;
};
struct RankRewardData : Record {
  std::string rank;
  std::vector<Shared<RewardData>> rewards;
};

// The players of the honor room: those of one `sort` share a page, in the order of the answer.
struct HonorRoomData : Record {
  std::vector<std::vector<Shared<CrossArenaRoleHonorBean>>> pages;
};

struct FormationData {
  int32_t formationType = 0;  // the server's battle type
  HeroList heroList;          // by slot; null is an empty one
};
// The three formations of one kind.
struct AllFormationDatas : Record {
  ArenaFormationType type = ArenaFormationType::FIGHT;
  std::vector<FormationData> allFormations;
  HeroList selfHeros;
};

struct CrossArenaState {
  Shared<GC_Show_CrossArena_Msg> crossArenaMainPanelData;
  Shared<FightReportData> fightReportData;
  Shared<HonorRoomData> honorRoomData;
  bool isHavaDataForHonor = false;
  // Of the cycle, as GetActivityStatus() last found it: its start, the end of the preparation, and its end.
  int64_t startTime = 0, prepareTime = 0, endTime = 0;

  bool IsMatchCancelled = true;  // no opponent is being looked for
  MatchSearch search;
  int32_t transactionId = -1;                             // of the request for one
  std::vector<Shared<GC_PVP_Battle_Msg>> pvpBattleDatas;  // the grounds of the match
  int32_t curGroundIndex = 0;
  int32_t scoreChangeValue = 0;

  Shared<AllFormationDatas> allFormationDatas;  // the editor's working copy
  int32_t curMaxFormationNum = 0;               // the slots that the player's dan allows

  // Shown once by the screens, which take them.
  bool danIsChange = false;
  Shared<GC_Sys_Reward_Msg> lastRewardData;
};

// The arena between servers: seasons of matches on up to three grounds, with a formation for each.
class CrossArenaDataCenter {
 public:
  static constexpr int32_t groundNumber = 3;
  static constexpr int32_t maxFormationNum = 8;

  static CrossArenaState& State();
  static void GoToLastGround();
  static void RemoveAllData();

  static void UpdateCrossArenaMainData(const Shared<GC_Show_CrossArena_Msg>& msg);
  static void UpdateCrossArenaFightReport(const Shared<GC_Get_Report_Msg>& msg);
  static void UpdateRewardListData(const Shared<GC_Reward_Info_Msg>& msg);
  static void UpdateHonorRoomData(const Shared<GC_Honor_Info_Msg>& msg);
  static void OpenNewSeasonPanel(const Shared<GC_New_Season_Info_Msg>& msg);

  // The season, and the dans: the ranks that the score leads through.
  static ActivityStatus GetActivityStatus();
  static void CheckFirstLoginDot();
  static Ptr<const CrossArenaCodeTemplateVO> GetDanInfoByScore(int32_t score);  // the last, outside all bands
  static Ptr<const CrossArenaCodeTemplateVO> GetDanInfoById(int32_t id);
  static std::vector<const CrossArenaExhibitioTemplateVO*> ShownDans();
  static void FindOwnPlace();  // in the season's ranking; -1 if the player isn't in it
  static bool TakeDanChange() { return std::exchange(State().danIsChange, false); }
  static Shared<GC_Sys_Reward_Msg> TakeLastReward();
  static void SetSmallDanIcon(Node& parent, int32_t index);  // shows only the child named "..._0index"

  // A match. The server is asked until it has found an opponent or IsMatchCancelled is set.
  static void StartMatching();
  static void CancelMatching() { State().IsMatchCancelled = true; }
  static void UpdatePvpBattleGroundData(const Shared<GC_PVP_Battle_Msg>& msg);
  static void StartFight();
  static void WatchGround(const CrossArenaRankReportBean& ground);  // of a report, once more
  static bool SwitchGround();                                       // false after the last
  static int32_t WinsOnFirstTwoGrounds();
  struct Result {
    bool is_won = false;
    int32_t grounds_won = 0;
  };
  static Result ResultNow();  // of the match that is being fought
  static Result ResultOf(std::span<const Shared<CrossArenaRankReportBean>> grounds);

  // The saved formations of one kind. Unless `isCheck`, they become the working copy.
  static Shared<AllFormationDatas> LoadFormations(ArenaFormationType dataType, bool isCheck);
  // With as many places as the player's dan allows.
  static std::vector<int64_t> CorrectionFormation(std::span<const int64_t> formation);
  static HeroList GetHeroDatas(std::span<const int64_t> heroKeys);
  // What the place `index` shows: its hero, or that it is empty or locked. `isCheckOnFormation` is for the
  // list of all heroes, which marks those of the working copy.
  static Shared<ItemInfo> PackageData(const Shared<HeroData>& data, int32_t index, bool isCheckOnFormation);
  static int32_t LowerScore(int32_t formationIndex);  // the score that unlocks the slot, counted from 1
  static bool IsEmptyFormation(const HeroList& heroList, int32_t target);  // at most so many heroes
  static bool IsCanFight(const AllFormationDatas& datas);
  static bool CheckEmptyFormation();  // whether any saved formation has a free slot
  static bool IsInCrossArenaFormation(int64_t heroKey);
  static std::string CalcMyHaloEffectID(const HeroList& heroData);

  // The working copy. A formation never loses its last hero.
  static bool IsOnFormationByHero(const HeroData& data);
  static void TakeHeroOut(const HeroData& data);
  static void ToggleHero(const Shared<HeroData>& data, int32_t curSelectIndex);
  // These two refuse to leave a formation without heroes.
  static void MoveHero(int32_t formation, int32_t slot, int32_t toFormation, int32_t toSlot);
  static bool ExchangeFormations(int32_t one, int32_t other);
  static int32_t DefaultFormationIndex();  // the first with a free slot, else 0
  static bool IsHaveFreeFormation();
  static bool CheckFormationByContract();                    // false if one holds trial heroes only
  static void SaveFormationToServer(Callback<> saved = {});  // stores them once the server has agreed
};

}  // namespace game
