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
void ShowOpenNewFunctionTip();  // not in a fight or a dialogue, nor while a scene loads
void OnNewFunctionTipFinished();
Ptr<const NewFunctionTemplateVO> GetCurNewFunctionTip();
inline bool HasNewFunctionTipToShow() { return GetCurNewFunctionTip() != nullptr; }
bool IsGuideNewFunctionOpen(int32_t functionId);  // a lesson on it is still to come
void ForgetAnnouncements();

void ShowFunctionInCity(int32_t functionID);  // its button and its building

}  // namespace game::guide
