#pragma once

#include <array>
#include <string>
#include <vector>

#include "protocol/club_battle.h"

namespace game {

struct GC_War_End_Msg;

constexpr int32_t kNoCastle = -1;
constexpr int32_t kCastleSlots = 4;

struct ClubBattleState {
  int32_t clubBattleStatus = 0;  // a ClubBattleDataCenter::Status
  int32_t openLevel = 0;         // the highest that the club has opened
  int32_t fightLevel = 0;        // being fought
  int32_t selectLevel = 0;       // for the next fight
  int32_t castleCount = 0;
  std::array<Shared<ClubCastleInfo>, kCastleSlots> clubCastleInfos;  // by the id's last digit, from 1
  Shared<GC_Club_Battle_FirstKill_Msg> firstKillMsg;
  int32_t myCastleId = kNoCastle;
  int32_t myInspireCount = 0;
  bool isMyBattlePassed = false;
  std::vector<Shared<ClubBattleRankInfo>> clubBattleRankInfoList;
};

// The club dungeon: up to four castles a level, and the heroes that members lend to them.
class ClubBattleDataCenter {
 public:
  enum Status : int32_t { CLUB_BATTLE_STATUS_INIT, CLUB_BATTLE_STATUS_PREPARE, CLUB_BATTLE_STATUS_FIGHTING };
  enum WaveType : int32_t { CLUB_BATTLE_TYPE_PVE = 1, CLUB_BATTLE_TYPE_PVP };
  enum Completion : int32_t { BATTLE_NOTPASSED, BATTLE_PASSED };

  using Helpers = std::vector<Shared<ClubHeroHelpInfo>>;
  using Placements = List<Shared<HeroXYInfo>>;

  static ClubBattleState& State();
  static Shared<GC_War_End_Msg>& warEndMsg();  // of the last club battle
  static void RemoveAllData();
  static void ClearHelpHero();

  static bool IsFighting() { return State().clubBattleStatus == CLUB_BATTLE_STATUS_FIGHTING; }
  static bool IsMyHeroHelped() { return State().myCastleId >= 0; }
  static bool IsMyHeroUnplaced() { return State().myCastleId == 0; }  // lent to the club, but to no castle
  static Shared<ClubCastleInfo> GetCastleInfo(int32_t castleId);      // null for another
  static Shared<ClubCastleInfo> GetMyCastleInfo() { return GetCastleInfo(State().myCastleId); }
  static int32_t GetNextCastle(int32_t castleId, bool revert);  // around the ring

  // Strongest first; kNoCastle means the player's castle. Valid until the next answer.
  static const Helpers& GetCastleHeroList(int32_t castleId);
  static int32_t GetHeroHelpNumber(int32_t castleId);
  static int32_t GetHeroPassNumber(int32_t castleId);
  // Null for a member who lends no hero. `heroDetailed` is null while only the member's key is known.
  static Shared<ClubHeroHelpInfo> GetHeroInfo(int64_t roleKey);
  static std::string GetHeroRoleName(int64_t roleKey);
  static Shared<ClubHeroHelpInfo> CreateHeroHelpInfo(int64_t roleKey);  // unless the member has a record

  // The player's placements in his castle; without a castle there are none.
  static void SavePvpHerosInList(const Placements& newList);
  static Shared<Placements> GetPvpHerosInList();
  static void SetMyCastlePveHero(const Placements& infoList);
  static void ShowOneLevelReward(int32_t levelID);

  // Without a club, these send nothing.
  static void RequestBattleStatus();
  static void RequestEnterBattle();
  static void RequestEnterCastle(int32_t castleId);  // for its inspire counts
  static void RequestHeroInfo(int64_t roleKey);

  static void ReceiveEnterBattle(const Shared<GC_Club_Enter_Battle_Msg>& msg);
  static void ReceivePvpRank(const Shared<GC_Club_Pvp_Rank_Msg>& msg);
  static void ReceiveBuyChallenge(const Shared<GC_Club_BuyChallenge_Info_Msg>& msg);
  static void ReceiveLevelInfo(const Shared<GC_Club_Level_Info_Msg>& msg);
  static void ReceiveBattleMyInspire(const Shared<GC_Club_Battle_Inspire_Msg>& msg);
  static void ReceiveBattleInspire(const Shared<GC_Club_Battle_InspireList_Msg>& msg);
  static void ReceiveAllHeroInfo(const Shared<GC_Club_HeroHelpList_Show_Msg>& msg);
  static void ReceiveMyHeroInfo(const Shared<ClubHeroHelpInfo>& info);
  static void ReceiveHeroInfo(const Shared<ClubHeroHelpInfo>& info);
  static void ReceiveHeroUpdate(const Shared<GC_Club_Help_Hero_Update_Msg>& msg);
  static void ReceiveHeroDelete(int64_t roleKey);
  static void ReceiveBattleRank(const Shared<GC_Club_Battle_Rank_Msg>& msg);
  static void ReceiveBattleHeroIn(const Shared<GC_Club_Battle_HeroIn_Msg>& msg);
  static void ReceiveBattleChallenge(const Shared<GC_Club_Battle_Challenge_Msg>& msg);
  static void ReceiveBattleStatus(int32_t status);
  static void ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg);
  static void ReceiveFirstKill(const Shared<GC_Club_Battle_FirstKill_Msg>& msg);
};

}  // namespace game
