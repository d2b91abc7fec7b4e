#pragma once

#include <string_view>

#include "engine/scene/node.h"
#include "enums/items.h"

namespace game::tips {

// Says that coins or diamonds are lacking and leads to more, or asks to confirm a cost. A confirmation calls
// the method `handleFun` of `handleObj`.
void ShowMoneyPrompt(ENoticType noticType, int32_t costNum = 0, bool showCheckBtn = false,
                     const Ref<Node>& handleObj = {}, std::string_view handleFun = "");

}  // namespace game::tips
