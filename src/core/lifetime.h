#pragma once

namespace game {

enum class Lifetime { Login, Battle };

// Destroys every PerLogin and PerBattle value, newest first. The next use makes a fresh one.
void ResetPerLogin();
// The same for the PerBattle values alone.
void ResetPerBattle();

namespace detail {
void ResetWith(Lifetime lifetime, void* holder, void (*reset)(void*));
}

// A value that is made at its first use and ends with the login or the battle. Declare it as a static:
//
//   PerLogin<MailState> mails;                   mails->list.push_back(mail);
//   PerLogin<int32_t> chosen{[] { return -1; }};   *chosen = id;
template <class T, Lifetime lifetime>
class Resettable {
 public:
  constexpr Resettable() = default;
  constexpr explicit Resettable(T (*initial)()) : initial_(initial) {}
  Resettable(const Resettable&) = delete;

  T& operator*() {
    if (!value_) Make();
    return *value_;
  }
  T* operator->() { return &**this; }

  void Reset() {
    T* old = value_;
    value_ = nullptr;
    delete old;
  }

 private:
  void Make() {
    value_ = initial_ ? new T(initial_()) : new T();
    detail::ResetWith(lifetime, this, [](void* holder) { static_cast<Resettable*>(holder)->Reset(); });
  }

  T (*initial_)() = nullptr;
  T* value_ = nullptr;  // not destroyed at exit, when what it refers to may be gone
};

template <class T>
using PerLogin = Resettable<T, Lifetime::Login>;
template <class T>
using PerBattle = Resettable<T, Lifetime::Battle>;

}  // namespace game
