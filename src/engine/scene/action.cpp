/*
 * Runs a stored method call on a component by name, and converts it to and from a flat value list:
 * target, method, then the arguments.
 */
#include "engine/scene/action.h"

#include "engine/scene/component_class.h"

namespace game {

void Action::Run(const Args& more) const {
  if (!target) return;
  Args all = args;
  // Stored arguments (3) and `more` (7) call the method with (3, 7).
  all.insert(all.end(), more.begin(), more.end());
  target->Call(method, all);
}

void Stored<Action>::Set(Action& member, const Value& value) {
  const auto list = value.As<Shared<List<Value>>>();
  member.target = list->At(0).As<Ref<Component>>();
  member.method = list->At(1).As<std::string>();
  member.args.assign(list->begin() + 2, list->end());
  // A wrong name fails here, when the action is set, rather than when it runs.
  if (!member.target->Class().FindMethod(member.method)) {
    throw GameError(Join(member.target->Class().Name(), " has no method ", member.method));
  }
}

Value Stored<Action>::Get(const Action& member) {
  auto list = MakeShared<List<Value>>();
  list->push_back(member.target);
  list->push_back(member.method);
  list->insert(list->end(), member.args.begin(), member.args.end());
  return Value(list);
}

void Stored<Action>::Copy(Action& to, const Action& from) {
  to = from;
  to.target.CopyFrom(from.target);
}

}  // namespace game
