/*
 * Collects what happens in a battle into report entries and closes the totals at its end. The Get
 * methods search a list for a key and, if it is missing, move a prepared spare into the list, so
 * callers can add to the returned entry directly. Life times pass through ReportLifeTime, which
 * keeps the extremes in the entry and the sum aside. BattleEnd turns the sums into averages and
 * has to come after the last of them.
 */
#include "battle/sim/report.h"

#include "battle/sim/saturate.h"
#include "engine/base/math.h"
#include "protocol/war.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

// Only tops up: with a count of 1 it makes an entry just when the stock is empty.
template <class Entry>
void Fill(std::vector<Shared<Entry>>& spares, size_t count) {
  while (spares.size() < count) spares.push_back(MakeShared<Entry>());
}

}  // namespace

// The key is a pointer to a member, so one search serves entries with different id fields. The
// search is linear.
template <class Entry>
Shared<Entry> WaveRecord::FindOrAdd(std::vector<Shared<Entry>>& list, int32_t Entry::*key, int32_t id) {
  for (const Shared<Entry>& entry : list) {
    if (*entry.*key == id) return entry;
  }
  // The stock is picked by type, so each type of entry may appear just once in the tuple.
  auto& spares = std::get<std::vector<Shared<Entry>>>(spares_);
  Fill(spares, 1);
  Shared<Entry> entry = list.emplace_back(std::move(spares.back()));
  spares.pop_back();
  *entry.*key = id;
  return entry;
}

Shared<WarReportMonster> WaveRecord::FindOrAdd(std::vector<Shared<WarReportMonster>>& list, int32_t id) {
  // If the list is longer afterwards, the entry is new.
  const size_t known = list.size();
  Shared<WarReportMonster> entry = FindOrAdd(list, &WarReportMonster::monsterId, id);
  // Any life is shorter, so the first one becomes the shortest.
  if (list.size() > known) entry->ts = std::numeric_limits<int16_t>::max();
  return entry;
}

WaveRecord::WaveRecord(int16_t code, int64_t roleKey, int32_t levelId, int32_t waveId)
    : warReportInfo(MakeShared<WarReportInfo>()), warReportUser(MakeShared<WarReportUser>()) {
  warReportInfo->warReoprtCode = code;
  warReportInfo->roleUid = roleKey;
  warReportInfo->levelId = levelId;
  warReportInfo->waveId = waveId;
  // The names follow the order of the types in the tuple, not their own meaning.
  auto& [monsters, skills, effects, buffs, heroes] = spares_;
  Fill(monsters, 16);
  Fill(skills, 48);
  Fill(effects, 64);
  Fill(buffs, 48);
  Fill(heroes, 12);
  for (const auto& monster : monsters) monster->reportActor->reportSkillList->reserve(4);
  for (const auto& skill : skills) {
    skill->reportSkillEffectList->reserve(4);
    skill->reportBuffList->reserve(4);
  }
  for (const auto& hero : heroes) hero->reportActor->reportSkillList->reserve(8);
  for (auto* list : {&warReportMonster, &warReportHeroCall}) list->reserve(monsters.size());
  warReportHero.reserve(heroes.size());
  life_times_.reserve(monsters.size());
}

// Defined here, where the record types that the header merely declares are complete.
WaveRecord::~WaveRecord() = default;

// A hero is told apart by three keys together, which FindOrAdd cannot compare, so its steps are
// repeated here.
Shared<WarReportHero> WaveRecord::GetHero(int64_t roleKey, int32_t heroId, int64_t heroKey) {
  for (const Shared<WarReportHero>& hero : warReportHero) {
    if (hero->roleKey == roleKey && hero->heroId == heroId && hero->heroKeyId == heroKey) return hero;
  }
  auto& spares = std::get<std::vector<Shared<WarReportHero>>>(spares_);
  Fill(spares, 1);
  Shared<WarReportHero> hero = warReportHero.emplace_back(std::move(spares.back()));
  spares.pop_back();
  hero->roleKey = roleKey;
  hero->heroId = heroId;
  hero->heroKeyId = heroKey;
  return hero;
}

Shared<WarReportMonster> WaveRecord::GetMonster(int32_t monsterId) {
  return FindOrAdd(warReportMonster, monsterId);
}

Shared<WarReportMonster> WaveRecord::GetSummon(int32_t monsterId) {
  return FindOrAdd(warReportHeroCall, monsterId);
}

