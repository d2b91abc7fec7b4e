#include "data/campaign/battle_field_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_data_center.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "data/system/stamina.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "protocol/equip.h"
#include "protocol/heronew.h"
#include "protocol/recruit.h"
#include "protocol/task.h"
#include "protocol/war.h"
#include "support/fight_test.h"
#include "support/scale.h"
#include "tables/rows/battle_rewards.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::campaign {
namespace {

using Progress = BattleFieldDataCenter;

// Somebody who has learned what the guide teaches. He takes each reward as soon as it is there, and spends it
// on draws, levels and gear.
class FirstEveningTest : public FightTest {
 protected:
  FirstEveningTest() : FightTest("newcomer") {
    SkipGuide();
    SignInAgain();
  }

  // What is not earned yet is refused.
  void Collect() {
    for (const int32_t kind : {1, 2, 3}) TaskCGMessage::CG_OneKeyGetTaskAward(kind);
    for (const BattleStarRewardTemplateVO& row : BattleStarRewardTemplateVODataCenter::All()) {
      List<int32_t> ids;
      ids.push_back(row.ID);
      WarCGMessage::CG_Get_War_Star_Reward(ids);
      WarCGMessage::CG_War_getReward(row.levelID, row.ID % 10);
    }
    Settle();
  }

  void Recruit() {
    constexpr int32_t kSingleDraw = 2;
    const PubFreeTemplateVO& draw = *PubFreeTemplateVODataCenter::GetTemplateVO(kSingleDraw, true);
    for (;;) {
      const bool is_free = std::exchange(has_free_draw_, false),
                 has_ticket = OwnedCount(draw.itmeType, draw.itmeID) > 0;
      if (!is_free && !has_ticket && RoleDataCenter::Resources().diamond < draw.useDiamond) return;
      RecruitCGMessage::CG_Hero_Recruit(kSingleDraw, 1, is_free, !is_free && !has_ticket, 0);
      Settle();
    }
  }

  // Only those who shoot hit what flies.
  static HeroList Team() {
    constexpr size_t kSize = 6;
    int free_for_melee = 3;
    HeroList heroes = HeroDataCenter::GetHeroData(0, true), team;
    std::ranges::stable_sort(heroes, std::greater(),
                             [](const auto& hero) { return hero->heroServerData->fightPower; });
    for (const Shared<HeroData>& hero : heroes) {
      const auto is_twin = [&](const auto& other) {
        return other->heroTmpl->baseheroID == hero->heroTmpl->baseheroID;
      };
      if (team.size() == kSize || std::ranges::any_of(team, is_twin)) continue;
      const bool is_melee = hero->heroTmpl->heroType / 10 <= 2;
      if (!is_melee || free_for_melee-- > 0) team.push_back(hero);
    }
    return team;
  }

  void Train() {
    const HeroList team = Team();
    for (const Shared<HeroData>& hero : team) EquipCGMessage::CG_QuickDress_Equip(hero->Key());
    const auto is_grown = [](const Shared<HeroData>& hero) {
      const auto limit = heroLimitTemplateVODataCenter::GetTemplateVO(hero->heroTmpl->star, true);
      return hero->heroServerData->lv >= limit->levelLimit;
    };
    for (;;) {
      const Shared<HeroData>& lowest = *std::ranges::min_element(
          team, {}, [&](const auto& hero) { return std::pair(is_grown(hero), hero->heroServerData->lv); });
      if (is_grown(lowest)) break;
      const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(lowest->heroServerData->lv, true);
      if (OwnedCount(cost->materialType2, cost->materialID2) < cost->material2 ||
          cost->spendMoney > RoleDataCenter::Resources().gold ||
          cost->material > OwnedCount(cost->materialType, cost->materialID))
        break;
      cost->material2 > 0 ? HeronewCGMessage::CG_UpStep_HeroInfo(lowest->Key())
                          : HeronewCGMessage::CG_LevelUp_HeroInfo(lowest->Key(), 0);
      Settle();
    }
    std::vector<int64_t> keys;
    for (const Shared<HeroData>& hero : team) keys.push_back(hero->Key());
    CommonFormation::SaveFormation(CommonFormation::BattleFormationTag, keys);
    Settle();
  }

  bool Win(int32_t wave) {
    WarCGMessage::CG_War_Start(0, wave, 1);
    Frames(5);
    Settle();
    FinishLoading();
    if (!GameStateManager::Instance().IsInPveBattle()) throw GameError(Join("no stamina for ", wave));
    PlayFight();
    GameStateManager::Instance().StartCityScene();
    Settle();
    FinishLoading();
    return Progress::StarsOf(wave) > 0;
  }

  // The last stage that he may repeat today; a tired team comes back tomorrow.
  void Sweep() {
    constexpr int32_t kFights = 3;
    for (int32_t wave = RoleDataCenter::War().maxTongguanWave; wave >= Progress::kFirstWave; --wave) {
      const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
      if (!row || !EnumCollection::IsNormalWithout(row) || Progress::StarsOf(wave) < Progress::kMaxStars ||
          Progress::GetWaveRemainTimes(row) < kFights ||
          StrengthRaiseDataCenter::Stamina() < kFights * row->powerCast)
        continue;
      WarCGMessage::CG_War_Sweeps(1, wave, kFights);
      return Settle();
    }
    ComeBackAfter(24);
  }

 private:
  bool has_free_draw_ = true;
};

TEST_F(FirstEveningTest, WhatTheStagesEarnIsEnoughForTheNextOnes) {
  constexpr int kAllStages = 30, kMaxDefeats = 5;
  int defeats = 0;
  for (int32_t wave = Progress::kFirstWave, won = 0; won < std::max(3, Runs(kAllStages));) {
    Collect();
    Recruit();
    Train();
    const auto stage = BattleNormalSetVODataCenter::GetTemplateVO(wave, true);
    if (RoleDataCenter::GetLevel() < stage->activeLevel ||
        StrengthRaiseDataCenter::Stamina() < stage->powerCast) {
      Sweep();
    } else if (Win(wave)) {
      wave = stage->nextWaveID;
      ++won;
    } else {
      ASSERT_LE(++defeats, kMaxDefeats) << "at " << wave;
      Sweep();
    }
  }
}

}  // namespace
}  // namespace game::campaign
