#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>

#include "net/request_sink.h"

namespace game {

// Marks requests from their sending to any outcome, so that a refused or lost one can be sent again. Keep it
// in the store's state; a key tells requests of one kind apart.
//
//   if (!state.asking.Has(levelID)) WarCGMessage::CG_War_Info(levelID, true, state.asking.Begin(levelID));
class UnderWay {
 public:
  bool Has(int64_t key = 0) const { return marks_->contains(key); }
  explicit operator bool() const { return !marks_->empty(); }

  // Sets the mark; pass the result to the sender. `failed` runs after any outcome but Done, unless the mark
  // was ended or begun anew, or its store is gone.
  [[nodiscard]] RequestEnded Begin(int64_t key = 0, std::function<void()> failed = {});
  void End(int64_t key = 0) { marks_->erase(key); }

 private:
  using Marks = std::unordered_map<int64_t, uint64_t>;  // key -> number of the request

  std::shared_ptr<Marks> marks_ = std::make_shared<Marks>();
  uint64_t begun_ = 0;
};

}  // namespace game
