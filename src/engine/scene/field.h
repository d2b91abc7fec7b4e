#pragma once

#include <concepts>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/value.h"
#include "engine/scene/class_info.h"

namespace game {

// The names of an enumeration's members at run time: specialise it with
//   static constexpr std::pair<std::string_view, E> kAll[] = {{"Left", E::Left}, ...};
// Two names may share a value.
template <class E>
struct EnumNames {};

// How a stored type goes to and from a value, and into a copy of its component. Specialise it for types that
// a template shall be able to fill.
template <class T>
struct Stored {
  static void Set(T& member, const Value& value) {
    if constexpr (std::is_enum_v<T>) {
      member = Enumerator(value);
    } else if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
      member = Number(value);
    } else {
      member = value.As<T>();
    }
  }
  static Value Get(const T& member) { return Value(member); }
  static void Copy(T& to, const T& from) { to = from; }

 private:
  // A template writes 2 and 2.0 alike; what does not fit throws.
  static T Number(const Value& value) {
    if (value.Is<int32_t>()) return static_cast<T>(value.As<int32_t>());
    if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(value.Is<float>() ? static_cast<double>(value.As<float>()) : value.As<double>());
    } else {
      return value.As<T>();
    }
  }
  static T Enumerator(const Value& value) {
    if constexpr (requires { EnumNames<T>::kAll; }) {
      if (value.Is<std::string_view>()) {
        for (const auto& [name, member] : EnumNames<T>::kAll) {
          if (name == value.As<std::string_view>()) return member;
        }
      }
    }
    return value.Is<int32_t>() ? static_cast<T>(value.As<int32_t>()) : value.As<T>();
  }
};

// Vectors are written as lists of numbers.
template <class T>
struct StoredVector {
  static void Set(T& member, const Value& value);
  static Value Get(const T& member) { return Value(member); }
  static void Copy(T& to, const T& from) { to = from; }
};
template <>
struct Stored<Vec2> : StoredVector<Vec2> {};
template <>
struct Stored<Vec3> : StoredVector<Vec3> {};

template <class T>
struct Stored<Ref<T>> {
  static void Set(Ref<T>& member, const Value& value) {
    member = value.IsNone() ? Ref<T>() : value.As<Ref<T>>();
  }
  static Value Get(const Ref<T>& member) { return Value(member); }
  static void Copy(Ref<T>& to, const Ref<T>& from) { to.CopyFrom(from); }
};

// Colours are written "F8EBD1", or "F8EBD180" with an alpha.
template <>
struct Stored<Color> {
  static void Set(Color& member, const Value& value);
  static Value Get(const Color& member);
  static void Copy(Color& to, const Color& from) { to = from; }
};

template <class T>
struct Stored<std::vector<T>> {
  static void Set(std::vector<T>& member, const Value& value) {
    member.clear();
    for (const Value& item : *value.As<Shared<List<Value>>>()) Stored<T>::Set(member.emplace_back(), item);
  }
  static Value Get(const std::vector<T>& member) {
    auto list = MakeShared<List<Value>>();
    for (const T& item : member) list->push_back(Stored<T>::Get(item));
    return Value(list);
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from) {
    to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) Stored<T>::Copy(to[i], from[i]);
  }
};

// Types whose texts in a template name methods to call.
template <class T>
inline constexpr bool kHoldsActions = false;

// How a type of fields is filled, read and copied.
struct MemberType {
  const std::type_info* type;  // for a reference, its target's
  const ClassInfo* target;     // the class that a reference points to; null for other types
  bool actions;                // its texts name methods
  void (*set)(const MemberType& type, void* member, const Value& value);
  Value (*get)(const void* member);
  void (*copy)(void* to, const void* from);
};

// What is known of one declared field.
struct FieldInfo : MemberType {
  std::string name;
  int32_t offset;  // from the component's address
};

namespace detail {

// Searches the scene for the component that has this field, to name both.
[[noreturn]] void ThrowMissingField(const void* field, const std::type_info& type);

template <class T>
inline constexpr const ClassInfo* kTarget = nullptr;
template <class T>
inline constexpr const ClassInfo* kTarget<std::vector<Ref<T>>> = &class_info<T>;

template <class T>
inline constexpr MemberType kMemberType = {
    &typeid(T),
    kTarget<T>,
    kHoldsActions<T>,
    [](const MemberType&, void* to, const Value& value) { Stored<T>::Set(*static_cast<T*>(to), value); },
    [](const void* from) { return Stored<T>::Get(*static_cast<const T*>(from)); },
    [](void* to, const void* from) { Stored<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from)); }};

// Noted only while an instance of a class is made to learn its fields.
void NoteMember(const char* name, void* member, const MemberType& type);
void NoteField(const char* name, Reference* member, const ClassInfo& target);
template <class T>
void NoteField(const char* name, T* member) {
  NoteMember(name, member, kMemberType<T>);
}
// The usual types, compiled once.
void NoteField(const char* name, bool* member);
void NoteField(const char* name, int32_t* member);
void NoteField(const char* name, float* member);
void NoteField(const char* name, std::string* member);

}  // namespace detail

// Classes that a field holds by value. Every other class is a thing in the scene, held by reference; it may
// still be incomplete where the field is declared.
template <class T>
inline constexpr bool kHeldByValue = false;
template <>
inline constexpr bool kHeldByValue<std::string> = true;
template <>
inline constexpr bool kHeldByValue<Vec2> = true;
template <>
inline constexpr bool kHeldByValue<Vec3> = true;
template <>
inline constexpr bool kHeldByValue<Color> = true;
template <class T>
inline constexpr bool kHeldByValue<std::vector<T>> = true;

// A member that a template fills and a copy keeps: Field<UILabel> title{"title"} is a reference to a
// component, node or asset, Field<float> delay{"delay", 0.2f} a plain value. The name is noted once for the
// class; an instance holds the bare value.
template <class T>
class Field : public Ref<T> {
 public:
  explicit Field(const char* name) { detail::NoteField(name, this, detail::class_info<T>); }
  Field(const Field&) = delete;
  Field& operator=(Ref<T> target) {
    Ref<T>::operator=(target);
    return *this;
  }

  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = this->Get();
    if (!target) detail::ThrowMissingField(static_cast<const Ref<T>*>(this), typeid(T));
    return *target;
  }
};

template <class T>
requires kHeldByValue<T>
class Field<T> : public T {
 public:
  explicit Field(const char* name, T value = T()) : T(std::move(value)) {
    detail::NoteField(name, static_cast<T*>(this));
  }
  Field(const Field&) = delete;
  Field& operator=(T value) {
    T::operator=(std::move(value));
    return *this;
  }
};

template <class T>
requires std::is_scalar_v<T>
class Field<T> {
 public:
  explicit Field(const char* name, T value = T()) : value_(value) { detail::NoteField(name, &value_); }
  Field(const Field&) = delete;
  Field& operator=(T value) {
    value_ = value;
    return *this;
  }
  operator T() const { return value_; }
  T operator+=(T more) { return value_ += more; }
  T operator-=(T less) { return value_ -= less; }

 private:
  T value_;
};

}  // namespace game
