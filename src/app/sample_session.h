#pragma once

#include <string_view>

#include "engine/http.h"
#include "platform/login/start_up_port.h"

namespace game {

class ServerProcess;

// A session with the local server, without the way through the login screens. While it lives, all web
// requests to kAddress go to that server, and the others where they went before.
class SampleSession : public Http, public StartUpPort {
 public:
  static constexpr std::string_view kAddress = "http://127.0.0.1:0";

  SampleSession(World& world, ServerProcess& server, Http* network = nullptr);

  // Begins the handshake as the server's first player, who is there once the session is idle.
  void SignIn();
  // Nothing was sent for so long that all answers are handled and shown.
  bool Idle() const;

  StartUpInfo Info() override;
  void RequestGameServer() override;

 private:
  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override;
  std::string Get(const std::string& url);

  ServerProcess& server_;
  Http* network_;
  int64_t last_request_ = 0;  // frame
};

}  // namespace game
