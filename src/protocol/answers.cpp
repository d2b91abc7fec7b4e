/*
 * Turns the bytes of an answer into a record and sends it along its route. AnswerHandlers objects
 * fill the handler map during static initialization; RegisterReceivers then enters a Receive for
 * each listed answer. Receive tells the waiting requests first, and only then looks at refusals
 * and calls the handler or publishes.
 */
#include "protocol/answers.h"

#include <unordered_map>

#include "protocol/codec.h"
#include "protocol/message_table.h"

namespace game {
namespace {

// Filled before the program starts, by classes all over it.
auto& Handlers() {
  // A local static is built on first use, so handlers can be added from any source file, whatever
  // the order of initialization.
  static std::unordered_map<const RecordType*, std::function<void(const Shared<MessageRecord>&)>> handlers;
  return handlers;
}

auto& HandledTwice() {
  static std::vector<const RecordType*> types;
  return types;
}

void CallHandler(const Shared<MessageRecord>& message) {
  const auto handler = Handlers().find(&message->Type());
  if (handler == Handlers().end()) return LogWarning("nothing listens to ", message->Type().name);
  handler->second(message);
}

Args PayloadOf(const AnswerType& answer, const Shared<MessageRecord>& message) {
  Args payload;
  if (answer.payload == AnswerType::Message) payload.emplace_back(message);
  if (answer.payload == AnswerType::Number) payload.emplace_back(answer.number);
  return payload;
}

void Receive(const AnswerType& answer, WireReader& payload) {
  const Shared<MessageRecord> message = answer.message->make();
  try {
    ReadRecord(payload, *answer.message, *message);
  } catch (const GameError& error) {
    throw UnreadableAnswer(error.what());
  }
  Requests().ReceiveAnswer(message);

  // A message without a feedback field counts as a success.
  const int32_t feedback = ReadInt(*message, "feedback", kSuccess);
  if (const int32_t transaction = ReadInt(*message, "transactionId", 0)) {
    Requests().ReceiveAsyncTransactionId(transaction, feedback);
  } else {
    Requests().ReceiveFeedback(feedback);
  }
  // CallFirst stops the && before the refusal is shown, because its handler shows it; CallAlways
  // has it shown and goes on.
  const bool refused =
      answer.route != AnswerRoute::CallFirst && AnswerPorts::Get().ShowGCMessageError(feedback);
  if (refused && answer.route != AnswerRoute::CallAlways) return;
  switch (answer.route) {
    case AnswerRoute::None: return;
    case AnswerRoute::Call:
    case AnswerRoute::CallAlways:
    case AnswerRoute::CallFirst: return CallHandler(message);
    case AnswerRoute::Publish: return AnswerPorts::Get().Publish(answer.dataType, PayloadOf(answer, message));
  }
}

}  // namespace

void RegisterReceivers(ReceiverTable& receivers) {
  for (const RecordType* type : HandledTwice()) LogError(type->name, " has a second handler");
  for (const MessageTable* table : MessageTables()) {
    for (const auto& [request, answer] : table->replies) receivers.Expect(request, answer);
    for (const AnswerType& answer : table->answers) {
      const bool calls = answer.route != AnswerRoute::None && answer.route != AnswerRoute::Publish;
      if (!calls && Handlers().contains(answer.message)) {
        LogError("the handler of ", answer.message->name, " is never called: its list says otherwise");
      }
      // The lambda keeps a reference into the table, which must therefore outlive the receivers.
      receivers.Register(answer.message->id, [&answer](WireReader& payload) { Receive(answer, payload); });
    }
  }
}

void AnswerHandlers::Set(const RecordType& type, Handler handler) {
  // The later handler replaces the earlier; the double is only noted here and logged by
  // RegisterReceivers.
  if (!Handlers().insert_or_assign(&type, std::move(handler)).second) HandledTwice().push_back(&type);
}

}  // namespace game
