#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/base/value.h"

namespace game {
struct timeLimitedTemplateVO;
}

// Which function buttons are shown, and where. Nothing here changes any state.
namespace game::city {

// The recruiting races are no functions, but have buttons with such numbers while they run.
constexpr int32_t kRecruitRace = 30006, kNewRecruitRace = 30007;

// The entries behind the button of what runs for a limited time only.
bool IsTimedEntryOpen(const timeLimitedTemplateVO& row);
std::vector<Ptr<const timeLimitedTemplateVO>> TimedEntries(bool trialIsLit);

// Whether the function's button is offered at all; the scripts decide for ids that the client does not know.
bool IsButtonEnabled(int32_t functionID, const Value& button);
// The player has reached the level from which the function's button may appear.
bool IsShowLevelReached(int32_t functionID);

// From which corner a group's buttons fill their rows.
enum EmFuncionBtnArrangeMethod {
  LeftRightAndTopBottom,
  LeftRightAndBottomTop,
  RightLeftAndTopBottom,
  RightLeftAndBottomTop
};

struct Arrangement {
  int method = LeftRightAndTopBottom;
  Vec2 start, size, gap;
  std::span<const int> rows;  // places in each row; the last count repeats, and none means one row
};
Vec2 PlaceOf(const Arrangement& arrangement, int index);  // the centre

}  // namespace game::city
