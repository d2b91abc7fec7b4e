#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "net/wire.h"

namespace game {

struct WebReply {
  int status = 0;  // 0: the transfer ended without a response
  Bytes body;
  std::string error;

  bool Ok() const { return status > 0 && status < 400; }
};

// The HTTP client as the session needs it. Completions come on the main thread, never inside the call that
// started them, and every transfer ends by itself after some time.
class SessionHttp {
 public:
  using Done = std::function<void(const WebReply&)>;

  virtual ~SessionHttp() = default;
  virtual void Post(const std::string& url, std::string_view content_type, Bytes body, Done done) = 0;
  virtual void Get(const std::string& url, Done done) = 0;
};

// What the session shows. Texts are given by their keys.
class SessionUi {
 public:
  virtual ~SessionUi() = default;
  virtual void ShowFlower(bool) {}  // the loading indicator; told every frame
  virtual bool ReconnectPanelIsOpen() { return false; }
  virtual void OpenReconnectPanel(std::string_view /*text*/) {}
  virtual void ShowNotice(std::string_view /*text*/, std::function<void()> /*ok*/) {}
  virtual void HideInputBlocker() {}
  virtual bool InLoginScene() { return false; }
};

// One answered request, for those who report slow replies.
struct ReplyTime {
  int16_t serialID;
  int16_t messageID;
  int16_t sendTimes;
  double seconds;  // since the last posting
};

struct SessionPorts {
  std::function<double()> now;  // seconds of real time since start
  std::function<bool()> has_network;
  SessionHttp& http;
  SessionUi& ui;
  std::function<void(const ReplyTime&)> answered;
};

}  // namespace game
