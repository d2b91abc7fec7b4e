#pragma once

#include "shell/data_hub.h"

namespace game {

// Notifies the screens that data of this type has changed.
inline void Publish(EmDataType type, Args payload = {}) {
  if (DynamicDataCenter::Exists()) DynamicDataCenter::Current().ReceiveData(type, std::move(payload));
}

}  // namespace game
