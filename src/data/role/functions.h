#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

enum class EmFunctionID : int32_t;

// What a topic does with the function that opens it to the player, beside its row of `NewFunctionTemplateVO`:
//
//   const Registered<TopicFunction> kArenaFunction{
//       {.id = EmFunctionID::Arena, .opened = [] { ArenaCGMessage::CG_Show_Arena(true); }}};
struct TopicFunction {
  EmFunctionID id;
  void (*opened)() = nullptr;    // asks for the data, once the player has unlocked it
  bool (*has_data)() = nullptr;  // of one that has something to show only at times: whether it has now
};

namespace MUtils {
bool HasData(EmFunctionID function);  // a script answers for functions of which no topic tells
}

}  // namespace game