Shared<WarReportSkill> WaveRecord::GetInteractSkill(int32_t skillId) {
  return FindOrAdd(warReportInteractSkill, &WarReportSkill::skillId, skillId);
}

Shared<WarReportSkill> WaveRecord::GetSkill(const Shared<WarReportActor>& report, int32_t skillId) {
  // The list dies on return, but the shared entry lives on with the caller, who can write to it
  // without a check.
  std::vector<Shared<WarReportSkill>> unlisted;
  return FindOrAdd(report ? *report->reportSkillList : unlisted, &WarReportSkill::skillId, skillId);
}

Shared<WarReportSkillEffect> WaveRecord::GetSkillEffect(const Shared<WarReportSkill>& skill,
                                                        int32_t skillEffectId) {
  return FindOrAdd(*skill->reportSkillEffectList, &WarReportSkillEffect::skillEffectId, skillEffectId);
}

Shared<WarReportBuff> WaveRecord::GetBuff(const Shared<WarReportSkill>& skill, int32_t buffId) {
  return FindOrAdd(*skill->reportBuffList, &WarReportBuff::buffId, buffId);
}

// 12.5 seconds become 125. The cap comes before the conversion: 4000 seconds would be 40000, too
// much for 16 bits, and become 30000.
int16_t WaveRecord::GetShortTime(float seconds) { return TruncTo<int16_t>(std::min(seconds * 10, 30000.0f)); }

// `dt` and `ds` count the dragged tries and successes, `ct` and `cs` those by a tap.
void WaveRecord::CastSkill(bool isDrag, bool isSuccess) {
  WarReportUser& user = *warReportUser;
  CountUp(isDrag ? user.dt : user.ct);
  // A success is counted on top of its try, so a successful drag raises both `dt` and `ds`.
  if (isSuccess) CountUp(isDrag ? user.ds : user.cs);
}

// The sum is found by the address of the entry. The reference holds only until the next new entry
// is added, since the vector may move.
int64_t& WaveRecord::LifeTimeSum(const WarReportMonster& entry) {
  for (LifeTimes& times : life_times_) {
    if (times.entry == &entry) return times.sum;
  }
  life_times_.push_back({&entry, 0});
  return life_times_.back().sum;
}

// An entry's `tl` is the longest life, `ts` the shortest and `ta` their average.
void WaveRecord::ReportLifeTime(WarReportMonster& entry, float seconds) {
  const int16_t time = GetShortTime(seconds);
  LifeTimeSum(entry) += time;
  entry.tl = std::max(entry.tl, time);
  entry.ts = std::min(entry.ts, time);
}

void WaveRecord::BattleEnd(float time, int64_t heart, int32_t gold) {
  // The first call settles the report; later ones change nothing.
  if (!isRecording) return;
  warReportInfo->battleTime = GetShortTime(time);
  ep = std::max<int64_t>(heart, 0);
  goldNum = gold;
  for (const auto* list : {&warReportHeroCall, &warReportMonster}) {
    for (const Shared<WarReportMonster>& entry : *list) {
      // With no monsters there is nothing to divide by, and `ts` would keep the huge value it
      // started with.
      if (entry->monsterCount == 0) {
        entry->ta = entry->tl = entry->ts = 0;
      } else {
        // A sum of 900 over 4 monsters gives 225, which is 22.5 seconds.
        entry->ta = Saturate<int16_t>(LifeTimeSum(*entry) / entry->monsterCount);
      }
    }
  }
  isRecording = false;
}

int32_t WaveRecord::GetScoreMonsterDead() const {
  int32_t score = 0;
  for (const Shared<WarReportMonster>& entry : warReportMonster) {
    const auto row = StaticDataCenter::GetMonsterTemplate(entry->monsterId);
    // Multiplied in 64 bits, so the product cannot overflow before it is added. Summons are in
    // another list and do not count.
    if (row && row->score > 0) CountUp(score, int64_t{row->score} * entry->reportActor->dieCount);
  }
  return score;
}

int32_t WaveRecord::HeroDiedNum() const {
  int32_t died = 0;
  for (const Shared<WarReportHero>& hero : warReportHero) died += hero->reportActor->dieCount;
  return died;
}

// Counts tries, failed ones included.
int32_t WaveRecord::SkillNum() const { return warReportUser->dt + warReportUser->ct; }

}  // namespace game::battle
