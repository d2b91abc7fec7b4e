#include "app/local_game_server.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/files.h"
#include "shell/download_manager.h"
#include "shell/texts.h"
#include "support/small_device.h"
#include "support/temp_folder.h"

namespace game {
namespace {

constexpr int kTries = 600;  // tenths of a second

TEST(TheLocalServer, TellsWhatIsWrongAndIsStartedAgainOnceItIsMended) {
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

TEST(TheLocalServer, TellsThatItLacksAModuleOfPython) {
  SmallDevice device;
  const TempFolder folder;
  folder.Write("snappy.py", "raise ImportError");
  setenv("PYTHONPATH", folder.Path().c_str(), 1);
  LocalGameServer server("keeper", folder.Path("data"), "content");
  std::string trouble;
  for (int tries = 0; tries < kTries && trouble != TextOf("LocalServer_NoPython"); ++tries) {
    usleep(100'000);
    trouble = server.FindTrouble();
  }
  unsetenv("PYTHONPATH");
  EXPECT_EQ(trouble, TextOf("LocalServer_NoPython"));
}

TEST(TheLocalServer, IsMissedOnlyWhereTheSettingsNameThisMachine) {
  std::string& server = DownloadManager::Instance().setting.centerServerAddress;
  const std::string usual = server;
  NoLocalGameServer none;
  server = "http://127.0.0.1:8100/center";
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("StartUp_Damaged"));
  server = "https://lanterns.example/center";
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("InternetDisable"));
  server = usual;
}

}  // namespace
}  // namespace game
