#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "engine/base/signal.h"

namespace game {

// A conversation in text messages with another program. It never begins anew by itself; the events come
// within Update(), which belongs into every frame.
class WebSocket : public Object {
 public:
  explicit WebSocket(const std::string& url);  // ws://host:port/path
  ~WebSocket() override;

  Signal<> opened;
  Signal<const std::string&> received;
  Signal<const std::string&> closed;  // with the reason; also if it could not be opened

  bool IsOpen() const;
  bool Send(std::string text);  // false unless it is open
  void Update();

 private:
  struct Connection;
  std::unique_ptr<Connection> connection_;
};

}  // namespace game
