/*
 * Holds what an event sets off and runs it in the order of adding. An entry calls a stored method
 * or a plain callback, and Run reports whether at least one did so. Storing and copying take only
 * the entries whose method has a target, so callbacks stay out of both.
 */
#include "engine/ui/event_list.h"

#include <algorithm>

namespace game {

bool EventDelegate::Execute(const Args& more) const {
  if (isInterceptEvent) return false;
  // A method with a target goes before the call, and only it gets the extra arguments.
  if (action.target) {
    action.Run(more);
    return true;
  }
  if (!call) return false;
  call();
  return true;
}

void EventList::Add(Callback<> call) {
  const auto same = [&](const auto& delegate) { return delegate->call == call && !delegate->action.target; };
  if (std::none_of(delegates_.begin(), delegates_.end(), same)) {
    delegates_.push_back(MakeShared<EventDelegate>(std::move(call)));
  }
}

void EventList::Add(Shared<EventDelegate> delegate) {
  if (std::find(delegates_.begin(), delegates_.end(), delegate) == delegates_.end()) {
    delegates_.push_back(std::move(delegate));
  }
}

void EventList::Remove(const Callback<>& call) {
  // Entries made from a method have an empty call; without the first test, removing an empty
  // callback could erase them.
  std::erase_if(delegates_, [&](const auto& delegate) { return delegate->call && delegate->call == call; });
}

void EventList::Assign(Callback<> call) {
  Clear();
  Add(std::move(call));
}

bool EventList::Run(const Args& more) const {
  bool any = false;
  // Handlers may change the list, or end its widget.
  for (const auto& delegate : std::vector(delegates_)) {
    Guarded("event", [&] { any |= delegate->Execute(more); });
  }
  return any;
}

void Stored<EventList>::Set(EventList& member, const Value& value) {
  std::vector<Action> actions;
  Stored<std::vector<Action>>::Set(actions, value);
  member.Clear();
  for (Action& action : actions) member.Add(MakeShared<EventDelegate>(std::move(action)));
}

Value Stored<EventList>::Get(const EventList& member) {
  auto list = MakeShared<List<Value>>();
  for (const auto& delegate : member.Delegates()) {
    if (delegate->action.target) list->push_back(Stored<Action>::Get(delegate->action));
  }
  return Value(list);
}

void Stored<EventList>::Copy(EventList& to, const EventList& from) {
  to.Clear();
  for (const auto& delegate : from.Delegates()) {
    if (!delegate->action.target) continue;
    Action action;
    Stored<Action>::Copy(action, delegate->action);
    // Only the action is taken over, so the copy of a muted entry is not muted.
    to.Add(MakeShared<EventDelegate>(std::move(action)));
  }
}

}  // namespace game
