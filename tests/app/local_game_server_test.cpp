/*
 * Runs the local game server under conditions that make it fail, and checks which text FindTrouble
 * or LostServerText gives for each. The faults are made from outside, with files in the way,
 * modules that cannot be imported and a device without room. Since the server is a process of its
 * own, the tests poll it for up to 600 tenths of a second.
 */
#include "app/local_game_server.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/server_process.h"
#include "engine/files.h"
#include "shell/download_manager.h"
#include "shell/texts.h"
#include "support/folders.h"
#include "support/small_device.h"
#include "support/temp_folder.h"

namespace game {
namespace {

constexpr int kTries = 600;  // tenths of a second

TEST(TheLocalServer, TellsWhatIsWrongAndIsStartedAgainOnceItIsMended) {
  SmallDevice device;
  const TempFolder folder;
  // A plain file where a folder is needed, so "server/keeper" cannot be created below it.
  folder.Write("server", "a file in the way");
  const std::string data = folder.Path("server/keeper");
  LocalGameServer server("keeper", data, "content");
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("LocalServer_NoFolder", data));
  siginfo_t ended;
  // WNOWAIT waits for the child to end but leaves it to be reaped, so that the server object can
  // still learn of its end by itself.
  waitid(P_ALL, 0, &ended, WEXITED | WNOWAIT);
  DeleteFile(folder.Path("server"));
  std::string trouble;
  // Ends as soon as no trouble is left. Until then the one complaint allowed is that the server
  // has ended.
  for (int tries = 0; tries < kTries && !(trouble = server.FindTrouble()).empty(); ++tries) {
    EXPECT_EQ(trouble, TextOf("LocalServer_Ended"));
    usleep(100'000);
  }
  EXPECT_EQ(LostServerText("InternetDisable"), TextOf("InternetDisable"));
  EXPECT_TRUE(std::filesystem::is_directory(data));

  const std::string save = folder.Path("server/keeper/1001.json");
  // A folder under the name of a save, which therefore cannot be used as a file.
  std::filesystem::create_directory(save);
  EXPECT_EQ(server.FindTrouble(), TextOf("LocalServer_NoFile", save));
  std::filesystem::remove(save);

  device.space = 0;
  EXPECT_EQ(server.FindTrouble(), TextOf("StartUp_NoRoom"));
}

TEST(TheLocalServer, TellsThatItLacksAModuleOfPythonOrIsDamaged) {
  SmallDevice device;
  for (const auto& [module, text] :
       {std::pair("snappy", "LocalServer_NoPython"), {"argparse", "StartUp_Damaged"}}) {
    const TempFolder folder;
    // PYTHONPATH comes before the standard library, so this file hides the real module and its
    // import fails.
    folder.Write(Join(module, ".py"), "raise ImportError");
    setenv("PYTHONPATH", folder.Path().c_str(), 1);
    LocalGameServer server("keeper", folder.Path("data"), "content");
    std::string trouble;
    for (int tries = 0; tries < kTries && trouble.empty(); ++tries) {
      usleep(100'000);
      trouble = server.FindTrouble();
    }
    unsetenv("PYTHONPATH");
    EXPECT_EQ(trouble, TextOf(text));
    EXPECT_EQ(server.FindTrouble(), TextOf(text)) << "what failed with it tells the same";
  }
}

TEST(TheLocalServer, LetsPythonKeepNoCopiesThatAFullDeviceWouldCutOff) {
  constexpr uintmax_t kWrittenAtOnce = 4096;
  const TempFolder copies;
  setenv("PYTHONPYCACHEPREFIX", copies.Path().c_str(), 1);
  setenv("PYTHONDONTWRITEBYTECODE", "", 1);
  ServerProcess().Get("/center");
  unsetenv("PYTHONPYCACHEPREFIX");
  unsetenv("PYTHONDONTWRITEBYTECODE");
  // Python repeats the path of the sources below the prefix. The iterator throws if that folder is
  // missing, so the test also fails when no copies were written there.
  for (const auto& each : std::filesystem::recursive_directory_iterator(copies.Path() + SourceFolder())) {
    EXPECT_TRUE(each.is_directory() || each.file_size() < kWrittenAtOnce) << each.path();
  }
}

TEST(TheLocalServer, IsMissedOnlyWhereTheSettingsNameThisMachine) {
  // A reference into the shared settings, which is why the usual address is put back at the end.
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
