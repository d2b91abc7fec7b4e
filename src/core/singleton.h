#pragma once

// Bases of classes with one object that lasts as long as the process. What belongs to a player is a PerLogin
// value (core/lifetime.h) instead, and a service that tests replace is Singular (engine/base/singular.h).
namespace game {

// Made at the first use, on any thread. After a constructor has thrown, the next use tries again.
template <class T>
class Singleton {
 public:
  static T& Instance() {
    static T* const s_singleton = new T();  // not destroyed at exit, when its users may still run
    return *s_singleton;
  }
};

namespace KXCore {

// For the main thread. InitSingleton may already use Instance().
template <class T>
class Singleton {
 public:
  virtual ~Singleton() = default;
  virtual void InitSingleton() {}

  static T& Instance() {
    if (!ms_instance_) {
      ms_instance_ = new T();
      ms_instance_->InitSingleton();
    }
    return *ms_instance_;
  }

 private:
  static inline T* ms_instance_ = nullptr;
};

}  // namespace KXCore
}  // namespace game
