#include "data/campaign/battle_field_data_center.h"
#include "data/role/role_data_center.h"
#include "data/system/stamina.h"
#include "protocol/war.h"
#include "support/evening_test.h"
#include "support/scale.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::campaign {
namespace {

using Progress = BattleFieldDataCenter;

class FirstEveningTest : public EveningTest {
 protected:
  bool Win(int32_t wave) {
    FightStage(wave);
    return Progress::StarsOf(wave) > 0;
  }

  // The last stage that he may repeat today; a tired team comes back tomorrow.
  void Sweep() {
    constexpr int32_t kFights = 3, kBySweep = 1;
    const int32_t last = RoleDataCenter::War().maxTongguanWave;
    for (int32_t level = LevelOfWave(Progress::kFirstWave); level <= LevelOfWave(last); ++level)
      WarCGMessage::CG_War_Info(level);  // as its map does: a login tells of the latest alone
    Settle();
    for (int32_t wave = last; wave >= Progress::kFirstWave; --wave) {
      const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
      if (!row || !EnumCollection::IsNormalFight(row) || Progress::StarsOf(wave) < Progress::kMaxStars ||
          Progress::GetWaveRemainTimes(row) < kFights ||
          StrengthRaiseDataCenter::Stamina() < kFights * row->powerCast)
        continue;
      WarCGMessage::CG_War_Sweeps(kBySweep, wave, kFights);
      return Settle();
    }
    ComeBackAfter(24);
  }
};

TEST_F(FirstEveningTest, WhatTheStagesEarnIsEnoughForTheNextOnes) {
  constexpr int kAllStages = 30, kMaxDefeats = 12;  // by whoever is unlucky with his first heroes
  int defeats = 0;                                  // at one stage
  for (int32_t wave = Progress::kFirstWave, won = 0; won < std::max(3, Runs(kAllStages));) {
    Collect();
    Recruit();
    Dress();
    Train();
    const auto stage = BattleNormalSetVODataCenter::GetTemplateVO(wave, true);
    if (RoleDataCenter::GetLevel() < stage->activeLevel ||
        StrengthRaiseDataCenter::Stamina() < stage->powerCast) {
      Sweep();
    } else if (Win(wave)) {
      wave = stage->nextWaveID;
      ++won;
      defeats = 0;
    } else {
      ASSERT_LE(++defeats, kMaxDefeats) << "at " << wave;
      Sweep();
    }
  }
}

}  // namespace
}  // namespace game::campaign
