/*
 * Connects a native object to its script object, so that an override written in a script can run
 * before the native behaviour. ScriptObject makes the link at first need by calling Host.Attach,
 * Forward calls a method over it, and ForwardEachFrame guards the calls that repeat in each frame.
 * An empty result from Forward tells the caller to do the native work itself.
 */
#include "scripting/carrier.h"

#include <algorithm>

namespace game::scripting {

const Shared<ScriptValue>& Carrier::ScriptObject() {
  if (!object_ && !script_.empty() && ScriptDomain::Exists()) {
    const Value self = dynamic_cast<Object*>(this);
    // With the name cleared, a nested ScriptObject call during Attach returns at once instead of
    // attaching again.
    const std::string name = std::exchange<std::string>(script_, "");  // while it is passed as its bare self
    Guarded(name, [&] { ScriptDomain::Current().CallStatic("Host", "Attach", {name, self}); });
    // A failed attach leaves the name empty, so it is not tried again.
    if (object_) script_ = name;
  }
  return object_;
}

std::optional<Value> Carrier::Forward(std::string_view method, const Args& args) {
  const Shared<ScriptValue> object = ScriptObject();
  if (!object || std::find(running_.begin(), running_.end(), method) != running_.end()) return std::nullopt;
  // The override may destroy its own node.
  struct Running {
    // `calls` lies inside the carrier, so it may be touched only while the object still exists.
    ~Running() {
      if (alive) calls.pop_back();
    }
    Ref<Object> alive;
    std::vector<std::string_view>& calls;
  } running{dynamic_cast<Object*>(this), running_};
  // The list holds views, so the text of `method` must outlive the call.
  running_.push_back(method);
  return object->CallMember(method, args);
}

void Carrier::ForwardEachFrame(std::string_view method, bool& runs, const Args& args) {
  if (!runs) return;
  const Ref<Object> alive = dynamic_cast<Object*>(this);
  bool ran = false;
  Guarded(method, [&] { ran = Forward(method, args).has_value(); });
  if (alive && !ran) runs = false;
}

Shared<ScriptValue> ScriptObjectOf(const Value& value) {
  auto* carrier = dynamic_cast<Carrier*>(value.Or(Ref<Object>()).Get());
  return carrier ? carrier->ScriptObject() : nullptr;
}

}  // namespace game::scripting
