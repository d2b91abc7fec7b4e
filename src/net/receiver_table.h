#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <unordered_map>

#include "net/wire.h"

namespace game {

// Reads one answer's payload and applies it. What it throws ends this answer only.
using AnswerReceiver = std::function<void(WireReader& payload)>;

// Answer id -> receiver. A later one replaces an earlier one, also while that one is running.
class ReceiverTable {
 public:
  void Register(int16_t id, AnswerReceiver receiver) {
    receivers_.push_back(std::move(receiver));
    by_id_[id] = &receivers_.back();
  }

  const AnswerReceiver* Find(int16_t id) const {
    const auto found = by_id_.find(id);
    return found == by_id_.end() ? nullptr : found->second;
  }

 private:
  std::deque<AnswerReceiver> receivers_;  // replaced ones stay, since one may replace itself
  std::unordered_map<int16_t, const AnswerReceiver*> by_id_;
};

}  // namespace game
