/*
 * Chooses the advice shown after a defeat and remembers, per server and role, what has happened on
 * each wave. CountDefeat raises the stored count, which the caller hands to FailurePages; that
 * puts the ways to grow first and adds either one rule's tip or a random draw. The memory lies in
 * the preferences, so both calls change stored state.
 */
#include "features/results/failure_pages.h"

#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "engine/base/random.h"
#include "engine/preferences.h"
#include "enums/battle.h"
#include "tables/by_column.h"
#include "tables/rows/results.h"

// The advice after a defeat.
namespace game::results {
namespace {

// Server and role are part of the key, so characters on one device do not share counts. Changing a
// tag or the layout of the key loses what players have stored.
std::string KeyOf(std::string_view tag, int32_t id) {
  return Join(RolePort::Get().ServerId(), "_", RoleDataCenter::Info().roleKey, "_", tag, id);
}

// A rule that has spoken on a wave is silent there from then on.
Ptr<const BattlefailureTemplateVO> TipOfRule(const RandomTemplateVO& rule, int32_t waveID, int32_t defeats) {
  constexpr int32_t kFirstOnWave = 1, kSoManyDefeats = 2;
  const std::string key = KeyOf(Join("PveLoseComplate", rule.typeId), waveID);
  const bool fires = (rule.typeId == kFirstOnWave && waveID == rule.argument && defeats == 1) ||
                     (rule.typeId == kSoManyDefeats && defeats == rule.argument);
  if (!fires || Preferences::Current().GetInt(key, 0) == 1) return nullptr;
  const auto tip = BattlefailureTemplateVODataCenter::GetTemplateVO(rule.battlefailureId, true);
  // Marked only once a tip was found; otherwise a missing row would silence the rule without a
  // word shown.
  if (tip) Preferences::Current().SetInt(key, 1);
  return tip;
}

void AddRandomTips(std::vector<FailureInfo>& pages, const RandomTemplateVO& rule, Random& random) {
  std::vector<const BattlefailureTemplateVO*> tips;
  for (const BattlefailureTemplateVO& row : BattlefailureTemplateVODataCenter::All()) {
    if (row.Type != FailureInfo::kThreeWays && row.battleType == 0) tips.push_back(&row);
  }
  // The upper bound of Int is exclusive, hence the + 1: limits of 1 and 3 give one to three tips.
  // If the maximum is below the minimum, the count is the minimum.
  int32_t count = random.Int(rule.randomLimit, std::max(rule.randomMax, rule.randomLimit) + 1);
  for (; count > 0 && !tips.empty(); --count) {
    const auto tip = tips.begin() + random.Int(0, static_cast<int32_t>(tips.size()));
    pages.push_back({(*tip)->Type, {*tip}});
    // Removed so that no tip is drawn twice, and only after the push, since erasing invalidates
    // the iterator.
    tips.erase(tip);
  }
}

}  // namespace

// Each call adds one, so call it once per defeat and pass the result on.
int32_t CountDefeat(int32_t waveID) {
  const std::string key = KeyOf("PveLoseTip", waveID);
  const int32_t defeats = Preferences::Current().GetInt(key, 0) + 1;
  Preferences::Current().SetInt(key, defeats);
  return defeats;
}

FailureInfo WaysToGrow(BattleType type) {
  // The nightmare trials have no advice of their own.
  if (type == BattleType::NEWNIGHTMARE_BATTLE) type = BattleType::NORMAL_BATTLE;
  // Falls back in steps: the three-way rows of this battle type, then its first row of any kind,
  // then an empty FailureInfo.
  const auto rows = AllBy<&BattlefailureTemplateVO::Type, &BattlefailureTemplateVO::battleType>(
      FailureInfo::kThreeWays, static_cast<int32_t>(type));
  if (!rows.empty()) return {.failureList = {rows.begin(), rows.end()}};
  const auto tip = FirstBy<&BattlefailureTemplateVO::battleType>(static_cast<int32_t>(type));
  return tip ? FailureInfo{tip->Type, {tip.Get()}} : FailureInfo();
}

std::vector<FailureInfo> FailurePages(BattleType type, int32_t waveID, int32_t defeats, Random& random) {
  std::vector<FailureInfo> pages = {WaysToGrow(type)};
  std::vector<const RandomTemplateVO*> pool;
  // The first conditional rule that fires ends the search and discards the pool, even if
  // unconditional rules came before it. Conditional rules that stay silent never enter the draw.
  for (const RandomTemplateVO& rule : RandomTemplateVODataCenter::All()) {
    constexpr int32_t kHasCondition = 1;
    if (rule.judge != kHasCondition) {
      pool.push_back(&rule);
    } else if (const auto tip = TipOfRule(rule, waveID, defeats)) {
      pages.push_back({tip->Type, {tip.Get()}});
      return pages;
    }
  }
  if (!pool.empty()) AddRandomTips(pages, *pool[random.Int(0, static_cast<int32_t>(pool.size()))], random);
  return pages;
}

}  // namespace game::results
