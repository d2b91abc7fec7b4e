#pragma once

#include "tables/table.h"
#include "widgets/items/reward_list.h"

namespace game {

// What the places of a ranking bring, where a table tells it by the first and the last place of each row.
//
//   rewards->Show(PlaceRewards<&RankingTemplateVO::topLimit, &RankingTemplateVO::lowerLimit>());
template <auto kFirst, auto kLast>
std::vector<RewardLine> PlaceRewards() {
  std::vector<RewardLine> lines;
  // A call with a column, whose type names the table's row.
  [&]<class Row, class Cell>(Cell Row::*) {
    for (const Row& row : DataCenter<Row>::All())
      lines.push_back(RewardLine::ForPlaces(row.*kFirst, row.*kLast, row.rewards()));
  }(kFirst);
  return lines;
}

}  // namespace game
