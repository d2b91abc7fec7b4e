#pragma once

#include <cstdint>

#include "core/deadline.h"
#include "core/registered.h"
#include "framework/dots/red_points.h"

namespace game {

// A dot for those of the server's entries of a kind that have this `param1`:
//
//   const Registered<ServerDot> kAllianceDots{
//       {EmRedPointType::CROSS_MINE, 1, EmRedPointType::CrossAlliance_LoseFort}};
struct ServerDot {
  EmRedPointType kind;
  int64_t param1;
  EmRedPointType dot;
};
// A kind with a dot for each `param1` of a range.
struct NumberedDots {
  EmRedPointType kind;
  int64_t first, last;
};
// What else a topic does whenever the server has told of dots.
struct AfterServerDots {
  void (*call)(const RedPointList& entries);
};

// Something will be ready then, for which the server lights this dot: asks for it at that moment.
void AskForDotAt(EmRedPointType dot, Deadline due);
// Lit the first time that it is given this activity. 0 is no running activity.
void SetFirstOpenDot(EmRedPointType dot, int32_t activityId);

}  // namespace game
