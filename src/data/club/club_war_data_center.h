#pragma once

#include <vector>

#include "core/deadline.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "protocol/clubfight.h"

namespace game {

enum class EmClubWarStatus : uint8_t { Unopen = 1, Opened, Finished };
enum class EmClubWarRoundStatus : uint8_t { Preparing = 1, Fighting, Accounting };

struct ClubWarMainDebugData {
  int32_t round = 1;
  EmClubWarStatus mainStatus = EmClubWarStatus::Opened;
  EmClubWarRoundStatus roundStatus = EmClubWarRoundStatus::Preparing;
  int32_t isEmbattle = 0;
  int32_t winClubId = 0;
  int32_t battleNum = 0;
};

// A developer's switch: while it is on, the war's screens show made-up data and the server's is ignored.
struct ClubWarDebugTool {
  static ClubWarDebugTool& State();
  static void Switch(bool on) { State().isInDebugMode = on; }

  bool isInDebugMode = false;
  ClubWarMainDebugData mainDebugData;
};

struct ClubWarState {
  Shared<GC_Show_Club_Fight_Info_Msg> clubWarData;  // the player's club, if it takes part, stands first
  std::vector<Shared<ClubFightMemberInfo>> myClubMemberList, enemyClubMemberList;
  std::vector<Shared<GC_Club_Fight_City_Info_Msg>> cityInfoList;  // those that were looked at
  Shared<GC_Show_Week_Contribute_Rank_Msg> clubWarRankInfo;
  Shared<GC_Club_Fight_Member_Star_Info_Msg> clubWarFightMemberInfo;
  Shared<GC_Club_Fight_Match_Info_Msg> matches;

  // Of the player's last actions.
  std::vector<Shared<ArenaEmbattleInfo>> myFormation;
  int64_t lastAttackedPlayerKey = 0;
  int32_t watchedStars = 0;  // of the attack that is watched again
};

// The war of two paired clubs, whose members attack each other's cities for stars.
class ClubWarDataCenter {
 public:
  static constexpr int32_t MAX_STAR = 3;
  static constexpr int32_t MAX_MEMBER = 20;

  using Members = std::vector<Shared<ClubFightMemberInfo>>;

  static ClubWarState& State();

  static bool IsOpened();  // also once it is finished, until the next one
  static bool IsFighting();
  static bool IsMyClubInMatch();
  static Deadline StageEnd();
  // Null where there is none.
  static Shared<GC_Club_Fight_City_Info_Msg> GetCityInfo(int64_t playerKey);
  static Shared<ClubFightMemberInfo> GetMemberInfo(int32_t index, bool findInMyClub);
  static bool CheckMembersToReward();  // whether any member has stars to be rewarded for
  static bool KillHeroSort(const Shared<KillHeroInfo>& a, const Shared<KillHeroInfo>& b);  // most kills first

  static void RequireMemberList();  // of both clubs
  static void CreateDebugData();
  static void Attack(const ClubFightMemberInfo& owner);  // his city
  static void WatchAgain(const FightInfo& attack) { State().watchedStars = attack.star; }
  static int32_t StarsOfShownAttack();
  // With which the player's own city is defended.
  static void SaveFormation(std::vector<Shared<ArenaEmbattleInfo>> team);

  static void OnClubWarDataReceived(const Shared<GC_Show_Club_Fight_Info_Msg>& msg);
  static void OnClubWarMemberListReceived(const Shared<GC_Club_Fight_Member_Info_Msg>& msg);
  static void OnCityInfoReceived(const Shared<GC_Club_Fight_City_Info_Msg>& msg);
  static void ReceiveClubWarRankData(const Shared<GC_Show_Week_Contribute_Rank_Msg>& msg);
  static void ReceiveClubStarMemberData(const Shared<GC_Club_Fight_Member_Star_Info_Msg>& msg);
};

}  // namespace game
