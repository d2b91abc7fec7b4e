#pragma once

#include <vector>

#include "protocol/answers.h"

namespace game {

// The ids of a request and of one answer that its line names.
struct ExpectedAnswer {
  int16_t request, answer;
};

// What one generated source knows.
struct MessageTable {
  std::span<const RecordType* const> types;
  std::span<const AnswerType> answers;
  std::span<const ExpectedAnswer> replies;
};
std::vector<const MessageTable*> MessageTables();

}  // namespace game
