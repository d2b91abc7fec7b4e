/*
 * Checks the task combinators, the single-thread context that delivers their completions, and two
 * small containers. A finished source does not complete a combined task directly: the tests call
 * Update on the shared context first and look at the status afterwards.
 */
#include <gmock/gmock.h>

#include <thread>

#include "resources/tasks/combinators.h"
#include "resources/util/long_bit_set.h"
#include "resources/util/memory_pool.h"

namespace game {
namespace {

using testing::ElementsAre;

const auto kError = std::make_exception_ptr(GameError("broken"));

TEST(CombinatorsTest, WaitForAllOrAnyWithoutTheirFailures) {
  auto& context = SingleThreadSynchronizationContext::Instance();
  const auto a = MakeShared<KXTaskCompletionSource<int>>(), b = MakeShared<KXTaskCompletionSource<int>>();
  const auto list = MakeShared<List<KXTask<int>>>(List<KXTask<int>>{a->Task(), b->Task(), 7});
  const KXTask<> all = WhenAllCompleted(list);
  // The plain 7 is a finished task, so nothing has to be waited for.
  EXPECT_TRUE(WhenAnyCompleted(list).IsCompleted());
  const KXTask<> any = WhenAnyCompleted(std::vector{a->Task(), b->Task()});
  a->TrySetException(kError);
  EXPECT_FALSE(any.IsCompleted());
  context.Update();
  // The failure of a counts as completion, and the combined task does not take it over.
  EXPECT_EQ(any.Status(), AwaiterStatus::Succeeded);

  const auto late = MakeShared<KXTaskCompletionSource<int>>();
  // The list is shared, so a task added while all waits is waited for too. With a and b done, late
  // alone holds it back.
  list->push_back(late->Task());
  b->TrySetResult(1);
  context.Update();
  EXPECT_FALSE(all.IsCompleted());
  late->TrySetCanceled();
  context.Update();
  EXPECT_EQ(all.Status(), AwaiterStatus::Succeeded);
  // Nothing to wait for gives the same as a default task.
  EXPECT_EQ(WhenAllCompleted(std::vector<KXTask<>>()), KXTask<>());
  EXPECT_EQ(WhenAnyCompleted(std::vector<KXTask<>>()), KXTask<>());
  EXPECT_THROW(a->GetResult(), GameError);
}

TEST(CombinatorsTest, CallsOfOtherThreadsRunInTheNextUpdate) {
  auto& context = SingleThreadSynchronizationContext::Instance();
  std::vector<int> calls;
  context.Post([&] { calls.push_back(1); });
  // On the context's own thread a call runs inside Post.
  EXPECT_THAT(calls, ElementsAre(1));
  std::thread([&] {
    // The join below ends the thread before the list is read, so all three calls are queued and
    // the reads do not race.
    for (int i = 2; i < 5; ++i) context.Post([&calls, i] { calls.push_back(i); });
  }).join();
  EXPECT_THAT(calls, ElementsAre(1));
  context.Update();
  EXPECT_THAT(calls, ElementsAre(1, 2, 3, 4));
}

TEST(ContainersTest, APoolIsBoundedAndGivesTheLongestUnused) {
  MemoryPool<int> pool(2);
  EXPECT_TRUE(pool.Free(5));
  EXPECT_TRUE(pool.Free(6));
  // With two places taken the third value is refused. The values come back oldest first, and an
  // empty pool gives 0.
  EXPECT_FALSE(pool.Free(7));
  EXPECT_EQ(pool.Alloc(), 5);
  EXPECT_EQ(pool.Alloc(), 6);
  EXPECT_EQ(pool.Alloc(), 0);
}

TEST(ContainersTest, BitSetsOfDifferentSizesCombine) {
  LongBitSet large(64), small(32);
  // The size itself is a valid bit: 64 here, and 32 in the small set, where 33 and -1 throw.
  for (const int bit : {0, 31, 32, 64}) large.SetBit(bit, true);
  small.SetBit(31, true);
  small.SetBit(32, true);
  EXPECT_THROW(small.SetBit(33, true), GameError);
  EXPECT_THROW(small.IsBitSet(-1), GameError);
  large.And(small);
  EXPECT_FALSE(large.IsBitSet(0));
  // Bit 0 went because the small set lacks it. Bit 64 lies beyond the small set's range and is
  // left alone.
  EXPECT_TRUE(large.IsBitSet(31) && large.IsBitSet(32) && large.IsBitSet(64));
  large.Clear(small);
  EXPECT_FALSE(large.IsBitSet(32));
  large.Or(small);
  EXPECT_TRUE(large.IsBitSet(32));
  EXPECT_NE(large, small);
}

}  // namespace
}  // namespace game
