#pragma once

#include <cstdint>

namespace game {

// The product at which the panel of the limited offers is to open; 0 for none. This call also forgets it.
int32_t TakeWantedOffer();

// Whether an offer has begun since the player last saw them. The very first ones count as seen: the city's
// button tells of them, and nothing pops up.
bool HasUnseenOffer();
void NoteOffersSeen();

}  // namespace game
