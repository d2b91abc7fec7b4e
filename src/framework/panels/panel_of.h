#pragma once

#include <type_traits>

#include "framework/panels/open.h"
#include "framework/panels/panel.h"

namespace game {

namespace detail {

void CheckArguments(const Args& args, size_t needed);
int64_t NumberIn(const Value& value);  // a whole number, truth value or enumerator

// What tables and scripts give may be of another kind.
template <class T>
T TakeArgument(const Args& args, size_t index) {
  if (index >= args.size() || args[index].IsNone()) return T();
  if constexpr (std::is_same_v<T, Value>) {
    return args[index];
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    return static_cast<T>(NumberIn(args[index]));
  } else {
    return args[index].As<T>();
  }
}

template <class Base, size_t needed, class... Parameters>
class OpensWith : public Base {
 public:
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Woverloaded-virtual"
  void OnOpen(const Args& args) final {
    CheckArguments(args, needed);
    Take(args, std::index_sequence_for<Parameters...>());
  }
#pragma GCC diagnostic pop
  virtual void OnOpen(Parameters... values) = 0;

 private:
  template <size_t... I>
  void Take(const Args& args, std::index_sequence<I...>) {
    OnOpen(TakeArgument<Parameters>(args, I)...);
  }
};

template <class Base, size_t needed, class... Parameters>
std::type_identity<OpensWith<Base, needed, Parameters...>> BaseFor(const PanelId<needed, Parameters...>&);

}  // namespace detail

// Base of a screen that opens with what its id declares:
//   class FbStarAwardUIpanel : public PanelOf<panels::FbStarAwardUIpanel> {
//    public:
//     void OnOpen(int32_t level, int32_t box) override;
template <const auto& id, class Base = UIPanelCtrlBase>
using PanelOf = typename decltype(detail::BaseFor<Base>(id))::type;

}  // namespace game
