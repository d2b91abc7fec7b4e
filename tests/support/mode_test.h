#pragma once

#include <gmock/gmock.h>

#include "core/calendar.h"
#include "data/dots/dots.h"
#include "data/role/role_data_center.h"
#include "shell/server_clock.h"
#include "shell/texts.h"
#include "support/heroes.h"

namespace game {

// A logged-in player, on a server whose clock stands still until the test moves it.
struct ModeTest : HeroStoreTest {
  using Names = std::vector<std::string>;
  using Stores::Receive;

  static constexpr int64_t kHour = 3'600'000;
  static constexpr int64_t kMonday = 96 * kHour;  // 00:00 of 5 January 1970

  ModeTest() {
    SetSteadyClock([] { return int64_t{0}; });
    SetServerZoneMinutes(0);
    SetServerNow(kMonday);
    Localization::Install("");
    LoadRole();
  }
  ~ModeTest() override {
    SetSteadyClock(nullptr);
    SetServerZoneMinutes(0);
    Localization::Clear();
  }

  template <class Answer>
  void Receive() {
    Receive<Answer>([](Answer&) {});
  }
  // Appends a new record to a list of an answer.
  template <class T>
  static T& Add(const Shared<List<Shared<T>>>& list) {
    return *list->emplace_back(MakeShared<T>());
  }
  void Pass(int64_t milliseconds) {
    SetServerNow(ServerNow() + milliseconds);
    Frame(0);
    Frames(static_cast<int>(milliseconds / 100), 0.1);
  }
  // The payloads of the publications of one type from now on.
  std::vector<Args>& Published(DataType type) {
    auto& payloads = published[type];
    context.data.RequestData(
        type, [&payloads](const Args& payload) { payloads.push_back(payload); }, false);
    return payloads;
  }

  std::map<DataType, std::vector<Args>> published;
};

}  // namespace game
