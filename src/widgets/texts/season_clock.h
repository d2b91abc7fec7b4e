#pragma once

#include <string>

#include "core/deadline.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Writes when a season ends, or when the next one begins, and then asks the server what follows, again and
// again until an answer is shown. The piece is `SeasonClock`.
//
//   clock->Show(Deadline::At(msg->startTime), Deadline::At(msg->endTime), {this, &ArenaPanel::Ask});
class SeasonClock : public Component {
 public:
  Field<std::string> endsKey{"endsKey", "Season_Ends"}, beginsKey{"beginsKey", "Season_Begins"};

  void Show(Deadline begin, Deadline end, Callback<> ask);

 private:
  void Ask();

  Callback<> ask_;
};

}  // namespace game
