#pragma once

#include "shell/game_state.h"
#include "support/log.h"
#include "support/mode_test.h"

namespace game {

// A player with the role key 1 and the heroes 1 to 6, of which 5 and 6 are on trial. The server's time is
// 1000 and moves only by Pass().
struct ArenasTest : ModeTest {
  struct Scenes : ScenePort {
    void Start(const SceneRequest& request) override {
      last = request.scene;
      replays += last == SceneStart::PvpBattle;
    }
    SceneStart last{};
    int replays = 0;
  };

  ArenasTest() {
    SetServerNow(1000);
    std::vector<Bean> heroes;
    for (int64_t key = 1; key <= 6; ++key) {
      HeroAttributeBean& hero = *heroes.emplace_back(Hero(key, 10, 1, 100));
      hero.isTrial = key > 4;
      hero.trialTime = 1'000'000'000;  // none leaves during a test
    }
    ReceiveHeroes(heroes);
    requests.Take();
  }

  bool WasPublished(DataType type) {
    const bool published = context.data.HasReceived(type);
    context.data.RemoveDataMark(type);
    return published;
  }
  void Deliver() {
    while (context.data.HasDeliveries()) context.data.Update();
  }
  // No panel is registered here, so opening one is a line in the log.
  bool WasOpened(std::string_view panel) {
    const auto names_it = [&](const std::string& line) { return line.find(panel) != line.npos; };
    return std::ranges::any_of(log.Take(), names_it);
  }

  Scenes scenes;
  LoggedLines log;
};

}  // namespace game
