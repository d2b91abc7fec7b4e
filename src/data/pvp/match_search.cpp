/*
 * Ties a match request to the fight it should lead to, and keeps the kind of a found match until
 * that request ends.
 */
#include "data/pvp/match_search.h"

#include <utility>

#include "core/lifetime.h"
#include "enums/modes.h"

namespace game {

static PerLogin<EmPVPType> found_match;  // until its request ends

void MatchSearch::Ask(Fight fight, const std::function<void(RequestEnded)>& send,
                      std::function<void()> failed) {
  // Read before the fight is moved away.
  kind_ = fight.pvpType;
  if (asking_) return PrepareFight(std::move(fight));
  const RequestEnded begun = BeginFight(std::move(fight)), asked = asking_.Begin(0, std::move(failed));
  send([begun, asked](const RequestEnd& end) {
    *found_match = EmPVPType::None;
    begun(end);
    asked(end);
  });
}

void MatchSearch::End(bool found) {
  asking_.End();
  if (found) *found_match = kind_;
}

bool MatchSearch::DropsFights() {
  const Fight& fight = CurrentFight();
  // No found match means nothing to drop; otherwise a fight of another kind or a report has taken
  // its place.
  return *found_match != EmPVPType::None && (fight.pvpType != *found_match || fight.IsReport());
}

}  // namespace game
