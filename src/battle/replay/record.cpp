/*
 * Turns the server's beans into a FightRecord. The teams are read first, because duels, helpers
 * and buff changes are checked against their sizes. Positions count from 1 in the beans and from 0
 * in the record. A helper or buff change with a position outside the line-up is dropped, while a
 * duel with such a position ends the record.
 */
#include "battle/replay/record.h"

#include "engine/base/log.h"
#include "protocol/pvp.h"

namespace game::replay {
namespace {

HeroEntry ReadHero(const Shared<HeroBean>& bean) {
  // A missing bean still yields an entry, so that the heroes after it keep their positions.
  if (!bean) return {};
  return {.heroKey = bean->heroKey,
          .fightCap = bean->fightCap,
          .baseHp = bean->baseHp,
          .heroId = bean->heroId,
          .traitLv = bean->traitLv,
          .skinId = bean->skinId,
          .sceneSkillId = bean->sceneSkillId};
}

Round ReadRound(const PVPRoundInfo& info, const Sides<std::vector<HeroEntry>>& teams) {
  Round round = {.attackType = info.attackType, .number = info.round, .skillId = info.skillId};
  round.acting = round.Is(IS_DEFEND_ROUND) ? Side::Right : Side::Left;
  // A count of 0 or less becomes one attack.
  round.attackCount = std::max<int32_t>(info.attackCount, 1);
  // A position of 3 in a team of five gives helper 2; 0 or 6 gives none.
  if (info.attackHeroIndex > 0 && info.attackHeroIndex <= teams[round.acting].size()) {
    round.helper = info.attackHeroIndex - 1;
  }
  // The "my" values belong to whoever acts, not to a fixed side: in an IS_DEFEND_ROUND they go to
  // the right side and the "enemy" values to the left.
  round.outcomes[round.acting] = {.mp = info.mymp,
                                  .damage = info.myDamagehp,
                                  .cure = info.myCurehp,
                                  .shieldDamage = info.myShield,
                                  .maxHp = info.mymaxhp,
                                  .hp = info.myhp};
  round.outcomes[Other(round.acting)] = {.mp = info.enemymp,
                                         .damage = info.enemyDamagehp,
                                         .cure = info.enemyCurehp,
                                         .shieldDamage = info.enemyShield,
                                         .maxHp = info.enemymaxhp,
                                         .hp = info.enemyhp};
  if (!info.buffList) return round;
  for (const Shared<PVPBuffInfo>& buff : *info.buffList) {
    if (!buff) continue;
    const Place place = {buff->isMe != 0 ? Side::Right : Side::Left, buff->heroIndex - 1};
    // Bookkeeping indexes the team with this place unchecked, so it has to be in range here. A
    // heroIndex of 0 would become -1, which is also kPet.
    if (place.index < 0 || place.index >= std::ssize(teams[place.side])) continue;
    round.buffs.push_back(
        {BuffChange::Kind{buff->type}, place, buff->buffId, buff->stackCount, buff->tempValue});
  }
  return round;
}

std::optional<Duel> ReadDuel(const PVPBattleInfo& info, const Sides<std::vector<HeroEntry>>& teams) {
  Duel duel = {.heroes = {info.heroIndex - 1, info.enemyHeroIndex - 1}};
  constexpr int32_t kLeftWins = 0, kRightWins = 1;
  // Any value but these two leaves the winner empty, which means that both fall.
  if (info.win == kLeftWins) duel.winner = Side::Left;
  if (info.win == kRightWins) duel.winner = Side::Right;
  for (const Side side : kBothSides) {
    if (duel.heroes[side] < 0 || duel.heroes[side] >= std::ssize(teams[side])) return std::nullopt;
  }
  if (info.roundInfoList) {
    for (const Shared<PVPRoundInfo>& round : *info.roundInfoList) {
      if (round) duel.rounds.push_back(ReadRound(*round, teams));
    }
  }
  // Null rounds were passed over above, so a list of nothing but nulls counts as empty too.
  return duel.rounds.empty() ? std::nullopt : std::optional(std::move(duel));
}

}  // namespace

FightRecord ReadRecord(const Sides<std::span<const Shared<HeroBean>>>& teams,
                       std::span<const Shared<PVPBattleInfo>> duels, const Sides<int32_t>& pets) {
  FightRecord record = {.pets = pets};
  for (const Side side : kBothSides) {
    for (const Shared<HeroBean>& bean : teams[side]) record.teams[side].push_back(ReadHero(bean));
  }
  for (const Shared<PVPBattleInfo>& info : duels) {
    std::optional<Duel> duel = info ? ReadDuel(*info, record.teams) : std::nullopt;
    // The record stops here instead of passing over the duel, so no later duel is played without
    // the one before it. If the third of five fails, two remain and the log names duel 2.
    if (!duel) {
      LogInfo("the fight record breaks off at duel ", record.duels.size());
      break;
    }
    record.duels.push_back(std::move(*duel));
  }
  return record;
}

}  // namespace game::replay
