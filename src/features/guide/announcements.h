#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {
struct NewFunctionTemplateVO;
}

// Functions are the parts of the game that open as the player gets on. Those that have just opened are
// announced one after the other, each by a card, after which the guide may teach them.
namespace game::guide {

void TryOpenNewFunction(int32_t functionID);  // one without a card only gets its button
void QueueNewFunction(int32_t functionID);
// A function that opens in a fight is announced in the city, or after the next login if the game is closed
// before.
void MarkUnread(int32_t functionID);
void ForgetUnread(int32_t functionID);
void RecallUnread();
// Lessons that had to wait for something, or whose card the player has never seen.
void QueueLateLessons();
// Whoever has found a function by himself needs neither its card nor to be shown the way there.
void PassOverFunction(int32_t functionID);
void AnnounceNext();              // what is due and may come now; in each frame in which the player is free
void OnNewFunctionTipFinished();  // the player has read the card: the next one follows
Ptr<const NewFunctionTemplateVO> GetCurNewFunctionTip();  // the first of the queue, or null
inline bool HasNewFunctionTipToShow() { return GetCurNewFunctionTip() != nullptr; }
bool HasBeenOpen(int32_t functionID);  // before its card is shown
void ForgetAnnouncements();

void ShowFunctionInCity(int32_t functionID);  // its button and its building

}  // namespace game::guide
