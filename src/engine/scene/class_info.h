#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/scene/component.h"

namespace game {

struct FieldInfo;
struct Method;
struct MethodTraits;

// What the engine knows of a class of components: its name, fields, methods, and which callbacks it
// overrides. Assets, nodes and interfaces have one too, as the targets of references.
class ClassInfo {
 public:
  struct Traits {
    const std::type_info* type;
    bool (*is_instance)(const Object*);
    bool is_asset;
    // Null for an abstract class, and until the class is registered or asked for by ClassOf.
    std::unique_ptr<Component> (*make)() = nullptr;
    UpdateGroup group = UpdateGroup::Others;
    bool starts = false, updates = false, fixed_updates = false, late_updates = false;
  };

  constexpr explicit ClassInfo(const Traits& traits) : traits_(traits) {}

  const std::string& Name() const;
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

  // For ClassOf and ComponentClass. An empty name stands for the type's own.
  const ClassInfo& WithTraits(const Traits& traits);
  void Register(const Traits& traits, std::string_view name, std::span<const MethodTraits> methods);
  void Register(const Traits& traits, std::string_view name, std::initializer_list<Method> methods);

 private:
  struct Known;
  Known& Knowledge() const;
  const Known& Learnt() const;

  Traits traits_;
  mutable Known* known_ = nullptr;
};

namespace detail {

template <class T>
constexpr ClassInfo::Traits PlainTraits() {
  return {.type = &typeid(T),
          .is_instance = [](const Object* object) { return dynamic_cast<const T*>(object) != nullptr; },
          .is_asset = std::is_base_of_v<Asset, T>};
}

// Constant data, so that whoever only refers to a class compiles nothing of it.
template <class T>
inline constinit ClassInfo class_info{PlainTraits<T>()};

}  // namespace detail
}  // namespace game
