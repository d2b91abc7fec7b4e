#pragma once

#include "shell/data_hub.h"

namespace game {

// Notifies the screens that data of this type has changed.
inline void Publish(DataType type, Args payload = {}) {
  if (DynamicDataCenter::Exists()) DynamicDataCenter::Current().ReceiveData(type, std::move(payload));
}

// Forgets that data of these types has come: the next screen that needs it asks the server.
inline void Unpublish(std::initializer_list<DataType> types) {
  if (!DynamicDataCenter::Exists()) return;
  for (const DataType type : types) DynamicDataCenter::Current().RemoveDataMark(type);
}

}  // namespace game
