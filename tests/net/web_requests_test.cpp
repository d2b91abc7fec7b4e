/*
 * Starts three web requests, finishes them by hand with a success, a timeout and a 404, and checks
 * the form that was sent, what each caller is given and that the URL's password stays out of the
 * log.
 */
#include "net/web_requests.h"

#include <gmock/gmock.h>

#include "net/fakes.h"

namespace game {
namespace {

TEST(WebRequests, AFailureGivesNoTextAndLogsNoPassword) {
  std::string log;
  SetLogListener([&](LogKind, std::string_view text) { log += text; });
  FakeHttp http;
  FakeUi ui;
  WebRequests web(http, ui);
  std::vector<std::string> answers;
  const auto keep = [&](const std::string* text) { answers.push_back(text ? *text : "none"); };
  const std::string url = "http://login/login.py?userName=a&passWord=secret";

  web.StartNewCoroutine(url, keep, true, {{"a b", "1&2"}, {"c", "é"}});
  web.StartNewCoroutine(url, keep, true);
  web.StartWebRequest(url, keep);
  const Bytes& form = http.transfers[0].body;
  // A space becomes +, & becomes %26 and é its two UTF-8 bytes, so a bare & still separates the
  // fields.
  EXPECT_EQ(std::string(form.begin(), form.end()), "a+b=1%262&c=%C3%A9");

  http.transfers[0].done({200, {'0', '&', '5'}, ""});
  EXPECT_FALSE(ui.blocked);
  EXPECT_THAT(ui.notices, testing::IsEmpty());
  http.transfers[1].done({0, {}, "timeout"});
  http.transfers[2].done({404, {'x'}, ""});
  // The listener writes to the local log, so it is taken off before that goes out of scope.
  SetLogListener({});
  EXPECT_THAT(answers, testing::ElementsAre("0&5", "none", "none"));
  EXPECT_THAT(ui.notices, testing::ElementsAre("Connect_server_Fail"));
  EXPECT_THAT(log, testing::HasSubstr("http://login/login.py"));
  EXPECT_THAT(log, testing::Not(testing::HasSubstr("secret")));
}

}  // namespace
}  // namespace game
