#pragma once

#include <functional>

#include "engine/base/port.h"
#include "engine/base/value.h"
#include "net/receiver_table.h"
#include "net/request_sink.h"
#include "protocol/record.h"

namespace game {

enum class DataType : int32_t;

// What follows an answer that has been read and was no refusal.
enum class AnswerRoute : uint8_t {
  None,
  Call,        // its handler
  CallAlways,  // its handler, after a refusal too
  CallFirst,   // its handler, which tells the player of a refusal itself
  Publish,     // the data hub notifies the screens
};

// An answer, and what follows it. A publication carries the message, nothing, or a number.
struct AnswerType {
  const RecordType* message;
  AnswerRoute route;
  DataType dataType;  // of a publication
  enum Payload : uint8_t { Message, Empty, Number } payload;
  int32_t number;
};

// What answers need of the game above them.
class AnswerPorts : public Port<AnswerPorts> {
 public:
  // Tells the player why the server refused; false for kSuccess.
  virtual bool ShowGCMessageError(int32_t feedback) { return feedback != kSuccess; }
  virtual void Publish(DataType, Args /*payload*/) {}
};

// Enters every answer that the lists route; scripts may replace them afterwards.
void RegisterReceivers(ReceiverTable& table);

// Names the handlers of some answers, once, beside them. A second handler for one answer is an error.
//
//   static const AnswerHandlers kHandlers{ClubGCHandler::GC_Join_Club, ClubGCHandler::GC_Quit_Club};
class AnswerHandlers {
 public:
  template <class... Answers>
  explicit AnswerHandlers(void (*... handlers)(const Shared<Answers>&)) {
    (Set(Answers::kType, [handlers](const Shared<MessageRecord>& answer) { handlers(answer.As<Answers>()); }),
     ...);
  }

 private:
  using Handler = std::function<void(const Shared<MessageRecord>&)>;
  static void Set(const RecordType& type, Handler handler);
};

}  // namespace game
