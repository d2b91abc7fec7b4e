/*
 * Hands each request to a ServerProcess by a plain call, lets the test's `change` alter the reply,
 * and passes it on to LateReplies together with `delay`.
 */
#pragma once

#include <functional>

#include "app/server_process.h"
#include "engine/files.h"
#include "support/late_replies.h"

namespace game {

// The way to the local server, on which a test makes things go wrong.
class ScriptedNetwork : public LateReplies {
 public:
  static constexpr std::string_view kAddress = "http://127.0.0.1:0";
  static std::string CentreServer() {
    return Join(kAddress, "/center?clientBatch={0}&gameCode={1}&safeMd5={2}");
  }

  explicit ScriptedNetwork(ServerProcess& server) : server_(server) {}

  std::function<void(const HttpRequest&, HttpReply&)> change = [](const HttpRequest&, HttpReply&) {};
  double delay = 0;  // seconds

 private:
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    // The url must begin with kAddress, as exactly that many characters are cut off.
    HttpReply reply = server_.Ask(std::string_view(request.url).substr(kAddress.size()), request.body);
    change(request, reply);
    // Comes after `change`, so a reply turned into a failure writes no file; otherwise the body
    // moves into the file and the reply goes on without it.
    if (reply.Ok() && !request.file.empty()) WriteFile(request.file, std::exchange(reply.body, ""));
    Reply(transfer, std::move(reply), delay);
  }

  ServerProcess& server_;
};

}  // namespace game
