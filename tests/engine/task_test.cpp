/*
 * Pins down how tasks behave as results of coroutines and as plain values. A completion source
 * hands out a task and settles it once; whoever awaits it gets the value, or has the failure or
 * cancellation thrown. The tests also cover equality, hashing and printing, and how a source
 * learns that nobody waits any more.
 */
#include "engine/task_values.h"

#include <gmock/gmock.h>

#include <unordered_set>

#include "support/log.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(TaskTest, AnOutcomeIsFinal) {
  const auto source = MakeShared<KXTaskCompletionSource<int>>();
  // Asking too early throws instead of blocking.
  EXPECT_THROW(source->GetResult(), GameError);
  source->SetResult(3);
  EXPECT_FALSE(source->TrySetResult(4));
  EXPECT_FALSE(source->TrySetCanceled());
  try {
    source->SetResult(4);
    ADD_FAILURE();
  } catch (const GameError& error) {
    EXPECT_STREQ(error.what(), "TaskT_TransitionToFinal_AlreadyCompleted");
  }
  EXPECT_EQ(source->Task().GetResult(), 3);
  EXPECT_EQ(source->Task(), source->Task());
  // Both hold 3, but a task from a source equals only tasks of that source, while tasks made from
  // plain values compare by value.
  EXPECT_FALSE(source->Task() == KXTask<int>(3));
  EXPECT_EQ(KXTask<int>(3), KXTask<int>(3));
  EXPECT_EQ(KXTask<>(KXTask<int>(3)), KXTask<>());
}

TEST(TaskTest, FailuresAndCancellationsAreThrownToTheAwaiter) {
  const auto run = [](KXTask<int> task) -> KXTask<int> { co_return 1 + co_await task; };
  LoggedLines log;
  const auto failed = run(KXTask<int>::FromException(std::make_exception_ptr(GameError("broken"))));
  EXPECT_EQ(failed.Status(), AwaiterStatus::Faulted);
  const KXTask<> untyped = failed;
  EXPECT_THROW(untyped.GetResult(), GameError);
  const auto canceled = run(KXTask<int>::FromCanceled());
  EXPECT_EQ(canceled.Status(), AwaiterStatus::Canceled);
  EXPECT_THROW(canceled.GetResult(), TaskCanceled);
  EXPECT_THAT(log.Take(), IsEmpty());
  // This failure is dropped without anybody having looked at it, so it is logged. The ones above
  // reached an awaiter or GetResult and left the log empty.
  KXTask<>::FromException(std::make_exception_ptr(GameError("unseen")));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("unseen")));
}

TEST(TaskTest, IsNamedAndHashedByItsOutcome) {
  const auto source = MakeShared<KXTaskCompletionSource<int>>();
  // Five entries leave three: the source's task given twice, 3 given twice, and 4.
  const std::unordered_set<KXTask<int>> tasks = {source->Task(), source->Task(), 3, KXTask<int>(3), 4};
  EXPECT_EQ(tasks.size(), 3u);
  EXPECT_EQ(ToString(source->Task()), "(Pending)");
  source->SetResult(12);
  EXPECT_EQ(ToString(source->Task()), "12");
  EXPECT_TRUE(tasks.contains(source->Task())) << "which completing it doesn't change";
  EXPECT_EQ(std::unordered_set<KXTask<>>({KXTask<>(), KXTask<>()}).size(), 1u);
  EXPECT_EQ(ToString(KXTask<>()), "()");
  EXPECT_EQ(ToString(KXTask<>::FromCanceled()), "(Canceled)");
}

TEST(TaskTest, ACancellationTellsWhatHasAskedForIt) {
  std::stop_source stop;
  // Nobody has requested a stop. The token is merely carried in the exception, and the task counts
  // as faulted, not canceled.
  const auto task = FromCanceled<int>(stop.get_token());
  EXPECT_EQ(ToString(task), "(Faulted)");
  try {
    task.GetResult();
    ADD_FAILURE();
  } catch (const TaskCanceledBy& canceled) {
    EXPECT_EQ(canceled.token, stop.get_token());
  }
}

TEST(TaskTest, KnowsWhetherAnybodyWaitsStill) {
  class Waiting : public Object {
   public:
    KXTask<> On(KXTask<> task) { co_await task; }
  };
  const auto through = [](KXTask<> task) -> KXTask<> { co_await task; };
  const auto source = MakeShared<KXTaskCompletionSource<>>();
  // A source that nobody has awaited yet isn't deserted.
  EXPECT_FALSE(source->Deserted());
  auto waiting = std::make_unique<Waiting>();
  waiting->On(through(source->Task()));
  EXPECT_FALSE(source->Deserted());
  // Destroying the object ends its On coroutine, the last one waiting, and that has to reach the
  // source through the coroutine in between.
  waiting = nullptr;
  EXPECT_TRUE(source->Deserted());
  source->Abandon();
}

}  // namespace
}  // namespace game
