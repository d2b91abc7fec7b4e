#pragma once

#include <functional>

#include "support/late_replies.h"

namespace game {

// On the way through this network, replies come late or get lost.
class RoughNetwork : public LateReplies {
 public:
  // `any(n)` returns a random number below n.
  RoughNetwork(Http& below, std::function<size_t(size_t)> any) : below_(below), any_(std::move(any)) {}

  size_t delay = 0;  // seconds at most
  size_t lost = 0;   // percent

 private:
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    below_.Send(std::move(request), {this, [this, transfer](const HttpReply& reply) {
                                       const bool arrives = any_(100) >= lost;
                                       const auto seconds = static_cast<double>(any_(10 * delay + 1)) / 10;
                                       Reply(transfer, arrives ? reply : HttpReply{HttpError::Transport},
                                             seconds);
                                       Deliver();
                                     }});
  }

  Http& below_;
  std::function<size_t(size_t)> any_;
};

}  // namespace game
