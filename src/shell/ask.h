#pragma once

#include "engine/task.h"
#include "shell/notices.h"

namespace game {

// Asks the player; true for OK. A screen that has closed meanwhile is not resumed.
//
//   const auto asking = Ask(TextOf("Shop_Refresh"), price);
//   const bool agreed = co_await asking;
KXTask<bool> Ask(std::string_view text, std::optional<Amount> cost = {});
// The same before gems are spent, which no stray tap may do. Any other price is agreed to at once.
KXTask<bool> AskForGems(std::string_view text, const Amount& cost);
// With one button, other words on them, or "don't remind me". The notice's own callbacks run first.
KXTask<bool> Ask(Notice notice);

}  // namespace game
