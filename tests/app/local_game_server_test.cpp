#include "app/local_game_server.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/files.h"
#include "shell/texts.h"
#include "support/small_device.h"
#include "support/temp_folder.h"

namespace game {
namespace {

TEST(TheLocalServer, TellsWhatIsWrongAndIsStartedAgainOnceItIsMended) {
  constexpr int kTries = 600;  // tenths of a second
  SmallDevice device;
  const TempFolder folder;
  folder.Write("server", "a file in the way");
  const std::string data = folder.Path("server/keeper");
  LocalGameServer server("keeper", data, "content");
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("LocalServer_NoFolder", data));
  DeleteFile(folder.Path("server"));
  for (int tries = 0; tries < kTries && !server.FindTrouble().empty(); ++tries) usleep(100'000);
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("InternetDisable"));
  EXPECT_TRUE(std::filesystem::is_directory(data));

  const std::string save = folder.Path("server/keeper/1001.json");
  std::filesystem::create_directory(save);
  EXPECT_EQ(server.FindTrouble(), TextOf("LocalServer_NoFile", save));
  std::filesystem::remove(save);

  device.space = 0;
  EXPECT_EQ(server.FindTrouble(), TextOf("StartUp_NoRoom"));
}

}  // namespace
}  // namespace game
