#pragma once

#include <cstdint>
#include <string>

namespace game {

// When the chat will open.
std::string ChatClosedText();
// True if the chat is open to the player; otherwise a toast says when it will be.
bool CheckCanShare();
// Opens the chat with the hero's name, and with where it came from if `showSource` is set.
void ShareHero(int64_t heroKey, bool showSource);
// The hero that the chat's next message is about; 0 for none.
int64_t& shareHeroKey();

}  // namespace game
