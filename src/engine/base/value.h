#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <variant>

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/base/shared.h"

namespace game {

// An enumerator together with its enumeration, so that equal numbers of two enumerations differ.
struct EnumValue {
  std::type_index type;
  int32_t number;
  bool operator==(const EnumValue&) const = default;
};

// What events, messages, panel arguments and scripts pass on. Types are exact: an int32 5 is no int64 5.
class Value {
 public:
  // Out of line: the variant's members would otherwise be instantiated in every file.
  Value();
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  Value(std::nullptr_t);
  Value(bool value);
  Value(int32_t value);
  Value(int64_t value);
  Value(float value);
  Value(double value);
  Value(const char* text);
  Value(std::string_view text);
  Value(std::string text);
  Value(Vec2 value);
  Value(Vec3 value);
  Value(EnumValue value);
  Value(Ref<Object> object);
  Value(Shared<Record> record);
  template <class E>
  requires std::is_enum_v<E> Value(E value) : Value(EnumValue{typeid(E), static_cast<int32_t>(value)}) {}
  template <class T>
  requires std::is_base_of_v<Object, T> Value(T* object) : Value(Ref<Object>(object)) {}
  template <class T>
  Value(const Ref<T>& object) : Value(Ref<Object>(object)) {}
  template <class T>
  Value(const Shared<T>& record) : Value(Shared<Record>(record)) {}

  bool IsNone() const;  // also a reference to a destroyed object

  // For T a plain type, an enumeration, Ref<X>, Shared<X>, or List<Value> by Shared.
  template <class T>
  bool Is() const {
    return Find(static_cast<T*>(nullptr)).has_value();
  }
  template <class T>
  T As() const {
    auto found = Find(static_cast<T*>(nullptr));
    if (!found) ThrowWrongType(typeid(T));
    return *std::move(found);
  }
  template <class T>
  T Or(T otherwise) const {
    auto found = Find(static_cast<T*>(nullptr));
    return found ? *std::move(found) : std::move(otherwise);
  }

  std::string Text() const;  // for formats and logs
  bool operator==(const Value& other) const;

 private:
  template <class T>
  std::optional<T> Find(T*) const {
    if constexpr (std::is_enum_v<T>) {
      const auto* value = std::get_if<EnumValue>(&data_);
      if (value && value->type == typeid(T)) return static_cast<T>(value->number);
    } else if constexpr (std::is_same_v<T, std::string_view>) {
      if (const auto* text = std::get_if<std::string>(&data_)) return std::string_view(*text);
    } else {
      if (const T* value = std::get_if<T>(&data_)) return *value;
    }
    return std::nullopt;
  }
  template <class T>
  std::optional<Ref<T>> Find(Ref<T>*) const {
    const auto* object = std::get_if<Ref<Object>>(&data_);
    if (!object) return std::nullopt;
    if constexpr (std::is_same_v<T, Object>) return *object;
    Ref<T> found = object->template As<T>();
    return found ? std::optional(found) : std::nullopt;
  }
  template <class T>
  std::optional<Shared<T>> Find(Shared<T>*) const {
    const auto* record = std::get_if<Shared<Record>>(&data_);
    if (!record || !record->template Is<T>()) return std::nullopt;
    return record->template As<T>();
  }
  [[noreturn]] void ThrowWrongType(const std::type_info& wanted) const;

  std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, EnumValue, Vec2, Vec3,
               Ref<Object>, Shared<Record>>
      data_;
};

// Arguments of a call by name. The list is the callee's own copy; shared objects in it stay shared.
using Args = std::vector<Value>;

}  // namespace game
