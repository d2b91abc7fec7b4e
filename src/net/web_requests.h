#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "net/session_ports.h"

namespace game {

// Plain web requests of the login and account screens. The callback gets the answer's text, or none.
class WebRequests {
 public:
  using Callback = std::function<void(const std::string* text)>;
  using Form = std::vector<std::pair<std::string, std::string>>;

  WebRequests(SessionHttp& http, SessionUi& ui) : http_(http), ui_(ui) {}

  // Posts a form and lifts the input blocker when it is done.
  void StartNewCoroutine(const std::string& url, Callback callback, bool popErrorNotice = false,
                         const Form& form = {});
  void StartWebRequest(const std::string& url, Callback callback);

 private:
  SessionHttp& http_;
  SessionUi& ui_;
};

}  // namespace game
