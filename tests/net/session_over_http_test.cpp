/*
 * Posts through a scripted HTTP layer and checks which status SessionOverHttp reports and how it
 * passes on the body and its content type.
 */
#include "net/session_over_http.h"

#include <gmock/gmock.h>

#include "engine/scene/world.h"
#include "support/scripted_http.h"

namespace game {
namespace {

TEST(SessionOverHttp, TellsAnAnswerFromNone) {
  World world;
  ScriptedHttp http(world);
  SessionOverHttp session(http);
  std::vector<int> statuses;
  const auto note = [&](const WebReply& reply) { statuses.push_back(reply.status); };
  for (const HttpReply& reply :
       {HttpReply{.status = 200}, HttpReply{.error = HttpError::Status, .status = 404},
        HttpReply{.error = HttpError::Transport, .status = 200}}) {
    http.answer = [&](const HttpRequest&) { return reply; };
    session.Post("http://server/", "application/json", {0, 255}, note);
  }
  world.Frame(0.1);
  // The transport failure carries status 200 and is still told as 0, so a caller can take 0 for no
  // answer.
  EXPECT_THAT(statuses, testing::ElementsAre(200, 404, 0));
  // The length is given because the zero byte would end a C string at once.
  EXPECT_EQ(http.requests[0].body, std::string("\0\xFF", 2));
  EXPECT_EQ(http.requests[0].headers[0].second, "application/json");
}

}  // namespace
}  // namespace game
