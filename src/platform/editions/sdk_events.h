#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/editions/sdk_login.h"

namespace game {

// What an SDK tells of one event. The data may hold a token or a receipt: never log it.
struct SdkReport {
  static constexpr int32_t kUnreadable = INT32_MIN;

  std::string event;
  int32_t code = kUnreadable;
  bool good = false;  // it is the code of a success
  std::string data;   // values joined by '|', or a JSON object
};

using SdkReaction = std::function<void(const SdkReport&)>;

struct SdkEvent {
  std::string_view type;
  SdkReaction react;
  int32_t success = 0;  // the code that says that it went well
};

// A method that the SDK's side calls by its name.
struct SdkReceiver {
  // Json: {"callbackType", "code" or "status", "data"}. Coded: "code#data", and Plain: the data alone; their
  // one event is the call itself.
  enum class Form { Json, Status, Coded, Plain };

  std::string_view method;
  std::vector<SdkEvent> events;
  Form form = Form::Json;

  // False for a text that can't be read.
  bool Receive(const std::string& text) const;
};

// The usual reactions to events.
namespace sdk {

void Ready(const SdkReport& report);
// `asked` runs once the login centre has been asked.
SdkReaction Login(const SdkLogin& login, void (*asked)() = nullptr);
// Another account: logs in at once at the title, otherwise returns there first.
SdkReaction Switch(const SdkLogin& login, std::string_view names = "");
void LoggedOut(const SdkReport& report);
// The same, and the SDK asks for the next login at once.
void LoggedOutForNext(const SdkReport& report);
void Paid(const SdkReport& report);
void BoundPhone(const SdkReport& report);

// Whether a report's data is a JSON object with these members.
bool HasMembers(const std::string& data, std::initializer_list<const char*> names);

void Unreadable();  // a message of which not even the event is known
void LoginFailed(int32_t code);
void PaymentFailed(std::string_view text_key = "Pay_Failed");

}  // namespace sdk
}  // namespace game
