#pragma once

#include "engine/scene/world.h"
#include "net/session_over_http.h"

namespace game {

// The game's own web client; what was sent is answered when the test says so.
class RealWeb : public SessionHttp {
 public:
  void Post(const std::string& url, std::string_view content_type, Bytes body, Done done) override {
    session_.Post(url, content_type, std::move(body), Counted(std::move(done)));
  }
  void Get(const std::string& url, Done done) override { session_.Get(url, Counted(std::move(done))); }

  // Until everything is answered.
  void Work() {
    while (open_ > 0) {
      http_.Work(0.001);
      world_.Frame(0.001);
    }
  }

 private:
  Done Counted(Done done) {
    ++open_;
    return [this, done = std::move(done)](const WebReply& reply) {
      --open_;
      done(reply);
    };
  }

  World world_;
  CurlHttp http_{world_};
  SessionOverHttp session_{http_};
  int open_ = 0;
};

}  // namespace game
