#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/scene/world.h"
#include "net/net_service.h"
#include "support/fake_http.h"

namespace game {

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
  size_t Posts() const { return http.requests.size(); }
  Bytes Post(size_t number) const {
    const std::string& body = http.requests.at(number).body;
    return {body.begin(), body.end()};
  }
  void Reply(size_t post, const Bytes& body) {
    http.Reply(post, {.status = 200, .body = {body.begin(), body.end()}});
    world.Frame(0);
  }

  double now = 100;
  bool has_network = true;
  World world;
  FakeHttp http{world};
  FakeUi ui;
  ReceiverTable receivers;
  NetService net{{{}, [this] { return now; }, [this] { return has_network; }}, receivers};
};

}  // namespace game
