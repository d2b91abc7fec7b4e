#pragma once

#include <array>
#include <cstring>
#include <functional>

#include "engine/base/ref.h"

namespace game {

// A callback that knows its owner: two are equal when object and operation are, and it is not called once its
// owner is destroyed. Made from an object and its method, as in `{this, &Panel::Redraw}`, or from a free
// callable, which equals only itself.
template <class... Args>
class Callback {
 public:
  Callback() = default;
  template <class T, class Base>
  requires std::is_base_of_v<Base, T> Callback(T* owner, void (Base::*method)(Args...))
      : owner_(static_cast<Object*>(owner)),
        owned_(true),
        call_([owner, method](Args... args) { (owner->*method)(std::forward<Args>(args)...); }) {
    static_assert(sizeof(method) <= sizeof(operation_));
    std::memcpy(operation_.data(), &method, sizeof(method));
  }
  template <class F>
  requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::decay_t<F>, Callback>) Callback(F call)
      : call_(std::move(call)) {
    operation_[0] = ++last_free_;
  }
  // A free callable that ends with its owner.
  template <class F>
  requires std::is_invocable_v<F&, Args...> Callback(Object* owner, F call) : Callback(std::move(call)) {
    owner_ = owner;
    owned_ = true;
  }

  explicit operator bool() const { return call_ && Alive(); }
  bool Alive() const { return !owned_ || owner_; }
  Ref<Object> Owner() const { return owner_; }  // null for a free callable
  void operator()(Args... args) const {
    if (*this) call_(std::forward<Args>(args)...);
  }
  bool operator==(const Callback& other) const {
    return owner_.Id() == other.owner_.Id() && operation_ == other.operation_;
  }

 private:
  static inline uintptr_t last_free_ = 0;
  Ref<Object> owner_;
  bool owned_ = false;
  std::array<uintptr_t, 2> operation_ = {};
  std::function<void(Args...)> call_;
};

// Calls its listeners in order. A call walks what was there when it began: a listener removed meanwhile still
// runs, an added one does not, one whose owner is gone is skipped. An exception ends one listener only.
template <class... Args>
class Signal {
 public:
  using Listener = Callback<Args...>;

  // Twice added runs twice.
  void Add(Listener listener) { Own().push_back(std::move(listener)); }
  void AddOnce(Listener listener) {
    if (!Has(listener)) Add(std::move(listener));
  }
  template <class T, class Base>
  void Add(T* owner, void (Base::*method)(Args...)) {
    Add(Listener(owner, method));
  }
  template <class T, class Base>
  void AddOnce(T* owner, void (Base::*method)(Args...)) {
    AddOnce(Listener(owner, method));
  }
  // Removes the first equal listener.
  void Remove(const Listener& listener) {
    if (!Has(listener)) return;
    auto& own = Own();  // where a dead one is gone already
    const auto found = std::find(own.begin(), own.end(), listener);
    if (found != own.end()) own.erase(found);
  }
  template <class T, class Base>
  void Remove(T* owner, void (Base::*method)(Args...)) {
    Remove(Listener(owner, method));
  }
  // Replaces all listeners by one.
  void Assign(Listener listener) {
    Clear();
    Add(std::move(listener));
  }
  void Clear() { listeners_ = nullptr; }

  bool Has(const Listener& listener) const {
    return listeners_ && std::find(listeners_->begin(), listeners_->end(), listener) != listeners_->end();
  }
  bool Empty() const { return !listeners_ || listeners_->empty(); }

  void operator()(Args... args) const {
    const Shared<List<Listener>> walked = listeners_;
    if (!walked) return;
    for (const Listener& listener : *walked) {
      Guarded("listener", [&] { listener(args...); });
    }
  }

 private:
  // The list to change: a copy while a call walks the old one. Dead listeners leave here.
  List<Listener>& Own() {
    if (!listeners_) {
      listeners_ = MakeShared<List<Listener>>();
    } else if (listeners_->Owners() > 1) {
      listeners_ = MakeShared<List<Listener>>(*listeners_);
    }
    std::erase_if(*listeners_, [](const Listener& listener) { return !listener.Alive(); });
    return *listeners_;
  }

  Shared<List<Listener>> listeners_;
};

}  // namespace game
