#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/value.h"
#include "engine/clock.h"

namespace game {

// One argument of a format. It only looks at texts, which must outlive it.
class FormatArg {
 public:
  FormatArg(const Value& value);
  FormatArg(bool value) : data_(value) {}
  template <class T>
  requires std::is_integral_v<T> FormatArg(T value) : data_(static_cast<int64_t>(value)) {}
  FormatArg(float value) : data_(value) {}
  FormatArg(double value) : data_(value) {}
  FormatArg(const char* text) : data_(std::string_view(text)) {}
  FormatArg(const std::string& text) : data_(std::string_view(text)) {}
  FormatArg(std::string_view text) : data_(text) {}
  FormatArg(LocalTime time) : data_(time) {}

  // Appends the argument as `format` asks, or returns false.
  bool Write(std::string& out, std::string_view format) const;

 private:
  std::variant<std::monostate, bool, int64_t, float, double, std::string_view, LocalTime, const Value*> data_;
};

// Fills a format that comes from data, such as "{0} of {1,6:N2}" or "{0:00}:{1:00}". After the colon may
// stand
//   N F P D with a number of decimals or digits, or a pattern: 0.## #,##0.0 0.0% +0;-0
//   for a time yyyy MM dd HH hh mm ss
// Numbers round halves away from zero, as they are read in decimals. Null for a format that is broken or asks
// for an argument that is not there.
std::optional<std::string> TryFormat(std::string_view format, std::span<const FormatArg> args);

// The same for code that has no answer to a broken format: it is logged, and the text is empty.
std::string FormatList(std::string_view format, std::span<const FormatArg> args);
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... args) {
  return FormatList(format, std::array<FormatArg, sizeof...(args)>{FormatArg(args)...});
}

// Halves go to the even neighbour: 2.5 becomes 2. For rules that say so; formats round otherwise.
double RoundEven(double number, int decimals = 0);

}  // namespace game
