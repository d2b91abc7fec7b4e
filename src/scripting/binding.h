#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/field.h"
#include "scripting/domain.h"
#include "shell/script_entries.h"

// What scripts may call is listed as lambdas; their parameter types say how the arguments are converted:
//
//   const BoundModule kMail("MailDataCenter", {{"Find", [](int64_t key) { return FindMail(key); }}});
//   const BoundClass kNode(IsA<Node>, {{"Destroy", [](Node& node) { node.Destroy(); }}});
namespace game::scripting {

template <class T>
Value ToScript(T&& value) {
  using Plain = std::remove_cvref_t<T>;
  if constexpr (std::is_base_of_v<Object, Plain>) {
    return &value;
  } else if constexpr (std::is_same_v<Plain, size_t>) {
    return static_cast<int64_t>(value);
  } else if constexpr (std::is_same_v<Plain, Color>) {
    return ToScript(std::vector{value.r, value.g, value.b, value.a});
  } else if constexpr (requires { value->table; }) {  // a table's row
    return value ? Value(MakeShared<RowArgument>(*value)) : Value();
  } else if constexpr (requires { value->emplace_back(); }) {  // a message's list
    return value ? ToScript(*value) : Value(MakeShared<List<Value>>());
  } else if constexpr (!std::is_convertible_v<Plain, std::string_view> && requires { value.begin(); }) {
    const auto list = MakeShared<List<Value>>();
    for (const auto& item : value) list->push_back(ToScript(item));
    return list;
  } else {
    return value;
  }
}

int64_t ToInteger(const Value& value);  // a fraction throws
double ToNumber(const Value& value);
const ClassInfo& ComponentClassNamed(const std::string& name);  // an unknown name throws

// A missing argument is the type's default, save where a reference is asked for.
template <class T>
struct FromScript {
  static T Get(const Value& value) {
    if (value.IsNone()) return T();
    if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(ToNumber(value));
    } else if constexpr (std::is_enum_v<T> || (std::is_integral_v<T> && !std::is_same_v<T, bool>)) {
      return static_cast<T>(ToInteger(value));
    } else if constexpr (std::is_same_v<T, Value>) {
      return value;
    } else if constexpr (kHeldByValue<T> && !std::is_same_v<T, std::string>) {
      T result;
      Stored<T>::Set(result, value);
      return result;
    } else {
      return value.As<T>();
    }
  }
};
template <class T>
struct FromScript<T&> {
  static T& Get(const Value& value) {
    using Holder = std::conditional_t<std::is_base_of_v<Object, T>, Ref<T>, Shared<T>>;
    return *value.As<Holder>();
  }
};
template <class T>
struct FromScript<std::vector<T>> {
  static std::vector<T> Get(const Value& value) {
    std::vector<T> items;
    if (value.IsNone()) return items;
    for (const Value& item : *value.As<Shared<List<Value>>>()) items.push_back(FromScript<T>::Get(item));
    return items;
  }
};
template <class... Parameters>
struct FromScript<Callback<Parameters...>> {
  static Callback<Parameters...> Get(const Value& value) {
    if (value.IsNone()) return {};
    return [function = value.As<Shared<ScriptValue>>()](Parameters... args) {
      const Shared<ScriptValue> running = function;  // it may replace the callback that holds it
      running->Call({ToScript(args)...});
    };
  }
};

// One that answers.
template <class Result, class... Parameters>
struct FromScript<std::function<Result(Parameters...)>> {
  static std::function<Result(Parameters...)> Get(const Value& value) {
    if (value.IsNone()) return {};
    return [function = value.As<Shared<ScriptValue>>()](Parameters... args) {
      return FromScript<Result>::Get(function->Call({ToScript(args)...}));
    };
  }
};

// One function of the game under the name by which scripts call it.
struct Binding {
  template <class Lambda>
  Binding(const char* name, Lambda) : name(name), call(Thunk<Lambda>(&Lambda::operator())) {}

  const char* name;
  Value (*call)(const Args&);

 private:
  static const Value& At(const Args& args, size_t index);

  template <class Lambda, class Result, class... Parameters>
  static auto Thunk(Result (Lambda::*)(Parameters...) const) {
    return [](const Args& args) {
      return [&]<size_t... index>(std::index_sequence<index...>) {
        if constexpr (std::is_void_v<Result>) {
          Lambda()(FromScript<Parameters>::Get(At(args, index))...);
          return Value();
        } else {
          return ToScript(Lambda()(FromScript<Parameters>::Get(At(args, index))...));
        }
      }
      (std::index_sequence_for<Parameters...>());
    };
  }
};

// A global table of functions. Several files may add to one name.
struct BoundModule {
  BoundModule(const char* name, std::initializer_list<Binding> functions);
  static const std::vector<const BoundModule*>& All();

  const char* name;
  std::vector<Binding> functions;
};

template <class T>
bool IsA(const Value& value) {
  if constexpr (std::is_base_of_v<Object, T>) {
    return value.Is<Ref<T>>();
  } else if constexpr (std::is_base_of_v<Record, T>) {
    return value.Is<Shared<T>>();
  } else {
    return value.Is<T>();
  }
}

// What objects of a class offer beside their declared fields and registered methods. Each binding takes the
// object first.
struct BoundClass {
  using Bindings = std::initializer_list<Binding>;
  BoundClass(bool (*is)(const Value&), Bindings methods, Bindings getters = {}, Bindings setters = {});
  static const Binding* Find(const Value& self, std::vector<Binding> BoundClass::*kind,
                             std::string_view name);

  bool (*is)(const Value&);
  std::vector<Binding> methods, getters, setters;
};

}  // namespace game::scripting
