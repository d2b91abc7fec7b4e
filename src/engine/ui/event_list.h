#pragma once

#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/action.h"

namespace game {

// One thing that an event does: a method that a template names, or a call that code brings along.
class EventDelegate : public Record {
 public:
  explicit EventDelegate(Action action) : action(std::move(action)) {}
  explicit EventDelegate(Callback<> call) : call(std::move(call)) {}

  // False if it is muted or nobody is left to call. `more` follows the stored arguments of a method.
  bool Execute(const Args& more = {}) const;

  Action action;
  Callback<> call;
  bool isInterceptEvent = false;  // muted
};

// What happens on an event, in order. Templates write methods, code adds calls:
//   "onClick": "..:OnTakeClick"            button->onClick.Add(this, &MailPanel::OnTakeClick);
// A method may take what the event brings along, such as the clicked node, or leave it.
class EventList {
 public:
  // Adding what is there already changes nothing.
  void Add(Callback<> call);
  void Add(Shared<EventDelegate> delegate);
  void Remove(const Callback<>& call);
  // Replaces everything by one call.
  void Assign(Callback<> call);
  void Clear() { delegates_.clear(); }

  template <class T, class Base>
  void Add(T* owner, void (Base::*method)()) {
    Add(Callback<>(owner, method));
  }
  template <class T, class Base>
  void Remove(T* owner, void (Base::*method)()) {
    Remove(Callback<>(owner, method));
  }
  template <class T, class Base>
  void Assign(T* owner, void (Base::*method)()) {
    Assign(Callback<>(owner, method));
  }

  // An error ends one entry only. Returns whether any of them ran.
  bool Run(const Args& more = {}) const;
  bool Empty() const { return delegates_.empty(); }
  const std::vector<Shared<EventDelegate>>& Delegates() const { return delegates_; }

 private:
  std::vector<Shared<EventDelegate>> delegates_;
};

template <>
inline constexpr bool kHeldByValue<EventList> = true;
template <>
inline constexpr bool kHoldsActions<EventList> = true;

// Only the methods are stored and copied; calls belong to the code that added them.
template <>
struct Stored<EventList> {
  static void Set(EventList& member, const Value& value);
  static Value Get(const EventList& member);
  static void Copy(EventList& to, const EventList& from);
};

}  // namespace game
