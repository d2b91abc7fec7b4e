#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/http.h"

namespace game {

// Answers every request at once by `answer`; without one, requests stay open until the test replies.
class FakeHttp : public Http {
 public:
  explicit FakeHttp(World& world) : Http(world) {}

  std::function<HttpReply(const HttpRequest&)> answer;
  std::vector<HttpRequest> requests;  // all that were sent

  // Arrives with the world's next frame.
  void Reply(size_t request, HttpReply reply) { Finish(transfers_.at(request), std::move(reply)); }
  void Clear() {
    requests.clear();
    transfers_.clear();
  }

 private:
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    if (answer) Finish(transfer, answer(request));
    requests.push_back(std::move(request));
    transfers_.push_back(transfer);
  }

  std::vector<Shared<HttpTransfer>> transfers_;
};

}  // namespace game
