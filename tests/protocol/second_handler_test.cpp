#include <gtest/gtest.h>

#include <cstdlib>

#include "protocol/answers.h"
#include "protocol/pantheon.h"

namespace game {
namespace {

void IgnoreStatue(const Shared<GC_Enable_Statue_Msg>&) {}

// Handlers stay for the whole run, hence a process of its own.
TEST(AnswerHandlersDeathTest, ASecondHandlerIsAnError) {
  const auto start = [] {
    const AnswerHandlers first{IgnoreStatue}, second{IgnoreStatue};
    SetLogListener([](LogKind kind, std::string_view line) {
      if (kind == LogKind::Error && line == "GC_Enable_Statue has a second handler") std::_Exit(7);
    });
    ReceiverTable receivers;
    RegisterReceivers(receivers);
  };
  EXPECT_EXIT(start(), testing::ExitedWithCode(7), "");
}

}  // namespace
}  // namespace game
