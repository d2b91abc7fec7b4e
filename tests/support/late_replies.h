/*
 * Holds HTTP replies back by the world's real time. A subclass queues them with Reply, and
 * Deliver, run in the Poll phase, finishes those that are due.
 */
#pragma once

#include <vector>

#include "engine/http.h"
#include "engine/scene/world.h"

namespace game {

// A network whose replies arrive some time after they were given.
class LateReplies : public Http {
 protected:
  LateReplies() : Http(World::Current()) { world_.At(Phase::Poll).Add(this, &LateReplies::Deliver); }

  void Reply(const Shared<HttpTransfer>& transfer, HttpReply reply, double seconds) {
    late_.push_back({world_.Clock().real_time + seconds, transfer, std::move(reply)});
  }
  void Deliver() {
    // Goes through in queue order, so of two replies due in the same frame the one queued first
    // finishes first.
    std::erase_if(late_, [this](Late& late) {
      const bool due = late.due <= world_.Clock().real_time;
      if (due) Finish(late.transfer, std::move(late.reply));
      return due;
    });
  }

 private:
  struct Late {
    double due;
    Shared<HttpTransfer> transfer;
    HttpReply reply;
  };
  std::vector<Late> late_;
};

}  // namespace game
