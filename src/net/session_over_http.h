#pragma once

#include "engine/http.h"
#include "net/session_ports.h"

namespace game {

// The session's way to its servers through the engine's client.
class SessionOverHttp : public SessionHttp {
 public:
  explicit SessionOverHttp(Http& http) : http_(http) {}

  void Post(const std::string& url, std::string_view content_type, Bytes body, Done done) override;
  void Get(const std::string& url, Done done) override;

 private:
  Http& http_;
};

}  // namespace game
