#pragma once

#include <functional>
#include <sstream>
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

// Joins its arguments as text.
template <class... Parts>
std::string Join(const Parts&... parts) {
  std::ostringstream out;
  (out << ... << parts);
  return std::move(out).str();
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
