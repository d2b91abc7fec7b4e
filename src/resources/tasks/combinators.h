#pragma once

#include <algorithm>

#include "resources/tasks/synchronization_context.h"

namespace game {

// Failed and cancelled tasks count as completed; the result carries neither values nor failures. The list
// stays the caller's: tasks that join it later count as well.
template <class T>
using TaskList = Shared<List<KXTask<T>>>;

namespace detail {
inline KXTask<> WaitUntil(std::function<bool()> holds) {
  if (holds()) return {};
  const auto aggregate = MakeShared<AggregateKXTaskCompletionSource>(std::move(holds));
  SingleThreadSynchronizationContext::Instance().Watch(aggregate);
  return aggregate->Task();
}
}  // namespace detail

template <class T>
KXTask<> WhenAllCompleted(TaskList<T> tasks) {
  return detail::WaitUntil([tasks = std::move(tasks)] {
    return std::all_of(tasks->begin(), tasks->end(), [](const auto& task) { return task.IsCompleted(); });
  });
}

// Nothing can complete in an empty list, so there is nothing to wait for.
template <class T>
KXTask<> WhenAnyCompleted(TaskList<T> tasks) {
  return detail::WaitUntil([tasks = std::move(tasks)] {
    return tasks->empty() ||
           std::any_of(tasks->begin(), tasks->end(), [](const auto& task) { return task.IsCompleted(); });
  });
}

template <class T>
KXTask<> WhenAllCompleted(std::vector<KXTask<T>> tasks) {
  return WhenAllCompleted(MakeShared<List<KXTask<T>>>(std::move(tasks)));
}
template <class T>
KXTask<> WhenAnyCompleted(std::vector<KXTask<T>> tasks) {
  return WhenAnyCompleted(MakeShared<List<KXTask<T>>>(std::move(tasks)));
}

}  // namespace game
