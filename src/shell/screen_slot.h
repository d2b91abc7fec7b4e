#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/shared.h"

namespace game {

// Lets a store speak to a screen through the interface I; while no such screen is open, nothing happens.
//
//   store:   ScreenSlot<BagView>::Call(&BagView::ShowNewItem, id);
//   screen:  void OnOpen(const Args&) override { Keep(ScreenSlot<BagView>::Fill(*this)); }
template <class I>
class ScreenSlot {
 public:
  // The screen is in the slot for as long as the token lives; of several, the newest counts.
  [[nodiscard]] static Shared<Record> Fill(I& screen) { return MakeShared<Filling>(screen); }

  static Ptr<I> Get() { return fillings_.empty() ? nullptr : &fillings_.back()->screen; }

  // Returns what the method returns; without a screen, that type's default.
  template <class Method, class... Arguments>
  static auto Call(Method method, Arguments&&... args) {
    using Result = std::decay_t<std::invoke_result_t<Method, I&, Arguments...>>;
    if (const Ptr<I> screen = Get()) return std::invoke(method, *screen, std::forward<Arguments>(args)...);
    return Result();
  }

 private:
  struct Filling : Record {
    explicit Filling(I& screen) : screen(screen) { fillings_.push_back(this); }
    ~Filling() override { std::erase(fillings_, this); }
    I& screen;
  };
  static inline std::vector<Filling*> fillings_;
};

}  // namespace game
