#pragma once

#include <cstdint>

namespace game {

enum class ActivityType : int32_t;
struct GiftsTemplateVO;

// A gift pops up once for each condition that the player reaches, however often he signs in: at once in the
// modes that unlock gifts, otherwise on the next screen that leaves room for it, such as the city when he
// comes back, unless he fights before.

// For each gift on sale, in the order of the answer: each takes the place of one that still waits.
void PopUpIfUnlocked(ActivityType type, const GiftsTemplateVO& gift);
bool HasWaitingGift();
void PopUpWaitingGift();  // called by the screens that leave room
void DropWaitingGift();   // a fight begins

}  // namespace game
