/*
 * Runs answers through the wire format into the real receivers and catches the requests that come
 * back. The constructor clears the per-login state before it registers the receivers; from then on
 * Receive() can deliver answers, and `requests` lists the names of what was sent until Take()
 * empties it. The per-login state is reset at both ends, so that one test's login does not reach
 * the next.
 */
#pragma once

#include <string>
#include <vector>

#include "core/lifetime.h"
#include "data/publish.h"
#include "engine/app_events.h"
#include "engine/preferences.h"
#include "protocol/answers.h"
#include "protocol/codec.h"
#include "protocol/role.h"
#include "shell/timer_schedule.h"
#include "support/notices.h"
#include "support/panels.h"
#include "support/temp_folder.h"

namespace game {

template <class T>
Shared<List<Shared<T>>> ListOf(std::initializer_list<Shared<T>> records) {
  return MakeShared<List<Shared<T>>>(records);
}

// A login's stores with the real receivers before them. Requests and messages to the player are only noted.
struct Stores : Panels {
  struct Answers : AnswerPorts {
    void Publish(DataType type, Args payload) override { game::Publish(type, std::move(payload)); }
  };
  struct Server : RequestSink {
    // The id must be one that FindMessage knows. Names pile up, but only the last body and
    // callback are kept; the callback is not run here, so a request ends only when a test calls
    // `last_ended`.
    void SendPackage(int16_t id, ByteView body, bool, RequestEnded ended) override {
      last_body.assign(body.begin(), body.end());
      last_ended = std::move(ended);
      sent.push_back(FindMessage(id)->name);
    }
    int32_t GenAsnycTransactionId(int16_t) override { return 0; }
    void ReceiveAsyncTransactionId(int32_t, int32_t) override {}
    void ReceiveFeedback(int32_t) override {}
    std::vector<std::string> Take() { return std::exchange(sent, {}); }
    std::vector<std::string> sent;
    Bytes last_body;
    RequestEnded last_ended;
  };

  Stores() {
    ResetPerLogin();
    RegisterReceivers(receivers);
    world.NewNode("timers").AddComponent<TimerSchedule>();
    Frame(0);
  }
  ~Stores() { ResetPerLogin(); }

  // Sends a successful answer, which `fill` completes, over the wire.
  template <class Answer, class Fill>
  void Receive(Fill fill) {
    Answer answer;
    // Set before `fill`, which can therefore still replace it.
    answer.feedback = kSuccess;
    fill(answer);
    Bytes bytes;
    WireWriter writer(bytes);
    WriteRecord(writer, answer);
    // Reading the bytes back gives the receiver only what the codec carries.
    WireReader reader(bytes);
    (*receivers.Find(Answer::kType.id))(reader);
  }
  void LoadRole(int64_t key = 1) {
    Receive<GC_Loading_Role_Msg>([=](auto& role) { role.roleInfoBean->roleKey = key; });
    // Drops what was noted so far, including requests set off by the loading, so that the next
    // Take() shows only later ones.
    requests.Take();
  }
  void LogOut() {
    ResetPerLogin();
    context.ForgetRole();
    context.data.RemoveAllData();
  }

  TempFolder folder;
  AppEvents app_events;
  // Built from `folder` and `app_events`, so both must be declared above it.
  Preferences preferences{folder.Path(), app_events};
  CaughtMessages messages;
  Answers answers;
  Server requests;
  ReceiverTable receivers;
};

}  // namespace game
