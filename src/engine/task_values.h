#pragma once

#include <stop_token>

#include "engine/task.h"

// Tasks as values: what hashed containers, logs and whoever passes a cancellation on need of them.
namespace game {

std::string ToString(AwaiterStatus status);  // as "(Pending)"; "()" is a success without a result

// The result, or how far the task is.
template <class T>
std::string ToString(const KXTask<T>& task) {
  if constexpr (!std::is_void_v<T>) {
    if (task.Status() == AwaiterStatus::Succeeded) return Join(task.GetResult());
  }
  return ToString(task.Status());
}

// A cancellation that tells by what it was asked for.
class TaskCanceledBy : public TaskCanceled {
 public:
  explicit TaskCanceledBy(std::stop_token token) : token(std::move(token)) {}
  std::stop_token token;
};

// A task that has failed with one.
template <class T = void>
KXTask<T> FromCanceled(std::stop_token token) {
  return KXTask<T>::FromException(std::make_exception_ptr(TaskCanceledBy(std::move(token))));
}

}  // namespace game

// Agrees with ==: tasks over one source have one hash, and so have equal results without a source.
template <class T>
struct std::hash<game::KXTask<T>> {
  size_t operator()(const game::KXTask<T>& task) const {
    if constexpr (!std::is_void_v<T>) {
      if (!task.GetSource()) return std::hash<T>()(task.GetResult());
    }
    return std::hash<const void*>()(task.GetSource().Get());
  }
};
