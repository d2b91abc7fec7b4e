#pragma once

#include <vector>

#include "protocol/answers.h"

namespace game {

// What one generated source knows.
struct MessageTable {
  std::span<const RecordType* const> types;
  std::span<const AnswerType> answers;
};
std::vector<const MessageTable*> MessageTables();

}  // namespace game
