#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "net/net_service.h"

namespace game {

// Keeps what was posted until the test answers it.
class FakeHttp : public SessionHttp {
 public:
  struct Transfer {
    std::string url;
    Bytes body;
    Done done;
  };

  void Post(const std::string& url, std::string_view, Bytes body, Done done) override {
    transfers.push_back({url, std::move(body), std::move(done)});
  }
  void Get(const std::string& url, Done done) override { transfers.push_back({url, {}, std::move(done)}); }

  std::vector<Transfer> transfers;
};

class FakeUi : public SessionUi {
 public:
  void ShowFlower(bool show) override { flower = show; }
  bool ReconnectPanelIsOpen() override { return reconnect; }
  void OpenReconnectPanel(std::string_view) override {
    reconnect = true;
    ++reconnects;
  }
  void ShowNotice(std::string_view text, std::function<void()> ok) override {
    notices.emplace_back(text);
    notice_ok = std::move(ok);
  }
  void HideInputBlocker() override { blocked = false; }
  bool InLoginScene() override { return login_scene; }

  bool flower = false, reconnect = false, login_scene = false, blocked = true;
  int reconnects = 0;
  std::vector<std::string> notices;
  std::function<void()> notice_ok;
};

// A session with everything around it under the test's control; packets are plain unless a test wants more.
struct FakeWorld {
  FakeWorld() {
    net.NET_MESSAGE_COMPRESS = net.NET_MESSAGE_ENCODE = false;
    net.SetUrl("http://server/hr?uid=1");
  }

  void Wait(double seconds) {
    now += seconds;
    net.Update();
  }
  void Send(int16_t id, bool needWait) { net.SendPackage(id, Bytes{0, 0}, needWait); }
  void Reply(size_t transfer, Bytes body) { http.transfers.at(transfer).done({200, std::move(body), ""}); }

  double now = 100;
  bool has_network = true;
  FakeHttp http;
  FakeUi ui;
  ReceiverTable receivers;
  NetService net{{[this] { return now; }, [this] { return has_network; }, http, ui, {}}, receivers};
};

}  // namespace game
