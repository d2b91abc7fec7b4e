#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "net/wire.h"

namespace game {

// Reads one answer's payload and applies it. What it throws ends this answer only.
using AnswerReceiver = std::function<void(WireReader& payload)>;

// What a receiver throws when the payload cannot be decoded.
class UnreadableAnswer : public GameError {
 public:
  using GameError::GameError;
};

// Answer id -> receiver. A later one replaces an earlier one, also while that one is running.
class ReceiverTable {
 public:
  void Register(int16_t id, AnswerReceiver receiver) {
    receivers_.push_back(std::move(receiver));
    by_id_[id] = &receivers_.back();
  }

  // Puts back what Find returned earlier.
  void Restore(int16_t id, const AnswerReceiver* receiver) { by_id_[id] = receiver; }

  const AnswerReceiver* Find(int16_t id) const {
    const auto found = by_id_.find(id);
    return found == by_id_.end() ? nullptr : found->second;
  }

  // A reply may also carry pushes and the answers to other requests; only its own decide how a request ends.
  void Expect(int16_t request, int16_t answer) { expected_.insert(PairOf(request, answer)); }
  bool Expects(int16_t request, int16_t answer) const { return expected_.contains(PairOf(request, answer)); }

 private:
  static int32_t PairOf(int16_t request, int16_t answer) {
    return request * 65536 + static_cast<uint16_t>(answer);
  }

  std::unordered_set<int32_t> expected_;
  std::deque<AnswerReceiver> receivers_;  // replaced ones stay, since one may replace itself
  std::unordered_map<int16_t, const AnswerReceiver*> by_id_;
};

}  // namespace game
