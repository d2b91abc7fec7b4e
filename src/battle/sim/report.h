#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "engine/base/shared.h"

namespace game {
struct WarReportActor;
struct WarReportBuff;
struct WarReportHero;
struct WarReportInfo;
struct WarReportMonster;
struct WarReportSkill;
struct WarReportSkillEffect;
struct WarReportUser;
}  // namespace game

namespace game::battle {

// The statistics of one battle, in the records that are sent. Every Get finds its entry or appends it.
class WaveRecord {
 public:
  WaveRecord(int16_t code, int64_t roleKey, int32_t levelId, int32_t waveId);
  ~WaveRecord();

  Shared<WarReportHero> GetHero(int64_t roleKey, int32_t heroId, int64_t heroKey);
  Shared<WarReportMonster> GetMonster(int32_t monsterId);
  Shared<WarReportMonster> GetSummon(int32_t monsterId);
  Shared<WarReportSkill> GetInteractSkill(int32_t skillId);
  // Without a report, returns an entry that belongs to no list.
  Shared<WarReportSkill> GetSkill(const Shared<WarReportActor>& report, int32_t skillId);
  Shared<WarReportSkillEffect> GetSkillEffect(const Shared<WarReportSkill>& skill, int32_t skillEffectId);
  Shared<WarReportBuff> GetBuff(const Shared<WarReportSkill>& skill, int32_t buffId);
  static int16_t GetShortTime(float seconds);  // in 16 bits: tenths of a second

  void CastSkill(bool isDrag, bool isSuccess);
  void ReportLifeTime(WarReportMonster& entry, float seconds);
  // The simulation has no clock: whoever sends the report fills in `realBattleTime`.
  void BattleEnd(float time, int64_t heart, int32_t gold);

  int32_t GetScoreMonsterDead() const;
  int32_t HeroDiedNum() const;
  int32_t SkillNum() const;

  bool isRecording = true;
  int64_t ep = 0;  // the hearts left, or what the mode counts in their place
  int32_t stationedNum = 0, upLvNum = 0, sellHeroNum = 0, goldNum = 0;
  Shared<WarReportInfo> warReportInfo;
  Shared<WarReportUser> warReportUser;
  std::vector<Shared<WarReportHero>> warReportHero;
  std::vector<Shared<WarReportMonster>> warReportHeroCall, warReportMonster;
  std::vector<Shared<WarReportSkill>> warReportInteractSkill;

 private:
  // The sum behind an entry's `ta`, which would overflow its 16 bits.
  struct LifeTimes {
    const WarReportMonster* entry;
    int64_t sum;
  };
  int64_t& LifeTimeSum(const WarReportMonster& entry);
  template <class Entry>
  Shared<Entry> FindOrAdd(std::vector<Shared<Entry>>& list, int32_t Entry::*key, int32_t id);
  Shared<WarReportMonster> FindOrAdd(std::vector<Shared<WarReportMonster>>& list, int32_t id);

  std::vector<LifeTimes> life_times_;
  // Made before the fight, so that the first hit of a kind does not have to.
  std::tuple<std::vector<Shared<WarReportMonster>>, std::vector<Shared<WarReportSkill>>,
             std::vector<Shared<WarReportSkillEffect>>, std::vector<Shared<WarReportBuff>>,
             std::vector<Shared<WarReportHero>>>
      spares_;
};

}  // namespace game::battle
