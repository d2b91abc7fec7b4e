/*
 * Shows a rank as a number, with a medal and a matching text colour for the first three.
 */
#include "ui/widgets/texts/rank_mark.h"

#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"

namespace game {

static const ComponentClass<RankMark> kRankMarkClass("RankMark");

void RankMark::SetRank(int64_t rank) {
  constexpr std::pair<std::string_view, Color> kMedals[] = {{"ui/round_gold", palette::kText},
                                                            {"ui/round_blue", palette::kOnDark},
                                                            {"ui/round_red", palette::kOnDark}};
  // Guards the index rank - 1: rank 3 reads the last entry, while 0 and 4 read none and take the
  // plain look.
  const bool has_medal = rank >= 1 && rank <= std::ssize(kMedals);
  medal_->SetSprite(has_medal ? kMedals[rank - 1].first : "");
  place_->SetColor(has_medal ? kMedals[rank - 1].second : palette::kText);
  place_->SetText(rank >= 1 ? std::to_string(rank) : "–");
}

}  // namespace game
