/*
 * Checks the marker of a running request: it is set by Begin, cleared by the outcome, and calls
 * back unless the request was done.
 */
#include "data/under_way.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(UnderWay, EndsWithEveryOutcomeAndReportsFailures) {
  for (const auto how :
       {RequestEnd::Done, RequestEnd::Refused, RequestEnd::Unanswered, RequestEnd::Dropped}) {
    UnderWay asking;
    bool failed = false;
    const RequestEnded ended = asking.Begin(7, [&] { failed = true; });
    EXPECT_TRUE(asking.Has(7));
    EXPECT_FALSE(asking.Has(8));
    ended({how});
    EXPECT_FALSE(asking);
    EXPECT_EQ(failed, how != RequestEnd::Done);
  }
}

TEST(UnderWay, ALateOutcomeTouchesNeitherANewerRequestNorAStoreThatIsGone) {
  RequestEnded second;
  {
    UnderWay asking;
    // Either callback would fail the test. The first request was replaced by the second, and the
    // second ends after its store has left the scope.
    const RequestEnded first = asking.Begin(0, [] { ADD_FAILURE(); });
    second = asking.Begin(0, [] { ADD_FAILURE(); });
    first({RequestEnd::Refused});
    EXPECT_TRUE(asking);
  }
  second({RequestEnd::Dropped});
}

}  // namespace
}  // namespace game
