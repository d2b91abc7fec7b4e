#pragma once

#include <string>

#include "data/club/club_data_center.h"

namespace game::club {

// A line of the club's log: the text of its template with the entry's values, each as its marker says.
std::string LogText(const LogInfoBean& entry);

}  // namespace game::club
