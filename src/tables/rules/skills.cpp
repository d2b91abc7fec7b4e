#include "tables/rules/skills.h"

#include "core/split.h"
#include "engine/text.h"
#include "tables/rows/skills.h"

namespace game {

std::vector<int32_t> SkillThresholds(int32_t first_skill) {
  const auto row = SkillUpTemplateVODataCenter::GetTemplateVO(first_skill, false);
  return row ? ReadIds(row->SkillUpLevel, ',') : std::vector<int32_t>();
}

int32_t SkillAtHeroLevel(int32_t first_skill, int32_t hero_level) {
  int32_t skill = 0;
  for (const int32_t threshold : SkillThresholds(first_skill)) {
    if (threshold != 0 && threshold >= hero_level) break;
    if (threshold == 0 || skill == 0) {
      skill = first_skill;
      continue;
    }
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(skill, true);
    if (!row || row->nextLevelSkillId == 0) break;  // more thresholds than levels
    skill = row->nextLevelSkillId;
  }
  return skill == 0 ? first_skill : skill;
}

int32_t SkillOpenLevel(int32_t first_skill) {
  const auto thresholds = SkillThresholds(first_skill);
  return thresholds.empty() ? 0 : thresholds.front() + 1;
}

std::vector<int32_t> ReadIds(std::string_view text, char separator) {
  std::vector<int32_t> ids;
  for (const std::string_view piece : Split(text, separator, EmptyPieces::Dropped)) {
    if (const auto id = ParseNumber<int32_t>(piece)) ids.push_back(*id);
  }
  return ids;
}

}  // namespace game
