#pragma once

#include "engine/base/log.h"
#include "protocol/record.h"

namespace game {

// False, with a line in the log, for an answer that changes a record which has not come.
template <class Base>
bool HasBase(const Shared<Base>& base, const MessageRecord& patch) {
  if (!base) LogWarning(patch.Type().name, " came before ", Base::kType.name);
  return static_cast<bool>(base);
}

}  // namespace game
