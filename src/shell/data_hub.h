#pragma once

#include <functional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/base/value.h"

namespace game {

enum class DataType : int32_t;

// Notifies screens that player data has changed. Whoever stores what the server sent publishes its type;
// screens subscribe to the types that they show and read the data where it is kept. Each publication is
// delivered, in the next frame.
class DynamicDataCenter : public Singular<DynamicDataCenter> {
 public:
  using DataReceiveDelegate = Callback<const Args&>;
  // Sends the request that brings data of a type, if there is one.
  using Sender = std::function<void(DataType)>;
  explicit DynamicDataCenter(Sender sendMsgToServer = nullptr)
      : sendMsgToServer(std::move(sendMsgToServer)) {}

  // Subscribes once. With sendEnQueueMsg, data received before is announced again, to this subscriber alone
  // and without arguments. Otherwise the server is asked for it, with sendToServer.
  void RequestData(DataType dataType, const DataReceiveDelegate& func, bool sendToServer = true,
                   bool sendEnQueueMsg = true);
  void RemoveCallBack(DataType dataType, const DataReceiveDelegate& func);

  void ReceiveData(DataType dataType, Args paras = {});
  // Without noting that data of this type was received.
  void ReceiveSubData(DataType dataType, Args paras = {});

  void Update();  // once a frame
  bool HasDeliveries() const { return !queue_.empty(); }
  uint64_t Publications() const { return publications_; }  // so far
  std::vector<DataType> SubscribedTypes() const;           // one entry for each living subscriber

  bool HasReceived(DataType dataType) const { return received_.contains(dataType); }
  void RemoveDataMark(DataType dataType) { received_.erase(dataType); }
  void RemoveAllData();  // subscriptions end with their screens

  Sender sendMsgToServer;

 private:
  using Subscribers = std::vector<DataReceiveDelegate>;
  struct Delivery {
    DataType type;
    Subscribers func;  // as they were when it was queued
    Args args;
  };

  std::unordered_map<DataType, Subscribers> subscribers_;
  std::unordered_set<DataType> received_;
  std::vector<Delivery> queue_;
  uint64_t publications_ = 0;
};

}  // namespace game
