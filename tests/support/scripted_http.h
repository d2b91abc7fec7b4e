#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/http.h"

namespace game {

// Answers every request at once by `answer`; without one, requests stay open.
class ScriptedHttp : public Http {
 public:
  explicit ScriptedHttp(World& world) : Http(world) {}

  std::function<HttpReply(const HttpRequest&)> answer;
  std::vector<HttpRequest> requests;  // all that were sent

 private:
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    if (answer) Finish(transfer, answer(request));
    requests.push_back(std::move(request));
  }
};

}  // namespace game
