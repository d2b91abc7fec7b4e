/*
 * Reads lists of numbers from text and finds the skill that a hero's level has reached. ForEachId
 * does the splitting for all of them; ForEachThreshold feeds it the SkillUpLevel text of a first
 * skill. A visitor returns false to stop early, as SkillAtHeroLevel and FirstId do.
 */
#include "tables/rules/skills.h"

#include "engine/text.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

// Until `visit` returns false. Allocates nothing, since heroes are sent and raised in the middle of a fight.
template <class Visit>
void ForEachId(std::string_view text, char separator, Visit visit) {
  while (!text.empty()) {
    const std::string_view piece = text.substr(0, text.find(separator));
    // The last piece has no separator behind it, hence the min.
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    // Empty pieces and those that are no number are skipped: "3,,5" visits 3 and 5.
    const auto id = piece.empty() ? std::nullopt : ParseNumber<int32_t>(piece);
    if (id && !visit(*id)) return;
  }
}

template <class Visit>
void ForEachThreshold(int32_t first_skill, Visit visit) {
  const auto row = SkillUpTemplateVODataCenter::GetTemplateVO(first_skill, false);
  if (row) ForEachId(row->SkillUpLevel, ',', visit);
}

}  // namespace

std::vector<int32_t> SkillThresholds(int32_t first_skill) {
  std::vector<int32_t> thresholds;
  ForEachThreshold(first_skill, [&](int32_t threshold) {
    thresholds.push_back(threshold);
    return true;
  });
  return thresholds;
}

int32_t SkillAtHeroLevel(int32_t first_skill, int32_t hero_level) {
  int32_t skill = 0;
  ForEachThreshold(first_skill, [&](int32_t threshold) {
    // A threshold must be exceeded, not just met, and the first one larger ends the walk, so they
    // must ascend.
    if (threshold != 0 && threshold >= hero_level) return false;
    // The first threshold stands for the first skill itself; later ones move on by one skill each.
    // With "0,10,20", level 15 gives the second skill.
    if (threshold == 0 || skill == 0) {
      skill = first_skill;
      return true;
    }
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(skill, true);
    if (!row || row->nextLevelSkillId == 0) return false;  // more thresholds than levels
    skill = row->nextLevelSkillId;
    return true;
  });
  return skill == 0 ? first_skill : skill;
}

int32_t SkillOpenLevel(int32_t first_skill) {
  const auto thresholds = SkillThresholds(first_skill);
  // One above the threshold, matching the strict comparison in SkillAtHeroLevel.
  return thresholds.empty() ? 0 : thresholds.front() + 1;
}

std::vector<int32_t> ReadIds(std::string_view text, char separator) {
  std::vector<int32_t> ids;
  ForEachId(text, separator, [&](int32_t id) {
    ids.push_back(id);
    return true;
  });
  return ids;
}

int32_t FirstId(std::string_view text, char separator) {
  int32_t first = 0;
  ForEachId(text, separator, [&](int32_t id) {
    first = id;
    return false;
  });
  return first;
}

}  // namespace game
