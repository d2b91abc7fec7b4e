/*
 * Holds the arena line-up in one object for each login.
 */
#include "data/formation/main_line_up.h"

#include "core/lifetime.h"

namespace game {

static PerLogin<MainLineUp> main_line_up;

MainLineUp& MainLineUp::Get() { return *main_line_up; }

}  // namespace game
