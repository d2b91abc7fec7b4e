#pragma once

#include <cstdint>
#include <vector>

#include "data/happy_go/happy_go.h"
#include "data/items/cost.h"

namespace game {
struct MysteryLandEventTemplateVO;
}

// The mystery land: a hero walks along a road by dice, and meets somebody or finds something at many points.
namespace game::mystery_land {

// Where the road goes on from a point: nowhere at its end, to the left and to the right at a fork.
std::vector<int32_t> WaysFrom(int32_t point);
// Where the flag of a branch stands: one point beyond its first, clear of the fork.
int32_t FlagPointOf(int32_t branch);

struct Choice {
  std::string_view text;
  Cost price;  // none: of no kind
};
std::vector<Choice> ChoicesOf(const MysteryLandEventTemplateVO& event);
// The words after a choice, counted from 1; after a game of hands, after its outcome.
std::string_view ClosingWords(const MysteryLandEventTemplateVO& event, int32_t choice);

bool IsHandGame(const MysteryLandEventTemplateVO& event);
constexpr int32_t kHandGameChoice = 2;  // of such an event

constexpr int32_t kStone = 2, kScissors = 3, kPaper = 4;  // as messages count the hands
using Hand = OperationHappyGoMorraDataCenter::MorraType;
Hand HandOf(int32_t code);
enum class HandResult { Won = 2, Lost = 3, Drawn = 4 };  // as its closing words are counted
HandResult ResultOf(int32_t own, int32_t other);

// What starting anew costs after so many resets.
Cost PriceOfReset(int32_t resets);
int32_t StrengthOf(int64_t heroKey);  // with which a hero sets out on the road

}  // namespace game::mystery_land
