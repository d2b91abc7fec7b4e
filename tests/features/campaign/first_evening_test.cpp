/*
 * Plays the campaign from its first stage as a player would, to check that what the stages give is
 * enough to win the next ones. WinAtLast repeats an evening of collecting, recruiting, dressing
 * and training, then fights if allowed and sweeps won stages for more. The test walks along
 * nextWaveID and, in a full run, goes on to the special stages. Progress is read from the data
 * centres, so each request has to be settled before the next decision.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/map_position.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/system/stamina.h"
#include "protocol/war.h"
#include "support/evening_test.h"
#include "support/scale.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::campaign {
namespace {

using Progress = BattleFieldDataCenter;

class FirstEveningTest : public EveningTest {
 protected:
  // The ID is checked first because many waves have no guard at all; isPvp of 0 means that the
  // guard is not yet beaten.
  static bool IsGuarded(int32_t wave) {
    return BattlePvPCheckTemplateVODataCenter::CheckHasID(wave) && Progress::FindWave(wave)->isPvp == 0;
  }
  bool Win(int32_t wave) {
    if (IsGuarded(wave)) {
      WarCGMessage::CG_Pvp_CheckInfo(wave, true, BeginFight({.back = {.scene = SceneStart::City}}));
      Settle();
      LeaveFight();
      FinishLoading();
      // A guard who still stands has won, and the stage behind him cannot be fought.
      if (IsGuarded(wave)) return false;
    }
    FightStage(wave);
    return Progress::StarsOf(wave) > 0;
  }

  // However many evenings of growing it takes.
  void WinAtLast(int32_t wave) {
    constexpr int kMaxDefeats = 12;  // by whoever is unlucky with his first heroes
    const auto stage = BattleNormalSetVODataCenter::GetTemplateVO(wave, true);
    // The loop has no step of its own, as only lost fights count. An evening on which the team may
    // not fight yet adds nothing, so growing may take as long as it needs.
    for (int defeats = 0; defeats <= kMaxDefeats;) {
      Collect();
      Recruit();
      Dress();
      Train();
      const bool may_fight = RoleDataCenter::GetLevel() >= stage->activeLevel &&
                             RoleDataCenter::IsFunctionOpened(FunctionOf(DifficultyOfWave(wave))) &&
                             StrengthRaiseDataCenter::Stamina() >= stage->powerCast;
      if (may_fight && Win(wave)) return;
      // A bool adds 0 or 1, so this counts a defeat exactly when a fight was allowed and not won.
      defeats += may_fight;
      Sweep();
    }
    FAIL() << "at " << wave;
  }

  // Without them his heroes grow no further, and not all stages bring any.
  static bool LacksSeals() {
    // Each hero's next level is compared with the whole stock by itself, so the answer is yes as
    // soon as one of them cannot be paid for.
    return std::ranges::any_of(Team(), [](const Shared<HeroData>& hero) {
      const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(hero->heroServerData->lv, true);
      return cost->material2 > OwnedCount(cost->materialType2, cost->materialID2);
    });
  }
  static bool BringsSeals(int32_t wave) {
    constexpr int32_t kSeals = 1002;
    return BattleSpoilsTemplateVODataCenter::GetTemplateVO(wave, true)->item2ID == kSeals;
  }

  // The last stage that he may repeat today, or the last one with what he lacks; a tired team comes back
  // tomorrow.
  void Sweep() {
    constexpr int32_t kFights = 3, kBySweep = 1;
    const int32_t last = RoleDataCenter::War().maxTongguanWave;
    for (int32_t level = LevelOfWave(Progress::kFirstWave); level <= LevelOfWave(last); ++level)
      WarCGMessage::CG_War_Info(level);  // as its map does: a login tells of the latest alone
    Settle();
    std::vector<int32_t> waves;
    // Going down from the latest wave puts the newest stage first, which makes waves.front() the
    // last one he may repeat.
    for (int32_t wave = last; wave >= Progress::kFirstWave; --wave) {
      // The numbers between two levels have gaps, so a missing row is expected here and skipped.
      const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
      // A stage qualifies with full stars and with fights and stamina left for all 3 sweeps. At a
      // cost of 6, for instance, 18 stamina are needed.
      if (row && EnumCollection::IsNormalFight(row) && Progress::StarsOf(wave) == Progress::kMaxStars &&
          Progress::GetWaveRemainTimes(row) >= kFights &&
          StrengthRaiseDataCenter::Stamina() >= kFights * row->powerCast)
        waves.push_back(wave);
    }
    if (waves.empty()) return ComeBackAfter(24);
    const auto wanted = LacksSeals() ? std::ranges::find_if(waves, BringsSeals) : waves.begin();
    // Seals come first when they are lacking; if no stage in the list brings them, the newest one
    // is swept instead.
    WarCGMessage::CG_War_Sweeps(kBySweep, wanted == waves.end() ? waves.front() : *wanted, kFights);
    Settle();
  }
};

TEST_F(FirstEveningTest, WhatTheStagesEarnIsEnoughForTheNextOnes) {
  constexpr int kAllStages = 30;
  // Even the shortest run plays 3 stages, while Runs sets how many of the 30 a longer one covers.
  const int stages = std::max(3, Runs(kAllStages));
  int32_t wave = Progress::kFirstWave;
  for (int won = 0; won < stages; ++won) {
    // FAIL leaves only WinAtLast, so without this the test would go on to the next stage after a
    // lost one.
    ASSERT_NO_FATAL_FAILURE(WinAtLast(wave));
    wave = BattleNormalSetVODataCenter::GetTemplateVO(wave, true)->nextWaveID;
  }
  // The special stages need the levels that all 30 stages bring, so a shortened run ends here.
  if (stages < kAllStages) return;
  for (const int32_t special : {10151, 10251, 10351, 10161, 10261, 10361})
    ASSERT_NO_FATAL_FAILURE(WinAtLast(special));
  EXPECT_EQ(RoleDataCenter::GetLevel(), 35) << "the last one is won as soon as it opens";
}

}  // namespace
}  // namespace game::campaign
