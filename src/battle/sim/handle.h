#pragma once

#include <cstdint>
#include <typeinfo>

#include "engine/base/shared.h"

namespace game::battle {

// Names one life of an actor, also in events. Never used twice in a battle; 0 is nobody.
using ActorId = uint32_t;

// Base of pooled objects, which stay in memory for as long as their world.
class Pooled {
 public:
  ActorId Id() const { return id_; }  // 0 while in the pool

 protected:
  ActorId id_ = 0;
};

// A weak reference to one life of a pooled object: null once that life is over. Using null throws GameError.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* target) : target_(target), id_(target ? target->Id() : 0) {}
  Handle(T& target) : Handle(&target) {}

  T* Get() const { return id_ != 0 && target_->Id() == id_ ? static_cast<T*>(target_) : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = Get();
    if (!target) ThrowNone(typeid(T));
    return *target;
  }
  explicit operator bool() const { return id_ != 0 && target_->Id() == id_; }
  ActorId Id() const { return id_; }  // stays after the life is over
  friend bool operator==(const Handle& a, const Handle& b) { return a.id_ == b.id_; }

 private:
  Pooled* target_ = nullptr;
  ActorId id_ = 0;
};

class ActorAIBase;
using ActorRef = Handle<ActorAIBase>;

}  // namespace game::battle
