/*
 * Answers questions of rule from the land's tables and keeps no state: where the road leads, what
 * an event offers, who wins a game of hands, what a reset costs and how strong a hero is. Where a
 * row is missing, the answer is empty or zero.
 */
#include "features/mystery_land/land_rules.h"

#include <algorithm>

#include "core/split.h"
#include "data/heroes/hero_queries.h"
#include "data/missing_rows.h"
#include "engine/text.h"
#include "enums/items.h"
#include "tables/rows/heroes.h"
#include "tables/rows/mystery_land.h"

// The mystery land: a hero walks along a road by dice, and meets events on which the player decides.
namespace game::mystery_land {
namespace {

constexpr int32_t kHandGame = 1;  // an eventType

}  // namespace

std::vector<int32_t> WaysFrom(int32_t point) {
  std::vector<int32_t> ways;
  const auto row = RowLoggedOnce<MysteryLandPathTemplateVO>(point);
  // "3|7" gives 3 and 7; a piece that is no number above 0 is skipped, and a missing row reads
  // like the end of the road.
  for (const auto next : Split(row ? row->nextPointId : "", '|', EmptyPieces::Dropped)) {
    if (const int32_t id = ParseNumber<int32_t>(next).value_or(0); id > 0) ways.push_back(id);
  }
  return ways;
}

int32_t FlagPointOf(int32_t branch) {
  const auto ways = WaysFrom(branch);
  // If branch 7 leads only to 8, its flag stands on 8; a branch that ends or forks at once keeps
  // the flag on itself.
  return ways.size() == 1 ? ways.front() : branch;
}

bool IsHandGame(const MysteryLandEventTemplateVO& event) { return event.eventType == kHandGame; }

// Only empty choices at the end fall away, and the first stays in any case. An empty one in the
// middle keeps its place, so that positions still match the numbers that ClosingWords takes.
std::vector<Choice> ChoicesOf(const MysteryLandEventTemplateVO& event) {
  std::vector<Choice> choices = {{event.behaviorDesc_1, {event.costType1, event.costID1, event.costNum1}},
                                 {event.behaviorDesc_2, {event.costType2, event.costID2, event.costNum2}},
                                 {event.behaviorDesc_3, {event.costType3, event.costID3, event.costNum3}},
                                 {event.behaviorDesc_4, {event.costType4, event.costID4, event.costNum4}}};
  if (IsHandGame(event)) {
    // The game's price stands with the third choice, so it is copied before resize drops that one.
    choices[1].price = choices[2].price;  // of the game itself
    choices.resize(2);
  }
  while (choices.size() > 1 && choices.back().text.empty()) choices.pop_back();
  return choices;
}

std::string_view ClosingWords(const MysteryLandEventTemplateVO& event, int32_t choice) {
  const std::string_view words[] = {event.endDesc1, event.endDesc2, event.endDesc3, event.endDesc4};
  return choice >= 1 && choice <= std::ssize(words) ? words[choice - 1] : "";
}

Hand HandOf(int32_t code) {
  switch (code) {
    case kStone: return Hand::ROCK;
    case kScissors: return Hand::SCISSORS;
    default: return Hand::PAPER;
  }
}

// In the order of their codes each hand beats the next one, and the last the first.
HandResult ResultOf(int32_t own, int32_t other) {
  // Stone 2 against scissors 3 gives (3 - 2 + 3) % 3 = 1 and wins. Paper 4 against stone 2 gives
  // (2 - 4 + 3) % 3 = 1 as well; without the added 3 it would be -2.
  if (own == other) return HandResult::Drawn;
  return (other - own + 3) % 3 == 1 ? HandResult::Won : HandResult::Lost;
}

Cost PriceOfReset(int32_t resets) {
  const auto rows = MysteryLandBuyTemplateVODataCenter::All();
  if (rows.empty()) return {};
  // With no resets so far, row 1 sets the price; past the table's end the last row's price stays
  // in force.
  const auto row = std::ranges::find(rows, resets + 1, &MysteryLandBuyTemplateVO::ID);
  return {EItemType::Diamond, 0, (row == rows.end() ? rows.back() : *row).price};
}

int32_t StrengthOf(int64_t heroKey) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  const auto row =
      hero && hero->heroTmpl ? RowLoggedOnce<MysteryLandHeroTemplateVO>(hero->heroTmpl->star) : nullptr;
  return row ? row->lifeNum : 0;
}

}  // namespace game::mystery_land
