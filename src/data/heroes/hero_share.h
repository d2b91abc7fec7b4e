#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// When the chat will open.
std::string ChatClosedText();
// True if the chat is open to the player; otherwise a toast says when it will be.
bool CheckCanShare();
// Opens the chat with the hero's name, and with where it came from if `showSource` is set.
void ShareHero(int64_t heroKey, bool showSource);
// The hero that such a line is about, as long as his name in brackets stands in it; 0 for none. A line
// without it is about something else, and ends the sharing.
int64_t SharedHeroIn(std::string_view line);
void EndHeroSharing();

}  // namespace game
