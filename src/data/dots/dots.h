#pragma once

#include <cstdint>
#include <string>

#include "core/deadline.h"

namespace game {

enum class EmRedPointType : int32_t;

// Runs a check of dots once before the next frame is drawn, however often it is touched until then:
// TouchDots(CheckHeadIcon). Logging out drops what is pending.
using DotCheck = void (*)();
void TouchDots(DotCheck check);
// Runs the pending checks now. Checks that they touch wait for the next pass.
void FlushDots();

// Publishes [count], which is lit from 1 on.
void SetDot(EmRedPointType dot, int32_t count);
void SetDot(const std::string& key, int32_t count);
// Publishes an empty payload, which is off, and ends a wait.
void ClearDot(EmRedPointType dot);
// Lit from then on, and off until then.
void LightDotAt(EmRedPointType dot, Deadline due);
bool IsDotLit(EmRedPointType dot);
bool IsDotKeyLit(const std::string& key);

}  // namespace game
