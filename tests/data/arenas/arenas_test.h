#pragma once

#include <gmock/gmock.h>

#include "core/calendar.h"
#include "data/role/role_data_center.h"
#include "shell/game_state.h"
#include "shell/server_clock.h"
#include "support/heroes.h"
#include "support/log.h"

namespace game {

// A player with the role key 1 and the heroes 1 to 6, of which 5 and 6 are on trial. The server's time is
// 1000 and moves only by Pass().
struct ArenasTest : HeroStoreTest {
  using Texts = std::vector<std::string>;
  using Stores::Receive;

  struct Scenes : ScenePort {
    void Start(const SceneRequest& request) override { replays += request.scene == SceneStart::PvpBattle; }
    int replays = 0;
  };

  ArenasTest() {
    SetSteadyClock([] { return steady; });
    SetServerNow(1000);
    LoadRole();
    std::vector<Bean> heroes;
    for (int64_t key = 1; key <= 6; ++key) heroes.emplace_back(Hero(key, 10, 1, 100))->isTrial = key > 4;
    ReceiveHeroes(heroes);
    requests.Take();
  }
  ~ArenasTest() override { SetSteadyClock(nullptr); }

  void Pass(int64_t milliseconds) {
    Frame(0);  // timers begin in the frame after they were added
    steady += milliseconds;
    Frame(static_cast<double>(milliseconds) / 1000);
  }
  template <class Answer>
  void Receive() {
    Receive<Answer>([](Answer&) {});
  }
  template <class T>
  static T& Add(const Shared<List<Shared<T>>>& list) {
    return *list->emplace_back(MakeShared<T>());
  }
  bool WasPublished(EmDataType type) {
    const bool published = context.data.HasReceived(type);
    context.data.RemoveDataMark(type);
    return published;
  }
  // The payloads of that type, from now on.
  std::vector<Args>& Heard(EmDataType type) {
    std::vector<Args>& payloads = heard[type];
    context.data.RequestData(
        type, [&payloads](const Args& args) { payloads.push_back(args); }, false, false);
    return payloads;
  }
  void Deliver() {
    while (context.data.HasDeliveries()) context.data.Update();
  }
  // No panel is registered here, so opening one is a line in the log.
  bool WasOpened(std::string_view panel) {
    const auto names_it = [&](const std::string& line) { return line.find(panel) != line.npos; };
    return std::ranges::any_of(log.Take(), names_it);
  }

  static inline int64_t steady = 0;
  Scenes scenes;
  LoggedLines log;
  std::map<EmDataType, std::vector<Args>> heard;
};

}  // namespace game
