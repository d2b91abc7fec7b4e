#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "scripting/domain.h"

namespace game::scripting {

// The native part of a script object whose class derives from a class of the game. It forwards that class's
// virtual operations to the script's overrides.
class Carrier {
 public:
  virtual ~Carrier() = default;
  void Bind(Shared<ScriptValue> object) { object_ = std::move(object); }
  // Made at the first use, so that each copy of a node has its own. Null without a script class.
  const Shared<ScriptValue>& ScriptObject();

 protected:
  // No value if the script has no such method or is running it: then the base runs, which is how an override
  // calls its base.
  std::optional<Value> Forward(std::string_view method, const Args& args = {});
  // For what runs in every frame. Clears `runs` if the method is missing or fails, so that an error is logged
  // once.
  void ForwardEachFrame(std::string_view method, bool& runs, const Args& args = {});

  Field<std::string> script_{"script"};  // the name of the class

 private:
  Shared<ScriptValue> object_;
  std::vector<std::string_view> running_;  // the methods that have not returned yet
};

// The script object that a native value carries, or null.
Shared<ScriptValue> ScriptObjectOf(const Value& value);

}  // namespace game::scripting
