#pragma once

#include <concepts>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

namespace game {

enum class LogKind { Info, Warning, Error, Exception };

// Writes one line to the console and hands it to the listener. Callable from any thread.
void Log(LogKind kind, std::string_view text);

// The listener sees every line, on the thread that wrote it. Lines written by the listener itself only reach
// the console.
using LogListener = std::function<void(LogKind, std::string_view text)>;
void SetLogListener(LogListener listener);

// One argument of Join(): a text, a character or a number. Most files join texts, so this stays small to
// compile.
class JoinPart {
 public:
  JoinPart(std::string_view text) : text_(text) {}
  JoinPart(const std::string& text) : text_(text) {}
  JoinPart(const char* text) : text_(text) {}
  JoinPart(char letter) : text_(digits_, 1) { digits_[0] = letter; }
  template <std::signed_integral T>
  JoinPart(T number) : JoinPart(Digits(), static_cast<long long>(number)) {}
  template <std::unsigned_integral T>
  JoinPart(T number) : JoinPart(Digits(), static_cast<unsigned long long>(number)) {}
  template <std::floating_point T>
  JoinPart(T number) : JoinPart(Digits(), static_cast<double>(number)) {}  // six digits
  JoinPart(const JoinPart&) = delete;

  std::string_view Text() const { return text_; }

 private:
  struct Digits {};
  JoinPart(Digits, long long number);
  JoinPart(Digits, unsigned long long number);
  JoinPart(Digits, double number);

  std::string_view text_;
  char digits_[24];
};
std::string JoinAll(std::initializer_list<JoinPart> parts);

// Joins its arguments as text.
template <class... Parts>
std::string Join(const Parts&... parts) {
  return JoinAll({parts...});
}

template <class... Parts>
void LogInfo(const Parts&... parts) {
  Log(LogKind::Info, Join(parts...));
}
template <class... Parts>
void LogWarning(const Parts&... parts) {
  Log(LogKind::Warning, Join(parts...));
}
template <class... Parts>
void LogError(const Parts&... parts) {
  Log(LogKind::Error, Join(parts...));
}

}  // namespace game
