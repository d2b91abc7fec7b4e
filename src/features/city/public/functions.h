#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct NewFunctionTemplateVO;

namespace city {

using FunctionRows = std::vector<Ptr<const NewFunctionTemplateVO>>;

std::string WaveName(int32_t waveID);  // empty for one that is in no table
// When a closed function opens, such as "Opens at level 9"; empty if nobody can say.
std::string OpeningCondition(const NewFunctionTemplateVO& function);
// The function that is announced for the player's level or stage; null if there is none.
Ptr<const NewFunctionTemplateVO> GetNextNewFunciton();

// What the next stage brings that the player lacks, or a later one if there is nothing.
FunctionRows ComingFunctions();

}  // namespace city
}  // namespace game
