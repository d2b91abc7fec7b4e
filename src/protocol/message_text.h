#pragma once

#include "net/wire.h"
#include "protocol/record.h"

namespace game {

// A message as one line for the log: GC_Join_Club {feedback: 1000, state: 1, clubId: 7}. Secrets and optional
// blocks show only that they are there. A broken body is shown as far as it can be read.
std::string MessageText(const RecordType& type, ByteView body);
std::string MessageText(const MessageRecord& record);

}  // namespace game
