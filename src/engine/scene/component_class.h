#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/asset.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/task.h"

namespace game {

// An operation that buttons, messages, delayed calls and scripts reach by name.
struct Method {
  using Thunk = std::function<Value(Component&, const Args&)>;

  template <class T, class Result, class... Parameters>
  Method(const char* name, Result (T::*method)(Parameters...))
      : name(name), parameters{typeid(Parameters)...} {
    call = [method](Component& component, const Args& args) {
      return Call(component, method, args, std::index_sequence_for<Parameters...>());
    };
  }

  std::string name;
  std::vector<std::type_index> parameters;
  Thunk call;

 private:
  template <class T, class Result, class... Parameters, size_t... I>
  static Value Call(Component& component, Result (T::*method)(Parameters...), const Args& args,
                    std::index_sequence<I...>) {
    if (args.size() < sizeof...(Parameters)) {
      throw GameError(Join(sizeof...(Parameters), " arguments needed, ", args.size(), " given"));
    }
    T& target = dynamic_cast<T&>(component);
    // A method that waits goes on by itself.
    if constexpr (std::is_void_v<Result> || std::is_same_v<Result, KXTask<>>) {
      (target.*method)(Argument<Parameters>(args[I])...);
      return {};
    } else {
      return Value((target.*method)(Argument<Parameters>(args[I])...));
    }
  }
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

// What the engine knows of a class of components: its name, fields, methods, and which callbacks it
// overrides.
class ClassInfo {
 public:
  struct Traits {
    const std::type_info* type;
    std::unique_ptr<Component> (*make)();  // null for an abstract class
    bool (*is_instance)(const Object*);
    bool is_asset;
    UpdateGroup group;
    bool starts, updates, fixed_updates, late_updates;
  };

  explicit ClassInfo(const Traits& traits);

  const std::string& Name() const { return name_; }
  const Traits& GetTraits() const { return traits_; }
  bool IsAsset() const { return traits_.is_asset; }
  const std::vector<FieldInfo>& Fields() const;
  const FieldInfo* FindField(std::string_view name) const;
  // Own methods first, then those that registered base classes offer.
  const Method* FindMethod(std::string_view name) const;
  // Names of the methods that can be called, own ones first.
  std::vector<std::string_view> MethodNames() const;

  // A registered class by name, or null.
  static const ClassInfo* Find(std::string_view name);
  static const std::vector<ClassInfo*>& All();

 private:
  template <class T>
  friend class ComponentClass;
  void Register(const char* name, std::initializer_list<Method> methods);
  void Learn() const;

  Traits traits_;
  std::string name_;
  std::vector<Method> methods_;
  mutable bool learned_ = false;
  mutable std::vector<FieldInfo> fields_;
  mutable std::vector<const Method*> all_methods_;
  mutable std::unordered_map<std::string_view, const Method*> methods_by_name_;
};

namespace detail {
template <class T>
ClassInfo& MutableClassOf() {
  static ClassInfo* info = [] {
    ClassInfo::Traits traits = {};
    traits.type = &typeid(T);
    traits.is_instance = [](const Object* object) { return dynamic_cast<const T*>(object) != nullptr; };
    traits.is_asset = std::is_base_of_v<Asset, T>;
    if constexpr (std::is_base_of_v<Component, T>) {
      if constexpr (std::is_default_constructible_v<T>) {
        traits.make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
      }
      traits.group = T::kUpdateGroup;
      traits.starts = !std::is_same_v<decltype(&T::OnStart), void (Component::*)()>;
      traits.updates = !std::is_same_v<decltype(&T::OnUpdate), void (Component::*)()>;
      traits.fixed_updates = !std::is_same_v<decltype(&T::OnFixedUpdate), void (Component::*)()>;
      traits.late_updates = !std::is_same_v<decltype(&T::OnLateUpdate), void (Component::*)()>;
    }
    return new ClassInfo(traits);
  }();
  return *info;
}
}  // namespace detail

template <class T>
const ClassInfo& ClassOf() {
  return detail::MutableClassOf<T>();
}

// Registers a class under the name that templates use, with the methods that can be called by name. One
// static object a class, beside its code:
//   static const ComponentClass<UIMail> kClass("UIMail", {{"OnTakeClick", &UIMail::OnTakeClick}});
template <class T>
class ComponentClass {
 public:
  explicit ComponentClass(const char* name, std::initializer_list<Method> methods = {}) {
    detail::MutableClassOf<T>().Register(name, methods);
  }
};

}  // namespace game
