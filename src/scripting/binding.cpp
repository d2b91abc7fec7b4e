/*
 * Converts script values to numbers and finds bound functions by name. Modules and classes
 * register their own address when constructed, so they must stay in place as long as they can be
 * looked up.
 */
#include "scripting/binding.h"

#include <cmath>

#include "engine/scene/component_class.h"

namespace game::scripting {
namespace {

template <class T>
std::vector<const T*>& Registry() {
  // Made at first use, so static objects in other files can register in whatever order they are
  // initialised.
  static std::vector<const T*> all;
  return all;
}

}  // namespace

int64_t ToInteger(const Value& value) {
  if (value.Is<int32_t>()) return value.As<int32_t>();
  // Only whole doubles are taken: 3.0 gives 3, while 3.5 goes on to As<int64_t>.
  if (value.Is<double>() && value.As<double>() == std::trunc(value.As<double>()))
    return TruncTo<int64_t>(value.As<double>());
  return value.As<int64_t>();
}

double ToNumber(const Value& value) {
  // Doubles are taken first, to keep their fraction.
  return value.Is<double>() ? value.As<double>() : static_cast<double>(ToInteger(value));
}

const ClassInfo& ComponentClassNamed(const std::string& name) {
  const ClassInfo* type = ClassInfo::Find(name);
  if (!type) throw GameError(Join("no component class ", name));
  return *type;
}

const Value& Binding::At(const Args& args, size_t index) {
  // Static, since a reference to it is returned for arguments left out.
  static const Value kMissing;
  return index < args.size() ? args[index] : kMissing;
}

BoundModule::BoundModule(const char* name, std::initializer_list<Binding> functions)
    : name(name), functions(functions) {
  Registry<BoundModule>().push_back(this);
}

const std::vector<const BoundModule*>& BoundModule::All() { return Registry<BoundModule>(); }

BoundClass::BoundClass(bool (*is)(const Value&), Bindings methods, Bindings getters, Bindings setters)
    : is(is), methods(methods), getters(getters), setters(setters) {
  Registry<BoundClass>().push_back(this);
}

// The first match in order of registration wins; null if there is none.
const Binding* BoundClass::Find(const Value& self, std::vector<Binding> BoundClass::*kind,
                                std::string_view name) {
  for (const BoundClass* bound : Registry<BoundClass>()) {
    for (const Binding& binding : bound->*kind) {
      if (binding.name == name && bound->is(self)) return &binding;
    }
  }
  return nullptr;
}

}  // namespace game::scripting
