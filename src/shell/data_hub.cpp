/*
 * Queues what is published for a data type and calls its subscribers from Update. ReceiveData
 * marks the type as received and goes on to ReceiveSubData, which copies the current subscribers
 * into a queue entry. RequestData reads that mark to choose between a replay from the same queue
 * and a request to the server.
 */
#include "shell/data_hub.h"

#include <algorithm>

namespace game {

void DynamicDataCenter::RequestData(DataType dataType, const DataReceiveDelegate& func, bool sendToServer,
                                    bool sendEnQueueMsg) {
  Subscribers& subscribers = subscribers_[dataType];
  // Subscribing again with an equal callback adds nothing, but the replay or request below still
  // happens.
  if (std::ranges::find(subscribers, func) == subscribers.end()) subscribers.push_back(func);
  if (sendEnQueueMsg && received_.contains(dataType)) {
    queue_.push_back({dataType, {func}, {}});
  } else if (sendToServer && sendMsgToServer) {
    sendMsgToServer(dataType);
  }
}

void DynamicDataCenter::RemoveCallBack(DataType dataType, const DataReceiveDelegate& func) {
  const auto found = subscribers_.find(dataType);
  if (found != subscribers_.end()) std::erase(found->second, func);
}

void DynamicDataCenter::ReceiveData(DataType dataType, Args paras) {
  received_.insert(dataType);
  ReceiveSubData(dataType, std::move(paras));
}

void DynamicDataCenter::ReceiveSubData(DataType dataType, Args paras) {
  ++publications_;
  Subscribers& subscribers = subscribers_[dataType];
  std::erase_if(subscribers, [](const DataReceiveDelegate& func) { return !func.Alive(); });
  // With nobody listening nothing is queued, but the publication has been counted and a mark set
  // by ReceiveData stays, so a later RequestData can still announce the type.
  if (!subscribers.empty()) queue_.push_back({dataType, subscribers, std::move(paras)});
}

void DynamicDataCenter::Update() {
  if (queue_.empty()) return;
  // What is published meanwhile waits for the next frame.
  for (const Delivery& package : std::exchange(queue_, {})) {
    // A delivery is skipped once its type has no subscriber left, for instance when the last one
    // was removed after it was queued.
    const auto current = subscribers_.find(package.type);
    if (current == subscribers_.end() || current->second.empty()) continue;
    for (const DataReceiveDelegate& func : package.func) {
      Guarded("data subscriber", [&] { func(package.args); });
    }
  }
}

void DynamicDataCenter::RemoveAllData() {
  queue_.clear();
  received_.clear();
}

std::vector<DataType> DynamicDataCenter::SubscribedTypes() const {
  std::vector<DataType> types;
  for (const auto& [type, subscribers] : subscribers_) {
    // Repeats the type once for each living subscriber: two living and one dead give two entries.
    types.insert(types.end(), std::ranges::count_if(subscribers, &DataReceiveDelegate::Alive), type);
  }
  return types;
}

}  // namespace game
