#pragma once

#include <cstdint>
#include <functional>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/base/error.h"

namespace game {

[[noreturn]] void ThrowNone(const std::type_info& type);
[[noreturn]] void ThrowBadCast(const std::type_info& from, const std::type_info& to);

// Base of everything that several owners hold through Shared<T>. The count belongs to the main thread.
class Record {
 public:
  Record() = default;
  Record(const Record&) {}
  Record& operator=(const Record&) { return *this; }
  virtual ~Record() = default;

  uint32_t Owners() const { return owners_; }

 private:
  template <class T>
  friend class Shared;
  mutable uint32_t owners_ = 0;
};

// A counted record with several owners, such as one hero shown on five screens. Using null throws GameError.
template <class T>
class Shared {
 public:
  Shared() = default;
  Shared(std::nullptr_t) {}
  explicit Shared(T* record) : record_(record) { Take(); }
  Shared(const Shared& other) : record_(other.record_) { Take(); }
  Shared(Shared&& other) noexcept : record_(std::exchange(other.record_, nullptr)) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Shared(const Shared<U>& other) : record_(other.Get()) { Take(); }
  ~Shared() { Drop(); }
  Shared& operator=(Shared other) noexcept {
    std::swap(record_, other.record_);
    return *this;
  }

  T* Get() const { return record_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!record_) ThrowNone(typeid(T));
    return *record_;
  }
  explicit operator bool() const { return record_ != nullptr; }

  // The same record as another class: null stays null, a record of a wrong class throws.
  template <class U>
  Shared<U> As() const {
    U* other = dynamic_cast<U*>(record_);
    if (record_ && !other) ThrowBadCast(typeid(*record_), typeid(U));
    return Shared<U>(other);
  }
  template <class U>
  bool Is() const {
    return dynamic_cast<U*>(record_) != nullptr;
  }

  template <class U>
  bool operator==(const Shared<U>& other) const {
    return record_ == other.Get();
  }
  bool operator==(std::nullptr_t) const { return !record_; }

 private:
  void Take() const {
    if (record_) ++static_cast<const Record*>(record_)->owners_;
  }
  void Drop() const {
    if (record_ && --static_cast<const Record*>(record_)->owners_ == 0) delete record_;
  }

  T* record_ = nullptr;
};

template <class T, class... Args>
Shared<T> MakeShared(Args&&... args) {
  return Shared<T>(new T(std::forward<Args>(args)...));
}

// A counted list. Where a Shared<List<T>> may be absent, null and empty differ.
template <class T>
class List : public Record, public std::vector<T> {
 public:
  using std::vector<T>::vector;
  List(std::vector<T> items) : std::vector<T>(std::move(items)) {}

  // Checked access: a bad index throws GameError.
  T& At(size_t index) {
    if (index >= this->size()) throw GameError(Join("index ", index, " in a list of ", this->size()));
    return (*this)[index];
  }
  const T& At(size_t index) const { return const_cast<List*>(this)->At(index); }
};

// A row or other long-lived thing that may be missing. Using null throws GameError.
template <class T>
class Ptr {
 public:
  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T* target) : target_(target) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ptr(const Ptr<U>& other) : target_(other.Get()) {}

  T* Get() const { return target_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!target_) ThrowNone(typeid(T));
    return *target_;
  }
  explicit operator bool() const { return target_ != nullptr; }
  bool operator==(const Ptr&) const = default;

 private:
  T* target_ = nullptr;
};

}  // namespace game

template <class T>
struct std::hash<game::Shared<T>> {
  size_t operator()(const game::Shared<T>& shared) const { return std::hash<T*>()(shared.Get()); }
};
