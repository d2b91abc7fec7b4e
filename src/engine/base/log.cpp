/*
 * Writes log lines to the console and then to one replaceable listener, and joins values to text.
 * A mutex guards only the listener's pointer; a flag of each thread keeps a listener that logs
 * from calling itself without end. Numbers are written into the JoinPart itself, so their text is
 * good only while the part lives.
 */
#include "engine/base/log.h"

#include <charconv>
#include <cstdio>
#include <iterator>
#include <memory>
#include <mutex>

namespace game {
namespace {

std::mutex listener_mutex;
std::shared_ptr<const LogListener> listener;
thread_local bool inside_listener = false;

// Indexed by LogKind, so the order must match the enum.
constexpr const char* kNames[] = {"", "warning: ", "error: ", "exception: "};

}  // namespace

JoinPart::JoinPart(Digits, long long number)
    : text_(digits_, std::to_chars(digits_, std::end(digits_), number).ptr - digits_) {}
JoinPart::JoinPart(Digits, unsigned long long number)
    : text_(digits_, std::to_chars(digits_, std::end(digits_), number).ptr - digits_) {}
JoinPart::JoinPart(Digits, double number)
    : text_(digits_, std::snprintf(digits_, sizeof(digits_), "%g", number)) {}

std::string JoinAll(std::initializer_list<JoinPart> parts) {
  std::string text;
  for (const JoinPart& part : parts) text += part.Text();
  return text;
}

void SetLogListener(LogListener next) {
  std::lock_guard lock(listener_mutex);
  listener = next ? std::make_shared<const LogListener>(std::move(next)) : nullptr;
}

void Log(LogKind kind, std::string_view text) {
  std::fprintf(kind == LogKind::Info ? stdout : stderr, "%s%.*s\n", kNames[static_cast<int>(kind)],
               static_cast<int>(text.size()), text.data());
  if (inside_listener) return;
  std::shared_ptr<const LogListener> current;
  {
    std::lock_guard lock(listener_mutex);
    // The copy keeps this listener alive while it runs unlocked, even if SetLogListener() replaces
    // it meanwhile; it may call SetLogListener() itself.
    current = listener;
  }
  if (!current) return;
  inside_listener = true;
  try {
    (*current)(kind, text);
  } catch (...) {
    // A log line must never become a failure of the code that wrote it.
  }
  inside_listener = false;
}

}  // namespace game
