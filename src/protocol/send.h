#pragma once

#include "engine/task.h"
#include "net/request_sink.h"
#include "protocol/record.h"

namespace game {

// How an awaited request ended. True once the server has done it and the expected answer, if one is named, is
// there; the stores have taken the answer by then, and a refusal has been shown.
template <class Answer = void>
struct Outcome {
  RequestEnd end;
  Shared<Answer> answer;

  explicit operator bool() const { return end == RequestEnd::Done && answer; }
  Answer* operator->() const { return &*answer; }
};

template <>
struct Outcome<void> {
  RequestEnd end;

  explicit operator bool() const { return end == RequestEnd::Done; }
};

template <class Answer>
Outcome<Answer> OutcomeOf(const RequestEnd& end) {
  if constexpr (std::is_void_v<Answer>) {
    return {end};
  } else {
    for (const Shared<Record>& answer : end.answers) {
      if (answer.Is<Answer>()) return {end, answer.As<Answer>()};
    }
    return {end, nullptr};
  }
}

// Sends a request, with the waiting indicator, for a coroutine to await:
//
//   const auto joining = Send<GC_Join_Club_Msg>(ClubCGMessage::CG_Join_Club, id);
//   const auto joined = co_await joining;
//   if (joined) Show(joined->state);
template <class Answer = void, class Sender, class... Arguments>
KXTask<Outcome<Answer>> Send(Sender sender, const Arguments&... args) {
  const KXTaskProducer<Outcome<Answer>> producer;
  sender(args..., true,
         [producer](const RequestEnd& end) { producer->TrySetResult(OutcomeOf<Answer>(end)); });
  return producer->Task();
}

}  // namespace game
