/*
 * The common ground for tests of limited events: a player, a clock that the test moves, and short
 * ways to play the server. Announce lists events and SendDetail fills one of them, both as
 * messages that go through Receive. What the stores do in answer is read with the Take functions,
 * which also clear it, so each call tells only what is new since the last.
 */
#pragma once

#include <gmock/gmock.h>

#include "core/calendar.h"
#include "data/role/role_data_center.h"
#include "protocol/activity.h"
#include "protocol/newguide.h"
#include "protocol/system.h"
#include "shell/server_clock.h"
#include "shell/texts.h"
#include "support/constants.h"
#include "support/log.h"
#include "support/stand_in_panels.h"
#include "support/stores.h"
#include "support/tables.h"
#include "tables/rows/base.h"

namespace game {

// For the stores of limited events. A player with the role key 1; the server's time is kNow and moves only by
// Pass().
struct EventsTest : testing::Test, Stores {
  using Texts = std::vector<std::string>;
  using Stores::Receive;
  static constexpr int64_t kNow = 1'000'000;
  static constexpr int32_t kUnpublished = -1;

  // An event as the server lists it, and a goal or an offer of its detail.
  struct Entry {
    int32_t id, type, order = 0, operation = 1, model = 0, kind = 1;
  };
  struct Item {
    std::string progress;
    int32_t state = 0;
    std::string jumpTo = {};
  };

  EventsTest() {
    SetSteadyClock([] { return steady; });
    // The steady time is static and keeps its value from the test before. Setting the server's
    // time after the clock makes every test begin at kNow all the same.
    SetServerNow(kNow);
    ::LoadTables({});
    // The settings are changed in the loaded constants, so the tables have to be loaded first.
    Settings().activityRecharge_hotUpdateID = "9,x,151,440";
    Settings().recruitEndTime = 5000;
    Settings().anniversaryBossBattleCount = 3;
    Settings().anniversaryBossHP = 100;
    Settings().anniversaryBossHPTime = 60;
    LoadRole();
  }
  ~EventsTest() override {
    // Clock, zone and texts are global and must not reach the next test.
    SetSteadyClock(nullptr);
    SetServerZoneMinutes(0);
    Localization::Clear();
  }

  static constantTemplateVO& Settings() { return EditConstants(); }
  // Hides the global function of this name, which would overwrite the settings made above.
  static void LoadTables(std::map<std::string, std::string> texts) {
    LoadTablesKeepingConstants(std::move(texts));
  }
  void Pass(int64_t milliseconds) {
    // The clock counts milliseconds and the frame seconds: Pass(1500) runs one frame of 1.5.
    steady += milliseconds;
    Frame(static_cast<double>(milliseconds) / 1000);
  }
  void BeginNewDay() {  // the server's clock is suddenly days ahead
    // The steady clock stays where it is, so only the server's time jumps.
    Receive<GC_System_Time_Msg>([](auto& answer) { answer.time = kNow + 10 * 86'400'000LL; });
  }
  void OpenFunctions(std::vector<EmFunctionID> functions) {
    Receive<GC_Load_OpenFunction_Msg>([&](auto& answer) {
      for (const EmFunctionID id : functions)
        Append(answer.openFunctionList).openFunctionId = static_cast<int32_t>(id);
    });
    // Drops what the stores asked for on the opening, so that a test finds only its own requests.
    requests.Take();
  }

  template <class T>
  static T& Append(const Shared<List<Shared<T>>>& list) {
    // The reference stays valid while the list holds the record, even if the list grows.
    return *list->emplace_back(MakeShared<T>());
  }
  static void AppendItems(const Shared<List<Shared<ActivityItemBean>>>& list,
                          const std::vector<Item>& items) {
    for (const Item& item : items) {
      ActivityItemBean& bean = Append(list);
      // Ids count from 1, since the size already includes the new item.
      bean.activityItemId = static_cast<int32_t>(list->size());
      std::tie(bean.progress, bean.rewardState, bean.jumpTo) =
          std::tie(item.progress, item.state, item.jumpTo);
    }
  }
  void Announce(const std::vector<Entry>& entries) {
    Receive<GC_Show_Activity_Msg>([&](auto& answer) {
      for (const Entry& entry : entries) {
        ActivityList& sent = Append(answer.activityList);
        // The names differ on both sides, so the order counts: an entry {5, 12} becomes the event
        // 5 of type 12, with activityType 0 and operType 1.
        std::tie(sent.activityId, sent.type, sent.activityType, sent.operType, sent.modelType,
                 sent.activityKind) =
            std::tie(entry.id, entry.type, entry.order, entry.operation, entry.model, entry.kind);
        sent.endTime = ServerNow() + 60'000;
      }
    });
  }
  void SendDetail(int32_t id, const std::vector<Item>& items) {
    Receive<GC_Show_ActivityDetail_Msg>([&](auto& answer) {
      answer.activityId = id;
      answer.endTime = ServerNow() + 60'000;
      AppendItems(answer.activityItemBeanList, items);
    });
  }

  // Since the last time that this was asked.
  bool TakePublished(DataType type) {
    const bool published = context.data.HasReceived(type);
    context.data.RemoveDataMark(type);
    return published;
  }
  // Whether the dot of this key was lit (1) or put out (0) since the last call, or else kUnpublished.
  int32_t TakeDot(const std::string& key) {
    const Payload payload = context.redPoints.eventDispatcher.GetData(key);
    // The value is read after this, so payload itself has to keep it alive.
    context.redPoints.eventDispatcher.DeleteKey(key);
    return payload ? payload->At(0).As<int32_t>() : kUnpublished;
  }

  void StandInFor(const Texts& ids) {
    for (const std::string& id : ids) stand_ins.Add(id);
  }
  void Open(const std::string& id) {
    StandInFor({id});
    scene.OpenPanel(id);
    // Forgets this opening, so that a later TakeOpened tells only what the tested code has opened.
    TakeOpened();
  }
  // The panel has to be open, since the result is used without a check.
  void Close(const std::string& id) { scene.TryGetPanel(id)->ClosePanel(); }
  Texts TakeOpened() {
    // Runs two frames before looking, so that a panel asked for just now can still open; with a
    // length of 0 they move no time.
    Frames(2, 0);
    return stand_ins.Take();
  }

  static inline int64_t steady = 0;
  LoggedLines log;
  StandInPanels stand_ins;
};

}  // namespace game
