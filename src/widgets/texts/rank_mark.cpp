/*
 * Shows a ranking place as either a medal or text; each setter also empties the part it doesn't
 * use, so a reused row keeps nothing of its last rank.
 */
#include "widgets/texts/rank_mark.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<RankMark> kRankMarkClass;

void RankMark::SetRank(int64_t rank) {
  constexpr std::string_view kMedals[] = {"marks/medal_1", "marks/medal_2", "marks/medal_3"};
  const bool has_medal = rank >= 1 && rank <= std::ssize(kMedals);
  medal_->SetSprite(has_medal ? kMedals[rank - 1] : "");
  place_->SetText(has_medal ? "" : rank >= 1 ? std::to_string(rank) : "–");
}

void RankMark::SetPlace(std::string_view place) {
  medal_->SetSprite("");
  place_->SetText(place);
}

}  // namespace game
