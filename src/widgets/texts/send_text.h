#pragma once

#include "protocol/send.h"

namespace game {

class UIInput;

// A mark for a request that carries the text of an input, to pass to its sender. The text goes once the
// server has accepted it, unless the player has changed it meanwhile; what he has added stays. Null while an
// earlier one is under way.
RequestEnded EmptyWhenDone(UIInput& input);

// `Send` for what is written in an input, which keeps its text until the server has accepted it. However
// often the player taps meanwhile, it is sent once; the other calls end as dropped.
//
//   const auto sending = SendText(*content, ClubCGMessage::CG_Send_Mail, content->Value());
//   const auto sent = co_await sending;
//   if (sent) Toast("Club_MailSent");
template <class Answer = void, class Sender, class... Arguments>
KXTask<Outcome<Answer>> SendText(UIInput& input, Sender sender, const Arguments&... args) {
  const KXTaskProducer<Outcome<Answer>> producer;
  if (const RequestEnded ended = EmptyWhenDone(input)) {
    sender(args..., true, [producer, ended](const RequestEnd& end) {
      ended(end);
      producer->TrySetResult(OutcomeOf<Answer>(end));
    });
  } else {
    producer->TrySetResult(OutcomeOf<Answer>({RequestEnd::Dropped}));
  }
  return producer->Task();
}

}  // namespace game
