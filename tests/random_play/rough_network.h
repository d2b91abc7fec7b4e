/*
 * Passes requests on at once, but holds each reply back for a random time or turns it into a
 * transport error. Waiting replies are looked through when a new one comes in and whenever the
 * world polls. They go out by their own due time, so a later one can overtake an earlier one.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/http.h"
#include "engine/scene/world.h"

namespace game {

// On the way through this network, replies come late or get lost.
class RoughNetwork : public Http {
 public:
  // `any(n)` returns a random number below n.
  RoughNetwork(Http& below, std::function<size_t(size_t)> any)
      : Http(World::Current()), below_(below), any_(std::move(any)) {
    world_.At(Phase::Poll).Add(this, &RoughNetwork::Deliver);
  }

  size_t delay = 0;  // seconds at most
  size_t lost = 0;   // percent

 private:
  struct Late {
    double due;
    Shared<HttpTransfer> transfer;
    HttpReply reply;
  };

  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    below_.Send(std::move(request), {this, [this, transfer](const HttpReply& reply) {
                                       // Only the reply gets lost: the request has been answered
                                       // below by now, whatever the caller is told.
                                       const bool arrives = any_(100) >= lost;
                                       // With a delay of 2 this draws 0 to 20 tenths, so 0.0 to
                                       // 2.0 s.
                                       const auto seconds = static_cast<double>(any_(10 * delay + 1)) / 10;
                                       late_.push_back({world_.Clock().real_time + seconds, transfer,
                                                        arrives ? reply : HttpReply{HttpError::Transport}});
                                       Deliver();
                                     }});
  }
  void Deliver() {
    std::erase_if(late_, [this](Late& late) {
      const bool due = late.due <= world_.Clock().real_time;
      if (due) Finish(late.transfer, std::move(late.reply));
      return due;
    });
  }

  Http& below_;
  std::function<size_t(size_t)> any_;
  std::vector<Late> late_;
};

}  // namespace game
