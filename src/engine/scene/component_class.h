#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/scene/class_info.h"
#include "engine/scene/field.h"
#include "engine/task.h"

namespace game {

// An operation that buttons, messages, delayed calls and scripts reach by name.
struct Method {
  using Thunk = std::function<Value(Component&, const Args&)>;

  explicit Method(const MethodTraits& traits);
  template <class T, class Result, class... Parameters>
  Method(const char* name, Result (T::*method)(Parameters...))
      : name(name), parameters{typeid(Parameters)...} {
    call = [method](Component& component, const Args& args) {
      CheckCount(args, sizeof...(Parameters));
      return Call(dynamic_cast<T&>(component), method, args, std::index_sequence_for<Parameters...>());
    };
  }

  template <class T, class Result, class Base, class... Parameters, size_t... I>
  static Value Call(T& target, Result (Base::*method)(Parameters...), const Args& args,
                    std::index_sequence<I...>) {
    // A method that waits goes on by itself.
    if constexpr (std::is_void_v<Result> || std::is_same_v<Result, KXTask<>>) {
      (target.*method)(Argument<Parameters>(args[I])...);
      return {};
    } else {
      return Value((target.*method)(Argument<Parameters>(args[I])...));
    }
  }

  std::string name;
  std::vector<std::type_index> parameters;
  Thunk call;

 private:
  static void CheckCount(const Args& args, size_t needed);
  template <class T>
  static decltype(auto) Argument(const Value& value) {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_same_v<Plain, Value>) {
      return (value);
    } else if constexpr (std::is_pointer_v<Plain>) {
      return value.As<Ref<std::remove_pointer_t<Plain>>>().Get();
    } else {
      return value.As<Plain>();
    }
  }
};

// A method as constant data.
struct MethodTraits {
  const char* signature;  // ends in the method's name and a bracket
  std::span<const std::type_info* const> parameters;
  Value (*call)(Component&, const Args&);
};

namespace detail {

template <class T>
constexpr ClassInfo::Traits ComponentTraits() {
  ClassInfo::Traits traits = PlainTraits<T>();
  if constexpr (std::is_default_constructible_v<T>) {
    traits.make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
  }
  traits.group = T::kUpdateGroup;
  traits.starts = !std::is_same_v<decltype(&T::OnStart), void (Component::*)()>;
  traits.updates = !std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>;
  traits.fixed_updates = !std::is_same_v<decltype(&T::OnFixedUpdate), void (Component::*)()>;
  traits.late_updates = !std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>;
  return traits;
}
template <class T>
inline constexpr ClassInfo::Traits kComponentTraits = ComponentTraits<T>();

template <class... Types>
inline constexpr std::array<const std::type_info*, sizeof...(Types)> kTypes = {&typeid(Types)...};

template <auto kMethod>
constexpr const char* Signature() {
  return __PRETTY_FUNCTION__;
}

template <class T, auto kMethod, class Result, class Base, class... Parameters>
constexpr MethodTraits TraitsOf(Result (Base::*)(Parameters...)) {
  return {Signature<kMethod>(), kTypes<Parameters...>, [](Component& component, const Args& args) {
            return Method::Call(static_cast<T&>(component), kMethod, args,
                                std::index_sequence_for<Parameters...>());
          }};
}

}  // namespace detail

template <class T>
const ClassInfo& ClassOf() {
  if constexpr (std::is_base_of_v<Component, T>) {
    return detail::class_info<T>.WithTraits(detail::kComponentTraits<T>);
  } else {
    return detail::class_info<T>;
  }
}

// Registers a class under the name that templates use, with the methods that can be called by name. One
// static object a class, beside its code:
//   static const ComponentClass<UIMail, &UIMail::OnTakeClick> kClass;
template <class T, auto... kMethods>
class ComponentClass {
 public:
  // Without a name the type's own counts.
  explicit ComponentClass(std::string_view name = {}) {
    detail::class_info<T>.Register(detail::kComponentTraits<T>, name, kTraits);
  }
  // With methods that are made at run time.
  ComponentClass(std::string_view name, std::initializer_list<Method> methods) {
    detail::class_info<T>.Register(detail::kComponentTraits<T>, name, methods);
  }

 private:
  static constexpr std::array<MethodTraits, sizeof...(kMethods)> kTraits = {
      detail::TraitsOf<T, kMethods>(kMethods)...};
};

}  // namespace game
