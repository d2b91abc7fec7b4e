#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {
struct NewFunctionTemplateVO;
}

// Functions that have just opened are announced one after the other, each by a card.
namespace game::guide {

void TryOpenNewFunction(int32_t functionID);
void QueueNewFunction(int32_t functionID);
// Lessons that had to wait for something, or whose card the player has never seen.
void QueueLateLessons();
void ShowOpenNewFunctionTip();  // not in a fight or a dialogue, nor while a scene loads
void OnNewFunctionTipFinished();
Ptr<const NewFunctionTemplateVO> GetCurNewFunctionTip();
inline bool HasNewFunctionTipToShow() { return GetCurNewFunctionTip() != nullptr; }
void ForgetAnnouncements();

void ShowFunctionInCity(int32_t functionID);  // its button and its building

}  // namespace game::guide
