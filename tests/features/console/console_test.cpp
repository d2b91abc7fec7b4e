/*
 * Checks how the assistant turns fields and triggers into commands and sends them to the server
 * over HTTP. The first fixture puts a fake in place of the network, so that a test sees each
 * request and decides when and how it is answered. The second one leaves the network alone and
 * lets the local server carry the commands out.
 */
#include "data/items/owned.h"
#include "data/login/game_servers.h"
#include "data/login/login_account.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"
#include "enums/items.h"
#include "features/console/gm_assistant.h"
#include "framework/lasting_layout.h"
#include "protocol/system.h"
#include "shell/game_content.h"
#include "support/fake_http.h"
#include "support/game_test.h"

namespace game::console {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The server and the user set here end up in each address, which makes the whole address
// predictable. The fake is declared before the assistant and is thus in place when the assistant
// is created.
class ConsoleTest : public GameTest {
 protected:
  ConsoleTest() {
    const auto server = MakeShared<GameServerVO>();
    server->url = "host";
    server->port = "81";
    GameServers::Current().SetSelectedServer(server);
    LoginAccount::Current().userID = "7";
  }
  // Goes through the input field and its button, as a player's typing would.
  void Enter(std::string_view line) {
    Find("inputSendMsg").GetComponent<UIInput>()->SetValue(line);
    Tap("GMControl/bar/objGmPanel/send");
  }
  std::vector<std::string> Commands() const {
    std::vector<std::string> commands;
    // The command is the last parameter, so what follows the last equals sign is the command,
    // still in its encoded form.
    for (const HttpRequest& request : http.requests)
      commands.push_back(request.url.substr(request.url.rfind('=') + 1));
    return commands;
  }

  FakeHttp http{World::Current()};
  GMAssistant& assistant =
      *AddToGlobalRoot(*Content().Keep<Template>({"GMControl"})[0]).GetComponent<GMAssistant>();
};

TEST_F(ConsoleTest, CommandsLeaveOneAtATimeInTheOrderOfTheirTriggers) {
  // The heroes are triggered first, yet the gold leaves first: the assistant's own order counts,
  // not that of the calls. The empty line between the two heroes yields no command.
  assistant.Set("heroIDList", "101\r\n\r\n102");
  assistant.Set("addHero", true);
  assistant.Set("gold", 5);
  assistant.Set("addGold", true);
  Frames(5);
  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_EQ(http.requests[0].url, "http://host:81/gmCommand?uid=7&command=%21addGold%205");
  // Set before the first reply, so that the commands which follow are answered without further
  // help.
  http.answer = [](const HttpRequest&) { return HttpReply(); };
  // A command that fails is reported and not sent again. The two heroes still waiting are the
  // remaining count of 2.
  http.Reply(0, {.error = HttpError::Transport});
  Frames(5);
  EXPECT_THAT(Commands(), ElementsAre("%21addGold%205", "%21addHero%20101", "%21addHero%20102"));
  EXPECT_THAT(TakeErrors(), ElementsAre("command: !addGold 5 is not arrived at server, RemainCount = 2"));
}

TEST_F(ConsoleTest, WhatCannotBeSentDoesNotBlockTheQueue) {
  // A line break inside a command cannot go into a request. This one must be reported and dropped,
  // or the reset behind it would never leave.
  assistant.Set("cmd", "a\r\nHost: other");
  assistant.Set("doCmd", true);
  assistant.Set("resetBetting", true);
  Frames(3);
  EXPECT_THAT(Commands(), ElementsAre("%21resetMammon"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is not arrived")));
}

TEST_F(ConsoleTest, TypedLinesSetTheAssistantsFields) {
  Tap("gm");
  // A line with a value fills a field, and one without a value pulls a trigger. Only item 3 has
  // left, since nobody has answered it and item 4 has to wait its turn.
  for (const char* line : {"/itemIdList 3,4", "/itemCount 9", "/addItem"}) Enter(line);
  Frames(1);
  EXPECT_THAT(Commands(), ElementsAre("%21giveItem%203%209"));
}

class CommandsTest : public GameTest {};

TEST_F(CommandsTest, TheLocalServerObeys) {
  GMAssistant& assistant =
      *AddToGlobalRoot(*Content().Keep<Template>({"GMControl"})[0]).GetComponent<GMAssistant>();
  const int64_t before = OwnedCount(EItemType::Silver, 0);
  assistant.Set("gold", 500);
  assistant.Set("addGold", true);
  Settle();
  SystemCGMessage::CG_Sys_GetTime();
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::Silver, 0), before + 500);

  // A command the server does not know is reported just like one that was lost, and leaves nothing
  // in the queue.
  assistant.Set("cmd", "!makeTea");
  assistant.Set("doCmd", true);
  Settle();
  EXPECT_THAT(TakeErrors(), ElementsAre("command: !makeTea is not arrived at server, RemainCount = 0"));
}

}  // namespace
}  // namespace game::console
