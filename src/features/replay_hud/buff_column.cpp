/*
 * Keeps a hero's buffs in order of arrival and hides the oldest visible one when the column is
 * full.
 */
#include "features/replay_hud/buff_column.h"

#include <algorithm>

#include "tables/rows/skills.h"

// The list of a hero's buffs beside a replayed fight.
namespace game::replay_hud {

void BuffColumn::Add(const SkillBuffTemplateVO& buff, int32_t stated) {
  if (buff.iconId < 1) return;
  const auto first = std::ranges::find(entries_, false, &Entry::hidden);
  // Hidden entries stay in the list, so Update and Remove still find them.
  if (std::distance(first, entries_.end()) >= kFull) first->hidden = true;
  entries_.push_back({buff.buffId, buff.iconId, stated > 0 ? stated : buff.startTime});
}

void BuffColumn::Update(int32_t id, int32_t stated) {
  for (Entry& entry : entries_) {
    // Without a stated number one round passes: 3 becomes 2.
    if (entry.id == id) entry.rounds = stated > 0 ? stated : entry.rounds - 1;
  }
}

void BuffColumn::Remove(int32_t id) {
  const auto found = std::ranges::find(entries_, id, &Entry::id);
  if (found != entries_.end()) entries_.erase(found);
}

}  // namespace game::replay_hud
