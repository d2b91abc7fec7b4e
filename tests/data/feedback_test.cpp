/*
 * Checks which HTTP requests the feedback code makes, using a fake client that records them: a
 * report's images go out once the server has accepted it, and log pairs go straight into a URL.
 */
#include <gtest/gtest.h>

#include "data/feedback/feedback_data_center.h"
#include "engine/device.h"
#include "shell/download_manager.h"
#include "support/fake_http.h"
#include "support/stores.h"

namespace game {
namespace {

struct FeedbackData : testing::Test, Stores {
  FeedbackData() { start_up.feedbackUrl = "http://support/"; }

  DownloadManager start_up;
  Device device{folder.Path()};
  FakeHttp http{world};
};

TEST_F(FeedbackData, EachReportUploadsItsOwnImages) {
  FeedBackPackage{.images = {"AA", "BB"}}.SendToServ();
  // Copied before the second report replaces last_ended, so that each report can be ended by
  // itself.
  const RequestEnded first = requests.last_ended;
  FeedBackPackage{.images = {"CC"}}.SendToServ();

  const auto accepted = MakeShared<GC_Submit_Problem_Msg>();
  accepted->bugId = 7;
  first({RequestEnd::Done, 0, {accepted}});
  // The refused report uploads nothing, which leaves the one request with AA and BB.
  requests.last_ended({RequestEnd::Refused});

  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_EQ(http.requests[0].method + " " + http.requests[0].url, "PUT http://support/surveylog/savalog");
  EXPECT_EQ(http.requests[0].body, R"({"bugId":"7","pictureList":["AA","BB"],"logInfo":""})");
}

TEST_F(FeedbackData, LogLinesAreEscapedPairs) {
  // Three strings cannot form pairs, so this call sends nothing and the single request below is
  // the second call's.
  FeedbackDataCenter::OnLinePatchLogMethod({"odd", "number", "of them"});
  FeedbackDataCenter::OnLinePatchLogMethod({"k", "5", "name", "a&b=c"});
  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_EQ(http.requests[0].url, "http://support/test/testData?k=5&name=a%26b%3Dc");
}

}  // namespace
}  // namespace game
