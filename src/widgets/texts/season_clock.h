#pragma once

#include <string>

#include "core/deadline.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Writes when a season ends, or when the next one begins, and then refreshes its screen, again and again
// until an answer tells what follows. The piece is `SeasonClock`.
//
//   clock->Show(Deadline::At(msg->startTime), Deadline::At(msg->endTime));
class SeasonClock : public Component {
 public:
  Field<std::string> endsKey{"endsKey", "Season_Ends"}, beginsKey{"beginsKey", "Season_Begins"};

  void Show(Deadline begin, Deadline end);

 private:
  void RefreshScreen();

  Deadline shown_;  // the latest that still had time left
};

}  // namespace game
