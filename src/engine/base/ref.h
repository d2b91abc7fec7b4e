#pragma once

#include <cstdint>
#include <functional>
#include <typeinfo>

#include "engine/base/shared.h"

namespace game {

// Base of all that lives in a scene or is loaded as an asset. Every object has an id that is never 0 and
// never used again.
class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object() { Forget(); }

  int32_t Id() const { return id_; }

  // While a subtree is being copied, each original knows its twin in the copy.
  void SetTwin(Object* twin) { twin_ = twin; }
  Object* Twin() const { return twin_; }

 protected:
  Object();
  // From now on every reference to this object reads as null, though its memory may outlive the call.
  void Forget();

 private:
  friend class Reference;
  uint32_t slot_;
  int32_t id_;
  Object* twin_ = nullptr;
};

namespace detail {
struct ObjectSlot {
  Object* object = nullptr;
  int32_t id = 0;
};
extern ObjectSlot* object_slots;  // slot 0 always reads as null
}  // namespace detail

// What all references hold, whatever they point to.
class Reference {
 public:
  Reference() = default;
  explicit Reference(const Object& object) {
    // An object that is already forgotten gives a reference to null.
    if (detail::object_slots[object.slot_].id != object.id_) return;
    slot_ = object.slot_;
    id_ = object.id_;
  }

  Object* Target() const {
    const detail::ObjectSlot& slot = detail::object_slots[slot_];
    return slot.id == id_ ? slot.object : nullptr;
  }
  // Copies `from`; inside a subtree that is being copied, the reference turns to the copy.
  void CopyFrom(const Reference& from) {
    *this = from;
    const Object* object = Target();
    if (object && object->twin_) *this = Reference(*object->twin_);
  }

  // The id stays readable after the object is gone: use it as a key.
  int32_t Id() const { return id_; }

 private:
  uint32_t slot_ = 0;
  int32_t id_ = 0;
};

// A weak reference to an object: reads as null once the object is destroyed, everywhere and for ever. Using
// null throws GameError.
template <class T>
class Ref : public Reference {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (object) Reference::operator=(Reference(*object));
  }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Reference(other) {}

  T* Get() const { return static_cast<T*>(Target()); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) ThrowNone(typeid(T));
    return *object;
  }
  explicit operator bool() const { return Target() != nullptr; }

  // The same object as another class, or null.
  template <class U>
  Ref<U> As() const {
    return Ref<U>(dynamic_cast<U*>(Get()));
  }

  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return !Get(); }
};

}  // namespace game

template <class T>
struct std::hash<game::Ref<T>> {
  size_t operator()(const game::Ref<T>& ref) const { return std::hash<int32_t>()(ref.Id()); }
};
