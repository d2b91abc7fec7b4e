#pragma once

#include <cstdint>
#include <string_view>

#include "features/all_star/championship.h"

namespace game::all_star {

// Where a section of the championship leads in a stage: a panel, or the key of what refuses it.
struct SectionDoor {
  std::string_view panel = {}, refusal = {};
};
SectionDoor DoorOf(Section section, Stage stage, bool in_score_battle);

int32_t DayOfEvent(int64_t seconds);  // from 1; a day's last second belongs to it

}  // namespace game::all_star
