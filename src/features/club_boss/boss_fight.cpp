/*
 * Answers how the club stands with a boss, and leads from the choice of a team into the fight. All
 * of it rests on the boss info from the server, read afresh through Known() and null until it has
 * come. MayFight holds the conditions for a fight, and TellWhyNot goes through them again to pick
 * one message, so a new condition concerns both.
 */
#include "features/club_boss/boss_fight.h"

#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/formation/common_formation.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "enums/battle.h"
#include "features/formation/public/formation.h"
#include "protocol/clubboss.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/club.h"
#include "tables/rows/club_boss.h"
#include "tables/static_data_center.h"

namespace game::club_boss {
namespace {

Shared<GC_Get_Club_BossInfo_Msg> Known() { return ClubBossDataCenter::State().clubBossInfo; }

// The order matters: first the info, which the rest reads, then the step, so that the later
// messages speak of the present boss only. Whatever remains while fights are left is told as a
// dead boss.
void TellWhyNot(int32_t step) {
  if (!Known()) return Toast("ClubBossMainPanel_noClubBossInfo");
  const int32_t now = Known()->nowBarrierId;
  if (step > now) return Toast("club_boss_unlock");
  if (step < now) return Toast("ClubBoss_Killed");
  if (TellIfNoneIsLeft()) return;
  Toast(Known()->surplustimes < 1 ? "ClubBossMainPanel_noFightTimes" : "ClubBossMainPanel_bossDied");
}

}  // namespace

Shared<ClubBossBean> BossAt(int32_t step) {
  if (!Known()) return nullptr;
  return FirstWhere(ItemsOf(Known()->clubBossBeanList),
                    [step](const auto& boss) { return boss->barrierId == step; });
}

int32_t ClubLevelFor(int32_t step) {
  auto level = ClubTemplateVODataCenter::GetTemplateVO(ClubDataCenter::ClubLevel(), false);
  const auto own = level;
  // Climbs one club level at a time. With bossMaxFloor 10, 12 and 15 at levels 3, 4 and 5, a club
  // of level 3 gets 5 for step 14. Running out of rows gives 0.
  while (level && level->bossMaxFloor < step)
    level = ClubTemplateVODataCenter::GetTemplateVO(level->clubLevel + 1, false);
  return level == own || !level ? 0 : level->clubLevel;
}

bool IsBeyondClub(int32_t step) {
  const auto own = ClubTemplateVODataCenter::GetTemplateVO(ClubDataCenter::ClubLevel(), false);
  return own && step > own->bossMaxFloor;
}

bool TellIfNoneIsLeft() {
  const int32_t now = Known()->nowBarrierId;
  const auto boss = BossAt(now);
  const bool is_last = !clubBossTemplateVODataCenter::GetTemplateVO(now + 1, false);
  const bool all_beaten = is_last && boss && boss->hp < 1;
  if (!all_beaten && !IsBeyondClub(now)) return false;
  // ClubLevelFor also gives 0 when no club level allows the step, and the player then gets the
  // same message as when all are beaten.
  const int32_t level = all_beaten ? 0 : ClubLevelFor(now);
  level > 0 ? Toast("ClubBossLvOpenCondition", level) : Toast("ClubBoss_AllBeaten");
  return true;
}

std::string FightsLeft() {
  const int32_t left = Known() ? Known()->surplustimes : 0;
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
  return vip ? Join(left, "/", vip->bossFightTimes) : Join(left);
}

bool MayFight(int32_t step) {
  // The test of boss must stay first: a boss is found only with the info there, so it guards each
  // later use of Known().
  const auto boss = BossAt(step);
  return boss && step == Known()->nowBarrierId && boss->hp > 0 && Known()->surplustimes > 0 &&
         Deadline(Known()->bossReliveTime).Passed() && !IsBeyondClub(step);
}

void FightBoss(int32_t step, WayBack back) {
  if (!MayFight(step)) return TellWhyNot(step);
  const auto boss = BossAt(step);
  // Its heroes stay unknown until the fight.
  const auto opponent = MakeShared<MineralMaster>();
  opponent->roleId = boss->clubBossBattle->roleId;
  opponent->roleName = TextOf(boss->clubBossBattle->roleName);
  opponent->image = boss->clubBossBattle->image;
  // Runs when the team is saved, so it reads the info again and fights the boss present then,
  // which needn't be step. back is copied, as the lambda can outlive this call.
  const auto fight = [back] {
    if (!Known()) return;  // he may have lost his club meanwhile
    ClubbossCGMessage::CG_ClubBoss_battle(
        Known()->nowBarrierId, CommonFormation::GetFormation(CommonFormation::ClubBossFormationTag), true,
        BeginFight({.type = BattleType::CLUBBOSS_BATTLE, .back = back}));
  };
  formation::Open({.tag = std::string(CommonFormation::ClubBossFormationTag),
                   .onSaved = fight,
                   .opponent = opponent,
                   .closeAfterSave = false});
}

}  // namespace game::club_boss
