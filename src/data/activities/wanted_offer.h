#pragma once

#include <cstdint>

namespace game {

// The product that the limited offers are to begin with, told once; 0 if none is wanted.
int32_t TakeWantedOffer();

// Whether an offer has begun since the player last saw them. Of the first ones the city's button tells.
bool HasUnseenOffer();
void NoteOffersSeen();

}  // namespace game
