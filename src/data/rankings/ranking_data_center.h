#pragma once

#include <cstdint>

#include "protocol/rank.h"

namespace game {

// The `rankType` of the ranking messages.
enum class ERankingType : int32_t {
  None = 0,
  LevelRanking = 2,
  TowerRanking = 6,
  WorldBossRanking = 7,
  TowerStarRanking = 11,
  PvpLowRanking = 12,
  PvpMiddleRanking = 13,
  PvpAdvanceRanking = 14,
  CompetitionRanking = 15,
  ArmyBossRanking = 16,
  PveStarsLowRanking = 17,
  PveStarsMiddleRanking = 18,
  PveStarsAdvanceRanking = 19,
  FightPowerLowRanking = 20,
  FightPowerMiddleRanking = 21,
  FightPowerAdvanceRanking = 22,
  HeroFightLowRanking = 23,
  HeroFightMiddleRanking = 24,
  HeroFightAdvanceRanking = 25,
  EquipLowRanking = 26,
  EquipMiddleRanking = 27,
  EquipAdvanceRanking = 28,
  OrnamentLowRanking = 29,
  OrnamentMiddleRanking = 30,
  OrnamentAdvanceRanking = 31,
  PowerRanking = 32,
  EliteCopyRanking = 33,
  ArenaNewRanking = 34,
  HeroCampRanking_1 = 35,
  HeroCampRanking_2 = 36,
  HeroCampRanking_3 = 37,
  ClimbTowerRanking = 38,
  DoubleTowerRanking = 43,
  ClubRanking = 99,
  FbRanking = 102,
};

struct RankingState {
  Shared<GC_Self_Rank_Msg> rankingSelfData;
  Shared<GC_Show_Rank_Msg> rankingList;
};

// The last ranking of each kind.
class RankingDataCenter {
 public:
  static RankingState& State();
  static int32_t selfPvpRank();  // the last own rank in an arena ranking, by which the reward shop sells

  static void OnPanelOpened();  // forgets the rankings, so that the screen waits for fresh ones
  static void OnCommonRankListReceived(const Shared<GC_Show_Rank_Msg>& msg);
  static void OnCommonSelfRankDataReceived(const Shared<GC_Self_Rank_Msg>& msg);
  static void OnHeroRankListReceived(const Shared<GC_HeroShow_Rank_Msg>& msg);
  static void OnEquipOrnamentListReceived(const Shared<GC_EquipOrnamentsShow_Rank_Msg>& msg);
};

}  // namespace game
