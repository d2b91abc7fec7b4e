#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

enum class EmFunctionID : int32_t;

// What a topic does with the function that opens it to the player, beside its row of `NewFunctionTemplateVO`:
//
//   const Registered<TopicFunction> kSignInFunction{{.id = EmFunctionID::SignIn,
//                                                    .opened = [] { SignInCGMessage::CG_Show_SignIn(true); },
//                                                    .has_city_dot = true}};
struct TopicFunction {
  EmFunctionID id;
  void (*opened)() = nullptr;    // asks for the data, once the player has unlocked it
  bool has_city_dot = false;     // which needs that data: each visit to the city asks for it again
  bool (*has_data)() = nullptr;  // of one that has something to show only at times: whether it has now
};

namespace MUtils {
bool HasData(EmFunctionID function);  // a script answers for functions of which no topic tells
}

}  // namespace game
