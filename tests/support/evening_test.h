#pragma once

#include "data/campaign/battle_field_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "protocol/equip.h"
#include "protocol/heronew.h"
#include "protocol/recruit.h"
#include "protocol/task.h"
#include "protocol/war.h"
#include "support/fight_test.h"
#include "tables/rows/campaign.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"

namespace game {

// Somebody who has learned what the guide teaches. He takes each reward as soon as it is there, and spends it
// on draws, levels and gear.
class EveningTest : public FightTest {
 protected:
  EveningTest() : FightTest("newcomer") {
    SkipGuide();
    SignInAgain();
  }

  // Asks for every reward of the tasks and of the campaign: what is not earned yet is refused.
  void Collect() {
    constexpr int32_t kDaily = 1, kWeekly = 2, kAchievements = 3;
    for (const int32_t kind : {kDaily, kWeekly, kAchievements}) TaskCGMessage::CG_OneKeyGetTaskAward(kind);
    for (const BattleStarRewardTemplateVO& row : BattleStarRewardTemplateVODataCenter::All()) {
      List<int32_t> ids;
      ids.push_back(row.ID);
      WarCGMessage::CG_Get_War_Star_Reward(ids);
      const int32_t chest = row.ID % 10;  // of the level, whose id stands before it
      WarCGMessage::CG_War_getReward(row.levelID, chest);
    }
    Settle();
  }

  // As long as a draw is free or can be paid.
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

  // The strongest heroes, each line once, or those with the most stars, who can grow furthest. Half of them
  // shoot, since nobody else hits what flies.
  static HeroList Team(bool by_stars = false) {
    constexpr size_t kSize = 6;
    constexpr int32_t kFirstRangedType = 30;
    int free_for_melee = kSize / 2;
    HeroList heroes = HeroQueries::GetHeroData(/*Camp=*/0, /*includeElite=*/true), team;
    std::ranges::stable_sort(heroes, std::greater(), [=](const auto& hero) {
      return std::pair(by_stars ? hero->heroTmpl->star : 0, hero->heroServerData->fightPower);
    });
    for (const Shared<HeroData>& hero : heroes) {
      const auto is_twin = [&](const auto& other) {
        return other->heroTmpl->baseheroID == hero->heroTmpl->baseheroID;
      };
      if (team.size() == kSize || std::ranges::any_of(team, is_twin)) continue;
      const bool is_melee = hero->heroTmpl->heroType < kFirstRangedType;
      if (!is_melee || free_for_melee-- > 0) team.push_back(hero);
    }
    return team;
  }

  void Dress() {
    for (const Shared<HeroData>& hero : Team()) EquipCGMessage::CG_QuickDress_Equip(hero->Key());
    Settle();
  }

  // Raises the lowest of the team again and again, as far as gold and material last. Returns whether all have
  // grown as far as they can.
  bool Raise(const HeroList& team) {
    const auto is_grown = [](const Shared<HeroData>& hero) {
      const auto limit = heroLimitTemplateVODataCenter::GetTemplateVO(hero->heroTmpl->star, true);
      return hero->heroServerData->lv >= limit->levelLimit;
    };
    for (;;) {
      const Shared<HeroData>& lowest = *std::ranges::min_element(
          team, {}, [&](const auto& hero) { return std::pair(is_grown(hero), hero->heroServerData->lv); });
      if (is_grown(lowest)) return true;
      const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(lowest->heroServerData->lv, true);
      if (OwnedCount(cost->materialType2, cost->materialID2) < cost->material2 ||
          cost->spendMoney > RoleDataCenter::Resources().gold ||
          cost->material > OwnedCount(cost->materialType, cost->materialID))
        return false;
      cost->material2 > 0 ? HeronewCGMessage::CG_UpStep_HeroInfo(lowest->Key())
                          : HeronewCGMessage::CG_LevelUp_HeroInfo(lowest->Key(), 0);
      Settle();
    }
  }

  // Saves the strongest as the team, too. Who follows them grows once they can't.
  void Train() {
    if (Raise(Team())) Raise(Team(/*by_stars=*/true));
    std::vector<int64_t> keys;
    for (const Shared<HeroData>& hero : Team()) keys.push_back(hero->Key());
    CommonFormation::SaveFormation(CommonFormation::BattleFormationTag, keys);
    Settle();
  }

 private:
  bool has_free_draw_ = true;
};

}  // namespace game
