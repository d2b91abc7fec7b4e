/*
 * Serves room chat over HTTP forms, with polling in place of a push channel. EnterRoom notes the
 * room and its newest message id, then starts a chain in which each poll fetches history, pushes
 * what is newer and sets the timer for the next poll. LeaveRoom stops the chain only by clearing
 * room_, which the next Poll or a late answer finds changed. Login has to come first, since each
 * form carries the token it stores.
 */
#include "platform/web_room_chat.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "data/login_timers.h"
#include "engine/http.h"
#include "shell/download_manager.h"

namespace game {
namespace {

constexpr int32_t kRoomUnreachable = -1;
constexpr int32_t kMessagesAPoll = 20;
constexpr int64_t kRoomPollPause = 2000;

// A JSON list, newest first. An entry that is no message is left out.
std::vector<RTMMessage> MessagesIn(const std::string& text) {
  std::vector<RTMMessage> messages;
  // With exceptions turned off here, text that is no JSON gives an empty list instead of throwing.
  for (const auto& entry : nlohmann::json::parse(text, nullptr, false)) {
    try {
      messages.push_back({.fromUid = entry.at("from"),
                          .messageId = entry.at("id"),
                          .stringMessage = entry.at("text"),
                          .attrs = entry.at("attrs"),
                          .modifiedTime = entry.at("time")});
    } catch (const nlohmann::json::exception& error) {
      ErrorRecorder::RecordError("a room's message", error.what());
    }
  }
  return messages;
}

// The token travels in the form, so that it stands in no address.
class WebRoomClient : public Object, public RTMClient {
 public:
  void Login(const std::string& token, Done done) override {
    token_ = token;
    Post("login", {}, [done](int32_t code, const std::string&) { done(code); });
  }
  void EnterRoom(int64_t roomId, Done done) override {
    FetchRoomChat(roomId, 1, [=, this](int32_t code, const std::vector<RTMMessage>& newest) {
      // After a failure room_ is 0, so the timer started below finds nothing to do and the chain
      // ends.
      room_ = code == 0 ? roomId : 0;
      last_seen_ = newest.empty() ? 0 : newest.front().messageId;
      PollLater();
      done(code);
    });
  }
  void LeaveRoom(int64_t) override { room_ = 0; }
  void FetchRoomChat(int64_t roomId, int32_t count,
                     Callback<int32_t, const std::vector<RTMMessage>&> done) override {
    Post("history", {{"room", Join(roomId)}, {"count", Join(count)}},
         [=, this](int32_t code, const std::string& text) {
           const auto messages = code == 0 ? MessagesIn(text) : std::vector<RTMMessage>();
           // `done` runs before last_seen_ rises: Poll's callback compares with the old value and
           // would find nothing new if the two were swapped.
           done(code, messages);
           if (!messages.empty()) last_seen_ = std::max(last_seen_, messages.front().messageId);
         });
  }
  void Translate(const std::string& text, std::string_view language,
                 Callback<int32_t, const std::string&> done) override {
    Post("translate", {{"text", text}, {"language", std::string(language)}}, done);
  }

 private:
  void Post(std::string_view operation, HttpFields form, Callback<int32_t, const std::string&> done) {
    form.emplace_back("token", token_);
    const auto reply = [done](const HttpReply& reply) {
      // A failed HTTP status is the code itself, such as 503; a status of 0 becomes -1.
      done(reply.Ok() ? 0 : reply.status != 0 ? reply.status : kRoomUnreachable, reply.body);
    };
    Http::Current().Send(
        HttpRequest::Form(Join(DownloadManager::Instance().loginServerInfo, "room/", operation), form),
        {this, reply});
  }

  void PollLater() { StartLoginTimer("WebRoomPoll", kRoomPollPause, Callback<>(this, &WebRoomClient::Poll)); }
  void Poll() {
    if (room_ == 0) return;
    FetchRoomChat(room_, kMessagesAPoll,
                  [this, room = room_](int32_t, const std::vector<RTMMessage>& messages) {
                    if (room != room_) return;
                    // The list is newest first, so it is walked backwards: with last_seen_ 7 and
                    // ids 9, 8, 7, message 8 is pushed, then 9.
                    for (auto message = messages.rbegin(); message != messages.rend(); ++message) {
                      if (message->messageId > last_seen_)
                        RTMToolQuestProcessor::Push(RTMMessage::Scope::Room, *message);
                    }
                    // A failed fetch brings an empty list and still leads here, so polling
                    // outlasts it.
                    PollLater();
                  });
  }

  std::string token_;
  int64_t room_ = 0, last_seen_ = 0;
};

}  // namespace

std::unique_ptr<RTMClient> WebRoomChat::CreateClient(Purpose, int64_t) {
  return std::make_unique<WebRoomClient>();
}

}  // namespace game
